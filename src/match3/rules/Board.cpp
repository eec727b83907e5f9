/*
 * Owns the tiles of a level's three layers and carries out what changes them in place: sizing,
 * copying, emptying, spawning, converting and swapping. All tiles live in one block, m_store, and
 * the layer grids hold pointers into it, so a swap exchanges pointers while the tiles stay where
 * they are in memory. Resize must run before cells are used, and the block must not be reallocated
 * without setting the pointers anew. New pieces follow one path: kind and colour are set first,
 * then the tile is spawned, then OnSpawn tells the listeners.
 */
#include "match3/rules/Board.h"

#include "engine/core/Log.h"
#include "match3/rules/BoardProperties.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;

Board& Board::operator=(const Board& other) {
    // Going on would take the views away from the board's own tiles.
    if (this == &other)
        return *this;
    m_store = other.m_store;
    m_tiles = other.m_tiles;
    m_underTiles = other.m_underTiles;
    m_overTiles = other.m_overTiles;
    m_uncoverTiles = other.m_uncoverTiles;
    m_spawners = other.m_spawners;
    m_portals = other.m_portals;

    // The copied pointers still lead into the other board's store. The offset is kept and the base
    // exchanged: a pointer to the other's tile 5 becomes one to tile 5 here. This also holds after
    // swaps, when grid order and store order differ.
    const auto toOwn = [&](Tile*& tile) { tile = m_store.data() + (tile - other.m_store.data()); };
    for (int i = 0; i < m_tiles.Size(); ++i) {
        toOwn(m_tiles.Get(i));
        toOwn(m_underTiles.Get(i));
        toOwn(m_overTiles.Get(i));
    }
    for (Tile& tile : m_store) {
        // A view belongs to the tile of the original board; a copy that kept it would show its
        // trial moves.
        tile.m_view = nullptr;
        if (tile.m_linkedTile)
            toOwn(tile.m_linkedTile);
    }
    for (Tile& tile : m_uncoverTiles)
        tile.m_view = nullptr;
    return *this;
}

void Board::Resize() {
    const int width = std::clamp(BoardProperties::BoardWidth, 0, kMaxSize);
    const int height = std::clamp(BoardProperties::BoardHeight, 0, kMaxSize);
    // The full size is allocated before any pointer is taken, since growing later would leave the
    // grids dangling. An 8 by 8 board gets 192 tiles. Pointers to earlier tiles are invalid from
    // here on.
    m_store.assign(size_t(width * height * 3), Tile());
    Tile* next = m_store.data();
    // The middle layer must be first: GetTileLayer takes the first width * height tiles of the
    // store for it.
    for (Array2D<Tile*>* layer : {&m_tiles, &m_underTiles, &m_overTiles}) {
        layer->SetSize(width, height);
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                next->Reset();
                next->SetXY(x, y);
                layer->Get(x, y) = next++;
            }
    }
}

void Board::ResetBoard() {
    const auto reset = [](Tile& tile) {
        // Vanishing comes first, while the tile still has the state that Reset takes away.
        tile.BoardResetVanish();
        tile.Reset();
    };
    for (int i = 0; i < m_tiles.Size(); ++i) {
        reset(*m_tiles.Get(i));
        reset(*m_underTiles.Get(i));
        reset(*m_overTiles.Get(i));
    }
    for (Tile& tile : m_uncoverTiles)
        reset(tile);
    m_uncoverTiles.clear();
}

const Array2D<Tile*>& Board::GetLayer(Match3BoardLayer layer) const {
    switch (layer) {
    case Match3BoardLayer::Background:
        return m_underTiles;
    case Match3BoardLayer::Foreground:
        return m_overTiles;
    default:
        return m_tiles;
    }
}

Tile* Board::SafeGetTileOnLayer(int x, int y, Match3BoardLayer layer) const {
    return GetLayer(layer).SafeGet(x, y);
}

// A piece covers a square from its top left cell, with the value of its shape plus one as the
// side: side 2 at (3, 4) covers x 3 to 4 and y 4 to 5. A piece without a kind has side 0 and
// covers nothing.
bool Board::IsAboveUncover(int x, int y) const {
    return std::ranges::any_of(m_uncoverTiles, [=](const Tile& piece) {
        const int size = piece.Properties() ? int(piece.Properties()->m_shape) + 1 : 0;
        return x >= piece.X() && x < piece.X() + size && y >= piece.Y() && y < piece.Y() + size;
    });
}

