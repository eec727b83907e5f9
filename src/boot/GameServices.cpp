#include "boot/GameServices.h"

#include "framework/InventoryServices.h"
#include "match3/model/Match3Settings.h"

namespace game {

namespace {

class ForInventory final : public InventoryServices {
    LivesRules GetLivesRules() override {
        const Match3Settings& settings = Match3Settings::Instance();
        return {settings.UseLifeSystem, settings.StartMaxLives, settings.EnergyRequiredToPlay};
    }
};

} // namespace

void ConnectGameServices() {
    static ForInventory forInventory;
    InventoryServices::Set(&forInventory);
}

} // namespace game
