/*
 * Plays moves on a board as a small state machine. Swap and Tap hand the input to MatchInput, and
 * when it counts, PlayToRest runs Step until the state is Idle. The usual path goes from a scan to
 * vanishing, to falling and back to a scan, until BecomeStable finds nothing more to set off.
 * Cascade counts, colours and threat rates live outside the simulator, in MatchList and
 * BoardProperties, so simulators running side by side would share them.
 */
#include "match3/rules/BoardSimulator.h"

#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/MatchInput.h"

namespace game {

using enum TileStatuses;

bool BoardSimulator::Swap(int x1, int y1, int x2, int y2) {
    const SwapType type = MatchInput::SwapTiles(m_board, x1, y1, x2, y2);
    if (type == SwapType::None)
        return false;
    // Kept because BombComboCheck needs both cells later, when Step handles ComboSwapping.
    m_moved = {x1, y1};
    m_movedTo = {x2, y2};
    PlayToRest(type == SwapType::BombCombo ? State::ComboSwapping : State::Swapping);
    return true;
}

bool BoardSimulator::Tap(int x, int y) {
    MatchCascade::PreCycle(m_board);
    for (int taps = 0; taps < 2; ++taps)
        if (MatchInput::ClickTile(m_board, x, y) == ClickTileResult::TileEventsAndMoveConsumed) {
            PlayToRest(State::TileClicked);
            return true;
        }
    return false;
}

bool BoardSimulator::TryRandomSwap() {
    const int width = m_board.Width(), height = m_board.Height();
    const int acrossCount = (width - 1) * height, downCount = width * (height - 1);
    // One number stands for one pair of neighbours, sideways pairs first. On a board 3 wide and 2
    // high there are 4 of those and 3 downward ones: pair 5 gives (5 - 4) % 3 = 1 and 1 / 3 = 0,
    // so (1, 0) swaps with (1, 1). With a width of 1 no pair is sideways, and the division by
    // width - 1 is not reached.
    const int pair = m_choice.Next(acrossCount + downCount);
    const bool isAcross = pair < acrossCount;
    const int x = isAcross ? pair % (width - 1) : (pair - acrossCount) % width;
    const int y = isAcross ? pair / (width - 1) : (pair - acrossCount) / width;
    return Swap(x, y, x + isAcross, y + !isAcross);
}

bool BoardSimulator::PlayRandomMove() {
    const int cells = m_board.Tiles().Size();
    for (int round = 0; round < kMostRounds; ++round) {
        // Twice the cells is more than there are pairs: 9 by 9 has 144 pairs and gets 162 tries.
        for (int tries = 0; tries < 2 * cells; ++tries)
            if (TryRandomSwap())
                return true;
        // Bad luck, or there is nothing to find.
        if (!MatchRules::AnyMoveAvailable(m_board) && !MatchRules::ShuffleBoard(m_board))
            return false;
    }
    for (int i = 0; i < cells; ++i)
        if (Tap(i % m_board.Width(), i / m_board.Width()))
            return true;
    return false;
}

void BoardSimulator::PlayToRest(State state) {
    // The automatch gets the number of moves before this one, the falls the number including it: 0
    // and 1 for the first move.
    MatchCascade::DetermineAutomatch(m_movesMade++, 0);
    m_tickThreats = true;
    // Only scans raise m_steps, but no circle of states avoids them, so the limit ends every move.
    for (m_steps = 0; state != State::Idle && m_steps < kMostSteps;)
        state = Step(state);
}

BoardSimulator::State BoardSimulator::Step(State state) {
    switch (state) {
    case State::Swapping:
    case State::Falling:
        return ScanAndVanish(state == State::Swapping);
    case State::ComboSwapping:
        MatchCascade::PreCycle(m_board);
        MatchCascade::ScanForMatches(m_board);
        MatchCascade::BombComboCheck(m_board, m_moved.X, m_moved.Y, m_movedTo.X, m_movedTo.Y);
        [[fallthrough]];
    case State::TileClicked:
        MatchCascade::TriggerMatchedBombs(m_board, false);
        MatchCascade::VanishMatches(m_board);
        return State::Vanishing;
    case State::Vanishing:
        return MatchCascade::ProcessFalls(m_board, m_movesMade, false) ? State::Falling : State::ForceScan;
    case State::ForceScan: {
        ++m_steps;
        MatchCascade::PreCycle(m_board);
        const bool anyMatch = !MatchCascade::ScanForMatches(m_board).empty();
        // Stored on its own so that bombs go off even when there was a match; inside the || below
        // they would be skipped.
        const bool anyBomb = MatchCascade::TriggerMatchedBombs(m_board, false);
        MatchCascade::VanishMatches(m_board);
        return anyMatch || anyBomb ? State::Vanishing : BecomeStable();
    }
    case State::Idle:
        break;
    }
    return State::Idle;
}

BoardSimulator::State BoardSimulator::ScanAndVanish(bool isSwap) {
    ++m_steps;
    MatchCascade::PreCycle(m_board);
    MatchList::PlayerSwappedMatchList = isSwap;
    const bool anyMatch = !MatchCascade::ScanForMatches(m_board).empty();
    // The first fall after a swap gives 1, the second 2, until BecomeStable starts again at 0. The
    // scan above still sees the old count.
    MatchList::CascadeCount += !isSwap;
    if (!anyMatch && !MatchCascade::NoMatchActions(m_board))
        return BecomeStable();
    MatchCascade::TriggerMatchedBombs(m_board, false);
    MatchCascade::VanishMatches(m_board);
    MatchList::PlayerSwappedMatchList = false;
    return State::Vanishing;
}

BoardSimulator::State BoardSimulator::BecomeStable() {
    BoardProperties::ColourDistribution.EndTurn();
    m_board.ClearTileFlags(StatusBits(MovedByPlayer, SwappedWithPlayer));
    MatchList::CascadeCount = 0;
    // A move can come to rest several times, as threats may send it back to scanning. The exchange
    // passes true the first time and false afterwards, so threats tick once a move.
    switch (MatchCascade::TickThreats(m_board, std::exchange(m_tickThreats, false))) {
    case TickThreatOutcome::RescanRequired:
    case TickThreatOutcome::SpreaderSpread:
        return State::ForceScan;
    case TickThreatOutcome::GameOver: // the blast has emptied the board
    case TickThreatOutcome::VanishTestRequired:
        return State::Vanishing;
    case TickThreatOutcome::BombTriggered:
        return State::TileClicked;
    case TickThreatOutcome::Nothing:
        break;
    }
    return State::Idle;
}

} // namespace game
