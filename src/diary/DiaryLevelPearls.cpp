/*
 * Shows a day's levels as pearls on a string and slides the string until the focused level is in
 * the middle. Setup makes as many pearls as the day has levels, gives them their state, then fills
 * the portals at both ends and the friends' pictures; before the first Setup, EachFrame does
 * nothing. After it, each frame corrects the padding and then scrolls, in that order. The focused
 * level and the permission to scroll are static, shared with other code.
 */
#include "diary/DiaryLevelPearls.h"

#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "diary/DiaryUtility.h"
#include "engine/canvas/Layout.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/RecipePool.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/friends/FacebookManager.h"
#include "services/friends/FriendManager.h"

#include <algorithm>

namespace game {

namespace {

constexpr float kCloseEnough = 0.5f;
constexpr std::string_view kFriendNews[] = {FriendManager::FRIEND_CACHE_UPDATED, FacebookManager::LOGOUT_FROM_FACEBOOK};

// Recipes repeat over the chapter: with 5 of them, level 7 takes index 7 % 5 = 2. The test for an
// empty list also keeps the modulo from dividing by zero.
int GetDifficulty(const RecipePool* pool, const DiaryLevelInfo& level) {
    return pool && !pool->m_recipes.empty() ? pool->m_recipes[size_t(level.LevelInChapter) % pool->m_recipes.size()].m_difficulty
                                            : 1;
}

} // namespace

void DiaryLevelPearls::Describe(engine::Describer<DiaryLevelPearls>& type) {
    type.Base<Component>()
        .Field<&DiaryLevelPearls::m_pearlHolder>("m_pearlHolder")
        .Field<&DiaryLevelPearls::m_referencePearl>("m_referencePearl")
        .Field<&DiaryLevelPearls::m_leftPortal>("m_leftPortal")
        .Field<&DiaryLevelPearls::m_rightPortal>("m_rightPortal")
        .Field<&DiaryLevelPearls::m_scrollSpeed>("m_scrollSpeed");
}

void DiaryLevelPearls::WhenStarted() {
    InstantMessageSystem::AddListener(DiaryLevelPearl::DIARY_PEARL_CLICKED,
                                      engine::Bind<&DiaryLevelPearls::OnPearlClicked>(this));
    InstantMessageSystem::AddListener(SavedLevelScores::SAVED_SCORE_UPDATED,
                                      engine::Bind<&DiaryLevelPearls::OnScoresUpdated>(this));
    for (const std::string_view message : kFriendNews)
        InstantMessageSystem::AddListener(message, engine::Bind<&DiaryLevelPearls::SetupFacebookFriends>(this));
}

void DiaryLevelPearls::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(DiaryLevelPearl::DIARY_PEARL_CLICKED,
                                         engine::Bind<&DiaryLevelPearls::OnPearlClicked>(this));
    InstantMessageSystem::RemoveListener(SavedLevelScores::SAVED_SCORE_UPDATED,
                                         engine::Bind<&DiaryLevelPearls::OnScoresUpdated>(this));
    for (const std::string_view message : kFriendNews)
        InstantMessageSystem::RemoveListener(message, engine::Bind<&DiaryLevelPearls::SetupFacebookFriends>(this));
}

bool DiaryLevelPearls::OnPearlClicked(const InstantMessageSystem::Parameters* parameters) {
    if (const auto* const click = dynamic_cast<const DiaryLevelPearl::ClickParameter*>(parameters)) {
        // Starts no scroll by itself: m_scroll is set by Setup or by new padding. The level is
        // read without a test, so a sender must put one in.
        ms_focusedLevelNumber = click->Level->DisplayedLevelNumber;
        if (DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance())
            levels->ForcePreviousDay();
    }
    return false;
}

bool DiaryLevelPearls::OnScoresUpdated() {
    for (const auto& pearl : m_pearls)
        pearl->RefreshStars();
    return false;
}

