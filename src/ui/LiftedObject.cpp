/*
 * Moves an object under another parent for a while and brings it back. Lift saves parent, sibling
 * index and layout; PutBack restores them, and the saved parent marks the object as lifted.
 */
#include "ui/LiftedObject.h"

#include "engine/core/RectTransform.h"

namespace game {

// A rectangle that is stretched over its parent keeps its size on the way.
void LiftedObject::Lift(engine::SceneObject& above) {
    // A second Lift would save the lifted layout as the home one.
    if (!object || m_parent)
        return;
    engine::RectTransform& rect = *object->FindRect();
    m_parent = object->GetParent();
    m_siblingIndex = object->GetSiblingIndex();
    m_anchors[0] = rect.GetAnchorMin();
    m_anchors[1] = rect.GetAnchorMax();
    m_position = rect.GetAnchoredPosition();
    m_sizeDelta = rect.GetSizeDelta();
    // Read before the parent changes, because stretched anchors derive the size from the parent.
    const engine::Vector2 size = rect.GetSize();
    const engine::Vector3 place = rect.GetPosition();
    object->SetParent(&above);
    rect.SetAnchorMin({0.5f, 0.5f});
    rect.SetAnchorMax({0.5f, 0.5f});
    rect.SetSize(size);
    rect.SetPosition(place);
}

void LiftedObject::PutBack() {
    if (!object || !m_parent)
        return;
    engine::RectTransform& rect = *object->FindRect();
    object->SetParent(m_parent.Get(), false);
    object->SetSiblingIndex(m_siblingIndex);
    rect.SetAnchorMin(m_anchors[0]);
    rect.SetAnchorMax(m_anchors[1]);
    rect.SetAnchoredPosition(m_position);
    rect.SetSizeDelta(m_sizeDelta);
    // Allows the next Lift.
    m_parent = nullptr;
}

} // namespace game
