/*
 * Translates between costumes made of catalogue items and costumes made of ids. A worn costume is
 * written out slot by slot as ids for the player's profile; a designers' costume goes the other
 * way, each id being looked up in the catalogue and the item put into its slot. That second way is
 * taken once, and its result is then handed out again and again.
 */
#include "fashion/Costume.h"

#include "engine/core/Log.h"
#include "fashion/CatalogueManager.h"

namespace game {

std::string Costume::ItemID(CostumeSlot slot) const {
    const CatalogueItem* const item = GetOutfitItem(slot);
    return item ? item->m_itemID : std::string();
}

// Looks only into the slot where the item would go, and compares ids, so a different object with
// the same id counts as worn.
bool Costume::IsEquiped(const CatalogueItem* item) const {
    const CatalogueItem* const worn = GetOutfitItem(CostumeSlotUtil::SlotForItem(item));
    return worn && worn->m_itemID == item->m_itemID;
}

// An empty slot is saved as an empty id.
CharacterCostume Costume::ToPlayerProfileCostume() const {
    CharacterCostume saved;
    saved.Earrings = ItemID(CostumeSlot::Earrings);
    saved.Hair = ItemID(CostumeSlot::Hair);
    saved.HairColour = ItemID(CostumeSlot::HairColour);
    saved.MasksGlasses = ItemID(CostumeSlot::MasksGlasses);
    saved.Neck = ItemID(CostumeSlot::Neck);
    saved.Outfit = ItemID(CostumeSlot::Outfit);
    saved.Shoes = ItemID(CostumeSlot::Shoes);
    saved.Wrist = ItemID(CostumeSlot::Wrist);
    saved.Head.m_face = ItemID(CostumeSlot::FaceShape);
    saved.Head.m_nose = ItemID(CostumeSlot::Nose);
    saved.Head.m_eyes = ItemID(CostumeSlot::EyeShape);
    saved.Head.m_skinColour = ItemID(CostumeSlot::SkinColour);
    saved.Head.m_eyeColour = ItemID(CostumeSlot::EyeColour);
    saved.Makeup.m_face = ItemID(CostumeSlot::FaceMakeup);
    saved.Makeup.m_lips = ItemID(CostumeSlot::LipsMakeup);
    return saved;
}

// The catalogue matters only in the first call; later ones get the same costume whatever they
// pass. As it is shared, putting something on it changes it for everyone: copy it first.
const std::shared_ptr<Costume>& CharacterCostumeDefault::GetCostume(const CatalogueManager& catalogue) {
    if (m_defaultCostume)
        return m_defaultCostume;
    m_defaultCostume = std::make_shared<Costume>();
    const auto equip = [&](const std::string& id, ItemType type) {
        // The type has to match as well as the id. An empty id passes without a word, an unknown
        // one is logged, and the remaining items are still put on.
        const CatalogueItem* const item = catalogue.m_catalogueData.Find(id, type);
        if (!item && !id.empty())
            engine::LogWarningOnce("The catalogue lacks " + id + " of a default costume");
        m_defaultCostume->Equip(item);
    };
    equip(m_earrings, ItemType::Earrings);
    equip(m_hair, ItemType::Hair);
    equip(m_hairColour, ItemType::HairColour);
    equip(m_masksGlasses, ItemType::MasksGlasses);
    equip(m_neck, ItemType::Neck);
    equip(m_outfit, ItemType::Outfit);
    equip(m_shoes, ItemType::Shoes);
    equip(m_wrist, ItemType::Wrist);
    // All of these are of the type Head. The slot follows from the item that is found, not from
    // the field that names it; if two ids lead to the same slot, the later one stays.
    for (const std::string* id :
         {&m_head.m_face, &m_head.m_brows, &m_head.m_nose, &m_head.m_eyes, &m_head.m_skinColour, &m_head.m_eyeColour})
        equip(*id, ItemType::Head);
    equip(m_makeup.m_face, ItemType::Makeup);
    equip(m_makeup.m_lips, ItemType::Makeup);
    return m_defaultCostume;
}

// The finished costume isn't registered, only the ids it is made from.
void CharacterCostumeDefault::Describe(engine::Describer<CharacterCostumeDefault>& type) {
    type.Field<&CharacterCostumeDefault::m_earrings>("m_earrings")
        .Field<&CharacterCostumeDefault::m_hair>("m_hair")
        .Field<&CharacterCostumeDefault::m_hairColour>("m_hairColour")
        .Field<&CharacterCostumeDefault::m_masksGlasses>("m_masksGlasses")
        .Field<&CharacterCostumeDefault::m_head>("m_head")
        .Field<&CharacterCostumeDefault::m_neck>("m_neck")
        .Field<&CharacterCostumeDefault::m_outfit>("m_outfit")
        .Field<&CharacterCostumeDefault::m_shoes>("m_shoes")
        .Field<&CharacterCostumeDefault::m_wrist>("m_wrist")
        .Field<&CharacterCostumeDefault::m_makeup>("m_makeup");
}

} // namespace game
