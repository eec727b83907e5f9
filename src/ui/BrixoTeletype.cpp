#include "ui/BrixoTeletype.h"

#include "engine/core/Clock.h"
#include "services/AudioHandler.h"

#include <cmath>

namespace game {

namespace {

constexpr int kAll = 99999;

} // namespace

void BrixoTeletype::Describe(engine::Describer<BrixoTeletype>& type) {
    type.Base<Component>()
        .Field<&BrixoTeletype::m_text>("m_text")
        .Field<&BrixoTeletype::m_startOnEnable>("m_startOnEnable")
        .Field<&BrixoTeletype::m_charactersPerSecond>("m_charactersPerSecond")
        .Field<&BrixoTeletype::m_audio>("m_audio")
        .Field<&BrixoTeletype::m_underline>("m_underline")
        .Action("BeginTeletype", &BrixoTeletype::BeginTeletype)
        .Action("SkipTeletype", &BrixoTeletype::SkipTeletype);
}

void BrixoTeletype::WhenCreated() {
    if (!m_text)
        m_text = GetComponent<engine::Text>();
}

void BrixoTeletype::WhenEnabled() {
    Show(0);
    if (m_startOnEnable)
        BeginTeletype();
}

void BrixoTeletype::Show(int characters) {
    if (!m_text)
        return;
    m_text->SetVisibleCharacters(characters);
    if (m_underline)
        m_text->SetUnderlined(characters > 0);
}

bool BrixoTeletype::IsFinished() const {
    return !m_text || m_text->GetVisibleCharacters() >= m_text->GetCharacterCount();
}

void BrixoTeletype::BeginTeletype() {
    if (m_teletypeBegun)
        return;
    m_teletypeBegun = true;
    m_teletype = StartRoutine(Reveal());
}

void BrixoTeletype::SkipTeletype() {
    Show(kAll);
    m_teletypeBegun = false;
    m_teletype.Stop();
    AudioHandler* const audio = AudioHandler::Instance();
    if (std::exchange(m_playingAudio, false) && audio)
        audio->StopAudio(m_audio, 0.05f);
}

engine::Routine BrixoTeletype::Reveal() {
    float letters = 0;
    int shown = 0;
    do {
        letters += engine::Clock::GetDeltaTime() * m_charactersPerSecond;
        shown = int(std::lround(letters));
        Show(shown);
        if (!m_playingAudio && !m_audio.empty() && m_text && m_text->IsActiveAndEnabled()) {
            m_playingAudio = true;
            AudioHandler::Play(m_audio);
        }
        co_yield engine::EndOfFrame();
    } while (m_text && shown < m_text->GetCharacterCount());
    Show(kAll);
}

} // namespace game
