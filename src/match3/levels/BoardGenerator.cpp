/*
 * Builds a level from a recipe, step by step, and keeps the result until another level is asked
 * for. CompleteSetup fetches the recipe and runs the steps in a fixed order: walls, spawners and
 * portals, threats, colours, objectives. Each step reads what the earlier ones left in the public
 * layers, in m_spawners and m_portals, or in the static BoardProperties, so they can't be swapped
 * freely. A step that fails logs through Refuse and leaves SetupValid false, and the next call
 * starts again from the recipe.
 */
#include "match3/levels/BoardGenerator.h"

#include "engine/core/Log.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/rules/BoardProperties.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

using enum TileProperty;

// The characters of threat layouts and the kinds that they place, by slots. Those of the tile layer name single bombs as well.
constexpr std::string_view kBackgroundSlots[] = {"-1456789JLr|", "2", "3", "A", "B", "C"};
// With a single slot, the only question is whether the character places anything.
constexpr std::string_view kForegroundSlots[] = {"123456789ABC"};
// The position in this list is the slot that GetTileKind takes: '4', 'D' and 'H' are all slot 3,
// the horizontal line bomb.
constexpr std::string_view kTileSlots[] = {"1AX", "2B", "3C", "4DH", "5V", "6F", "7", "8"};

// The same character can have another slot in another list: 'B' is slot 4 for the background but
// slot 1 for tiles. -1 means that it places nothing.
int FindSlot(std::span<const std::string_view> slots, char character) {
    const auto found = std::ranges::find_if(slots, [=](std::string_view slot) { return slot.find(character) != slot.npos; });
    return found == slots.end() ? -1 : int(found - slots.begin());
}

// For a ColourBacker threat '2' is slot 1 and gives ColourBacker2, while 'A' is slot 3, past the
// three colours, and falls back to the first. For YinYang the slots 0 and 1 are track and the
// later ones the piece itself.
TileType GetBackgroundKind(TileType threat, int slot) {
    constexpr TileType kColourBackers[] = {TileType::ColourBacker, TileType::ColourBacker2, TileType::ColourBacker3};
    if (threat == TileType::YinYang)
        return slot < 2 ? TileType::YinYangTrack : TileType::YinYang;
    if (threat == TileType::ColourBacker)
        return kColourBackers[slot < 3 ? slot : 0];
    return threat;
}

// Expects a slot of 0 or more, as it indexes the tables with no lower check.
TileType GetTileKind(TileType threat, int slot) {
    constexpr TileType kBombs[] = {TileType::SquareBomb,         TileType::Big2x2Bomb,       TileType::ColourBomb,
                                   TileType::HorizontalLineBomb, TileType::VerticalLineBomb, TileType::Fish};
    constexpr TileType kColourBlockers[] = {TileType::ColourBlocker1, TileType::ColourBlocker2, TileType::ColourBlocker3};
    constexpr TileType kStaticBlockers[] = {TileType::StaticBlocker1, TileType::StaticBlocker2, TileType::StaticBlocker3};
    switch (threat) {
    case TileType::HorizontalLineBomb:
    case TileType::VerticalLineBomb:
    case TileType::SquareBomb:
    case TileType::ColourBomb:
    case TileType::Big2x2Bomb:
    case TileType::Fish:
        // For a bomb threat the character decides, not the threat: '4' in a Fish layout places a
        // horizontal line bomb. Only '7' and '8', slots 6 and 7, give the threat's own kind.
        return slot < 6 ? kBombs[slot] : threat;
    case TileType::ColourBlocker1:
        return kColourBlockers[slot < 3 ? slot : 0];
    case TileType::StaticBlocker1:
        return kStaticBlockers[slot < 3 ? slot : 0];
    case TileType::YinYang:
        return slot == 6 ? TileType::None : threat; // a corner of the track
    default:
        return threat;
    }
}

// A type without an entry in the reference tiles counts as having no property at all.
bool Has(TileType type, TileProperty property) {
    const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(type);
    return properties && properties->HasProperty(property);
}

} // namespace

