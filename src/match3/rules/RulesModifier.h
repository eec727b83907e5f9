// Switches a running level between bombs that go off when they are matched and bombs that go off when they are tapped.
#pragma once

namespace game {

class Board;
class MergeResults;

// From then on matches make the other kind of bombs, and those on the board are replaced.
struct RulesModifier {
    static void UseClickBombs(MergeResults& mergeResults, Board& board);
    static void UseMatchBombs(MergeResults& mergeResults, Board& board);
};

} // namespace game
