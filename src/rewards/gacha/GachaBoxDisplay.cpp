/*
 * Dresses up the small picture of a prize box from its ID: GachaAssetsManager supplies the box
 * art, the tag's icon and one colour shared by icon and lettering. Without the manager the
 * pictures stay as they were, and a picture that isn't set is passed over.
 */
#include "rewards/gacha/GachaBoxDisplay.h"

#include "engine/canvas/Image.h"
#include "ui/GachaAssetsManager.h"

namespace game {

void GachaBoxDisplay::Describe(engine::Describer<GachaBoxDisplay>& type) {
    type.Base<Component>()
        .Field<&GachaBoxDisplay::m_box>("m_box")
        .Field<&GachaBoxDisplay::m_tagIcon>("m_tagIcon")
        .Field<&GachaBoxDisplay::m_tagString>("m_tagString");
}

void GachaBoxDisplay::Setup(std::string_view gachaID) {
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    if (!art)
        return;
    if (m_box)
        m_box->SetSprite(art->GetImage(art->GetBoxType(gachaID)));
    const engine::Colour colour = art->GetTagColour(gachaID);
    if (m_tagIcon) {
        m_tagIcon->SetSprite(art->GetTagTypeIcon(art->GetGachaTagType(gachaID)));
        m_tagIcon->SetColour(colour);
    }
    if (m_tagString)
        m_tagString->SetColour(colour);
}

} // namespace game
