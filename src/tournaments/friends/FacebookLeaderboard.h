// The table of a level: friends who have played it, the game's own dancers, and the player among them.
#pragma once
#include "tournaments/leaderboards/LeaderboardBase.h"

namespace engine {
class Image;
} // namespace engine

namespace game {

class BoardGenerator;
struct DiaryLevelInfo;

class FacebookLeaderboard final : public LeaderboardBase {
public:
    static void Describe(engine::Describer<FacebookLeaderboard>& type);
    void WhenCreated() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;
    void EachFrame() override;
    // Shows that player's clothes on the heroine.
    bool SelectPlayer(int position) override;

    void SetupDressRecommendationLeaderboard(std::shared_ptr<const BoardGenerator> generator,
                                             std::shared_ptr<const DiaryLevelInfo> levelInfo,
                                             const std::string& chapterType) override;
    void AnimateLeaderboardPositioning(const BoardGenerator* generator, const std::string& levelIdForScoring, int64_t gameScore,
                                       int64_t playerScore) override;
    // The stars that the player has from the level.
    void SetupStars(const DiaryLevelInfo* levelInfo);

    // Best first.
    Entries GetLeaderBoard(const BoardGenerator& generator, const std::string& levelIdForScoring,
                           const std::string& chapterType) const;
    static Entries GetFacebookFriends(const std::string& levelIdForScoring);
    // Before those with the same score.
    static void InsertPlayerInRightSpot(Entries& allPlayers, int64_t score);

private:
    bool HideLoginButton();
    void SetupEntries(const BoardGenerator& generator, const std::string& levelID, const std::string& chapterType);
    engine::Routine SwitchOutfit(std::shared_ptr<FacebookLeaderboardEntry> entry);
    engine::Routine FetchMetadata(std::shared_ptr<FacebookLeaderboardEntry> entry);
    void ShowCostume(const std::shared_ptr<FacebookLeaderboardEntry>& entry);
    void ShowOwnCostume();
    void SelectShownPlayer();

    engine::Asset<engine::Sprite> m_star;
    engine::Asset<engine::Sprite> m_blankStar;
    std::vector<engine::Ref<engine::Image>> m_stars;
    engine::Ref<engine::Button> m_loginFacebookButton;
    engine::Ref<engine::SceneObject> m_starsContainer;
    engine::Ref<engine::SceneObject> m_spinner;

    Entries m_entries;                                 // of the rows
    std::shared_ptr<FacebookLeaderboardEntry> m_shown; // whose clothes she wears or wore last
    bool m_switchingOutfit = false;
    // What waits for news of the friends.
    bool m_waitForFriends = false;
    std::shared_ptr<const BoardGenerator> m_generator;
    std::shared_ptr<const DiaryLevelInfo> m_levelInfo;
    std::string m_chapter;
};

} // namespace game
