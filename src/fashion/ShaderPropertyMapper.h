// What the properties of the catalogue ("Tint", "ThirdColour") are called in each shader: packed/ShaderMapping.json.
#pragma once
#include "engine/core/Describe.h"

#include <map>
#include <string>
#include <string_view>

namespace game {

class IShaderPropertyMapper {
public:
    virtual ~IShaderPropertyMapper() = default;
    // None for an unknown property.
    virtual const std::string* Map(std::string_view serialisedID) const = 0;
};

class IShaderPropertyMapperManager {
public:
    virtual ~IShaderPropertyMapperManager() = default;
    // None for an unknown shader.
    virtual const IShaderPropertyMapper* GetPropertyMapperForShader(std::string_view shader) const = 0;
};

struct ShaderPropertyMapperManager {
    // Read once, at the first call.
    static const IShaderPropertyMapperManager& GetInstance();
};

} // namespace game
