// How a mesh of a catalogue item looks: textures, colours and numbers for each of its materials, by names that hold for all
// shaders.
#pragma once
#include "engine/core/Describe.h"
#include "engine/core/Routine.h"
#include "engine/display/Material.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace game {

class TextureManager;

struct MaterialProperties {
    static void Describe(engine::Describer<MaterialProperties>& type);
    // Waits for pictures. What the material's shader does not know is left out.
    engine::Routine ApplyToMaterial(engine::Asset<engine::Material> material, const TextureManager& textures) const;

    std::map<std::string, std::string> m_textures;
    std::map<std::string, engine::Colour> m_colours;
    std::map<std::string, float> m_floats;
    std::map<std::string, engine::Vector4> m_vec4s;
};

struct MeshProperties {
    struct MaterialIdentifier {
        static void Describe(engine::Describer<MaterialIdentifier>& type);
        auto operator<=>(const MaterialIdentifier&) const = default;

        int32_t idx = 0;     // of the sub-mesh
        std::string variant; // hair colours have one for each kind of hair mesh
    };
    static void Describe(engine::Describer<MeshProperties>& type);
    // Does nothing when there are none for that sub-mesh and variant.
    engine::Routine ApplyToMaterial(engine::Asset<engine::Material> material, int32_t index, std::string variant,
                                    const TextureManager& textures) const;

    // To all sub-meshes, one after the other.
    engine::Routine ApplyToMaterials(std::vector<engine::Asset<engine::Material>> materials, std::string variant,
                                     const TextureManager& textures) const;

    // For tools that make and check catalogues.
    std::set<std::string> Variants() const;
    void Copy(const std::string& oldVariant, const std::string& newVariant);
    void Delete(const std::string& variant);
    void Rename(const std::string& oldVariant, const std::string& newVariant);

    std::string m_meshName;
    std::map<MaterialIdentifier, MaterialProperties> m_materials;
};

} // namespace game
