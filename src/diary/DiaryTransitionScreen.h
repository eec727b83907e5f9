// The title of a new day, as in an old film.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Text.h"
#include "ui/BrixoTeletype.h"

namespace game {

class DiaryTransitionScreen final : public engine::Component {
public:
    enum class State { FadeIn, Title, Subtitle, TapToContinue, FadeOut, Finished };
    static void Describe(engine::Describer<DiaryTransitionScreen>& type);

    // The title of the latest day. Calls back when the card begins to go.
    void ShowTransition(float startAlpha, engine::Delegate<> callback);
    bool IsShowingTransition() const { return IsActiveAndEnabled() && m_state != State::Finished; }
    // On to what comes next.
    void ButtonClicked();

    void EachFrame() override;

private:
    void SetState(State state);
    void SetAlpha(float alpha);
    static void SetText(engine::Text* text, const std::string& term);
    void ShowText(engine::Text* text, State from);
    static bool IsWritten(const engine::Text* text);

    engine::Ref<engine::SceneObject> m_screen;
    engine::Ref<engine::CanvasGroup> m_fade;
    float m_fadeInTime = 0.7f;
    float m_fadeOutTime = 0.7f;
    float m_restTime = 0; // after which the written card goes by itself; 0 waits for a tap
    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::Text> m_subtitle;
    engine::Ref<engine::SceneObject> m_tapToContinue;
    engine::Ref<engine::Button> m_button;

    State m_state = State::Finished;
    float m_stateTime = 0; // of a fade: 0 to 1
    float m_fadeInAlpha = 0;
    engine::Delegate<> m_callback;
};

} // namespace game
