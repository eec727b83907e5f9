/*
 * Asks the backend at intervals about the player's friends and merges the news into the profile's
 * FriendCache. UpdateFriends takes over the friend list and starts KeepUpdating, which hands a
 * copy of the ids to Synchronise each round. Synchronise sends the tokens of what is cached, lets
 * UseReply apply states and mappings, and has ForgetStrangers drop whoever is no friend any more.
 * Two maps must agree: m_friends ties backend ids to network accounts, and the cache holds scores
 * under the same backend ids. m_busy keeps a new round from starting during another.
 */
#include "services/friends/FriendManager.h"

#include "backend/BrixoOstrelManager.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/friends/FacebookManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

constexpr double kUpdateInterval = 300; // seconds
// Counted after the first question: the backend is asked six times at most, with five pauses of
// 0.5 seconds between.
constexpr int kMostRepeats = 5;
constexpr double kRepeatPause = 0.5;

// Type and id make an account; whatever else the structure carries isn't compared.
bool Contains(const std::vector<ExternalIDStructure>& friends, const ExternalIDStructure& wanted) {
    return std::ranges::any_of(
        friends, [&](const ExternalIDStructure& each) { return each.m_type == wanted.m_type && each.m_ID == wanted.m_ID; });
}

} // namespace

void FriendManager::Describe(engine::Describer<FriendManager>& type) {
    type.Base<Component>();
}

void FriendManager::WhenStarted() {
    InstantMessageSystem::AddListener(FacebookManager::FACEBOOK_FRIENDS_ACQUIRED, Bind<&FriendManager::UpdateFriends>(this));
    InstantMessageSystem::AddListener(FacebookManager::LOGOUT_FROM_FACEBOOK, Bind<&FriendManager::StopUpdating>(this));
    // The message about the friends may have been sent before this listener was there, so a login
    // that already holds starts the updates here.
    const FacebookManager* const account = FacebookManager::Instance();
    if (account && account->IsLoggedIn())
        UpdateFriends();
}

void FriendManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(FacebookManager::FACEBOOK_FRIENDS_ACQUIRED, Bind<&FriendManager::UpdateFriends>(this));
    InstantMessageSystem::RemoveListener(FacebookManager::LOGOUT_FROM_FACEBOOK, Bind<&FriendManager::StopUpdating>(this));
}

std::vector<FriendManager::FriendScoreOnLevel> FriendManager::GetFriendScoresForLevel(std::string_view levelIDForScoring) {
    std::vector<FriendScoreOnLevel> scores;
    const FriendManager* const manager = Instance();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!manager || !profile)
        return scores;
    for (const auto& [id, cached] : profile->FriendCache.m_cache) {
        const auto score = cached->Scores.find(levelIDForScoring);
        const auto account = manager->m_friends.find(id);
        // The cache comes with the profile, while m_friends starts empty and is filled by
        // mappings. Until an account is mapped, its cached scores are left out.
        if (score != cached->Scores.end() && account != manager->m_friends.end())
            scores.push_back({account->second.m_ID, id, score->second});
    }
    return scores;
}

std::string FriendManager::GetExternalId(std::string_view ostrelId) const {
    const auto found = m_friends.find(ostrelId);
    return found == m_friends.end() ? std::string() : found->second.m_ID;
}

bool FriendManager::UpdateFriends() {
    const FacebookManager* const account = FacebookManager::Instance();
    // An empty list counts as known; only one that hasn't arrived doesn't.
    m_knowsFriends = account && account->GetFriends();
    m_externalIDs.clear();
    if (m_knowsFriends)
        for (const auto& each : *account->GetFriends())
            m_externalIDs.emplace_back(EExternalIDType::FACEBOOK, each->ID, std::string());
    // A running loop isn't restarted: it takes the new ids at its next round, which may be 300
    // seconds away.
    if (!m_updating.IsRunning())
        m_updating = StartRoutine(KeepUpdating());
    return true;
}

bool FriendManager::StopUpdating() {
    // Stops the loop alone; what is known of the friends stays.
    m_updating.Stop();
    return true;
}

engine::Routine FriendManager::KeepUpdating() {
    while (true) {
        // Before the list has arrived nobody is known to be no friend any more.
        while (!PlayerManager::Instance()->HaveOstrelID() || m_busy || !m_knowsFriends)
            co_yield engine::Seconds(1);
        // Run by the backend's manager, so that stopping m_updating can't cut a round short. That
        // would leave m_busy set, and the wait above would not end.
        BrixoOstrelManager::Instance()->StartRoutine(Synchronise(m_externalIDs)); // it goes on after a logout
        co_yield engine::Seconds(kUpdateInterval);
    }
}

// ---- One round of news