// The loops over all tiles are a good part of a move: they are short and unrolled.

void Board::ClearTileFlags(uint32_t statusBits) {
#pragma clang loop unroll_count(4)
    for (Tile& tile : GetTileLayer())
        tile.ClearStatuses(statusBits);
}

bool Board::HasAnyTileFlags(uint32_t statusBits) const {
    uint32_t found = 0;
#pragma clang loop unroll_count(4)
    // Gathers the bits of all tiles without stopping early, which keeps the loop free of branches;
    // the result is true when any one of the asked bits occurs on any tile.
    for (const Tile& tile : GetTileLayer())
        found |= tile.m_statuses;
    return found & statusBits;
}

void Board::BeginStep() {
    constexpr uint32_t kOfOneStep = StatusBits(PreSpawn, PreRemoval, BombProcessed, CarpetOnRemoval, HealthProcessed);
#pragma clang loop unroll_count(4)
    // Runs over the whole store, so background and foreground tiles are included; uncover pieces
    // are not.
    for (Tile& tile : m_store) {
        tile.ClearStatuses(kOfOneStep);
        tile.ClearEventTimes();
    }
}

void Board::SpawnFromSpawner(const TileSpawner& spawner) {
    const float interval = BoardProperties::BoardLifeParameters.m_spawnInterval;
    // Tiles from one spawner follow each other by an interval: at 0.125 s, 2 queued and fall
    // iteration 3 give 0.625 s. The iteration must be set by now, as its initial -1 would take an
    // interval off.
    const float delay = interval * float(spawner.QueuedCount) + interval * float(spawner.FallIteration);
    Tile& tile = *m_tiles.Get(spawner.X, spawner.Y);
    tile.Spawn(delay);
    OnSpawn.Raise(tile, {.m_x = spawner.X, .m_y = spawner.Y - 1, .m_delayTime = delay});
}

void Board::CreateMergedObject(TileType type, TileColour colour, int x, int y, float time, bool scoring) {
    const TileProperties* properties = BoardProperties::ReferenceTiles->GetProperties(type);
    if (!properties || !m_tiles.Contains(x, y))
        return;
    // A kind with both layer properties goes to the background.
    const Match3BoardLayer layer = properties->HasProperty(BackgroundLayer)   ? Match3BoardLayer::Background
                                   : properties->HasProperty(ForegroundLayer) ? Match3BoardLayer::Foreground
                                                                              : Match3BoardLayer::Tiles;
    const TileColour newColour = properties->HasProperty(Coloured) ? colour : TileColourNone;
    if (properties->m_shape == TileShape::Square2x2) {
        // The first cell is known to be on the board, so checking the opposite corner covers all
        // four. On a board 8 wide, x = 7 is refused.
        if (!m_tiles.Contains(x + 1, y + 1))
            return engine::LogError("A 2x2 piece does not fit at the edge of the board");
        MakeSquare(x, y, GetLayer(layer), *properties, newColour);
    } else {
        Tile& tile = *GetLayer(layer).Get(x, y);
        tile.SetProperties(properties);
        tile.SetColour(newColour);
    }
    SpawnMergedObject(x, y, layer, time, scoring);
}

void Board::SpawnMergedObject(int x, int y, Match3BoardLayer layer, float time, bool scoring) {
    Tile& tile = *GetLayer(layer).Get(x, y);
    if (layer == Match3BoardLayer::Foreground) {
        // The tile under the new cover takes over its hold and match block before listeners hear
        // of the spawn.
        Tile& held = *m_tiles.Get(x, y);
        held.SetStatus(HeldInPlace, tile.HasProperty(HoldsTileInPlace));
        held.SetStatus(MatchPrevented, tile.HasProperty(PreventsUnderlyingMatch));
    }
    tile.Spawn(time);
    OnSpawn.Raise(tile, {.m_x = x, .m_y = y, .m_delayTime = time, .m_scoring = scoring});
    if (scoring)
        tile.SpawningFloatyScore();
}

