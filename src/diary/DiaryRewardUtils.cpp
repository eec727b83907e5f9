/*
 * Gives the rewards of a diary task one kind after the other and books the collected items at the
 * end. m_claim holds the claim in progress and m_rewards the kind being given. GiveNextKind picks
 * the next kind and hands it to a scenery change, a choice, a card popup or a dance routine, and
 * each of these returns to GiveNextKind when it is done. When no kind is left, MarkTaskAsCompleted
 * applies the transaction, records the task and reports success. Fail drops the claim instead, so
 * callbacks that may come late test m_claim first.
 */
#include "diary/DiaryRewardUtils.h"

#include "dance/AnimControlDanceSequence.h"
#include "dance/AnimControlMain.h"
#include "dance/BucketUsedBanner.h"
#include "dance/DanceAnimContainer.h"
#include "dance/DanceStepManager.h"
#include "dance/SceneryUpgradePopup.h"
#include "dance/UpgradableScenerySet.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryRewardPopup.h"
#include "diary/PlayMenuAudio.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeController.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "match3/rules/Match3Settings.h"
#include "menu/BottomBarController.h"
#include "menu/MenuController.h"
#include "menu/RewardAnimationHelper.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/PopupManager.h"

#include <algorithm>

namespace game {

namespace {

// The order in which the kinds are given; a kind that is not listed would be skipped. Currency has
// to stay last, because MarkTaskAsCompleted takes the last chosen reward for the one that flies to
// the counter.
constexpr EDiaryRewardType kOrder[] = {EDiaryRewardType::Scenery, EDiaryRewardType::Cosmetic, EDiaryRewardType::Dance,
                                       EDiaryRewardType::CUnlock, EDiaryRewardType::Currency};
constexpr double kDanceToBeSeen = 2; // before a tap ends it
constexpr double kCardToBeSeen = 2;
constexpr double kCardFlight = 1;

// The set and its variant.
std::optional<PlayerScenery> ReadScenery(const DiaryReward& reward) {
    // "lamp/red" gives the set "lamp" and the variant "red", while "lamp" or "a/b/c" gives
    // nothing. The parts are only views into the id, so they are copied into the result.
    const std::vector<std::string_view> parts = Split(reward.ItemID, '/');
    if (parts.size() != 2)
        return std::nullopt;
    return PlayerScenery{.id = std::string(parts[0]), .val = std::string(parts[1])};
}

// A diary may name what no game knows: the task gives the rest, and the story goes on.
bool CanBeGiven(const DiaryReward& reward) {
    // Only currency and scenery are judged by their id; other kinds pass. Scenery that passes can
    // be read again later, which is why SwitchScenery and ScenerySwitched use the result of
    // ReadScenery without testing it.
    const bool isKnown = reward.Type == "Currency"  ? reward.ItemID == "Coins" || reward.ItemID == "Diamonds"
                         : reward.Type == "Scenery" ? ReadScenery(reward).has_value()
                                                    : true;
    if (!isKnown)
        engine::LogError("The diary can't give the " + reward.Type + " \"" + reward.ItemID + "\"");
    return isKnown;
}

// A place may lack a set, or a newer diary may know more than it: the story goes on all the same.
bool CanBeSeen(const PlayerScenery& scenery) {
    const UpgradableScenerySet* const set = UpgradableScenerySet::GetSet(scenery.id);
    return set && set->GetItem(scenery.val);
}

// A task that was broken off before comes again: its step is listed already.
void AddOnce(std::string& list, const std::string& id, char separator) {
    // Whole ids are compared, so "12" is not mistaken for a part of "112". With ';' as separator,
    // "a;b" and "c" make "a;b;c", an empty list and "c" make "c", and adding "b" again changes
    // nothing.
    const std::vector<std::string_view> ids = Split(list, separator);
    if (std::ranges::find(ids, id) == ids.end())
        list += (list.empty() ? "" : std::string(1, separator)) + id;
}

} // namespace

void DiaryRewardUtils::Describe(engine::Describer<DiaryRewardUtils>& type) {
    type.Base<Component>()
        .Field<&DiaryRewardUtils::m_diaryRewardPopupTemplate>("m_diaryRewardPopupTemplate")
        .Field<&DiaryRewardUtils::m_referenceUsedBanner>("m_referenceUsedBanner")
        .Field<&DiaryRewardUtils::m_bannerParent>("m_bannerParent");
}

// A claim that is still open is reported as failed, so its caller doesn't wait for an answer that
// can't come. After a finished claim this does nothing.
void DiaryRewardUtils::WhenDestroyed() {
    Fail();
}

void DiaryRewardUtils::OnClaimTaskReward(DiaryTaskWithProgress task, Transaction transaction, engine::Delegate<> onSuccess,
                                         engine::Delegate<> onFailed) {
    m_claim = std::make_unique<DiaryRewardContext>(std::move(task), std::move(transaction));
    m_claim->OnSuccess = std::move(onSuccess);
    m_claim->OnFailed = std::move(onFailed);
    // GiveNextKind can run through the whole claim before it returns, for instance when the only
    // reward is one sum of coins, and m_claim is then empty. The copy gives the listeners the task
    // as it was before any reward was given.
    const DiaryRewardContext selected = *m_claim;
    GiveNextKind();
    OnTaskSelect.Raise(selected);
}

void DiaryRewardUtils::GiveNextKind() {
    const std::vector<DiaryReward>& all = m_claim->DiaryTask.task->Rewards;
    while (m_claim->RewardSequenceIndex < std::size(kOrder)) {
        // The index moves on before the kind is given, because Give may lead straight back here
        // and must then find the next kind. It lives in the claim, so it also outlasts popups and
        // routines.
        const EDiaryRewardType kind = kOrder[m_claim->RewardSequenceIndex++];
        m_rewards.clear();
        std::ranges::copy_if(all, std::back_inserter(m_rewards), [name = GetEnumName(kind)](const DiaryReward& reward) {
            // What can't be given is left out here, so a kind with nothing else in it is passed
            // over like an absent one.
            return reward.Type == name && CanBeGiven(reward);
        });
        // The list is passed as a copy: the method that receives it may come back here, and
        // m_rewards is then cleared while the list is still in use.
        if (!m_rewards.empty())
            return Give(kind, Rewards(m_rewards));
    }
    MarkTaskAsCompleted();
}

void DiaryRewardUtils::Give(EDiaryRewardType kind, const Rewards& rewards) {
    if (kind == EDiaryRewardType::Dance)
        return LevelUpDanceStep(rewards);
    // A single scenery is put in place without asking; from several the player chooses.
    if (kind == EDiaryRewardType::Scenery)
        return rewards.size() == 1 ? SwitchScenery(rewards.front()) : ChooseScenery(rewards);
    if (kind != EDiaryRewardType::Currency || rewards.size() > 1)
        return ShowCards(rewards);
    // A single sum of currency needs no card. It is picked at once, and the flag asks for its
    // flight after the booking.
    m_claim->NeedCurrencyFlyer = true;
    CardPicked(0, nullptr);
}

DiaryRewardPopup* DiaryRewardUtils::OpenPopup() const {
    PopupManager* const popups = PopupManager::Instance();
    if (!popups || !m_diaryRewardPopupTemplate)
        return nullptr;
    if (MenuController* const menu = MenuController::Instance())
        menu->EnableBottomBar(true); // where the cards will fly
    auto* const popup = &m_diaryRewardPopupTemplate->InstantiateAs<DiaryRewardPopup>(popups->GetPopupsContainer());
    // Above all popups that are open at this moment.
    popup->SetPriority(popups->GetHighestPriority() + 10);
    popup->SetDestroyOnClose(true);
    return popup;
}

void DiaryRewardUtils::ShowCards(const Rewards& rewards) {
    DiaryRewardPopup* const popup = OpenPopup();
    // Without a popup no pick could ever come back, and the claim would stay open for good.
    if (!popup)
        return Fail();
    popup->Setup(rewards, engine::Bind<&DiaryRewardUtils::CardPicked>(this));
    popup->GetObject().SetActive(true);
}

// What becomes available is only shown: the index is then -1.
void DiaryRewardUtils::CardPicked(int index, const Cost* price) {
    // The claim may have failed while the popup was still on the screen.
    if (!m_claim)
        return;
    // The continue button sends -1, which takes nothing. An unlock is not taken even with a valid
    // index, because it is only an announcement.
    const bool isTaken = index >= 0 && index < int(m_rewards.size()) && m_rewards.front().Type != "CUnlock";
    if (isTaken)
        AddReward(m_rewards[size_t(index)]);
    // What the card cost joins the same transaction as the reward, so both are booked in one call.
    if (price && price->Coins > 0)
        m_claim->Tx.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, 0, price->Coins);
    if (price && price->Diamonds > 0)
        m_claim->Tx.items.emplace_back(PlayerProfile::ms_HardCurrencyID, 0, price->Diamonds);
    GiveNextKind();
}