engine::Routine FriendManager::Synchronise(std::vector<ExternalIDStructure> friends) {
    m_busy = true;
    m_hasTrouble = false;
    bool hasChanged = false;
    std::vector<rest::ExternalID> toAsk;
    for (const ExternalIDStructure& each : friends)
        toAsk.push_back(each.CreateServerFormat());
    // With no friends there is nothing to ask, and that counts as an answer: ForgetStrangers then
    // empties both maps.
    bool hasAnswer = toAsk.empty();
    for (int repeats = 0; !toAsk.empty() && repeats <= kMostRepeats; ++repeats) {
        if (repeats > 0)
            co_yield engine::Seconds(kRepeatPause);
        rest::GetFriendsBody question;
        question.Externalids = toAsk;
        // Filled anew for each try, since the reply before may have brought new tokens.
        question.LastState.emplace();
        if (const PlayerProfile* const profile = PlayerManager::CurrentProfile())
            for (const auto& [id, cached] : profile->FriendCache.m_cache)
                question.LastState->push_back({id, cached->Token});
        const auto reply = std::make_shared<GetFriendsOutput>();
        co_yield BrixoOstrelManager::Instance()->GetFriends(std::move(question), reply);
        m_hasTrouble = !reply->m_requestOutcome.IsSuccess();
        // toAsk is untouched here, so the same ids are asked about again.
        if (m_hasTrouble)
            continue;
        // One good reply is enough; a later failure doesn't take it back.
        hasAnswer = true;
        // Only the ids that the reply marks for a retry come back into the list, and without them
        // the loop ends.
        toAsk.clear();
        hasChanged |= UseReply(reply->m_response, toAsk);
    }
    // Without an answer nothing is known of anybody, and those of the last time stay.
    if (hasAnswer)
        hasChanged |= ForgetStrangers(friends);
    // Cleared before the message goes out, so that a listener who asks IsBusy finds this round
    // over.
    m_busy = false;
    if (!hasChanged)
        co_return;
    PlayerManager::SavePlayerProfile();
    InstantMessageSystem::SendMessage(FRIEND_CACHE_UPDATED);
}

bool FriendManager::UseReply(const rest::GetFriendsSuccess& reply, std::vector<rest::ExternalID>& toAskAgain) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Gathered with |=, which calls the right side each time; || would skip the entries after the
    // first change.
    bool hasChanged = false;
    if (profile && reply.State)
        for (const rest::FriendNewState& state : *reply.State)
            hasChanged |= UpdateFriend(profile->FriendCache.m_cache, state);
    if (reply.Mapping)
        for (const rest::FriendExternalIDMappingEntry& entry : *reply.Mapping) {
            if (!entry.Externalid)
                continue;
            if (entry.Retry.value_or(false))
                toAskAgain.push_back(*entry.Externalid);
            else
                hasChanged |= UseMapping(entry);
        }
    return hasChanged;
}

// A save under way shares the friend as it was: news make a new one.
bool FriendManager::UpdateFriend(Known& known, const rest::FriendNewState& state) {
    const std::string id = state.Ostrelid.value_or("");
    if (id.empty())
        return false;
    std::shared_ptr<const FriendCache::CachedFriend>& cached = known[id];
    const auto changed =
        cached ? std::make_shared<FriendCache::CachedFriend>(*cached) : std::make_shared<FriendCache::CachedFriend>();
    // Has to be compared before the token is overwritten. A friend seen for the first time counts
    // as changed even without a token.
    bool hasChanged = !cached || changed->Token != state.Token.value_or("");
    changed->Token = state.Token.value_or("");
    if (state.LevelScores)
        for (const rest::LevelScore& score : *state.LevelScores) {
            // Only levels in the news are replaced; the other scores stay from the copy.
            changed->Scores[score.Level.value_or("")] = {score.Score.value_or(0), score.Stars.value_or(0)};
            hasChanged = true;
        }
    if (state.Diary) {
        changed->Chapter = state.Diary->Chapter.value_or("");
        changed->Day = state.Diary->Day.value_or(0);
        changed->Task = state.Diary->Task.value_or("");
    }
    cached = changed;
    return hasChanged;
}

// Needs entry.Externalid, which UseReply checks. The account is first taken from any backend id
// that had it, so that it never stands under two: if it was under "a" and now comes with "b", "a"
// goes and "b" is added. A mapping without backend ids only removes.
bool FriendManager::UseMapping(const rest::FriendExternalIDMappingEntry& entry) {
    const ExternalIDStructure account(entry.Externalid->Type.value_or(""), entry.Externalid->Id.value_or(""));
    const size_t removed = std::erase_if(
        m_friends, [&](const auto& each) { return each.second.m_type == account.m_type && each.second.m_ID == account.m_ID; });
    if (!entry.Ostrelids || entry.Ostrelids->empty())
        return removed > 0;
    // Of several backend ids the first is used.
    m_friends.insert_or_assign(entry.Ostrelids->front(), account);
    return true;
}

bool FriendManager::ForgetStrangers(const std::vector<ExternalIDStructure>& friends) {
    // Has to come before the cache, which is measured against m_friends: whoever is dropped here
    // loses his scores in the next step.
    size_t removed = std::erase_if(m_friends, [&](const auto& each) { return !Contains(friends, each.second); });
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
        removed += std::erase_if(profile->FriendCache.m_cache, [&](const auto& each) { return !m_friends.contains(each.first); });
    return removed > 0;
}

} // namespace game
