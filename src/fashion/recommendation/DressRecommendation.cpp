/*
 * Leads the player from a chosen level, past a popup with recommended clothes, into the match.
 * Open keeps the level and the success callback, lets m_recommendation choose, and either shows
 * the popup or goes straight to TryTriggerMatch3, which takes the cost and calls back. Clicks in
 * the popup return here as events: ItemClicked and ItemBought dress the heroine through Wear,
 * Reroll changes a slot, and OnPlayButtonClicked starts the level. m_popup tells the methods
 * whether the choice is still on screen, so it must stay set until the level has been paid for and
 * started.
 */
#include "fashion/recommendation/DressRecommendation.h"

#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeMenu.h"
#include "fashion/recommendation/DressRecommendationPopup.h"
#include "framework/MakeTerm.h"
#include "framework/ParseEnum.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/LevelStory.h"
#include "match3/play/LifeManager.h"
#include "match3/play/Match3Results.h"
#include "match3/rules/BoardProperties.h"
#include "player/Inventory.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "services/AudioHandler.h"
#include "services/PurchaseServices.h"
#include "ui/MenuScreenType.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Bind;

namespace {

using enum AvailableForRecommendation;

constexpr std::string_view kForwardSound = "ui_BRX_button_forward";
// Compared with the completed levels: with 0 to 3 done the level starts at once, from 4 on the
// popup can come.
constexpr int kLevelsWithoutChoice = 4; // newcomers only play

CatalogueManager* GetCatalogue() {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    return handler ? &handler->GetCatalogueManager() : nullptr;
}

const CatalogueItem* GetWornOutfit() {
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    const auto costume = heroine ? heroine->GetPlayerCostume() : nullptr;
    return costume ? costume->GetOutfitItem(CostumeSlot::Outfit) : nullptr;
}

TileColour GetColour(const CatalogueItem* item) {
    return item ? engine::Asset<TileColourTags>("TileColourTags")->GetColourBoosterColour(item->m_tags) : TileColourNone;
}

} // namespace

void DressRecommendation::Describe(engine::Describer<DressRecommendation>& type) {
    type.Base<Component>()
        .Field<&DressRecommendation::m_dressRecommendationPopup>("m_dressRecommendationPopup")
        .Field<&DressRecommendation::m_delayShowHide>("m_delayShowHide")
        .Field<&DressRecommendation::m_reshuffleCost>("m_reshuffleCost");
}

void DressRecommendation::WhenCreated() {
    if (!RegisterInstance())
        return;
    // Added once this object is registered as the instance; WhenDestroyed must remove the same
    // pairs of event and method.
    Match3Results::OnMatch3Success.Add(Bind<&DressRecommendation::LevelWon>(this));
    InstantMessageSystem::AddListener(PlayerManager::BETTER_PROFILE_LOADED, Bind<&DressRecommendation::OnBetterProfile>(this));
    InstantMessageSystem::AddListener(PlayerManager::PROFILE_SAVED, Bind<&DressRecommendation::ShowLeaderboard>(this));
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&DressRecommendation::OnInventoryChanged>(this));
}

void DressRecommendation::WhenDestroyed() {
    Match3Results::OnMatch3Success.Remove(Bind<&DressRecommendation::LevelWon>(this));
    InstantMessageSystem::RemoveListener(PlayerManager::BETTER_PROFILE_LOADED, Bind<&DressRecommendation::OnBetterProfile>(this));
    InstantMessageSystem::RemoveListener(PlayerManager::PROFILE_SAVED, Bind<&DressRecommendation::ShowLeaderboard>(this));
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&DressRecommendation::OnInventoryChanged>(this));
}

bool DressRecommendation::OnInventoryChanged() {
    // Just a mark: the lists are built again by the next Open, and a popup that is up keeps its
    // items.
    m_needsResetup = true;
    return false;
}

bool DressRecommendation::OnBetterProfile() {
    // ForceClose raises OnCloseButtonPressed, so OnClosePressed runs as if the player had closed
    // the popup, and that is what clears m_popup.
    if (m_popup) {
        m_popup->SetInstantClose(true);
        m_popup->ForceClose();
    }
    return true;
}

