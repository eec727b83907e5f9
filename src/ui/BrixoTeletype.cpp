/*
 * Reveals a text over time with a routine that advances a position each frame, in two independent
 * ways. The plain component raises the text's count of visible characters; the fancy one leaves
 * the count alone and fades letters through a mesh hook while its position moves along the text.
 * Both start through BeginTeletype, share the two helpers for the sound of writing, and end at
 * once through SkipTeletype, which disabling the component also calls.
 */
#include "ui/BrixoTeletype.h"

#include "engine/core/Clock.h"
#include "services/AudioHandler.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Clock;

namespace {

constexpr int kAllCharacters = 99999;

// A sound that lasts as long as its owner writes.
void PlaySoundOfWriting(const std::string& sound, bool& isPlaying) {
    // Runs in each frame of a reveal, so a sound that has run out is started again until the
    // writing ends. If the same sound is already playing, the flag stays as it is, and an owner
    // that did not start it will not stop it.
    AudioHandler* const audio = AudioHandler::Instance();
    if (!audio || sound.empty() || audio->IsPlaying(sound))
        return;
    audio->PlayAudioRequest(sound);
    isPlaying = true;
}

void StopSoundOfWriting(const std::string& sound, bool& isPlaying) {
    constexpr float kFadeTime = 0.05f;
    AudioHandler* const audio = AudioHandler::Instance();
    // The exchange clears the flag with or without a handler, so a second stop does nothing.
    if (std::exchange(isPlaying, false) && audio)
        audio->StopAudioDirect(sound, kFadeTime);
}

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
    // Hides the text even when m_startOnEnable is off; it then stays hidden until somebody begins
    // or skips.
    ShowCharacters(0);
    if (m_startOnEnable)
        BeginTeletype();
}

void BrixoTeletype::BeginTeletype() {
    // The flag stays set after the reveal has ended, so further calls do nothing until
    // SkipTeletype clears it. Without a text it is not set at all.
    if (m_text && !std::exchange(m_teletypeBegun, true))
        m_reveal = StartRoutine(Reveal());
}

void BrixoTeletype::SkipTeletype() {
    m_teletypeBegun = false;
    m_reveal.Stop();
    StopSoundOfWriting(m_audio, m_playingAudio);
    ShowCharacters(kAllCharacters);
}

bool BrixoTeletype::IsFinished() const {
    return !m_text || m_text->GetVisibleCharacters() >= m_text->GetCharacterCount();
}

void BrixoTeletype::ShowCharacters(int count) {
    if (!m_text)
        return;
    m_text->SetVisibleCharacters(count);
    if (m_underline)
        m_text->SetUnderlined(count > 0); // an empty line would show
}

engine::Routine BrixoTeletype::Reveal() {
    // The count keeps its fraction between frames: at 20 characters a second and 0.02 s a frame it
    // goes 0.4, 0.8, 1.2, 1.6 and shows 0, 1, 1, 2 letters. The length is read again on each pass,
    // an empty text ends at once, and the speed must be above zero for the loop to end.
    for (float count = 0; std::lround(count) < m_text->GetCharacterCount();) {
        count += Clock::GetDeltaTime() * m_charactersPerSecond;
        ShowCharacters(int(std::lround(count)));
        PlaySoundOfWriting(m_audio, m_playingAudio);
        co_yield engine::EndOfFrame();
    }
    StopSoundOfWriting(m_audio, m_playingAudio);
    ShowCharacters(kAllCharacters);
}

void BrixoTeletypeFancy::Describe(engine::Describer<BrixoTeletypeFancy>& type) {
    type.Base<Component>()
        .Field<&BrixoTeletypeFancy::m_numCharactersFade>("m_numCharactersFade")
        .Field<&BrixoTeletypeFancy::m_charactersPerSecond>("m_charactersPerSecond")
        .Field<&BrixoTeletypeFancy::m_smoothSeconds>("m_smoothSeconds")
        .Field<&BrixoTeletypeFancy::m_startOnEnable>("m_startOnEnable")
        .Field<&BrixoTeletypeFancy::m_audio>("m_audio")
        .Field<&BrixoTeletypeFancy::m_text>("m_text")
        .Field<&BrixoTeletypeFancy::m_allRevealed>("m_allRevealed")
        .Action("BeginTeletype", &BrixoTeletypeFancy::BeginTeletype)
        .Action("SkipTeletype", &BrixoTeletypeFancy::SkipTeletype);
}

