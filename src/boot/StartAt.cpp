/*
 * Sets the game up for a chosen scene or level. StartAt runs frames itself until the profile has
 * loaded, prepares a new player, and then leaves the scene to the scene loader. ChooseLevel only
 * sets the generator on BoardManager, and for a story level also the diary's details of it.
 */
#include "boot/StartAt.h"

#include "boot/NewPlayer.h"
#include "diary/StoryLevel.h"
#include "engine/core/Frame.h"
#include "engine/data/SceneLoading.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/PoolLevel.h"
#include "match3/play/BoardManager.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"
#include "tutorials/FtueManager.h"

namespace game {

void StartAt(const std::string& scene, const std::string& tutorial) {
    // Set first, because InitialiseProfileIfNew depends on it: with no tutorial named, the
    // prologue isn't due.
    FtueManager::Enabled = !tutorial.empty();
    PlayerManager& players = *PlayerManager::Instance();
    engine::RunFrame(0); // begins to load the profile
    players.GetDataSaver().FinishSaves();
    // What follows reads the profile, so frames run until there is one.
    while (!players.GetPlayerProfile())
        engine::RunFrame(0);
    BoardGeneratorData::Load();
    InitialiseProfileIfNew();
    if (!tutorial.empty())
        FtueManager::ShowOnly(tutorial, players.GetPlayerProfile()->FtueProgress);
    SceneController::StartWith(scene);
    engine::LoadScene("Control");
}

void ChooseLevel(const std::string& pool, int level) {
    BoardGeneratorData::Load();
    const std::shared_ptr<const RecipePool> levels = RecipePoolCache::LoadFromPoolName(pool);
    std::shared_ptr<DiaryLevelInfo> info;
    // Levels count from 1 but recipes from 0, so level 3 is m_recipes[2]. For a level outside the
    // story, or beyond the end of the pool, info stays null and PoolLevel gets no diary details.
    if (const auto story = FindStoryLevel(pool, level - 1); story && levels && size_t(level) <= levels->m_recipes.size()) {
        const RecipePool::Recipe& recipe = levels->m_recipes[size_t(level) - 1];
        info = std::make_shared<DiaryLevelInfo>();
        info->ChapterAndDay = story->day;
        info->LevelInChapter = level - 1;
        info->DisplayedLevelNumber = story->number;
        info->LevelIDForScoring = recipe.m_levelIDForScoring;
        info->PreMatchBoosterAvailability = recipe.m_preMatchBoosterAvailability;
        LevelBuckets::NextSteps = story->steps;
    }
    BoardManager::Generator = std::make_shared<BoardGenerator>();
    BoardManager::Generator->SetRecipeGenerator(std::make_shared<PoolLevel>(levels, level - 1, info));
}

} // namespace game