void Board::MakeSquare(int x, int y, const Array2D<Tile*>& layer, const TileProperties& properties, TileColour colour) {
    // The links form a ring: top left, top right, bottom left, bottom right and back to the start,
    // so all four cells can be reached from any of them. Only the top left one is linked with
    // true.
    Tile* const ring[] = {layer.Get(x, y), layer.Get(x + 1, y), layer.Get(x, y + 1), layer.Get(x + 1, y + 1)};
    for (int i = 0; i < 4; ++i) {
        ring[i]->SetProperties(&properties);
        ring[i]->SetColour(colour);
        ring[i]->SetLink(ring[(i + 1) % 4], i == 0);
    }
}

void Board::EditorSpawnTile(Match3BoardLayer layer, int x, int y, TileType type, TileColour colour, int health, float time) {
    const TileProperties* properties = BoardProperties::ReferenceTiles->GetProperties(type);
    const int size = properties && properties->m_shape == TileShape::Square2x2 ? 2 : 1;
    // For a single cell the second check repeats the first; for a 2x2 piece it tests the far
    // corner. 3x3 pieces are refused.
    if (!properties || properties->m_shape == TileShape::Square3x3 || !m_tiles.Contains(x, y) ||
        !m_tiles.Contains(x + size - 1, y + size - 1))
        return;
    const bool isColoured = properties->HasProperty(Coloured);
    Tile& tile = *GetLayer(layer).Get(x, y);
    if (size == 2) {
        MakeSquare(x, y, GetLayer(layer), *properties, isColoured ? colour : TileColourNone);
    } else {
        if (!isColoured)
            colour = TileColourNone;
        else if (colour < TileColour1 || colour > TileColour9)
            colour = BoardProperties::ColourDistribution.RandomColour(BoardProperties::Randomiser);
        tile.SetProperties(properties);
        tile.SetColour(colour);
        if (health != -1)
            tile.SetHealth(health, false);
    }
    // The tile itself spawns without delay; only the event carries the time.
    tile.Spawn(0);
    OnSpawn.Raise(tile, {.m_x = x, .m_y = y, .m_delayTime = time});
}

void Board::ImmediateConvert(Tile& tile, TileType type, TileColour colour) {
    const TileProperties* properties = BoardProperties::ReferenceTiles->GetProperties(type);
    // Within one reference tile, the tile converts itself and no OnSpawn is raised. The tile must
    // have a kind here unless the new type has no properties.
    if (properties && properties->m_referenceTile == tile.Properties()->m_referenceTile)
        return tile.ImmediateConvert(properties, colour);
    tile.ImmediateConvertVanish();
    tile.Reset();
    tile.SetProperties(properties);
    tile.SetColour(colour);
    if (!properties)
        return;
    tile.Spawn(0);
    OnSpawn.Raise(tile, {.m_x = tile.X(), .m_y = tile.Y(), .m_instant = true});
}

void Board::SwapTiles(Tile& tile1, Tile& tile2) {
    // Both places are read before anything moves, because the Swap calls below give the tiles new
    // ones.
    const int x1 = tile1.X(), y1 = tile1.Y(), x2 = tile2.X(), y2 = tile2.Y();
    ExchangeCells(x1, y1, x2, y2);
    tile1.Swap(x2, y2, true);
    tile1.SetStatus(MovedByPlayer);
    tile2.Swap(x1, y1, false);
    tile2.SetStatus(SwappedWithPlayer);
    // Must follow the swaps, as it compares the new positions with the exits.
    SplashCheck(tile1);
    SplashCheck(tile2);
}

// A tile that the exits take shows it as soon as it lies on one.
void Board::SplashCheck(Tile& tile) {
    if (!tile.HasProperty(EatableByExits))
        return;
    // A portal with a negative XTo is an exit. For a linked piece the effect is shown once, by its
    // master, whichever of its cells lies there.
    for (const TilePortal& portal : m_portals)
        if (portal.XFrom == tile.X() && portal.YFrom == tile.Y() && portal.XTo < 0)
            tile.GetMasterOfLinkedTiles().ShowArrivedAtExitEffect();
}

} // namespace game
