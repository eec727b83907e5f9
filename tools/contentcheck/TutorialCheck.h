#pragma once

// Reports tutorials that can't begin, steps that show nothing or never end, and circles.
void CheckTutorials();
