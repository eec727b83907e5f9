/*
 * Turns swaps, taps, ticking bombs and diagonal lines into blasts, then runs the chain that
 * follows. TriggerDestructiveEvent clears the list, marks the two pieces as processed, fires the
 * blast that the outcome calls for, marks the used pieces for removal and lastly detonates the
 * list. The list is shared with MatchBlasts, which adds the bombs its blasts hit, so one run has
 * to end before the next begins.
 */
#include "match3/rules/MatchBombs.h"

#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/MatchBlasts.h"
#include "match3/rules/MatchList.h"
#include "match3/rules/MatchRules.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;
using EventType = TileEvent::EventType;

namespace {

// Points to tiles of the board without owning them. A run leaves its entries behind, so a new one
// must start with ClearBombList: a stale entry would go off again, and IsListed would keep Chain
// from queueing that bomb.
std::vector<Tile*> g_bombs; // in the order in which they go off

void Detonate(Board& board, Tile& bomb) {
    const Match3Settings& settings = Match3Settings::Instance();
    // The type is read only now, so a line bomb that was turned while it waited goes off in its
    // new direction.
    switch (bomb.Type()) {
    case TileType::HorizontalLineBomb:
    case TileType::ClickHorizontalLineBomb:
        return MatchBlasts::HorizontalLineBomb(board, bomb);
    case TileType::VerticalLineBomb:
    case TileType::ClickVerticalLineBomb:
        return MatchBlasts::VerticalLineBomb(board, bomb);
    case TileType::SquareBomb:
    case TileType::ClickSquareBomb:
    case TileType::DoubleDetonationSquareBomb:
    case TileType::DoubleDetonationSquareBomb2:
        return MatchBlasts::SquareBomb(board, bomb, 1);
    case TileType::ColourBomb:
    case TileType::ClickColourBomb:
        return MatchBlasts::ColourBomb(board, bomb, nullptr);
    case TileType::Big2x2Bomb: {
        // A 2x2 bomb set off by another blast gets the cascade count, even during a move of the
        // player.
        const bool isPlayers = MatchList::PlayerSwappedMatchList && !bomb.HasStatus(CascadedBomb);
        return MatchBlasts::Big2x2Bomb(board, bomb, isPlayers ? settings.Big2x2MatchTargets : settings.Big2x2CascadeTargets);
    }
    case TileType::Fish:
        return MatchBlasts::FishBomb(board, bomb, nullptr, BoardProperties::FishCount);
    default:
        return;
    }
}

// The two tiles of a combination. For a tap both are the same.
struct Pair {
    Tile& moved;
    Tile& partner;
    // Both flags are taken when the pair is built, before the blast, and RemovePair relies on them
    // even if a piece is converted in between. They must stay declared after the two references
    // and before acting, which is worked out from them.
    const bool movedIsBomb = moved.IsAnyBomb();
    const bool partnerIsBomb = partner.IsAnyBomb();
    Tile& acting = !movedIsBomb && partnerIsBomb ? partner : moved;

