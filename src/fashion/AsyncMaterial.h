// Materials of clothes, made ready over several frames: their pictures have to arrive.
#pragma once
#include "engine/core/Routine.h"
#include "engine/display/Material.h"
#include "fashion/MaterialManager.h"
#include "fashion/MeshProperties.h"
#include "services/TextureManager.h"

#include <functional>

namespace game {

class AsyncMaterial {
public:
    virtual ~AsyncMaterial() = default;
    virtual engine::Routine Process() = 0;

    engine::Asset<engine::Material> Material; // none until it is done, and when there is no such material
    bool Done = false;
};

// A copy of a named material that looks as the mesh's properties say.
class AsyncMaterialImpl final : public AsyncMaterial {
public:
    AsyncMaterialImpl(const MaterialManager& materials, const TextureManager& textures, int32_t index,
                      const MeshProperties& properties, std::string name) :
        m_materials(materials), m_textures(textures), m_index(index), m_properties(properties), m_name(std::move(name)) {}
    engine::Routine Process() override;

private:
    const MaterialManager& m_materials;
    const TextureManager& m_textures;
    int32_t m_index;
    const MeshProperties& m_properties; // of the catalogue, which stays
    std::string m_name;
};

// Another material whose third colour is replaced: that of an outfit through which skin shows.
class ReplaceThirdColourAsync final : public AsyncMaterial {
public:
    ReplaceThirdColourAsync(std::shared_ptr<AsyncMaterial> source, const engine::Colour& colour) :
        m_source(std::move(source)), m_colour(colour) {}
    engine::Routine Process() override;

private:
    std::shared_ptr<AsyncMaterial> m_source;
    engine::Colour m_colour;
};

// Gives the material of a sub-mesh, or none.
using MaterialFetcher = std::function<std::shared_ptr<AsyncMaterial>(int32_t index)>;
MaterialFetcher ReplaceThirdColour(MaterialFetcher fetcher, const engine::Colour& colour);

} // namespace game