void DiaryRewardUtils::AddReward(const DiaryReward& reward) {
    std::string id = reward.ItemID;
    // The diary says Coins or Diamonds, the inventory has ids of its own. Anything that is not
    // Coins must be Diamonds, since CanBeGiven let no other name through.
    if (reward.Type == "Currency")
        id = id == "Coins" ? PlayerProfile::ms_SoftCurrencyID : PlayerProfile::ms_HardCurrencyID;
    m_claim->Tx.items.emplace_back(id, reward.Quantity, reward.Type);
    // The reward is kept with the diary's own id, which FlyCurrency later reads as the name of a
    // currency.
    m_claim->ChosenRewards.push_back(reward);
}

void DiaryRewardUtils::SwitchScenery(const DiaryReward& reward) {
    const auto scenery = ReadScenery(reward);
    // Where the place has no such set or variant, there is nothing to switch, but the choice is
    // still saved and booked.
    if (!CanBeSeen(*scenery))
        return ScenerySwitched();
    UpgradableScenerySet::SwitchToItem(scenery->id, scenery->val, false, engine::Bind<&DiaryRewardUtils::ScenerySwitched>(this),
                                       engine::Bind<&DiaryRewardUtils::Fail>(this));
}

void DiaryRewardUtils::ScenerySwitched() {
    if (!m_claim)
        return;
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->MoveCamera(static_cast<const engine::Transform*>(nullptr));
    // The callback brings no argument, so the scenery is read again. It is the first reward in
    // both cases in which SwitchScenery is called.
    const PlayerScenery scenery = *ReadScenery(m_rewards.front());
    UpgradableScenerySet::SaveChoice(scenery.id, scenery.val);
    m_claim->Tx.scenery.push_back(scenery);
    m_claim->ChosenRewards.push_back(m_rewards.front());
    GiveNextKind();
}

