// What the player has done so far, as far as challenges and achievements ask for it, and how far each of these is.
#pragma once
#include "player/DiaryTaskConfig.h"
#include "saves/IXmlUtilSerialisable.h"

#include <map>

namespace game {

// Pairs of bombs. A stripe is a line bomb, a corner a square bomb, an umbrella a fish.
enum class ChallengeMatchComboType : int32_t {
    None,
    StripeStripe,
    StripeCorner,
    StripeUmbrella,
    StripeColour,
    CornerCorner,
    CornerUmbrella,
    CornerColour,
    UmbrellaUmbrella,
    UmbrellaColour,
    ColourColour,
};

struct Challenge : DiaryTaskConfig {
    static void Describe(engine::Describer<Challenge>& type);

    int32_t SortingPriority = 0;
};

struct ChallengeProgress {
    game::Challenge Challenge;
    int64_t ProgressValue = 0;
    bool Claimed = false;
};

struct TimedChallengeProgress final : ChallengeProgress {
    static void Describe(engine::Describer<TimedChallengeProgress>& type);

    int64_t EndTime = 0; // Unix seconds
};

struct AchievementProgress final : ChallengeProgress {
    static void Describe(engine::Describer<AchievementProgress>& type);

    int32_t CurrentChallengeIndex = 0; // the tier in progress
};

struct ChallengesData final : IXmlUtilSerialisable {
    using Counts = std::map<std::string, int64_t, std::less<>>;

    ChallengesData() { AddMissingCounts(); }
    static void Describe(engine::Describer<ChallengesData>& type);
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    // Each map has an entry for everything that is counted; nothing else is.
    Counts CollectedColourTiles; // "TileColour1" to "TileColour7"
    Counts DanceBucketsUsed;
    Counts SpecialTilesCollected; // "LineBomb", "SquareBomb", "ColourBomb", "Big2x2Bomb", "Fish"
    Counts SpecialTilesMade;
    Counts CombosMade;               // by ChallengeMatchComboType
    Counts LevelsCompletedInChapter; // by DanceType

    std::vector<TimedChallengeProgress> DailyChallenges;
    std::vector<AchievementProgress> Achievements;

    int64_t HighestTournamentScore = 0;
    int32_t TournamentsEntered = 0;
    int32_t TournamentsWon = 0;
    int32_t TournamentCurrentWinStreak = 0;
    int32_t TournamentHighestWinStreak = 0;
    int32_t TournamentFinishedTop3 = 0;
    int32_t TournamentFinishedTop3CurrentStreak = 0;
    int32_t TournamentFinishedTop3HighestStreak = 0;
    int64_t TotalScoreInTournaments = 0;
    int64_t SpinnersUsed = 0;
    int64_t DailyChallengesCompleted = 0;
    int64_t TotalScoreInLevels = 0;
    bool ShowedNewPlayerChallenges = false;
    int32_t TotalLevelsCompleted = 0;
    int64_t LastDayPlayed = 0; // Unix seconds
    int64_t DaysPlayed = 0;
    int64_t DaysPlayedInRow = 0;
    int64_t MostDaysPlayedInRow = 0;
    bool LoggedInFacebook = false;
    bool BoughtWardrobeItem = false;
    bool OvertookFriendOnFbLeaderboards = false;

private:
    void AddMissingCounts();
};

} // namespace game

template <>
struct engine::EnumerationNames<game::ChallengeMatchComboType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},          {"StripeStripe", 1},   {"StripeCorner", 2}, {"StripeUmbrella", 3},   {"StripeColour", 4},
        {"CornerCorner", 5},  {"CornerUmbrella", 6}, {"CornerColour", 7}, {"UmbrellaUmbrella", 8}, {"UmbrellaColour", 9},
        {"ColourColour", 10},
    };
};