    bool IsTap() const { return &moved == &partner; }
    // The one of these kinds, if any the moved one, and the other.
    Tile& Find(std::initializer_list<TileType> types) const {
        // The partner is returned without a look at its type, so callers must know that one of the
        // two fits.
        return std::ranges::find(types, moved.Type()) != types.end() ? moved : partner;
    }
    Tile& Other(const Tile& tile) const { return &tile == &moved ? partner : moved; }
    void ShowDefused() const {
        moved.SendTileEvent(EventType::BombDefusedByCombo);
        partner.SendTileEvent(EventType::BombDefusedByCombo);
    }
};

void ExplodeCross(Board& board, Tile& bomb) {
    MatchBlasts::HorizontalLineBomb(board, bomb);
    MatchBlasts::VerticalLineBomb(board, bomb);
}

// Three rows and three columns; the outer ones follow a little later.
void ExplodeBigCross(Board& board, const Pair& pair) {
    pair.ShowDefused();
    static constexpr int kSides[][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    // The neighbours at the left and right send out columns, those above and below send out rows;
    // they need not be bombs. At an edge the missing side is left out, so in a corner two rows and
    // two columns remain. The neighbours themselves are hit by the cross in the middle, which
    // comes last.
    for (const auto [dx, dy] : kSides) {
        Tile* const tile = board.Tiles().SafeGet(pair.moved.X() + dx, pair.moved.Y() + dy);
        if (!tile)
            continue;
        const float lag = BoardProperties::BoardLifeParameters.m_outerBigCrossLag;
        tile->SetEventTime(lag);
        tile->Wait(lag);
        if (dx)
            MatchBlasts::VerticalLineBomb(board, *tile);
        else
            MatchBlasts::HorizontalLineBomb(board, *tile);
        tile->SetEventTime(0);
    }
    ExplodeCross(board, pair.moved);
}

void ExplodeColour(Board& board, const Pair& pair) {
    Tile& bomb = pair.Find({TileType::ColourBomb, TileType::ClickColourBomb});
    if (!pair.IsTap())
        bomb.SendTileEvent(EventType::BombDefusedByCombo);
    bomb.SetStatus(BombProcessed);
    bomb.SetEventTime(0);
    MatchBlasts::ColourBomb(board, bomb, pair.IsTap() ? nullptr : &pair.Other(bomb));
    bomb.SetStatus(PreRemoval);
}

void ExplodeWithClone(Board& board, const Pair& pair, int shots) {
    Tile& bomb = pair.Find({TileType::Big2x2Bomb});
    MatchBlasts::Big2x2CloneBomb(board, bomb, pair.Other(bomb), shots);
}

void SendFish(Board& board, const Pair& pair) {
    Tile& fish = pair.Find({TileType::Fish});
    MatchBlasts::FishBomb(board, fish, &pair.Other(fish), BoardProperties::FishCount);
}

// Removes a single piece whatever its health. A caged bomb is freed first and goes off.
void RemoveTappedTile(Board& board, Tile& tile) {
    // Has to be read first, because the status is cleared below once the holder is gone. A freed
    // bomb then goes off only after the time its holder takes to vanish.
    const bool wasHeld = tile.HasStatus(HeldInPlace);
    MatchBombs::TakeToLastForm(board, tile);
    MatchBombs::TakeToLastForm(board, *board.BackgroundTiles().Get(tile.X(), tile.Y()));
    if (!tile.IsAnyBomb())
        return;
    if (Tile& holder = *board.ForegroundTiles().Get(tile.X(), tile.Y()); holder.Properties()) {
        holder.Vanish(true);
        holder.Reset();
        tile.SetStatus(HeldInPlace, false);
    }
    if (wasHeld) {
        const float time = BoardProperties::BoardLifeParameters.m_vanishTime;
        tile.Wait(time);
        tile.SetEventTime(time);
    }
    // AddBomb does not look at BombProcessed, which the tap has already set, so the bomb still
    // goes off when the list is run.
    MatchBombs::AddBomb(tile);
}

void Explode(Board& board, ComboOutcome outcome, const Pair& pair) {
    const Match3Settings& settings = Match3Settings::Instance();
    switch (outcome) {
    case ComboOutcome::CrossExplosion:
        pair.moved.SetEventTime(0);
        return ExplodeCross(board, pair.moved);
    case ComboOutcome::BigSquareExplosion:
        pair.moved.SetEventTime(0);
        MatchBlasts::SquareBomb(board, pair.moved, 2);
        return pair.ShowDefused();
    case ComboOutcome::BigCrossExplosion:
        return ExplodeBigCross(board, pair);
    case ComboOutcome::FullBoardExplosion:
        // The longer side reaches every cell from any position: on a board of 9 by 7 the size is
        // 9, and SquareBomb clips the rest.
        return MatchBlasts::SquareBomb(board, pair.moved, std::max(board.Width(), board.Height()));
    case ComboOutcome::ColourBombExplosion:
    case ComboOutcome::ColourFish:
        return ExplodeColour(board, pair);
    case ComboOutcome::HorizontalExplosion:
        return MatchBlasts::HorizontalLineBomb(board, pair.acting);
    case ComboOutcome::VerticalExplosion:
        return MatchBlasts::VerticalLineBomb(board, pair.acting);
    case ComboOutcome::SquareExplosion:
        return MatchBlasts::SquareBomb(board, pair.acting, 1);
    case ComboOutcome::Big2x2BombExplosion:
        return MatchBlasts::Big2x2Bomb(board, pair.acting, settings.Big2x2TapTargets);
    case ComboOutcome::Big2x2MatchExplosion:
        return MatchBlasts::Big2x2Bomb(board, pair.acting, settings.Big2x2MatchTargets);
    case ComboOutcome::Big2x2StripeExplosion:
        return ExplodeWithClone(board, pair, settings.Big2x2StripeTargets);
    case ComboOutcome::Big2x2SquareExplosion:
        return ExplodeWithClone(board, pair, settings.Big2x2SquareTargets);
    case ComboOutcome::Big2x2Big2x2Explosion:
        // Marked before the blast, so that ProcessBombedTile passes over the partner; RemovePair
        // would mark it only afterwards.
        pair.partner.SetStatus(PreRemoval);
        return MatchBlasts::Big2x2Bomb(board, pair.moved, settings.Big2x2Big2x2Targets);
    case ComboOutcome::SingleFish:
        return MatchBlasts::FishBomb(board, pair.acting, nullptr, BoardProperties::FishCount);
    case ComboOutcome::MultiFish:
        return MatchBlasts::FishBomb(board, pair.acting, nullptr, 3 * BoardProperties::FishCount);
    case ComboOutcome::HorizontalFish:
    case ComboOutcome::VerticalFish:
    case ComboOutcome::SquareFish:
        return SendFish(board, pair);
    case ComboOutcome::SingleTileTap:
        return RemoveTappedTile(board, pair.moved);
    case ComboOutcome::Nothing:
    case ComboOutcome::BoardShuffle:
    case ComboOutcome::DressBooster:
        return;
    }
}

// A bomb is used up. Its partner only goes when it is one too, or when neither is.
void RemovePair(Board& board, const Pair& pair) {
    if (!pair.IsTap() && pair.moved.IsAnyBomb() && pair.partner.IsAnyBomb())
        for (Tile* const tile : {&pair.moved, &pair.partner}) {
            MatchBombs::TakeToLastForm(board, *tile);
            tile->SetStatus(BombExplosionMuted);
        }
    const auto remove = [](Tile& tile) { tile.ForEachLinkedTile([](Tile& member) { member.SetStatus(PreRemoval); }); };
    // A fish swapped with a plain tile passes the first test and fails the second, so only the
    // fish is marked. Two plain tiles pass both.
    if (pair.movedIsBomb || !pair.partnerIsBomb)
        remove(pair.moved);
    if (pair.partnerIsBomb || !pair.movedIsBomb)
        remove(pair.partner);
}

void TriggerDestructiveEvent(Board& board, ComboOutcome outcome, int playerX, int playerY, int swapX, int swapY) {
    MatchBombs::ClearBombList();
    const Pair pair{*board.Tiles().Get(swapX, swapY), *board.Tiles().Get(playerX, playerY)};
    // The partner of a colour bomb must stay open to the blast: with BombProcessed set, Chain
    // would not queue it. ExplodeColour therefore marks the colour bomb alone, both as processed
    // and for removal.
    const bool leavesPairToBlast = outcome == ComboOutcome::ColourBombExplosion;
    if (!leavesPairToBlast) {
        pair.moved.SetStatus(BombProcessed);
        pair.partner.SetStatus(BombProcessed);
    }
    Explode(board, outcome, pair);
    if (!leavesPairToBlast) {
        RemovePair(board, pair);
        if (outcome == ComboOutcome::BigSquareExplosion)
            pair.moved.SendTileEvent(EventType::BigSquareBomb);
    }
    MatchBombs::DetonateBombList(board, swapX, swapY);
}

} // namespace

void MatchBombs::ClearBombList() {
    g_bombs.clear();
}
bool MatchBombs::IsListed(const Tile& bomb) {
    return std::find(g_bombs.begin(), g_bombs.end(), &bomb) != g_bombs.end();
}
void MatchBombs::AddBomb(Tile& bomb) {
    if (!IsListed(bomb))
        g_bombs.push_back(&bomb);
}

bool MatchBombs::DetonateBombList(Board& board, int x, int y) {
    if (g_bombs.empty())
        return false;
    // Insertion keeps the order of bombs at the same distance, with every library.
    const auto isNearer = [x, y](const Tile* a, const Tile* b) {
        return std::abs(a->X() - x) + std::abs(a->Y() - y) < std::abs(b->X() - x) + std::abs(b->Y() - y);
    };
    // Each bomb is moved in front of the farther ones before it and stays behind equals. Distances
    // 3, 1, 3 become 1, 3, 3 with the two threes in their old order.
    for (auto bomb = g_bombs.begin(); bomb != g_bombs.end(); ++bomb)
        std::rotate(std::upper_bound(g_bombs.begin(), bomb, *bomb, isNearer), bomb, bomb + 1);

    // An index is used because a blast may add to the vector and move its storage. Bombs added
    // here are not sorted; they go off in the order in which they were hit.
    for (size_t i = 0; i < g_bombs.size(); ++i) { // blasts add bombs at the end
        Tile& bomb = *g_bombs[i];
        Detonate(board, bomb);
        // Cleared only after the blast, since Detonate needs it to choose the number of targets.
        bomb.SetStatus(CascadedBomb, false);
    }
    return true;
}

void MatchBombs::TriggerBombCombo(Board& board, ComboOutcome outcome, int playerX, int playerY, int swapX, int swapY) {
    // Raised before the blast, while both pieces are still unmarked and unconverted.
    OnBombCombo.Raise(outcome, *board.Tiles().Get(playerX, playerY), *board.Tiles().Get(swapX, swapY));
    TriggerDestructiveEvent(board, outcome, playerX, playerY, swapX, swapY);
}

void MatchBombs::TriggerTapBomb(Board& board, ComboOutcome outcome, int x, int y) {
    TriggerDestructiveEvent(board, outcome, x, y, x, y);
}

void MatchBombs::TriggerTickingBomb(Board& board, int x, int y) {
    TriggerDestructiveEvent(board, ComboOutcome::FullBoardExplosion, x, y, x, y);
}

bool MatchBombs::DiagonalTrigger(Board& board, int startX, int startY, int dx, int dy) {
    ClearBombList();
    const Tile& start = *board.Tiles().Get(startX, startY);
    int length = 0;
    for (int x = startX, y = startY; board.Tiles().Contains(x, y); x += dx, y += dy, ++length) {
        Tile& tile = *board.Tiles().Get(x, y);
        if (!MatchRules::MatchDiagonally(start, tile))
            break;
        const float time = float(length) * BoardProperties::BoardLifeParameters.m_linePropogationInterval;
        // The first tile is hit at 0, the third after two intervals. TileType::None leaves line
        // bombs in their direction, and the result is ignored, so a blocking tile does not cut the
        // diagonal short.
        MatchBlasts::ProcessBombedTile(board, tile, TileType::None, time, 0);
        if (tile.HasProperty(MatchingHarmsAdjacents))
            MatchList::AddAdjacents(board, tile, AdjacencyReason::DiagonalMatch);
    }
    OnDiagonalMatch.Raise(start.Colour(), length);
    // Tells whether bombs went off, not whether a line was removed.
    return DetonateBombList(board, startX, startY);
}

void MatchBombs::TakeToLastForm(Board& board, Tile& tile) {
    // The bound ends the loop even if the next types form a circle. A piece that turns from A to B
    // to C, where C has no next form, is converted twice.
    for (int forms = 0; forms < int(TileType::Noof) && tile.HasProperty(SpawnNextTileAtZeroHealth); ++forms)
        board.ImmediateConvert(tile, tile.Properties()->m_nextTileType, tile.Colour());
    tile.SetStatus(SingleTileRemovalBoosted);
}

} // namespace game
