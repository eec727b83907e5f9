// How a surface or a picture is drawn: by which shader, with which named properties, and how it mixes with what lies behind.
#pragma once
#include "engine/core/Describe.h"

namespace engine {

class Texture;

// Assets of this type are content/materials/NAME.json, or built in: "Stencilled", "StencilShape", "StencilFloor", "Greyscale",
// "Additive" and "CoverIgnore" for pictures of the UI. A copy is a material of its own, to be changed where others stay as they
// are.
class Material {
public:
    // Light brightens what lies behind, but never beyond white.
    enum class Blend : uint8_t { Opaque, Cover, Add, Light };
    // A shape says where the stencilled pictures of its canvas show, and is not seen itself. A floor is a shape that is seen.
    enum class Stencil : uint8_t { None, Shape, Inside, Floor };

    static void Describe(Describer<Material>& type);
    Material() = default;
    explicit Material(std::string shader_) : shader(std::move(shader_)) {}

    // What was never set reads as the second argument. Colours and vectors are the same thing to a shader.
    float GetFloat(std::string_view property, float otherwise = 0) const;
    Colour GetColour(std::string_view property, const Colour& otherwise = {}) const;
    Vector4 GetVector(std::string_view property, const Vector4& otherwise = {0, 0, 0, 0}) const;
    const Asset<Texture>& GetTexture(std::string_view property) const;
    void SetFloat(std::string_view property, float value);
    void SetColour(std::string_view property, const Colour& value);
    void SetVector(std::string_view property, const Vector4& value);
    void SetTexture(std::string_view property, Asset<Texture> value);
    // Parts of a shader that can be switched on and off, such as "_EMISSION".
    void SetKeyword(std::string_view keyword, bool on);
    bool HasKeyword(std::string_view keyword) const;

    std::string name; // of its file or in its model; copies keep it
    std::string shader = "Picture";
    Blend blend = Blend::Opaque;
    Stencil stencil = Stencil::None;
    bool isTwoSided = false;
    int order = 0;       // higher ones are drawn later; in the UI, on top of all that have a lower one
    float greyscale = 0; // in the UI: 1 takes all colour away

private:
    template <class T>
    using Table = std::map<std::string, T, std::less<>>;
    Table<float> m_floats;
    Table<Colour> m_colours;
    Table<Asset<Texture>> m_textures;
    std::vector<std::string> m_keywords;
};

template <>
struct EnumerationNames<Material::Blend> {
    static constexpr EnumerationValue values[] = {{"Opaque", 0}, {"Cover", 1}, {"Add", 2}, {"Light", 3}};
};
template <>
struct EnumerationNames<Material::Stencil> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Shape", 1}, {"Inside", 2}, {"Floor", 3}};
};

// Makes assets of this type known by name.
void RegisterMaterials();

} // namespace engine