// Only marks the level as outdated; the new source is first asked for a recipe in the next
// CompleteSetup.
void BoardGenerator::SetRecipeGenerator(std::shared_ptr<RecipeGenerator> source) {
    m_recipeGenerator = std::move(source);
    SetupValid = false;
}

// Needs a source from SetRecipeGenerator, as does CompleteSetup when it has a level to make.
void BoardGenerator::NextLevel() {
    m_recipeGenerator->Next();
    SetupValid = false;
}

// Before a recipe is chosen there is no seed to name the level by, so its place in the pool
// serves: "Index:12".
std::string BoardGenerator::GetBoardID() const {
    return m_recipe ? std::to_string(m_recipe->m_randSeed) : fmt::format("Index:{}", m_generatorRecipe.m_boardIndexWithinPool);
}

// Returns false in every case, so that a failing step can log and leave in one statement.
// ReadEntries also calls it just to log, and goes on. It copes with a missing pool or recipe, as
// the first refusals come before either is certain.
bool BoardGenerator::Refuse(std::string_view reason) const {
    const std::string_view pool = RecipePool() ? RecipePool()->m_name : std::string_view();
    engine::LogError(
        fmt::format("Level {} of pool {}, layout {}: {}", GetBoardID(), pool, m_recipe ? m_recipe->m_layoutName : "", reason));
    return false;
}

bool BoardGenerator::CompleteSetup(const Match3Bonus& bonus) {
    // Of a level already made only the difference counts: going from 1 booster to 3 adds 2, and
    // the same bonus again adds 0. This must be worked out before Bonus is overwritten in the next
    // line.
    const int newBoosters = bonus.RandomBoosters - (SetupValid ? Bonus.RandomBoosters : 0);
    Bonus = bonus;
    if (SetupValid) {
        BoardProperties::ExtraBoosters += newBoosters;
        return true;
    }
    // Comes before the board is set up, because placing threats looks up their IDs in
    // ObjectiveTypes.
    BoardGeneratorData::Load();
    m_generatorRecipe = m_recipeGenerator->Recipe();
    // AddComponent only appends, so the components of the previous level have to go first.
    LevelComponents.clear();
    BoardProperties::BonusTileColour = TileColourNone;
    BoardProperties::BonusTileMaxCounter = 1;
    BoardProperties::TimesTwoColour = m_generatorRecipe.m_timesTwoColour;
    BoardProperties::TimesTwoCount = m_generatorRecipe.m_timesTwoCount;
    BoardProperties::ExtraBoosters = m_generatorRecipe.m_randomBoosterCount + newBoosters;
    BoardProperties::FishCount = 1;
    if (!SetupBoard())
        return false;
    SetupColourDistribution();
    if (!SetupObjectives())
        return false;
    // The randomiser was seeded from the recipe in SetupColourDistribution, so the draw belongs
    // after that. One more or one fewer draw before this line would change the seed that a recipe
    // leads to.
    BoardPopulationRandomSeed = BoardProperties::Randomiser.Next();
    // Without the reset, a level without threshold parameters would keep those of the level
    // before.
    TournamentMultiplierThresholds.reset();
    if (const auto& params = m_generatorRecipe.m_tournamentThresholdParams)
        TournamentMultiplierThresholds =
            game::TournamentMultiplierThresholds::Calculate(*params, Layout, m_generatorRecipe.m_tournamentThresholdNumMoves);
    SetupValid = true;
    return true;
}

