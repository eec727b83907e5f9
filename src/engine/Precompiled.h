// What nearly every file reads, compiled once. Sources still include what they use.
#pragma once
#include "engine/core/Component.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fmt/format.h>
#include <functional>
#include <map>
#include <set>
#include <span>
#include <unordered_map>
