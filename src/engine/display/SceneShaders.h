// The shaders of surfaces in the 3D world.
#pragma once
#include "engine/display/Shader.h"

#include <string_view>

namespace engine {

// Materials name them: "Scenery", "Character", "Skin", "Unlit", "Light" and "Water". An unknown name is logged and gives "Scenery".
Shader& FindSceneShader(std::string_view name, bool isSkinned);

constexpr int kMostBones = 64;

} // namespace engine