bool BoardGenerator::SetupBoard() {
    Background.Clear();
    BackgroundSourceData.Clear();
    Foreground.Clear();
    ForegroundSourceData.Clear();
    Uncover.clear();
    // Cleared first, so that a refusal doesn't name the previous recipe. The pointer leads into
    // the pool's own list, which m_generatorRecipe keeps alive.
    m_recipe = nullptr;
    if (!RecipePool() || RecipePool()->m_recipes.empty())
        return Refuse("there are no recipes");
    // The index wraps around: 12 in a pool of 10 recipes takes the one at 2.
    m_recipe = &RecipePool()->m_recipes[size_t(m_generatorRecipe.m_boardIndexWithinPool) % RecipePool()->m_recipes.size()];
    std::optional<BoardDatabase::Layout> layout = BoardDatabase::LoadLevel(m_recipe->m_layoutName);
    if (!layout)
        return Refuse("it can't be used");
    Layout = std::move(*layout);
    // Walls must be in place before the spawners, which look for open cells, and the spawners
    // before the threats, which ask where tiles can fall.
    SetupSolid();
    if (!SetupSpawners())
        return false;
    SetupOnBoardThreats();
    return true;
}

void BoardGenerator::SetupSolid() {
    Tiles.SetSize(Layout.Width(), Layout.Height(), TileType::None);
    TilesSourceData.SetSize(Layout.Width(), Layout.Height());
    for (int y = 0; y < Tiles.Height(); ++y)
        for (int x = 0; x < Tiles.Width(); ++x) {
            // Reading up to the first row's width is within bounds because shorter rows were
            // padded on loading. The character is kept for every cell, also where it makes no wall
            // or void.
            const char cell = TilesSourceData.Get(x, y) = Layout.Rows[size_t(y)][size_t(x)];
            if (cell == '/' || cell == '.')
                Tiles.Get(x, y) = cell == '/' ? TileType::Void : TileType::SolidWall;
        }
}

bool BoardGenerator::SetupSpawners() {
    m_spawners.clear();
    m_portals.clear();
    if (!ReadEntries())
        return false;
    // Any drawn row of entries turns the automatic spawners off, even if it has no '?' in it.
    // Exits are judged separately, by the portals found.
    if (!Layout.Entries || Layout.Entries->empty())
        AutoPopulateSpawners();
    AutoPopulateExits();
    return true;
}

// The reference holds only until m_portals grows again, so use it before adding another portal.
TilePortal& BoardGenerator::GetPortal(char id) {
    const auto found = std::ranges::find(m_portals, id, &TilePortal::Id);
    return found == m_portals.end() ? m_portals.emplace_back(TilePortal{.Id = id}) : *found;
}

// A capital letter is where tiles go in and the same small letter where they come out: 'A' and 'a'
// make one portal. '?' is a spawner and '-' an exit, which is a portal without a destination.
// Other characters just take up a column.
bool BoardGenerator::ReadEntries() {
    if (!Layout.Entries)
        return true;
    for (int y = 0; y < int(Layout.Entries->size()); ++y) {
        int x = 0;
        for (const char code : (*Layout.Entries)[size_t(y)]) {
            const bool isLetter = (code >= 'A' && code <= 'Z') || (code >= 'a' && code <= 'z');
            // A misplaced code is logged and skipped; the level can still be made.
            if ((isLetter || code == '?' || code == '-') && !Tiles.Contains(x, y))
                Refuse(fmt::format("the entry {} in row {} lies outside the board", code, y + 1));
            else if (code == '?') {
                // A cell may be drawn more than once when the row is repeated, but gets one
                // spawner.
                if (std::ranges::none_of(m_spawners, [=](const TileSpawner& each) { return each.X == x && each.Y == y; }))
                    m_spawners.push_back({x, y});
            } else if (code == '-') {
                m_portals.push_back({code, x, y});
            } else if (isLetter && code <= 'Z') {
                TilePortal& portal = GetPortal(code);
                portal.XFrom = x;
                portal.YFrom = y;
            } else if (isLetter) {
                TilePortal& portal = GetPortal(char(code - 'a' + 'A'));
                portal.XTo = x;
                portal.YTo = y;
            }
            // In "A..|?" the '|' sets the column back to 0, so the first cell is both the entry of
            // portal A and a spawner.
            x = code == '|' ? 0 : x + 1; // the row once more, for cells with several codes
        }
    }
    // Refuse returns false, so its negation logs the portal and removes it at once. The level goes
    // on without it.
    std::erase_if(m_portals, [this](const TilePortal& portal) {
        return portal.XFrom < 0 && !Refuse(fmt::format("portal {} has no entry", portal.Id));
    });
    // Waits until all rows are read, as a circle may run through several portals.
    for (const TilePortal& portal : m_portals)
        if (portal.XTo >= 0 && LeadsInCircle(portal))
            return Refuse(fmt::format("tiles would fall through portal {} for ever", portal.Id));
    return true;
}

