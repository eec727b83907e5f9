// Writes a text out letter by letter.
#pragma once
#include "engine/text/Text.h"

namespace game {

// Beside the text, or with one set.
class BrixoTeletype final : public engine::Component {
public:
    static void Describe(engine::Describer<BrixoTeletype>& type);
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override { SkipTeletype(); }

    // Nothing happens while it writes.
    void BeginTeletype();
    // Shows all of it.
    void SkipTeletype();
    bool IsFinished() const;
    // Nothing is seen until it begins.
    void Clear() { Show(0); }

private:
    engine::Routine Reveal();
    void Show(int characters);

    engine::Ref<engine::Text> m_text;
    bool m_startOnEnable = true;
    float m_charactersPerSecond = 20;
    std::string m_audio;
    bool m_underline = false; // while a letter can be seen

    engine::RoutineHandle m_teletype;
    bool m_teletypeBegun = false;
    bool m_playingAudio = false;
};

} // namespace game
