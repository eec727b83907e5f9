// What a level asks for, in how many moves, and what its stars cost.
#pragma once
#include "match3/levels/RecipePool.h"
#include "match3/rules/ColourDistribution.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class SceneObject;
} // namespace engine

namespace game {

class BoardGenerator;
class ObjectiveTypes;

// Receives what reports on play say of a level.
class LevelReport {
public:
    virtual ~LevelReport() = default;
    virtual void Add(std::string_view name, std::string_view text) = 0;
    virtual void Add(std::string_view name, int number) = 0;
};

// What came of the objectives.
struct ObjectiveResults {
    std::vector<int> Remaining; // by objective
    int TotalScore = 0;
    int FilledStars = 0;
};

// The objectives of a level of the story, or of another mode with a set of its own.
class IObjectiveSet {
public:
    virtual ~IObjectiveSet() = default;
    virtual int GetNoofMoves() const = 0;
    // The colours that the objectives ask for.
    virtual std::vector<TileColour> GetDressBoosters() const = 0;
    virtual void AddStartAnalytics(LevelReport& report) const = 0;
    virtual void AddEndAnalytics(LevelReport& report, const ObjectiveResults& results) const = 0;
    // Lists them with what that object has for it: for modes that the screen itself doesn't know.
    virtual void ShowOn(engine::SceneObject& /*list*/) const {}
};

class ObjectiveSet final : public IObjectiveSet {
public:
    struct Objective {
        std::string m_objectiveType; // the id of an ObjectiveType
        int m_points = 0;
        int m_count = 0;
    };
    struct StarObjective {
        std::vector<Objective> m_objectives;
        int m_noofStars = 0;
    };

    // Takes the recipe's objectives, or draws some from BoardProperties::Randomiser that fit the generated board. Colours that
    // are asked for come more often.
    void ChooseObjectives(ColourDistribution& colours, const BoardGenerator& generator, const ObjectiveTypes& types);
    // Lets the threats of the recipe fall in as the objectives need them.
    void ChooseThreatSpawns(ColourDistribution& colours, const BoardGenerator& generator) const;

    // The first with that id, or none.
    const Objective* FindObjective(std::string_view id) const;
    // Cells with one of the kinds, in the layer of the first.
    static int CountTilesOfType(const BoardGenerator& generator, std::span<const TileType> types);
    static int CountBoardTiles(const BoardGenerator& generator);

    int GetNoofMoves() const override { return NoofMoves; }
    std::vector<TileColour> GetDressBoosters() const override;
    void AddStartAnalytics(LevelReport& report) const override;
    void AddEndAnalytics(LevelReport& report, const ObjectiveResults& results) const override;

    std::vector<StarObjective> StarObjectives;
    int NoofMoves = 0;
    std::string LevelIDForScoring;    // under which the best score is saved; empty: it is not
    std::vector<int> StarScoreValues; // empty: the level has no stars to score
    std::vector<Objective> Objectives;

private:
    // What the number of moves follows from.
    struct Effort {
        int m_otherMoves = 0;  // for all but colours
        int m_colourTiles = 0; // to collect
        int m_colours = 0;     // different ones
    };

    Effort DrawObjectives(ColourDistribution& colours, const BoardGenerator& generator);
    Effort ReadObjectives(const ColourDistribution& colours, const BoardGenerator& generator, const ObjectiveTypes& types);
    void GroupByStars(std::span<const PoolStarObjective> groups);
};

} // namespace game