// Whether new tiles fall into the cell from straight above: then none slides in from the sides.
bool BoardGenerator::IsFedFromAbove(int x, int y) const {
    // The walk starts at the cell itself, so a spawner right there counts. A static cell on the
    // way up cuts off whatever is above it.
    for (; Tiles.Contains(x, y) && !Has(Tiles.Get(x, y), Static); --y)
        if (std::ranges::any_of(m_spawners, [=](const TileSpawner& spawner) { return spawner.X == x && spawner.Y == y; }))
            return true;
    return false;
}

// Whether what comes out can get back to the entry, again and again.
bool BoardGenerator::LeadsInCircle(const TilePortal& portal) const {
    // Searches every cell that a tile can reach from the portal's end. With an entry at (2, 8) and
    // the end at (2, 0), straight falling is enough to close the circle. The marks in seen let the
    // search finish even if other portals form a circle of their own.
    Array2D<bool> seen(Tiles.Width(), Tiles.Height());
    std::vector<TileCoord> open{{portal.XTo, portal.YTo}};
    while (!open.empty()) {
        const auto [x, y] = open.back();
        open.pop_back();
        // Contains is asked first because seen and Tiles may be read only inside the board. This
        // also drops the negative coordinates that exits put on the list below.
        if (!Tiles.Contains(x, y) || seen.Get(x, y) || Has(Tiles.Get(x, y), Static))
            continue;
        if (x == portal.XFrom && y == portal.YFrom)
            return true;
        seen.Get(x, y) = true;
        open.push_back({x, y + 1});
        // Tiles may slide diagonally, one row down, but not into a column that is refilled from
        // above.
        for (const int side : {x - 1, x + 1})
            if (!IsFedFromAbove(side, y + 1))
                open.push_back({side, y + 1});
        for (const TilePortal& other : m_portals)
            if (other.XFrom == x && other.YFrom == y)
                open.push_back({other.XTo, other.YTo});
    }
    return false;
}

void BoardGenerator::AutoPopulateSpawners() {
    // Stops after the first row with an open cell. If row 0 is solid and row 1 has two open cells,
    // those two become the spawners, and a column that opens only further down gets none.
    for (int y = 0; y < Tiles.Height() && m_spawners.empty(); ++y)
        for (int x = 0; x < Tiles.Width(); ++x)
            if (!Has(Tiles.Get(x, y), Static))
                m_spawners.push_back({x, y});
}

// A layout that draws no exit gets one at the foot of every column.
void BoardGenerator::AutoPopulateExits() {
    // A single portal without a destination, drawn as '-' or as a capital without its small
    // letter, turns the automatic exits off for all columns.
    if (std::ranges::any_of(m_portals, [](const TilePortal& portal) { return portal.XTo < 0; }))
        return;
    for (int x = 0; x < Tiles.Width(); ++x) {
        int y = Tiles.Height() - 1;
        // The foot is the lowest cell that isn't static; y ends at -1 when the whole column is
        // static, and the column gets no exit.
        while (y >= 0 && Has(Tiles.Get(x, y), Static))
            --y;
        const auto startsHere = [=](const TilePortal& portal) { return portal.XFrom == x && portal.YFrom == y; };
        // A portal that starts at the foot already takes the tiles away, so an exit there would
        // compete with it.
        if (y >= 0 && std::ranges::none_of(m_portals, startsHere))
            m_portals.push_back({'X', x, y});
    }
}

