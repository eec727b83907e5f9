#include "boot/StartAt.h"

#include "boot/NewPlayer.h"
#include "engine/core/Frame.h"
#include "engine/data/SceneLoading.h"
#include "match3/levels/BoardGeneratorData.h"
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

} // namespace game
