/*
 * Slides its own object along x so that the dancer's head ends up level with the camera, and back
 * to 0 when there is no near face to follow. Each late frame measures the distance that is left
 * and eases the kept offset towards its goal. This settles only if the camera moves along with the
 * object, since the measurement has to shrink as the offset grows.
 */
#include "fashion/FaceInView.h"

#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeController.h"

namespace game {

void FaceInView::Describe(engine::Describer<FaceInView>& type) {
    type.Base<Component>()
        .Field<&FaceInView::m_camera>("m_camera")
        .Field<&FaceInView::m_near>("m_near")
        .Field<&FaceInView::m_speed>("m_speed");
}

float FaceInView::FindDistanceToMiddle() const {
    if (const CharacterCameraController* const camera = CharacterCameraController::Instance(); camera && camera->IsAway())
        return 0; // what it shows is no face, however near one is
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    const CharacterCustomisation* const dancer = !wardrobe                              ? nullptr
                                                 : wardrobe->GetIfFemaleCustomization() ? CharacterCustomisation::InstanceFemale()
                                                                                        : CharacterCustomisation::InstanceMale();
    const engine::SceneObject* const head = dancer && m_camera ? dancer->GetObject().FindBelow("head") : nullptr;
    if (!head)
        return 0;
    const engine::Vector3 way = head->GetTransform().GetPosition() - m_camera->GetTransform().GetPosition();
    // Nearness goes by the full distance, but the result is the x part alone, not turned into the
    // camera's own axes.
    return glm::length(way) < m_near ? way.x : 0;
}

void FaceInView::EachLateFrame() {
    constexpr float kNothing = 0.0005f;
    const float distance = FindDistanceToMiddle();
    if (distance == 0 && m_offset == 0)
        return;
    // The camera is already shifted when the distance is measured, so the two add up: an offset of
    // 0.1 with 0.05 still to go makes a goal of 0.15.
    const float goal = distance == 0 ? 0 : m_offset + distance;
    m_offset = engine::Lerp(m_offset, goal, m_speed * engine::Clock::GetDeltaTime());
    // Easing comes ever closer to 0 without reaching it; cutting off the rest lets the early
    // return above take over.
    if (goal == 0 && std::abs(m_offset) < kNothing)
        m_offset = 0;
    engine::Vector3 place = GetTransform().GetLocalPosition();
    place.x = m_offset;
    GetTransform().SetLocalPosition(place);
}

} // namespace game
