// What happens to matches once they are found: bombs among them go off, tiles merge or vanish, pieces above, below and beside
// them take their hits.
#include "match3/rules/BoardProperties.h"
#include "match3/rules/FloatyScore.h"
#include "match3/rules/MatchBombs.h"
#include "match3/rules/MatchList.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;
using Result = ForegroundMatchResult;
using TemplateMatch = MatchList::TemplateMatch;

namespace {

constexpr float kReactionDelay = 0.2f; // between a removal and what it sets off beside or below it

// Filled by AddAdjacent and emptied by HarmAdjacents. It holds plain pointers to tiles of the
// board, so Reset has to clear it before another board is used.
std::vector<Tile*> g_adjacents; // to be harmed at the end of the step, each once

// --- Bombs ---

class BombGatherer {
public:
    // The blasts begin in the middle of the board unless a bomb moved by the player is found. The
    // bomb list is shared, so each gathering starts by clearing it.
    explicit BombGatherer(Board& board) : m_board(board), m_playerX(board.Width() / 2), m_playerY(board.Height() / 2) {
        MatchBombs::ClearBombList();
    }

    void GatherMatched() {
        for (const TemplateMatch& match : MatchList::GetMatches())
            for (Tile* const tile : match.m_tiles)
                if (tile->IsAnyBomb()) {
                    // Noted before the status test: a held or muted bomb is not added, but if the
                    // player moved it, it still sets where the blasts begin.
                    NotePlayer(*tile);
                    if (!tile->HasAnyStatus(StatusBits(HeldInPlace, BombExplosionMuted)))
                        MatchBombs::AddBomb(*tile);
                }
    }
    // All bombs of the board, or those that go off by themselves and have not done so in this step.
    void GatherFromBoard(bool all) {
        if (!all && !Tile::AnyAutoDetonates)
            return;
        for (Tile* const tile : m_board.Tiles()) {
            // With all set, bombs already marked PreRemoval are taken too. Otherwise the mark
            // rules them out, so a self-detonating bomb in a match, which GatherMatched has dealt
            // with, is not added twice.
            if (!tile->IsAnyBomb() || !(all || (tile->HasProperty(AutoDetonate) && !tile->HasStatus(PreRemoval))) ||
                tile->HasAnyStatus(StatusBits(HeldInPlace, BombExplosionMuted)))
                continue;
            NotePlayer(*tile);
            // The mark makes VanishTemplatedMatches hit the bomb later and keeps another gathering
            // of self-detonating bombs from taking it again.
            tile->SetStatus(PreRemoval);
            MatchBombs::AddBomb(*tile);
        }
    }
    bool Detonate() { return MatchBombs::DetonateBombList(m_board, m_playerX, m_playerY); }

private:
    void NotePlayer(const Tile& tile) {
        if (!tile.HasStatus(MovedByPlayer))
            return;
        m_playerX = tile.X();
        m_playerY = tile.Y();
    }

