// What a character wears, as saves and leaderboards hold it: ids of catalogue items, empty for none.
#pragma once
#include "saves/SavedMembers.h"

namespace game {

struct CharacterHead final : SavedMembers<CharacterHead> {
    static void Describe(engine::Describer<CharacterHead>& type);

    std::string m_face;
    std::string m_brows;
    std::string m_nose;
    std::string m_eyes;
    std::string m_skinColour;
    std::string m_eyeColour;
};

struct CharacterMakeup final : SavedMembers<CharacterMakeup> {
    static void Describe(engine::Describer<CharacterMakeup>& type);

    std::string m_face;
    std::string m_lips;
};

struct CharacterCostume final : SavedMembers<CharacterCostume> {
    static void Describe(engine::Describer<CharacterCostume>& type);

    std::string Earrings;
    std::string Hair;
    std::string HairColour;
    std::string MasksGlasses;
    CharacterHead Head;
    std::string Neck;
    std::string Outfit;
    std::string Shoes;
    std::string Wrist;
    CharacterMakeup Makeup;
};

} // namespace game
