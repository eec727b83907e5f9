#pragma once

// Reports wheels, calendars and challenges with a present that nobody can get, and what they lack.
void CheckPresents();