void DressRecommendation::SetupItemsForRecommendation() {
    // Before the first Open there is no chapter type; the mark then stays set, so that Open does
    // the work.
    if (m_chapterType.empty())
        return;
    m_needsResetup = false;
    m_items.Setup(m_chapterType);
}

// ---- Choosing

void DressRecommendation::Open(std::shared_ptr<BoardGenerator> generator, const std::string& chapterType,
                               std::shared_ptr<const DiaryLevelInfo> level, RecommendationEnvironment environment,
                               const StartLevel& success) {
    if (!PlayerManager::CurrentProfile() || PopupManager::IsAnyOpen())
        return;
    m_generator = std::move(generator);
    m_diaryLevel = std::move(level);
    m_environment = environment;
    m_success = success;
    const bool isTournament = environment == RecommendationEnvironment::Tournament;
    // A tournament is told apart by its board's random seed, since it has no level id. In other
    // environments the diary level is read here and must not be null.
    m_recommendation.Begin({.environment = environment,
                            .id = isTournament ? std::string() : m_diaryLevel->LevelIDForScoring,
                            .tournamentSeed = isTournament ? m_generator->Recipe()->m_randSeed : 0});
    if (!LevelStory::Current || LevelStory::Current->CompletedLevels() < kLevelsWithoutChoice) {
        TryTriggerMatch3(true);
        return;
    }
    if (chapterType != m_chapterType || m_needsResetup) {
        m_chapterType = chapterType;
        SetupItemsForRecommendation();
    }
    const bool hasOutfits = !m_items.Get(ItemType::Outfit).empty();
    if (hasOutfits)
        m_recommendation.Choose();
    // FindWornOutfit may dress her anew and so change m_items, which happens after Choose has
    // picked from them.
    const std::string worn = hasOutfits ? FindWornOutfit() : std::string();
    if (m_recommendation.GetOutfit())
        return OpenPopup();
    // Nothing to recommend: she keeps an outfit that suits the chapter, and without one she goes
    // in the default costume.
    if (CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale(); heroine && worn.empty())
        heroine->WearDefaultCostume();
    TryTriggerMatch3(true);
}

// The outfit that the player comes in. One that can't be danced in here is changed for the first one that can.
std::string DressRecommendation::FindWornOutfit() {
    const auto& costume = PlayerManager::CurrentProfile()->FemaleCharacterCostume;
    if (costume)
        m_dressIdOnEntry = costume->Outfit;
    const CatalogueItem* const worn = GetCatalogue()->m_catalogueData.Find(m_dressIdOnEntry);
    if (worn && !(worn->GetSubType() == OutfitType::Training) && worn->SuitableForChapterType(m_chapterType))
        return m_dressIdOnEntry;
    const Item other = m_items.FindNotWornOutfit();
    if (!other)
        return {};
    m_dressIdOnEntry = other->m_item->m_itemID;
    Wear(*other->m_item);
    return m_dressIdOnEntry;
}

// ---- The popup

void DressRecommendation::OpenPopup() {
    PopupManager* const popups = PopupManager::Instance();
    if (!popups || !m_dressRecommendationPopup) {
        TryTriggerMatch3(true);
        return;
    }
    // Closing doesn't reset the count, a start with the play button does. Two closed popups and a
    // third one that leads to play report 1, 2 and 3.
    ++m_indecisionCount;
    InstantMessageSystem::SendMessage(DRESS_CHOICE_START_MESSAGE);
    m_popup = &m_dressRecommendationPopup->InstantiateAs<DressRecommendationPopup>(popups->GetPopupsContainer());
    m_popup->SetPriority(popups->GetHighestPriority() + 10);
    m_popup->SetupPopup(m_generator->ObjectiveSet.get(), m_diaryLevel.get(), m_recommendation.GetItems(), m_environment);
    ShowLeaderboard();
    m_popup->OnDressClick.Add(Bind<&DressRecommendation::ItemClicked>(this));
    m_popup->OnItemReroll.Add(Bind<&DressRecommendation::ShowRerollPopup>(this));
    m_popup->OnCloseButtonPressed.Add(Bind<&DressRecommendation::OnClosePressed>(this));
    if (m_popup->GetPlayButton())
        m_popup->GetPlayButton()->OnClick().Add(Bind<&DressRecommendation::OnPlayButtonClicked>(this));
    m_popup->GetObject().SetActive(true);
    CallLater(double(m_delayShowHide), Bind<&DressRecommendation::MoveCamera>(this));
    if (m_environment != RecommendationEnvironment::Tournament)
        OnDressRecommendationOpen.Raise();
}