void BoardGenerator::SetupOnBoardThreats() {
    // Layouts are loaded once for both passes below. A threat whose layout fails to load is left
    // out, and the level is made without it.
    std::vector<PlacedThreat> threats;
    for (const RecipeThreat& threat : m_recipe->m_threats)
        if (!threat.m_threatLayout.empty())
            if (std::optional<BoardDatabase::Layout> layout = BoardDatabase::LoadLevel(threat.m_threatLayout))
                threats.push_back({threat, std::move(*layout)});

    for (const PlacedThreat& placed : threats) {
        const TileType type = placed.m_threat.m_threatType;
        if (Has(type, BackgroundLayer) || type == TileType::YinYang)
            SetupBackground(placed);
        else if (Has(type, ForegroundLayer))
            SetupForeground(placed);
        else if (Has(type, UncoverLayer))
            SetupUncover(placed);
    }
    // Runs between the passes, while Tiles holds only walls and voids: pieces of the tile layer
    // would block the paths that it follows. Without a background threat the grid has no cells to
    // look at.
    if (Background.Size() > 0)
        RemoveUnreachableBackers();
    for (const PlacedThreat& placed : threats) {
        const TileType type = placed.m_threat.m_threatType;
        if (!Has(type, BackgroundLayer) && !Has(type, ForegroundLayer) && !Has(type, UncoverLayer))
            PopulateThreat(placed);
    }
}

// Calls place(x, y, character) for each cell under the threat's layout, which lies in the middle of the board. True when it
// placed something.
template <class Place>
bool BoardGenerator::PlaceThreat(const PlacedThreat& threat, Place&& place) {
    // Centres the layout: 5 columns on a board of 9 give (5 - 9) / 2 = -2, so column 0 lands on x
    // = 2. With 9 columns on a board of 5, left is 2 and the outer two on each side fall away. An
    // odd difference rounds towards zero: 4 on 9 leaves two free columns on the left and three on
    // the right.
    const int left = (threat.m_layout.Width() - Tiles.Width()) / 2;
    const int top = (threat.m_layout.Height() - Tiles.Height()) / 2;
    // Gathered with |= below, which calls place for every cell; a short-circuiting || would stop
    // placing after the first success.
    bool any = false;
    for (int row = 0; row < threat.m_layout.Height(); ++row)
        for (int column = 0; column < threat.m_layout.Width(); ++column)
            if (Tiles.Contains(column - left, row - top))
                any |= place(column - left, row - top, threat.m_layout.Rows[size_t(row)][size_t(column)]);
    return any;
}

// Gives a list such as "UN,T1,T3". Repeats are kept, so two threats of one kind are listed twice.
void BoardGenerator::AddComponent(std::string_view id) {
    if (id.empty())
        return;
    if (!LevelComponents.empty())
        LevelComponents += ',';
    LevelComponents += id;
}

void BoardGenerator::SetupBackground(const PlacedThreat& threat) {
    // The grid gets its size with the first background threat, so it stays empty in levels without
    // one.
    if (Background.Size() == 0) {
        Background.SetSize(Tiles.Width(), Tiles.Height(), TileType::None);
        BackgroundSourceData.SetSize(Tiles.Width(), Tiles.Height());
    }
    const TileType type = threat.m_threat.m_threatType;
    const bool any = PlaceThreat(threat, [&](int x, int y, char character) {
        const int slot = FindSlot(kBackgroundSlots, character);
        // A cell already taken is left alone: where layouts overlap, the threat earlier in the
        // recipe wins.
        if (slot < 0 || Background.Get(x, y) != TileType::None || Has(Tiles.Get(x, y), MasksBackground))
            return false;
        Background.Get(x, y) = GetBackgroundKind(type, slot);
        // Extra health goes into the stored character only: '2' with 1 extra is kept as '3', while
        // the kind was still chosen by '2'.
        BackgroundSourceData.Get(x, y) = char(character + threat.m_threat.m_extraHealth);
        return true;
    });
    if (any)
        AddComponent(BoardGeneratorData::ObjectiveTypes->FindObjectiveID(type));
}

