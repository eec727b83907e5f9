// Makes its calls once the player has had time to see something: marks that something is new go then.
#pragma once
#include "engine/core/RectTransform.h"
#include "engine/data/DesignerEvent.h"

namespace game {

class UIVisibilityEvent final : public engine::Component {
public:
    static void Describe(engine::Describer<UIVisibilityEvent>& type);
    void WhenEnabled() override;
    void EachFrame() override;

    void ResetTimer() { m_visibleTime = 0; }
    void ResetAndEnable();
    bool HasBeenSeen() const { return m_visibleTime >= RequiredTime; }
    void SetTarget(engine::RectTransform* target) { Target = target; }
    void SetViewPort(engine::RectTransform* viewPort) { ViewPort = viewPort; }

private:
    bool IsInSight() const;

    float RequiredTime = 1; // in seconds, without a break
    engine::Ref<engine::RectTransform> Target;
    engine::Ref<engine::RectTransform> ViewPort; // that the target scrolls in; none: the screen
    bool ResetOnEnable = false;
    bool AutoDisable = false;
    engine::DesignerEvent<> OnVisible;
    engine::DesignerEvent<> OnUpdate; // each frame until then
    float m_visibleTime = 0;
};

} // namespace game
