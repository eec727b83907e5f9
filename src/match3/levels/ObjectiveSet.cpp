/*
 * Decides what a level asks for, how many moves it gives and how fast threats arrive.
 * ChooseObjectives draws the objectives at random or reads them from the recipe; either way they
 * land in Objectives, and an Effort comes back from which NoofMoves is reckoned. GroupByStars then
 * copies them into StarObjectives, which the analytics and GetDressBoosters read.
 * ChooseThreatSpawns comes after ChooseObjectives, as it needs both Objectives and NoofMoves. The
 * lists are only added to, so a set serves one level.
 */
#include "match3/levels/ObjectiveSet.h"

#include "engine/core/Log.h"
#include "framework/NumberText.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/ObjectiveTypes.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace game {

namespace {

constexpr int kMostPieces = 9999; // that an objective may ask for

// The order matters: CountTilesOfType picks the layer by the first entry, and DrawObjectives takes
// the first three on their own.
constexpr TileType kBackers[] = {TileType::Backer, TileType::Backer2, TileType::Backer3, TileType::HealthBacker};
constexpr TileType kBlockers[] = {TileType::Blocker1, TileType::Blocker2, TileType::Blocker3};
constexpr TileType kStaticBlockers[] = {TileType::StaticBlocker1, TileType::StaticBlocker2, TileType::StaticBlocker3,
                                        TileType::HealthStaticBlocker};
constexpr TileType kColourBlockers[] = {TileType::ColourBlocker1, TileType::ColourBlocker2, TileType::ColourBlocker3};

// Objectives in levels that name none, by stars.
constexpr PoolStarObjective kDefaultGroups[] = {{2, 0}, {1, 0}, {1, 0}};
// The span may point into the recipe, so it must not outlive it.
std::span<const PoolStarObjective> GetStarGroups(const RecipePool::Recipe& recipe) {
    if (recipe.m_objectives.empty())
        return kDefaultGroups;
    return recipe.m_objectives;
}

// Gives an empty entry for a type that the table lacks, so callers can read its fields without a
// test for null.
const TileProperties& GetProperties(TileType type) {
    static const TileProperties none;
    const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(type);
    return properties ? *properties : none;
}

std::string GetColourID(TileColour colour) {
    return fmt::format("T{}", int(colour));
}
// Takes "T1" to "T9" only. In a recipe's text the digit is a slot of the level's colours; in a
// finished objective it is the colour itself.
bool IsColourID(std::string_view id) {
    return id.size() == 2 && id[0] == 'T' && id[1] >= '1' && id[1] <= '9';
}

float GetMoves(int count, TileType type) {
    return float(count) * GetProperties(type).m_movesPerObjective;
}

// What lies on the board of some kinds, and the moves that it takes.
struct Found {
    int m_count = 0;
    int m_moves = 0;
};
// Adds up the fractions of all kinds before cutting to whole moves. Two kinds of 1.5 moves each
// give 3 here, but 1 + 1 = 2 in FindEach.
Found FindTogether(const BoardGenerator& generator, std::span<const TileType> types) {
    int count = 0;
    float moves = 0;
    for (const TileType type : types) {
        const int ofType = ObjectiveSet::CountTilesOfType(generator, {&type, 1});
        count += ofType;
        moves += GetMoves(ofType, type);
    }
    return {count, int(moves)};
}
// Counts each kind in its own layer, so the list may mix background, foreground and board kinds.
Found FindEach(const BoardGenerator& generator, std::span<const TileType> types) {
    Found all;
    for (const TileType type : types) {
        const Found found = FindTogether(generator, {&type, 1});
        all.m_count += found.m_count;
        all.m_moves += found.m_moves;
    }
    return all;
}

// For an objective that asks for all that the board has.
Found FindAll(const BoardGenerator& generator, std::string_view id, const ObjectiveType& type) {
    if (id == "BK")
        return FindTogether(generator, kBackers);
    if (id == "BS")
        return FindTogether(generator, kStaticBlockers);
    if (id == "BC")
        return FindTogether(generator, kColourBlockers);
    // Carpet is asked for where there is none yet: 60 board tiles with 12 carpets give a count of
    // 48.
    if (id == "CA") {
        constexpr TileType kCarpet[] = {TileType::Carpet};
        const int count = ObjectiveSet::CountBoardTiles(generator) - ObjectiveSet::CountTilesOfType(generator, kCarpet);
        return {count, int(GetMoves(count, TileType::Carpet))};
    }
    // Each piece is cut to whole moves by itself, so one that takes 2.7 moves adds 2.
    if (id == "UN") {
        Found pieces{.m_count = int(generator.Uncover.size())};
        for (const BoardGenerator::UncoverReference& piece : generator.Uncover)
            pieces.m_moves += int(GetMoves(1, piece.m_type));
        return pieces;
    }
    // Counted in pairs, with an odd one left out: 7 tiles give 3. The moves are also reckoned for
    // each pair.
    if (id == "YY") {
        constexpr TileType kYinYang[] = {TileType::YinYang};
        const int pairs = ObjectiveSet::CountTilesOfType(generator, kYinYang) / 2;
        return {pairs, int(GetMoves(pairs, TileType::YinYang))};
    }
    return FindEach(generator, type.m_suitableTileTypes);
}

// The kinds that a level with these threats asks for.
std::vector<TileType> GetThreatObjectives(const RecipePool::Recipe& recipe) {
    // Both directions of line bomb, and the click variants, fold into the one kind that
    // GetThreatObjectiveID knows. Repeats are kept, so two threats of the same kind make two
    // objectives.
    std::vector<TileType> kinds;
    for (const RecipeThreat& threat : recipe.m_threats)
        switch (threat.m_threatType) {
        case TileType::HorizontalLineBomb:
        case TileType::VerticalLineBomb:
        case TileType::ClickHorizontalLineBomb:
        case TileType::ClickVerticalLineBomb:
            kinds.push_back(TileType::HorizontalLineBomb);
            break;
        case TileType::SquareBomb:
        case TileType::ClickSquareBomb:
            kinds.push_back(TileType::SquareBomb);
            break;
        case TileType::ColourBomb:
        case TileType::ClickColourBomb:
            kinds.push_back(TileType::ColourBomb);
            break;
        case TileType::Weight:
        case TileType::Big2x2Bomb:
            kinds.push_back(threat.m_threatType);
            break;
        default:
            break;
        }
    return kinds;
}
const char* GetThreatObjectiveID(TileType kind) {
    switch (kind) {
    case TileType::HorizontalLineBomb:
        return "LB";
    case TileType::SquareBomb:
        return "XB";
    case TileType::ColourBomb:
        return "CB";
    case TileType::Weight:
        return "WS";
    // Of the kinds that GetThreatObjectives returns, only Big2x2Bomb comes here.
    default:
        return "2B";
    }
}

ColourVarianceEntry DrawVariance(const RecipePool& pool, SeededRandom& random) {
    const TileProperties& tile = GetProperties(TileType::Tile);
    // A pool without variances falls back on the range of the plain tile and leaves the multiplier
    // at 1.
    if (pool.m_colourVariances.empty())
        return {.m_minVariance = tile.m_minVariance, .m_maxVariance = tile.m_maxVariance, .m_distributionMultiplier = 1};
    float sum = 0;
    for (const ColourVarianceEntry& entry : pool.m_colourVariances)
        sum += entry.m_probability;
    // The probabilities are weights and needn't add up to 1. With weights 1 and 3, a draw of 0.5
    // gives 2: the first total of 1 is not above it, the second of 4 is.
    const float drawn = sum * float(random.NextDouble());
    float total = 0;
    for (const ColourVarianceEntry& entry : pool.m_colourVariances)
        if ((total += entry.m_probability) > drawn)
            return entry;
    // Reached when rounding leaves the total just short, or when all weights are 0.
    return pool.m_colourVariances.back();
}

// The most frequent colour first, the others by their slots.
std::vector<TileColour> GetColourOrder(const ColourDistribution& colours) {
    const auto& slots = colours.m_colours;
    // The first of equal chances wins. The level must have a colour, as the result is
    // dereferenced.
    const auto highest =
        std::max_element(slots.begin(), slots.end(), [](const auto& a, const auto& b) { return a.m_chance < b.m_chance; });
    std::vector<TileColour> order{highest->m_colour};
    for (auto slot = slots.begin(); slot != slots.end(); ++slot)
        if (slot != highest)
            order.push_back(slot->m_colour);
    return order;
}

// In random order; the first ones come twice.
std::vector<TileColour> DrawColours(const std::vector<TileColour>& order, int count, int twice, SeededRandom& random) {
    std::vector<TileColour> drawn;
    for (int i = 0; i < count; ++i) {
        // With colours A, B, C, a count of 5 and twice 2, the indices are 0, 0, 1, 1, 2, which
        // gives A A B B C.
        const TileColour colour = order[size_t(i < 2 * twice ? i / 2 : i - twice)];
        // With an exclusive bound, as in DrawCount, a new colour goes in before the last one. The
        // most frequent colour, taken first, so stays at the back, where DrawObjectives begins.
        drawn.insert(drawn.begin() + random.Next(int(drawn.size())), colour);
    }
    return drawn;
}

// By how much less of the next colour is asked for.
float DrawShrink(const RecipePool& pool, SeededRandom& random) {
    // Both bounds must be above 0, or the range is 1.5 to 2.
    const bool hasRange = pool.m_colourVarianceIncreaseMin > 0 && pool.m_colourVarianceIncreaseMax > 0;
    const float least = hasRange ? pool.m_colourVarianceIncreaseMin : 1.5f;
    const float most = hasRange ? pool.m_colourVarianceIncreaseMax : 2;
    return least + (most - least) * float(random.NextDouble());
}

int DrawCount(SeededRandom& random, int least, int most) {
    // Both ends can be drawn; the 1 is added because the upper bound of Next is exclusive.
    return random.Next(least, most + 1);
}
// The result stays from 1 to kMostPieces, so a colour is still asked for however small the scale
// has become.
int ScaleCount(int count, float scale) {
    return int(std::clamp(std::nearbyint(float(count) * scale), 1.0f, float(kMostPieces))); // halves go to the even number
}

} // namespace

