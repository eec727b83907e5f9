// Base of what the player operates: buttons, toggles, sliders.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/canvas/InputTarget.h"
#include "engine/core/RectTransform.h"

#include <string>

namespace engine {

// What colours a control's graphic, on top of its own colour.
struct ControlColours {
    Colour normal;
    Colour highlighted;
    Colour pressed{0.85f, 0.85f, 0.85f, 1};
    Colour selected;
    Colour disabled{0.6f, 0.6f, 0.6f, 0.8f};
    float multiplier = 1;
    float fadeTime = 0.1f;

    static void Describe(Describer<ControlColours>& type);
};

// Sprites in place of the graphic's own; none where a state has no sprite of its own.
struct ControlSprites {
    Asset<Sprite> highlighted;
    Asset<Sprite> pressed;
    Asset<Sprite> selected;
    Asset<Sprite> disabled;

    static void Describe(Describer<ControlSprites>& type);
};

// Interactable or not is for the player to see: what isn't is shown as disabled and swallows taps. A control whose component is
// switched off looks as always, and taps reach what lies above it in the tree.
class Control : public InputTarget {
public:
    enum class State : uint8_t { Normal, Highlighted, Pressed, Selected, Disabled };
    enum class Transition : uint8_t { None, Colour, Sprite, Animation };
    static void Describe(Describer<Control>& type);

    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool interactable);
    // Interactable, and so are all canvas groups above.
    bool CanBeUsed() const;

    // What shows the state: the object's own graphic unless set.
    Graphic* GetGraphic() const;
    void SetTransition(Transition transition) { m_transition = transition; }

    // Shows the state anew, after something it depends on has changed.
    void RefreshState();

    // Sets a trigger of the object's animator, named after the state, or takes it back. The animations fill it in.
    using TriggerSetter = void (*)(SceneObject& object, std::string_view trigger, bool isSet);
    static void SetTriggerSetter(TriggerSetter setter);

    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenPointerDown(PointerEvent& event) override;
    void WhenPointerUp(PointerEvent& event) override;
    void WhenPointerEntered(PointerEvent& event) override;
    void WhenPointerLeft(PointerEvent& event) override;

protected:
    // Something small to push gives way; what is dragged or written on keeps its size.
    explicit Control(float pressedScale = 0.95f) : m_pressedScale(pressedScale) {}
    void SetSelected(bool selected);

private:
    State FindState() const;
    void Show(State state, bool atOnce);
    void ShowSprite(State before);
    void MoveContent(bool isPressed);
    const Colour& GetColour(State state) const;
    Routine Animate(Colour tint, bool isPressed);
    bool ScaleTo(float factor);

    bool m_interactable = true;
    Transition m_transition = Transition::Colour;
    ControlColours m_colours;
    ControlSprites m_sprites;
    Ref<Graphic> m_graphic;
    float m_pressedScale;
    Ref<RectTransform> m_content; // moves while pressed, as a label on a button's face
    Vector2 m_pressedOffset{0, -10};

    State m_state = State::Normal;
    bool m_isPressed = false;
    bool m_isUnderPointer = false;
    bool m_isSelected = false;
    bool m_contentIsMoved = false;
    Asset<Sprite> m_normalSprite;
    Vector2 m_contentPlace{0, 0};
    float m_scale = 1;            // what the press makes of the size
    Vector3 m_fullScale{1, 1, 1}; // the object's own
    RoutineHandle m_animation;
};

template <>
struct EnumerationNames<Control::Transition> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Colour", 1}, {"Sprite", 2}, {"Animation", 3}};
};

} // namespace engine