    Board& m_board;
    int m_playerX, m_playerY; // the blasts begin there
};

// --- Hits ---

// Whether a holder on the over layer, hit with that result, took the hit in place of the tile.
bool IsSpared(const Tile& tile, Result holder) {
    // Two things override the holder: a boosted single removal, and a tile that goes as soon as it
    // is free. Any other result, such as Nothing from an empty over layer, lets the hit through.
    const bool tookTheHit = holder == Result::RetainHeldInPlaceStatus || holder == Result::RemoveHeldInPlaceStatus;
    return tookTheHit && !tile.HasStatus(SingleTileRemovalBoosted) && !tile.HasProperty(VanishWhenFree);
}

void WaitUntil(Tile& tile, float time) {
    if (time > 0 && !tile.HasStatus(HealthProcessed) && tile.TimeConsumedByEvents() < time)
        tile.Wait(time - tile.TimeConsumedByEvents());
}

void FreeFromHolder(Tile& tile) {
    tile.ClearStatuses(StatusBits(HeldInPlace, MatchPrevented));
}

// An uncover piece shows once no piece of the under layer lies over it.
void CheckUncovers(Board& board, float time) {
    const auto isCovered = [&](const Tile& piece) {
        // A shape value of 0 is one cell; a value of 1 at (2, 3) takes x 2 to 3 and y 3 to 4. One
        // covered cell is enough to keep the piece hidden.
        const int size = int(piece.Properties()->m_shape) + 1;
        for (int y = piece.Y(); y < piece.Y() + size; ++y)
            for (int x = piece.X(); x < piece.X() + size; ++x)
                if (const Tile* const cover = board.BackgroundTiles().SafeGet(x, y); cover && cover->Properties())
                    return true;
        return false;
    };
    for (size_t i = board.UncoverTiles().size(); i-- > 0;) {
        Tile& piece = board.UncoverTiles()[i];
        if (!piece.Properties() || isCovered(piece))
            continue;
        if (time > 0)
            piece.Wait(time);
        piece.Vanish(true);
        piece.Reset();
    }
}

// The one way in which a hit on a cell reaches one of its layers.
Result BoardVanishCheck(Board& board, Tile& mainTile, Match3BoardLayer layer) {
    const int x = mainTile.X(), y = mainTile.Y();
    const float time = mainTile.TimeConsumedByEvents();
    Tile& target = layer == Match3BoardLayer::Tiles ? mainTile : *board.SafeGetTileOnLayer(x, y, layer);
    if (layer == Match3BoardLayer::Background) {
        if (mainTile.HasStatus(CarpetOnRemoval) && !target.Properties())
            board.CreateMergedObject(TileType::Carpet, TileColourNone, x, y, time, true);
        if (!target.BackgroundDamageByMainTile(mainTile))
            return Result::Nothing;
    }
    if (!target.Properties())
        return Result::Nothing;

    // Read before the hit, since the piece they describe may be gone once its health is reduced.
    const TileType next = target.Properties()->m_nextTileType;
    const TileColour colour = target.Colour();
    if (layer != Match3BoardLayer::Tiles)
        WaitUntil(target, time);
    // A boosted removal takes all the health in one hit, 3 of 3 for example, and still counts as 1
    // when the health is 0.
    const Result result = target.ReduceHealth(mainTile.HasStatus(SingleTileRemovalBoosted) ? std::max(target.Health(), 1) : 1);
    if (result == Result::Vanish && layer == Match3BoardLayer::Background)
        CheckUncovers(board, time + kReactionDelay);
    else if (result == Result::SpawnNextTile)
        board.CreateMergedObject(next, colour, x, y, time, false); // it was there before
    else if (result == Result::RemoveHeldInPlaceStatus)
        FreeFromHolder(mainTile);
    if (result != Result::Nothing && result != Result::Vanish)
        target.SetStatus(HealthProcessed);
    return result;
}

void VanishWithBackground(Board& board, Tile& tile) {
    // The under layer goes first because its test reads the statuses and time of the tile, which
    // the second hit may remove.
    BoardVanishCheck(board, tile, Match3BoardLayer::Background);
    BoardVanishCheck(board, tile, Match3BoardLayer::Tiles);
}

void Spare(Tile& tile) {
    // Without this, the last pass of VanishTemplatedMatches would find the mark and hit the tile
    // again.
    tile.SetStatus(PreRemoval, false);
    tile.SetFloatyScore(0);
}

// A hit on a tile, unless its holder takes it.
void HarmNormalLayer(Board& board, Tile& tile) {
    if (IsSpared(tile, BoardVanishCheck(board, tile, Match3BoardLayer::Foreground)))
        Spare(tile);
    else
        VanishWithBackground(board, tile);
}

// --- Matches ---

// Wildcards take the colour of their match.
void AssignWildcardTilesColour(const TemplateMatch& match) {
    // The first tile that is no wildcard gives the colour; a match of wildcards alone keeps what
    // it has. This must come before VanishTemplateMatch, which takes the new piece's colour from
    // the first tile, and that may be a wildcard.
    const auto real = std::ranges::find_if_not(match.m_tiles, &Tile::IsWildcard);
    if (real == match.m_tiles.end() || (*real)->Colour() == TileColourNone)
        return;
    for (Tile* const tile : match.m_tiles)
        if (tile->IsWildcard())
            tile->SetColour((*real)->Colour());
}

void SetMatchScore(Tile& tile, size_t matchedCount) {
    const auto reason = matchedCount < 4    ? FloatyScoreReason::ThreeTileMatch
                        : matchedCount == 4 ? FloatyScoreReason::FourTileMatch
                                            : FloatyScoreReason::FiveTileMatch;
    if (const int points = FloatyScore::GetScore(reason, TileType::None, MatchList::CascadeCount))
        tile.SetFloatyScore(points);
}

bool SpreadsCarpet(const Board& board, const TemplateMatch& match) {
    return std::any_of(match.m_tiles.begin(), match.m_tiles.end(), [&](const Tile* tile) {
        return !tile->HasStatus(HeldInPlace) && board.BackgroundTiles().Get(tile->X(), tile->Y())->HasProperty(SpreadsViaContact);
    });
}

// It may lie under a holder that is still there.
void CreateMatchedPiece(Board& board, const TemplateMatch& match, TileColour colour) {
    const int x = match.m_mergeX, y = match.m_mergeY;
    board.CreateMergedObject(match.m_create, colour, x, y, 0, true);
    // These flags live on the tile and not on the holder, so the new piece must be given them
    // again, or CanSwapTiles would treat it as free.
    const Tile& holder = *board.ForegroundTiles().Get(x, y);
    if (!holder.HasProperty(HoldsTileInPlace) && !holder.HasProperty(PreventsUnderlyingMatch))
        return;
    Tile& created = *board.Tiles().Get(x, y);
    created.SetStatus(HeldInPlace, holder.HasProperty(HoldsTileInPlace));
    created.SetStatus(MatchPrevented, holder.HasProperty(PreventsUnderlyingMatch));
}

void VanishTemplateMatch(Board& board, const TemplateMatch& match) {
    using EventType = TileEvent::EventType;
    // Colour and carpet are both read before the loop, because the loop resets tiles and alters
    // the under layer.
    const TileColour colour = match.m_tiles[0]->Colour();
    const bool createsPiece = match.m_create != TileType::None;
    if (createsPiece)
        MatchList::OnTilesMerged.Raise(match);
    const bool spreadsCarpet = SpreadsCarpet(board, match);
    for (Tile* const tile : match.m_tiles) {
        const bool isMergeCell = tile->X() == match.m_mergeX && tile->Y() == match.m_mergeY;
        if (isMergeCell)
            SetMatchScore(*tile, match.m_tiles.size());
        tile->SetStatus(PartOfMatch);
        if (spreadsCarpet && !tile->HasStatus(HeldInPlace))
            tile->SetStatus(CarpetOnRemoval);
        const Result holder = BoardVanishCheck(board, *tile, Match3BoardLayer::Foreground);
        // The merge cell of a match that creates a piece is not spared, since the new piece takes
        // its place.
        if (IsSpared(*tile, holder) && !(createsPiece && isMergeCell)) {
            Spare(*tile);
        } else if (!createsPiece) {
            VanishWithBackground(board, *tile);
        } else {
            BoardVanishCheck(board, *tile, Match3BoardLayer::Background);
            tile->Merge(match.m_mergeX, match.m_mergeY,
                        match.m_create == TileType::ColourBomb ? EventType::MergeColour : EventType::Merge);
            tile->Reset();
        }
    }
    if (createsPiece)
        CreateMatchedPiece(board, match, colour);
}

// --- Neighbours ---

void AddAdjacent(const Tile& cause, Tile& tile, AdjacencyReason reason) {
    constexpr uint64_t kReacts = PropertyBits(AdjacentMatchReducesHealth, AdjacentMatchOfColourReducesHealth,
                                              AdjacentBombBlastReducesHealth, AdjacentMatchIncreasesValue);
    // Tiles marked PreRemoval are already due for a hit in this step, so they are not noted as
    // neighbours as well.
    if (!tile.Properties() || !tile.Properties()->HasAnyProperty(kReacts) || tile.HasStatus(PreRemoval))
        return;
    // BombedTileRemoved asks only for the blast property, the other reasons for the two match
    // properties. Under those, a tile that reacts to matches of its colour is settled by the
    // colour alone. Whatever no test settles falls through to the value rule, where YinYang does
    // not need the bonus setting.
    const auto isHarmed = [&] {
        if (reason == AdjacencyReason::BombedTileRemoved) {
            if (tile.HasProperty(AdjacentBombBlastReducesHealth))
                return true;
        } else if (tile.HasProperty(AdjacentMatchReducesHealth)) {
            return true;
        } else if (tile.HasProperty(AdjacentMatchOfColourReducesHealth)) {
            return tile.Colour() == cause.Colour();
        }
        return tile.HasProperty(AdjacentMatchIncreasesValue) && !tile.HasStatus(HeldInPlace) &&
               (BoardProperties::BonusColourIncreasesTileValue || tile.Type() == TileType::YinYang) &&
               (tile.Colour() == BoardProperties::BonusTileColour || tile.Colour() == TileColourNone);
    };
    // A tile that touches two matches is noted once and so takes one hit.
    if (!isHarmed() || std::find(g_adjacents.begin(), g_adjacents.end(), &tile) != g_adjacents.end())
        return;
    tile.Wait(cause.EventTime() + kReactionDelay);
    g_adjacents.push_back(&tile);
}

void HarmForegroundLayerAdjacent(Board& board, Tile& holder) {
    const float time = holder.TimeConsumedByEvents();
    if (BoardVanishCheck(board, holder, Match3BoardLayer::Foreground) != Result::RemoveHeldInPlaceStatus)
        return;
    // The holder was the main tile of that hit, so BoardVanishCheck cleared the held flags on the
    // holder. The tile beneath has to be freed separately.
    Tile& freed = *board.Tiles().Get(holder.X(), holder.Y());
    FreeFromHolder(freed);
    if (!freed.HasProperty(VanishWhenFree))
        return;
    WaitUntil(freed, time);
    VanishWithBackground(board, freed);
}

void Harm(Board& board, Tile& tile) {
    // The tile may have gone since it was noted, as matches and bombed tiles vanish in between.
    if (!tile.Properties())
        return;
    if (tile.Properties()->HasAnyProperty(PropertyBits(AdjacentMatchReducesHealth, AdjacentMatchOfColourReducesHealth))) {
        if (tile.HasProperty(ForegroundLayer))
            HarmForegroundLayerAdjacent(board, tile);
        else if (!tile.HasProperty(BackgroundLayer))
            HarmNormalLayer(board, tile);
    } else if (tile.HasProperty(AdjacentMatchIncreasesValue)) {
        if (tile.HasStatus(IgnoreOneBombAdjacency))
            tile.SetStatus(IgnoreOneBombAdjacency, false);
        else
            tile.AddValue(1);
    }
}

} // namespace