// The types must not be empty and must share a layer: only the layer of the first one is searched,
// so a type from another layer would add nothing.
int ObjectiveSet::CountTilesOfType(const BoardGenerator& generator, std::span<const TileType> types) {
    const TileProperties& first = GetProperties(types[0]);
    const Array2D<TileType>& layer = first.HasProperty(TileProperty::BackgroundLayer)   ? generator.Background
                                     : first.HasProperty(TileProperty::ForegroundLayer) ? generator.Foreground
                                                                                        : generator.Tiles;
    return int(std::count_if(layer.begin(), layer.end(), [types](TileType type) { return std::ranges::count(types, type) > 0; }));
}

// Open cells, of type None, count as board because colours fill them later. A type that the table
// lacks doesn't count.
int ObjectiveSet::CountBoardTiles(const BoardGenerator& generator) {
    return int(std::count_if(generator.Tiles.begin(), generator.Tiles.end(), [](TileType type) {
        const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(type);
        return type == TileType::None || (properties && !properties->HasProperty(TileProperty::NotPartOfBoard));
    }));
}

void ObjectiveSet::ChooseObjectives(ColourDistribution& colours, const BoardGenerator& generator, const ObjectiveTypes& types) {
    const RecipePool::Recipe& recipe = *generator.Recipe();
    // Objectives written in the recipe take the place of drawn ones.
    const Effort effort =
        recipe.m_detailedObjectives.empty() ? DrawObjectives(colours, generator) : ReadObjectives(colours, generator, types);
    const float movesPerTile = GetProperties(TileType::Tile).m_movesPerObjective;
    // Each colour after the first takes a tenth off the moves. Three colours with 60 tiles in all,
    // at 0.4 moves a tile, give 0.8 * 60 * 0.4 = 19.2, rounded up to 20.
    const float colourMoves = (1 - 0.1f * float(effort.m_colours - 1)) * float(effort.m_colourTiles) * movesPerTile;
    // Fewer colours give fewer moves: five give the full base, four give 0.8 of it, so a base of
    // 11 adds 8.8, rounded up to 9.
    const float boardMoves = float(colours.m_colours.size()) * 0.2f * float(generator.BaseMoves());
    NoofMoves = effort.m_otherMoves + int(std::ceil(colourMoves)) + int(std::ceil(boardMoves));
    // Replaces the whole sum; 0 means that the recipe sets no number. It has to be settled before
    // ChooseThreatSpawns divides by the moves.
    if (recipe.m_overrideMoves != 0)
        NoofMoves = recipe.m_overrideMoves;
    if (!recipe.m_starScoreValues.empty()) {
        LevelIDForScoring = recipe.m_levelIDForScoring;
        StarScoreValues = recipe.m_starScoreValues;
    }
    // Comes last because the groups copy the objectives.
    GroupByStars(GetStarGroups(recipe));
}

