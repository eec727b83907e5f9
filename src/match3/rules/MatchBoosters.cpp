/*
 * Fires the abilities of a booster at the board: candidates are gathered among the plain tiles,
 * drawn at random and turned into other pieces. ProcessBooster does this and remembers the new
 * bombs that should go off; when it returns true, DetonateBoosterBombs hands them to the list of
 * MatchBombs. Random choices draw from one seeded generator, so a change in the order or number of
 * draws changes the results that follow.
 */
#include "match3/rules/MatchBoosters.h"

#include "engine/core/Hash.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/MatchBombs.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;

namespace {

constexpr float kFlightTime = 0.8f;

// Emptied only by ProcessBooster, so the bombs have to be detonated before the next booster is
// processed.
std::vector<Tile*> g_bombsToDetonate; // in the order of firing

// TileType::None fits even a cell off the board, as it is answered before the bounds test. Any
// other type may lie in any of the three layers.
bool IsOfTarget(const Board& board, int x, int y, TileType target) {
    if (target == TileType::None)
        return true;
    return board.Tiles().Contains(x, y) &&
           (board.Tiles().Get(x, y)->Type() == target || board.BackgroundTiles().Get(x, y)->Type() == target ||
            board.ForegroundTiles().Get(x, y)->Type() == target);
}

// The rules tell where the tile lies as seen from the target, and y grows downwards. A tile at (3,
// 2) is Above a target at (3, 3), which is why that case looks at y + 1.
bool TestTarget(const Board& board, const Tile& tile, const DressAbilityTarget& target) {
    const int x = tile.X(), y = tile.Y(), width = board.Width(), height = board.Height();
    const auto at = [&](int i, int j) { return IsOfTarget(board, i, j, target.m_targetTileType); };
    const auto anywhere = [&](auto&& where) {
        for (int j = 0; j < height; ++j)
            for (int i = 0; i < width; ++i)
                if (where(i, j) && at(i, j))
                    return true;
        return false;
    };
    const auto toSide = [&] { return at(x - 1, y) || at(x + 1, y); };
    const auto adjacent = [&] { return at(x, y - 1) || at(x, y + 1) || toSide(); };

    switch (target.m_positioningRule) {
    case DressAbilityPositioning::Adjacent:
    case DressAbilityPositioning::MinimiseDistance:
        return adjacent();
    case DressAbilityPositioning::OnTopOf:
        return at(x, y);
    case DressAbilityPositioning::AdjacentAndNotOnTopOf:
        return !at(x, y) && adjacent();
    case DressAbilityPositioning::Above:
        return at(x, y + 1);
    case DressAbilityPositioning::Below:
        return at(x, y - 1);
    case DressAbilityPositioning::ToSide:
    case DressAbilityPositioning::MinimiseXDistance:
        return toSide();
    case DressAbilityPositioning::AnywhereAbove:
        return anywhere([&](int i, int j) { return i == x && j > y; });
    case DressAbilityPositioning::AnywhereBelow:
        return anywhere([&](int i, int j) { return i == x && j < y; });
    case DressAbilityPositioning::OnSameRow:
        return anywhere([&](int i, int j) { return i != x && j == y; });
    // One target more than 3 columns or rows away is enough, even if another lies close by.
    case DressAbilityPositioning::MaximiseDistance:
        return anywhere([&](int i, int j) { return std::abs(i - x) > 3 || std::abs(j - y) > 3; });
    // This rule and the next three look only at the position, not at the target type. On a board 9
    // high, CloseToBottom takes rows 7 and 8, CloseToTop rows 0 to 2.
    case DressAbilityPositioning::CloseToBottom:
        return y > 2 * height / 3;
    case DressAbilityPositioning::CloseToTop:
        return y < height / 3;
    case DressAbilityPositioning::CloseToEdges:
        return x < width / 3 || x > 2 * width / 3;
    case DressAbilityPositioning::CloseToCentre:
        return x > width / 3 && x < 2 * width / 3 && y > height / 3 && y < 2 * height / 3;
    case DressAbilityPositioning::AlsoAboveUncover:
        return board.IsAboveUncover(x, y) && at(x, y);
    }
    return false;
}

// The candidates of one ability, gathered from the best reason to the weakest until there are enough.
class Gatherer {
public:
    Gatherer(Board& board, const DressBoosterAbility& ability, const Tile* exclude, std::vector<Tile*>& tiles) :
        m_board(board), m_ability(ability), m_exclude(exclude), m_tiles(tiles) {}

