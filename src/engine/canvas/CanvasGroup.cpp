/*
 * Holds the switches for a whole branch and passes on their changes in two ways. Alpha and
 * pointers are read while a canvas collects its graphics, so their setters mark the canvases as
 * changed; the interactable switch is told directly to the controls below.
 */
#include "engine/canvas/CanvasGroup.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"

namespace engine {

void CanvasGroup::Describe(Describer<CanvasGroup>& type) {
    type.Base<Component>()
        .Property<&CanvasGroup::GetAlpha, &CanvasGroup::SetAlpha>("alpha")
        .Property<static_cast<bool (CanvasGroup::*)() const>(&CanvasGroup::IsInteractable), &CanvasGroup::SetInteractable>(
            "interactable")
        .Property<&CanvasGroup::TakesPointer, &CanvasGroup::SetTakesPointer>("takesPointer")
        .Action("SetAlpha", &CanvasGroup::SetAlpha)
        .Action("SetInteractable", &CanvasGroup::SetInteractable)
        .Action("SetTakesPointer", &CanvasGroup::SetTakesPointer);
}

void CanvasGroup::SetAlpha(float alpha) {
    if (m_alpha == alpha)
        return;
    m_alpha = alpha;
    Canvas::MarkChanged();
}

void CanvasGroup::SetInteractable(bool interactable) {
    if (std::exchange(m_interactable, interactable) != interactable)
        RefreshControls();
}

void CanvasGroup::RefreshControls() {
    // Also needed when the group itself is enabled or disabled, because a disabled group no longer
    // blocks anything.
    for (Control* control : GetObject().GetComponentsInChildren<Control>())
        control->RefreshState();
}

void CanvasGroup::SetTakesPointer(bool takes) {
    m_takesPointer = takes;
    Canvas::MarkChanged();
}

bool CanvasGroup::IsInteractable(const SceneObject& object) {
    // One blocking group anywhere up to the top is enough; a group further down can't allow it
    // again.
    for (const SceneObject* above = &object; above; above = above->GetParent())
        if (const auto* group = above->GetComponent<CanvasGroup>(); group && group->IsEnabled() && !group->m_interactable)
            return false;
    return true;
}

} // namespace engine
