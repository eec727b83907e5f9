#pragma once
#include "engine/display/Screen.h"
