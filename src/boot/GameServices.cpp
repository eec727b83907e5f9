#include "boot/GameServices.h"

#include "framework/InventoryServices.h"
#include "match3/model/Match3Settings.h"
#include "menu/LifeManager.h"
#include "ui/TextWithTimer.h"

namespace game {

namespace {

class ForInventory final : public InventoryServices {
    LivesRules GetLivesRules() override {
        const Match3Settings& settings = Match3Settings::Instance();
        return {settings.UseLifeSystem, settings.StartMaxLives, settings.EnergyRequiredToPlay};
    }
};

int64_t GetSecondsToNextLife() {
    const LifeManager* const lives = LifeManager::Instance();
    return lives ? lives->GetRemainingTime() : 0;
}

} // namespace

void ConnectGameServices() {
    TextWithTimer::SetSource(TextWithTimer::TimerType::Life, engine::Bind<&GetSecondsToNextLife>());
    static ForInventory forInventory;
    InventoryServices::Set(&forInventory);
}

} // namespace game
