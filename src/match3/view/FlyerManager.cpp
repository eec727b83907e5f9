/*
 * Flies pooled copies of a template along curves and reports each arrival. The public calls
 * describe a flight, and Start takes a copy, dresses it and runs Fly, which moves it, calls
 * arrived, waits in Fade and gives the copy to Release. Pictures, shadows and alternative
 * templates have separate pools, so a copy returns to the pool it came from. Flights made by
 * FlyObjectAtSpeed also share m_latestArrival, which spaces out their arrivals.
 */
#include "match3/view/FlyerManager.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/animation/TrailGraphic.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Material.h"

namespace game {

using engine::Delegate;
using engine::RectTransform;
using engine::Routine;
using engine::SceneObject;
using engine::Vector2;

namespace {

constexpr std::string_view kEnd = "end"; // state and trigger of a copy's animator

// Gives the rectangle's position in the parent's own space, so that source and destination may lie
// under different parents.
Vector2 ToParent(const SceneObject& parent, const RectTransform& rect) {
    return parent.GetTransform().InverseTransformPoint(rect.GetPosition());
}

// Setting both offsets also moves the rectangle, so the position has to be set after the size, as
// Fly does.
void SetSize(RectTransform& rect, Vector2 size) {
    rect.SetOffsetMin(size * -0.5f);
    rect.SetOffsetMax(size * 0.5f);
}

// Turns by the difference that DeltaAngle gives and does not wrap the result: from 350, half of a
// difference of 20 leads to 360. The clamp prevents turning past the goal in a long frame.
float LerpAngle(float from, float to, float t) {
    return from + engine::DeltaAngle(from, to) * engine::Clamp01(t);
}

} // namespace

// m_referenceObject goes through its setter, so that reading it fills the pools of both pictures
// and shadows.
void FlyerManager::Describe(engine::Describer<FlyerManager>& type) {
    type.Base<ObjectFlyer>()
        .Property<&FlyerManager::GetReferenceObject, &FlyerManager::SetReferenceObject>("m_referenceObject")
        .Field<&FlyerManager::m_referenceObjectCollection>("m_referenceObjectCollection")
        .Field<&FlyerManager::m_flyerParent>("m_flyerParent")
        .Field<&FlyerManager::m_shadowParent>("m_shadowParent")
        .Field<&FlyerManager::m_useSpeed>("m_useSpeed")
        .Field<&FlyerManager::m_flightTime>("m_flightTime")
        .Field<&FlyerManager::m_arrivalInterval>("m_arrivalInterval")
        .Field<&FlyerManager::m_flightSpeed>("m_flightSpeed")
        .Field<&FlyerManager::m_distanceCurve>("m_distanceCurve")
        .Field<&FlyerManager::m_offsetCurve>("m_offsetCurve")
        .Field<&FlyerManager::m_sideCurve>("m_sideCurve")
        .Field<&FlyerManager::m_scaleCurve>("m_scaleCurve")
        .Field<&FlyerManager::m_offsetScale>("m_offsetScale")
        .Field<&FlyerManager::m_reuseObjects>("m_reuseObjects")
        .Field<&FlyerManager::m_copySourceSprite>("m_copySourceSprite")
        .Field<&FlyerManager::m_copySourceRectSize>("m_copySourceRectSize")
        .Field<&FlyerManager::m_lerpToDestRectSize>("m_lerpToDestRectSize")
        .Field<&FlyerManager::m_shadow>("m_shadow")
        .Field<&FlyerManager::m_shadowMaterial>("m_shadowMaterial")
        .Field<&FlyerManager::m_shadowColour>("m_shadowColour")
        .Field<&FlyerManager::m_extraLifetimeHack>("m_extraLifetimeHack")
        .Field<&FlyerManager::m_reverseSort>("m_reverseSort")
        .Field<&FlyerManager::m_orientToCurve>("m_orientToCurve")
        .Field<&FlyerManager::m_rotateSpeed>("m_rotateSpeed")
        .Field<&FlyerManager::m_lockToCurveDistance>("m_lockToCurveDistance");
}

void FlyerManager::WhenCreated() {
    // The order of the collection is the templateIndex of FlyObject. Running flights hold pointers
    // into m_alternativePools, so it must not grow once flights have started.
    for (const auto& reference : m_referenceObjectCollection)
        m_alternativePools.push_back({reference, {}});
}

void FlyerManager::SetReferenceObject(engine::Asset<engine::Template> object) {
    m_pool.reference = m_shadowPool.reference = std::move(object);
}

// Flights under way stay below their old parent. A waiting copy is moved by TakeCopy when it is
// next used.
void FlyerManager::SetFlyerParent(SceneObject* flyerParent, SceneObject* shadowParent) {
    m_flyerParent = flyerParent;
    m_shadowParent = shadowParent;
}

SceneObject* FlyerManager::GetParent(bool ofShadows) {
    const auto& parent = ofShadows ? m_shadowParent : m_flyerParent;
    return parent ? parent.Get() : &GetObject();
}

// The speed with which a copy arrives after those before it. The more there are, the closer they follow each other.
float FlyerManager::QueueForArrival(float speed) {
    constexpr double kLongestQueue = 0.8; // seconds
    // An interval of 0, the default, turns the queue off.
    if (m_arrivalInterval <= 0)
        return speed;
    const double now = engine::Clock::GetGameTime();
    const double soonest = now + double(m_flightTime / speed);
    // The gap shrinks as the queue grows and reaches zero when the last arrival is 0.8 seconds
    // behind the soonest. With an interval of 0.1, a flight time of 1 and three calls at time 10,
    // the arrivals are 11, 11.1 and 11.1875.
    const double distance = double(m_arrivalInterval) * (1 - (m_latestArrival - soonest) / kLongestQueue);
    m_latestArrival = std::max(soonest, m_latestArrival + distance);
    // The delay becomes a slower flight rather than a later start: arriving after 1.1 seconds
    // instead of 1 gives a speed of about 0.91.
    return m_flightTime / float(m_latestArrival - now);
}

SceneObject* FlyerManager::FlyObjectAtSpeed(RectTransform& source, RectTransform& destination, float speed, Delegate<> arrived) {
    // Outside a canvas nothing flies and arrived is not called; the null result tells the caller.
    if (!GetParent(false)->GetComponentInParent<engine::Canvas>())
        return nullptr;
    speed = QueueForArrival(speed);
    // The shadow may have another parent, so both ends are worked out anew in the space of each
    // parent.
    const auto makeFlight = [&](bool isShadow) {
        const SceneObject& parent = *GetParent(isShadow);
        return Flight{.source = &source,
                      .destination = &destination,
                      .from = ToParent(parent, source),
                      .to = ToParent(parent, destination),
                      .speed = speed,
                      .isShadow = isShadow};
    };
    if (m_shadow)
        Start(m_shadowPool, makeFlight(true));
    Flight flight = makeFlight(false);
    // Only the picture's flight carries the delegate, so a shadow does not report a second
    // arrival.
    flight.arrived = std::move(arrived);
    return Start(m_pool, std::move(flight));
}

// Uses the positions as they are, with no shadow and no place in the arrival queue.
SceneObject* FlyerManager::FlyObject(RectTransform* source, Vector2 from, Vector2 to, Delegate<> arrived) {
    return Start(m_pool, {.source = source, .from = from, .to = to, .arrived = std::move(arrived)});
}

SceneObject* FlyerManager::FlyObject(int templateIndex, RectTransform* source, Vector2 from, Vector2 to, Delegate<> arrived) {
    if (m_alternativePools.empty()) {
        arrived();
        return nullptr;
    }
    // A negative index turns into a huge one, so with three pools both -1 and 5 fall back to the
    // first.
    const size_t index = size_t(templateIndex) < m_alternativePools.size() ? size_t(templateIndex) : 0;
    return Start(m_alternativePools[index], {.source = source, .from = from, .to = to, .arrived = std::move(arrived)});
}

FlyerManager::Copy FlyerManager::TakeCopy(Pool& pool, bool isShadow) {
    SceneObject* const parent = GetParent(isShadow);
    Copy copy;
    if (pool.free.empty()) {
        SceneObject& object = pool.reference->Instantiate(parent);
        copy = {&object, object.GetComponentInChildren<engine::Image>(), object.GetComponentInChildren<engine::TrailGraphic>(),
                0};
        // The template's trail time is noted once, before Start changes it. Reading it back from a
        // used copy would apply the speed scale again with each flight.
        copy.trailTime = copy.trail ? copy.trail->GetPointLifetime() : 0;
    } else {
        copy = pool.free.back();
        pool.free.pop_back();
    }
    // The parent may have been changed while the copy was waiting.
    if (copy.object->GetParent() != parent)
        copy.object->SetParent(parent, false);
    // Pictures go last, or first with m_reverseSort. Shadows with their own parent follow the same
    // rule; without one they take the opposite end, so in the usual order they come before the
    // pictures.
    const bool goesFirst = isShadow ? m_reverseSort == bool(m_shadowParent) : m_reverseSort;
    copy.object->SetSiblingIndex(goesFirst ? 0 : ~size_t(0));
    return copy;
}

SceneObject* FlyerManager::Start(Pool& pool, Flight flight) {
    if (!pool.reference)
        return nullptr;
    const Copy copy = TakeCopy(pool, flight.isShadow);
    // The scale is applied once, so a later change leaves this flight's speed alone.
    flight.speed *= m_speedScale;
    // The look is set while a copy from the pool is still inactive, so its former picture does not
    // show.
    CopyLook(copy, flight);
    // A faster copy needs a shorter-lived trail to keep its length: 0.6 seconds become 0.3 at a
    // scale of 2. The scale must not be 0.
    if (copy.trail)
        copy.trail->SetPointLifetime(copy.trailTime / m_speedScale);
    copy.object->SetActive(true);
    StartRoutine(Fly(&pool, copy, std::move(flight)));
    return copy.object.Get();
}

void FlyerManager::CopyLook(const Copy& copy, const Flight& flight) const {
    if (m_copySourceRectSize && flight.source)
        SetSize(*copy.object->FindRect(), flight.source->GetSize());
    const auto* image = m_copySourceSprite && flight.source ? flight.source->GetComponent<engine::Image>() : nullptr;
    if (!image || !copy.image)
        return;
    copy.image->SetSprite(image->GetSprite());
    copy.image->SetColour(flight.isShadow ? m_shadowColour : image->GetColour());
    // Shadows have their own pool, so this material does not turn up on a picture later.
    if (flight.isShadow)
        copy.image->SetMaterial(m_shadowMaterial);
}

Routine FlyerManager::Fly(Pool* pool, Copy copy, Flight flight) {
    RectTransform& rect = *copy.object->FindRect();
    const Vector2 way = flight.to - flight.from;
    const float length = std::hypot(way.x, way.y);
    // For a way of (300, 400) the side is (400, -300), turned round to (-400, 300). A side curve
    // value of 0.1 then shifts the copy by (-40, 30).
    Vector2 side(way.y, -way.x); // as long as the way, and never downwards
    if (side.y < 0)
        side = -side;
    // Both sizes are read before the first frame, and source and destination are not used
    // afterwards. If they move or vanish, the flight still ends where it was sent.
    const Vector2 startSize = flight.source ? flight.source->GetSize() : rect.GetSize();
    const Vector2 endSize = flight.destination ? flight.destination->GetSize() : Vector2(100, 100);

    Vector2 previous = flight.from;
    float progress = 0;
    for (float t = 0; progress < 1;) {
        t += engine::Clock::GetDeltaTime() * flight.speed;
        // Worked out each frame, because the width may change during the flight. At a flight speed
        // of 10, a copy 50 wide covers 500 units in one second.
        const float time = m_useSpeed ? length / (m_flightSpeed * rect.GetWidth()) : m_flightTime;
        // A flight without any distance has a time of 0 and arrives at once. The last step may
        // take progress beyond 1.
        progress = time > 0 ? t / time : 1;
        Vector2 place = flight.from + way * m_distanceCurve.Evaluate(progress, progress) + side * m_sideCurve.Evaluate(progress);
        // The shadow keeps its scale and does not rise, so the gap to the picture shows the
        // height.
        if (!flight.isShadow) {
            const float scale = m_scaleCurve.Evaluate(progress, 1);
            rect.SetLocalScale({scale, scale, scale});
            place.y += m_offsetCurve.Evaluate(progress) * m_offsetScale;
        }
        if (m_lerpToDestRectSize)
            SetSize(rect, engine::Lerp(startSize, endSize, progress));
        // Without movement since the last frame there is no direction to turn to.
        if (m_orientToCurve && place != previous)
            rect.SetLocalAngles({0, 0, GetAngle(rect.GetLocalAngles().z, place - previous, progress)});
        rect.SetAnchoredPosition(place);
        previous = place;
        co_yield engine::NextFrame();
    }
    // The loop has yielded once more after the final position, so the copy has had a frame there.
    // The copy is not in the pool yet, so a new flight started by this call cannot take it.
    flight.arrived();
    co_yield Fade(copy);
    Release(*pool, copy);
}

// At first the copy turns into its direction, then it keeps to it.
float FlyerManager::GetAngle(float current, Vector2 way, float progress) const {
    // The 90 degrees make the template's upward side point along the way: a flight straight up
    // gives 0, one to the right gives -90.
    const float target = engine::RadiansToDegrees(std::atan2(way.y, way.x)) - 90;
    // This also keeps a lock distance of 0 away from the division below.
    if (progress >= m_lockToCurveDistance)
        return target;
    const float turned = LerpAngle(current, target, engine::Clock::GetDeltaTime() * m_rotateSpeed);
    // The second blend closes the remaining angle by the time the lock distance is reached,
    // however slow m_rotateSpeed is. At a distance of 0.1, a progress of 0.05 halves what is left.
    return LerpAngle(turned, target, progress / m_lockToCurveDistance);
}

// Waits until the end animation, the last particles and the trail are gone.
Routine FlyerManager::Fade(Copy copy) {
    auto* animator = copy.object->GetComponent<engine::Animator>();
    // A template with an animator shows its own ending; otherwise the image just disappears, and
    // Release switches it on again.
    if (animator)
        animator->SetTrigger(kEnd);
    else if (copy.image)
        copy.image->SetEnabled(false);
    float remaining = 0;
    for (auto* particles : copy.object->GetComponentsInChildren<engine::ParticleSystem>()) {
        // The longest possible particle life counts, since a particle may have appeared just
        // before the stop.
        remaining = std::max(remaining, particles->GetSettings().lifetime.to);
        particles->Stop();
    }
    remaining += m_extraLifetimeHack;
    const auto isEnding = [&] {
        const engine::AnimatorStateInfo state = animator ? animator->GetCurrentState() : engine::AnimatorStateInfo();
        return state.Is(kEnd) && state.normalisedTime < 1;
    };
    // The wait comes before the test, so the animator has a frame to react to the trigger before
    // its state is read.
    do {
        co_yield engine::EndOfFrame();
        remaining -= engine::Clock::GetDeltaTime();
    } while (remaining > 0 || (copy.trail && !copy.trail->Complete()) || isEnding());
    co_yield engine::EndOfFrame();
}

// Must run only after Fade, because TakeCopy may hand out the copy again from the moment it is in
// the pool.
void FlyerManager::Release(Pool& pool, const Copy& copy) {
    if (!m_reuseObjects)
        return engine::Destroy(copy.object.Get());
    copy.object->SetActive(false);
    if (copy.image)
        copy.image->SetEnabled(true);
    pool.free.push_back(copy);
}

} // namespace game
