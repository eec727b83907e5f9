/*
 * Shows up to three recommended items as cards, with the goals and the cost of the level, and
 * hands the player's clicks to its owner as events. SetupPopup fills the cards; a DressChoice
 * keeps the shared item and its own state, and ShowMoves counts the worn ones again after a
 * change. Wearing, buying and rerolling happen outside: the owner answers with UpdateItem or
 * PurchaseComplete. Looking at accessories is a mode in m_showingAccessories, in which the heroine
 * tries on a copy of her costume, and both ways of leaving it give her own back.
 */
#include "fashion/recommendation/DressRecommendationPopup.h"

#include "engine/animation/Animator.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeController.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/play/LevelTable.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "match3/view/ObjectivePanel.h"
#include "match3/view/ObjectiveRenderer.h"
#include "ui/CurrencyDisplay.h"
#include "ui/I2Tags.h"
#include "ui/PopupButtonSticker.h"

namespace game {

namespace {

using enum AvailableForRecommendation;
constexpr float kWornAlpha = 0.3f;

int GetCost(const CatalogueItem& item) {
    // The wardrobe's current price goes before the m_cost of the catalogue, which serves when
    // there is no wardrobe.
    auto* const wardrobe = engine::FindComponentOfType<WardrobeController>(true);
    return wardrobe ? wardrobe->GetCurrentCost(item) : item.m_cost;
}

// None: she wears what is hers again.
void TryOn(const CatalogueItem* item) {
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    auto costume = heroine ? heroine->GetPlayerCostume() : nullptr;
    if (!costume)
        return;
    if (item) {
        // Equip works on a copy; on the original it would change the player's real costume without
        // a purchase.
        costume = std::make_shared<Costume>(*costume);
        costume->Equip(item);
    }
    heroine->SetRendererCostume(costume, false);
}

} // namespace

void DressChoice::Describe(engine::Describer<DressChoice>& type) {
    type.Base<Component>()
        .Field<&DressChoice::m_itemImage>("m_itemImage")
        .Field<&DressChoice::m_equippedImage>("m_equippedImage")
        .Field<&DressChoice::m_bonusImage>("m_bonusImage")
        .Field<&DressChoice::m_bonusText>("m_bonusText")
        .Field<&DressChoice::m_bigActionButton>("m_bigActionButton")
        .Field<&DressChoice::m_rerollButton>("m_rerollButton")
        .Field<&DressChoice::m_actionButtonText>("m_actionButtonText")
        .Field<&DressChoice::m_itemNameText>("m_itemNameText")
        .Field<&DressChoice::m_buySprite>("m_buySprite")
        .Field<&DressChoice::m_wearSprite>("m_wearSprite")
        .Field<&DressChoice::m_frame>("m_frame");
}

void DressChoice::SetUpItemChoice(const RecommendationItems::Item& item) {
    // A card can be filled again, by a reroll or a tutorial, so whatever the last item left must
    // be reset here. The item must not be null.
    m_item = item;
    m_type = item->m_currentAvailable;
    const CatalogueItem& shown = *item->m_item;
    if (m_frame)
        m_frame->SetSprite(WardrobeController::GetTierFrame(shown.m_tier));
    if (m_itemNameText)
        m_itemNameText->SetText(shown.NameTag());
    if (m_itemImage)
        CatalogueHandler::Instance()->GetCatalogueManager().ConfigureItemImage(&shown, *m_itemImage);
    // Reads m_item and m_type, so both have to be set before. The two marks are hidden until
    // Select shows them for a worn item.
    EnableReshuffleButton(true);
    GeneralHelpers::Enable(m_equippedImage.Get(), false);
    GeneralHelpers::Enable(m_bonusImage.Get(), false);
    if (m_type == Worn)
        Select();
    else if (m_type == Owned)
        ShowButton(m_wearSprite, "<DRESS_RECOMMEND_WEAR_BUTTON>");
    else
        ShowButton(m_buySprite, std::string(CurrencyDisplay::CurrencyGlyph(shown.m_currency)) + std::to_string(GetCost(shown)));
}

void DressChoice::ShowButton(const engine::Asset<engine::Sprite>& sprite, const std::string& text) {
    // Undoes the dimming by Select, for a card whose worn item has been replaced.
    if (m_itemImage)
        m_itemImage->SetAlpha(1);
    if (m_actionButtonText)
        m_actionButtonText->SetText(text);
    GeneralHelpers::EnableObject(m_bigActionButton.Get(), true);
    if (engine::Image* const image = m_bigActionButton ? m_bigActionButton->GetComponent<engine::Image>() : nullptr)
        image->SetSprite(sprite);
}

void DressChoice::Select() {
    // From now on the card counts in ShowMoves and refuses a reshuffle button. The shared item
    // isn't touched.
    m_type = Worn;
    EnableReshuffleButton(false);
    GeneralHelpers::EnableObject(m_bigActionButton.Get(), false);
    GeneralHelpers::Enable(m_equippedImage.Get(), true);
    GeneralHelpers::Enable(m_bonusImage.Get(), true);
    if (m_itemImage)
        m_itemImage->SetAlpha(kWornAlpha);
    // One worn item is worth one move; ShowMoves adds them up.
    if (m_bonusText)
        m_bonusText->SetText("+1");
}

void DressChoice::EnableReshuffleButton(bool enable) {
    // True is just a wish: a worn item, or one whose CanReroll is false, gets no button.
    GeneralHelpers::EnableObject(m_rerollButton.Get(), enable && m_type != Worn && m_item && m_item->CanReroll);
}

void DressRecommendationPopup::Describe(engine::Describer<DressRecommendationPopup>& type) {
    type.Base<Popup>()
        .Field<&DressRecommendationPopup::m_levelText>("m_levelText")
        .Field<&DressRecommendationPopup::m_levelDescriptionText>("m_levelDescriptionText")
        .Field<&DressRecommendationPopup::m_match3ObjectiveHolder>("m_match3ObjectiveHolder")
        .Field<&DressRecommendationPopup::m_objective>("m_objective")
        .Field<&DressRecommendationPopup::m_facebookLeaderboard>("m_facebookLeaderboard")
        .Field<&DressRecommendationPopup::m_tournamentObjectiveHolder>("m_tournamentObjectiveHolder")
        .Field<&DressRecommendationPopup::m_itemChoices>("m_itemChoices")
        .Field<&DressRecommendationPopup::m_playButton>("m_playButton")
        .Field<&DressRecommendationPopup::m_movesSticker>("m_movesSticker")
        .Field<&DressRecommendationPopup::m_energyText>("m_energyText")
        .Field<&DressRecommendationPopup::m_energyContainer>("m_energyContainer")
        .Field<&DressRecommendationPopup::m_energyImage>("m_energyImage")
        .Action("ShowAccessory", &DressRecommendationPopup::ShowAccessory);
}

void DressRecommendationPopup::WhenCreated() {
    Popup::WhenCreated();
    for (int i = 0; i < int(m_itemChoices.size()); ++i) {
        // The bound index is both the card and the slot of the recommendation, so the order of
        // m_itemChoices has to match that of the items.
        const DressChoice& choice = *m_itemChoices[size_t(i)];
        if (choice.ActionButton())
            choice.ActionButton()->OnClick().Add(engine::Bind<&DressRecommendationPopup::OnDressChoiceClicked>(this, i));
        if (choice.RerollButton())
            choice.RerollButton()->OnClick().Add(engine::Bind<&DressRecommendationPopup::RerollItem>(this, i));
    }
}

void DressRecommendationPopup::SetupPopup(const IObjectiveSet* objectives, const DiaryLevelInfo* level,
                                          const std::array<RecommendationItems::Item, 3>& items,
                                          RecommendationEnvironment environment) {
    m_environment = environment;
    const bool isTournament = environment == RecommendationEnvironment::Tournament;
    GeneralHelpers::Enable(m_match3ObjectiveHolder.Get(), !isTournament);
    GeneralHelpers::Enable(m_tournamentObjectiveHolder.Get(), isTournament);
    if (m_levelText) {
        // The variable is set before the text that uses it; 0 stands for a missing level, as in a
        // tournament.
        I2Tags::Of(*m_levelText).SetVariable("LEVEL", int64_t(level ? level->DisplayedLevelNumber : 0));
        m_levelText->SetText(isTournament ? "<TOURNAMENT>" : "<CURRENT_LEVEL>");
    }
    // A default, which ShowGoals replaces for a set of objectives.
    if (m_levelDescriptionText)
        m_levelDescriptionText->SetText("<COLLECT_GEMS>");
    if (const auto* const story = dynamic_cast<const ObjectiveSet*>(objectives))
        ShowGoals(*story);
    else if (objectives && m_tournamentObjectiveHolder)
        objectives->ShowOn(*m_tournamentObjectiveHolder);
    for (size_t i = 0; i < m_itemChoices.size(); ++i) {
        // Cards past the third item and cards with an empty slot are hidden.
        const bool isFilled = i < items.size() && items[i];
        GeneralHelpers::EnableObject(m_itemChoices[i].Get(), isFilled);
        if (isFilled)
            m_itemChoices[i]->SetUpItemChoice(items[i]);
    }
    ShowEnergy(isTournament);
    ShowMoves();
}

void DressRecommendationPopup::ShowMoves() {
    if (!m_moves && m_movesSticker && m_playButton) {
        m_moves = &m_movesSticker->InstantiateAs<PopupButtonSticker>();
        m_moves->AttachToObject(m_playButton->GetObject(), {0.98f, 0.7f});
    }
    // With two cards worn COUNT becomes 2, and with none the sticker is hidden.
    const auto worn = std::ranges::count(m_itemChoices, Worn, [](const auto& choice) { return choice->ChoiceType(); });
    GeneralHelpers::EnableObject(m_moves.Get(), worn > 0);
    if (m_moves)
        m_moves->SetupText("<DRESS_BONUS_SUM>", "COUNT", int(worn));
}

void DressRecommendationPopup::ShowLeaderboard(std::shared_ptr<const BoardGenerator> generator,
                                               std::shared_ptr<const DiaryLevelInfo> level, const std::string& chapterType) {
    if (!m_facebookLeaderboard)
        return;
    m_facebookLeaderboard->GetObject().SetActive(true);
    m_facebookLeaderboard->SetupDressRecommendationLeaderboard(std::move(generator), std::move(level), chapterType);
}

void DressRecommendationPopup::ShowGoals(const ObjectiveSet& objectives) {
    if (m_levelDescriptionText)
        ObjectivePanel::DescribeGoal(*m_levelDescriptionText, objectives, &ObjectiveType::m_objectivesBannerText);
    for (const ObjectiveSet::Objective& objective : objectives.Objectives) {
        // An objective of an unknown type is left out; the others still get their renderers.
        const ObjectiveType* const type = BoardGeneratorData::ObjectiveTypes->FindObjectiveType(objective.m_objectiveType);
        if (!type)
            continue;
        if (m_objective && m_match3ObjectiveHolder)
            m_objective->Instantiate(m_match3ObjectiveHolder.Get())
                .GetComponent<ObjectiveRenderer>()
                ->Setup(*type, objective.m_count);
    }
}

void DressRecommendationPopup::ShowEnergy(bool isTournament) {
    const LifeManager* const lives = LifeManager::Instance();
    // Shown where the start costs energy: not in a tournament, and not under the life system,
    // where TryTriggerMatch3 just checks the lives.
    const bool isShown = !isTournament && lives && !LifeManager::USE_LIFE_SYSTEM;
    GeneralHelpers::Enable(m_energyContainer.Get(), isShown);
    if (!isShown)
        return;
    const bool isFree = lives->GetCurrentModification() == LifeManager::LifeModification::InfiniteLives;
    if (m_energyImage)
        m_energyImage->SetSprite(isFree ? lives->GetInfiniteLivesSprite() : lives->GetHeartSprite());
    if (m_energyText && !isFree)
        m_energyText->SetText("-" + std::to_string(Match3Settings::Instance().EnergyRequiredToPlay));
}

void DressRecommendationPopup::OnDressChoiceClicked(int index) {
    DressChoice& choice = *m_itemChoices[size_t(index)];
    // Read before Select changes it to Worn. The event must carry Owned, or ItemClicked would take
    // the item for one she already wears and not dress her.
    const AvailableForRecommendation type = choice.ChoiceType();
    if (type == Owned)
        choice.Select(); // before she has changed
    ShowMoves();
    OnDressClick.Raise(type, choice.Item());
    if (m_facebookLeaderboard)
        m_facebookLeaderboard->ResetCostumeOverride(false);
}

void DressRecommendationPopup::RerollItem(int index) {
    // Nothing changes yet; the new item comes through UpdateItem once the owner has settled the
    // purchase.
    OnItemReroll.Raise(index);
}

void DressRecommendationPopup::UpdateItem(size_t choice, const RecommendationItems::Item& item) {
    // There may be fewer cards than slots. The moves are counted again, since the new item may be
    // a worn one or replace one.
    if (choice < m_itemChoices.size())
        m_itemChoices[choice]->SetUpItemChoice(item);
    ShowMoves();
}

void DressRecommendationPopup::PurchaseComplete(std::string_view itemID) {
    // Matched by id, and marked as worn from here on, because the owner puts a bought item on at
    // once.
    for (const auto& choice : m_itemChoices)
        if (choice->Item() && choice->Item()->m_item->m_itemID == itemID)
            choice->Select();
    ShowMoves();
}

void DressRecommendationPopup::EnableReshuffleButtons(bool enable) {
    for (const auto& choice : m_itemChoices)
        choice->EnableReshuffleButton(enable);
}

void DressRecommendationPopup::ShowAccessory(int choice) {
    // The index must be that of an existing card; one without an item does nothing.
    const RecommendationItems::Item& item = m_itemChoices[size_t(choice)]->Item();
    if (!item)
        return;
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->LookCloser(int(m_environment), item->m_item->m_itemType);
    if (m_facebookLeaderboard)
        m_facebookLeaderboard->ResetCostumeOverride(false);
    TryOn(item->m_item);
    // Going from one accessory to the next changes the camera and the costume; the animation and
    // the event belong to the first step into the mode.
    if (std::exchange(m_showingAccessories, true))
        return;
    SetTrigger("accessoriesStatic");
    OnAccessoryShown.Raise();
}

void DressRecommendationPopup::CancelAccessories() {
    m_showingAccessories = false;
    SetTrigger("cancel");
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->LookCloser(int(m_environment), ItemType::None);
    TryOn(nullptr);
}

void DressRecommendationPopup::SetTrigger(std::string_view trigger) {
    if (auto* const animator = GetComponent<engine::Animator>())
        animator->SetTrigger(trigger);
}

// Another popup has lain on it.
void DressRecommendationPopup::WhenEnabled() {
    Popup::WhenEnabled();
    // The mode outlasts the time when the popup was disabled, so the animation is triggered for it
    // again.
    if (m_showingAccessories)
        SetTrigger("accessoriesStatic");
}

// Also by a tap outside or the back key.
void DressRecommendationPopup::Close() {
    // The first close leaves the accessories, the second one the popup.
    if (m_showingAccessories)
        CancelAccessories();
    else
        ForceClose();
}

void DressRecommendationPopup::ForceClose() {
    // Goes out in one step, so clothes that were just tried on come off here, without the camera
    // or the animation.
    if (std::exchange(m_showingAccessories, false))
        TryOn(nullptr);
    // Raised while the popup still exists, then cleared so that a second call announces nothing.
    OnCloseButtonPressed.Raise();
    OnCloseButtonPressed.Clear();
    // The base must be named: the popup's own Close would call ForceClose again without end.
    Popup::Close();
}

} // namespace game
