// The day's challenges and the achievements: what they ask for, how far they are, and what they give.
#pragma once
#include "framework/Singleton.h"
#include "player/Transaction.h"
#include "rewards/challenges/ChallengeDefinitions.h"
#include "rewards/challenges/TrackerForChallenges.h"

#include <optional>

namespace game {

// A challenge as it is shown.
struct ChallengeState {
    bool IsComplete() const { return Progress >= Challenge.NumRequired; }
    float GetFraction() const;

    game::Challenge Challenge;
    int64_t Progress = 0; // never more than it asks for
    bool Claimed = false;
    int Tier = 0;
    int NumberOfTiers = 0; // none but for achievements
};

class ChallengesManager final : public SceneSingleton<ChallengesManager> {
public:
    static void Describe(engine::Describer<ChallengesManager>& type);
    void WhenCreated() override;
    void EachFrame() override;

    // Raised whenever the list or its progress may have changed.
    static inline engine::Event<> DailyChallengesChanged;
    static inline engine::Event<> AchievementsChanged;
    static void UpdateChallengesProgress();

    // False while the lists are being set up: nothing can be shown yet.
    bool IsInitialised() const { return m_initialised; }
    std::vector<ChallengeState> GetDailyChallenges();
    std::vector<ChallengeState> GetAchievements();

    // Gives the player what it has for him, once. It must be complete.
    void ClaimDailyChallengeReward(const std::string& uid);
    // The same for the achievement's current tier: the next one follows.
    void ClaimAchievementReward(const std::string& uid);

    // Outfits count once for each style of dance that they suit.
    int GetNumberOfAllOwnedItems() { return m_trackerForChallenges ? m_trackerForChallenges->GetOwnedItems().GetAll() : 0; }

private:
    void OnPlayerProfileSync();
    bool OnFacebookLogin();
    void SetupChallenges();
    void SetupDailyChallenges();
    void SetupAchievements();
    void AddStarterChallenges();
    void AddDailyChallenges(std::vector<TimedChallenge> pool, int limit);
    bool AddDailyChallenge(const Challenge& challenge);

    int64_t GetStatistic(const Challenge& challenge);
    ChallengeState GetState(const ChallengeProgress& progress);
    // The id of the last item out of the catalogue, if it gave one.
    std::string ClaimRewards(const Challenge& challenge, TransactionEnvironment environment, int64_t round);
    std::string_view GetDifficulty(const std::string& uid) const;
    void SendWrapUp();

    bool m_initialised = false;
    std::optional<AllChallenges> m_definitions; // read at first use: before, a newer file may arrive
    std::optional<TrackerForChallenges> m_trackerForChallenges;
};

} // namespace game
