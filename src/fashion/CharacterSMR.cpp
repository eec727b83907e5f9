/*
 * Picks the renderer that a piece of clothing goes onto, and shapes the head's mesh by the numbers
 * in a catalogue item. The item's type chooses the renderer; for head items the sub-type chooses
 * which rows of blend shapes take the item's values. Nothing is kept between calls but the
 * renderers themselves.
 */
#include "fashion/CharacterSMR.h"

#include "fashion/CatalogueItem.h"

namespace game {

// An outfit gives m_outfit alone, so whoever needs m_outfitLower, the body or the head must take
// that field directly.
engine::Ref<engine::SkinnedMeshRenderer> CharacterSMR::GetRendererItem(ItemType type) const {
    switch (type) {
    case ItemType::Outfit:
        return m_outfit;
    case ItemType::Hair:
        return m_hair;
    case ItemType::Shoes:
        return m_shoes;
    case ItemType::Earrings:
        return m_earrings;
    case ItemType::MasksGlasses:
        return m_masksGlasses;
    case ItemType::Neck:
        return m_neck;
    case ItemType::Wrist:
        return m_wrist;
    default:
        return nullptr;
    }
}

// Face fills shapes 0-2 and 9-11, eyes 3-5 and 12-14, nose 6-8. No two kinds share a shape, so
// they can be set in any order.
void CharacterSMR::SetHeadBlendShapes(const CatalogueItemHead& item) const {
    switch (item.m_subType) {
    case HeadType::Face:
        SetSpecificBlendShapes(item, 0, 0);
        return SetSpecificBlendShapes(item, 9, 3);
    case HeadType::Nose:
        return SetSpecificBlendShapes(item, 6, 0);
    case HeadType::Eyes:
        SetSpecificBlendShapes(item, 3, 0);
        return SetSpecificBlendShapes(item, 12, 3);
    default:
        return;
    }
}

// Three shapes in a row. A list that ends early leaves the others as they are.
void CharacterSMR::SetSpecificBlendShapes(const CatalogueItemHead& item, size_t firstShape, size_t firstValue) const {
    // A face with four values sets shapes 0, 1, 2 and 9, while 10 and 11 stay. Without a head
    // nothing happens.
    for (size_t i = 0; i < 3 && m_head && firstValue + i < item.m_blendShapes.size(); ++i)
        m_head->SetBlendWeight(firstShape + i, item.m_blendShapes[firstValue + i]);
}

void CharacterSMR::Describe(engine::Describer<CharacterSMR>& type) {
    type.Field<&CharacterSMR::m_body>("m_body")
        .Field<&CharacterSMR::m_earrings>("m_earrings")
        .Field<&CharacterSMR::m_hair>("m_hair")
        .Field<&CharacterSMR::m_masksGlasses>("m_masksGlasses")
        .Field<&CharacterSMR::m_head>("m_head")
        .Field<&CharacterSMR::m_neck>("m_neck")
        .Field<&CharacterSMR::m_outfit>("m_outfit")
        .Field<&CharacterSMR::m_outfitLower>("m_outfitLower")
        .Field<&CharacterSMR::m_shoes>("m_shoes")
        .Field<&CharacterSMR::m_wrist>("m_wrist")
        .Field<&CharacterSMR::m_leftEyeLash>("m_leftEyeLash")
        .Field<&CharacterSMR::m_rightEyeLash>("m_rightEyeLash")
        .Field<&CharacterSMR::m_speechBubblePos>("m_speechBubblePos");
}

} // namespace game