void DiaryRewardUtils::ChooseScenery(const Rewards& rewards) {
    std::vector<PlayerScenery> choices;
    for (const DiaryReward& reward : rewards)
        if (const auto scenery = ReadScenery(reward); scenery && CanBeSeen(*scenery))
            choices.push_back(*scenery);
    // None of the choices can be seen in this place, so the first one is booked without asking the
    // player.
    if (choices.empty())
        return SwitchScenery(rewards.front());
    SceneryUpgradeManager::ShowUpgradePopup(choices, engine::Bind<&DiaryRewardUtils::SceneryChosen>(this),
                                            engine::Bind<&DiaryRewardUtils::Fail>(this));
}

void DiaryRewardUtils::SceneryChosen(const PlayerScenery& choice) {
    if (!m_claim)
        return;
    // Joins the set and its variant into the form of the diary's id, "lamp" and "red" to
    // "lamp/red", to find the reward that was meant.
    const auto reward = std::ranges::find(m_rewards, choice.id + "/" + choice.val, &DiaryReward::ItemID);
    if (reward != m_rewards.end())
        m_claim->ChosenRewards.push_back(*reward);
    GiveNextKind();
}

void DiaryRewardUtils::LevelUpDanceStep(const Rewards& rewards) {
    PlayerProfile& profile = *PlayerManager::CurrentProfile();
    const std::string& stepId = rewards.front().ItemID;
    // A step gets no line in the transaction; it reaches the progress record through the chosen
    // rewards alone.
    m_claim->ChosenRewards.push_back(rewards.front());
    AddOnce(profile.DanceUnlockNotification, stepId, ';');
    PlayerManager::SavePlayerProfile();
    const DanceStepDefinition* const step = DanceStepManager::Instance().GetDefinition(stepId);
    // An unknown step stays among the chosen rewards, but there is nothing to show for it.
    if (!step)
        return GiveNextKind();
    AddOnce(profile.PendingDanceBucketUnlocks, stepId, ',');
    const DiaryDayWithProgress* const day = DiaryManager::ProgressTracker()->LatestDayData();
    // The step is danced only if it belongs to the dance of the latest day and the dancers are
    // there. Otherwise the claim goes straight on to the next kind.
    const bool isOfToday = day && day->config->DanceType == GetEnumName(step->danceType);
    if (!isOfToday || !AnimControlMain::Instance())
        return GiveNextKind();
    StartRoutine(ShowDanceStep(stepId, rewards));
}

