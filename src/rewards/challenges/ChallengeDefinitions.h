// What players may be asked to do: "challenges/allChallenges.json" of the bundle "Economy".
#pragma once
#include "player/ChallengesData.h"

#include <filesystem>
#include <string>
#include <vector>

namespace game {

// The kinds of tasks, by their names in the files. Some can't be counted: they never advance.
enum class EDiaryTaskType : int32_t {
    Currency,
    CollectTiles,
    CreateTiles,
    MakeDiagonalMatch,
    UseBooster,
    ActivateDressBooster,
    VisitWardrobe,
    OpenChest,
    CreateBombCombo,
    FTUE,
    UseBucket,
    CompleteNewLevels,
    ScoreInTournament,
    TotalScoreInLevels,
    TotalLevelsCompleted,
    UseSpinner,
    CompleteLevelsInChapter,
    CompleteAllDailyChallenges,
    EnterTournaments,
    WinTournaments,
    WinTournamentsInRow,
    FinishTournamentsTop3,
    FinishTournamentsTop3InRow,
    HighestTournamentScore,
    WardrobeItems,
    GainStars,
    DaysPlayed,
    DaysPlayedInRow,
    SpendCoins,
    CompleteAchievements,
    UnlockTournaments,
    LoginFacebook,
    BuyCosmetic,
    OvertakeFriendOnFbLeaderboards,
};

// What a challenge for the wardrobe counts.
enum class ItemTypeForTasks : int32_t { Any, Dresses, Shoes, Hairstyles, Accessories };

// A tier of an achievement.
struct ChallengeBase {
    static void Describe(engine::Describer<ChallengeBase>& type);

    int64_t NumRequired = 0;
    std::vector<DiaryReward> Rewards;
};

// Its tiers say how much it asks for and what it gives.
struct Achievement final : Challenge {
    static void Describe(engine::Describer<Achievement>& type);

    std::vector<ChallengeBase> ChallengeDefinitions;
};

struct TimedChallenge final : Challenge {
    static void Describe(engine::Describer<TimedChallenge>& type);

    int64_t Duration = 0; // for the backend; here the day ends them
};

struct DailyChallenges {
    static void Describe(engine::Describer<DailyChallenges>& type);

    std::vector<std::string> StarterChallengeIds; // a new player's first day
    std::vector<TimedChallenge> Regular;          // of every day
    std::vector<TimedChallenge> Easy;
    std::vector<TimedChallenge> Medium;
    std::vector<TimedChallenge> Hard;
};

struct AllChallenges {
    static void Describe(engine::Describer<AllChallenges>& type);
    // For designers: writes "challenges/allChallenges.json" into that folder.
    bool WriteBundle(const std::filesystem::path& folder) const;

    // How many of each pool a day has.
    int32_t EasyDailyChallengesLimit = 0;
    int32_t MediumDailyChallengesLimit = 0;
    int32_t HardDailyChallengesLimit = 0;
    game::DailyChallenges DailyChallenges;
    std::vector<Achievement> Achievements;
    std::vector<TimedChallenge> FunEvents; // for the backend
};

} // namespace game

template <>
struct engine::EnumerationNames<game::EDiaryTaskType> {
    static constexpr EnumerationValue values[] = {
        {"Currency", 0},
        {"CollectTiles", 1},
        {"CreateTiles", 2},
        {"MakeDiagonalMatch", 3},
        {"UseBooster", 4},
        {"ActivateDressBooster", 5},
        {"VisitWardrobe", 6},
        {"OpenChest", 7},
        {"CreateBombCombo", 8},
        {"FTUE", 9},
        {"UseBucket", 10},
        {"CompleteNewLevels", 11},
        {"ScoreInTournament", 12},
        {"TotalScoreInLevels", 13},
        {"TotalLevelsCompleted", 14},
        {"UseSpinner", 15},
        {"CompleteLevelsInChapter", 16},
        {"CompleteAllDailyChallenges", 17},
        {"EnterTournaments", 18},
        {"WinTournaments", 19},
        {"WinTournamentsInRow", 20},
        {"FinishTournamentsTop3", 21},
        {"FinishTournamentsTop3InRow", 22},
        {"HighestTournamentScore", 23},
        {"WardrobeItems", 24},
        {"GainStars", 25},
        {"DaysPlayed", 26},
        {"DaysPlayedInRow", 27},
        {"SpendCoins", 28},
        {"CompleteAchievements", 29},
        {"UnlockTournaments", 30},
        {"LoginFacebook", 31},
        {"BuyCosmetic", 32},
        {"OvertakeFriendOnFbLeaderboards", 33},
    };
};
template <>
struct engine::EnumerationNames<game::ItemTypeForTasks> {
    static constexpr EnumerationValue values[] = {
        {"Any", 0}, {"Dresses", 1}, {"Shoes", 2}, {"Hairstyles", 3}, {"Accessories", 4}};
};
