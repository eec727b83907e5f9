/*
 * Turns the player's star count into a rank and sends RANK_UP when it rises. WhenCreated takes the
 * rank already reached before it starts to listen for star updates, so that one is not announced.
 * After that UpdateRank compares and announces, while GetNextRank and GetPreviousRank read the
 * stars afresh. These searches go by position, so the ranks must be sorted by StarsNeeded, lowest
 * first.
 */
#include "dance/DanceProgressManager.h"

#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>

namespace game {

using Rank = RankSettings::Rank;

namespace {
int GetDanceStars() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? profile->GetDanceStars() : 0;
}
} // namespace

void DanceProgressManager::Describe(engine::Describer<DanceProgressManager>& type) {
    type.Base<Component>().Field<&DanceProgressManager::m_ranks>("m_ranks");
}

void DanceProgressManager::WhenCreated() {
    if (!RegisterInstance())
        return;
    m_currentRank = GetRankFromProfile();
    InstantMessageSystem::AddListener(Inventory::STARS_UPDATED, engine::Bind<&DanceProgressManager::UpdateRank>(this));
}
void DanceProgressManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(Inventory::STARS_UPDATED, engine::Bind<&DanceProgressManager::UpdateRank>(this));
}

const RankSettings& DanceProgressManager::GetRankSettings() const {
    static const RankSettings none;
    // A missing asset counts as an empty list, so the searches need no check of their own for it.
    return m_ranks ? *m_ranks : none;
}

// With ranks at 0, 10 and 25 stars, 12 stars give the second one; below the first threshold the
// result is null.
const Rank* DanceProgressManager::GetRankFromProfile() const {
    const Rank* reached = nullptr;
    for (const Rank& rank : GetRankSettings().m_ranks) {
        if (rank.StarsNeeded > GetDanceStars())
            break;
        reached = &rank;
    }
    return reached;
}

const Rank* DanceProgressManager::GetNextRank() const {
    const std::vector<Rank>& ranks = GetRankSettings().m_ranks;
    const auto next = std::ranges::find_if(ranks, [](const Rank& rank) { return rank.StarsNeeded > GetDanceStars(); });
    return ranks.empty() ? nullptr : next == ranks.end() ? &ranks.back() : &*next;
}

const Rank* DanceProgressManager::GetPreviousRank() const {
    const std::vector<Rank>& ranks = GetRankSettings().m_ranks;
    if (ranks.empty())
        return nullptr;
    // Starts at the first rank whether it is reached or not. With ranks at 0, 10 and 25 and 30
    // stars, current stops at 2 and the second rank is returned.
    size_t current = 0;
    while (current + 1 < ranks.size() && ranks[current + 1].StarsNeeded <= GetDanceStars())
        ++current;
    return &ranks[current ? current - 1 : 0];
}

bool DanceProgressManager::IsProperRank(RankSettings::RankType type) const {
    const std::vector<Rank>& ranks = GetRankSettings().m_ranks;
    const auto rank = std::ranges::find(ranks, type, &Rank::RankType);
    return rank != ranks.end() && GetDanceStars() >= rank->StarsNeeded;
}

bool DanceProgressManager::UpdateRank() {
    const Rank* const rank = GetRankFromProfile();
    // Fewer stars leave the announced rank as it is, and a jump over several ranks sends one
    // message.
    if (rank && (!m_currentRank || rank->RankType > m_currentRank->RankType)) {
        m_currentRank = rank;
        InstantMessageSystem::SendMessage(RANK_UP);
    }
    return true;
}

} // namespace game
