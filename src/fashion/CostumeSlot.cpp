/*
 * Finds the one place on the character that a catalogue item takes up, from its type and, for
 * makeup and heads, its sub-type. The overload for an item takes both out of it and hands them to
 * the overload for type and number, which leaves the two divided types to the helpers. Whatever
 * matches no case comes out as Noof, which is also the number of slots, so a caller has to rule it
 * out before using the result as an index.
 */
#include "fashion/CostumeSlot.h"

#include "fashion/CatalogueItem.h"

namespace game {

namespace {

CostumeSlot SlotForHead(int32_t subType) {
    // The cast from a plain number checks nothing, so a number that names no HeadType gets past
    // the cases and ends at Noof.
    switch (HeadType(subType)) {
    case HeadType::Face:
        return CostumeSlot::FaceShape;
    case HeadType::Nose:
        return CostumeSlot::Nose;
    case HeadType::Eyes:
        return CostumeSlot::EyeShape;
    case HeadType::SkinColour:
        return CostumeSlot::SkinColour;
    case HeadType::EyeColour:
        return CostumeSlot::EyeColour;
    }
    return CostumeSlot::Noof;
}

CostumeSlot SlotForMakeup(int32_t subType) {
    switch (MakeupType(subType)) {
    case MakeupType::Face:
        return CostumeSlot::FaceMakeup;
    case MakeupType::Lips:
        return CostumeSlot::LipsMakeup;
    }
    return CostumeSlot::Noof;
}

} // namespace

CostumeSlot CostumeSlotUtil::SlotForItem(const CatalogueItem* item) {
    return item ? SlotForItem(item->m_itemType, item->GetSubType()) : CostumeSlot::Noof;
}

CostumeSlot CostumeSlotUtil::SlotForItem(ItemType type, int32_t subType) {
    switch (type) {
    case ItemType::None:
        return CostumeSlot::Noof;
    case ItemType::Outfit:
        return CostumeSlot::Outfit;
    case ItemType::Hair:
        return CostumeSlot::Hair;
    case ItemType::Shoes:
        return CostumeSlot::Shoes;
    case ItemType::Makeup:
        return SlotForMakeup(subType);
    case ItemType::Earrings:
        return CostumeSlot::Earrings;
    case ItemType::MasksGlasses:
        return CostumeSlot::MasksGlasses;
    case ItemType::Neck:
        return CostumeSlot::Neck;
    case ItemType::Wrist:
        return CostumeSlot::Wrist;
    case ItemType::Head:
        return SlotForHead(subType);
    case ItemType::HairColour:
        return CostumeSlot::HairColour;
    }
    return CostumeSlot::Noof;
}

} // namespace game
