/*
 * Puts stored looks onto materials and edits them by variant. The key of sub-mesh and variant
 * finds a set of properties, and a mapper for the material's shader turns each general name into
 * the shader's own. The applying routines run over several frames and refer to these objects and
 * to the texture manager, so both must outlive them and the maps in use must stay unchanged
 * meanwhile.
 */
#include "fashion/MeshProperties.h"

#include "engine/display/ColourSpace.h"
#include "fashion/ShaderPropertyMapper.h"
#include "services/TextureManager.h"

namespace game {

engine::Routine MaterialProperties::ApplyToMaterial(engine::Asset<engine::Material> material,
                                                    const TextureManager& textures) const {
    const IShaderPropertyMapper* const mapper =
        ShaderPropertyMapperManager::GetInstance().GetPropertyMapperForShader(material->shader);
    if (!mapper)
        co_return;
    for (const auto& [id, name] : m_textures) {
        const std::string* const property = mapper->Map(id);
        if (!property)
            continue;
        // Textures are awaited one at a time, and the colours and numbers below follow only after
        // the last one.
        const auto loader = textures.GetTextureAsync(name);
        co_yield engine::Wait(loader);
        material->SetTexture(*property, loader->GetAsset());
    }
    for (const auto& [id, colour] : m_colours)
        if (const std::string* const property = mapper->Map(id))
            material->SetColour(*property, engine::ToLinear(colour));
    for (const auto& [id, number] : m_floats)
        if (const std::string* const property = mapper->Map(id))
            material->SetFloat(*property, number);
    for (const auto& [id, vector] : m_vec4s)
        if (const std::string* const property = mapper->Map(id))
            material->SetVector(*property, vector);
}

engine::Routine MeshProperties::ApplyToMaterial(engine::Asset<engine::Material> material, int32_t index, std::string variant,
                                                const TextureManager& textures) const {
    const auto found = m_materials.find({index, std::move(variant)});
    if (found != m_materials.end())
        co_yield found->second.ApplyToMaterial(material, textures);
}

engine::Routine MeshProperties::ApplyToMaterials(std::vector<engine::Asset<engine::Material>> materials, std::string variant,
                                                 const TextureManager& textures) const {
    // An empty place is skipped but still counts: of a material, none and another material, the
    // last one uses the properties with idx 2.
    for (size_t i = 0; i < materials.size(); ++i)
        if (materials[i])
            co_yield ApplyToMaterial(materials[i], int32_t(i), variant, textures);
}

std::set<std::string> MeshProperties::Variants() const {
    std::set<std::string> variants;
    for (const auto& [material, properties] : m_materials)
        variants.insert(material.variant);
    return variants;
}

void MeshProperties::Copy(const std::string& oldVariant, const std::string& newVariant) {
    // The loop reads from a copy, so it doesn't walk over entries it has just added. Entries of
    // the new variant with the same idx are replaced, others stay: copying idx 0 leaves an old idx
    // 1 alone.
    const auto all = m_materials;
    for (const auto& [material, properties] : all)
        if (material.variant == oldVariant)
            m_materials.insert_or_assign({material.idx, newVariant}, properties);
}

void MeshProperties::Delete(const std::string& variant) {
    std::erase_if(m_materials, [&](const auto& entry) { return entry.first.variant == variant; });
}

void MeshProperties::Rename(const std::string& oldVariant, const std::string& newVariant) {
    // Without this, Copy would change nothing and Delete would then remove the variant altogether.
    if (oldVariant == newVariant)
        return;
    Copy(oldVariant, newVariant);
    Delete(oldVariant);
}

void MaterialProperties::Describe(engine::Describer<MaterialProperties>& type) {
    type.Field<&MaterialProperties::m_textures>("m_textures")
        .Field<&MaterialProperties::m_colours>("m_colours")
        .Field<&MaterialProperties::m_floats>("m_floats")
        .Field<&MaterialProperties::m_vec4s>("m_vec4s");
}

void MeshProperties::MaterialIdentifier::Describe(engine::Describer<MaterialIdentifier>& type) {
    type.Field<&MaterialIdentifier::idx>("idx").Field<&MaterialIdentifier::variant>("variant");
}

void MeshProperties::Describe(engine::Describer<MeshProperties>& type) {
    type.Field<&MeshProperties::m_meshName>("m_meshName").Field<&MeshProperties::m_materials>("m_materials");
}

} // namespace game
