/*
 * Tells the save code which members a costume has and under which names. The costume lists its
 * head and makeup as fields beside the plain ids, and each of these two has a description of its
 * own.
 */
#include "player/CharacterCostume.h"

namespace game {

// The names are given as separate strings, so renaming a member leaves its described name as it
// was.
void CharacterHead::Describe(engine::Describer<CharacterHead>& type) {
    type.Field<&CharacterHead::m_face>("m_face")
        .Field<&CharacterHead::m_brows>("m_brows")
        .Field<&CharacterHead::m_nose>("m_nose")
        .Field<&CharacterHead::m_eyes>("m_eyes")
        .Field<&CharacterHead::m_skinColour>("m_skinColour")
        .Field<&CharacterHead::m_eyeColour>("m_eyeColour");
}

// This m_face is independent of the head's: each struct describes its own fields.
void CharacterMakeup::Describe(engine::Describer<CharacterMakeup>& type) {
    type.Field<&CharacterMakeup::m_face>("m_face").Field<&CharacterMakeup::m_lips>("m_lips");
}

void CharacterCostume::Describe(engine::Describer<CharacterCostume>& type) {
    type.Field<&CharacterCostume::Earrings>("Earrings")
        .Field<&CharacterCostume::Hair>("Hair")
        .Field<&CharacterCostume::HairColour>("HairColour")
        .Field<&CharacterCostume::MasksGlasses>("MasksGlasses")
        .Field<&CharacterCostume::Head>("Head")
        .Field<&CharacterCostume::Neck>("Neck")
        .Field<&CharacterCostume::Outfit>("Outfit")
        .Field<&CharacterCostume::Shoes>("Shoes")
        .Field<&CharacterCostume::Wrist>("Wrist")
        .Field<&CharacterCostume::Makeup>("Makeup");
}

} // namespace game
