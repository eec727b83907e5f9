#include "boot/GameStart.h"

#include "boot/NewPlayer.h"
#include "match3/levels/BoardGeneratorData.h"
#include "player/PlayerManager.h"
#include "services/SceneController.h"

namespace game {

engine::Routine GameStart::Run() {
    while (!PlayerManager::CurrentProfile())
        co_yield engine::NextFrame();
    InitialiseProfileIfNew();
    BoardGeneratorData::Load();
    SceneController::Instance()->LoadScene("Menu");
}

} // namespace game
