// What brings points in a cup's level: pieces without a number to reach, in a number of moves.
#pragma once
#include "match3/levels/ObjectiveSet.h"

namespace game {

struct Leaderboard;

class TournamentObjectiveSet final : public IObjectiveSet {
public:
    // None for a cup whose definition could not be had.
    TournamentObjectiveSet(const Leaderboard& leaderboard, int moves);

    int GetNoofMoves() const override { return NoofMoves; }
    std::vector<TileColour> GetDressBoosters() const override;
    void AddStartAnalytics(LevelReport& report) const override;
    // The display of the score tells them.
    void AddEndAnalytics(LevelReport&, const ObjectiveResults&) const override {}
    void ShowOn(engine::SceneObject& list) const override;

    int NoofMoves = 0;
    std::vector<ObjectiveSet::Objective> Objectives; // with the points of a piece
};

} // namespace game
