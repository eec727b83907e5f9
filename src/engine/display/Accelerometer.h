// How the phone is held.
#pragma once
#include "engine/core/Maths.h"

#include <optional>

namespace engine {

class Accelerometer {
public:
    // Where everything falls to, as the screen sees it, of length 1 while the phone is still: an upright one has {0, -1, 0}, one
    // that lies on a table {0, 0, -1}. All 0 without such a sensor. It draws power from the first call until Rest.
    static Vector3 Read();
    static void Rest();
    // For tests, which hold no phone.
    static void Pretend(std::optional<Vector3> reading);
};

} // namespace engine
