/*
 * Small components that work independently of each other and share no state. The Describe
 * functions make their fields and actions known to the engine by name; the rest react to clicks,
 * frames, being enabled or a wired action, and act on their own object or on what their fields
 * refer to.
 */
#include "ui/SmallBehaviours.h"

#include "engine/canvas/ScrollView.h"
#include "engine/core/Clock.h"
#include "engine/text/Text.h"

#include <fmt/format.h>

namespace game {

void OnLoadEvents::Describe(engine::Describer<OnLoadEvents>& type) {
    type.Base<Component>()
        .Field<&OnLoadEvents::m_enableEvents>("m_enableEvents")
        .Field<&OnLoadEvents::m_startEvents>("m_startEvents")
        .Field<&OnLoadEvents::m_disableEvents>("m_disableEvents");
}

void DisableTrigger::Describe(engine::Describer<DisableTrigger>& type) {
    type.Base<Component>().Action("DisableObject", &DisableTrigger::DisableObject);
}

void ResetTrigger::Describe(engine::Describer<ResetTrigger>& type) {
    type.Base<StateBehaviour>().Field<&ResetTrigger::trigger>("trigger");
}

void DoubleClickHandler::Describe(engine::Describer<DoubleClickHandler>& type) {
    type.Base<InputTarget>().Field<&DoubleClickHandler::OnDoubleClick>("OnDoubleClick");
}

void DoubleClickHandler::WhenClicked(engine::PointerEvent& event) {
    // Exactly 2, so a third click counted in the same series does not raise the event again.
    if (event.clickCount == 2)
        OnDoubleClick.Raise();
}

void UIReparent::Describe(engine::Describer<UIReparent>& type) {
    type.Base<Component>().Action("Reparent", &UIReparent::Reparent);
}

void UIReparent::Reparent(engine::Ref<engine::SceneObject> parent) {
    // Only the first call remembers the parent. Moved from A to B and then to C, the object
    // returns to A when called without a parent.
    if (!std::exchange(m_isMoved, true))
        m_originalParent = GetObject().GetParent();
    GetObject().SetParent(parent ? parent.Get() : m_originalParent.Get(), true);
}

void ResetScrollRect::Reset() {
    if (auto* const list = GetComponent<engine::ScrollView>(); list && list->GetContent()) {
        list->SetNormalisedPosition({0, 0});
        list->GetContent()->SetAnchoredPosition({0, 0});
    }
}

void SelfDisablingButton::Describe(engine::Describer<SelfDisablingButton>& type) {
    type.Base<Component>()
        .Field<&SelfDisablingButton::m_button>("m_button")
        .Field<&SelfDisablingButton::m_countdownImage>("m_countdownImage")
        .Field<&SelfDisablingButton::m_activeDuration>("m_activeDuration");
}

void SelfDisablingButton::EachFrame() {
    if (m_timeLeft <= 0)
        return;
    // Stopping at exactly 0 makes the comparison below reliable, and the check at the top then
    // ends the work, so the button is disabled once. With 2 of 5 seconds left the image is filled
    // to 0.4.
    m_timeLeft = std::max(m_timeLeft - engine::Clock::GetDeltaTime(), 0.f);
    if (m_countdownImage)
        m_countdownImage->SetFillAmount(m_timeLeft / m_activeDuration);
    if (m_timeLeft == 0 && m_button)
        m_button->SetInteractable(false);
}

void EmojiReplacer::EmojiReplacement::Describe(engine::Describer<EmojiReplacement>& type) {
    type.Field<&EmojiReplacement::m_input>("m_input").Field<&EmojiReplacement::m_emojiID>("m_emojiID");
}

void EmojiReplacer::Describe(engine::Describer<EmojiReplacer>& type) {
    type.Base<Component>().Field<&EmojiReplacer::m_emojiList>("m_emojiList");
}

void EmojiReplacer::ReplaceEmojis() {
    auto* const label = GetComponent<engine::Text>();
    if (!label)
        return;
    std::string text = label->GetText();
    // Entries apply in list order: if ":)" stands before ":))", it takes the start of the longer
    // one, which is then no longer found.
    for (const EmojiReplacement& each : m_emojiList) {
        const std::string picture = fmt::format("<sprite index={}>", each.m_emojiID);
        // An empty input would match at every position and never end, so it is skipped. The search
        // goes on behind the inserted picture: in "Hi :)" the match is at 3, a picture with a
        // one-digit ID has 16 characters, and the next search starts at 19.
        for (size_t at = 0; !each.m_input.empty() && (at = text.find(each.m_input, at)) != std::string::npos;
             at += picture.size())
            text.replace(at, each.m_input.size(), picture);
    }
    label->SetText(text);
}

} // namespace game
