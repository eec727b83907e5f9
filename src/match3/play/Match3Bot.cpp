/*
 * Picks the most promising of a list of moves by rating each against the board as it stands and
 * the colours that open objectives want. WhenStarted finds the board manager and the objective
 * set, and CalculateBestMove builds a fresh analyzer and colour list from them at each call. It
 * only returns an index, and the caller has to make the move.
 */
#include "match3/play/Match3Bot.h"

#include "match3/play/BoardManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/rules/ObjectiveType.h"

namespace game {

void Match3Bot::Describe(engine::Describer<Match3Bot>& type) {
    type.Base<Component>()
        .Field<&Match3Bot::m_boardManager>("m_boardManager")
        .Field<&Match3Bot::m_objectiveSet>("m_objectiveSet")
        .Field<&Match3Bot::m_bombClickWeight>("m_bombClickWeight")
        .Field<&Match3Bot::m_autoStart>("m_autoStart")
        .Field<&Match3Bot::m_keepLooping>("m_keepLooping");
}

void Match3Bot::WhenStarted() {
    if (!m_boardManager)
        m_boardManager = engine::FindComponentOfType<BoardManager>();
    if (!m_objectiveSet)
        m_objectiveSet = engine::FindComponentOfType<Match3ObjectiveSet>();
}

int Match3Bot::CalculateBestMove(std::span<const BotHelpers::MovementTiles> moves) const {
    if (!m_boardManager || !m_objectiveSet)
        return -1;
    const PostBoardAnalyzer analyzer(m_boardManager->GetBoard());
    const std::vector<TileColour> colours = GetObjectiveColours(*m_objectiveSet);
    const auto rate = [&](const BotHelpers::MovementTiles& move) {
        switch (move.MoveType) {
        case BotHelpers::MoveType::Drag:
            return analyzer.GetDragOutcome(move.StartTile, move.EndTile, colours);
        case BotHelpers::MoveType::Diagonal:
            return analyzer.GetDiagonalOutcome(move.StartTile, move.EndTile);
        case BotHelpers::MoveType::Click:
            return m_bombClickWeight;
        default:
            return 0;
        }
    };
    int best = -1, bestRating = 0;
    // The comparison is strict, so the first of equal moves stays and a rating of 0 or less is
    // never chosen: ratings 0, 9, 9 give 1.
    for (int i = 0; i < int(moves.size()); ++i)
        if (const int rating = rate(moves[size_t(i)]); rating > bestRating) {
            best = i;
            bestRating = rating;
        }
    return best;
}

// BotRunning is static, so ending here ends it for every instance. Looping leaves it alone and
// only sets the indices back to zero.
bool Match3Bot::AllPoolsComplete() {
    if (m_keepLooping)
        m_poolIndex = m_boardIndex = 0;
    else
        BotRunning = m_autoStart = false;
    return m_keepLooping;
}

std::vector<TileColour> Match3Bot::GetObjectiveColours(Match3ObjectiveSet& objectives) {
    std::vector<TileColour> colours;
    // Each open objective adds just the first of its suitable colours. Two that want the same
    // colour enter it twice, and those without colours add nothing.
    for (const Match3StarObjective& starObjective : objectives.GetStarObjectives())
        for (const Match3Objective& objective : starObjective.Objectives)
            if (!objective.Completed && !objective.ObjectiveType->m_suitableTileColours.empty())
                colours.push_back(objective.ObjectiveType->m_suitableTileColours.front());
    return colours;
}

} // namespace game
