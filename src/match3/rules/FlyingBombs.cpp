// The bombs that fly to chosen tiles.
#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchBlasts.h"
#include "match3/rules/MatchBoosters.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;

namespace {

// Compares addresses, not contents. The search is linear, and the list grows by at most one entry
// a shot.
bool IsIn(const std::vector<Tile*>& tiles, const Tile* tile) {
    return std::find(tiles.begin(), tiles.end(), tile) != tiles.end();
}

// The first removable tile from a cell on, reading on row by row and from the last row to the first.
Tile* FindNearestTarget(const Board& board, const std::vector<Tile*>& targets, int x, int y, const Tile& bomb, bool include2x2) {
    // The cells are one flat list, row after row, so the modulo carries the search from the last
    // cell to the first. With width 9 and 81 tiles, a start at (4, 8) is index 76, and the sixth
    // step reads (76 + 5) % 81 = 0. Each cell is read at most once.
    const int size = board.Tiles().Size();
    const int start = x + y * board.Width();
    for (int i = 0; i < size; ++i) {
        Tile& tile = *board.Tiles().Get((start + i) % size);
        // These tests look at the cell itself, before its master is known. A cell without
        // properties has nothing to hit.
        if (!tile.Properties() || tile.HasStatus(HeldInPlace) || (!include2x2 && tile.Type() == TileType::Big2x2Bomb))
            continue;
        // Every part of a linked piece stands for its master. The list of targets holds masters
        // too, so a big piece can't be chosen a second time through another of its cells.
        Tile& piece = tile.GetMasterOfLinkedTiles();
        const bool isRemovable = piece.HasProperty(VanishesAtZeroHealth) || piece.HasProperty(SpawnNextTileAtZeroHealth);
        if (isRemovable && &piece != &bomb && !piece.HasStatus(PreRemoval) && !IsIn(targets, &piece))
            return &piece;
    }
    return nullptr;
}

// The start of a search. Each shot draws it, also one that has its target already.
TileCoord DrawCell(const Board& board) {
    // The column is drawn before the row. Both come from the shared randomiser, so another order
    // or number of draws would change every later result of the same sequence.
    const int x = BoardProperties::Randomiser.Next(0, board.Width());
    return {x, BoardProperties::Randomiser.Next(0, board.Height())};
}

// Turns a target into a copy of the clone, in its own colour, which takes a while to grow.
void CloneBombTile(Board& board, Tile& tile, const Tile& clone, float& detonateTime) {
    // In these cases the tile and the time stay as they are, and the caller goes on with a plain
    // hit.
    if (!clone.IsAnyBomb() || !tile.Properties() || clone.Type() == tile.Type())
        return;
    const BoardLifeParameters& timing = BoardProperties::BoardLifeParameters;
    // The caller's time grows by the spawn time, so that the hit which follows comes after the
    // copy has grown.
    detonateTime += timing.m_bigSpawnTime;
    MatchBlasts::Convert(board, tile, clone.Type(), tile.Colour(), timing.m_colourBombDelay + timing.m_colourBombFlightTime,
                         true);
}

// The event time is read at the moment of the call. Callers therefore first tell the bomb of its
// shot and then ask for the arrival.
float GetArrival(const Tile& bomb) {
    return bomb.EventTime() + BoardProperties::BoardLifeParameters.m_colourBombFlightTime;
}

// Runs once after the last shot, so no neighbour is harmed while targets are still being chosen.
// Without targets only the surroundings of the bomb are harmed.
void EndShots(Board& board, const Tile& bomb, const std::vector<Tile*>& targets) {
    // The index is unsigned, so it is tested before it is lowered: three targets give 2, 1, 0 and
    // then the loop ends without wrapping round.
    for (size_t i = targets.size(); i-- > 0;)
        MatchBlasts::BombedTileAdjacency(board, *targets[i]);
    MatchBlasts::HarmAroundBomb(board, bomb);
}

// Shared by both kinds of 2x2 shots, which clear it first and so reuse its memory. The pointers
// mean nothing once the shots are over.
std::vector<Tile*> g_targets; // of the bomb that is going off

} // namespace