// The parameters are taken by value, because the routine runs on after LevelUpDanceStep and its
// list are gone.
engine::Routine DiaryRewardUtils::ShowDanceStep(std::string stepId, Rewards rewards) {
    const DanceStepDefinition& step = *DanceStepManager::Instance().GetDefinition(stepId);
    // Held as a reference that is tested again after each wait, since the dancers may have left in
    // the meantime.
    const engine::Ref<AnimControlMain> dancers = AnimControlMain::Instance();
    // OnChoreographyDanceStep reads this to find the steps and colours of the dance.
    m_danceType = step.danceType;
    co_yield LoadDance(dancers, step.danceType);
    const engine::Ref<PlayMenuAudio> music = engine::FindComponentOfType<PlayMenuAudio>();
    if (music)
        music->PlayEndOfDayMusic();
    const DanceAnimContainer* const dance = engine::FindComponentOfType<DanceAnimContainer>();
    const size_t index = size_t(step.unlockChoreographyIndex);
    // The step's own choreography comes first, if the container has one at this index. A negative
    // index turns into a huge one in the cast and fails the same test.
    if (dance && index < dance->m_danceBucketUnlock.size() && dance->m_danceBucketUnlock[index]) {
        co_yield Dance(dance->m_danceBucketUnlock[index]);
    } else if (dancers) {
        dancers->PlayDanceUpgradedAnimation(step.animationStepIndex, 0);
        // This animation sends no message at its end, so a fixed time is waited: 2 * 2 = 4
        // seconds, which a tap doesn't shorten.
        co_yield engine::Seconds(kDanceToBeSeen * 2);
    }
    if (music)
        music->PlayAudioRequest();
    const engine::Ref<DiaryRewardPopup> popup = OpenPopup();
    co_yield ShowDanceCard(popup, std::move(rewards));
    // The card's popup stays open until the dancers are back from the special dance.
    co_yield LoadDance(dancers, DanceType::Any);
    if (popup)
        popup->Close();
    if (dancers)
        dancers->SetCameraToMenu();
    // Comes last, so that the next kind doesn't start over the dance or its card. Without it the
    // claim would never end.
    GiveNextKind();
}

engine::Routine DiaryRewardUtils::LoadDance(engine::Ref<AnimControlMain> dancers, DanceType dance) {
    if (dancers)
        dancers->LoadDance(dance, AnimControlMain::DancePriority_DanceUnlock);
    // The dancers are tested in each frame, so the wait also ends if they disappear while loading.
    while (dancers && dancers->LoadingDance())
        co_yield engine::NextFrame();
}

