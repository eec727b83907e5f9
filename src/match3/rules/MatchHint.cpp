/*
 * Rates the moves on a resting board, keeps the best one and shows it after a delay. Begin starts
 * at the first cell, and each HintCycle rates the tap and two swaps of one cell, which spreads the
 * work over many frames. After the last cell it waits for the timer, then repeats the hint at
 * intervals until Begin or Idle is called. Swaps are rated by the lines and squares they would
 * make and the bombs they would set off, combinations and taps by the two tables. The weights are
 * fields, which Describe names.
 */
#include "match3/rules/MatchHint.h"

#include "engine/core/Clock.h"
#include "engine/core/Describe.h"
#include "match3/rules/BoardProperties.h"

#include <algorithm>
#include <utility>

namespace game {

using enum MatchHint::HintType;

// A bomb, what it is worth to set it off, and what that is called when it is matched and when it is tapped.
struct MatchHint::Bomb {
    TileType type;
    TileType clickType; // the same bomb where bombs are tapped
    // A pointer to a member, so that the shared table reads the weight from the MatchHint at hand,
    // with whatever value it has by then.
    int MatchHint::* score;
    HintType trigger;
    HintType tap;
};
const MatchHint::Bomb MatchHint::kBombs[] = {
    {TileType::HorizontalLineBomb, TileType::ClickHorizontalLineBomb, &MatchHint::m_lineBomb, TriggerLineBomb, CreateLineBomb},
    {TileType::VerticalLineBomb, TileType::ClickVerticalLineBomb, &MatchHint::m_lineBomb, TriggerLineBomb, CreateLineBomb},
    {TileType::SquareBomb, TileType::ClickSquareBomb, &MatchHint::m_squareBomb, TriggerSquareBomb, CreateSquareBomb},
    {TileType::ColourBomb, TileType::ClickColourBomb, &MatchHint::m_triggerColour, TriggerColour, CreateColourBomb},
    {TileType::Big2x2Bomb, TileType::None, &MatchHint::m_triggerPartyPopper, TriggerPartyPopper, CreatePartyPopper},
    {TileType::Fish, TileType::None, &MatchHint::m_triggerFish, TriggerFish, TriggerFish},
};

// Two pieces in either order; a horizontal line bomb stands for both.
struct MatchHint::Combo {
    TileType type1;
    TileType type2;
    int MatchHint::* score;
    HintType hintType;
};
// Lines, squares, colour bombs, poppers and fish make 15 pairs, each listed once.
// CalculateComboScore turns vertical line bombs into horizontal ones first, so a row with a
// vertical one would not be found.
const MatchHint::Combo MatchHint::kCombos[] = {
    {TileType::HorizontalLineBomb, TileType::HorizontalLineBomb, &MatchHint::m_lineLine, TriggerLineLineCombo},
    {TileType::SquareBomb, TileType::SquareBomb, &MatchHint::m_squareSquare, TriggerSquareSquareCombo},
    {TileType::SquareBomb, TileType::HorizontalLineBomb, &MatchHint::m_lineSquare, TriggerLineSquareCombo},
    {TileType::ColourBomb, TileType::HorizontalLineBomb, &MatchHint::m_lineColour, TriggerLineColourCombo},
    {TileType::ColourBomb, TileType::SquareBomb, &MatchHint::m_squareColour, TriggerSquareColourCombo},
    {TileType::ColourBomb, TileType::ColourBomb, &MatchHint::m_colourColour, TriggerColourColourCombo},
    {TileType::Big2x2Bomb, TileType::ColourBomb, &MatchHint::m_popperColour, TriggerPopperColourCombo},
    {TileType::Big2x2Bomb, TileType::HorizontalLineBomb, &MatchHint::m_popperLine, TriggerPopperLineCombo},
    {TileType::Big2x2Bomb, TileType::SquareBomb, &MatchHint::m_popperSquare, TriggerPopperSquareCombo},
    {TileType::Big2x2Bomb, TileType::Big2x2Bomb, &MatchHint::m_popperPopper, TriggerPopperPopperCombo},
    {TileType::Fish, TileType::HorizontalLineBomb, &MatchHint::m_fishLine, TriggerFishLineCombo},
    {TileType::Fish, TileType::SquareBomb, &MatchHint::m_fishSquare, TriggerFishSquareCombo},
    {TileType::Fish, TileType::ColourBomb, &MatchHint::m_fishColour, TriggerFishColourCombo},
    {TileType::Fish, TileType::Big2x2Bomb, &MatchHint::m_fishPopper, TriggerFishPopperCombo},
    {TileType::Fish, TileType::Fish, &MatchHint::m_fishFish, TriggerFishFishCombo},
};

void MatchHint::Describe(engine::Describer<MatchHint>& type) {
    type.Field<&MatchHint::m_hintsEnabled>("m_hintsEnabled")
        .Field<&MatchHint::m_showHintDelay>("m_showHintDelay")
        .Field<&MatchHint::m_sameHintInterval>("m_sameHintInterval")
        .Field<&MatchHint::m_match3>("m_match3")
        .Field<&MatchHint::m_createLine>("m_createLine")
        .Field<&MatchHint::m_createSquare>("m_createSquare")
        .Field<&MatchHint::m_createPartyPopper>("m_createPartyPopper")
        .Field<&MatchHint::m_createColour>("m_createColour")
        .Field<&MatchHint::m_carpet>("m_carpet")
        .Field<&MatchHint::m_lineBomb>("m_lineBomb")
        .Field<&MatchHint::m_squareBomb>("m_squareBomb")
        .Field<&MatchHint::m_triggerPartyPopper>("m_triggerPartyPopper")
        .Field<&MatchHint::m_triggerColour>("m_triggerColour")
        .Field<&MatchHint::m_triggerFish>("m_triggerFish")
        .Field<&MatchHint::m_lineLine>("m_lineLine")
        .Field<&MatchHint::m_lineSquare>("m_lineSquare")
        .Field<&MatchHint::m_squareSquare>("m_squareSquare")
        .Field<&MatchHint::m_popperLine>("m_popperLine")
        .Field<&MatchHint::m_popperSquare>("m_popperSquare")
        .Field<&MatchHint::m_popperPopper>("m_popperPopper")
        .Field<&MatchHint::m_popperColour>("m_popperColour")
        .Field<&MatchHint::m_lineColour>("m_lineColour")
        .Field<&MatchHint::m_squareColour>("m_squareColour")
        .Field<&MatchHint::m_colourColour>("m_colourColour")
        .Field<&MatchHint::m_fishLine>("m_fishLine")
        .Field<&MatchHint::m_fishSquare>("m_fishSquare")
        .Field<&MatchHint::m_fishPopper>("m_fishPopper")
        .Field<&MatchHint::m_fishColour>("m_fishColour")
        .Field<&MatchHint::m_fishFish>("m_fishFish")
        .Field<&MatchHint::m_tapPenalty>("m_tapPenalty")
        .Field<&MatchHint::m_tileColourNeeded>("m_tileColourNeeded")
        .Field<&MatchHint::m_tileColourBonusScore>("m_tileColourBonusScore");
}

// With hints disabled this ends in Idle. Enabling them later sets just the flag, so another Begin
// is needed to start a search.
void MatchHint::Begin() {
    m_nextCell = 0;
    m_bestScore = {};
    m_time = m_showHintDelay;
    m_state = m_hintsEnabled ? State::Searching : State::Idle;
}

void MatchHint::Idle() {
    m_state = State::Idle;
    // The flag is cleared as it is read, so repeated calls raise the event once for each finger.
    if (std::exchange(m_showingFinger, false))
        OnTapHintHidden.Raise();
}

bool MatchHint::HintCycle(Board& board) {
    if (!m_hintsEnabled || m_state == State::Idle)
        return false;
    // The time runs during the search too. With a delay of 5 seconds and a search of 1.5, the hint
    // comes after about 5 seconds, not 6.5.
    m_time -= engine::Clock::GetDeltaTime();
    if (m_state == State::Searching) {
        if (!SearchForHint(board))
            return false;
        m_state = State::Waiting;
        // Raised with an empty list when there is no move. The state has changed before, so a
        // listener that calls Begin or Idle has the last word.
        OnHintFound.Raise(m_bestScore.m_hintTypes);
        return false;
    }
    if (m_time >= 0 || m_bestScore.m_score == 0)
        return false;
    m_time = m_sameHintInterval;
    ShowHint(board);
    return true;
}

// Looks at the moves from the next cell. True when it was the last one.
bool MatchHint::SearchForHint(Board& board) {
    const Tile& tile = *board.Tiles().Get(m_nextCell);
    const TileCoord cell{tile.X(), tile.Y()};
    Consider(cell, InputMoveType::Tap, GetTapScore(tile));
    // A swap to the left or upwards is the same as one to the right or downwards from the
    // neighbour, so two directions cover every pair once. At the edge the target lies off the
    // board, and CanSwapTiles has to refuse it before any tile is fetched.
    for (const InputMoveType move : {InputMoveType::Right, InputMoveType::Down})
        Consider(cell, move, CalculateSwapScore(board, cell, MatchRules::GetX2Y2(cell.X, cell.Y, move)));
    return ++m_nextCell == board.Tiles().Size();
}

// Of equally good moves the last one counts.
void MatchHint::Consider(TileCoord tile, InputMoveType move, HintScoreResult result) {
    // A score of 0 must be kept out here: the best score starts at 0, and the second test alone
    // would let it in.
    if (result.m_score > 0 && result.m_score >= m_bestScore.m_score)
        m_bestScore = {tile, move, result.m_score, std::move(result.m_hintTypes)};
}

MatchHint::HintScoreResult MatchHint::CalculateSwapScore(Board& board, TileCoord from, TileCoord to) const {
    const SwapType type = MatchRules::CanSwapTiles(board, from.X, from.Y, to.X, to.Y);
    if (type == SwapType::None)
        return {};
    Tile& tile1 = *board.Tiles().Get(from.X, from.Y);
    Tile& tile2 = *board.Tiles().Get(to.X, to.Y);
    if (type == SwapType::BombCombo)
        return CalculateComboScore(tile1, tile2);
    // Has to live until both tiles are rated, since the scans below look at the board as it would
    // be after the swap.
    const SimulatedSwap swap(tile1, tile2);
    HintScoreResult result = CalculateMatchScore(board, tile1);
    result.Add(CalculateMatchScore(board, tile2));
    return result;
}

MatchHint::HintScoreResult MatchHint::CalculateComboScore(const Tile& tile1, const Tile& tile2) const {
    const auto getType = [](const Tile& tile) {
        return tile.Type() == TileType::VerticalLineBomb ? TileType::HorizontalLineBomb : tile.Type();
    };
    const TileType type1 = getType(tile1), type2 = getType(tile2);
    for (const Combo& combo : kCombos)
        if ((combo.type1 == type1 && combo.type2 == type2) || (combo.type1 == type2 && combo.type2 == type1))
            return {this->*combo.score, {combo.hintType}};
    // Beside a plain tile the bomb counts by itself, and the plain tile may add its colour bonus:
    // a colour bomb worth 10 and a bonus of 4 give 14.
    const bool isFirstPlain = type1 == TileType::Tile;
    const Bomb* const bomb = isFirstPlain || type2 == TileType::Tile ? FindBomb(isFirstPlain ? type2 : type1) : nullptr;
    // The swap is allowed though no table knows it, so it gets the lowest score that still counts
    // as a move.
    if (!bomb)
        return {1, {Unknown}};
    return {this->*bomb->score + GetColourBonus(isFirstPlain ? tile1 : tile2), {bomb->trigger}};
}

// What the tile makes where it stands now, as far as the level allows it. Matches are found in the same order: crossing lines
// before squares.
MatchHint::HintScoreResult MatchHint::CalculateMatchScore(const Board& board, const Tile& tile) const {
    if (!tile.Properties())
        return {};
    const MergeResults& rules = BoardProperties::MergeResults;
    HintScoreResult result = CalculateLineScore(board, tile, InputMoveType::Right);
    HintScoreResult down = CalculateLineScore(board, tile, InputMoveType::Down);
    // The tile belongs to both lines, but its own bomb and colour bonus must count once. They go
    // to the first line that exists.
    if (result.m_score || down.m_score) {
        HintScoreResult& line = result.m_score ? result : down;
        AddTriggeredBomb(tile, line);
        line.m_score += GetColourBonus(tile);
    }
    // Two lines of three give 3 + 3 - 3 = 3, which is below 15, so the cross is rated as a square
    // bomb with 15. A five with a three gives 20 + 3 - 3 = 20: the colour bomb is worth more, and
    // the scores are added up instead.
    if (rules.IsCrossAllowed() && result.m_score && down.m_score && result.m_score + down.m_score - m_match3 <= m_createSquare) {
        result.m_score = m_createSquare;
        result.m_hintTypes.front() = CreateSquareBomb;
    } else {
        result.Add(down);
    }
    // A line of three that also completes a square gets 3 + 15 = 18, and the popper takes the
    // place of MatchThree at the front. A square without a line has no types yet, so a place is
    // made first. A result that already reaches 15 is left as it is.
    if (rules.IsBox2Allowed() && result.m_score < m_createPartyPopper && MatchRules::MakesSquare(board, tile)) {
        result.m_score += m_createPartyPopper;
        if (result.m_hintTypes.empty())
            result.m_hintTypes.emplace_back();
        result.m_hintTypes.front() = CreatePartyPopper;
    }
    return result;
}

MatchHint::HintScoreResult MatchHint::CalculateLineScore(const Board& board, const Tile& tile, InputMoveType direction) const {
    const LineScanResult line = MatchRules::ScanLine(board, tile, direction);
    if (line.GetLength() < 3)
        return {};
    const bool makesColourBomb = line.GetLength() == 5 && BoardProperties::MergeResults.IsH5Allowed();
    HintScoreResult result = line.GetLength() == 3 ? HintScoreResult{m_match3, {MatchThree}}
                             : makesColourBomb     ? HintScoreResult{m_createColour, {CreateColourBomb}}
                                                   : HintScoreResult{m_createLine, {CreateLineBomb}};
    int withoutCarpet = 0;
    // Nearest cells first, which is also the order of the triggered bombs in the list. A step
    // beyond one end is skipped rather than ending the loop, as the other side may reach further.
    for (const int step : {0, 1, -1, 2, -2}) {
        if (step > line.ahead || -step > line.behind)
            continue;
        const int x = tile.X() + (direction == InputMoveType::Right ? step : 0);
        const int y = tile.Y() + (direction == InputMoveType::Down ? step : 0);
        withoutCarpet += board.BackgroundTiles().Get(x, y)->Type() != TileType::Carpet;
        // The tile itself is left out, because CalculateMatchScore adds its bomb once for both
        // directions.
        if (step)
            AddTriggeredBomb(*board.Tiles().Get(x, y), result);
    }
    // Fewer than the length means that some cell has carpet, which the line takes to the others.
    // One carpet cell in a line of three leaves 2, so 2 * 5 = 10 is added. Without any carpet
    // nothing is.
    if (withoutCarpet < line.GetLength())
        result.m_score += withoutCarpet * m_carpet;
    return result;
}

// Any swap is better than a tap.
MatchHint::HintScoreResult MatchHint::GetTapScore(const Tile& tile) const {
    if (!tile.TapWillDoSomething())
        return {};
    // With the default weights 6 - 1000 is raised to 1, enough for Consider to accept it and less
    // than the 3 of a simple match.
    for (const Bomb& bomb : kBombs)
        if (bomb.type == tile.Type() || bomb.clickType == tile.Type())
            return {std::max(this->*bomb.score - m_tapPenalty, 1), {bomb.tap}};
    return {};
}

// Compares the first type alone, so bombs that are tapped add nothing to a match.
const MatchHint::Bomb* MatchHint::FindBomb(TileType type) {
    const auto* const bomb = std::ranges::find_if(kBombs, [=](const Bomb& each) { return each.type == type; });
    return bomb == std::end(kBombs) ? nullptr : bomb;
}

void MatchHint::AddTriggeredBomb(const Tile& tile, HintScoreResult& result) const {
    if (const Bomb* const bomb = FindBomb(tile.Type()))
        result.Add({this->*bomb->score, {bomb->trigger}});
}

int MatchHint::GetColourBonus(const Tile& tile) const {
    return tile.Colour() == m_tileColourNeeded ? m_tileColourBonusScore : 0;
}

void MatchHint::ShowHint(Board& board) {
    const TileCoord from = m_bestScore.m_tile, to = MatchRules::GetX2Y2(from.X, from.Y, m_bestScore.m_move);
    Tile& tile = *board.Tiles().Get(from.X, from.Y);
    tile.Hint(to.X, to.Y);
    if (m_bestScore.m_move == InputMoveType::Tap) {
        // Set before the event, so that a listener may call Idle at once and have the finger
        // hidden. Each repeat of the hint raises the event again.
        m_showingFinger = true;
        OnTapHintShown.Raise(tile);
    } else {
        board.Tiles().Get(to.X, to.Y)->Hint(from.X, from.Y);
    }
}

// Appends, so the first type of the receiver stays in front: 15 for a new line bomb and 6 for a
// triggered one become 21, with CreateLineBomb first.
void MatchHint::HintScoreResult::Add(const HintScoreResult& other) {
    m_score += other.m_score;
    m_hintTypes.insert(m_hintTypes.end(), other.m_hintTypes.begin(), other.m_hintTypes.end());
}

} // namespace game
