// What nearly every file reads, compiled once. Sources still include what they use.
#pragma once
#include "engine/core/Component.h"

#include <fmt/format.h>
#include <functional>
