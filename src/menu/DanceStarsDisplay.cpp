/*
 * Fills the progress screen with the stars earned, the stars left to the next prize, and the way
 * from one rank to the next. Enabling the display or a STARS_UPDATED message starts ShowPage,
 * which waits for ranks and profile and then writes the texts, the slider and the radial fill. A
 * rank is news while it differs from PreviouslyUpdatedRank in the profile. Until ShowRankUnlock
 * records it and raises OnRankShown, the old rank stays on view. A second component listens to
 * that event and to RANK_UP and switches the marks on the tab and the bottom bar.
 */
#include "menu/DanceStarsDisplay.h"

#include "dance/DanceProgressManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Slider.h"
#include "engine/core/Clock.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "match3/play/StarLevels.h"
#include "match3/rules/Match3Settings.h"
#include "menu/BottomBarController.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/I2Tags.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

using engine::Bind;
using Rank = RankSettings::Rank;

namespace {

void SetStarsCountVariable(engine::Text* text, int count) {
    if (text)
        I2Tags::Of(*text).SetVariable("STAR_COUNT", int64_t(count));
}
std::string GetTerm(const Rank& rank) {
    return "<" + rank.RankName + ">";
}

} // namespace

void DanceStarsDisplay::Describe(engine::Describer<DanceStarsDisplay>& type) {
    type.Base<Component>()
        .Field<&DanceStarsDisplay::m_getStarsForRewardText>("m_getStarsForRewardText")
        .Field<&DanceStarsDisplay::m_getStarsForRankText>("m_getStarsForRankText")
        .Field<&DanceStarsDisplay::m_currentRankText>("m_currentRankText")
        .Field<&DanceStarsDisplay::m_nextRankText>("m_nextRankText")
        .Field<&DanceStarsDisplay::m_starAmountText>("m_starAmountText")
        .Field<&DanceStarsDisplay::m_sliderText>("m_sliderText")
        .Field<&DanceStarsDisplay::m_slider>("m_slider")
        .Field<&DanceStarsDisplay::m_radialFill>("m_radialFill")
        .Field<&DanceStarsDisplay::m_animator>("m_animator")
        .Action("OnTabOpen", &DanceStarsDisplay::OnTabOpen)
        .Action("UpdateCurrentRankText", &DanceStarsDisplay::UpdateCurrentRankText)
        .Action("UpdateNextRankText", &DanceStarsDisplay::UpdateNextRankText)
        .Action("UpdateSlider", &DanceStarsDisplay::UpdateSlider);
}

void DanceStarsDisplay::WhenEnabled() {
    InstantMessageSystem::AddListener(Inventory::STARS_UPDATED, Bind<&DanceStarsDisplay::RefreshStarProgress>(this));
    StartRoutine(ShowPage());
}
void DanceStarsDisplay::WhenDisabled() {
    InstantMessageSystem::RemoveListener(Inventory::STARS_UPDATED, Bind<&DanceStarsDisplay::RefreshStarProgress>(this));
}
// A routine that still waits for the ranks is stopped first, so that two never fill the page.
// False leaves the message to its other listeners.
bool DanceStarsDisplay::RefreshStarProgress() {
    StopAllRoutines();
    StartRoutine(ShowPage());
    return false;
}

float DanceStarsDisplay::Progress::GetFraction() const {
    // With ranks at 10 and 30 stars, 15 stars give 5 / 20 = 0.25. Stars beyond the next rank count
    // as exactly enough, and at the top, where both ranks are the same, the span is 0 and the way
    // counts as done.
    const int span = next.StarsNeeded - current.StarsNeeded;
    return span > 0 ? float(std::min(next.StarsNeeded, stars) - current.StarsNeeded) / float(span) : 1;
}

std::optional<DanceStarsDisplay::Progress> DanceStarsDisplay::GetProgress() {
    const DanceProgressManager* const ranks = DanceProgressManager::Instance();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const Rank* const next = ranks ? ranks->GetNextRank() : nullptr;
    if (!next || !profile)
        return std::nullopt;
    // Below the first rank there is no current one, and the first of the settings stands in.
    // Progress keeps references to the ranks, not copies.
    const Rank* const current = ranks->GetCurrentRank();
    return Progress{current ? *current : ranks->GetRankSettings().m_ranks.front(), *next, profile->GetDanceStars()};
}

