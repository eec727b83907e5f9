#include "fashion/MeshProperties.h"

namespace game {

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
