#pragma once

// Opens every prize box so often that its chances show, and reports what differs from what the box promises.
void CheckBoxes();