// All chance comes from the shared Randomiser, so the order of the draws is part of what a seed
// means: moving or adding one changes the level.
ObjectiveSet::Effort ObjectiveSet::DrawObjectives(ColourDistribution& colours, const BoardGenerator& generator) {
    SeededRandom& random = BoardProperties::Randomiser;
    const RecipePool::Recipe& recipe = *generator.Recipe();
    const RecipePool& pool = *generator.RecipePool();
    int wanted = 0;
    for (const PoolStarObjective& group : GetStarGroups(recipe))
        wanted += group.m_noofSubObjectives;

    const int backers = CountTilesOfType(generator, kBackers);
    const std::vector<TileType> threats = GetThreatObjectives(recipe);
    // All backers together make one objective, while each threat makes its own.
    const int others = int(threats.size()) + (backers > 0);
    const int colourCount = int(colours.m_colours.size());
    // No colour is asked for more than twice.
    const int colourObjectives = std::clamp(wanted - others, 0, 2 * colourCount);
    // Asks for less when colours can't fill the gap: 10 wanted with 1 other and 3 colours gives 6
    // + 1 = 7.
    wanted = std::min(wanted, colourObjectives + others);

    const ColourVarianceEntry variance = DrawVariance(pool, random);
    const std::vector<TileColour> order = GetColourOrder(colours);
    // Five objectives over three colours leave two colours that come twice, and so 5 - 2 = 3
    // different ones.
    const int twice = std::max(colourObjectives - colourCount, 0);
    std::vector<TileColour> drawn = DrawColours(order, colourObjectives, twice, random);
    Effort effort{.m_colours = colourObjectives - twice};
    // These are the same colours that DrawColours took from the front of the order. They are made
    // more frequent only now, after the order was read from the old chances.
    for (int i = 0; i < effort.m_colours; ++i)
        colours.IncreaseDistribution(order[size_t(i)], variance.m_distributionMultiplier);

    float scale = 1;
    // From the last to the first: the colour that is asked for most comes last of the colours.
    for (int i = wanted - 1; i >= 0; --i) {
        Objective objective;
        // Backers take the last place, which is never a colour's, since they are counted among the
        // others.
        if (backers > 0 && i == wanted - 1) {
            objective = {.m_objectiveType = "BK", .m_count = backers};
            effort.m_otherMoves += FindTogether(generator, std::span(kBackers).first(3)).m_moves;
        } else if (i < colourObjectives) {
            // The range shrinks with the scale: 20 to 30 at a scale of 0.5 becomes 10 to 15.
            const int count =
                DrawCount(random, ScaleCount(variance.m_minVariance, scale), ScaleCount(variance.m_maxVariance, scale));
            objective = {.m_objectiveType = GetColourID(drawn.back()), .m_count = count};
            // There is one drawn colour for each index below colourObjectives, so the list can't
            // run out.
            drawn.pop_back();
            effort.m_colourTiles += count;
            // The divisor grows with every colour: after shrinks of 2 and 1.5 the scale is 1 / 3.
            scale /= DrawShrink(pool, random);
        } else {
            // The index stays in range because wanted is at most colourObjectives + others, and
            // any backers hold the last place.
            const TileType kind = threats[size_t(i - colourObjectives)];
            const TileProperties& properties = GetProperties(kind);
            const int count = DrawCount(random, properties.m_minVariance, properties.m_maxVariance);
            objective = {.m_objectiveType = GetThreatObjectiveID(kind), .m_count = count};
            effort.m_otherMoves += int(GetMoves(count, kind));
        }
        // Put in front as the loop runs backwards, so the list ends up as colours, threats,
        // backers.
        Objectives.insert(Objectives.begin(), std::move(objective));
    }
    return effort;
}