// Of who has danced the level before, as the backend knows them now.
bool DressRecommendation::ShowLeaderboard() {
    // Runs at opening and again with every PROFILE_SAVED message, hence the test for a popup.
    // Environments other than Replay show no leaderboard.
    if (m_popup && m_environment == RecommendationEnvironment::Replay && m_diaryLevel)
        m_popup->ShowLeaderboard(m_generator, m_diaryLevel, m_chapterType);
    return true;
}

void DressRecommendation::MoveCamera() {
    // The popup may have been closed during the delay; then the camera stays where closing has
    // sent it.
    if (m_popup)
        WardrobeMenu::Get().LerpForDressRecommendation(m_environment);
}

TransactionEnvironment DressRecommendation::GetTransactionEnvironment() const {
    using Environment = TransactionEnvironment;
    // Both tables are indexed by the number of m_environment, so they must keep the order and the
    // length of RecommendationEnvironment. The value 2, with accessories on show, gives
    // ReplayAccessoriesRecommendation.
    constexpr Environment ofOutfits[] = {Environment::DressRecommendation, Environment::TournamentDressRecommendation,
                                         Environment::ReplayDressRecommendation};
    constexpr Environment ofAccessories[] = {Environment::AccessoriesRecommendation,
                                             Environment::TournamentAccessoriesRecommendation,
                                             Environment::ReplayAccessoriesRecommendation};
    if (!m_popup)
        return Environment::DressRecommendation;
    return (m_popup->ShowingAccessories() ? ofAccessories : ofOutfits)[size_t(m_environment)];
}

void DressRecommendation::ItemClicked(AvailableForRecommendation available, Item item) {
    m_clickedItem = item;
    // Purchased is final: a later click must not turn it back into Interacted for the analytics.
    if (item->InteractionType != InteractionType::Purchased)
        item->InteractionType = InteractionType::Interacted;
    if (available == Worn)
        return;
    AudioHandler::Play(kForwardSound);
    WardrobeController* const wardrobe = engine::FindComponentOfType<WardrobeController>(true);
    // An owned item is put on at once. Another one goes to the wardrobe's purchase popup, and is
    // worn after ItemBought has heard of success.
    if (available == Owned)
        Wear(*item->m_item);
    else if (wardrobe)
        wardrobe->ShowItemPurchasePopup(*item->m_item, GetTransactionEnvironment(), Bind<&DressRecommendation::ItemBought>(this));
}

void DressRecommendation::ItemBought(PurchaseResult result) {
    if (result != PurchaseResult::Success || !m_clickedItem)
        return;
    m_clickedItem->InteractionType = InteractionType::Purchased;
    if (m_popup)
        m_popup->PurchaseComplete(m_clickedItem->m_item->m_itemID);
    InstantMessageSystem::SendMessage(DRESS_CHOICE_PURCHASE_MESSAGE);
    Wear(*m_clickedItem->m_item);
}

void DressRecommendation::Wear(const CatalogueItem& item) {
    // Done before the test for a heroine, so that m_items and the wardrobe learn of the item even
    // when she isn't there to dress.
    OnItemEquipped(item, true);
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    const auto costume = heroine ? heroine->GetPlayerCostume() : nullptr;
    if (!costume)
        return;
    costume->Equip(&item);
    heroine->SaveCostume(GetTransactionEnvironment());
    PlayerManager::SavePlayerProfile();
    // Trying on gives the renderer a copy of the costume. The animated swap needs the player's own
    // costume there, so it is put back first.
    if (!heroine->IsRendererCostumeActive(costume.get()))
        heroine->SetRendererCostume(costume, false); // she was trying something on
    heroine->SwapSingleOutfitWithAnim(*costume, item);
}

void DressRecommendation::OnItemEquipped(const CatalogueItem& item, bool updateWardrobe) {
    WardrobeController* const wardrobe = updateWardrobe ? engine::FindComponentOfType<WardrobeController>(true) : nullptr;
    if (wardrobe)
        wardrobe->UpdateWardrobeWithNewItem(item);
    m_items.SetWorn(item);
}

