/*
 * Answers questions about dance steps, dances, experience levels and unlocked buckets from one
 * JSON bundle. The bundle is loaded when Instance is first called; if that fails, Definitions
 * stays empty and the lookups give null, an empty list, level 0 or false. The pointers handed out
 * lead into Definitions, so they hold as long as it is not replaced. Whether a bucket is unlocked
 * follows from its steps, for which UnlockServices is asked.
 */
#include "dance/DanceStepManager.h"

#include "engine/core/Describe.h"
#include "fashion/UnlockInfo.h"
#include "framework/JSONBundle.h"
#include "framework/ParseEnum.h"
#include "match3/play/LevelStory.h"
#include "match3/rules/Match3Settings.h"

#include <algorithm>
#include <limits>

namespace game {

void DanceStepDefinition::Describe(engine::Describer<DanceStepDefinition>& type) {
    type.Field<&DanceStepDefinition::id>("id")
        .Field<&DanceStepDefinition::danceType>("danceType")
        .Field<&DanceStepDefinition::name>("name")
        .Field<&DanceStepDefinition::description>("description")
        .Field<&DanceStepDefinition::icon>("icon")
        .Field<&DanceStepDefinition::animationStepIndex>("animationStepIndex")
        .Field<&DanceStepDefinition::unlockChoreographyIndex>("unlockChoreographyIndex");
}
void DanceDefinition::Describe(engine::Describer<DanceDefinition>& type) {
    type.Field<&DanceDefinition::danceType>("danceType")
        .Field<&DanceDefinition::name>("name")
        .Field<&DanceDefinition::icon>("icon");
}
void DanceStepDefinitions::Describe(engine::Describer<DanceStepDefinitions>& type) {
    type.Field<&DanceStepDefinitions::definitions>("definitions")
        .Field<&DanceStepDefinitions::danceDefinitions>("danceDefinitions")
        .Field<&DanceStepDefinitions::xpCurve>("xpCurve");
}

DanceStepManager& DanceStepManager::Instance() {
    // Made at the first call and never deleted, so it can still be used while other static objects
    // are destroyed.
    static auto* const instance = new DanceStepManager;
    return *instance;
}

DanceStepManager::DanceStepManager() {
    DanceStepDefinitions definitions;
    if (!JSONBundle("Economy", "DanceSteps.json").LoadBundle(definitions))
        return;
    Definitions = std::move(definitions);
    BundleVersion = GetCurrentBundleVersion("Economy");
}

const DanceStepDefinition* DanceStepManager::GetDefinition(std::string_view id) const {
    if (!Definitions)
        return nullptr;
    const auto step = std::ranges::find(Definitions->definitions, id, &DanceStepDefinition::id);
    return step == Definitions->definitions.end() ? nullptr : &*step;
}

const DanceDefinition* DanceStepManager::GetDanceDefiniton(DanceType danceType) const {
    if (!Definitions)
        return nullptr;
    const auto dance = std::ranges::find(Definitions->danceDefinitions, danceType, &DanceDefinition::danceType);
    return dance == Definitions->danceDefinitions.end() ? nullptr : &*dance;
}

const DanceDefinition* DanceStepManager::GetDanceDefiniton(std::string_view danceName) const {
    // An empty name is answered here and does not reach the parser.
    return danceName.empty() ? nullptr : GetDanceDefiniton(ParseEnum<DanceType>(danceName));
}

std::vector<const DanceStepDefinition*> DanceStepManager::GetSteps(DanceType danceType) const {
    std::vector<const DanceStepDefinition*> steps;
    if (Definitions)
        for (const DanceStepDefinition& step : Definitions->definitions)
            if (step.danceType == danceType)
                steps.push_back(&step);
    return steps;
}

// An entry of the curve is the cost of one level, not a running total. With 100 and 150, 180
// points pay the first 100 and leave level 1 with 80 of 150; exactly 100 already reach level 1.
// From 250 on the curve is used up, which gives level 2, progress 0 and the largest int as the
// requirement.
DanceStepManager::Level DanceStepManager::GetLevelAndProgress(int xp) const {
    int level = 0;
    if (Definitions)
        for (const int required : Definitions->xpCurve) {
            if (xp < required)
                return {level, xp, required};
            xp -= required;
            ++level;
        }
    return {level, 0, std::numeric_limits<int>::max()};
}

std::optional<DanceType> DanceStepManager::GetDanceOfTheDay() {
    return LevelStory::Current ? LevelStory::Current->GetDanceOfTheDay() : std::nullopt;
}

bool DanceStepManager::IsStepUnlocked(std::string_view stepId) {
    return UnlockServices::Get().IsDanceStepUnlocked(stepId);
}

bool DanceStepManager::IsBucketUnlocked(TileColour colour) const {
    if (!Definitions)
        return false;
    const std::optional<DanceType> today = GetDanceOfTheDay();
    return std::ranges::any_of(Definitions->definitions, [&](const DanceStepDefinition& step) {
        // On a day with a dance, steps of other dances do not count; without one, a step of any
        // dance will do.
        if ((today && step.danceType != today) || !IsStepUnlocked(step.id))
            return false;
        const auto* const buckets = Match3Settings::Instance().GetDanceBucketSettings(GetEnumName(step.danceType));
        // Step indexes count from 1. An index of 0 wraps round to the largest size_t and so fails
        // the range check below.
        const size_t row = size_t(step.animationStepIndex) - 1;
        return buckets && row < buckets->m_stepSettings.size() &&
               ParseEnumWithDefault(buckets->m_stepSettings[row].m_tileColour, TileColour::TileColour1) == colour;
    });
}

} // namespace game