// Reads entries such as "T2:30". An entry that can't be used is logged and left out, and the rest
// still count.
ObjectiveSet::Effort ObjectiveSet::ReadObjectives(const ColourDistribution& colours, const BoardGenerator& generator,
                                                  const ObjectiveTypes& types) {
    Effort effort;
    uint32_t colourBits = 0;
    for (const std::string_view entry : Split(generator.Recipe()->m_detailedObjectives)) {
        // Without a colon the whole entry is the id and the count is empty; the clamping keeps
        // substr within the text.
        const size_t colon = std::min(entry.find(':'), entry.size());
        std::string id(Trim(entry.substr(0, colon)));
        const std::string_view countText = Trim(entry.substr(std::min(colon + 1, entry.size())));
        const bool isColour = IsColourID(id);
        // The digit is a slot and is replaced by the colour there: "T2" becomes "T5" if the second
        // colour is 5. A slot past the end takes the last colour.
        if (isColour)
            id = GetColourID(colours.m_colours[std::min(size_t(id[1] - '1'), colours.m_colours.size() - 1)].m_colour);
        else if (id == "SP")
            id = "SA";

        const ObjectiveType* const type = types.FindObjectiveType(id);
        // Both "*" and "0" ask for all that the board has.
        const bool wantsAll = countText == "*" || countText == "0";
        Found found;
        if (type && wantsAll)
            found = FindAll(generator, id, *type);
        else if (type)
            found.m_count = ParseInt(countText).value_or(0);
        // An unknown id ends here too, as its count is still 0, so type is not null below. Leaving
        // an entry out moves the later ones up into earlier star groups.
        if (found.m_count < 1 || found.m_count > kMostPieces) {
            engine::LogError(fmt::format("Level {} can't ask for \"{}\"", generator.GetBoardID(), entry));
            continue;
        }
        if (isColour) {
            effort.m_colourTiles += found.m_count;
            // One bit for each colour, so a colour that is asked for twice counts once: T1, T1 and
            // T4 make two colours.
            colourBits |= 1u << (id[1] - '0');
        } else if (!wantsAll && !type->m_suitableTileTypes.empty()) {
            // Only the first suitable kind sets the price in moves, even where several kinds
            // count.
            found.m_moves = int(GetMoves(found.m_count, type->m_suitableTileTypes[0]));
        }
        effort.m_otherMoves += found.m_moves;
        Objectives.push_back({.m_objectiveType = id, .m_count = found.m_count});
    }
    effort.m_colours = std::popcount(colourBits);
    return effort;
}