void DressRecommendation::ShowRerollPopup(int slot) {
    // The callback of the purchase brings no slot, so it is remembered here; slot 0 is the outfit.
    m_rerolledSlot = slot;
    PurchaseServices::Get().PurchaseAction({.type = ActionPurchaseType::ReshuffleDressRecommendationItem,
                                            .cost = m_reshuffleCost,
                                            .environment = GetTransactionEnvironment(),
                                            .advert = AdPlacementType::ReshuffleRecommendedItem,
                                            .whenDone = Bind<&DressRecommendation::Reroll>(this)});
}

void DressRecommendation::Reroll(PurchaseResult result) {
    const size_t slot = size_t(m_rerolledSlot);
    // Cancelled is tested before the draw, so the slot stays as it was. A refused reroll likewise
    // ends without a save.
    if (result == PurchaseResult::Cancelled || !m_recommendation.Reroll(slot))
        return;
    if (m_popup)
        m_popup->UpdateItem(slot, m_recommendation.GetItems()[slot]);
    PlayerManager::SavePlayerProfile();
}

void DressRecommendation::RecommendNotWornOutfit() {
    if (m_recommendation.ChooseNotWornOutfit() && m_popup)
        m_popup->UpdateItem(0, m_recommendation.GetOutfit());
}

void DressRecommendation::EnableReshuffleButtons(bool enable) {
    if (m_popup)
        m_popup->EnableReshuffleButtons(enable);
}

// ---- Into the level

bool DressRecommendation::TryTriggerMatch3(bool playSound) {
    if (playSound)
        AudioHandler::Play(kForwardSound);
    LifeManager* const lives = LifeManager::Instance();
    // Depends on m_popup, so ClosePopup must come after this method: without the popup a
    // tournament would be charged in lives.
    const bool isPaidWithTickets = m_popup && m_environment == RecommendationEnvironment::Tournament;
    if (lives && !isPaidWithTickets) {
        const bool usesLives = LifeManager::USE_LIFE_SYSTEM;
        // With the life system the lives are just checked here, and too few lead to RefillLives.
        // Without it ConsumeForMatch3 takes the cost itself. If 5 are required, 4 fail and 5 pass.
        if (usesLives && lives->GetCurrentLives() < Match3Settings::Instance().EnergyRequiredToPlay) {
            lives->RefillLives();
            return false;
        }
        if (!usesLives && !lives->ConsumeForMatch3({}, {}, GetTransactionEnvironment()))
            return false;
    }
    // Must precede m_success, which starts the level: the colour and the booster have to be in
    // BoardProperties by then.
    SetDressBoosterColour();
    Match3Bonus bonus;
    // Counted now, from what she wears at the start: the recommended outfit and one recommended
    // accessory make 2 extra moves.
    bonus.ExtraMoves = m_recommendation.CountWorn();
    m_success(bonus);
    return true;
}

void DressRecommendation::SetDressBoosterColour() {
    const auto* const worn = dynamic_cast<const CatalogueItemOutfit*>(GetWornOutfit());
    if (!worn)
        return;
    BoardProperties::DressBoosterName = worn->GetBooster(0);
    const TileColour colour = GetColour(worn);
    if (colour == TileColourNone)
        return;
    const std::vector<int>& most = Match3Settings::Instance().DressColourBoosterMax;
    BoardProperties::BonusTileColour = colour;
    // The first entry is used, or 2 if the list is empty: {4, 6} gives 4.
    BoardProperties::BonusTileMaxCounter = most.empty() ? 2 : most.front();
}

void DressRecommendation::OnPlayButtonClicked() {
    const CatalogueItem* const worn = GetWornOutfit();
    // Tested before anything is paid. The popup stays open, so the player can put on something
    // else and press again.
    if (worn && !worn->SuitableForChapterType(m_chapterType)) {
        OpenWrongStylePopup(*worn);
        return AnalyticEvent(ExitType::ToError);
    }
    if (!TryTriggerMatch3(false))
        return;
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->SetCameraPositionMenu(int(MenuScreenType::Play), 1, 1);
    SendDifficulty();
    // Must come before m_indecisionCount is reset, since the event reports it.
    AnalyticEvent(ExitType::ToMatch3);
    ClosePopup();
    m_indecisionCount = 0;
    SendEnd();
}

