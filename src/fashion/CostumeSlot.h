// The places where a character wears things, one item each.
#pragma once
#include "fashion/CatalogueTypes.h"

namespace game {

class CatalogueItem;

enum class CostumeSlot : int32_t {
    SkinColour,
    FaceShape,
    FaceMakeup,
    LipsMakeup,
    EyeShape,
    EyeColour,
    Nose,
    Neck,
    Wrist,
    Hair,
    HairColour,
    Outfit,
    Shoes,
    Earrings,
    MasksGlasses,
    Noof, // their number, and no slot at all
};
constexpr size_t kCostumeSlots = size_t(CostumeSlot::Noof);

struct CostumeSlotUtil {
    // Noof for what has none, no item included.
    static CostumeSlot SlotForItem(const CatalogueItem* item);
    // The sub-type only matters for makeup and heads.
    static CostumeSlot SlotForItem(ItemType type, ItemSubType subType) { return SlotForItem(type, subType.GetNumber()); }
    static CostumeSlot SlotForItem(ItemType type, int32_t subType);
};

} // namespace game
