/*
 * Tries out every recipe of the level pools by starting its level with several seeds, and logs
 * what is wrong with it. CheckLevels first gathers the names of layouts and pools, loads the
 * layouts, and goes on to the recipes only if the table of pieces is complete. CheckRecipe then
 * makes a generator from the recipe and boards from the generator, and stops at the first of these
 * steps that fails. Problems go to the log alone; the number returned counts distinct names of
 * files and pools.
 */
#include "LevelCheck.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Translations.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/BoardSetup.h"
#include "match3/levels/PoolLevel.h"
#include "match3/levels/RecipePoolDatabase.h"
#include "match3/rules/BoardProperties.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>

using namespace game;

namespace {

// Each recipe is started with the seeds 0 to 4.
constexpr int kSeeds = 5;

// The index counts from zero but the message from one, so index 0 is logged as recipe 1.
void Report(const RecipePool& pool, int index, std::string_view problem) {
    engine::LogError(fmt::format("LevelPools/{}.XML, recipe {}: {}", pool.m_name, index + 1, problem));
}

// Whether something has to be cleared away before the piece shows.
bool IsHidden(const BoardGenerator& generator, const BoardGenerator::UncoverReference& piece) {
    // The number behind the shape is one less than the side of its square: a shape of value 1
    // covers 2 x 2 cells.
    const int size = int(BoardProperties::ReferenceTiles->GetProperties(piece.m_type)->m_shape) + 1;
    // Walks the square row by row: with size 2, i = 3 is the cell one further in both x and y.
    // Without any background the loop does not begin, and the piece counts as open.
    for (int i = 0; i < size * size && generator.Background.Size() > 0; ++i)
        if (generator.Background.Get(piece.m_x + i % size, piece.m_y + i / size) != TileType::None)
            return true;
    return false;
}

// What is played there gives no stars.
bool IsBeforeStory(const RecipePool& pool) {
    const engine::Asset<RecipePoolDatabase> database("RecipePoolDatabase");
    return pool.m_name == database->GetChapterPoolName("0", RecipePoolDatabaseChapterPoolType::Story);
}

void CheckRecipe(const std::shared_ptr<const RecipePool>& pool, int index) {
    const RecipePool::Recipe& recipe = pool->m_recipes[size_t(index)];
    // Compares addresses, so recipe must stay a reference into the pool; a copy would never be
    // equal. A recipe that its own seed does not lead to could not be found again.
    if (pool->FindRecipe(recipe.m_randSeed) != &recipe)
        Report(*pool, index, "an earlier one has the same seed");
    const std::vector<int>& stars = recipe.m_starScoreValues;
    if (!IsBeforeStory(*pool) && (stars.size() != 3 || !std::ranges::is_sorted(stars)))
        Report(*pool, index, "it needs three rising scores for its stars");

    BoardGenerator generator;
    generator.SetRecipeGenerator(std::make_shared<PoolLevel>(pool, index));
    // The checks below read what the setup has filled in, so a failed setup ends the work on this
    // recipe.
    if (!generator.CompleteSetup())
        return;
    if (!std::ranges::all_of(generator.Uncover, [&](const auto& piece) { return IsHidden(generator, piece); }))
        Report(*pool, index, "a piece that is to be uncovered lies open");
    for (int seed = 0; seed < kSeeds; ++seed) {
        // A new board for each seed, so that nothing is left over from the start before.
        Board board;
        if (!BoardSetup::StartLevel(board, generator, seed))
            return;
    }
    if (!BoardProperties::MergeResults.IsShapeAllowed("H3"))
        Report(*pool, index, "plain lines would not vanish without the shape H3");
}

// Each kind has one entry, but for the two that are no pieces.
bool ArePiecesComplete() {
    const engine::Asset<ReferenceTiles> pieces("ReferenceTiles");
    bool areComplete = true;
    for (const engine::EnumerationValue& kind : engine::EnumerationNames<TileType>::values) {
        const auto type = TileType(kind.value);
        // Both a kind without an entry and one with two or more are wrong, and the message gives
        // the number found.
        const auto entries = std::ranges::count(pieces->m_tileProperties, type, &TileProperties::m_tileType);
        if (entries == 1 || type == TileType::None || type == TileType::OccupiedByShape)
            continue;
        engine::LogError(fmt::format("data/ReferenceTiles.json: {} has {} entries", kind.name, entries));
        // The loop goes on, so that one run names all kinds that are wrong.
        areComplete = false;
    }
    return areComplete;
}

void CheckObjectiveTexts() {
    const engine::Asset<ObjectiveTypes> types("ObjectiveTypes");
    for (const ObjectiveType& type : types->m_objectiveTypes)
        for (const std::string& term : {type.m_objectivesBannerText, type.m_objectivesBannerText2, type.m_spriteTerm})
            if (!engine::Translations::Has(term))
                engine::LogError(fmt::format("data/ObjectiveTypes.json: {} needs the term \"{}\"", type.m_idString, term));
}

} // namespace

int CheckLevels() {
    CheckObjectiveTexts();
    const std::filesystem::path bundle = engine::Folders::GetPacked() / "updater-bundles" / "Match3";
    // Sets, because a pool may be known from its file and from the database and should still be
    // checked once.
    std::set<std::filesystem::path> pools, layouts;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(bundle)) {
        const std::filesystem::path& file = entry.path();
        if (!entry.is_regular_file())
            continue;
        // Pools lie directly in this folder and are kept without extension, as the database names
        // them. Any other file is a layout and keeps its extension. Layouts are loaded by file
        // name without their folder, so a name may occur only once in the whole bundle.
        if (file.parent_path() == bundle / "LevelPools")
            pools.insert(file.stem());
        else if (!layouts.insert(file.filename()).second)
            engine::LogError(fmt::format("{}: there is another layout of this name", file.string()));
    }
    for (const std::filesystem::path& layout : layouts)
        BoardDatabase::LoadLevel(layout.string());

    // Pools that the database names are added even if no such file was found above, so that
    // loading them is tried as well.
    const engine::Asset<RecipePoolDatabase> database("RecipePoolDatabase");
    for (const RecipePoolDatabase::ChapterPool& chapter : database->m_chapterPools)
        pools.insert({chapter.m_storyPool, chapter.m_paddingPool});
    for (const RecipePoolDatabase::TestPool& pool : database->m_testPools)
        pools.insert(pool.m_levelPool);
    // A chapter may leave one of its pools empty, and an empty name is no pool to load.
    pools.erase("");
    if (!ArePiecesComplete())
        return int(pools.size() + layouts.size()); // every level would complain
    // A pool that can't be loaded gives null and is passed over here, but it still counts in the
    // result.
    for (const std::filesystem::path& name : pools)
        if (const auto pool = RecipePoolCache::LoadFromPoolName(name.string()))
            for (int i = 0; i < int(pool->m_recipes.size()); ++i)
                CheckRecipe(pool, i);
    return int(pools.size() + layouts.size());
}
