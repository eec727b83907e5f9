// What somebody in front of the screen sees. A button that can't be seen is none for him, though a finger would press it.
#pragma once
#include "engine/core/Maths.h"

#include <optional>
#include <string>
#include <vector>

namespace test {

struct SeenControl {
    std::string path;
    engine::Vector2 place; // where a finger uses it, in pixels
};

struct PlayerEyes {
    static std::vector<SeenControl> FindControls();
    // Where a lesson wants a tap.
    static std::optional<engine::Vector2> FindLesson();
    // What darkens the screen though neither a popup nor a lesson is open; empty while it is light.
    static std::string FindDarkness();
    // For the reader of a failure.
    static std::string Describe();
};

} // namespace test
