// The first screen: play, or log in and play. Then the terms are agreed to, and the start-up begins.
#pragma once
#include "boot/TermsAndConditionsPopup.h"
#include "diary/SplashScreenDiary.h"
#include "engine/data/DesignerEvent.h"
#include "menu/UIInteraction.h"

namespace game {

class SplashScreenController final : public engine::Component {
public:
    static void Describe(engine::Describer<SplashScreenController>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void WhenDestroyed() override;

    // Scene data calls it when the splash may fade in.
    void HandleSplashScreen();
    void LoadGame();
    void LoginFacebook();

private:
    engine::Routine FadeTo(float alpha, float seconds);
    void AgreeToTerms(const engine::Delegate<>& callback);
    void OpenDiary();
    void StartBoot();
    void Login();
    bool OnLoginCallback();

    engine::Ref<engine::SceneObject> m_canvas;
    engine::Ref<engine::Image> m_dimmer;
    engine::Ref<engine::SceneObject> m_buttonsContainer;
    engine::Ref<engine::SceneObject> m_loadingInfo;
    engine::Ref<engine::SceneObject> m_bootScript;
    engine::Ref<UIInteraction> m_interaction;
    engine::Ref<SplashScreenDiaryLoadScreen> m_diary;
    engine::Ref<TermsAndConditionsPopup> m_termsPopup;
    engine::DesignerEvent<> m_onButtonsShown;
    bool m_isLoading = false;
};

} // namespace game
