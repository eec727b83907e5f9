// Rates the moves of a running level, pool after pool, for those who try levels out. It makes none by itself.
#pragma once
#include "engine/core/Component.h"
#include "match3/levels/PostBoardAnalyzer.h"

#include <span>
#include <vector>

namespace game {

class BoardManager;
class Match3ObjectiveSet;

class Match3Bot final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3Bot>& type);
    void WhenStarted() override;

    static inline bool BotRunning = false;

    // The place of the first of the best moves, -1 when none does anything.
    int CalculateBestMove(std::span<const BotHelpers::MovementTiles> moves) const;
    // Whether to begin again with the first pool.
    bool AllPoolsComplete();

    // The colours that open objectives ask for.
    static std::vector<TileColour> GetObjectiveColours(Match3ObjectiveSet& objectives);

private:
    engine::Ref<BoardManager> m_boardManager;       // found at the start when it is not set
    engine::Ref<Match3ObjectiveSet> m_objectiveSet; // this one too
    int m_bombClickWeight = 9;                      // what a tap is worth
    bool m_autoStart = false;
    bool m_keepLooping = false;
    int m_poolIndex = 0;
    int m_boardIndex = 0;
};

} // namespace game
