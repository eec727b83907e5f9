/*
 * Lets tiles drop, slide, pass through portals and enter from spawners until the board rests. The
 * constructor reads the board into a Row of bit masks for each line, with bit x for column x, and
 * the passes pick what can move from these masks. Run repeats falls, portals and spawning.
 * Whatever changes a cell must also update its bits, directly or through ReadCell, or the next
 * pass works from an old picture. At is asked for rows -1 and Height too, so it has to answer
 * beyond both edges.
 */
#include "match3/rules/Falls.h"

#include "match3/rules/BoardProperties.h"

#include <array>
#include <bit>

namespace game {

using enum TileProperty;
using enum TileStatuses;

Falls::Falls(Board& board) : m_board(board) {
    board.ClearTileFlags(StatusBits(Fell));
    auto tile = board.Tiles().begin();
    for (int y = 0; y < board.Height(); ++y) {
        Row row;
        // The tile iterator runs along with the bit, row by row. The width must stay below 32,
        // because the shift to the end bit is not defined beyond that.
        for (uint32_t bit = 1; bit != 1u << board.Width(); bit <<= 1, ++tile) {
            (*tile)->SetFallIteration(-1);
            if ((*tile)->OnlyFalls())
                row.canFall |= bit;
            else
                AddToRow(row, bit, **tile);
        }
        At(y) = row;
        m_hasEatables |= row.eatables != 0;
    }
    for (TileSpawner& spawner : board.Spawners()) {
        // -1 means that nothing has come from this spawner yet; NormalSpawnPass puts in the
        // iteration of its first tile.
        spawner.FallIteration = -1;
        spawner.QueuedCount = 0;
        At(spawner.Y).spawners |= 1u << spawner.X;
    }
    for (const TilePortal& portal : board.Portals())
        m_hasPassages |= portal.XTo >= 0;
}

// Only sets bits. A cell that held something else before must be cleared first, as ReadCell does.
void Falls::AddToRow(Row& row, uint32_t bit, const Tile& tile) {
    if (!tile.Properties()) {
        row.empty |= bit;
        return;
    }
    if (tile.CanFall())
        row.canFall |= bit;
    else if (tile.Type() == TileType::Balloon && !tile.HasStatus(HeldInPlace))
        row.balloons |= bit;
    if (tile.LinkedTile())
        row.linked |= bit;
    if (tile.HasProperty(EatableByExits))
        row.eatables |= bit;
}

// After a change of the cell.
void Falls::ReadCell(int x, int y) {
    Row& row = At(y);
    // Spawners, filling and processed do not follow from the tile, so they are left to the
    // callers.
    for (uint32_t* const bits : {&row.empty, &row.canFall, &row.linked, &row.balloons})
        *bits &= ~(1u << x);
    AddToRow(row, 1u << x, *m_board.Tiles().Get(x, y));
    m_hasEatables |= row.eatables != 0;
}

bool Falls::Run(int moveCount) {
    // What blocks a column may turn portals into a circle. A board rests all the same.
    constexpr int kMostPortalPasses = 500;
    int portalPasses = 0;
    bool anyMoved = false;
    for (bool moved = true; moved; ++m_fallIteration) {
        moved = false;
        bool passedPortal;
        // A tile that went through a portal may fall on from there and make room for another, so
        // both passes repeat before spawners fill the top.
        do {
            moved |= FallPass();
            passedPortal = portalPasses < kMostPortalPasses && PortalPass();
            portalPasses += passedPortal;
            moved |= passedPortal;
        } while (passedPortal);
        moved |= NormalSpawnPass(moveCount);
        anyMoved |= moved;
    }
    return anyMoved;
}

// Moves what can move by one row. Balloons go first, because they change which cells are empty and
// the filling bits are worked out from that.
bool Falls::FallPass() {
    ScanForBalloons();
    for (int y = 0; y < m_board.Height(); ++y) {
        Row& row = At(y);
        row.processed = 0;
        // Marks empty cells that will be filled from straight above, which diagonal falls must
        // leave alone. Goes from the top down since each row builds on the one above: a spawner
        // over three empty cells marks all three.
        row.filling = row.empty & (row.spawners | At(y - 1).filling | At(y - 1).canFall);
    }
    bool moved = false;
    // From the bottom up, a whole column moves in one pass: with tiles in rows 0 and 1 over a gap
    // in row 2, row 1 drops first and leaves its cell to row 0.
    for (int y = m_board.Height() - 1; y >= 0; --y) {
        // Large pieces of the row above get their chance at this row before the single tiles
        // beside them, which could otherwise take part of the room.
        for (uint32_t bits = At(y - 1).linked; bits; bits &= bits - 1)
            moved |= LargeFallCheck(std::countr_zero(bits), y - 1);
        // Skipping the draw for idle rows would shift all random numbers after it.
        const bool fromRight = BoardProperties::Randomiser.NextOdd(); // also where nothing can move
        const Row& row = At(y);
        if (!At(y + 1).empty)
            continue;
        for (uint32_t bits = row.canFall & ~row.linked & At(y + 1).empty; bits; bits &= bits - 1) {
            const int x = std::countr_zero(bits);
            FallSwapWithBlank(x, y, x, y + 1);
            moved = true;
        }
        moved |= DiagonalFalls(y, fromRight);
    }
    return moved;
}

// Tiles of a row slide into open cells below beside them.
bool Falls::DiagonalFalls(int y, bool fromRight) {
    const Row& row = At(y);
    const Row& below = At(y + 1);
    uint32_t remaining = ~0u;
    bool moved = false;
    // The masks are worked out anew after every slide, as it fills a cell below and empties one in
    // this row.
    for (;;) {
        const uint32_t room = BoardProperties::DiagonalFallsRequireHorizontalSpace ? row.empty : ~0u;
        const uint32_t open = below.empty & ~below.filling & room;
        const uint32_t canMove = row.canFall & ~row.linked & remaining;
        // With open column 3, open << 1 is column 4, whose tile can go left, and open >> 1 is
        // column 2, whose tile can go right.
        const uint32_t left = canMove & open << 1, right = canMove & open >> 1;
        if (!(left | right))
            return moved;
        const int x = fromRight ? 31 - std::countl_zero(left | right) : std::countr_zero(left | right);
        const uint32_t bit = 1u << x;
        // Leaves only the columns still ahead in the chosen direction, so no column is tried
        // twice. From the left, x = 2 leaves columns 3 and up.
        remaining = fromRight ? bit - 1 : ~(bit | (bit - 1));
        const bool goesLeft = left & bit && (!(right & bit) || BoardProperties::Randomiser.NextOdd());
        FallSwapWithBlank(x, y, goesLeft ? x - 1 : x + 1, y + 1);
        moved = true;
    }
}

// A tile that moved in the last iteration moves on at once. One that stood still starts later by what it missed.
void Falls::WaitForMissedIterations(Tile& tile) {
    if (const int missed = m_fallIteration - 1 - tile.FallIteration())
        tile.Wait(BoardProperties::BoardLifeParameters.m_fallTime * float(missed));
    tile.SetFallIteration(m_fallIteration);
}

// For single tiles that can fall; the callers rule out linked ones, so only these few bits need
// changing. After the exchange the reference still means the falling tile, while the old cell
// holds the blank.
void Falls::FallSwapWithBlank(int x, int y, int blankX, int blankY) {
    Tile& tile = *m_board.Tiles().Get(x, y);
    tile.SetStatus(Fell);
    m_board.ExchangeCells(x, y, blankX, blankY);
    m_board.Tiles().Get(x, y)->SetXY(x, y);
    WaitForMissedIterations(tile);
    tile.Fall(blankX, blankY, false);

    const uint32_t bit = 1u << x, blankBit = 1u << blankX;
    Row& from = At(y);
    Row& to = At(blankY);
    from.canFall &= ~bit;
    from.empty |= bit;
    // The emptied cell counts as filling if something above will drop into it, so that no
    // neighbour slides in during this pass.
    from.filling |= bit & (At(y - 1).filling | At(y - 1).canFall | from.spawners);
    to.empty &= ~blankBit;
    to.filling &= ~blankBit;
    to.canFall |= blankBit;
}

bool Falls::LargeFallCheck(int x, int y) {
    // The caller walks a copy of the row's bits, so a piece may be met again after it moved. A 2
    // by 2 piece in rows 3 and 4 drops to 4 and 5; its second bit for row 4 now finds its upper
    // half there, and processed stops a second drop.
    if ((At(y).processed | ~At(y).linked) >> x & 1)
        return false; // the piece has left this cell already
    Tile& member = *m_board.Tiles().Get(x, y);
    // A piece fits if each of its cells would land on an empty cell or on one of its own. Straight
    // down is preferred, and a sideways step is tried only when that is blocked.
    const auto fits = [&](int dx) {
        bool result = true;
        member.ForEachLinkedTile([&](Tile& tile) {
            const Tile* const target = m_board.Tiles().SafeGet(tile.X() + dx, tile.Y() + 1);
            bool isFree = target && !target->Properties();
            if (target)
                member.ForEachLinkedTile([&](const Tile& own) { isFree = isFree || &own == target; });
            result = result && isFree;
        });
        return result;
    };
    if (fits(0)) {
        FallSwapLinkWithBlank(member, 0, 1);
        return true;
    }
    const bool left = fits(-1), right = fits(1);
    if (!left && !right)
        return false;
    const bool goesLeft = left && (!right || BoardProperties::Randomiser.NextOdd());
    FallSwapLinkWithBlank(member, goesLeft ? -1 : 1, 1);
    return true;
}

// Works for pieces of up to four cells. All of them are lifted off before any is put down, so a
// null cell in the landing area is one of the piece's own and anything else there is a blank to
// move.
void Falls::FallSwapLinkWithBlank(Tile& member, int dx, int dy) {
    std::array<TileCoord, 4> left;
    size_t count = 0;
    member.ForEachLinkedTile([&](Tile& tile) {
        tile.SetStatus(Fell);
        left[count++] = {tile.X(), tile.Y()};
        m_board.SetTile(tile.X(), tile.Y(), nullptr);
    });
    struct Blank {
        Tile* tile;
        bool filling;
    };
    std::array<Blank, 4> blanks;
    count = 0;
    member.ForEachLinkedTile([&](Tile& tile) {
        const int x = tile.X() + dx, y = tile.Y() + dy;
        if (Tile* const blank = m_board.Tiles().Get(x, y))
            blanks[count++] = {blank, bool(At(y).filling >> x & 1)};
        m_board.SetTile(x, y, &tile);
        tile.Fall(x, y, false);
        ReadCell(x, y);
        At(y).processed |= 1u << x;
        At(y).filling &= ~(1u << x);
    });
    size_t next = 0;
    for (const auto [x, y] : left) {
        if (m_board.Tiles().Get(x, y))
            continue;
        // Cells the piece still covers are passed over, so the blanks match the gaps. A 2 by 2
        // piece dropping from rows 3 and 4 takes two blanks from row 5, and they go to row 3 along
        // with their filling bits.
        const Blank& blank = blanks[next++];
        blank.tile->SetXY(x, y);
        m_board.SetTile(x, y, blank.tile);
        ReadCell(x, y);
        At(y).processed &= ~(1u << x);
        At(y).filling |= uint32_t(blank.filling) << x;
    }
}

// A YTo of -1 marks a portal that leads off the board; portals to another cell do not let balloons
// out.
bool Falls::IsExit(int x, int y) const {
    return std::any_of(m_board.Portals().begin(), m_board.Portals().end(),
                       [=](const TilePortal& portal) { return portal.XFrom == x && portal.YFrom == y && portal.YTo == -1; });
}

void Falls::ScanForBalloons() {
    uint32_t columns = 0;
    for (int y = 1; y < m_board.Height(); ++y)
        columns |= At(y).balloons;
    for (; columns; columns &= columns - 1) {
        const int x = std::countr_zero(columns);
        // From the top down, an upper balloon clears the way for those below. Row 0 is left out
        // because there is nothing above it to rise to.
        for (int y = 1; y < m_board.Height(); ++y)
            if (At(y).balloons >> x & 1)
                RaiseBalloon(*m_board.Tiles().Get(x, y));
    }
}

// Balloons rise through voids and empty cells, and leave through the exits they meet.
void Falls::RaiseBalloon(Tile& balloon) {
    const int x = balloon.X(), from = balloon.Y();
    // to is the highest empty cell, where the balloon can be stored; drawnTo may also be an exit
    // in a void, where it is only shown. From row 5 with row 4 empty and an exit in a void at row
    // 3, to is 4 and drawnTo is 3.
    int to = from, drawnTo = from;
    bool leaves = false;
    for (int y = from - 1; y >= 0 && !leaves; --y) {
        const Tile& tile = *m_board.Tiles().Get(x, y);
        if (tile.Properties() && tile.Type() != TileType::Void)
            break;
        leaves = IsExit(x, y);
        if (!tile.Properties())
            to = y;
        if (!tile.Properties() || leaves)
            drawnTo = y;
    }
    if (drawnTo == from)
        return;

    balloon.SetStatus(Fell);
    m_board.ExchangeCells(x, from, x, to);
    m_board.Tiles().Get(x, from)->SetXY(x, from);
    WaitForMissedIterations(balloon);
    balloon.Float(x, to, drawnTo, false);
    if (leaves) {
        balloon.Vanish(true);
        balloon.Reset();
    }
    // Read after Reset, so that a balloon that has left is not entered again.
    ReadCell(x, from);
    ReadCell(x, to);
}

bool Falls::PortalPass() {
    // m_hasEatables is set but not taken back during a run, so it may cost a needless pass but
    // does not skip a needed one.
    if (!m_hasEatables && !m_hasPassages)
        return false;
    bool moved = false;
    for (const TilePortal& portal : m_board.Portals()) {
        Tile& tile = *m_board.Tiles().Get(portal.XFrom, portal.YFrom);
        if (portal.XTo < 0) {
            if (tile.HasProperty(EatableByExits))
                LeaveBoard(tile);
        } else if (tile.CanFall() && !tile.LinkedTile() && !m_board.Tiles().Get(portal.XTo, portal.YTo)->Properties()) {
            FallSwapWithBlank(portal.XFrom, portal.YFrom, portal.XTo, portal.YTo);
            moved = true;
        }
    }
    return moved;
}

// The piece that lies on an exit goes, and shows it where it lies there.
void Falls::LeaveBoard(Tile& tile) {
    const auto remove = [this](Tile& member) {
        member.Vanish(true);
        member.Reset();
        ReadCell(member.X(), member.Y());
    };
    // The walk over the links starts from this tile, so it stays whole until the others are gone
    // and its effect has been shown.
    tile.ForEachLinkedTile([&](Tile& member) {
        if (&member != &tile)
            remove(member);
    });
    tile.ShowArrivedAtExitEffect();
    remove(tile);
}

static void BecomeNewTile(Tile& tile, const ThreatDistributionElement* threat) {
    const TileType type = threat ? threat->m_referenceThreat.m_threatType : TileType::Tile;
    tile.SetStatus(PreSpawn);
    // The properties come first, as the questions about colour and the health below depend on
    // them. Without a colour from AddThreat, a coloured tile is marked NotYetColoured.
    tile.SetProperties(BoardProperties::ReferenceTiles->GetProperties(type));
    if (tile.HasProperty(Coloured))
        tile.SetColour(threat && threat->m_colour != TileColourNone ? threat->m_colour : NotYetColoured);
    if (threat && threat->m_referenceThreat.m_spawnHealth)
        tile.SetHealth(threat->m_referenceThreat.m_spawnHealth, false);
}

bool Falls::NormalSpawnPass(int moveCount) {
    ColourDistribution& colours = BoardProperties::ColourDistribution;
    colours.BeginSpawnPass(m_board);
    bool spawned = false;
    for (TileSpawner& spawner : m_board.Spawners()) {
        Tile& tile = *m_board.Tiles().Get(spawner.X, spawner.Y);
        if (tile.Properties())
            continue;
        // Asked only for empty spawner cells, since every call counts as one spawned tile in the
        // threat chances.
        BecomeNewTile(tile, colours.GetThreat(BoardProperties::Randomiser, moveCount));
        // Counts as having moved now, so that it falls on in the next iteration without waiting.
        tile.SetFallIteration(m_fallIteration);
        if (spawner.FallIteration == -1)
            spawner.FallIteration = m_fallIteration;
        m_board.SpawnFromSpawner(spawner);
        // Raised after the spawn, so the spawner's first tile is spawned with a count of 0.
        ++spawner.QueuedCount;
        ReadCell(spawner.X, spawner.Y);
        spawned = true;
    }
    return spawned;
}

} // namespace game
