// Helpers of a line or two that scene data wires to other things.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/animation/StateBehaviour.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/data/DesignerEvent.h"

#include <string>
#include <vector>

namespace game {

class OnLoadEvents final : public engine::Component {
public:
    static void Describe(engine::Describer<OnLoadEvents>& type);
    void WhenEnabled() override { m_enableEvents.Raise(); }
    void WhenStarted() override { m_startEvents.Raise(); }
    void WhenDisabled() override { m_disableEvents.Raise(); }

private:
    engine::DesignerEvent<> m_enableEvents, m_startEvents, m_disableEvents;
};

// For animations: the object goes when its last one has ended.
class DisableTrigger final : public engine::Component {
public:
    static void Describe(engine::Describer<DisableTrigger>& type);
    void DisableObject() { GetObject().SetActive(false); }
};

// For a state of an animator: what was triggered meanwhile is forgotten as it ends.
class ResetTrigger final : public engine::StateBehaviour {
public:
    static void Describe(engine::Describer<ResetTrigger>& type);
    void WhenLeft(engine::Animator& animator) override { animator.ResetTrigger(trigger); }

private:
    std::string trigger;
};

class DoubleClickHandler final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<DoubleClickHandler>& type);
    void WhenClicked(engine::PointerEvent& event) override;

private:
    engine::DesignerEvent<> OnDoubleClick;
};

class UIReparent final : public engine::Component {
public:
    static void Describe(engine::Describer<UIReparent>& type);
    // It stays in its place on the screen. Without a parent it returns to its first one.
    void Reparent(engine::Ref<engine::SceneObject> parent);

private:
    engine::Ref<engine::SceneObject> m_originalParent;
    bool m_isMoved = false;
};

// A list begins at its end each time it is shown.
class ResetScrollRect final : public engine::Component {
public:
    static void Describe(engine::Describer<ResetScrollRect>& type) { type.Base<Component>(); }
    void WhenEnabled() override { Reset(); }
    void WhenStarted() override { Reset(); }

private:
    void Reset();
};

// An offer that can be taken for a while only.
class SelfDisablingButton final : public engine::Component {
public:
    static void Describe(engine::Describer<SelfDisablingButton>& type);
    void WhenCreated() override { m_timeLeft = m_activeDuration; }
    void EachFrame() override;

private:
    engine::Ref<engine::Button> m_button;
    engine::Ref<engine::Image> m_countdownImage;
    float m_activeDuration = 5;
    float m_timeLeft = 0;
};

// Shows ":)" and the like as pictures.
class EmojiReplacer final : public engine::Component {
public:
    struct EmojiReplacement {
        std::string m_input;
        int m_emojiID = 0;
        static void Describe(engine::Describer<EmojiReplacement>& type);
    };
    static void Describe(engine::Describer<EmojiReplacer>& type);
    void WhenEnabled() override { ReplaceEmojis(); }
    void ReplaceEmojis();

private:
    std::vector<EmojiReplacement> m_emojiList;
};

} // namespace game