bool DanceStarsDisplay::HasNewRank() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const std::optional<Progress> progress = GetProgress();
    // An empty name means that no rank was recorded yet, which is no news. The profile needs no
    // check of its own: there is no progress without one.
    return progress && !profile->PreviouslyUpdatedRank.empty() &&
           profile->PreviouslyUpdatedRank != GetEnumName(progress->current.RankType);
}

engine::Routine DanceStarsDisplay::ShowPage() {
    // Both the profile and the next rank are there once this loop ends, and the two setups below
    // rely on it without asking again.
    while (!GetProgress())
        co_yield engine::NextFrame();
    SetupMilestoneInfo(*PlayerManager::CurrentProfile());
    SetupDanceRank();
    const MenuController* const menu = MenuController::Instance();
    if (menu && menu->GetCurrentScreen() == int(MenuScreenType::Progress))
        OnTabOpen();
}

void DanceStarsDisplay::SetupMilestoneInfo(const PlayerProfile& profile) {
    const int stars = profile.GetDanceStars();
    const auto [milestone, span] = StarLevelMilestones::GetMilestone(Match3Settings::Instance().StarLevelMilestones, stars);
    GeneralHelpers::SetAndEnableText(m_starAmountText.Get(), std::to_string(stars));
    // No span means no milestone is left; the milestone itself is not touched in this case.
    if (span <= 0) {
        if (m_radialFill)
            m_radialFill->SetFillAmount(1);
        return GeneralHelpers::SetAndEnableText(m_getStarsForRewardText.Get(), "<ALL_MILESTONES_COMPLETED>");
    }
    // The span is the distance between two milestones. With the next at 100 stars, a span of 40
    // and 75 stars, 15 are earned: the ring is filled to 0.375 and 25 are still needed.
    const int earned = stars + span - milestone->m_totalStars;
    if (m_radialFill)
        m_radialFill->SetFillAmount(earned < span ? float(earned) / float(span) : 0);
    SetStarsCountVariable(m_getStarsForRewardText.Get(), span - earned);
    GeneralHelpers::SetAndEnableText(m_getStarsForRewardText.Get(), "<MORE_STARS_FOR_REWARD>");
}

// A new rank that the player has not seen yet waits: until then everything is as it was before.
void DanceStarsDisplay::SetupDanceRank() {
    const Progress now = *GetProgress();
    const bool waits = HasNewRank();
    // Ranks at 10, 30 and 60 and a player with 35 stars: while the rank of 30 waits, the way from
    // 10 to 30 is shown as full, "30/30". Afterwards it is the way from 30 to 60, "35/60".
    const Progress shown = waits ? Progress{*DanceProgressManager::Instance()->GetPreviousRank(), now.current, now.stars} : now;
    // A waiting rank is shown as a way even if it is the highest, so that its unlocking still has
    // something to change.
    if (!waits && shown.IsAtTop())
        ShowTop();
    else
        ShowStars(shown, std::min(shown.next.StarsNeeded, shown.stars), shown.GetFraction());
    ShowCurrentRank(shown);
    ShowNextRank(shown);
}

void DanceStarsDisplay::ShowStars(const Progress& progress, int stars, float fraction) {
    const int needed = progress.next.StarsNeeded;
    GeneralHelpers::SetAndEnableText(m_sliderText.Get(), fmt::format("{}/{}", stars, needed));
    // What is left is counted from the player's real stars, not from the number passed in, so it
    // stands still while UpdateSlider counts up.
    SetStarsCountVariable(m_getStarsForRankText.Get(), std::max(needed - progress.stars, 0));
    GeneralHelpers::SetAndEnableText(m_getStarsForRankText.Get(), "<MORE_STARS_FOR_RANK>");
    if (m_slider)
        m_slider->SetValue(fraction);
}
void DanceStarsDisplay::ShowTop() {
    GeneralHelpers::EnableObject(m_sliderText.Get(), false);
    GeneralHelpers::SetAndEnableText(m_getStarsForRankText.Get(), "<REACHED_HIGHEST_RANK>");
    if (m_slider)
        m_slider->SetValue(1);
}
void DanceStarsDisplay::ShowCurrentRank(const Progress& progress) {
    GeneralHelpers::SetAndEnableText(m_currentRankText.Get(), GetTerm(progress.current));
}
void DanceStarsDisplay::ShowNextRank(const Progress& progress) {
    GeneralHelpers::SetAndEnableText(m_nextRankText.Get(), GetTerm(progress.next));
    // This compares addresses: at the top both references name the same rank, and there is no next
    // one to show. It comes after the text is set, as that enables the object again.
    GeneralHelpers::EnableObject(m_nextRankText.Get(), &progress.next != &progress.current);
}

