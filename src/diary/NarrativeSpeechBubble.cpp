/*
 * Shows a line of speech next to one of the two dancers and takes it away again. ShowSpeechBubble
 * sets the text, fits the body to it, places pointer and body by the speaker's position on screen,
 * and then switches the object on afresh. Fitting has to come before placing, which reads the new
 * size. With a positive time, a routine waits for the teletype and then for the countdown before
 * it hides the bubble.
 */
#include "diary/NarrativeSpeechBubble.h"

#include "dance/AnimControlMain.h"
#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"
#include "engine/text/Text.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/GeneralHelpers.h"
#include "ui/BrixoTeletype.h"
#include "ui/I2Tags.h"

#include <algorithm>

namespace game {

void NarrativeSpeechBubble::Describe(engine::Describer<NarrativeSpeechBubble>& type) {
    type.Base<Component>()
        .Field<&NarrativeSpeechBubble::m_text>("m_text")
        .Field<&NarrativeSpeechBubble::m_speechPointerL>("m_speechPointerL")
        .Field<&NarrativeSpeechBubble::m_speechPointerR>("m_speechPointerR")
        .Field<&NarrativeSpeechBubble::m_speechBubble>("m_speechBubble");
}

bool NarrativeSpeechBubble::ShowSpeechBubble(bool forPartner, std::string_view term, float seconds, const Variables& variables) {
    if (!m_text)
        return false;
    for (const auto& [name, value] : variables)
        I2Tags::Of(*m_text).SetVariable(name, value);
    m_text->SetText("<" + std::string(term) + ">");
    FitBody();
    // When nobody can speak, the text and size have already changed, but the object is left as
    // visible or hidden as it was.
    if (!UpdatePosition(forPartner))
        return false;
    GetObject().SetActive(false); // it arrives anew
    GetObject().SetActive(true);
    if (seconds > 0)
        m_countdown = StartRoutine(HideAfter(seconds));
    return true;
}

void NarrativeSpeechBubble::Hide() {
    GetObject().SetActive(false);
}

void NarrativeSpeechBubble::SkipTeletype() {
    if (BrixoTeletypeFancy* const teletype = m_text ? m_text->GetComponent<BrixoTeletypeFancy>() : nullptr)
        teletype->SkipTeletype();
}

bool NarrativeSpeechBubble::IsTeletyping() const {
    const BrixoTeletypeFancy* const teletype = m_text ? m_text->GetComponent<BrixoTeletypeFancy>() : nullptr;
    // A hidden bubble doesn't count as typing, even if its teletype stopped halfway.
    return Visible() && teletype && !teletype->IsAllRevealed();
}

// A tap first shows all the words, then ends the line.
engine::Routine NarrativeSpeechBubble::HideAfter(float seconds) {
    // Skips the frame in which the bubble appears, so the tap that brought it up isn't taken for
    // one on this line.
    co_yield engine::NextFrame();
    while (IsTeletyping()) {
        if (engine::Input::WasPressed())
            SkipTeletype();
        // Waiting a frame here also keeps the tap that reveals the words from ending the line in
        // the loop below.
        co_yield engine::NextFrame();
    }
    // The time runs only from the moment all words are out. With 3 seconds and a teletype of 2,
    // the line stays for about 5.
    for (; seconds > 0 && !engine::Input::WasPressed(); seconds -= engine::Clock::GetDeltaTime())
        co_yield engine::NextFrame();
    Hide();
}

// As large as what it says, so that it hides no more of the dancers than it must.
void NarrativeSpeechBubble::FitBody() {
    constexpr float kNarrowest = 250; // the pointer needs room
    if (!m_speechBubble)
        return;
    engine::RectTransform& text = m_text->GetRect();
    // Measured once, before the first resize, because later the text has already been shrunk. A
    // text of 600 by 100 in a body of 660 by 150 gives a margin of 60 by 50.
    if (m_widestText == 0) {
        m_widestText = text.GetWidth();
        m_margin = m_speechBubble->GetSize() - text.GetSize();
    }
    engine::Vector2 size = m_text->GetPreferredSize(m_widestText);
    // The inner minimum keeps the lower bound from exceeding the upper one, which std::clamp
    // requires. With a widest text of 600, a preferred 120 becomes 250; with a widest text of 200,
    // the width is 200.
    size.x = std::clamp(size.x, std::min(kNarrowest, m_widestText), m_widestText);
    text.SetSizeDelta(size);
    m_speechBubble->SetSizeDelta(size + m_margin);
}

bool NarrativeSpeechBubble::UpdatePosition(bool forPartner) {
    const AnimControlMain* const dancers = AnimControlMain::Instance();
    const engine::Camera* const camera = dancers ? dancers->CharacterCamera().Get() : nullptr;
    const CharacterCustomisation* const speaker =
        forPartner ? CharacterCustomisation::InstanceMale() : CharacterCustomisation::InstanceFemale();
    const engine::SceneObject* const mouth = speaker ? speaker->GetSpeechBubblePos() : nullptr;
    if (!camera || !mouth || !m_speechPointerL || !m_speechPointerR || !m_speechBubble)
        return false;
    const engine::Vector3 place = camera->WorldToScreen(mouth->GetTransform().GetPosition());
    // A speaker exactly in the middle counts as standing on the right.
    const bool isOnLeft = int(place.x) < engine::Screen::GetSize().x / 2;
    engine::RectTransform& pointer = *(isOnLeft ? m_speechPointerL : m_speechPointerR);
    GeneralHelpers::EnableObject(m_speechPointerL.Get(), isOnLeft);
    GeneralHelpers::EnableObject(m_speechPointerR.Get(), !isOnLeft);
    pointer.SetPosition({place.x, place.y, 0});

    // Above the speaker, whose clothes stay in sight, and towards the middle of the screen. Who has much to say keeps clear of
    // the counters all the same, and of the buttons at both sides.
    constexpr float kCounters = 124, kButtons = 210, kCorner = 30;
    const engine::Vector2 size = m_speechBubble->GetSize();
    const engine::Vector2 screen = m_speechBubble->GetObject().GetParent()->FindRect()->GetSize();
    // The pointer was placed in screen coordinates; its anchored position is read back because the
    // limits below are in the units of the parent's rectangle.
    engine::Vector2 tip = pointer.GetAnchoredPosition();
    // Leaves 240 free at each side: on a width of 1280 the tip stays between 240 and 1040.
    tip.x = std::clamp(tip.x, kButtons + kCorner, screen.x - kButtons - kCorner);
    // Lowers the tip until the body above it fits under the counters: a height of 720 and a body
    // of 150 allow at most 446.
    tip.y = std::min(tip.y, screen.y - kCounters - size.y);
    pointer.SetAnchoredPosition(tip);
    // The body's centre lies a quarter of its width from the tip, towards the middle, unless that
    // would cover the buttons. On the left, a tip at 300 and a width of 400 give 400, which is
    // raised to 410 so that the left edge is at 210.
    const float x = isOnLeft ? std::max(tip.x + size.x / 4, kButtons + size.x / 2)
                             : std::min(tip.x - size.x / 4, screen.x - kButtons - size.x / 2);
    // Half the height above the tip puts the lower edge of the body level with it.
    m_speechBubble->SetAnchoredPosition({x, tip.y + size.y / 2});
    m_text->GetRect().SetAnchoredPosition(m_speechBubble->GetAnchoredPosition());
    return true;
}

void NarrativeSpeechBubble::SetPlayerNameForSpeech(const std::string& name) {
    if (m_text)
        I2Tags::Of(*m_text).SetVariable("PLAYER_NAME", name);
}

void NarrativeSpeechBubble::SetBubbleMaterial(engine::Asset<engine::Material> material) {
    // Both pointers get the material, though just one shows at a time, because the next line may
    // need the other.
    for (const auto& part : {m_speechPointerL, m_speechPointerR, m_speechBubble})
        if (part)
            for (engine::Image* const image : part->GetObject().GetComponentsInChildren<engine::Image>(true))
                image->SetMaterial(material);
    // Moved only now, since the images above still had to take it.
    if (m_text)
        m_text->SetMaterial(std::move(material));
}

} // namespace game
