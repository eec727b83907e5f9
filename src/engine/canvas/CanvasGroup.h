// Fades, switches off or lets pointers through everything below its object at once.
#pragma once
#include "engine/core/Component.h"

namespace engine {

class CanvasGroup final : public Component {
public:
    static void Describe(Describer<CanvasGroup>& type);

    float GetAlpha() const { return m_alpha; }
    void SetAlpha(float alpha);
    // Whether the controls below work; otherwise they look and behave as disabled.
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool interactable);
    // Whether pointers stop at the graphics below; otherwise they reach what lies behind.
    bool TakesPointer() const { return m_takesPointer; }
    void SetTakesPointer(bool takes);

    // Whether no group above the object, or on it, switches controls off.
    static bool IsInteractable(const SceneObject& object);

    void WhenEnabled() override { RefreshControls(); }
    void WhenDisabled() override { RefreshControls(); }

private:
    void RefreshControls();

    float m_alpha = 1;
    bool m_interactable = true;
    bool m_takesPointer = true;
};

} // namespace engine
