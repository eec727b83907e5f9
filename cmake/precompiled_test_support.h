// The same for tests.
#pragma once
#include "precompiled_engine.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>
