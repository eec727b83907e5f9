// How tiles move: each motion is a routine that the playback of TileRenderer waits for.
#include "engine/animation/AnimationCurve.h"
#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"
#include "engine/core/Hash.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/BoardLayout.h"
#include "match3/view/ParticleEffectManager.h"
#include "match3/view/TileRenderer.h"
#include "services/AudioHandler.h"

namespace game {

using engine::AnimationCurve;
using engine::LerpUnclamped;
using engine::NextFrame;
using engine::Routine;
using engine::Vector2;
using Type = TileEvent::EventType;

namespace {

constexpr uint32_t kDropSound = engine::HashName("ui_BRX_match3_piece_drop");
constexpr uint32_t kLandSound = engine::HashName("ui_BRX_match3_piece_land");

const BoardLifeParameters& Life() {
    return BoardProperties::BoardLifeParameters;
}

// A curve that nobody has set changes nothing.
float Evaluate(const AnimationCurve& curve, float progress) {
    return curve.Evaluate(progress, progress);
}

} // namespace

float TileRenderer::GetStep() {
    // The speed scale enters here frame by frame: at a scale of 2 a motion of 0.5 seconds is over
    // after 0.25, and a change of scale takes hold in mid-motion.
    return engine::Clock::GetDeltaTime() * ms_speedScale;
}

float TileRenderer::GetNormalScale() const {
    return m_properties->m_normalScale;
}

void TileRenderer::SetScale(float x, float y) {
    GetTransform().SetLocalScale({x, y, 1});
}

void TileRenderer::DrawOnTop(bool onTop) {
    if (onTop)
        GetObject().SetAsLastSibling();
}

bool TileRenderer::IsAcross(Vector2 target) const {
    const Vector2 way = target - m_boardCoords;
    return std::abs(way.x) > std::abs(way.y);
}

// The motions take their event by value: they go on over many frames, long after the copy in Play
// is gone.
Routine TileRenderer::SwapTo(TileEvent event) {
    m_state = StateType::Moving;
    DrawOnTop(event.m_flag);
    const Vector2 start = m_boardCoords, target(event.m_x, event.m_y);
    const bool isAcross = IsAcross(target);
    const AnimationCurve& xScale = isAcross ? Life().m_swapAnimPosScale : Life().m_swapAnimPerpScale;
    const AnimationCurve& yScale = isAcross ? Life().m_swapAnimPerpScale : Life().m_swapAnimPosScale;
    for (float t = 0; t < event.m_time; t += GetStep()) {
        const float progress = Evaluate(Life().m_swapCurve, t / event.m_time);
        SetBoardPosition(LerpUnclamped(start, target, progress));
        SetScale(Evaluate(xScale, progress) * GetNormalScale(), Evaluate(yScale, progress) * GetNormalScale());
        co_yield NextFrame();
    }
    // The loop stops short of the last bit of the way, so size and place are set exactly here.
    // With a time of 0 the loop is skipped and the tile jumps to its target.
    SetScale(GetNormalScale());
    SetBoardPosition(target);
}

Routine TileRenderer::MoveTo(Vector2 target, float time, bool onTop, const AnimationCurve* curve) {
    m_state = StateType::Moving;
    DrawOnTop(onTop);
    const Vector2 start = m_boardCoords;
    for (float t = 0; t < time; t += GetStep()) {
        // ShuffleTo brings a curve; FloatTo has none and moves evenly. The lerp is unclamped, so a
        // curve may run past the target and come back.
        SetBoardPosition(LerpUnclamped(start, target, curve ? Evaluate(*curve, t / time) : t / time));
        co_yield NextFrame();
    }
    SetBoardPosition(target);
}

Routine TileRenderer::CantMoveTo(TileEvent event) {
    constexpr float kReach = 0.75f; // of the way to the other tile
    constexpr float kSpeed = 3;     // there and back in a third of a second
    m_state = StateType::Vibrating;
    DrawOnTop(event.m_flag);
    const Vector2 start = m_boardCoords, target(event.m_x, event.m_y);
    for (float progress = 0; progress < 1; progress += GetStep() * kSpeed) {
        SetBoardPosition(LerpUnclamped(start, target, std::sin(progress * engine::kPi) * kReach));
        co_yield NextFrame();
    }
    SetBoardPosition(start);
}

Routine TileRenderer::WaitFor(float seconds) {
    m_state = StateType::Waiting;
    // The scale is divided out once: 1 second at a scale of 2 waits 0.5, and a later change of
    // scale doesn't alter a wait that has begun.
    co_yield engine::Seconds(seconds / ms_speedScale);
}

// A small ballistic flight. One that follows another straight away keeps its speed.
Routine TileRenderer::FallTo(TileEvent event) {
    m_state = StateType::Moving;
    DrawOnTop(event.m_flag);
    const Vector2 start = m_boardCoords, target(event.m_x, event.m_y);
    const float width = target.x - start.x;
    AudioHandler::PlayOnceThisFrame(kDropSound);
    // Left by the fall before, or the jump speed set in HandleTileEvent or Spawn. Downwards is
    // positive, as y grows towards the bottom of the board.
    const float startSpeed = m_speed;
    for (float t = 0; m_boardCoords.y < target.y;) {
        t += GetStep();
        // Worked out from the start of the fall instead of added up frame by frame, so the path
        // doesn't depend on the frame rate. With a start speed of -2 and a gravity of 20 the tile
        // is 0.1 cells above its start after 0.1 seconds and 0.3 below it after 0.3.
        const float drop = startSpeed * t + Life().m_gravity * t * t / 2;
        m_speed = startSpeed + Life().m_gravity * t;
        // A diagonal fall goes sideways as fast as down, but not while it still hops up.
        const float aside = std::copysign(std::min(std::max(drop, 0.f), std::abs(width)), width);
        SetScale((1 - Life().m_speedSqueeze * std::abs(m_speed)) * GetNormalScale(), GetNormalScale());
        SetBoardPosition({start.x + aside, std::min(start.y + drop, target.y)});
        co_yield NextFrame();
    }
    SetScale(GetNormalScale());
    // With another fall still waiting the tile doesn't land: it skips the sound and the bounce and
    // keeps part of its speed for the next flight.
    if (HasFallEvent()) {
        m_speed *= Life().m_midFallDeceleration;
    } else {
        // Only a bounce with nothing queued behind it is final and no longer counts for
        // AnyMovingTiles. The flag lets LeaveFinalBounce take back exactly what was added here.
        m_inFinalBounce = m_events.empty();
        ms_tilesInFinalBounce += m_inFinalBounce;
        AudioHandler::PlayOnceThisFrame(kLandSound);
        SetBoardPosition(target);
        co_yield Life().m_animatedBounce ? AnimateBounce(target) : Bounce(target);
        LeaveFinalBounce();
        // Cleared for the next landing, which would otherwise end its bounce before it starts.
        m_cancelBounce = false;
        SetScale(GetNormalScale());
    }
    SetBoardPosition(target);
}

Routine TileRenderer::AnimateBounce(Vector2 target) {
    const float time = Life().m_bounceAnimTime;
    for (float t = 0; t < time && !m_cancelBounce; t += GetStep()) {
        const float progress = t / time;
        SetBoardPosition({target.x, target.y - Evaluate(Life().m_bounceAnimYCurve, progress)});
        SetScale(Evaluate(Life().m_bounceAnimXScale, progress) * GetNormalScale(),
                 Evaluate(Life().m_bounceAnimYScale, progress) * GetNormalScale());
        co_yield NextFrame();
    }
}

Routine TileRenderer::Bounce(Vector2 target) {
    const float startSpeed = -m_speed * Life().m_bounceFraction;
    m_speed = startSpeed;
    // The tile starts on the target, so the upward speed has to let the loop begin; the height
    // keeps it going on the way down. At -3 with a gravity of 20 it peaks 0.225 cells up after
    // 0.15 seconds and is back after 0.3. The last step may pass the target, which FallTo
    // corrects.
    for (float t = 0; (m_boardCoords.y < target.y || m_speed < 0) && !m_cancelBounce;) {
        t += GetStep();
        m_speed = startSpeed + Life().m_gravity * t;
        SetBoardPosition({target.x, target.y + startSpeed * t + Life().m_gravity * t * t / 2});
        co_yield NextFrame();
    }
}

// Called after the bounce and by Drop. Thanks to the flag a second call subtracts 0.
void TileRenderer::LeaveFinalBounce() {
    ms_tilesInFinalBounce -= m_inFinalBounce;
    m_inFinalBounce = false;
}

void TileRenderer::SpawnInstant(Vector2 cell, bool scoring) {
    GetObject().SetAsFirstSibling();
    SetScale(GetNormalScale());
    SetBoardPosition(cell);
    StartSpawnEffect();
    TileFullySpawned.Raise(*this, scoring);
}

// The wait has to be queued before the event of Spawn. Spawn then needs zeroScale, or it shows the
// tile at full size during the wait.
void TileRenderer::SpawnDelay(float seconds) {
    SetScale(0);
    AddEvent(Tile::EventPool.GetEvent({.m_type = Type::Wait, .m_time = seconds}));
}

void TileRenderer::Spawn(Vector2 cell, bool scoring, bool zeroScale) {
    GetObject().SetAsFirstSibling();
    SetScale(zeroScale ? 0 : GetNormalScale());
    SetBoardPosition(cell);
    const Vector2 own(m_tile->X(), m_tile->Y());
    if (cell == own) {
        AddEvent(Tile::EventPool.GetEvent({.m_type = Type::Spawn, .m_flag = scoring}));
        return;
    }
    // This event goes straight to AddEvent, past HandleTileEvent, which otherwise gives a first
    // fall its jump speed.
    m_speed = Life().m_jumpSpeed;
    AddEvent(
        Tile::EventPool.GetEvent({.m_type = Type::FallTo, .m_x = m_tile->X(), .m_y = m_tile->Y(), .m_time = Life().m_fallTime}));
}

Routine TileRenderer::Grow(bool scoring) {
    TileSpawned.Raise(*this, scoring);
    m_state = StateType::Spawning;
    const int colour = int(m_tileColour) - 1;
    const bool hasSpawnSprites = m_image && !m_properties->m_spawnSprites.empty();
    if (hasSpawnSprites)
        m_image->SetSprite(m_properties->GetSpawnSprite(colour));
    const bool isBig = m_properties->HasProperty(TileProperty::BigSpawnAnim);
    const AnimationCurve& curve = isBig ? Life().m_bigSpawnScale : Life().m_normalSpawnScale;
    const float time = isBig ? Life().m_bigSpawnTime : Life().m_normalSpawnTime;
    StartSpawnEffect();
    for (float t = 0; t < time; t += GetStep()) {
        SetScale(Evaluate(curve, t / time) * m_properties->m_spawnScale);
        co_yield NextFrame();
    }
    if (hasSpawnSprites)
        m_image->SetSprite(m_properties->GetSprite(colour));
    SetScale(GetNormalScale());
    TileFullySpawned.Raise(*this, scoring);
}

void TileRenderer::StartSpawnEffect() {
    m_spawnEffect = StartEffect(m_properties->m_spawnVFXID, int(m_tileColour) - 1);
    if (m_spawnEffect)
        m_spawnEffect->SetHolder(*this);
    AudioHandler::PlayOnceThisFrame(m_properties->m_spawnSFXID);
}

void TileRenderer::AbortHint() {
    // Taken only during a hint; a flag set in any other state would end the next hint before its
    // first frame.
    m_abortHint |= m_state == StateType::Hinting;
}

Routine TileRenderer::Hint(TileEvent event) {
    m_state = StateType::Hinting;
    DrawOnTop(true);
    const Vector2 start = m_boardCoords, target(event.m_x, event.m_y);
    for (float t = 0; t < Life().m_hintTime && !m_abortHint; t += GetStep()) {
        SetBoardPosition(engine::Lerp(start, target, Evaluate(Life().m_hintCurve, t / Life().m_hintTime)));
        co_yield NextFrame();
    }
    SetBoardPosition(start);
    m_abortHint = false;
}

Routine TileRenderer::TapHint() {
    m_state = StateType::Hinting;
    DrawOnTop(true);
    for (float t = 0; t < Life().m_hintTime && !m_abortHint; t += GetStep()) {
        SetScale(Evaluate(Life().m_tapHintCurve, t / Life().m_hintTime) * GetNormalScale());
        co_yield NextFrame();
    }
    SetScale(GetNormalScale());
    m_abortHint = false;
}

void TileRenderer::ApplyForce(const TileRenderer& source, const TileEvent& event) {
    const Vector2 way = glm::round(m_boardCoords) - glm::round(source.m_boardCoords);
    // HBombed pushes the tiles directly above and below, VBombed those to the left and right, and
    // any other type just the neighbour at the offset in the event. With the source at (3, 4) and
    // HBombed, a tile at (3, 5) has the way (0, 1) and is pushed down.
    const bool isBeside = event.m_type == Type::HBombed   ? way.x == 0 && std::abs(way.y) == 1
                          : event.m_type == Type::VBombed ? way.y == 0 && std::abs(way.x) == 1
                                                          : way == Vector2(event.m_x, event.m_y) && way != Vector2(0, 0);
    if (isBeside)
        StartRoutine(Push(way));
}

// Runs beside the playback and touches neither m_state nor the counters, so a pushed tile doesn't
// count as moving.
Routine TileRenderer::Push(Vector2 direction) {
    for (float t = 0; t < Life().m_byLineBombTime; t += GetStep()) {
        m_forceOffset += direction * Evaluate(Life().m_byLineBombCurve, t / Life().m_byLineBombTime);
        co_yield NextFrame();
    }
}

// All pushes of the last frame together. A tile that moves places itself anew after this.
void TileRenderer::EachFrame() {
    // The comparison also catches the frame after the last push, when the sum is back at 0 and the
    // tile has to return to its cell. m_boardCoords never takes in the offset, so pushes leave no
    // lasting shift.
    if (m_forceOffset != m_oldForceOffset)
        BoardLayout::Place(GetRect(), m_boardCoords + m_forceOffset, m_properties->m_scale);
    m_oldForceOffset = std::exchange(m_forceOffset, {0, 0});
}

} // namespace game
