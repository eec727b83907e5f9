/*
 * Gives the engine the fields of a painted mark and of its colours, each under a text name.
 */
#include "fashion/MakeupPatch.h"

namespace game {

void MakeupPatch::ColourTint::Describe(engine::Describer<ColourTint>& type) {
    type.Field<&ColourTint::m_colour>("m_colour").Field<&ColourTint::m_tintInfluence>("m_tintInfluence");
}

// m_colourStrengths is a list of ColourTint, which is why that type needs a description of its
// own.
void MakeupPatch::Describe(engine::Describer<MakeupPatch>& type) {
    type.Field<&MakeupPatch::m_texture>("m_texture")
        .Field<&MakeupPatch::m_x>("m_x")
        .Field<&MakeupPatch::m_y>("m_y")
        .Field<&MakeupPatch::m_rgb>("m_rgb")
        .Field<&MakeupPatch::m_colourStrengths>("m_colourStrengths")
        .Field<&MakeupPatch::m_strength>("m_strength")
        .Field<&MakeupPatch::m_flipH>("m_flipH")
        .Field<&MakeupPatch::m_glitterThreshold>("m_glitterThreshold");
}

} // namespace game
