// Finds what lies under a pointer.
#pragma once
#include "engine/canvas/PointerEvent.h"
#include "engine/core/Component.h"

#include <vector>

namespace engine {

class Camera;

// Canvases look among their graphics. Others may look into the 3D scene, or into the scene that an image shows.
class RayCaster : public Component {
public:
    static void Describe(Describer<RayCaster>& type) { type.Base<Component>(); }

    // Adds what lies under the event's position, nearest first.
    virtual void CastRay(PointerEvent& event, std::vector<PointerHit>& hits) = 0;
    // The camera it looks through; none where the screen itself is looked at.
    virtual Camera* GetCamera() const { return nullptr; }
    // Those with a higher one are asked first; among equals, the one made last.
    virtual int GetPriority() const { return 0; }
    bool LiesBelow(const RayCaster& other) const;

protected:
    RayCaster();

private:
    uint32_t m_creationOrder;
};

} // namespace engine