void MatchList::Reset() {
    ForgetMatches();
    g_adjacents.clear();
    CascadeCount = 0;
    PlayerSwappedMatchList = false;
}

bool MatchList::TriggerMatchedBombs(Board& board, bool allBombs) {
    BombGatherer bombs(board);
    // With allBombs the pass over the board finds the matched bombs too, so gathering them here
    // would add them twice.
    if (!allBombs)
        bombs.GatherMatched();
    bombs.GatherFromBoard(allBombs);
    return bombs.Detonate();
}

bool MatchList::TriggerAutoDetonateBombs(Board& board) {
    BombGatherer bombs(board);
    bombs.GatherFromBoard(false);
    return bombs.Detonate();
}

// Has to run while the matches still stand, as VanishTemplatedMatches resets merged tiles and
// forgets the list. A held tile passes no harm on to its neighbours.
void MatchList::FindAdjacents(Board& board) {
    for (const TemplateMatch& match : GetMatches())
        for (const Tile* const tile : match.m_tiles)
            if (tile->HasProperty(MatchingHarmsAdjacents) && !tile->HasStatus(HeldInPlace))
                AddAdjacents(board, *tile, AdjacencyReason::MatchedTiles);
}

void MatchList::AddAdjacents(Board& board, const Tile& cause, AdjacencyReason reason) {
    static constexpr int kSides[][2] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};
    // Sides only, no diagonals, and on each side both the tile and what lies on the over layer are
    // offered. Cells off the board are skipped, so a tile in the corner of the board has two
    // sides.
    for (const auto [dx, dy] : kSides) {
        const int x = cause.X() + dx, y = cause.Y() + dy;
        if (!board.Tiles().Contains(x, y))
            continue;
        AddAdjacent(cause, *board.Tiles().Get(x, y), reason);
        AddAdjacent(cause, *board.ForegroundTiles().Get(x, y), reason);
    }
}

void MatchList::VanishTemplatedMatches(Board& board) {
    for (const TemplateMatch& match : GetMatches()) {
        AssignWildcardTilesColour(match);
        VanishTemplateMatch(board, match);
    }
    ForgetMatches();

    // What blasts have marked, and matched tiles that kept their mark.
    if (!board.HasAnyTileFlags(StatusBits(PreRemoval)))
        return;
    for (int x = 0; x < board.Width(); ++x)
        for (int y = 0; y < board.Height(); ++y) {
            Tile& tile = *board.Tiles().Get(x, y);
            if (tile.HasStatus(PreRemoval))
                HarmNormalLayer(board, tile);
        }
}

void MatchList::HarmAdjacents(Board& board) {
    // An index, not an iterator, keeps the loop valid if a hit notes further neighbours, and those
    // are then harmed in the same run.
    for (size_t i = 0; i < g_adjacents.size(); ++i)
        Harm(board, *g_adjacents[i]);
    g_adjacents.clear();
}

} // namespace game