void DiaryLevelPearls::Setup(std::span<const std::shared_ptr<const DiaryLevelInfo>> levels, const DiaryDayID& day,
                             bool highlight) {
    if (!m_pearlHolder || !m_referencePearl)
        return;
    // Both tests need the old day, so they come before m_displayedDay is overwritten. A pending
    // jump survives a second Setup for the same day: m_snap is only added to here, and Scroll
    // clears it on arrival.
    m_scroll = m_snap || day != m_displayedDay || ms_allowScroll;
    m_snap |= day != m_displayedDay;
    m_displayedDay = day;
    m_setup = true;

    for (; m_pearls.size() > levels.size(); m_pearls.pop_back())
        engine::Destroy(&m_pearls.back()->GetObject());
    while (m_pearls.size() < levels.size())
        m_pearls.push_back(&m_referencePearl->InstantiateAs<DiaryLevelPearl>(&m_pearlHolder->GetObject()));

    // With 41 levels completed this is 42: pearl 41 is Complete, 42 is Highlighted if highlight is
    // set, 43 is Incomplete. MarkCurrentLevelAsCompleted uses the kept number, so it finds the
    // same pearl even when the tracker has counted further.
    m_nextLevelNumber = DiaryManager::ProgressTracker()->CompletedLevels() + 1;
    const auto pool = DiaryLevelInfoManager::GetStoryPool(day.ChapterID);
    for (size_t i = 0; i < levels.size(); ++i) {
        using State = DiaryLevelPearl::State;
        const int number = levels[i]->DisplayedLevelNumber;
        const State state = number < m_nextLevelNumber                 ? State::Complete
                            : number == m_nextLevelNumber && highlight ? State::Highlighted
                                                                       : State::Incomplete;
        m_pearls[i]->Setup(levels[i], state, GetDifficulty(pool.get(), *levels[i]), i == 0, i + 1 == levels.size());
    }
    SetupPortals();
    SetupFacebookFriends();
}

void DiaryLevelPearls::SetupPortals() {
    const DiaryUnlockInfo& unlocks = *DiaryManager::UnlockInfo();
    const std::vector<DiaryDayID>& days = unlocks.GetDayList();
    const auto shown = std::ranges::find(days, m_displayedDay);
    const auto latest = std::ranges::find(days, DiaryManager::ProgressTracker()->LatestDayID());
    const auto setup = [&](DiaryPortalPearl* portal, bool exists, int step, bool unlocked) {
        GeneralHelpers::EnableObject(portal, exists);
        if (portal && exists)
            portal->Setup(shown[step], unlocks.GetDay(shown[step])->DanceType, unlocked);
    };
    setup(m_leftPortal.Get(), shown != days.end() && shown != days.begin(), -1, true);
    // Forward is open only up to the latest day: if that is the second of three, the first day's
    // portal is open, and the second's is there but locked.
    setup(m_rightPortal.Get(), shown != days.end() && shown + 1 != days.end(), 1, shown < latest);
    // Pearls added by Setup may come behind the portal if it shares their holder, so it is put at
    // the end of the row again.
    if (m_rightPortal && m_rightPortal->GetObject().GetParent() == &m_pearlHolder->GetObject())
        m_rightPortal->GetObject().SetAsLastSibling();
}

// Hides everyone before it places anyone, so it can run again at each message without doubling a
// picture. Leaving early, as after a logout, keeps them hidden.
bool DiaryLevelPearls::SetupFacebookFriends() {
    for (const auto& pearl : m_pearls)
        pearl->HideFacebookFriends();
    for (const auto& portal : {m_leftPortal, m_rightPortal})
        if (portal)
            portal->HideFacebookFriends();
    const FacebookManager* const network = FacebookManager::Instance();
    const FriendManager* const friends = FriendManager::Instance();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!network || !network->IsLoggedIn() || !friends || friends->IsBusy() || !profile)
        return false;
    for (const auto& [id, state] : profile->FriendCache.m_cache) {
        const FacebookFriend* const known = network->FindFriend(friends->GetExternalId(id));
        if (known && known->ProfilePicture) // without a network nobody has a face
            ShowFriend(*state, known->ProfilePicture);
    }
    return false;
}

