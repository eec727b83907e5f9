// What the game knows about its dances: the styles and their steps, from the file "DanceSteps.json".
#pragma once
#include "match3/rules/TileColour.h"
#include "player/DanceType.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
template <class T>
class Describer;
}

namespace game {

struct DanceStepDefinition {
    static void Describe(engine::Describer<DanceStepDefinition>& type);

    std::string id;
    DanceType danceType = DanceType::Any;
    std::string name; // a term: shown as "<" + name + ">"
    std::string description;
    std::string icon;                // the name of a thumbnail
    int animationStepIndex = 0;      // its place within the dance, from 1
    int unlockChoreographyIndex = 0; // of DanceAnimContainer::m_danceBucketUnlock
};

struct DanceDefinition {
    static void Describe(engine::Describer<DanceDefinition>& type);

    DanceType danceType = DanceType::Any;
    std::string name;
    std::string icon; // the name of a thumbnail
};

struct DanceStepDefinitions {
    static void Describe(engine::Describer<DanceStepDefinitions>& type);

    std::vector<DanceStepDefinition> definitions; // of all styles
    std::vector<DanceDefinition> danceDefinitions;
    std::vector<int> xpCurve; // experience from each level to the next
};

class DanceStepManager {
public:
    // Read when it is first asked for, once a run.
    static DanceStepManager& Instance();
    DanceStepManager();

    // None without the file.
    std::optional<DanceStepDefinitions> Definitions;
    std::string BundleVersion; // that it came from

    // None for an unknown id.
    const DanceStepDefinition* GetDefinition(std::string_view id) const;
    const DanceDefinition* GetDanceDefiniton(DanceType danceType) const;
    const DanceDefinition* GetDanceDefiniton(std::string_view danceName) const;
    // The steps of a style, in the order of the file.
    std::vector<const DanceStepDefinition*> GetSteps(DanceType danceType) const;

    struct Level {
        int level = 0, progress = 0, required = 0;
        bool operator==(const Level&) const = default;
    };
    Level GetLevelAndProgress(int xp) const;

    // None before the story has begun.
    static std::optional<DanceType> GetDanceOfTheDay();
    // The player has learnt the step.
    static bool IsStepUnlocked(std::string_view stepId);
    // Some step that the player has learnt takes pieces of that colour: one of the dance of the day, while there is one.
    bool IsBucketUnlocked(TileColour colour) const;
};

} // namespace game