// Deals the objectives out in order. Three objectives over groups of 2, 2 and 1 give 2, 1 and 0; a
// group can thus be empty, and objectives beyond the last group belong to none.
void ObjectiveSet::GroupByStars(std::span<const PoolStarObjective> groups) {
    auto next = Objectives.begin();
    for (const PoolStarObjective& group : groups) {
        const auto end = next + std::min<ptrdiff_t>(group.m_noofSubObjectives, Objectives.end() - next);
        StarObjectives.push_back({.m_objectives = {next, end}, .m_noofStars = group.m_noofStars});
        next = end;
    }
}

// Makes up for what the layout lacks: threats that are asked for, or that have a rate, are handed
// to the colour distribution to arrive during play.
void ObjectiveSet::ChooseThreatSpawns(ColourDistribution& colours, const BoardGenerator& generator) const {
    for (const RecipeThreat& threat : generator.Recipe()->m_threats) {
        const TileType kind = threat.m_threatType;
        std::span<const TileType> kinds(&kind, 1);
        const Objective* objective = nullptr;
        switch (kind) {
        case TileType::Weight:
            objective = FindObjective("WS");
            break;
        case TileType::Blocker1:
        case TileType::Blocker2:
        case TileType::Blocker3:
            // One objective covers all three kinds of blocker, so those on the board are counted
            // together.
            objective = FindObjective("BL");
            kinds = kBlockers;
            break;
        case TileType::Balloon:
            objective = FindObjective("BA");
            break;
        // A box has no objective to look for and is let through even without a rate.
        case TileType::Box:
            break;
        default:
            continue;
        }
        if (!objective && threat.m_spawnRate <= 0 && kind != TileType::Box)
            continue;

        const TileProperties& properties = GetProperties(kind);
        // Without an objective the number is drawn from the range of the kind, which uses up a
        // number of the Randomiser.
        const int wanted = objective ? objective->m_count
                                     : DrawCount(BoardProperties::Randomiser, properties.m_minVariance, properties.m_maxVariance);
        // If 10 are wanted and 4 lie on the board, 6 are missing. An objective that the board
        // already meets needs no spawns.
        const int missing = wanted - CountTilesOfType(generator, kinds);
        if (objective && missing <= 0)
            continue;
        float rate = threat.m_spawnRate;
        if (rate == 0) {
            // The last ones come early enough to be dealt with.
            const int moves = NoofMoves - int(std::ceil(properties.m_movesPerObjective));
            // Spreads the missing ones over the moves: 6 missing, 25 moves and 4.5 moves for each
            // give 6 / (25 - 5) = 0.3. With no moves left to spread over, the rate is 1.
            rate = moves > 0 ? float(missing) / float(moves) : 1;
        }
        colours.AddThreat(threat, missing, rate, objective != nullptr);
    }
}

