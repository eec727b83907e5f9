/*
 * Turns one tile beside the spreaders into another spreader per tick, unless a spreader was
 * removed since the last one. The state is file-wide, so it serves one board at a time. Setup
 * collects the spreaders and listens to Tile::TileRemoved; the listener takes a removed one off
 * the list and raises the flag that TickThreat reads and clears. Update picks from the same list
 * where a bubble rises.
 */
#include "match3/rules/SpreaderTiles.h"

#include "engine/core/Random.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"

namespace game {

namespace {

constexpr float kShortestBubblePause = 2; // seconds, for a single spreader
constexpr float kLongestBubblePause = 4;

bool g_processSpreaders = false;
bool g_wasRemoved = false; // since they last spread
float g_bubbleTime = 0;
std::vector<Tile*> g_spreaders;
std::vector<Tile*> g_candidates;

void WhenTileRemoved(Tile& tile, bool) {
    if (tile.Type() != TileType::Spreader)
        return;
    g_wasRemoved = true;
    std::erase(g_spreaders, &tile);
}

void CheckAdjacent(const Board& board, int x, int y) {
    Tile* const tile = board.Tiles().SafeGet(x, y);
    // A piece on the foreground layer shields the cell, while an empty main cell passes and can be
    // taken.
    if (!tile || board.ForegroundTiles().Get(x, y)->Properties())
        return;
    if (tile->Properties() && (!tile->HasProperty(TileProperty::EatableBySpreader) || tile->HasStatus(TileStatuses::HeldInPlace)))
        return;
    // A tile beside two spreaders is listed once, or it would be twice as likely to be drawn.
    if (std::find(g_candidates.begin(), g_candidates.end(), tile) == g_candidates.end())
        g_candidates.push_back(tile);
}

} // namespace

void SpreaderTiles::Setup(Board& board, bool isThreat) {
    Shutdown();
    if (!isThreat)
        return;
    Tile::TileRemoved.Add(engine::Bind<&WhenTileRemoved>());
    g_processSpreaders = true;
    g_wasRemoved = false;
    for (Tile* const tile : board.Tiles())
        if (tile->Type() == TileType::Spreader)
            g_spreaders.push_back(tile);
}

void SpreaderTiles::Shutdown() {
    if (g_processSpreaders)
        Tile::TileRemoved.Remove(engine::Bind<&WhenTileRemoved>());
    g_processSpreaders = false;
    g_spreaders.clear();
}

TickThreatOutcome SpreaderTiles::TickThreat(Board& board) {
    // The exchange clears the flag, so a removal holds back one tick and not the next ones too.
    if (!g_processSpreaders || std::exchange(g_wasRemoved, false))
        return TickThreatOutcome::Nothing;
    g_candidates.clear();
    for (const Tile* const spreader : g_spreaders) {
        const int x = spreader->X(), y = spreader->Y();
        CheckAdjacent(board, x - 1, y);
        CheckAdjacent(board, x + 1, y);
        CheckAdjacent(board, x, y - 1);
        CheckAdjacent(board, x, y + 1);
    }
    if (g_candidates.empty())
        return TickThreatOutcome::Nothing;
    Tile& tile = *g_candidates[size_t(BoardProperties::Randomiser.Next(0, int(g_candidates.size())))];
    tile.Vanish(false);
    tile.Reset();
    board.CreateMergedObject(TileType::Spreader, TileColourNone, tile.X(), tile.Y(), 0, true);
    g_spreaders.push_back(&tile);
    return TickThreatOutcome::SpreaderSpread;
}

void SpreaderTiles::Update(const Board& board, float seconds) {
    if (!g_processSpreaders)
        return;
    // The clock runs faster with more spreaders: with four of them a pause of 2 seconds is over in
    // 0.5.
    g_bubbleTime -= seconds * float(g_spreaders.size());
    if (g_bubbleTime >= 0 || g_spreaders.empty())
        return;
    // Bubbles use the engine's random numbers, so frames don't shift what
    // BoardProperties::Randomiser yields for the spreading.
    g_bubbleTime = engine::RandomRange(kShortestBubblePause, kLongestBubblePause);
    LevelServices::Get().ShowBubble(board, *g_spreaders[size_t(engine::RandomRange(0, int(g_spreaders.size())))]);
}

} // namespace game
