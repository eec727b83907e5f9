/*
 * Works out which tiles a single bomb hits and at what moment. A blast walks its cells and passes
 * them to ProcessBombedTile, which marks a tile PreRemoval; a bomb met on the way is only put on
 * the list of MatchBombs, so chains run from that list and not by recursion. Harm to neighbours
 * follows in a second pass, after the marking. Line and colour blasts carry carpet along as a
 * flag, while square blasts flood it outwards from the centre.
 */
#include "match3/rules/MatchBlasts.h"

#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchList.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;
using EventType = TileEvent::EventType;

namespace {

const BoardLifeParameters& Timing() {
    return BoardProperties::BoardLifeParameters;
}

// Waits only for what is left of the time: with a hit at 0.5 and 0.2 already consumed, it waits
// 0.3. A linked piece is marked as a whole, and a member marked before keeps the moment it got
// then.
void SetPreRemoval(Tile& tile, float time) {
    tile.SetEventTime(time);
    tile.Wait(std::max(0.0f, time - tile.TimeConsumedByEvents()));
    tile.SetStatus(PreRemoval);
    if (!tile.LinkedTile())
        return;
    tile.ForEachLinkedTile([time](Tile& member) {
        if (member.HasStatus(PreRemoval))
            return;
        member.SetEventTime(time);
        member.Wait(time);
        member.SetStatus(PreRemoval);
    });
}

// The kind that a sweep turns a line bomb of its own direction into; None for all others.
TileType GetTurned(TileType type, TileType sweep) {
    if (sweep == TileType::HorizontalLineBomb)
        return type == TileType::HorizontalLineBomb        ? TileType::VerticalLineBomb
               : type == TileType::ClickHorizontalLineBomb ? TileType::ClickVerticalLineBomb
                                                           : TileType::None;
    if (sweep == TileType::VerticalLineBomb)
        return type == TileType::VerticalLineBomb        ? TileType::HorizontalLineBomb
               : type == TileType::ClickVerticalLineBomb ? TileType::ClickHorizontalLineBomb
                                                         : TileType::None;
    return TileType::None;
}

// Leaves out bombs that are marked BombProcessed or already listed. CascadedBomb is set after
// Convert, because Convert resets the tile; Detonate reads it later to tell a chained bomb from
// one the player set off.
void Chain(Board& board, Tile& bomb, TileType bombType, float causeStartTime) {
    if (bomb.HasStatus(BombProcessed) || MatchBombs::IsListed(bomb))
        return;
    // A horizontal bomb caught by a horizontal sweep becomes vertical, so the chain leaves that
    // row. The turn is timed by the start of the causing bomb, not by the arrival of the sweep.
    if (const TileType turned = GetTurned(bomb.Type(), bombType); turned != TileType::None) {
        bomb.SetStatus(LineBombReorienting);
        MatchBlasts::Convert(board, bomb, turned, bomb.Colour(), causeStartTime, false);
    }
    MatchBombs::AddBomb(bomb);
    bomb.SetStatus(CascadedBomb);
}

// One arm of a line bomb.
void Sweep(Board& board, Tile& bomb, int dx, int dy, bool carpet) {
    const TileType type = dx ? TileType::HorizontalLineBomb : TileType::VerticalLineBomb;
    float time = bomb.EventTime();
    int x = bomb.X() + dx, y = bomb.Y() + dy;
    // Without a blocker, x and y end on the first cell off the board, otherwise on the blocker. If
    // a bomb at x 4 has its right arm stopped at 6, the event reports 6 and the second walk below
    // visits only 5.
    for (; board.Tiles().Contains(x, y); x += dx, y += dy) {
        time += Timing().m_linePropogationInterval;
        Tile& tile = *board.Tiles().Get(x, y);
        if (MatchBlasts::ProcessBombedTile(board, tile, type, time, bomb.EventTime()))
            break;
        MatchBlasts::LineBombCarpetCheck(board, tile, carpet);
        tile.SendTileEvent(dx ? EventType::HBombed : EventType::VBombed);
    }
    // The first arm shows before it harms what lies beside it, the second one after that.
    const bool isSecond = dx + dy > 0;
    if (!isSecond)
        bomb.SendTileEvent(EventType::LineBomb, x, y);
    for (int i = bomb.X() + dx, j = bomb.Y() + dy; i != x || j != y; i += dx, j += dy)
        MatchBlasts::BombedTileAdjacency(board, *board.Tiles().Get(i, j));
    if (isSecond)
        bomb.SendTileEvent(EventType::LineBomb, x, y);
}

// Carpet grows outwards through the square of a blast.
void FloodCarpet(Board& board, int x, int y, int size) {
    const auto isSource = [&](int i, int j) {
        const Tile* const tile = board.Tiles().SafeGet(i, j);
        return tile && (tile->HasStatus(CarpetOnRemoval) || board.BackgroundTiles().Get(i, j)->HasProperty(SpreadsViaContact));
    };
    const auto flood = [&](int dx, int dy, bool fromSource) {
        if (Tile* const tile = board.Tiles().SafeGet(x + dx, y + dy); tile && fromSource)
            tile->SetStatus(CarpetOnRemoval);
    };
    for (int k = 1; k <= size; ++k)
        for (const int k1 : {k, -k}) {
            const int inner = k1 > 0 ? k1 - 1 : k1 + 1;
            flood(k1, 0, isSource(x + inner, y));
            flood(0, k1, isSource(x, y + inner));
        }
    // Away from the axes, a cell takes carpet from the neighbour one step nearer in x or in y. The
    // axes come first and a and b rise, so both are settled by then: for (2, 1) they are (1, 1)
    // and (2, 0).
    for (int a = 1; a <= size; ++a)
        for (int b = 1; b <= size; ++b)
            for (const int sx : {1, -1})
                for (const int sy : {1, -1})
                    flood(sx * a, sy * b, isSource(x + sx * (a - 1), y + sy * b) || isSource(x + sx * a, y + sy * (b - 1)));
}

} // namespace

