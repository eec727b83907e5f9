/*
 * Runs the story as an endless row of levels. Run waits for the profile, prepares it and the board
 * data, then picks a level, hands it over in BoardManager::Generator and loads the scene "Game".
 * Messages about a finished or failed level set a flag that lets the loop go on. The generator of
 * the last level stays in place meanwhile, as MakeNextLevel reads from it where the player was.
 */
#include "boot/LevelRoad.h"

#include "boot/NewPlayer.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/RecipePoolDatabase.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3Results.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

constexpr std::string_view kLevelFailed = "Match3Failed";

// Shares the pool with its neighbours of the same chapter; info.LevelInChapter is the index of
// this level's recipe in it.
struct StoryLevel {
    std::shared_ptr<const RecipePool> pool;
    DiaryLevelInfo info;
};

// All levels of the story in their order.
std::vector<StoryLevel> ReadStory() {
    std::vector<StoryLevel> levels;
    const engine::Asset<RecipePoolDatabase> database("RecipePoolDatabase");
    // Chapters are counted from 1 until one has no pool, so a gap ends the story. Without the
    // database the list stays empty.
    for (int chapter = 1; database; ++chapter) {
        const std::string id = std::to_string(chapter);
        const std::string name = database->GetChapterPoolName(id, RecipePoolDatabaseChapterPoolType::Story);
        const auto pool = name.empty() ? nullptr : RecipePoolCache::LoadFromPoolName(name);
        if (!pool)
            break;
        for (size_t i = 0; i < pool->m_recipes.size(); ++i) {
            StoryLevel& level = levels.emplace_back(StoryLevel{pool, {}});
            level.info.ChapterAndDay = {id, 1};
            level.info.LevelInChapter = int(i);
            // The new level is already in the list, so numbers start at 1 and run on through the
            // chapters: after a chapter of 10 levels the next one begins with 11, while its
            // LevelInChapter is 0 again.
            level.info.DisplayedLevelNumber = int(levels.size());
            level.info.LevelIDForScoring = pool->m_recipes[i].m_levelIDForScoring;
        }
    }
    return levels;
}

// Offers one fixed recipe to BoardGenerator, whose setup asks for it through Recipe.
class SingleLevel final : public BoardGenerator::RecipeGenerator {
public:
    explicit SingleLevel(const StoryLevel& level) {
        m_request.m_recipePool = level.pool;
        m_request.m_boardIndexTotal = m_request.m_boardIndexWithinPool = level.info.LevelInChapter;
        m_request.m_diaryLevel = std::make_shared<DiaryLevelInfo>(level.info);
    }
    BoardGenerator::GeneratorRecipe Recipe() override { return m_request; }

private:
    BoardGenerator::GeneratorRecipe m_request;
};

// The first playable level without a result. After the last one the story begins again.
std::shared_ptr<BoardGenerator> MakeNextLevel(const SavedLevelScores& scores) {
    std::vector<StoryLevel> story = ReadStory();
    const DiaryLevelInfo* const latest = BoardManager::Generator ? BoardManager::Generator->DiaryLevel() : nullptr;
    const int number = latest ? latest->DisplayedLevelNumber : 0;
    for (const bool again : {false, true}) {
        // The second round ignores results and starts behind the latest level. With 40 levels and
        // number 12, level 13 comes to the front; after number 40 the remainder is 0 and level 1
        // leads. The maximum with 1 avoids a division by zero when the story is empty.
        if (again)
            std::rotate(story.begin(), story.begin() + number % std::max(int(story.size()), 1), story.end());
        for (const StoryLevel& level : story) {
            if (!again && scores.GetScore(level.info.LevelIDForScoring))
                continue;
            auto generator = std::make_shared<BoardGenerator>();
            generator->SetRecipeGenerator(std::make_shared<SingleLevel>(level));
            // A level whose setup fails is passed over in favour of the next one.
            if (generator->CompleteSetup())
                return generator;
        }
    }
    return nullptr;
}

} // namespace

void LevelRoad::Describe(engine::Describer<LevelRoad>& type) {
    type.Base<Component>();
}

void LevelRoad::WhenStarted() {
    InstantMessageSystem::AddListener(Match3Results::REWARD_COMPLETE, Bind<&LevelRoad::OnLevelOver>(this));
    InstantMessageSystem::AddListener(kLevelFailed, Bind<&LevelRoad::OnLevelOver>(this));
    StartRoutine(Run());
}

void LevelRoad::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(Match3Results::REWARD_COMPLETE, Bind<&LevelRoad::OnLevelOver>(this));
    InstantMessageSystem::RemoveListener(kLevelFailed, Bind<&LevelRoad::OnLevelOver>(this));
}

bool LevelRoad::OnLevelOver() {
    m_levelIsOver = true;
    return false; // others may care too
}

engine::Routine LevelRoad::Run() {
    while (!PlayerManager::Instance()->GetPlayerProfile())
        co_yield engine::NextFrame();
    InitialiseProfileIfNew();
    BoardGeneratorData::Load();
    SceneController& scenes = *SceneController::Instance();
    while (const auto level = MakeNextLevel(PlayerManager::Instance()->GetPlayerProfile()->LevelScores)) {
        BoardManager::Generator = level;
        // Cleared before the scene loads, so that the end of the previous level does not count for
        // this one.
        m_levelIsOver = false;
        scenes.LoadScene("Game");
        // The next level must wait for both: the message that this one is over, and the end of any
        // loading still under way.
        while (!m_levelIsOver || scenes.CurrentlyLoading())
            co_yield engine::NextFrame();
    }
    engine::LogError("There is no level that can be played");
}

} // namespace game
