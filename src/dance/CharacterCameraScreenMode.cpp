/*
 * Hands the component's screen mode to the character camera and then sends the dancers to the
 * places that fit it.
 */
#include "dance/CharacterCameraScreenMode.h"

#include "dance/AnimControlMain.h"

namespace game {

void CharacterCameraScreenMode::Describe(engine::Describer<CharacterCameraScreenMode>& type) {
    type.Base<Component>()
        .Field<&CharacterCameraScreenMode::m_screenMode>("m_screenMode")
        .Action("ScaleCamera", &CharacterCameraScreenMode::ScaleCamera);
}

void CharacterCameraScreenMode::ScaleCamera() {
    CharacterCameraController* const camera = CharacterCameraController::Instance();
    AnimControlMain* const dancers = AnimControlMain::Instance();
    if (!camera)
        return;
    camera->SetScreenMode(m_screenMode);
    // The mode is read back from the camera, so the dancers follow what it reports rather than
    // m_screenMode. A mode other than Match3 or Menu leaves them where they are.
    if (dancers && camera->GetScreenMode() == ScreenMode::Match3)
        dancers->SetCharactersToMatch3();
    else if (dancers && camera->GetScreenMode() == ScreenMode::Menu)
        dancers->SetCharactersToMenu();
}

} // namespace game