// Shots 0 and 1 prefer other bombs of this type, and the rest search the board from a random cell.
// Neighbours are dealt with after all shots.
void MatchBlasts::Big2x2Bomb(Board& board, Tile& member, int shots) {
    Tile& bomb = member.GetMasterOfLinkedTiles();
    bool carpet = CarriesCarpet(board, bomb);
    static std::vector<Tile*> others;
    others.clear();
    for (Tile* const tile : board.Tiles())
        if (tile->Type() == TileType::Big2x2Bomb && tile != &bomb && !tile->HasAnyStatus(StatusBits(PreRemoval, HeldInPlace)))
            others.push_back(tile);

    g_targets.clear();
    for (int shot = 0; shot < shots; ++shot) {
        Tile* target = shot <= 1 && !others.empty() ? &MatchBoosters::TakeRandom(others) : nullptr;
        const TileCoord cell = DrawCell(board);
        if (!target)
            target = FindNearestTarget(board, g_targets, cell.X, cell.Y, bomb, false);
        // Only when nothing else is left may a further 2x2 bomb be hit. If this fails too, the
        // shot is lost.
        if (!target)
            target = FindNearestTarget(board, g_targets, cell.X, cell.Y, bomb, true);
        if (!target)
            continue;
        bomb.Big2x2Bomb(*target);
        ProcessBombedTile(board, *target, TileType::Big2x2Bomb, GetArrival(bomb), bomb.EventTime());
        if (carpet)
            LineBombCarpetCheck(board, *target, carpet);
        // Later searches pass over what is in this list.
        g_targets.push_back(target);
        if (target->Type() == TileType::Big2x2Bomb)
            target->SendTileEvent(TileEvent::EventType::Big2x2Cascade, target->Big2x2CascadeCount());
    }
    EndShots(board, bomb, g_targets);
}

// Unlike the plain version it neither prefers other 2x2 bombs nor falls back on them: when no
// other target is left, the shot does nothing.
void MatchBlasts::Big2x2CloneBomb(Board& board, Tile& member, const Tile& clone, int shots) {
    Tile& bomb = member.GetMasterOfLinkedTiles();
    bool carpet = CarriesCarpet(board, bomb);
    g_targets.clear();
    for (int shot = 0; shot < shots; ++shot) {
        const TileCoord cell = DrawCell(board);
        Tile* const target = FindNearestTarget(board, g_targets, cell.X, cell.Y, bomb, false);
        if (!target)
            continue;
        bomb.Big2x2Bomb(*target);
        float time = GetArrival(bomb);
        // The copy is made before the hit is processed, because it may move the time that the hit
        // is given.
        CloneBombTile(board, *target, clone, time);
        ProcessBombedTile(board, *target, TileType::Big2x2Bomb, time, bomb.EventTime());
        if (carpet)
            LineBombCarpetCheck(board, *target, carpet);
        g_targets.push_back(target);
    }
    EndShots(board, bomb, g_targets);
}

// Targets come from one gathered list, not from a search for each shot. A null clone means plain
// hits.
void MatchBlasts::FishBomb(Board& board, Tile& bomb, const Tile* clone, int shots) {
    bool carpet = CarriesCarpet(board, bomb);
    static DressBoosterAbility ability; // kept for its memory
    ability.m_fireAmount = shots;
    ability.m_targets.clear();
    // The ability outlives the call, so the values of the last bomb have to be wiped before the
    // objectives are read.
    ability.m_replaceColour = TileColourNone;
    if (const auto& objectives = BoardProperties::BoosterObjectiveTargets;
        !objectives.empty() && !objectives[0].m_boosterTargetting.empty()) {
        ability.m_targets = objectives[0].m_boosterTargetting;
        // A colour is set only when exactly one suits. With none or several it stays
        // TileColourNone.
        if (objectives[0].m_suitableTileColours.size() == 1)
            ability.m_replaceColour = objectives[0].m_suitableTileColours[0];
    }

    std::vector<Tile*>& candidates = MatchBoosters::GatherTiles(board, ability, &bomb);
    for (int shot = 0; shot < shots && !candidates.empty(); ++shot) {
        Tile& target = MatchBoosters::TakeRandom(candidates);
        bomb.FishBomb(target);
        float time = GetArrival(bomb);
        if (clone)
            CloneBombTile(board, target, *clone, time);
        ProcessBombedTile(board, target, TileType::Fish, time, bomb.EventTime());
        // Neighbours are harmed after each shot here, not at the end as with the 2x2 bombs.
        BombedTileAdjacency(board, target);
        HarmAroundBomb(board, bomb);
        if (carpet)
            LineBombCarpetCheck(board, target, carpet);
    }
}

} // namespace game
