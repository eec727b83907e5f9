// Lets a scene's events choose how much of the screen shows the dancers, and these take their places for it.
#pragma once
#include "fashion/CharacterCameraController.h"

namespace game {

class CharacterCameraScreenMode final : public engine::Component {
public:
    static void Describe(engine::Describer<CharacterCameraScreenMode>& type);
    void ScaleCamera();

private:
    ScreenMode m_screenMode = ScreenMode::Menu;
};

} // namespace game
