// Texts that appear as if somebody wrote them just now.
#pragma once
#include "engine/data/DesignerEvent.h"
#include "engine/text/Text.h"

#include <string>

namespace game {

// Letter by letter.
class BrixoTeletype final : public engine::Component {
public:
    static void Describe(engine::Describer<BrixoTeletype>& type);
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override { SkipTeletype(); }

    void BeginTeletype(); // anew only after skipping
    // Shows all of it.
    void SkipTeletype();
    bool IsFinished() const;

private:
    engine::Routine Reveal();
    void ShowCharacters(int count);

    engine::Ref<engine::Text> m_text; // its own unless set
    bool m_startOnEnable = true;
    float m_charactersPerSecond = 20;
    std::string m_audio; // the sound of writing, while it lasts
    bool m_underline = false;
    bool m_teletypeBegun = false;
    bool m_playingAudio = false;
    engine::RoutineHandle m_reveal;
};

// Smoothly: it gathers speed, slows down at the end, and the next letters fade in.
class BrixoTeletypeFancy final : public engine::Component {
public:
    static void Describe(engine::Describer<BrixoTeletypeFancy>& type);
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override { SkipTeletype(); }

    void RestartWithText(const std::string& text);
    void BeginTeletype();
    // Shows all of it; nobody is told.
    void SkipTeletype();
    bool IsAllRevealed() const { return m_isAllRevealed; }

private:
    engine::Routine Reveal();
    float GetSpeed(float elapsed, float left) const;
    void StopRevealing();
    void Fade(engine::CanvasMesh& mesh, std::span<const engine::TextMesh::Quad> quads);

    int m_numCharactersFade = 3;
    float m_charactersPerSecond = 30;
    float m_smoothSeconds = 0.75f;
    bool m_startOnEnable = false;
    std::string m_audio;
    engine::Ref<engine::Text> m_text;
    engine::DesignerEvent<> m_allRevealed;

    float m_point = 0; // the last letter that shows wholly
    bool m_isAllRevealed = true;
    bool m_playingAudio = false;
    engine::RoutineHandle m_reveal;
};

} // namespace game