void BoardGenerator::SetupForeground(const PlacedThreat& threat) {
    if (Foreground.Size() == 0) {
        Foreground.SetSize(Tiles.Width(), Tiles.Height(), TileType::None);
        ForegroundSourceData.SetSize(Tiles.Width(), Tiles.Height());
    }
    const TileType type = threat.m_threat.m_threatType;
    const bool any = PlaceThreat(threat, [&](int x, int y, char character) {
        if (Foreground.Get(x, y) != TileType::None || Has(Tiles.Get(x, y), MasksBackground))
            return false;
        // '0' belongs to no slot, so it has to be handled before the slot check sends it away. It
        // marks the tile layer and doesn't count as a piece.
        if (character == '0')
            TilesSourceData.Get(x, y) = character;
        if (FindSlot(kForegroundSlots, character) < 0)
            return false;
        Foreground.Get(x, y) = type;
        ForegroundSourceData.Get(x, y) = character;
        return true;
    });
    if (any)
        AddComponent(BoardGeneratorData::ObjectiveTypes->FindObjectiveID(type));
}

bool BoardGenerator::IsFree(int x, int y, int size) const {
    // Runs through the square row by row: for size 2, i = 3 is the cell at x + 1, y + 1. A square
    // that sticks out over the edge is not free.
    for (int i = 0; i < size * size; ++i) {
        const int cellX = x + i % size, cellY = y + i / size;
        if (!Tiles.Contains(cellX, cellY) || Tiles.Get(cellX, cellY) != TileType::None)
            return false;
    }
    return true;
}

void BoardGenerator::SetupUncover(const PlacedThreat& threat) {
    constexpr TileType kKinds[] = {TileType::Uncover, TileType::Uncover2x2, TileType::Uncover3x3};
    const bool any = PlaceThreat(threat, [&](int x, int y, char character) {
        // The digit is the side of the square, and the cell its top left corner. A space or a
        // letter gives a number outside 1 to 3 and places nothing.
        const int size = character - '0';
        if (size < 1 || size > 3 || !IsFree(x, y, size))
            return false;
        Uncover.push_back({x, y, kKinds[size - 1]});
        return true;
    });
    if (any)
        AddComponent("UN");
}

void BoardGenerator::PopulateThreat(const PlacedThreat& threat) {
    const bool any = PlaceThreat(threat, [&](int x, int y, char character) {
        // Walls, voids and pieces of earlier threats keep their cells.
        if (Tiles.Get(x, y) != TileType::None)
            return false;
        if (character == '0')
            TilesSourceData.Get(x, y) = character;
        const int slot = FindSlot(kTileSlots, character);
        // The test for a negative slot protects GetTileKind, which would otherwise read in front
        // of its tables.
        const TileType type = slot < 0 ? TileType::None : GetTileKind(threat.m_threat.m_threatType, slot);
        const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(type);
        if (!properties)
            return false;
        if (properties->m_shape == TileShape::Square2x2) {
            // Tested before any of the four cells is written, so a piece that doesn't fit leaves
            // no trace.
            if (!IsFree(x, y, 2))
                return false;
            // The other three cells are marked as taken, so that later characters and later
            // threats pass over them.
            Tiles.Get(x + 1, y) = Tiles.Get(x, y + 1) = Tiles.Get(x + 1, y + 1) = TileType::OccupiedByShape;
        }
        Tiles.Get(x, y) = type;
        TilesSourceData.Get(x, y) = character;
        return true;
    });
    if (any)
        AddComponent(BoardGeneratorData::ObjectiveTypes->FindObjectiveID(threat.m_threat.m_threatType));
}

