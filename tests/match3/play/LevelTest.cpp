/*
 * Sets up what a level needs in a test and takes it away again. The constructor registers the
 * types, puts itself in front of the built-in bundles as a source of files, and fixes the
 * difficulty settings; the destructor clears the static state that would otherwise reach the next
 * test. ReadRecorded turns a file of the test folder into a record and its boards, and ChooseLevel
 * makes such a record the level that the next driver plays.
 */
#include "LevelTest.h"

#include "dance/DanceTypes.h"
#include "diary/DiaryTypes.h"
#include "engine/EngineTypes.h"
#include "engine/data/Files.h"
#include "fashion/FashionTypes.h"
#include "match3/levels/LevelTypes.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/PlayTypes.h"
#include "match3/rules/Match3Settings.h"
#include "match3/view/ViewTypes.h"
#include "menu/MenuTypes.h"
#include "player/PlayerTypes.h"
#include "rewards/RewardsTypes.h"
#include "services/ServiceTypes.h"
#include "shop/ShopTypes.h"
#include "tournaments/TournamentTypes.h"
#include "tutorials/TutorialTypes.h"
#include "ui/UiTypes.h"

#include <fmt/format.h>
#include <sstream>

namespace test {

namespace {

// A relative path: the tests have to run from the folder that contains "tests".
const std::filesystem::path kFolder = "tests/match3/play/levels";

// Stands for the one of the floor above that reports on levels.
class Match3AnalyticMonitor final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3AnalyticMonitor>& type) { type.Base<Component>(); }
};

} // namespace

LevelTest::LevelTest() {
    engine::RegisterEngineTypes();
    game::RegisterPlayerTypes();
    game::RegisterLevelTypes();
    game::RegisterMatch3PlayTypes();
    game::RegisterMatch3ViewTypes();
    game::RegisterMenuTypes();
    game::RegisterServiceTypes();
    game::RegisterUiTypes();
    game::RegisterDanceTypes(); // these are in the menu
    game::RegisterDiaryTypes();
    game::RegisterFashionTypes();
    game::RegisterRewardsTypes();
    game::RegisterShopTypes();
    game::RegisterTournamentTypes();
    game::RegisterTutorialTypes();
    engine::RegisterTypes<Match3AnalyticMonitor>();
    // A base class is constructed before the members of the fixtures derived from it, so those
    // members can already load pools from the test folder.
    game::SetBundleFileSource(this);
    // Records stay true whatever the designers tune.
    game::Match3Settings& settings = game::Match3Settings::Instance();
    settings.DynamicDifficultyLongitudinal = {};
    settings.DynamicDifficultyMisc = {};
    // Clears the whole group first; the curves and the table below fill in what the tests count
    // on. Flat curves make the help independent of how far the level has come.
    settings.DynamicDifficultyAutomatch = {};
    settings.DynamicDifficultyAutomatch.m_midCurve = engine::AnimationCurve::Constant(1);
    settings.DynamicDifficultyAutomatch.m_easyCurve = engine::AnimationCurve::Constant(3);
    settings.DynamicDifficultyAutomatch.m_autoMatches = {0, 1, 2, 4};
}
// The source points at this object and must go before it does. The rest are static members, among
// them the seed and the handicap a test has forced, which would steer the levels of later tests.
LevelTest::~LevelTest() {
    game::SetBundleFileSource(nullptr);
    game::BoardManager::Generator.reset();
    game::BoardManager::ReplaySeed.reset();
    game::DynamicDifficulty::ReplayHandicap.reset();
    game::DynamicDifficulty::BestColour = game::DynamicDifficulty::WornColour = game::TileColourNone;
}

LevelTest::Recorded LevelTest::ReadRecorded(std::string_view name) {
    // value() throws if there is no such file, so a wrong name stops the test here.
    std::istringstream file(engine::ReadFile(kFolder / fmt::format("{}.txt", name)).value());
    Recorded recorded;
    // The code is read as one word. After that the stream stays in hexadecimal, and the iterator
    // takes numbers up to the end of the file.
    file >> recorded.code >> std::hex;
    recorded.boards.assign(std::istream_iterator<uint64_t>(file), {});
    game::LevelRecord::Error error;
    EXPECT_TRUE(recorded.record.Read(recorded.code, error)) << error.what;
    return recorded;
}

void LevelTest::ChooseLevel(const game::LevelRecord& record) {
    const auto pool = game::RecipePoolCache::LoadFromPoolName(record.pool);
    // FindRecipe points into m_recipes, so the distance from its start is the index: 2 for the
    // third recipe. The pool has to contain a recipe with that seed.
    const int recipe = int(pool->FindRecipe(record.recipeSeed) - pool->m_recipes.data());
    game::BoardManager::Generator = std::make_shared<game::BoardGenerator>();
    game::BoardManager::Generator->SetRecipeGenerator(std::make_shared<game::PoolLevel>(pool, recipe));
    // Stays in force for each driver that starts until the destructor resets it.
    game::BoardManager::ReplaySeed = record.boardSeed;
}

// A file of the test folder hides the one of the same path in the Match3 bundle; other bundles and
// paths go to the built-in files.
std::optional<std::filesystem::path> LevelTest::GetFilePath(std::string_view bundle, std::string_view path) {
    const std::filesystem::path recorded = kFolder / path;
    if (bundle == "Match3" && exists(recorded)) // the diary looks at the pools of its own levels
        return recorded;
    return game::GetBuiltInBundleFiles().GetFilePath(bundle, path);
}
std::optional<std::filesystem::path> LevelTest::GetFilePathFromFilename(std::string_view bundle, std::string_view filename) {
    // Here the bundle makes no difference: a board of that name in the test folder comes first for
    // all of them.
    const std::filesystem::path recorded = kFolder / "Boards" / filename;
    return exists(recorded) ? recorded : game::GetBuiltInBundleFiles().GetFilePathFromFilename(bundle, filename);
}

} // namespace test
