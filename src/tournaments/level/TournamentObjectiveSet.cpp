/*
 * Turns a cup's definition into the objectives of a level. The constructor copies them from the
 * leaderboard, replacing colour tags by type ids, and the other methods read the resulting list.
 * ShowOn passes the whole set to the renderer found on the given object, which does the counting.
 */
#include "tournaments/level/TournamentObjectiveSet.h"

#include "backend/Leaderboard.h"
#include "match3/levels/BoardGeneratorData.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"

namespace game {

namespace {

constexpr char kColourPrefix = 'T'; // of the types that ask for one colour: T1, T2 ...
constexpr char kLastColour = '7';

// Definitions may name a colour by its tag instead of the type of objective.
std::string FindObjectiveType(const std::string& text) {
    const engine::Asset<TileColourTags> tags("TileColourTags");
    const TileColour colour = tags ? tags->GetColourBoosterColour(text) : TileColourNone;
    // Without a known colour or a loaded table the text stays as it is and is taken for a type id.
    if (colour == TileColourNone || !BoardGeneratorData::ObjectiveTypes)
        return text;
    // The first match wins. A tag for colour 3 finds a type whose id starts with T and whose only
    // colour is 3; a type that also takes other colours is passed over.
    for (const ObjectiveType& type : BoardGeneratorData::ObjectiveTypes->m_objectiveTypes)
        if (type.m_idString.starts_with(kColourPrefix) && type.m_suitableTileColours == std::vector{colour})
            return type.m_idString;
    return text;
}

} // namespace

void TournamentObjectiveSet::ShowOn(engine::SceneObject& list) const {
    if (auto* const renderer = list.GetComponent<TournamentObjectiveSetRenderer>())
        renderer->SetupObjectives(*this);
}

TournamentObjectiveSet::TournamentObjectiveSet(const Leaderboard& leaderboard, int moves) : NoofMoves(moves) {
    if (leaderboard.Definition)
        for (const TournamentDefinition::Objective& objective : leaderboard.Definition->Objectives)
            Objectives.push_back({FindObjectiveType(objective.ObjectiveType), objective.Score, 0});
}

std::vector<TileColour> TournamentObjectiveSet::GetDressBoosters() const {
    std::vector<TileColour> colours;
    for (const ObjectiveSet::Objective& objective : Objectives) {
        const std::string& id = objective.m_objectiveType;
        // "T3" gives colour 3, while "T8" is beyond the last colour and gives nothing. The order
        // of the objectives is kept.
        if (id.size() >= 2 && id[0] == kColourPrefix && id[1] >= '1' && id[1] <= kLastColour)
            colours.push_back(TileColour(id[1] - '0'));
    }
    return colours;
}

void TournamentObjectiveSet::AddStartAnalytics(LevelReport& report) const {
    // Names count from one: the first objective reports obj1Type and obj1Req, matching the names
    // used at the end of the level.
    for (size_t i = 0; i < Objectives.size(); ++i) {
        const std::string name = "obj" + std::to_string(i + 1);
        report.Add(name + "Type", Objectives[i].m_objectiveType);
        report.Add(name + "Req", 0);
    }
}

} // namespace game
