/*
 * Turns the XML of a level pool into recipes and shares the loaded pools. The pool's own
 * attributes are read first, because its recipes fall back on them, and within a recipe the child
 * elements are read before the objectives are counted. The readers don't stop at a bad value: they
 * mark the node as malformed and go on, and the document is judged once at the end. Pools in use
 * are found again through weak pointers, so the cache itself keeps none of them alive.
 */
#include "match3/levels/RecipePool.h"

#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "framework/BundleFiles.h"
#include "framework/NumberText.h"
#include "saves/XmlReader.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>

namespace game {

namespace {

constexpr int kMostObjectives = 20; // of a level

std::vector<float> ReadFloats(XmlReaderNode node, std::string_view attribute) {
    const std::string text = node.GetAttributeString(attribute);
    std::vector<float> numbers;
    // A part that is no number becomes 0 and keeps its place, so the later numbers still belong to
    // the right colours. Unlike in ReadInts, the pool stays valid.
    for (const std::string_view part : Split(text))
        numbers.push_back(ParseFloat(part).value_or(0));
    return numbers;
}

// Where a wrong number would give another level, the pool counts as malformed.
std::vector<int> ReadInts(XmlReaderNode node, std::string_view attribute) {
    const std::string text = node.GetAttributeString(attribute);
    std::vector<int> numbers;
    for (const std::string_view part : Split(text)) {
        const std::optional<int32_t> number = ParseInt(part);
        if (!number)
            node.MarkMalformed(fmt::format("\"{}\" of {} is no whole number", part, attribute));
        numbers.push_back(number.value_or(0));
    }
    return numbers;
}

bool ReadColourVariance(XmlReaderNode node, ColourVarianceEntry& entry) {
    entry = {.m_probability = node.GetAttributeFloat("prob", 0),
             .m_minVariance = node.GetAttributeInt("min", 0),
             .m_maxVariance = node.GetAttributeInt("max", 0),
             .m_distributionMultiplier = node.GetAttributeFloat("dist", 0)};
    return true;
}

bool ReadThreat(XmlReaderNode node, RecipeThreat& threat) {
    threat = {.m_threatType = ParseEnum<TileType>(node.GetAttributeString("type")),
              .m_threatLayout = node.GetAttributeString("layout"),
              .m_spawnRate = node.GetAttributeFloat("spawnrate", 0),
              .m_spawnHealth = node.GetAttributeInt("spawnHealth", 0),
              .m_spawnMax = node.GetAttributeInt("spawnMax", 0),
              .m_spawnRateTurnFraction = node.GetAttributeFloat("spawnrateTurn", 0)};
    // The type has to lie from Tile up to, but not including, Noof.
    if (threat.m_threatType < TileType::Tile || threat.m_threatType >= TileType::Noof)
        node.MarkMalformed("there is no such threat");
    // A backer of several layers is the plain one with more health.
    if (threat.m_threatType == TileType::Backer2 || threat.m_threatType == TileType::Backer3) {
        // Backer2 becomes a Backer with 1 extra health and Backer3 one with 2, so the type stored
        // here is never one of those two.
        threat.m_extraHealth = threat.m_threatType == TileType::Backer2 ? 1 : 2;
        threat.m_threatType = TileType::Backer;
    }
    return true;
}

void ReadColours(XmlReaderNode node, RecipePool::Recipe& recipe) {
    recipe.m_colourRecommendation = node.GetAttributeInt("colourRecommendation", 0);
    recipe.m_colourDistribution = ReadFloats(node, "distrib");
    // As many chances as are listed, so many colours: this replaces the count that ReadRecipe took
    // from the recipe's own attribute, which therefore has to be read earlier.
    if (!recipe.m_colourDistribution.empty())
        recipe.m_noofColours = int(recipe.m_colourDistribution.size());
    recipe.m_colourDistributionMax = ReadFloats(node, "max");
    recipe.m_colourIndices = ReadInts(node, "indices");
    // An index outside 1 to 7 becomes 1 without a complaint. That includes the 0 that ReadInts
    // leaves for a part it can't read, though there the pool is malformed anyway.
    for (int& index : recipe.m_colourIndices)
        index = index < 1 || index > 7 ? 1 : index;
    if (!recipe.m_colourIndices.empty()) {
        // The shorter list decides: 4 chances with 3 indices make 3 colours, and 3 indices without
        // any chances make 3 as well.
        const size_t chances = recipe.m_colourDistribution.size();
        recipe.m_noofColours = int(chances ? std::min(chances, recipe.m_colourIndices.size()) : recipe.m_colourIndices.size());
    }
}

// Pairs of digits: so many objectives for so many stars. They all go into one group.
PoolStarObjective ReadStarGroup(XmlReaderNode node, std::string code, std::string_view pool) {
    PoolStarObjective group;
    // Other characters are dropped and logged, but the recipe is still read from the digits that
    // remain.
    if (std::erase_if(code, [](char each) { return each < '0' || each > '9'; }))
        engine::LogError(fmt::format("LevelPools/{}.XML: obj=\"{}\" takes digits alone", pool, node.GetAttributeString("obj")));
    // "3121" gives 3 + 2 = 5 objectives for 1 + 1 = 2 stars. A last digit without a partner is
    // ignored.
    for (size_t i = 0; i + 1 < code.size(); i += 2) {
        group.m_noofSubObjectives += code[i] - '0';
        group.m_noofStars += code[i + 1] - '0';
    }
    if (group.m_noofSubObjectives > kMostObjectives)
        node.MarkMalformed("there are too many objectives");
    // A group is worth at least one star, also when the code has no pair at all.
    if (group.m_noofStars == 0)
        group.m_noofStars = 1;
    return group;
}

// Objectives that are spelled out take precedence over the "obj" attribute: two of them give "21",
// two objectives for one star. With neither, "31" asks for three objectives for one star.
std::string GetStarCode(XmlReaderNode node, const RecipePool::Recipe& recipe) {
    if (!recipe.m_detailedObjectives.empty())
        return fmt::format("{}1", Split(recipe.m_detailedObjectives).size());
    const std::string code = node.GetAttributeString("obj");
    return code.empty() ? "31" : code;
}

bool ReadRecipe(XmlReaderNode node, RecipePool::Recipe& recipe, std::string_view pool) {
    recipe.m_randSeed = node.GetAttributeInt("randSeed", 0);
    recipe.m_overrideMoves = node.GetAttributeInt("overrideMoves", 0);
    recipe.m_difficulty = node.GetAttributeInt("hard", 0);
    // The value already in the recipe is the fallback; Load puts the pool's default there before
    // it calls this.
    recipe.m_fixedLayout = node.GetAttributeBool("fixedLayout", recipe.m_fixedLayout);
    recipe.m_layoutName = node.GetAttributeString("layoutName");
    recipe.m_noofColours = node.GetAttributeInt("colours", 5);
    recipe.m_allowedShapes = node.GetAttributeString("allowedShapes");
    const std::string recommendations = node.GetAttributeString("recommend");
    for (const std::string_view item : Split(recommendations))
        recipe.m_recommendations.emplace_back(item);
    recipe.m_levelIDForScoring = node.GetAttributeString("levelIDForScoring");
    recipe.m_preMatchBoosterAvailability = node.GetAttributeEnum("preMatchBoosters", PreMatchBoosterAvailability::Available);
    recipe.m_starScoreValues = ReadInts(node, "stars");
    for (const XmlReaderNode child : node) {
        if (child.GetName() == "Threats") {
            // A later Threats element replaces the threats of an earlier one instead of adding to
            // them.
            recipe.m_threats.clear();
            child.ReadList(recipe.m_threats, &ReadThreat);
        } else if (child.GetName() == "Colours") {
            ReadColours(child, recipe);
        } else if (child.GetName() == "Objectives") {
            recipe.m_detailedObjectives = child.GetAttributeString("objectives");
        }
    }
    // This has to come after the loop, as GetStarCode counts the detailed objectives that a child
    // element may have brought.
    recipe.m_objectives = {ReadStarGroup(node, GetStarCode(node, recipe), pool)};
    return true;
}

// Scores are saved under these ids, so a pool that names none gets them by its own name, for good.
void SetDefaultLevelIDs(RecipePool& pool) {
    const auto hasID = [](const RecipePool::Recipe& recipe) { return !recipe.m_levelIDForScoring.empty(); };
    // One recipe with an id of its own is enough to keep the whole pool from getting any; the
    // others then stay empty.
    if (std::any_of(pool.m_recipes.begin(), pool.m_recipes.end(), hasID))
        return;
    // The number is the place in the pool, from 1 on. Putting a recipe in front of others would
    // shift their ids and so attach saved scores to different levels.
    for (size_t i = 0; i < pool.m_recipes.size(); ++i)
        pool.m_recipes[i].m_levelIDForScoring = fmt::format("{}-{}", pool.m_name, i + 1);
}

} // namespace

bool RecipePool::LoadFromPoolName(std::string_view name) {
    std::string file = fmt::format("LevelPools/{}", name);
    // The prefix alone is longer than four characters, so the substring can't begin before the
    // text, even for an empty name.
    if (!EqualsIgnoringCase(std::string_view(file).substr(file.size() - 4), ".xml"))
        file += ".XML";
    // The copies are tried in turn until one loads. The pool is emptied before each, because a
    // failed Load leaves behind what it had read.
    for (const std::filesystem::path& copy : GetBundleFileCopies("Match3", file)) {
        *this = {};
        std::optional<std::string> text = engine::ReadFile(copy);
        if (text && Load(std::move(*text), name))
            return true;
    }
    engine::LogError(fmt::format("{}: there is no such level pool", file));
    return false;
}

bool RecipePool::Load(std::string text, std::string_view name) {
    m_name = name;
    const XmlDocReader document(std::move(text));
    const XmlReaderNode root = document.GetRoot();
    m_poolSeed = root.GetAttributeInt("poolSeed", 0);
    // These fallbacks differ from the members' initial values: a loaded pool that leaves both
    // attributes out has 0 and 1, while one that was never loaded has 5 and 5.
    m_bombsForLevelCompletion = root.GetAttributeInt("lBomb", 0);
    m_movesSparePerBomb = root.GetAttributeInt("mBomb", 1);
    m_defaultFixedLayout = root.GetAttributeBool("fixedLayout", false);
    // Only a pair replaces the initial range of 1.5 to 2; any other count of numbers is ignored.
    if (const std::vector<float> range = ReadFloats(root, "colVarInc"); range.size() == 2) {
        m_colourVarianceIncreaseMin = range[0];
        m_colourVarianceIncreaseMax = range[1];
    }
    for (const XmlReaderNode child : root) {
        if (child.GetName() == "ColVarRanges") {
            m_colourVariances.clear();
            child.ReadList(m_colourVariances, &ReadColourVariance);
        } else if (child.GetName() == "Recipes") {
            child.ReadList(m_recipes, [this](XmlReaderNode node, Recipe& recipe) {
                recipe.m_fixedLayout = m_defaultFixedLayout;
                return ReadRecipe(node, recipe, m_name);
            });
        }
    }
    // Checked only now, since the readers above may have marked nodes while going through them. On
    // failure the members stay half filled, so the caller must not use them.
    if (!document.IsValid()) {
        engine::LogError(fmt::format("LevelPools/{}.XML: {}", name, document.GetProblem()));
        return false;
    }
    SetDefaultLevelIDs(*this);
    return true;
}

// The result points into m_recipes, so it is good only while the pool lives and its recipes aren't
// changed.
const RecipePool::Recipe* RecipePool::FindRecipe(int seed) const {
    const auto found =
        std::find_if(m_recipes.begin(), m_recipes.end(), [seed](const Recipe& recipe) { return recipe.m_randSeed == seed; });
    return found == m_recipes.end() ? nullptr : &*found;
}

std::shared_ptr<const RecipePool> RecipePoolCache::LoadFromPoolName(std::string_view name) {
    static std::map<std::string, std::weak_ptr<const RecipePool>, std::less<>> pools;
    // Each call with an empty name makes a new pool, which isn't entered in the map.
    if (name.empty())
        return std::make_shared<RecipePool>();
    if (const auto found = pools.find(name); found != pools.end())
        if (std::shared_ptr<const RecipePool> pool = found->second.lock())
            return pool;
    auto pool = std::make_shared<RecipePool>();
    // A failure isn't remembered, so the next call tries the files again.
    if (!pool->LoadFromPoolName(name))
        return nullptr;
    // An entry whose pool has died may still be there under this name; a plain insert would keep
    // that dead one.
    pools.insert_or_assign(std::string(name), pool);
    return pool;
}

} // namespace game