// The card of the step, and its way to the progress screen.
engine::Routine DiaryRewardUtils::ShowDanceCard(engine::Ref<DiaryRewardPopup> popup, Rewards rewards) {
    if (popup) {
        popup->SetupDanceStep(rewards);
        popup->GetObject().SetActive(true);
        co_yield engine::Seconds(kCardToBeSeen);
    }
    // The exchange leaves m_banners empty for the next dance, and banners that are already gone
    // are skipped.
    for (const auto& banner : std::exchange(m_banners, {}))
        if (banner)
            engine::Destroy(&banner->GetObject());
    const BottomBarController* const bar = BottomBarController::Instance();
    const BottomBarButton* const target = bar ? bar->GetButton(MenuController::SCREEN_SOCIAL) : nullptr;
    RewardAnimationHelper* const flights = RewardAnimationHelper::Instance();
    // A flight needs the card, a button to fly to and the helper. If one is missing, the routine
    // ends early and ShowDanceStep goes on as usual.
    if (!popup || !target || !flights)
        co_return;
    popup->HideMessage();
    flights->UIItemFly(popup->GetRewardCards().front()->GetObject(), target->GetTransform().GetPosition(),
                       UIObjectMover::Audio::Small);
    co_yield engine::Seconds(kCardFlight);
}

engine::Routine DiaryRewardUtils::Dance(engine::Ref<Choreography> choreography) {
    const engine::Ref<AnimControlDanceSequence> sequence = engine::FindComponentOfType<AnimControlDanceSequence>();
    if (!sequence)
        co_return;
    InstantMessageSystem::SendMessage("FADEOUT_ALL_UI");
    // The key is made from the id of this sequence, so that the wait is for the end of this one.
    const std::string finishedKey = AnimControlDanceSequence::GetFinishedInstantMessageKey(sequence->GetID());
    constexpr std::string_view stageKey = AnimControlDanceSequence::CHOREOGRAPHY_STAGE_MESSAGE;
    // Both listeners are added before the sequence begins, so that its first messages are not
    // missed.
    InstantMessageSystem::AddListener(stageKey, engine::Bind<&DiaryRewardUtils::OnChoreographyDanceStep>(this));
    InstantMessageSystem::AddListener(finishedKey, engine::Bind<&DiaryRewardUtils::ChoreographyFinished>(this));
    // A sequence that doesn't begin counts as finished: the loop is passed over, and the listeners
    // and the interface are still put back.
    m_choreographyFinished = !sequence->BeginDanceSequence(choreography.Get());
    // Also ends if the sequence object disappears, as its message would then not come. Taps in the
    // first two seconds are ignored.
    for (double seen = 0; !m_choreographyFinished && sequence; seen += double(engine::Clock::GetDeltaTime())) {
        if (seen > kDanceToBeSeen && engine::Input::WasPressed())
            sequence->SkipSequence();
        else
            co_yield engine::NextFrame();
    }
    // The same key and binding as when it was added, since that is how the listener is found.
    InstantMessageSystem::RemoveListener(finishedKey, engine::Bind<&DiaryRewardUtils::ChoreographyFinished>(this));
    InstantMessageSystem::RemoveListener(stageKey, engine::Bind<&DiaryRewardUtils::OnChoreographyDanceStep>(this));
    InstantMessageSystem::SendMessage("FADEIN_ALL_UI");
}

// The couple shows what it can do: each step has its name, in the colour that it has in levels.
bool DiaryRewardUtils::OnChoreographyDanceStep(const InstantMessageSystem::Parameters* parameters) {
    const auto* const message = dynamic_cast<const AnimControlDanceSequence::ChoreographyStageMessageParameter*>(parameters);
    // The cast gives null for a message of another type as well as for none. Only moves of the
    // Static type get a banner.
    if (!message || message->stage.m_type != Choreography::DanceMoveType::Static || !m_referenceUsedBanner)
        return false;
    const std::vector<const DanceStepDefinition*> steps = DanceStepManager::Instance().GetSteps(m_danceType);
    // The message carries the animation's index, which leads to the step; the step's unlock index
    // then leads to the tile colour. If either is not found, no banner appears.
    const auto step = std::ranges::find(steps, message->stage.m_index, &DanceStepDefinition::animationStepIndex);
    const DanceBucketDanceSettings* const buckets = Match3Settings::Instance().GetDanceBucketSettings(GetEnumName(m_danceType));
    if (step == steps.end() || !buckets || size_t((*step)->unlockChoreographyIndex) >= buckets->m_stepSettings.size())
        return false;
    const std::string& colour = buckets->m_stepSettings[size_t((*step)->unlockChoreographyIndex)].m_tileColour;
    auto& banner = m_referenceUsedBanner->InstantiateAs<BucketUsedBanner>(m_bannerParent.Get());
    // Remembered, because ShowDanceCard destroys the banners once its card has been seen.
    m_banners.push_back(&banner);
    banner.Setup(**step, ParseEnumWithDefault(colour, TileColour::TileColour1));
    banner.Trigger();
    return false;
}

