// Knows the player's rank as a dancer, and tells when it rises.
#pragma once
#include "dance/RankSettings.h"
#include "framework/Singleton.h"

namespace game {

class DanceProgressManager final : public SceneSingleton<DanceProgressManager> {
public:
    static void Describe(engine::Describer<DanceProgressManager>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    static constexpr std::string_view RANK_UP = "RankUp"; // a message

    // The rank as it was last announced; it never drops while the scene lives. None when not even the first one is reached.
    const RankSettings::Rank* GetCurrentRank() const { return m_currentRank; }
    const RankSettings::Rank* GetRankFromProfile() const;
    // The top rank is its own next one. None without ranks.
    const RankSettings::Rank* GetNextRank() const;
    // The first rank is its own previous one. None without ranks.
    const RankSettings::Rank* GetPreviousRank() const;
    // The player's stars reach that rank.
    bool IsProperRank(RankSettings::RankType rank) const;
    const RankSettings& GetRankSettings() const;

private:
    bool UpdateRank();

    engine::Asset<RankSettings> m_ranks;
    const RankSettings::Rank* m_currentRank = nullptr;
};

} // namespace game