// Callers go on using the same Tile reference afterwards, so the new piece has to land in the same
// cell. What kind of tile it was must be read before Reset.
void MatchBlasts::Convert(Board& board, Tile& tile, TileType type, TileColour colour, float delay, bool scoring) {
    tile.Wait(delay);
    // What lay in the way is gone for good, and levels may ask for it.
    const bool isObstacle = !tile.IsAnyBomb() && !tile.HasProperty(Match3able);
    tile.Vanish(isObstacle);
    tile.Reset();
    board.CreateMergedObject(type, colour, tile.X(), tile.Y(), delay, scoring);
}

// A sweep passes over empty cells, tiles that bombs do not affect and tiles already marked, whose
// first moment of being hit stands.
bool MatchBlasts::ProcessBombedTile(Board& board, Tile& tile, TileType bombType, float time, float causeStartTime) {
    if (!tile.Properties() || tile.HasStatus(PreRemoval) || tile.HasProperty(UnaffectedByBomb))
        return false;
    // Chaining comes before the marking, since it may convert the tile and the marks must land on
    // the new piece. A linked bomb is queued by its master, so it is listed once whichever of its
    // cells are hit.
    if (tile.IsAnyBomb() && !tile.HasStatus(HeldInPlace))
        Chain(board, tile.GetMasterOfLinkedTiles(), bombType, causeStartTime);
    if (tile.HasProperty(BlocksLineBombs)) {
        if (tile.HasProperty(LineBombHitReducesHealth))
            SetPreRemoval(tile, time);
        return true;
    }
    SetPreRemoval(tile, time);
    return board.ForegroundTiles().Get(tile.X(), tile.Y())->HasProperty(BlocksLineBombs);
}

bool MatchBlasts::CarriesCarpet(const Board& board, const Tile& bomb) {
    return bomb.HasStatus(CarpetOnRemoval) || board.BackgroundTiles().Get(bomb.X(), bomb.Y())->HasProperty(SpreadsViaContact);
}

// The flag turns on at a cell whose background spreads carpet, without marking that tile; tiles
// after it get CarpetOnRemoval. Of three cells with such a background only on the second, just the
// third is marked. A tile skipped for its health leaves the flag as it was.
void MatchBlasts::LineBombCarpetCheck(const Board& board, Tile& tile, bool& carpet) {
    if (tile.HasProperty(PreventsContactSpreadWithHealth) && tile.Health() > 1)
        return;
    if (carpet)
        tile.SetStatus(CarpetOnRemoval);
    else
        carpet = board.BackgroundTiles().Get(tile.X(), tile.Y())->HasProperty(SpreadsViaContact);
}

void MatchBlasts::BombedTileAdjacency(Board& board, Tile& tile) {
    if (tile.HasStatus(HeldInPlace))
        return;
    if (tile.HasProperty(BombingHarmsAdjacents))
        MatchList::AddAdjacents(board, tile, AdjacencyReason::BombedTileRemoved);
    if (tile.HasProperty(BombingIncreasesValue))
        tile.AddValue(1);
}

void MatchBlasts::HarmAroundBomb(Board& board, const Tile& bomb) {
    if (bomb.HasProperty(MatchingHarmsAdjacents))
        MatchList::AddAdjacents(board, bomb, AdjacencyReason::BombTileRemoved);
}

// The arm of negative direction must go first, as Sweep takes it for the first one. Each arm has
// its own copy of the carpet flag, so what one picks up does not reach the other.
void MatchBlasts::HorizontalLineBomb(Board& board, Tile& bomb) {
    const bool carpet = CarriesCarpet(board, bomb);
    Sweep(board, bomb, -1, 0, carpet);
    Sweep(board, bomb, 1, 0, carpet);
    HarmAroundBomb(board, bomb);
}