// A backer goes where no tile can fall, unless the cell rests on solid ground: tiles that start there stay there.
void BoardGenerator::RemoveUnreachableBackers() {
    // Marks the cells that new tiles can reach. It starts from the spawners and from the far ends
    // of the portals, which count as supplied without a check of their entries.
    Array2D<bool> refills(Tiles.Width(), Tiles.Height());
    for (const TileSpawner& spawner : m_spawners)
        refills.Set(spawner.X, spawner.Y, true);
    for (const TilePortal& portal : m_portals)
        refills.Set(portal.XTo, portal.YTo, true);
    // What lies outside the board is ground too, but a portal entry that leads on is not, since
    // tiles would drop through it.
    const auto isGround = [this](int x, int y) {
        const auto leadsOn = [=](const TilePortal& portal) { return portal.XFrom == x && portal.YFrom == y && portal.XTo >= 0; };
        if (std::ranges::any_of(m_portals, leadsOn))
            return false;
        return !Tiles.Contains(x, y) || Has(Tiles.Get(x, y), Static);
    };
    // One sweep from the top is enough, because marks spread only to the row below: when a row is
    // read, its marks are complete.
    for (int y = 0; y < Tiles.Height(); ++y)
        for (int x = 0; x < Tiles.Width(); ++x) {
            // All three cells below must be ground, or the tile could slide away. Under the bottom
            // row all three are outside the board, so backers there stay.
            const bool isPile = isGround(x - 1, y + 1) && isGround(x, y + 1) && isGround(x + 1, y + 1);
            if (!refills.Get(x, y) && !isPile && Has(Background.Get(x, y), ForegroundMatchReducesHealth))
                Background.Get(x, y) = TileType::None;
            // Spreads straight down and to both sides, into empty cells only; a wall or void stops
            // it.
            for (int side = -1; side <= 1 && refills.Get(x, y); ++side)
                if (Tiles.SafeGet(x + side, y + 1) == TileType::None)
                    refills.Set(x + side, y + 1, true);
        }
}

void BoardGenerator::SetupColourDistribution() {
    // Seeding here, before any draw, makes the choice of colours repeatable for a recipe.
    BoardProperties::Randomiser = SeededRandom(m_recipe->m_randSeed);
    ColourDistribution& colours = BoardProperties::ColourDistribution = {};
    // A list given by the source replaces the recipe's choice entirely, and ChooseColours isn't
    // called.
    if (m_generatorRecipe.m_colourDistribution.empty())
        colours.ChooseColours(BoardProperties::Randomiser, m_recipe->m_noofColours, m_recipe->m_colourIndices,
                              m_recipe->m_colourDistribution, m_recipe->m_colourDistributionMax);
    else
        colours.m_colours = m_generatorRecipe.m_colourDistribution;
    // Slots with a chance of 0 are listed as well.
    for (const ColourDistributionElement& slot : colours.m_colours)
        AddComponent(fmt::format("T{}", int(slot.m_colour)));
}

bool BoardGenerator::SetupObjectives() {
    const auto comes = [](const ColourDistributionElement& slot) { return slot.m_chance > 0; };
    // Only slots that can come up count: chances of 50, 50 and 0 pass, 100 and 0 don't. This holds
    // for a given objective set too, as it is checked first.
    if (std::ranges::count_if(BoardProperties::ColourDistribution.m_colours, comes) < 2)
        return Refuse("with less than two colours everything would match for ever");
    // A given set is taken as it is, without the checks below. Otherwise this clears the set of
    // the previous level, so none is left behind if the new one is refused.
    ObjectiveSet = m_generatorRecipe.m_objectiveSet;
    if (ObjectiveSet)
        return true;
    auto objectives = std::make_shared<game::ObjectiveSet>();
    // Both calls get the generator itself, so the layers, spawners and colours must be finished by
    // now.
    objectives->ChooseObjectives(BoardProperties::ColourDistribution, *this, *BoardGeneratorData::ObjectiveTypes);
    objectives->ChooseThreatSpawns(BoardProperties::ColourDistribution, *this);
    if (objectives->Objectives.empty())
        return Refuse("it asks for nothing");
    if (objectives->NoofMoves < 1)
        return Refuse("it gives no moves");
    // Stored only once it has passed both checks.
    ObjectiveSet = std::move(objectives);
    return true;
}

} // namespace game
