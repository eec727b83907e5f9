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
    FtueManager::Enabled = !tutorial.empty();
    PlayerManager& players = *PlayerManager::Instance();
    engine::RunFrame(0); // begins to load the profile
    players.GetDataSaver().FinishSaves();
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
    BoardManager::Generator = std::make_shared<BoardGenerator>();
    BoardManager::Generator->SetRecipeGenerator(std::make_shared<PoolLevel>(RecipePoolCache::LoadFromPoolName(pool), level - 1));
    if (const auto story = FindStoryLevel(pool, level - 1))
        LevelBuckets::ReplaySteps = story->steps;
}

} // namespace game