void MatchBlasts::VerticalLineBomb(Board& board, Tile& bomb) {
    const bool carpet = CarriesCarpet(board, bomb);
    Sweep(board, bomb, 0, -1, carpet);
    Sweep(board, bomb, 0, 1, carpet);
    HarmAroundBomb(board, bomb);
}

void MatchBlasts::SquareBomb(Board& board, Tile& bomb, int size) {
    const int x = bomb.X(), y = bomb.Y();
    if (size == 1)
        bomb.SendTileEvent(EventType::SquareBomb);
    FloodCarpet(board, x, y, size);

    // Clipped to the board, so a size beyond its edges is allowed. The cell of the bomb itself is
    // left out.
    const auto forEachCell = [&](auto&& visit) {
        for (int i = std::max(x - size, 0); i <= std::min(x + size, board.Width() - 1); ++i)
            for (int j = std::max(y - size, 0); j <= std::min(y + size, board.Height() - 1); ++j)
                if (i != x || j != y)
                    visit(*board.Tiles().Get(i, j), i - x, j - y);
    };
    forEachCell([&](Tile& tile, int dx, int dy) {
        // Has to be read before the hit, which sets PreRemoval and would turn the answer to false.
        const bool wasHittable = !tile.HasStatus(PreRemoval) && !tile.HasProperty(UnaffectedByBomb);
        // Distance is counted in steps along rows and columns: at size 1 a corner is hit after two
        // intervals, a direct neighbour after one.
        const float time = bomb.EventTime() + Timing().m_squarePropogationInterval * float(std::abs(dx) + std::abs(dy));
        ProcessBombedTile(board, tile, TileType::SquareBomb, time, bomb.EventTime());
        if (wasHittable && std::abs(dx) == size)
            tile.SendTileEvent(EventType::SquareBombed, dx > 0 ? 1 : -1, 0);
        if (wasHittable && std::abs(dy) == size)
            tile.SendTileEvent(EventType::SquareBombed, 0, dy > 0 ? 1 : -1);
    });
    forEachCell([&](Tile& tile, int, int) { BombedTileAdjacency(board, tile); });
}

// The colour of the clone; else, so that fish leave the objective's colour alone, one of the others; else any of the level.
static TileColour ChooseBombedColour(const Tile* clone) {
    const ColourDistribution& colours = BoardProperties::ColourDistribution;
    if (clone && clone->Colour() >= TileColour1 && clone->Colour() <= TileColour9)
        return clone->Colour();
    const auto& targets = BoardProperties::BoosterObjectiveTargets;
    if (clone && clone->Type() == TileType::Fish && !targets.empty() && !targets[0].m_suitableTileColours.empty() &&
        targets[0].m_suitableTileColours[0] != TileColourNone)
        return colours.RandomColourEvenDistribution(BoardProperties::Randomiser, targets[0].m_suitableTileColours[0]);
    return colours.RandomColourEvenDistribution(BoardProperties::Randomiser);
}

void MatchBlasts::ColourBomb(Board& board, Tile& bomb, const Tile* clone) {
    const TileColour colour = ChooseBombedColour(clone);
    const TileType cloneType = clone && clone->IsAnyBomb() ? clone->Type() : TileType::None;
    const TileColour cloneColour = clone ? clone->Colour() : TileColourNone;
    const float flight = Timing().m_colourBombDelay + Timing().m_colourBombFlightTime;
    bool carpet = CarriesCarpet(board, bomb);
    // One vector serves all calls. That works because a bomb that is hit gets queued and does not
    // go off inside this loop.
    static std::vector<Tile*> hits;
    hits.clear();

    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y) {
            Tile& tile = *board.Tiles().Get(x, y);
            const bool isMeant = tile.Colour() == colour || (&tile == clone && tile.Colour() == TileColourNone);
            if (!isMeant || tile.HasAnyStatus(StatusBits(MatchPrevented, PreRemoval)))
                continue;
            float time = bomb.EventTime() + flight;
            bomb.ColourBomb(tile);
            if (cloneType != TileType::None && tile.Properties() && tile.Type() != cloneType) {
                Convert(board, tile, cloneType, cloneColour, flight, true);
                time += Timing().m_bigSpawnTime;
                if (cloneType == TileType::Big2x2Bomb)
                    continue; // it stays on the board
            }
            hits.push_back(&tile);
            ProcessBombedTile(board, tile, TileType::ColourBomb, time, bomb.EventTime());
            // Without carpet at the bomb the check is left out, because it would pick carpet up at
            // one hit cell and leave it on those scanned later, wherever they lie.
            if (carpet)
                LineBombCarpetCheck(board, tile, carpet);
        }
    for (size_t i = hits.size(); i-- > 0;)
        BombedTileAdjacency(board, *hits[i]);
    HarmAroundBomb(board, bomb);
}

} // namespace game
