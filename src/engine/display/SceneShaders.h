// The shaders of surfaces in the 3D world.
#pragma once
#include "engine/display/Shader.h"

#include <string_view>

namespace engine {

// Materials name them: "Scenery", "Character", "Skin", "Hair", "Unlit", "Light" and "Water". Any other name gives "Scenery".
Shader& FindSceneShader(std::string_view name, bool isSkinned);
bool HasSceneShader(std::string_view name);
// None when all are built.
Shader* FindUnbuiltSceneShader();

// In one draw call.
constexpr int kMostBones = 64;
constexpr int kMostSurfaces = 8;

} // namespace engine
