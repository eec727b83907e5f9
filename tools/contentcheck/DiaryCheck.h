#pragma once

// Goes through all days of the diary and reports what a player could not finish, get, see or read.
void CheckDiary();
