#include "boot/GameServices.h"

#include "match3/rules/Match3Settings.h"
#include "menu/LifeManager.h"
#include "player/InventoryServices.h"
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
