#include "boot/GameStart.h"

#include "backend/BrixoOstrelManager.h"
#include "boot/NewPlayer.h"
#include "engine/core/Clock.h"
#include "match3/levels/BoardGeneratorData.h"
#include "player/PlayerManager.h"
#include "services/SceneController.h"

namespace game {

// It may know the player, and have a newer game than this device. Nobody waits for it longer than a moment.
engine::Routine GameStart::AskBackend() {
    constexpr double kLongestWait = 4;
    const double start = engine::Clock::GetRealTime();
    PlayerManager::Instance()->CloudSync(true);
    while (PlayerManager::Instance()->IsCloudSaveInProgressOrPending() && engine::Clock::GetRealTime() < start + kLongestWait)
        co_yield engine::NextFrame();
    BrixoOstrelManager::Instance()->InitialiseAnalytics();
}

engine::Routine GameStart::Run() {
    while (!PlayerManager::CurrentProfile())
        co_yield engine::NextFrame();
    co_yield AskBackend();
    InitialiseProfileIfNew();
    BoardGeneratorData::Load();
    SceneController::Instance()->LoadScene("Menu");
}

} // namespace game
