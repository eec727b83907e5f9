/*
 * Keeps the named properties of a material in tables sorted by name, and loads materials by name.
 * LoadMaterial asks for the content file first and falls back to the built-in ones;
 * RegisterMaterials hands it to the content system. The getters and setters of properties go
 * through FindOr and Store, and vectors share the table of colours.
 */
#include "engine/display/Material.h"

#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/display/SceneShaders.h"

#include <algorithm>

namespace engine {

namespace {

// Returns a reference, to otherwise if nothing is found, so that has to outlive the use of the
// result. GetFloat and GetColour copy it at once.
template <class T>
const T& FindOr(const std::map<std::string, T, std::less<>>& table, std::string_view name, const T& otherwise) {
    const auto found = table.find(name);
    return found == table.end() ? otherwise : found->second;
}

// Looks first, so that a string for the name is made only for a new entry.
template <class T>
void Store(std::map<std::string, T, std::less<>>& table, std::string_view name, T value) {
    const auto found = table.find(name);
    if (found == table.end())
        table.emplace(name, std::move(value));
    else
        found->second = std::move(value);
}

std::shared_ptr<Material> MakeBuiltIn(std::string_view name) {
    Material material;
    if (name == "Stencilled")
        material.stencil = Material::Stencil::Inside;
    else if (name == "StencilShape")
        material.stencil = Material::Stencil::Shape;
    else if (name == "StencilFloor")
        material.stencil = Material::Stencil::Floor;
    else if (name == "Greyscale")
        material.greyscale = 1;
    else if (name == "Additive")
        material.blend = Material::Blend::Add;
    else if (name == "CoverIgnore")
        material.order = 1;
    else
        return nullptr;
    return std::make_shared<Material>(std::move(material));
}

std::shared_ptr<void> LoadMaterial(std::string_view name) {
    auto material = std::static_pointer_cast<Material>(LoadContent<Material, "materials">(name));
    // A file hides a built-in material of the same name.
    if (!material)
        material = MakeBuiltIn(name);
    if (!material)
        return nullptr;
    material->name = name;
    // The default shader is not looked up among the scene shaders. An unknown one is logged, but
    // the material is still handed out.
    if (material->shader != Material().shader && !HasSceneShader(material->shader))
        LogError("content/materials/" + material->name + ".json: there is no shader \"" + material->shader + "\"");
    return material;
}

} // namespace

void Material::Describe(Describer<Material>& type) {
    type.Field<&Material::shader>("shader")
        .Field<&Material::blend>("blend")
        .Field<&Material::stencil>("stencil")
        .Field<&Material::isTwoSided>("twoSided")
        .Field<&Material::order>("order")
        .Field<&Material::greyscale>("greyscale")
        .Field<&Material::m_floats>("floats")
        .Field<&Material::m_colours>("colours")
        .Field<&Material::m_textures>("textures")
        .Field<&Material::m_keywords>("keywords");
}

float Material::GetFloat(std::string_view property, float otherwise) const {
    return FindOr(m_floats, property, otherwise);
}
Colour Material::GetColour(std::string_view property, const Colour& otherwise) const {
    return FindOr(m_colours, property, otherwise);
}
Vector4 Material::GetVector(std::string_view property, const Vector4& otherwise) const {
    // The default goes in as r, g, b, a and comes back the same way, so SetColour and GetVector
    // see one value under one name.
    const Colour value = GetColour(property, {otherwise.x, otherwise.y, otherwise.z, otherwise.w});
    return {value.r, value.g, value.b, value.a};
}
const Asset<Texture>& Material::GetTexture(std::string_view property) const {
    // Handed out by reference, so it can't be a temporary; it is never deleted.
    static const auto* none = new Asset<Texture>;
    return FindOr(m_textures, property, *none);
}

void Material::SetFloat(std::string_view property, float value) {
    Store(m_floats, property, value);
}
void Material::SetColour(std::string_view property, const Colour& value) {
    Store(m_colours, property, value);
}
void Material::SetVector(std::string_view property, const Vector4& value) {
    SetColour(property, {value.x, value.y, value.z, value.w});
}
void Material::SetTexture(std::string_view property, Asset<Texture> value) {
    Store(m_textures, property, std::move(value));
}

void Material::SetKeyword(std::string_view keyword, bool on) {
    // Taken out first, so switching on twice leaves the keyword there once.
    std::erase(m_keywords, keyword);
    if (on)
        m_keywords.emplace_back(keyword);
}
bool Material::HasKeyword(std::string_view keyword) const {
    return std::find(m_keywords.begin(), m_keywords.end(), keyword) != m_keywords.end();
}

void RegisterMaterials() {
    RegisterContent<Material, "materials">(&LoadMaterial);
}

} // namespace engine
