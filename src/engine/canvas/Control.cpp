/*
 * Turns presses, hovering, selection and interactability into one state and shows it by tint,
 * sprite or animator trigger, along with a change of size and a shift of the content. The pointer
 * handlers and setters only store a flag and call RefreshState, which shows a state when it
 * differs from the last one. Sprite, content and triggers change at once, while tint and size are
 * moved over several frames by a routine. Show stops the running routine before it starts another,
 * so that two never write the same tint and size.
 */
#include "engine/canvas/Control.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Clock.h"

namespace engine {

namespace {
constexpr float kPressSeconds = 0.06f;
constexpr float kReleaseSeconds = 0.12f;
constexpr float kOvershoot = 1.04f;

// Shared by all controls. Null until SetTriggerSetter is called, and Show then leaves the triggers
// out.
Control::TriggerSetter g_setTrigger = nullptr;

// From the pressed size beyond the full one and back.
float GetReleaseScale(float from, float part) {
    // From 0.95 it passes 0.995 at part 0.3, reaches 1.04 at 0.6, is back at 1.02 at 0.8 and ends
    // at the full size.
    constexpr float kTurn = 0.6f;
    return part < kTurn ? Lerp(from, kOvershoot, part / kTurn) : Lerp(kOvershoot, 1.f, (part - kTurn) / (1 - kTurn));
}
} // namespace

void ControlColours::Describe(Describer<ControlColours>& type) {
    type.Field<&ControlColours::normal>("normal")
        .Field<&ControlColours::highlighted>("highlighted")
        .Field<&ControlColours::pressed>("pressed")
        .Field<&ControlColours::selected>("selected")
        .Field<&ControlColours::disabled>("disabled")
        .Field<&ControlColours::multiplier>("multiplier")
        .Field<&ControlColours::fadeTime>("fadeTime");
}

void ControlSprites::Describe(Describer<ControlSprites>& type) {
    type.Field<&ControlSprites::highlighted>("highlighted")
        .Field<&ControlSprites::pressed>("pressed")
        .Field<&ControlSprites::selected>("selected")
        .Field<&ControlSprites::disabled>("disabled");
}

void Control::Describe(Describer<Control>& type) {
    type.Base<InputTarget>()
        .Property<&Control::IsInteractable, &Control::SetInteractable>("interactable")
        .Field<&Control::m_transition>("transition")
        .Field<&Control::m_colours>("colours")
        .Field<&Control::m_sprites>("sprites")
        .Field<&Control::m_graphic>("graphic")
        .Field<&Control::m_pressedScale>("pressedScale")
        .Field<&Control::m_content>("content")
        .Field<&Control::m_pressedOffset>("pressedOffset")
        .Action("SetInteractable", &Control::SetInteractable);
}

void Control::SetTriggerSetter(TriggerSetter setter) {
    g_setTrigger = setter;
}

void Control::SetInteractable(bool interactable) {
    if (m_interactable == interactable)
        return;
    m_interactable = interactable;
    RefreshState();
}

// The groups are asked anew on each call, so a change in one of them shows only when the state is
// next refreshed.
bool Control::CanBeUsed() const {
    return m_interactable && CanvasGroup::IsInteractable(GetObject());
}

Graphic* Control::GetGraphic() const {
    return m_graphic ? m_graphic.Get() : GetComponent<Graphic>();
}

void Control::SetSelected(bool selected) {
    m_isSelected = selected;
    RefreshState();
}

// The order sets the priority: disabled beats everything, the pointer beats the selection. A press
// whose pointer has slid off shows as selected or normal, and as pressed again when it comes back,
// since m_isPressed lasts until the pointer goes up.
Control::State Control::FindState() const {
    if (!CanBeUsed())
        return State::Disabled;
    if (m_isUnderPointer)
        return m_isPressed ? State::Pressed : State::Highlighted;
    return m_isSelected ? State::Selected : State::Normal;
}

void Control::RefreshState() {
    // While the control is off nothing is shown and m_state stays behind; WhenEnabled catches up.
    if (const State state = FindState(); state != m_state && IsActiveAndEnabled())
        Show(state, false);
}

void Control::WhenEnabled() {
    Show(FindState(), true);
}

void Control::WhenDisabled() {
    // Otherwise a press from before would still show when the control is enabled again. The
    // selection is kept.
    m_isPressed = m_isUnderPointer = false;
    // Stopped before the size is put back, or its next step would scale the object again.
    m_animation.Stop();
    ScaleTo(1);
    MoveContent(false);
}

void Control::WhenPointerDown(PointerEvent& /*event*/) {
    m_isPressed = true;
    RefreshState();
}

void Control::WhenPointerUp(PointerEvent& /*event*/) {
    m_isPressed = false;
    RefreshState();
}

void Control::WhenPointerEntered(PointerEvent& /*event*/) {
    m_isUnderPointer = true;
    RefreshState();
}

void Control::WhenPointerLeft(PointerEvent& /*event*/) {
    m_isUnderPointer = false;
    RefreshState();
}

const Colour& Control::GetColour(State state) const {
    // In the order of State, as are the triggers in Show and the sprites in ShowSprite: a new
    // state needs its place in all three.
    const Colour* const colours[] = {&m_colours.normal, &m_colours.highlighted, &m_colours.pressed, &m_colours.selected,
                                     &m_colours.disabled};
    return *colours[int(state)];
}

void Control::Show(State state, bool atOnce) {
    static constexpr std::string_view kTriggers[] = {"Normal", "Highlighted", "Pressed", "Selected", "Disabled"};
    // ShowSprite reads the new state from m_state, so this has to come first.
    const State before = std::exchange(m_state, state);
    const bool isPressed = state == State::Pressed;
    ShowSprite(before);
    MoveContent(isPressed);
    if (m_transition == Transition::Animation && g_setTrigger) {
        // Taken back before the new one is set: when enabling shows the same state again, both are
        // the same trigger and it must end up set.
        g_setTrigger(GetObject(), kTriggers[int(before)], false);
        g_setTrigger(GetObject(), kTriggers[int(state)], true);
    }

    Graphic* graphic = GetGraphic();
    // With the other transitions the tint stays as it is, so it starts no fade.
    Colour tint = graphic ? graphic->GetTint() : Colour();
    if (m_transition == Transition::Colour) {
        const Colour& colour = GetColour(state);
        const float multiplier = m_colours.multiplier;
        tint = {colour.r * multiplier, colour.g * multiplier, colour.b * multiplier, colour.a};
    }
    if (atOnce) {
        m_animation.Stop();
        if (graphic)
            graphic->SetTint(tint);
    } else if (isPressed || before == State::Pressed || (graphic && !(graphic->GetTint() == tint))) {
        // A press or release needs the routine for the size even if the tint stays the same. In
        // other cases without a new tint, a running one may finish.
        m_animation.Stop();
        m_animation = StartRoutine(Animate(tint, isPressed));
    }
}

void Control::ShowSprite(State before) {
    auto* image = m_transition == Transition::Sprite ? dynamic_cast<Image*>(GetGraphic()) : nullptr;
    if (!image)
        return;
    const Asset<Sprite>* const sprites[] = {nullptr, &m_sprites.highlighted, &m_sprites.pressed, &m_sprites.selected,
                                            &m_sprites.disabled};
    const auto find = [&](State of) { return sprites[int(of)] && *sprites[int(of)] ? sprites[int(of)] : nullptr; };
    // A state without its own sprite was showing the normal one, so that is noted before it is
    // replaced. From normal to pressed this stores the sprite; from pressed back to normal it is
    // left alone and shown again.
    if (!find(before))
        m_normalSprite = image->GetSprite();
    const Asset<Sprite>* sprite = find(m_state);
    image->SetSprite(sprite ? *sprite : m_normalSprite);
}

void Control::MoveContent(bool isPressed) {
    RectTransform* content = m_content.Get();
    if (!content || isPressed == m_contentIsMoved)
        return;
    m_contentIsMoved = isPressed;
    if (isPressed) {
        // Noted only on the way in; the check of m_contentIsMoved keeps a moved place from being
        // taken for the resting one.
        m_contentPlace = content->GetAnchoredPosition();
        content->SetAnchoredPosition(m_contentPlace + m_pressedOffset);
    } else if (content->GetAnchoredPosition() == m_contentPlace + m_pressedOffset) {
        // Only if it still lies where the press put it. A place that something else gave it
        // meanwhile stays.
        content->SetAnchoredPosition(m_contentPlace);
    }
}

Routine Control::Animate(Colour tint, bool isPressed) {
    const Ref<Graphic> graphic = GetGraphic();
    const Colour tintBefore = graphic ? graphic->GetTint() : tint;
    const float scaleBefore = m_scale;
    const float scaleSeconds = isPressed ? kPressSeconds : kReleaseSeconds;
    // At full size there is nothing to release: without this check, a mere change of tint would
    // play the overshoot.
    bool scales = m_pressedScale != 1 && (isPressed || scaleBefore != 1);
    bool tints = graphic && !(tintBefore == tint);
    for (float time = 0; scales || tints;) {
        co_yield NextFrame();
        time += Clock::GetUnscaledDeltaTime();
        // The graphic is tested again after each wait, as it may be gone by then. A fadeTime of 0
        // sets the whole tint in the first step.
        if (tints && graphic)
            graphic->SetTint(m_colours.fadeTime > 0 ? Lerp(tintBefore, tint, time / m_colours.fadeTime) : tint);
        tints = tints && time < m_colours.fadeTime;
        const float part = Clamp01(time / scaleSeconds);
        // ScaleTo comes before the test of part, so that the last step still sets the final size.
        // Once it returns false, the size is left alone while the tint goes on.
        scales = scales && ScaleTo(isPressed ? Lerp(scaleBefore, m_pressedScale, part) : GetReleaseScale(scaleBefore, part)) &&
                 part < 1;
    }
}

// False when something else scales the object: then that goes first.
bool Control::ScaleTo(float factor) {
    if (m_scale == factor)
        return true;
    Transform& transform = GetTransform();
    // The full size is noted when leaving it, and each step multiplies that, so rounding doesn't
    // add up. With a full size of 2, a press to 0.95 writes 1.9. If 3 is found there later, the
    // press gives up, and the next one starts from 3.
    if (m_scale == 1) {
        m_fullScale = transform.GetLocalScale();
    } else if (transform.GetLocalScale() != m_fullScale * m_scale) {
        m_scale = 1;
        return false;
    }
    m_scale = factor;
    transform.SetLocalScale(m_fullScale * factor);
    return true;
}

} // namespace engine