void DanceStarsDisplay::OnTabOpen() {
    // Reached both from ShowPage and as an action. Once the rank is recorded HasNewRank turns
    // false, so further calls do nothing.
    if (GetObject().IsActiveInHierarchy() && HasNewRank())
        ShowRankUnlock();
}

void DanceStarsDisplay::ShowRankUnlock() {
    if (m_animator)
        m_animator->SetTrigger("rankUnlock");
    // Recorded before the event is raised: listeners ask HasNewRank again and must find the rank
    // seen, or their marks would stay on.
    PlayerManager::CurrentProfile()->PreviouslyUpdatedRank = GetEnumName(GetProgress()->current.RankType);
    PlayerManager::SavePlayerProfile();
    OnRankShown.Raise();
}

void DanceStarsDisplay::UpdateCurrentRankText() {
    if (const std::optional<Progress> progress = GetProgress())
        ShowCurrentRank(*progress);
}
void DanceStarsDisplay::UpdateNextRankText() {
    if (const std::optional<Progress> progress = GetProgress())
        ShowNextRank(*progress);
}

engine::Routine DanceStarsDisplay::UpdateSlider(float fillDuration) {
    const std::optional<Progress> progress = GetProgress();
    if (!progress)
        co_return;
    if (progress->IsAtTop()) {
        GeneralHelpers::EnableObject(m_nextRankText.Get(), false);
        ShowTop();
        co_return;
    }
    // Counts from the current rank's threshold up to the player's stars. From 30 to 60 with 45
    // stars, halfway through the duration the text says 37 and the slider stands at 0.25.
    const int first = progress->current.StarsNeeded;
    for (float elapsed = 0; elapsed < fillDuration; elapsed += engine::Clock::GetDeltaTime()) {
        const float part = elapsed / fillDuration;
        ShowStars(*progress, first + int(part * float(progress->stars - first)), part * progress->GetFraction());
        co_yield engine::EndOfFrame();
    }
    // The loop stops short of the full duration, or does not run at all for a duration of 0, so
    // the exact end is written here.
    ShowStars(*progress, progress->stars, progress->GetFraction());
}

void DanceRankExclaim::Describe(engine::Describer<DanceRankExclaim>& type) {
    type.Base<Component>().Field<&DanceRankExclaim::m_tabExclaim>("m_tabExclaim");
}

void DanceRankExclaim::WhenStarted() {
    InstantMessageSystem::AddListener(DanceProgressManager::RANK_UP, Bind<&DanceRankExclaim::OnRankUp>(this));
    // The event is static and outlives this component, so WhenDestroyed has to take the binding
    // out again.
    DanceStarsDisplay::OnRankShown.Add(Bind<&DanceRankExclaim::Show>(this));
    StartRoutine(Begin());
}
void DanceRankExclaim::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(DanceProgressManager::RANK_UP, Bind<&DanceRankExclaim::OnRankUp>(this));
    DanceStarsDisplay::OnRankShown.Remove(Bind<&DanceRankExclaim::Show>(this));
}

bool DanceRankExclaim::OnRankUp() {
    Show();
    return false; // others listen too
}

// Players begin with a rank that needs no announcement.
engine::Routine DanceRankExclaim::Begin() {
    const DanceProgressManager* ranks = nullptr;
    while (!PlayerManager::CurrentProfile() || !(ranks = DanceProgressManager::Instance()))
        co_yield engine::NextFrame();
    // A reference into the profile: the assignment below records the rank there. Without it the
    // name would stay empty and HasNewRank could never report a later rise.
    std::string& shown = PlayerManager::CurrentProfile()->PreviouslyUpdatedRank;
    if (const Rank* const rank = ranks->GetCurrentRank(); rank && shown.empty())
        shown = GetEnumName(rank->RankType);
    Show();
}

// Sets both marks from the present state, off as well as on, so it serves a rise, a rank just seen
// and the start alike.
void DanceRankExclaim::Show() {
    const bool isNew = DanceStarsDisplay::HasNewRank();
    GeneralHelpers::Enable(m_tabExclaim.Get(), isNew);
    if (BottomBarController* const bar = BottomBarController::Instance())
        bar->EnableExclaim(int(MenuScreenType::Progress), isNew, BottomBarController::NotificationEnvironment::StarProgress);
}

} // namespace game