void DressRecommendation::ClosePopup() {
    DressRecommendationPopup* const popup = m_popup.Get();
    m_popup = nullptr;
    if (!popup)
        return;
    // Unhooked before ForceClose, which raises OnCloseButtonPressed: OnClosePressed would
    // otherwise log ClosePress and move the camera although the level has just begun.
    popup->OnCloseButtonPressed.Clear();
    popup->OnItemReroll.Clear();
    popup->ForceClose();
}

void DressRecommendation::OnClosePressed() {
    WardrobeMenu::Get().LerpOutOfDressRecommendation(m_environment);
    // The end is announced after the delay, when the camera is on its way. The popup closes
    // itself, so dropping the reference is enough.
    CallLater(double(m_delayShowHide), Bind<&DressRecommendation::SendEnd>(this));
    m_popup = nullptr;
    AnalyticEvent(ExitType::ClosePress);
}

void DressRecommendation::SendEnd() {
    InstantMessageSystem::SendMessage(DRESS_CHOICE_END_MESSAGE);
}

void DressRecommendation::OpenWrongStylePopup(const CatalogueItem& worn) const {
    SimplePopupCreator popup;
    popup.SetupPopup("", "<WRONG_DRESS_TYPE_BODY>");
    popup.SetVariables(
        {{"WRONGTYPE", worn.m_chapterTypeTags.empty() ? "?" : MakeTerm("WARDROBE_", worn.m_chapterTypeTags.front())},
         {"DANCETYPE", m_chapterType.empty() ? "?" : MakeTerm("WARDROBE_", m_chapterType)}});
    popup.AddOKButton();
    popup.CreatePopup();
}

void DressRecommendation::SendDifficulty() const {
    const TileColour worn = GetColour(GetWornOutfit());
    // With no recommended outfit both colours are the worn one. The message carries a pointer to
    // this local, so a listener must copy what it wants to keep.
    const DynamicDifficulty::DressChoiceInstantMessageParameters colours(
        m_recommendation.GetOutfit() ? GetColour(m_recommendation.GetOutfit()->m_item) : worn, worn);
    InstantMessageSystem::SendMessage(DRESS_CHOICE_DIFFICULTY_MESSAGE, &colours);
}

void DressRecommendation::AnalyticEvent(ExitType exit) const {
    game::AnalyticEvent event("orvelRecommends");
    if (!m_dressIdOnEntry.empty())
        event.Add("dressCurrent", m_dressIdOnEntry);
    int number = 0;
    for (const Item& item : m_recommendation.GetItems()) {
        if (!item)
            continue;
        // Empty slots get no number: an outfit, a gap and an accessory are reported as 1 and 2.
        const std::string suffix = std::to_string(++number);
        event.Add("recommendedItem" + suffix, item->m_item->m_itemID);
        event.Add("itemOwned" + suffix, item->m_originalAvailable == Worn || item->m_originalAvailable == Owned);
        event.Add("itemInteracted" + suffix, int(item->InteractionType));
        event.Add("itemRarity" + suffix, GetEnumName(item->m_item->m_tier));
    }
    // In the order of ExitType, whose number is the index; ClosePress is 3.
    constexpr std::string_view exits[] = {"None", "ToMatch3", "ToError", "ClosePress"};
    event.Add("indecisionCount", m_indecisionCount);
    event.Add("exitType", exits[size_t(exit)]);
    const LevelStory* const story = LevelStory::Known();
    // The diary level comes first, then the player's progress, which serves a tournament, and -1
    // if neither is known. Levels are counted from 1 here: LevelInChapter 4 is sent as 5.
    event.Add("chapter", m_diaryLevel ? m_diaryLevel->ChapterAndDay.ChapterID : story ? story->LatestDayID().ChapterID : "-1");
    event.Add("levelInChapter", m_diaryLevel ? m_diaryLevel->LevelInChapter + 1 : story ? story->CompletedLevels(true) + 1 : -1);
    event.Add("gameMode", GetEnumName(m_environment));
    AnalyticsManager::SendEvent(event);
}

void DressRecommendation::LevelWon(const std::string& levelId, int64_t /*score*/) {
    // A win is passed on while a profile is loaded; the score isn't used.
    if (PlayerManager::CurrentProfile())
        LevelRecommendation::LevelWon(levelId);
}

} // namespace game
