#pragma once

// Whether each colour of hair suits all kinds of hair.
void CheckWardrobe();
