// What tutorials there are, when each may begin and which steps it has: content/data/FtueTutorialsData.json. What a step does on
// the screen is said by the step content of the scenes, which names it as "Tutorial-STEP".
#pragma once
#include "engine/core/Describe.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

enum class TutorialTrigger : int32_t {
    Sequence, // follows another tutorial
    Start,    // a new player comes
    MenuSceneEnter,
    Match3Tutorial,
    DressTutorial,
    Removed_ClaimButtonState,
    SceneryUpgrade,
    CosmeticReward,
    TournamentEnter,
    PreGame,
    Match3Loss,
    TournamentLeaderboardEntered,
    TournamentLeaderboardPosition,
    TournamentLeaderboardFreeEntry,
    RemindLowMoves,
    RemindToUseBucket,
    FirstDressRecommendation,
    FreeEnergy,
};

struct TutorialData {
    struct Step {
        static void Describe(engine::Describer<Step>& type);

        std::string Id;          // without "-"
        bool IsKeyStep = false;  // a restart may go on from here
        bool IsAnalytic = false; // runs beside the step before it, and only reports that it happened
    };
    static void Describe(engine::Describer<TutorialData>& type);

    // Tutorials about a level begin anew with the next one: nothing of them is kept.
    bool ShouldSavePartialProgress() const { return !ShouldSkipOnLevelEnd(); }
    bool ShouldSkipOnLevelEnd() const {
        return Trigger == TutorialTrigger::Match3Tutorial || Trigger == TutorialTrigger::RemindLowMoves ||
               Trigger == TutorialTrigger::RemindToUseBucket;
    }
    // Its place; -1 for none of that name.
    int FindStep(std::string_view id) const;

    std::string TutorialId; // without "-"
    std::string NextTutorial;
    std::vector<Step> Steps;
    TutorialTrigger Trigger = TutorialTrigger::Sequence;
    std::string Paramater;    // the screen, the level, the item ... that the trigger waits for
    std::string Requirements; // tutorials that must be over, with commas between them
    bool Dynamic = false;     // about a level: the parameter is a number, and any later level will do
};

struct FtueTutorialsData {
    static void Describe(engine::Describer<FtueTutorialsData>& type);

    // The first one of that name; none for a tutorial that isn't there or has no steps.
    const TutorialData* Find(std::string_view id) const;
    const TutorialData* FindFirst(TutorialTrigger trigger) const;

    std::vector<TutorialData> Tutorials; // whichever comes first and may begin does
};

} // namespace game

template <>
struct engine::EnumerationNames<game::TutorialTrigger> {
    static constexpr EnumerationValue values[] = {
        {"Sequence", 0},
        {"Start", 1},
        {"MenuSceneEnter", 2},
        {"Match3Tutorial", 3},
        {"DressTutorial", 4},
        {"Removed_ClaimButtonState", 5},
        {"SceneryUpgrade", 6},
        {"CosmeticReward", 7},
        {"TournamentEnter", 8},
        {"PreGame", 9},
        {"Match3Loss", 10},
        {"TournamentLeaderboardEntered", 11},
        {"TournamentLeaderboardPosition", 12},
        {"TournamentLeaderboardFreeEntry", 13},
        {"RemindLowMoves", 14},
        {"RemindToUseBucket", 15},
        {"FirstDressRecommendation", 16},
        {"FreeEnergy", 17},
    };
};
