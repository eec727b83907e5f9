// Flies copies of a picture from one place to another: a tile to its goal, a bomb to its target, a won move to its counter.
//
// Each kind of flight has a manager with its own template and curves. The call comes when the copy arrives; its last sparks and
// its trail then fade before it is used again.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/data/Template.h"
#include "match3/play/BoardView.h"

namespace engine {
class Image;
class Material;
class RectTransform;
class TrailGraphic;
} // namespace engine

namespace game {

class FlyerManager final : public ObjectFlyer {
public:
    static void Describe(engine::Describer<FlyerManager>& type);
    void WhenCreated() override;

    // Between two rectangles anywhere on the screen.
    bool FlyObject(engine::RectTransform& source, engine::RectTransform& destination, engine::Delegate<> arrived) override {
        return FlyObjectAtSpeed(source, destination, 1, std::move(arrived));
    }
    // The copy, which may be changed until it arrives, or none when nothing can fly.
    engine::SceneObject* FlyObjectAtSpeed(engine::RectTransform& source, engine::RectTransform& destination, float speed,
                                          engine::Delegate<> arrived);
    // Between anchored positions below the flyers' parent.
    engine::SceneObject* FlyObject(engine::RectTransform* source, engine::Vector2 from, engine::Vector2 to,
                                   engine::Delegate<> arrived);
    // The same with one of the alternative templates. Without any, the call comes at once.
    engine::SceneObject* FlyObject(int templateIndex, engine::RectTransform* source, engine::Vector2 from, engine::Vector2 to,
                                   engine::Delegate<> arrived);

    void SetFlyerParent(engine::SceneObject* flyerParent, engine::SceneObject* shadowParent);
    void SetFlightTime(float seconds) { m_flightTime = seconds; }
    engine::Asset<engine::Template> GetReferenceObject() const { return m_pool.reference; }
    void SetReferenceObject(engine::Asset<engine::Template> object);
    // Of flights that start from now on.
    float GetSpeedScale() const { return m_speedScale; }
    void SetSpeedScale(float scale) { m_speedScale = scale; }

private:
    struct Copy {
        engine::Ref<engine::SceneObject> object;
        engine::Ref<engine::Image> image;
        engine::Ref<engine::TrailGraphic> trail;
        float trailTime = 0; // as the template has it
    };
    struct Pool {
        engine::Asset<engine::Template> reference;
        std::vector<Copy> free;
    };
    struct Flight {
        engine::Ref<engine::RectTransform> source{};
        engine::Ref<engine::RectTransform> destination{};
        engine::Vector2 from{0, 0};
        engine::Vector2 to{0, 0};
        float speed = 1;
        engine::Delegate<> arrived{};
        bool isShadow = false;
    };

    engine::SceneObject* GetParent(bool ofShadows);
    Copy TakeCopy(Pool& pool, bool isShadow);
    engine::SceneObject* Start(Pool& pool, Flight flight);
    float QueueForArrival(float speed);
    engine::Routine Fly(Pool* pool, Copy copy, Flight flight);
    engine::Routine Fade(Copy copy);
    void CopyLook(const Copy& copy, const Flight& flight) const;
    float GetAngle(float current, engine::Vector2 way, float progress) const;
    void Release(Pool& pool, const Copy& copy);

    std::vector<engine::Asset<engine::Template>> m_referenceObjectCollection;
    engine::Ref<engine::SceneObject> m_flyerParent;
    engine::Ref<engine::SceneObject> m_shadowParent;
    bool m_useSpeed = false;
    float m_flightTime = 1;
    float m_arrivalInterval = 0;            // between copies that set off together
    float m_flightSpeed = 10;               // widths of the copy a second
    engine::AnimationCurve m_distanceCurve; // all by the progress of the flight
    engine::AnimationCurve m_offsetCurve;   // upwards
    engine::AnimationCurve m_sideCurve;     // as a part of the way's length
    engine::AnimationCurve m_scaleCurve;
    float m_offsetScale = 1;
    bool m_reuseObjects = true;
    bool m_copySourceSprite = false;
    bool m_copySourceRectSize = false;
    bool m_lerpToDestRectSize = false;
    bool m_shadow = false;
    engine::Asset<engine::Material> m_shadowMaterial;
    engine::Colour m_shadowColour{0, 0, 0, 0.4f};
    float m_extraLifetimeHack = 0;
    bool m_reverseSort = false;
    bool m_orientToCurve = false;
    float m_rotateSpeed = 3;
    float m_lockToCurveDistance = 0.1f;

    Pool m_pool;
    Pool m_shadowPool;
    std::vector<Pool> m_alternativePools;
    float m_speedScale = 1;
    double m_latestArrival = 0;
};

} // namespace game