// On the level, or on the way to the day that the friend is in.
void DiaryLevelPearls::ShowFriend(const FriendCache::CachedFriend& state, const engine::Asset<engine::Sprite>& picture) {
    const DiaryDayID day{state.Chapter, state.Day};
    // A pearl with the friend's level comes first; the portals are for friends who have no pearl
    // here.
    if (DiaryLevelPearl* const pearl = FindPearl(DiaryUtility::GetCurrentLevel(day, state.Task, false) + 1))
        return pearl->ShowFacebookFriends(picture);
    const std::vector<DiaryDayID>& days = DiaryManager::UnlockInfo()->GetDayList();
    const auto place = std::ranges::find(days, day);
    const auto shown = std::ranges::find(days, m_displayedDay);
    if (place == days.end() || place == shown)
        return;
    if (const auto& portal = place < shown ? m_leftPortal : m_rightPortal)
        portal->ShowFacebookFriends(picture);
}

// Searches by displayed number, not by index: on a day with levels 11 to 20, 13 is the third
// pearl. Null is a normal answer, for a level of another day.
DiaryLevelPearl* DiaryLevelPearls::FindPearl(int displayedLevelNumber) const {
    const auto found = std::ranges::find_if(m_pearls, [&](const auto& pearl) {
        return pearl->GetLevel() && pearl->GetLevel()->DisplayedLevelNumber == displayedLevelNumber;
    });
    return found == m_pearls.end() ? nullptr : found->Get();
}

// The callback goes to the pearl, or is called at once when the level isn't on this string, so the
// caller doesn't wait for a pearl that isn't there.
void DiaryLevelPearls::MarkCurrentLevelAsCompleted(const engine::Delegate<>& callback) {
    if (DiaryLevelPearl* const pearl = FindPearl(m_nextLevelNumber))
        pearl->TriggerCompletionAnim(callback);
    else
        callback();
}

void DiaryLevelPearls::EachFrame() {
    if (!m_setup)
        return;
    KeepEndsInReach();
    Scroll(engine::Clock::GetDeltaTime() * m_scrollSpeed);
}

// The first and the last pearl can come to the middle too.
void DiaryLevelPearls::KeepEndsInReach() {
    const DiaryLevelPearl* const pearl = m_pearls.empty() ? nullptr : m_pearls.front().Get();
    if (!pearl)
        return;
    // Half of what a pearl leaves free, in whole units: a width of 1000 and a pearl of 201 give
    // 399.5, cut to 399. If the padding is the same already, the layout isn't rebuilt.
    const float room = float(int((GetRect().GetWidth() - pearl->GetRect().GetWidth()) / 2));
    if (room == m_pearlHolder->GetPadding().left)
        return;
    m_pearlHolder->SetPadding({.left = room, .right = room});
    engine::RebuildLayout(m_pearlHolder->GetObject());
    m_scroll = m_snap = true; // all of them have moved
}

void DiaryLevelPearls::Scroll(float step) {
    if (!m_scroll)
        return;
    const DiaryLevelPearl* const pearl = FindPearl(ms_focusedLevelNumber);
    // Positive when the pearl is right of the middle. Without such a pearl it is 0, which counts
    // as arrived and so ends Busy.
    const float distance =
        pearl ? GetTransform().InverseTransformPoint(pearl->GetTransform().GetPosition()).x - GetRect().GetRect().Centre().x : 0;
    if (std::abs(distance) < kCloseEnough) {
        m_scroll = m_snap = false;
        return;
    }
    // Never more than the distance, so it can't overshoot: a step of 20 with 15 left moves 15. A
    // jump goes all the way now, and the test above clears it in a later frame.
    const float way = m_snap ? std::abs(distance) : std::min(step, std::abs(distance));
    engine::RectTransform& holder = m_pearlHolder->GetRect();
    // The string moves against the distance: for -300 and a way of 20, subtracting -20 shifts it
    // 20 to the right.
    holder.SetAnchoredPosition(holder.GetAnchoredPosition() - engine::Vector2(std::copysign(way, distance), 0));
}

} // namespace game
