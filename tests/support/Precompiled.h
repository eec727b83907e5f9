// The same for tests.
#pragma once
#include "engine/Precompiled.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>