// Finds the first one with the id, or null. The pointer holds only until Objectives changes.
const ObjectiveSet::Objective* ObjectiveSet::FindObjective(std::string_view id) const {
    const auto found =
        std::find_if(Objectives.begin(), Objectives.end(), [id](const Objective& each) { return each.m_objectiveType == id; });
    return found == Objectives.end() ? nullptr : &*found;
}

// Looks at the first star group only and takes T1 to T7. Each colour goes in at the front, so the
// order is reversed: in drawn objectives the colour asked for most, last among the colours, comes
// first here.
std::vector<TileColour> ObjectiveSet::GetDressBoosters() const {
    std::vector<TileColour> colours;
    if (StarObjectives.empty())
        return colours;
    for (const Objective& objective : StarObjectives[0].m_objectives)
        if (IsColourID(objective.m_objectiveType) && objective.m_objectiveType[1] <= '7')
            colours.insert(colours.begin(), TileColour(objective.m_objectiveType[1] - '0'));
    return colours;
}

// Numbers the objectives from 1. It needs GroupByStars to have run, as at(0) throws when there is
// no group.
void ObjectiveSet::AddStartAnalytics(LevelReport& report) const {
    int number = 0;
    for (const Objective& objective : StarObjectives.at(0).m_objectives) {
        ++number;
        report.Add(fmt::format("obj{}Type", number), objective.m_objectiveType);
        report.Add(fmt::format("obj{}Req", number), objective.m_count);
    }
}

void ObjectiveSet::AddEndAnalytics(LevelReport& report, const ObjectiveResults& results) const {
    AddStartAnalytics(report);
    const std::vector<Objective>& objectives = StarObjectives.at(0).m_objectives;
    // Achieved is what was asked less what remains: 30 asked with 12 remaining gives 18. An
    // objective without a result is reported as -1, apart from a true 0. Remaining has to follow
    // the order of the first star group.
    for (size_t i = 0; i < objectives.size(); ++i)
        report.Add(fmt::format("obj{}Ach", i + 1),
                   i < results.Remaining.size() ? objectives[i].m_count - results.Remaining[i] : -1);
    for (size_t i = 0; i < StarScoreValues.size(); ++i)
        report.Add(fmt::format("star{}Threshold", i + 1), StarScoreValues[i]);
    report.Add("score", results.TotalScore);
    report.Add("starsAch", results.FilledStars);
}

} // namespace game
