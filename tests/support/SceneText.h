// Small scenes and templates written into the test itself.
#pragma once
#include "engine/core/Scene.h"
#include "engine/data/Template.h"

#include <string_view>

namespace test {

// Reads the objects and activates them, in a scene of that name which becomes the active one.
engine::Scene& LoadSceneText(std::string_view text, std::string name = "Test");
// Others find the template under its name while the handle is held.
engine::Asset<engine::Template> MakeTemplate(std::string name, std::string text);

} // namespace test
