// The board of a level: three grids of tiles on top of each other, uncover pieces, spawners and portals.
//
// The rules are functions on it, a file for each family: MatchRules (what may be moved), MatchList (finding and removing
// matches), MatchBombs (blasts and combinations), MatchBoosters, SpreaderTiles, YinYang, MatchCascade (the steps of a move, falls
// and spawns). BoardSetup lays a generated level on it.
#pragma once
#include "match3/rules/Array2D.h"
#include "match3/rules/Tile.h"

#include <span>
#include <vector>

namespace game {

enum class Match3BoardLayer { Background, Tiles, Foreground };

// Where new tiles appear.
struct TileSpawner {
    int X = 0;
    int Y = 0;
    int QueuedCount = 0;   // spawned while the board falls
    int FallIteration = 0; // of its first spawn, -1 before
};

// Takes tiles from one cell to another, or off the board when the exit cell is none.
struct TilePortal {
    char Id = 0;
    int XFrom = -1;
    int YFrom = -1;
    int XTo = -1;
    int YTo = -1;
};

// How a new piece appears.
struct TileSpawningInfo {
    int m_x = 0; // where its view starts; it falls from there when that is not its own cell
    int m_y = 0;
    float m_delayTime = 0;
    bool m_scoring = false;
    bool m_instant = false;
};

// Copies are cheap and have no views: what is tried out on a copy shows nowhere, apart from the static events.
class Board {
public:
    static constexpr int kMaxSize = 16; // cells a side

    static inline engine::Event<Tile&, const TileSpawningInfo&> OnSpawn;

    Board() = default;
    Board(const Board& other) { *this = other; }
    Board& operator=(const Board& other);

    // Makes the layers anew, all empty, as large as BoardProperties say. The uncover pieces stay.
    void Resize();
    // Empties every cell and tells the views.
    void ResetBoard();

    int Width() const { return m_tiles.Width(); }
    int Height() const { return m_tiles.Height(); }
    // Every cell of each layer holds a tile; SafeGet gives none outside the board.
    const Array2D<Tile*>& Tiles() const { return m_tiles; }
    const Array2D<Tile*>& BackgroundTiles() const { return m_underTiles; }
    const Array2D<Tile*>& ForegroundTiles() const { return m_overTiles; }
    Tile* SafeGetTileOnLayer(int x, int y, Match3BoardLayer layer) const;

    // Pieces that lie below everything; one that was revealed has no kind any more.
    std::vector<Tile>& UncoverTiles() { return m_uncoverTiles; }
    bool IsAboveUncover(int x, int y) const;
    std::vector<TileSpawner>& Spawners() { return m_spawners; }
    std::vector<TilePortal>& Portals() { return m_portals; }

    // For the falls: exchanges two cells of the tile layer and nothing else.
    void ExchangeCells(int x1, int y1, int x2, int y2) { std::swap(m_tiles.Get(x1, y1), m_tiles.Get(x2, y2)); }
    void SetTile(int x, int y, Tile* tile) { m_tiles.Get(x, y) = tile; }

    // Clears statuses on the tile layer: most occur nowhere else.
    void ClearTileFlags(uint32_t statusBits);
    // Begins a step of a move: nothing is new or marked for removal, nobody was hit yet, and no time has passed.
    void BeginStep();
    bool HasAnyTileFlags(uint32_t statusBits) const;

    // Announces a tile that already stands in the spawner's cell.
    void SpawnFromSpawner(const TileSpawner& spawner);
    // Makes a piece on the layer of its kind. Nothing outside the board, nor where a 2x2 piece does not fit.
    void CreateMergedObject(TileType type, TileColour colour, int x, int y, float time, bool scoring);
    // Places a piece as a developer or a boost wishes. Health -1 is the kind's own.
    void EditorSpawnTile(Match3BoardLayer layer, int x, int y, TileType type, TileColour colour, int health, float time);
    // Fills four cells of a layer, this one at the top left, with one 2x2 piece. They must lie on the board.
    void MakeSquare(int x, int y, const Array2D<Tile*>& layer, const TileProperties& properties, TileColour colour);
    // Gives a tile another kind on the spot; None empties its cell.
    void ImmediateConvert(Tile& tile, TileType type, TileColour colour);

    // The player's swap: the first tile is the one that was moved.
    void SwapTiles(Tile& tile1, Tile& tile2);

private:
    void SpawnMergedObject(int x, int y, Match3BoardLayer layer, float time, bool scoring);
    void SplashCheck(Tile& tile);
    const Array2D<Tile*>& GetLayer(Match3BoardLayer layer) const;

    // The tiles of the middle layer come first in the store and never leave it.
    std::span<Tile> GetTileLayer() { return {m_store.data(), size_t(m_tiles.Size())}; }
    std::span<const Tile> GetTileLayer() const { return {m_store.data(), size_t(m_tiles.Size())}; }

    std::vector<Tile> m_store; // all tiles of the three layers
    Array2D<Tile*> m_tiles;
    Array2D<Tile*> m_underTiles;
    Array2D<Tile*> m_overTiles;
    std::vector<Tile> m_uncoverTiles;
    std::vector<TileSpawner> m_spawners;
    std::vector<TilePortal> m_portals;
};

} // namespace game
