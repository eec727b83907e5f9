/*
 * Plays the count of newly won stars after a level and hands out the milestone it reaches. OnStart
 * takes over the old star level and the number of new stars, OnFill gives the bar its target, and
 * OnIncrease moves target and shown level on by one; these are driven by messages or by CountUp.
 * EachFixedStep eases the bar towards its target and starts RunFinalSequence once level and bar
 * have both arrived. The reward is promised apart from all this, in PromiseReward, and built by
 * the same MakeReward that the final sequence uses.
 */
#include "rewards/StarLevelResults.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Input.h"
#include "engine/core/Hash.h"
#include "engine/core/Transform.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelStory.h"
#include "match3/play/Match3Results.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "services/AnalyticsManager.h"
#include "services/SceneController.h"
#include "ui/I2Tags.h"
#include "ui/PopupManager.h"

#include <cmath>

namespace game {

using engine::Bind;

namespace {

constexpr uint32_t kBannerSound = engine::HashName("ui_BRX_starLvl_sequence_lvlBanner");
// OnFill then sets total and target alike to this, which makes 10 / 10 = 1.
constexpr int kFullBar = 10; // when all milestones are reached

// The id is made of player and milestone, so the promise and the later gift for one milestone
// carry the same id; for a milestone at 20 stars it ends in ":20". Needs a current profile.
Transaction MakeReward(const StarLevelMilestone& milestone) {
    Transaction reward(TransactionType::StarLevelMilestoneReward, TransactionEnvironment::StarLevelMilestone);
    reward.id = "StarLevel:" + PlayerManager::CurrentProfile()->OstrelID + ':' + std::to_string(milestone.m_totalStars);
    // Amounts of 0 add no line, so the reward may end up without items.
    if (milestone.m_coinReward > 0)
        reward.items.emplace_back("coins", milestone.m_coinReward);
    if (milestone.m_diamondReward > 0)
        reward.items.emplace_back("diamonds", milestone.m_diamondReward);
    for (const StarLevelMilestone::Item& item : milestone.m_otherItems)
        GachaController::AddGachaReward(reward, item.m_name, item.m_amount);
    if (!milestone.m_gachaBox.empty())
        GachaOfflineManager::AddGachaBox(reward, milestone.m_gachaBox, TransactionEnvironment::StarLevelMilestone);
    return reward;
}

} // namespace

void StarLevelResults::Describe(engine::Describer<StarLevelResults>& type) {
    type.Base<Component>()
        .Field<&StarLevelResults::m_levelText>("m_levelText")
        .Field<&StarLevelResults::m_milestoneRadial>("m_milestoneRadial")
        .Field<&StarLevelResults::m_spinner>("m_spinner")
        .Field<&StarLevelResults::m_radialLerpFactor>("m_radialLerpFactor")
        .Field<&StarLevelResults::m_countsUpByItself>("m_countsUpByItself")
        .Field<&StarLevelResults::m_increaseReactAnimator>("m_increaseReactAnimator")
        .Field<&StarLevelResults::m_starLevelStarAnimator>("m_starLevelStarAnimator")
        .Field<&StarLevelResults::m_levelUpBanner>("m_levelUpBanner")
        .Field<&StarLevelResults::m_pauseAfterStars>("m_pauseAfterStars")
        .Field<&StarLevelResults::m_levelUpAnimator>("m_levelUpAnimator")
        .Field<&StarLevelResults::m_reset>("m_reset")
        .Field<&StarLevelResults::m_oneStarStart>("m_oneStarStart")
        .Field<&StarLevelResults::m_twoStarStart>("m_twoStarStart")
        .Field<&StarLevelResults::m_threeStarStart>("m_threeStarStart");
}

void StarLevelResults::WhenStarted() {
    BoardManager::OnLevelStart.Add(Bind<&StarLevelResults::OnLevelStart>(this));
    // Bound without an object: the promise depends on the star counts alone, not on what this
    // display is doing.
    Match3Results::OnStarsWon.Add(Bind<&StarLevelResults::PromiseReward>());
    InstantMessageSystem::AddListener(StarLevels::STARLEVEL_START_MESSAGE, Bind<&StarLevelResults::OnStart>(this));
    InstantMessageSystem::AddListener(StarLevels::STARLEVEL_FILL_MESSAGE, Bind<&StarLevelResults::OnFill>(this));
    InstantMessageSystem::AddListener(StarLevels::STARLEVEL_INCREASE_MESSAGE, Bind<&StarLevelResults::OnIncrease>(this));
    m_reset.Raise();
}
// Mirrors WhenStarted; a binding left behind would point to a destroyed object.
void StarLevelResults::WhenDestroyed() {
    BoardManager::OnLevelStart.Remove(Bind<&StarLevelResults::OnLevelStart>(this));
    Match3Results::OnStarsWon.Remove(Bind<&StarLevelResults::PromiseReward>());
    InstantMessageSystem::RemoveListener(StarLevels::STARLEVEL_START_MESSAGE, Bind<&StarLevelResults::OnStart>(this));
    InstantMessageSystem::RemoveListener(StarLevels::STARLEVEL_FILL_MESSAGE, Bind<&StarLevelResults::OnFill>(this));
    InstantMessageSystem::RemoveListener(StarLevels::STARLEVEL_INCREASE_MESSAGE, Bind<&StarLevelResults::OnIncrease>(this));
}

void StarLevelResults::OnLevelStart() {
    m_reset.Raise();
    GeneralHelpers::Enable(m_levelUpBanner.Get(), false);
    // Ends a count that the new level cuts short: without m_started, EachFixedStep does nothing.
    m_started = m_inFinalSequence = false;
    if (BoardProperties::Match3Mode == TransactionEnvironment::Tournament) {
        m_chapterID = "Tournament";
        m_boardIndexWithinChapter = 0;
    } else if (const DiaryLevelInfo* const level = BoardManager::Generator->DiaryLevel()) {
        m_chapterID = level->ChapterAndDay.ChapterID;
        // Counted from 1 for the analytics event, so the first level, 0, is sent as 1; tournaments
        // send 0.
        m_boardIndexWithinChapter = level->LevelInChapter + 1;
    }
}

// Whoever leaves the game now finds it in his purse.
void StarLevelResults::PromiseReward(int previousStars, int newStars) {
    // Looked up by the stars from before the level, as in OnStart, so that promise and display
    // mean the same milestone.
    const auto [milestone, span] =
        StarLevelMilestones::GetMilestone(Match3Settings::Instance().StarLevelMilestones, previousStars);
    // A span of 0 means that no milestone is left, and is tested before the pointer is used. With
    // a milestone at 20 and 18 stars before, 3 new ones make 21 and earn the promise; 1 new one
    // makes 19 and doesn't.
    if (span > 0 && previousStars + newStars >= milestone->m_totalStars)
        PlayerManager::Instance()->Promise(MakeReward(*milestone));
}

bool StarLevelResults::OnStart(const InstantMessageSystem::Parameters* parameters) {
    m_started = true;
    const auto* const level = dynamic_cast<const StarLevels::LevelInstantMessageParameters*>(parameters);
    if (!level)
        return true;
    // A total of 0 keeps the bar still until OnFill sets a real one.
    m_radialTotal = m_radialTarget = 0;
    m_radialCurrent = 0;
    m_previousStarLevel = m_renderedLevel = level->m_previousStarLevel;
    m_noofNewStars = level->m_noofNewStars;
    m_milestone = StarLevelMilestones::GetMilestone(Match3Settings::Instance().StarLevelMilestones, m_previousStarLevel);
    // The star count at which the bar is empty: a milestone at 30 with a span of 10 gives 20.
    m_milestoneBaseStars = m_milestone.milestone ? m_milestone.milestone->m_totalStars - m_milestone.span : 0;
    if (m_milestoneRadial)
        m_milestoneRadial->SetFillAmount(0);
    ShowLevel();
    // Only one to three new stars have an event; other numbers raise none.
    if (m_noofNewStars >= 1 && m_noofNewStars <= 3)
        (m_noofNewStars == 1 ? m_oneStarStart : m_noofNewStars == 2 ? m_twoStarStart : m_threeStarStart).Raise();
    if (m_countsUpByItself)
        StartRoutine(CountUp());
    return true;
}

// Calls the handlers directly instead of sending messages. The fill comes after one second and
// each star a second later, so the third star counts at four seconds.
engine::Routine StarLevelResults::CountUp() {
    co_yield engine::Seconds(1);
    OnFill();
    for (int i = 0; i < m_noofNewStars; ++i) {
        co_yield engine::Seconds(1);
        OnIncrease();
    }
}

// Measures from the milestone's base: with base 20 and span 10, 24 stars give a target of 4 out of
// 10. With no milestone left the bar is simply full.
void StarLevelResults::SetFillTarget(int stars) {
    m_radialTotal = m_milestone.span ? m_milestone.span : kFullBar;
    m_radialTarget = m_milestone.span ? stars - m_milestoneBaseStars : kFullBar;
}

bool StarLevelResults::OnFill() {
    // Uses the old level, so the bar first runs to where the player stood; the new stars are added
    // by OnIncrease.
    SetFillTarget(m_previousStarLevel);
    GeneralHelpers::Enable(m_spinner.Get(), m_milestone.span > 0);
    return true;
}

bool StarLevelResults::OnIncrease() {
    // An increase that arrives after SkipAhead finds the last level already shown and must not
    // count past it.
    if (m_renderedLevel >= GetNewLevel())
        return true;
    ++m_renderedLevel;
    ++m_radialTarget;
    ShowLevel();
    if (m_increaseReactAnimator)
        m_increaseReactAnimator->SetTrigger("StarAdded");
    return true;
}

void StarLevelResults::EachFixedStep() {
    if (!m_started || m_inFinalSequence)
        return;
    // Before the fill a press is ignored too, as there is no total yet.
    if (m_radialTotal > 0) {
        // Without a press, each step covers a fixed share of the way left: with factor 0.1 and
        // target 10 the bar goes from 0 to 1, 1.9 and 2.71. It slows down as it gets closer, hence
        // the tolerance in the check below.
        if (engine::Input::WasPressed())
            SkipAhead();
        else
            m_radialCurrent += m_radialLerpFactor * (float(m_radialTarget) - m_radialCurrent);
        ShowFill();
    }
    // Both are needed: between two stars the bar can catch up with its target while the level
    // still has some way to go.
    if (m_renderedLevel == GetNewLevel() && std::abs(m_radialCurrent - float(m_radialTarget)) < 0.01f) {
        // Set before the routine starts, so the next step can't start a second one.
        m_inFinalSequence = true;
        m_radialCurrent = float(m_radialTarget);
        ShowFill();
        StartRoutine(RunFinalSequence());
    }
}

// Puts level, target and bar at their final values at once, so the check in EachFixedStep passes
// within the same step.
void StarLevelResults::SkipAhead() {
    m_renderedLevel = GetNewLevel();
    SetFillTarget(GetNewLevel());
    m_radialCurrent = float(m_radialTarget);
    ShowLevel();
    if (m_starLevelStarAnimator)
        m_starLevelStarAnimator->JumpToEnd();
}

engine::Routine StarLevelResults::RunFinalSequence() {
    // Read before the first wait, because a late OnFill would set the target back. The span is
    // asked for as well: with no milestone left the target also reaches the total, 10 of 10.
    const bool isMilestone = m_milestone.span > 0 && m_radialTarget >= m_radialTotal;
    LevelServices::Get().PlaySound(kBannerSound);
    GeneralHelpers::Enable(m_levelUpBanner.Get(), true);
    if (m_levelUpAnimator)
        m_levelUpAnimator->SetTrigger(isMilestone ? "Milestone" : "LevelUp");
    // Kept for the analytics event, as the transaction itself is moved away. Stays empty without a
    // milestone.
    std::string rewardId;
    co_yield engine::Seconds(m_pauseAfterStars);
    InstantMessageSystem::SendMessage(StarLevels::STARLEVEL_END_MESSAGE);
    if (isMilestone) {
        Transaction reward = MakeReward(*m_milestone.milestone);
        if (!reward.items.empty())
            rewardId = reward.items.front().id;
        // Waits for the reward to finish before the banner goes.
        co_yield OpenReward(std::move(reward), m_milestone.milestone->m_gachaBox);
    }
    GeneralHelpers::Enable(m_levelUpBanner.Get(), false);
    m_started = m_inFinalSequence = false;
    if (m_noofNewStars > 0)
        AnalyticsManager::SendEvent(AnalyticEvent("starLevelUp")
                                        .Add("starLevel", GetNewLevel())
                                        .Add("chapter", m_chapterID)
                                        .Add("levelInChapter", m_boardIndexWithinChapter)
                                        .Add("reward", rewardId));
    // Sent last, with or without a milestone, so that listeners go on only after the reward.
    InstantMessageSystem::SendMessage(LevelStory::MATCH3_COIN_REWARD_COMPLETE);
}

// The menu, which opens boxes, may still be on its way. Without one the reward is given all the same.
engine::Routine StarLevelResults::OpenReward(Transaction reward, std::string gachaBox) {
    // The spinner covers the wait, which also ends when loading is over and no controller has
    // come.
    PopupManager::ShowSpinner(true);
    while (!GachaController::Instance() && SceneController::IsLoading())
        co_yield engine::NextFrame();
    PopupManager::ShowSpinner(false);
    if (!GachaController::Instance()) {
        // No box is opened here; the profile is saved only if the inventory accepts the
        // transaction.
        if (PlayerProfile* const profile = PlayerManager::CurrentProfile();
            profile && profile->Inventory.ApplyTransaction(reward))
            PlayerManager::SavePlayerProfile();
        co_return;
    }
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    const auto boxType = art ? art->GetBoxType(gachaBox) : GachaAssetsManager::BoxType::Common;
    co_yield GachaController::Instance()->TriggerGacha(std::move(reward), TransactionEnvironment::StarLevelMilestone, true,
                                                       boxType);
}

// Bar and spinner share one fraction: 0.25 fills a quarter and turns the spinner to -90 degrees. A
// total of 0 gives 0 instead of a division by zero.
void StarLevelResults::ShowFill() const {
    const float fill = m_radialTotal > 0 ? m_radialCurrent / float(m_radialTotal) : 0;
    if (m_milestoneRadial)
        m_milestoneRadial->SetFillAmount(fill);
    if (m_spinner)
        m_spinner->GetTransform().SetLocalAngles({0, 0, -360 * fill});
}
// Takes the level counted so far, not the final one, so that the text climbs star by star.
void StarLevelResults::ShowLevel() const {
    I2Tags::SetGlobalVariable("STAR_LEVEL", m_renderedLevel); // for the banner
    if (m_levelText)
        m_levelText->SetText(std::to_string(m_renderedLevel));
}

} // namespace game