void BrixoTeletypeFancy::WhenCreated() {
    if (!m_text)
        m_text = GetComponent<engine::Text>();
}

void BrixoTeletypeFancy::WhenEnabled() {
    if (m_startOnEnable)
        BeginTeletype();
}

void BrixoTeletypeFancy::RestartWithText(const std::string& text) {
    if (!m_text)
        return;
    m_text->SetText(text);
    BeginTeletype();
}

void BrixoTeletypeFancy::BeginTeletype() {
    // Ends a running reveal first, so unlike the plain one this can begin again at any time. If
    // the checks below fail, the text simply stays wholly shown and m_allRevealed is not raised.
    StopRevealing();
    if (!m_text || m_text->GetCharacterCount() == 0 || !GetObject().IsActiveInHierarchy())
        return;
    m_isAllRevealed = false;
    m_text->SetMeshChange(engine::Bind<&BrixoTeletypeFancy::Fade>(this));
    m_reveal = StartRoutine(Reveal());
}

void BrixoTeletypeFancy::SkipTeletype() {
    // The flag starts out true, so disabling the component before any reveal leaves the text's
    // mesh hook alone.
    if (!m_isAllRevealed)
        StopRevealing();
}

void BrixoTeletypeFancy::StopRevealing() {
    m_isAllRevealed = true;
    StopSoundOfWriting(m_audio, m_playingAudio);
    m_reveal.Stop();
    if (m_text)
        m_text->SetMeshChange(nullptr);
}

// The speed rises from zero during the first m_smoothSeconds, which takes precedence even in a
// text short enough to be near its end. With 30 characters a second and 0.75 s, it is 10 after
// 0.25 s. With 11.25 letters left, half the smoothing time remains and it is 16.5. The floor of a
// tenth keeps the point from creeping towards the end without reaching it.
float BrixoTeletypeFancy::GetSpeed(float elapsed, float left) const {
    constexpr float kSlowest = 0.1f; // at the end, as a part of the full speed
    if (elapsed <= m_smoothSeconds)
        return m_charactersPerSecond * elapsed / m_smoothSeconds;
    const float secondsLeft = left / m_charactersPerSecond;
    return secondsLeft >= m_smoothSeconds
               ? m_charactersPerSecond
               : m_charactersPerSecond * engine::Lerp(1.f, kSlowest, 1 - secondsLeft / m_smoothSeconds);
}

engine::Routine BrixoTeletypeFancy::Reveal() {
    const float end = float(m_text->GetCharacterCount() - 1);
    float elapsed = 0;
    // Starting m_numCharactersFade before the first letter makes that letter wholly transparent at
    // first. The cap at the end lets the loop finish exactly on the last letter.
    for (m_point = float(-m_numCharactersFade); m_point < end;) {
        elapsed += Clock::GetDeltaTime();
        m_point = std::min(m_point + GetSpeed(elapsed, end - m_point) * Clock::GetDeltaTime(), end);
        m_text->MarkChanged();
        PlaySoundOfWriting(m_audio, m_playingAudio);
        co_yield engine::NextFrame();
    }
    // Settles everything before the event, so a listener may start the next text without this
    // routine undoing it.
    StopRevealing();
    m_allRevealed.Raise();
}

// The letters behind the point are the fainter the further away they are.
void BrixoTeletypeFancy::Fade(engine::CanvasMesh& mesh, std::span<const engine::TextMesh::Quad> quads) {
    std::vector<engine::CanvasVertex>& vertices = mesh.EditVertices();
    // The alpha is in the top eight bits; the other 24 stay untouched.
    const auto fade = [](uint32_t colour, float shown) {
        return (colour & 0xFFFFFF) | uint32_t(float(colour >> 24) * shown) << 24;
    };
    for (const engine::TextMesh::Quad& quad : quads) {
        // With the point at 4 and a fade of 3, letters up to 4 show wholly, 5 at two thirds, 6 at
        // one third, and 7 onwards not at all.
        const float beyond = (float(quad.character) - m_point) / float(std::max(m_numCharactersFade, 1));
        const float shown = engine::Clamp01(1 - beyond);
        for (uint32_t i = quad.firstVertex; i < quad.firstVertex + 4; ++i) {
            vertices[i].colour = fade(vertices[i].colour, shown);
            vertices[i].outlineColour = fade(vertices[i].outlineColour, shown);
        }
    }
}

} // namespace game
