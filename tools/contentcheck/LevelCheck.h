// Makes every level of the game as players get them.
#pragma once

// Loads all layouts and pools of the bundle "Match3" and starts each level with several seeds. What is wrong is logged. Returns
// the number of files.
int CheckLevels();
