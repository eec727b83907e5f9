/*
 * Shows one reward or booster as a card and handles the player's tap on it. Setup stores the
 * reward and passes picture and amount to Show, while SetupBooster shows a booster without storing
 * a reward. Examine then goes by the type of the stored reward: it claims at once, or leads
 * through a purchase or popup whose callbacks claim later.
 */
#include "diary/DiaryRewardItemUI.h"

#include "dance/DanceStepManager.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemPopup.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "services/PurchaseServices.h"
#include "ui/CurrencyDisplay.h"
#include "ui/SimplePopupCreator.h"

namespace game {

namespace {

engine::Asset<engine::Sprite> FindPicture(const DiaryReward& reward) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // Handled first because currency needs no catalogue, while the other types do.
    if (reward.Type == "Currency")
        return CurrencyDisplay::CurrencyImage(ParseEnum<CurrencyType>(reward.ItemID));
    if (!catalogue)
        return {};
    const CatalogueManager& manager = catalogue->GetCatalogueManager();
    if (reward.Type != "Dance")
        return manager.GetSpriteForItem(manager.m_catalogueData.Find(reward.ItemID));
    const DanceStepDefinition* const step = DanceStepManager::Instance().GetDefinition(reward.ItemID);
    return step ? manager.m_thumbnailManager.GetThumbnail(step->icon) : engine::Asset<engine::Sprite>();
}

} // namespace

void DiaryRewardItemUI::Describe(engine::Describer<DiaryRewardItemUI>& type) {
    type.Base<Component>()
        .Field<&DiaryRewardItemUI::m_card>("m_card")
        .Field<&DiaryRewardItemUI::m_image>("m_image")
        .Field<&DiaryRewardItemUI::m_text>("m_text")
        .Field<&DiaryRewardItemUI::m_particles>("m_particles")
        .Field<&DiaryRewardItemUI::m_shadow>("m_shadow");
}

void DiaryRewardItemUI::Setup(const DiaryReward& reward, int index) {
    m_reward = reward;
    m_index = index;
    // Just currency shows an amount: 50 of it reads "x 50".
    Show(FindPicture(reward), reward.Type == "Currency" ? std::optional(reward.Quantity) : std::nullopt);
}

void DiaryRewardItemUI::SetupBooster(std::string_view id, int count) {
    const OffBoardBoosterInfo::BoosterInfo* const booster = OffBoardBoosterInfo::Instance().GetInfo(id);
    Show(booster ? booster->m_sprite : engine::Asset<engine::Sprite>(), count);
}

void DiaryRewardItemUI::Show(const engine::Asset<engine::Sprite>& picture, std::optional<int> amount) {
    // When no picture is found, the image keeps the one it had.
    if (picture && m_image)
        m_image->SetSprite(picture);
    GeneralHelpers::SetAndEnableText(m_text.Get(), amount ? "x " + std::to_string(*amount) : "");
}

void DiaryRewardItemUI::Puff() {
    for (engine::Component* const part :
         {static_cast<engine::Component*>(m_card.Get()), static_cast<engine::Component*>(m_image.Get()),
          static_cast<engine::Component*>(m_text.Get())})
        GeneralHelpers::EnableObject(part, false);
    GeneralHelpers::Enable(m_shadow.Get(), false);
    GeneralHelpers::Enable(m_particles.Get(), true);
}

// Currency is claimed at once and a "Cosmetic" after a look or a purchase. A "CUnlock" can be
// looked at but not claimed, hence the empty claim. Other types do nothing.
void DiaryRewardItemUI::Examine(const Claim& claim) {
    if (m_reward.Type == "Currency")
        claim(*this, false, nullptr);
    else if (m_reward.Type == "Cosmetic")
        ExamineWardrobeItem(claim);
    else if (m_reward.Type == "CUnlock")
        ExamineWardrobeItem({});
}

void DiaryRewardItemUI::ExamineWardrobeItem(const Claim& claim) {
    // Kept as a member because the buttons and the purchase answer after this method has returned.
    m_claim = claim;
    // Needs both a currency and a price above 0 to count as paid.
    const bool isFree = m_reward.Currency.empty() || m_reward.Price <= 0;
    if (claim && !isFree &&
        PurchaseServices::Get().PurchaseDiaryReward(m_reward, engine::Bind<&DiaryRewardItemUI::ClaimBought>(this)))
        return;

    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    // May be null, without a catalogue or for an unknown item. The popup then shows the bare item
    // id.
    const CatalogueItem* const item =
        catalogue ? catalogue->GetCatalogueManager().m_catalogueData.Find(m_reward.ItemID) : nullptr;
    SimplePopupCreator popup;
    if (claim)
        popup.AddButtons({{"<CLAIM_BUTTON>", true, engine::Bind<&DiaryRewardItemUI::ClaimExamined>(this)}});
    if (item) {
        CreatePopupForCatalogueItem(popup, *item, "<REWARD>");
        return;
    }
    popup.SetupPopup("<REWARD>", m_reward.ItemID);
    popup.CreatePopup();
}

void DiaryRewardItemUI::ClaimExamined() {
    // Bound to the button just when a claim was given, so m_claim isn't empty here.
    m_claim(*this, true, nullptr);
}

} // namespace game