    void Gather() {
        if (!m_ability.m_targets.empty())
            AddSuitable(m_ability.m_replaceColour, [&](const Tile& tile) {
                return std::any_of(m_ability.m_targets.begin(), m_ability.m_targets.end(),
                                   [&](const DressAbilityTarget& target) { return TestTarget(m_board, tile, target); });
            });
        // The second round drops the wish for a colour: if too few tiles of the replaced colour
        // exist, tiles of any colour fill up the rest.
        for (const TileColour colour : {m_ability.m_replaceColour, TileColourNone}) {
            AddFallbacks(colour);
            AddRandom(colour);
        }
    }

private:
    // Tested between the passes and not inside AddSuitable, so a pass may list more tiles than
    // will be fired at; the shots then draw among them. AddRandom alone stops at the exact number.
    bool HasEnough() const { return int(m_tiles.size()) >= m_ability.m_fireAmount; }
    bool IsListed(const Tile* tile) const { return std::find(m_tiles.begin(), m_tiles.end(), tile) != m_tiles.end(); }

    template <class Fits>
    void AddSuitable(TileColour colour, Fits&& fits) {
        for (Tile* const tile : m_board.Tiles())
            if (tile != m_exclude && MatchBoosters::TileSuitsAbility(m_board, *tile, &m_ability, colour) && !IsListed(tile) &&
                fits(*tile))
                m_tiles.push_back(tile);
    }
    void AddFallbacks(TileColour colour) {
        for (const DressAbilityTarget& target : BoardProperties::FallbackBoosterTargets)
            if (!HasEnough())
                AddSuitable(colour, [&](const Tile& tile) { return TestTarget(m_board, tile, target); });
    }
    void AddRandom(TileColour colour) {
        if (HasEnough())
            return;
        static std::vector<Tile*> others;
        others.clear();
        // Without an ability, TileSuitsAbility skips the test for useless recolouring and refuses
        // tiles that are held in place.
        for (Tile* const tile : m_board.Tiles())
            if (MatchBoosters::TileSuitsAbility(m_board, *tile, nullptr, colour) && !IsListed(tile))
                others.push_back(tile);
        while (!HasEnough() && !others.empty())
            m_tiles.push_back(&MatchBoosters::TakeRandom(others));
    }

    const Board& m_board;
    const DressBoosterAbility& m_ability;
    const Tile* m_exclude;
    std::vector<Tile*>& m_tiles;
};

// The weights need not add up to 1: with 1 and 3, a draw of 0.5 gives 2, which is not below 1 but
// below 4, so the second ability is taken. The first one is the fallback if all weights are 0. The
// list must not be empty.
const DressBoosterAbility& RandomAbility(const DressBoosterData& booster) {
    float sum = 0;
    for (const DressBoosterAbility& ability : booster.m_abilities)
        sum += ability.m_probability;
    const float drawn = sum * float(BoardProperties::Randomiser.NextDouble());
    float total = 0;
    for (const DressBoosterAbility& ability : booster.m_abilities)
        if (drawn < (total += ability.m_probability))
            return ability;
    return booster.m_abilities[0];
}

TileColour ChooseFireColour(const DressBoosterAbility& ability, const Tile& tile) {
    SeededRandom& random = BoardProperties::Randomiser;
    if (!ability.m_fireColour.empty()) {
        const TileColour colour = ability.m_fireColour[size_t(random.Next(0, int(ability.m_fireColour.size())))];
        if (colour != TileColourNone)
            return colour;
        // A listed TileColourNone stands for the tile's own colour; a tile without one gets a
        // random colour of the level.
        if (tile.Colour() != TileColourNone)
            return tile.Colour();
    }
    return BoardProperties::ColourDistribution.RandomColourEvenDistribution(random);
}

void FireTile(Board& board, const DressBoosterAbility& ability, std::vector<Tile*>& tiles) {
    SeededRandom& random = BoardProperties::Randomiser;
    Tile& tile = MatchBoosters::TakeRandom(tiles);
    const TileType type =
        ability.m_fireType.empty() ? TileType::Tile : ability.m_fireType[size_t(random.Next(0, int(ability.m_fireType.size())))];
    const TileProperties* properties = BoardProperties::ReferenceTiles->GetProperties(type);
    // The tile has left the candidates by now, so the shot is spent and the board stays as it was.
    if (!properties)
        return;
    // The colour may come from the old piece, so it is chosen before Reset.
    const TileColour colour = properties->HasProperty(Coloured) ? ChooseFireColour(ability, tile) : TileColourNone;
    tile.Wait(kFlightTime);
    tile.Vanish(false);
    tile.Reset();
    board.CreateMergedObject(type, colour, tile.X(), tile.Y(), kFlightTime, false);
    if (ability.m_autodetonate && IsAnyBomb(type))
        g_bombsToDetonate.push_back(&tile);
    LevelServices::Get().FlyBooster(ability, tile);
}

void ProcessAbility(Board& board, const DressBoosterAbility& ability) {
    // A reference to the static vector of GatherTiles, which FireTile shortens with each shot;
    // another gathering during the loop would replace the contents. With too few candidates, fewer
    // shots are fired.
    std::vector<Tile*>& tiles = MatchBoosters::GatherTiles(board, ability, nullptr);
    LevelServices::Get().PlaySound(engine::HashName(ability.m_launchSFXName));
    for (int i = 0; i < ability.m_fireAmount && !tiles.empty(); ++i)
        FireTile(board, ability, tiles);
}

} // namespace