// Ends the wait in Dance.
bool DiaryRewardUtils::ChoreographyFinished() {
    m_choreographyFinished = true;
    return false;
}

void DiaryRewardUtils::Fail() {
    // The claim is moved out before the call, so m_claim is already empty if the handler starts a
    // new claim or Fail comes again. Without a claim nothing happens.
    if (const auto claim = std::move(m_claim))
        claim->OnFailed();
}

// All at once, and saved together: the stars are paid, the rewards are the player's, the task is done.
void DiaryRewardUtils::MarkTaskAsCompleted() {
    Transaction& transaction = m_claim->Tx;
    const bool linesNameTheirKind =
        std::ranges::any_of(transaction.items, [](const InventoryItem& line) { return !line.diaryRewardType.empty(); });
    // Once a line names its own kind, the one on the whole transaction gives way to it.
    if (linesNameTheirKind)
        transaction.diaryRewardType.clear();
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // An empty transaction is not applied and doesn't count as a failure. If the inventory
    // refuses, the task is not recorded as complete.
    if (!profile || (!transaction.IsEmpty() && !profile->Inventory.ApplyTransaction(transaction)))
        return Fail();
    // From here on the claim belongs to this method, so a late callback finds none and OnSuccess
    // may start the next one.
    const std::unique_ptr<DiaryRewardContext> claim = std::move(m_claim);
    DiaryManager::ProgressTracker()->RecordTaskComplete(*claim->DiaryTask.task, claim->ChosenRewards, false);
    OnTaskCompleted.Raise(claim->ChosenRewards);
    if (claim->NeedCurrencyFlyer)
        FlyCurrency(claim->ChosenRewards.back());
    if (EquipRewardsImmediately)
        EquipRewards(claim->Tx);
    claim->OnSuccess();
}

// From the diary to the counter.
void DiaryRewardUtils::FlyCurrency(const DiaryReward& reward) {
    DiaryManager* const diary = DiaryManager::Instance();
    if (RewardAnimationHelper* const flights = RewardAnimationHelper::Instance(); flights && diary)
        flights->FlyCurrency(ParseEnum<CurrencyType>(reward.ItemID), reward.Quantity, diary->GetTransform().GetPosition());
}

// What was won is worn at once.
void DiaryRewardUtils::EquipRewards(const Transaction& transaction) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    bool isChanged = false;
    for (const InventoryItem& line : transaction.items) {
        const CatalogueItem* const item = catalogue ? catalogue->GetCatalogueManager().m_catalogueData.Find(line.id) : nullptr;
        // Clothes come as a single piece with an entry in the catalogue; a line of 50 coins is
        // passed over.
        if (line.counter.gained != 1 || !item)
            continue;
        CharacterCustomisation* const character =
            item->m_femaleItem ? CharacterCustomisation::InstanceFemale() : CharacterCustomisation::InstanceMale();
        const auto costume = character ? character->GetPlayerCostume() : nullptr;
        if (!costume)
            continue;
        // The costume changes first, then it is saved, and only then does the figure on the screen
        // swap the piece.
        costume->Equip(item);
        character->SaveCostume(TransactionEnvironment::Diary);
        character->SwapSingleOutfitWithAnim(*costume, *item);
        // The player already sees the piece on the character, so it needn't count as unseen.
        PlayerManager::CurrentProfile()->Inventory.AddSeenItem(item->m_itemID);
        isChanged = true;
    }
    if (!isChanged)
        return;
    if (WardrobeController* const wardrobe = WardrobeController::Instance())
        wardrobe->EnableGenderItems();
    // One save for all the pieces, and none if nothing was put on.
    PlayerManager::SavePlayerProfile();
}

} // namespace game
