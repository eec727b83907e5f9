// The shuffle of a board without moves.
#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchList.h"
#include "match3/rules/MatchRules.h"

namespace game {

namespace {

constexpr int kAttempts = 50;
constexpr int kMostRestarts = 100; // of the placing of big pieces in one attempt

// A big piece only moves as a whole.
bool IsShuffleable(Tile& tile) {
    // One unsuitable or held member keeps the whole piece in its place, and its cells out of the
    // draw.
    bool isFree = true;
    tile.ForEachLinkedTile([&](const Tile& member) {
        isFree = isFree && (member.IsMatch3Able() || member.TapWillDoSomething()) && !member.HasStatus(TileStatuses::HeldInPlace);
    });
    return isFree;
}

// The tiles that change places, and the cells they share out. Kept from one shuffle to the next for their memory.
class Shuffler {
public:
    void Gather(Board& board) {
        m_tiles.clear();
        m_free.clear();
        m_used.clear();
        for (int y = 0; y < board.Height(); ++y)
            for (int x = 0; x < board.Width(); ++x)
                if (Tile* const tile = board.Tiles().Get(x, y); IsShuffleable(*tile)) {
                    m_tiles.push_back(tile);
                    m_free.push_back({x, y});
                }
        // Has to be copied before any draw: m_free changes its order from then on, while
        // m_origins[i] goes on naming the cell of m_tiles[i].
        m_origins = m_free;
    }
    void PutBack() {
        for (size_t i = 0; i < m_tiles.size(); ++i)
            m_tiles[i]->SetXY(m_origins[i].X, m_origins[i].Y);
    }

    // Gives every tile a new cell. False when the big pieces found no room.
    bool Share(SeededRandom& random) {
        // Cells used by the attempt before become free again, so that there are as many free cells
        // as tiles.
        Release();
        for (int restarts = 0; !PlaceBigPieces(random); ++restarts) {
            Release();
            if (restarts == kMostRestarts)
                return false;
        }
        // Single tiles come last because they fit into any hole. Each tile brought one cell along,
        // so the list can't run empty before the last one has drawn.
        for (Tile* const tile : m_tiles) {
            if (tile->LinkedTile())
                continue;
            const int drawn = random.Next(0, int(m_free.size()));
            Take(*tile, m_free[size_t(drawn)]);
        }
        return true;
    }

    const std::vector<Tile*>& GetTiles() const { return m_tiles; }

private:
    void Release() {
        m_free.insert(m_free.end(), m_used.begin(), m_used.end());
        m_used.clear();
    }
    bool IsFree(TileCoord cell) const { return std::find(m_free.begin(), m_free.end(), cell) != m_free.end(); }
    void Take(Tile& tile, TileCoord cell) {
        // The cell must be in the free list: erasing at end() is undefined.
        m_free.erase(std::find(m_free.begin(), m_free.end(), cell));
        m_used.push_back(cell);
        tile.SetXY(cell.X, cell.Y);
    }

    bool PlaceBigPieces(SeededRandom& random) {
        for (Tile* const tile : m_tiles)
            if (tile->LinkedTileMaster() && !PlaceBigPiece(*tile, random))
                return false;
        return true;
    }
    bool PlaceBigPiece(Tile& master, SeededRandom& random) {
        // Starts at a random free cell and goes once around the list: with five cells and start 3
        // the order is 3, 4, 0, 1, 2.
        const size_t start = size_t(random.Next(0, int(m_free.size())));
        for (size_t i = 0; i < m_free.size(); ++i) {
            const TileCoord cell = m_free[(start + i) % m_free.size()];
            // The whole piece shifts by what its master would move. From (2, 3) to (5, 1) that is
            // +3, -2, so a member at (3, 3) goes to (6, 1). Coordinates left by a failed round
            // serve as well, since the piece kept its form.
            const int dx = cell.X - master.X(), dy = cell.Y - master.Y();
            bool fits = true;
            master.ForEachLinkedTile([&](Tile& member) { fits = fits && IsFree({member.X() + dx, member.Y() + dy}); });
            if (!fits)
                continue;
            master.ForEachLinkedTile([&](Tile& member) { Take(member, {member.X() + dx, member.Y() + dy}); });
            return true;
        }
        return false;
    }

    std::vector<Tile*> m_tiles;
    std::vector<TileCoord> m_origins; // where each lay
    std::vector<TileCoord> m_free;
    std::vector<TileCoord> m_used;
};

} // namespace

bool MatchRules::ShuffleBoard(Board& board) {
    static Shuffler shuffler;
    const auto place = [&board] {
        for (Tile* const tile : shuffler.GetTiles())
            board.SetTile(tile->X(), tile->Y(), tile);
    };
    shuffler.Gather(board);
    bool succeeded = false;
    for (int attempt = 0; attempt < kAttempts && !succeeded; ++attempt) {
        if (!shuffler.Share(BoardProperties::Randomiser))
            continue;
        place();
        // The scan of a rejected attempt has marked the tiles of its matches, and those marks must
        // not reach the next test.
        board.ClearTileFlags(StatusBits(TileStatuses::PreRemoval));
        succeeded = MatchList::BoardScan(board).empty() && AnyMoveAvailable(board);
    }
    MatchList::ForgetMatches();
    board.ClearTileFlags(StatusBits(TileStatuses::PreRemoval));
    if (succeeded) {
        for (Tile* const tile : shuffler.GetTiles())
            tile->Shuffle(tile->X(), tile->Y(), false);
    } else {
        // Coordinates first, as place() puts each tile where its own coordinates say.
        shuffler.PutBack();
        place();
    }
    return succeeded;
}

} // namespace game
