/*
 * Picks a move for automatic play by rating every legal tap and drag on the board and keeping one
 * of the best by chance. Both overloads end in the same search; the first only derives the wanted
 * colours from the objectives.
 */
#include "match3/play/MoveChoice.h"

#include "match3/play/BoardManager.h"
#include "match3/play/Match3Bot.h"
#include "match3/rules/MatchRules.h"
#include "match3/rules/SeededRandom.h"

namespace game {

namespace {

// Taps get this fixed rating, on the same scale as GetDragOutcome: a drag rated 9 beats a tap, one
// rated 8 ties with it.
constexpr int kTapRating = 8;

} // namespace

std::optional<LevelRecord::Action> ChooseMove(BoardManager& level, Match3ObjectiveSet& objectives, SeededRandom& random) {
    return ChooseMove(level, Match3Bot::GetObjectiveColours(objectives), random);
}

std::optional<LevelRecord::Action> ChooseMove(BoardManager& level, const std::vector<TileColour>& wanted, SeededRandom& random) {
    Board& board = level.GetBoard();
    const PostBoardAnalyzer analyzer(board);
    std::optional<LevelRecord::Action> best;
    int bestRating = -1;
    int equals = 0;
    const auto consider = [&](int x, int y, InputMoveType move, int rating) {
        // Counts the moves that share the best rating, this one included. The nth of them replaces
        // the choice with a chance of one in n, so three equal moves end with a third each,
        // without a list of them.
        equals = rating > bestRating ? 1 : equals + (rating == bestRating);
        if (rating < bestRating || random.Next(equals) != 0)
            return;
        bestRating = rating;
        best = LevelRecord::Action{.x = x, .y = y, .move = move};
    };
    for (int y = 0; y < board.Height(); ++y)
        for (int x = 0; x < board.Width(); ++x)
            for (const InputMoveType move : {InputMoveType::Tap, InputMoveType::Right, InputMoveType::Down})
                if (MatchRules::CheckMove(board, x, y, move))
                    consider(x, y, move,
                             move == InputMoveType::Tap
                                 ? kTapRating
                                 : analyzer.GetDragOutcome({x, y}, MatchRules::GetX2Y2(x, y, move), wanted));
    return best;
}

} // namespace game
