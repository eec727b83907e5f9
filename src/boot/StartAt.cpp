#include "boot/StartAt.h"

#include "boot/NewPlayer.h"
#include "engine/core/Frame.h"
#include "engine/data/SceneLoading.h"
#include "match3/levels/BoardGeneratorData.h"
#include "player/PlayerManager.h"
#include "services/SceneController.h"

namespace game {

void StartAt(const std::string& scene) {
    PlayerManager& players = *PlayerManager::Instance();
    engine::RunFrame(0); // begins to load the profile
    players.GetDataSaver().FinishSaves();
    while (!players.GetPlayerProfile())
        engine::RunFrame(0);
    BoardGeneratorData::Load();
    InitialiseProfileIfNew();
    SceneController::StartWith(scene);
    engine::LoadScene("Control");
}

} // namespace game
