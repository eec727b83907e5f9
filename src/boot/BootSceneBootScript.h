// The very first thing that runs: sees to it that the game's data is on the device, and makes room for the splash screen.
#pragma once
#include "engine/core/Component.h"

namespace game {

class BootSceneBootScript final : public engine::Component {
public:
    static void Describe(engine::Describer<BootSceneBootScript>& type);
    void WhenStarted() override;

private:
    static engine::Routine PrepareData();
    static void LoadControlScene();
};

} // namespace game
