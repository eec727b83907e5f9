/*
 * Replaces each bomb kind by its twin, in the merge results first and then on the board. One table
 * of pairs serves both directions: the public methods hand Exchange the member pointers for source
 * and target, and swap the two for the way back.
 */
#include "match3/rules/RulesModifier.h"

#include "match3/rules/Board.h"
#include "match3/rules/MergeResults.h"

namespace game {

namespace {

struct Twins {
    TileType matched;
    TileType tapped;
};
constexpr Twins kBombs[] = {
    {TileType::ColourBomb, TileType::ClickColourBomb},
    {TileType::HorizontalLineBomb, TileType::ClickHorizontalLineBomb},
    {TileType::VerticalLineBomb, TileType::ClickVerticalLineBomb},
    {TileType::SquareBomb, TileType::ClickSquareBomb},
};

void BoardChange(Board& board, TileType from, TileType to) {
    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y) {
            Tile& tile = *board.Tiles().Get(x, y);
            if (tile.Type() != from)
                continue;
            // Reset clears the colour, so it is kept here for the twin.
            const TileColour colour = tile.Colour();
            // Has to come before Reset, which drops the view and the kind that the event and the
            // score need.
            tile.Vanish(true);
            tile.Reset();
            board.EditorSpawnTile(Match3BoardLayer::Tiles, x, y, to, colour, -1, 0);
        }
}

void Exchange(MergeResults& mergeResults, Board& board, TileType Twins::* from, TileType Twins::* to) {
    for (const Twins& bomb : kBombs)
        mergeResults.ChangeResult(bomb.*from, bomb.*to);
    for (const Twins& bomb : kBombs)
        BoardChange(board, bomb.*from, bomb.*to);
}

} // namespace

void RulesModifier::UseClickBombs(MergeResults& mergeResults, Board& board) {
    Exchange(mergeResults, board, &Twins::matched, &Twins::tapped);
}
void RulesModifier::UseMatchBombs(MergeResults& mergeResults, Board& board) {
    Exchange(mergeResults, board, &Twins::tapped, &Twins::matched);
}

} // namespace game