bool MatchBoosters::ProcessBooster(Board& board, const DressBoosterData& booster, int& orderedIndex) {
    g_bombsToDetonate.clear();
    const auto count = int(booster.m_abilities.size());
    if (!count)
        return false;
    for (int i = 0; i < booster.m_spitCount; ++i) {
        if (!booster.m_ordered) {
            ProcessAbility(board, RandomAbility(booster));
            continue;
        }
        // The caller keeps the index between calls. With three abilities, two spits and an index
        // of 2, abilities 2 and 0 are fired and the index is left at 1.
        ProcessAbility(board, booster.m_abilities[size_t(orderedIndex % count)]);
        orderedIndex = (orderedIndex + 1) % count;
    }
    return !g_bombsToDetonate.empty();
}

bool MatchBoosters::DetonateBoosterBombs(Board& board) {
    MatchBombs::ClearBombList();
    for (Tile* const bomb : g_bombsToDetonate) {
        // AddBomb only queues the bomb, so it is marked for removal here; the mark also makes the
        // blasts of the others pass over it.
        bomb->SetStatus(PreRemoval);
        MatchBombs::AddBomb(*bomb);
    }
    return MatchBombs::DetonateBombList(board, board.Width() / 2, board.Height() / 2);
}

std::vector<Tile*>& MatchBoosters::GatherTiles(Board& board, const DressBoosterAbility& ability, const Tile* exclude) {
    static std::vector<Tile*> tiles;
    tiles.clear();
    Gatherer(board, ability, exclude, tiles).Gather();
    return tiles;
}

// The vector must not be empty. The tile is fetched before the erase, which invalidates the
// iterator.
Tile& MatchBoosters::TakeRandom(std::vector<Tile*>& tiles) {
    const auto drawn = tiles.begin() + BoardProperties::Randomiser.Next(0, int(tiles.size()));
    Tile& tile = **drawn;
    tiles.erase(drawn);
    return tile;
}

bool MatchBoosters::TileSuitsAbility(const Board& board, const Tile& tile, const DressBoosterAbility* ability,
                                     TileColour replaceColour) {
    if (tile.Type() != TileType::Tile || tile.HasProperty(NotPartOfBoard) || tile.HasStatus(PreRemoval))
        return false;
    // Applies only when type and colour are both certain; with several colours listed, the draw
    // may still give the tile its old one.
    if (ability && ability->m_fireType.size() == 1 && ability->m_fireType[0] == TileType::Tile &&
        ability->m_fireColour.size() == 1 && tile.Colour() == ability->m_fireColour[0])
        return false; // a recolouring that changes nothing
    if (board.ForegroundTiles().Get(tile.X(), tile.Y())->HasProperty(HoldsTileInPlace))
        return false;
    if (replaceColour != TileColourNone && tile.Colour() != replaceColour)
        return false;
    // A tile held in place is accepted only for an ability that has targets.
    return (ability && !ability->m_targets.empty()) || !tile.HasStatus(HeldInPlace);
}

} // namespace game
