/*
 * Makes materials ready in routines that may wait for others. Each sets Done at its very end, also
 * when there is no material, so callers should wait for Done and then check Material.
 */
#include "fashion/AsyncMaterial.h"

#include "engine/display/ColourSpace.h"
#include "fashion/ShaderPropertyMapper.h"

namespace game {

engine::Routine AsyncMaterialImpl::Process() {
    if (Done)
        co_return;
    if (const engine::Asset<engine::Material> shared = m_materials.GetMaterial(m_name)) {
        // The named material is shared, so the mesh's properties go onto a copy.
        const engine::Asset<engine::Material> own(std::make_shared<engine::Material>(*shared));
        co_yield m_properties.ApplyToMaterial(own, m_index, {}, m_textures);
        Material = own;
    }
    Done = true;
}

engine::Routine ReplaceThirdColourAsync::Process() {
    if (Done)
        co_return;
    // The source's material is none until its own routine has ended.
    co_yield m_source->Process();
    Material = m_source->Material;
    const IShaderPropertyMapper* const mapper =
        Material ? ShaderPropertyMapperManager::GetInstance().GetPropertyMapperForShader(Material->shader) : nullptr;
    if (const std::string* const property = mapper ? mapper->Map("ThirdColour") : nullptr)
        Material->SetColour(*property, engine::ToLinear(m_colour));
    Done = true;
}

MaterialFetcher ReplaceThirdColour(MaterialFetcher fetcher, const engine::Colour& colour) {
    return [fetcher = std::move(fetcher), colour](int32_t index) -> std::shared_ptr<AsyncMaterial> {
        std::shared_ptr<AsyncMaterial> source = fetcher(index);
        // None stays none, so callers still see that a sub-mesh has no material.
        return source ? std::make_shared<ReplaceThirdColourAsync>(std::move(source), colour) : nullptr;
    };
}

} // namespace game
