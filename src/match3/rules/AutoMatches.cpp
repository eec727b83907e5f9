/*
 * Colours the uncoloured tiles of a board so that about as many as asked for form lines, squares
 * or pairs with the tiles around them. Make gathers them in shuffled order, then alternates
 * between whole matches and pairs, which may grow into the next matches, until the count is used
 * up or nothing fits; the rest get an ordinary colour. A tile coloured for a match or pair leaves
 * ms_newTiles at once. The lists are static and shared by all instances, so Make must begin with
 * GatherNewTiles, and two runs must not overlap.
 */
#include "match3/rules/AutoMatches.h"

#include "match3/rules/BoardProperties.h"
#include "match3/rules/MatchCascade.h"
#include "match3/rules/MatchFunctions.h"

namespace game {

namespace {
// Gives an index below count: 3 yields 0, 1 or 2.
int Draw(size_t count) {
    return BoardProperties::Randomiser.Next(0, int(count));
}
} // namespace

void AutoMatches::Make(int& pending) {
    GatherNewTiles();
    while (pending > 0) {
        const int before = pending;
        MakeLinesAndSquares(pending);
        // A pass that made something is repeated, as its colours can open matches for tiles it had
        // already passed over. One or two pending are too few for a line and go on to the pairs,
        // and so does a pass that made nothing.
        if (pending != before && (pending <= 0 || pending > 2))
            continue;
        if (!MakePairs(pending) || ms_newTiles.empty())
            break;
    }
    for (size_t i = ms_newTiles.size(); i-- > 0;) {
        Tile& tile = *ms_newTiles[i];
        MatchCascade::RecolourTile(tile, MatchFunctions::ChooseColour(m_board, tile.X(), tile.Y(), true));
    }
}

void AutoMatches::GatherNewTiles() {
    ms_horizontals.clear();
    ms_newTiles.clear();
    for (Tile* const tile : m_board.Tiles())
        if (tile->Colour() == NotYetColoured)
            ms_newTiles.push_back(tile);
    // A tile never changes places with itself or its left neighbour: recorded games count on it.
    for (size_t i = 1; i < ms_newTiles.size(); ++i)
        std::swap(ms_newTiles[i], ms_newTiles[size_t(Draw(i - 1))]);
}

void AutoMatches::MakeLinesAndSquares(int& pending) {
    // Goes from the back, so that erasing tile i leaves the indexes still to come as they are.
    for (size_t i = ms_newTiles.size(); i-- > 0 && pending > 2;) {
        const int x = ms_newTiles[i]->X(), y = ms_newTiles[i]->Y();
        GatherCandidates(x, y);
        if (ms_candidates.empty())
            continue;
        const Candidate candidate = ms_candidates[size_t(Draw(ms_candidates.size()))];
        if (candidate.type == AutomatchType::Horizontal)
            ms_horizontals.push_back(candidate.anchor);
        // A square may be made with 3 pending, which leaves -1; Make ends on that as on 0.
        pending -= candidate.type == AutomatchType::Square ? 4 : 3;
        Recolour(i, candidate.colour);
        if (candidate.type != AutomatchType::Crossing1Below)
            continue;
        // AddCrossing offers this type only while the tile above is uncoloured, so it is still in
        // the list.
        const auto above = std::find(ms_newTiles.begin(), ms_newTiles.end(), m_board.Tiles().Get(x, y - 1)) - ms_newTiles.begin();
        Recolour(size_t(above), candidate.colour);
        // The second erasure moved the unvisited tiles' end down by one. Of 5 tiles with i = 4 and
        // above = 2, three remain; without this step the loop would go on at index 3, past the
        // end.
        if (size_t(above) < i)
            --i;
    }
}

// Gives new tiles the colour of a neighbour. False when none has one to take.
bool AutoMatches::MakePairs(int& pending) {
    // With 7 pending, three pairs are made and pending stays 7: each is a start that
    // MakeLinesAndSquares may complete. With 1 or 2 pending, the pairs themselves count.
    const int wanted = pending >= 3 ? (pending + 2) / 3 : pending;
    int made = 0;
    for (size_t i = ms_newTiles.size(); i-- > 0 && made < wanted;) {
        const int x = ms_newTiles[i]->X(), y = ms_newTiles[i]->Y();
        TileColour colours[4];
        size_t count = 0;
        for (const TileCoord cell : {TileCoord{x + 1, y}, TileCoord{x - 1, y}, TileCoord{x, y + 1}, TileCoord{x, y - 1}})
            if (const TileColour colour = GetMatchable({cell}); colour != TileColourNone)
                colours[count++] = colour;
        if (!count)
            continue;
        if (pending <= 2)
            --pending;
        // A colour that two neighbours share is listed twice and is twice as likely.
        Recolour(i, colours[Draw(count)]);
        ++made;
    }
    return made > 0;
}

void AutoMatches::Recolour(size_t index, TileColour colour) {
    MatchCascade::RecolourTile(*ms_newTiles[index], colour);
    ms_newTiles.erase(ms_newTiles.begin() + ptrdiff_t(index));
}

TileColour AutoMatches::GetMatchable(std::initializer_list<TileCoord> cells) const {
    TileColour colour = TileColourNone;
    bool allNew = true;
    for (const TileCoord cell : cells) {
        const Tile* const tile = m_board.Tiles().SafeGet(cell.X, cell.Y);
        if (!tile || !tile->HasProperty(TileProperty::Match3able) || tile->Colour() == TileColourNone ||
            tile->Colour() == NotYetColoured || (colour != TileColourNone && tile->Colour() != colour))
            return TileColourNone;
        colour = tile->Colour();
        allNew = allNew && tile->HasStatus(TileStatuses::PreSpawn);
    }
    // At least one tile must lack PreSpawn, so new tiles alone never give a colour to match.
    return allNew ? TileColourNone : colour;
}

void AutoMatches::GatherCandidates(int x, int y) {
    using enum AutomatchType;
    // The draw picks by position, so the order of the additions below decides which candidate a
    // given random number means.
    ms_candidates.clear();
    AddCrossing(x, y);
    const auto add = [&](AutomatchType type, TileCoord anchor, std::initializer_list<TileCoord> cells) {
        if (const TileColour colour = GetMatchable(cells); colour != TileColourNone)
            ms_candidates.push_back({colour, type, anchor});
    };
    add(Horizontal, {x, y}, {{x + 1, y}, {x + 2, y}});
    add(Horizontal, {x - 2, y}, {{x - 1, y}, {x - 2, y}});
    add(Horizontal, {x - 1, y}, {{x + 1, y}, {x - 1, y}});
    add(Vertical, {x, y}, {{x, y + 1}, {x, y + 2}});
    add(Vertical, {x, y - 2}, {{x, y - 1}, {x, y - 2}});
    add(Vertical, {x, y - 1}, {{x, y + 1}, {x, y - 1}});
    add(Square, {x, y - 1}, {{x, y - 1}, {x + 1, y}, {x + 1, y - 1}});
    add(Square, {x - 1, y - 1}, {{x, y - 1}, {x - 1, y}, {x - 1, y - 1}});
    add(Square, {x, y}, {{x, y + 1}, {x + 1, y}, {x + 1, y + 1}});
    add(Square, {x - 1, y}, {{x, y + 1}, {x - 1, y}, {x - 1, y + 1}});
}

// A tile right above a new line drops by a row once the line is gone: it may match what lies below the line.
void AutoMatches::AddCrossing(int x, int y) {
    for (const TileCoord line : ms_horizontals) {
        if (line.Y != y + 1 || x < line.X || x >= line.X + 3)
            continue;
        const TileColour colour = GetMatchable({{x, y + 2}});
        if (colour == TileColourNone)
            continue;
        const Tile* const above = m_board.Tiles().SafeGet(x, y - 1);
        // With two equal tiles below the line, this tile alone makes three after the drop. With
        // one, the tile above must take the colour too: rows y - 1 and y drop to y and y + 1 and
        // meet y + 2.
        const bool twoBelow = GetMatchable({{x, y + 3}}) == colour;
        if (!twoBelow && !(above && above->Colour() == NotYetColoured))
            continue;
        ms_candidates.push_back({colour, twoBelow ? AutomatchType::Crossing2Below : AutomatchType::Crossing1Below, {x, y}});
        return;
    }
}

} // namespace game
