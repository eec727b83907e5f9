/*
 * Queues the events that a piece receives, plays them one at a time and keeps the piece's look
 * tied to its board tile. HandleTileEvent carries out what can't wait and queues the rest;
 * StartEvents then launches PlayEvents, which takes events off the front and lets Play pick a
 * motion or do the job on the spot. A renderer may outlive its link to the tile, so it keeps its
 * own copy of what is shown. Two static counters, shared by all renderers, tell whether the board
 * still moves. SetupFromTile has to come first, since drawing and placing read m_properties.
 */
#include "match3/view/TileRenderer.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/core/Log.h"
#include "engine/display/Material.h"
#include "engine/text/Text.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/BoardLayout.h"
#include "match3/view/FloatyScorePool.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/ParticleEffectManager.h"

namespace game {

using engine::Routine;
using engine::Vector2;
using Type = TileEvent::EventType;

void TileRenderer::Describe(engine::Describer<TileRenderer>& type) {
    type.Base<Component>()
        .Field<&TileRenderer::m_poolIncrementSize>("m_poolIncrementSize")
        .Field<&TileRenderer::m_image>("m_image")
        .Field<&TileRenderer::m_glow>("m_glow")
        .Field<&TileRenderer::m_bombTimer>("m_bombTimer")
        .Field<&TileRenderer::m_counterText>("m_counterText")
        .Field<&TileRenderer::m_animator>("m_animator");
}

void TileRenderer::WhenCreated() {
    m_material = m_image ? m_image->GetMaterial() : nullptr;
}

void TileRenderer::WhenDestroyed() {
    CoupleToTile(nullptr);
}

void TileRenderer::SetSpeedScale(float scale) {
    ms_speedScale = scale;
    for (const auto& flyer : {NukeFlyerManager, LineFlyerManager})
        if (flyer)
            flyer->SetSpeedScale(scale);
}

void TileRenderer::SetStencilled(bool stencilled) {
    if (m_image)
        m_image->SetMaterial(stencilled ? m_material : nullptr);
}

void TileRenderer::SetupFromTile(Tile& tile) {
    CoupleToTile(&tile);
    // Has to come before ShowTile, SetScale and SetBoardPosition, which all read it.
    m_properties = tile.Properties();
    ShowTile(tile);
    // m_inMovement and m_inFinalBounce are cleared without touching the static counters, so the
    // renderer must have left both before it is used again, as Drop sees to.
    m_inMovement = m_inFinalBounce = m_cancelBounce = m_abortHint = m_bombDefusedByCombo = m_opens = false;
    m_forceOffset = m_oldForceOffset = {0, 0};
    IncreaseValue(tile.Value());
    m_score = tile.Score();
    m_state = StateType::Static;
    SetScale(GetNormalScale());
    SetBoardPosition({tile.X(), tile.Y()});
    GetObject().SetActive(true);
}

void TileRenderer::CoupleToTile(Tile* tile) {
    if (m_tile)
        m_tile->RemoveView(this);
    m_tile = tile;
    if (tile)
        tile->SetView(this);
}

// Reads the kind from m_properties and not from the tile, so a caller that changes the kind sets
// that first.
void TileRenderer::ShowTile(const Tile& tile) {
    m_tileColour = tile.Colour();
    if (m_glow)
        m_glow->SetEnabled(m_properties->IsAnyBomb());
    if (m_bombTimer)
        m_bombTimer->GetObject().GetParent()->SetActive(m_properties->HasProperty(TileProperty::BombCountdown));
    BombTimerChange(tile.BombTimer());
    if (!m_image)
        return;
    if (m_tileColour == TileColour::NotYetColoured) {
        m_image->SetSprite(nullptr);
        m_image->SetColour({1, 0, 0, 1});
        return;
    }
    const int colour = int(m_tileColour) - 1;
    const bool byHealth = m_properties->HasProperty(TileProperty::SpriteFromHealth);
    m_image->SetColour(m_properties->GetColour(colour));
    m_image->SetSprite(m_properties->GetSprite(byHealth ? tile.Health() - 1 : colour));
}

void TileRenderer::TileColourKnown() {
    if (m_tile)
        ShowTile(*m_tile);
}

void TileRenderer::SetBoardPosition(Vector2 cell) {
    m_boardCoords = cell;
    BoardLayout::Place(GetRect(), cell, m_properties->m_scale);
    if (const ParticleEffect* effect = GetSpawnEffect())
        BoardLayout::Place(effect->GetRect(), cell, m_properties->m_scale);
}

void TileRenderer::HandleTileEvent(TileEvent& event) {
    // A return hands the event to the queue, and PlayEvents or Drop frees it later; a break means
    // that it is dealt with and goes back to the pool below. An event that took both ways would be
    // freed twice.
    switch (event.m_type) {
    case Type::Vanish:
    case Type::Merge:
    case Type::MergeColour:
        CaptureAndDecouple(true);
        return AddEvent(event);
    case Type::FallTo:
        // The speed starts from the jump only when no fall is waiting; a fall queued behind
        // another takes over the speed that one leaves.
        if (!HasFallEvent())
            m_speed = BoardProperties::BoardLifeParameters.m_jumpSpeed;
        if (!CollateFallEvent(event))
            return AddEvent(event);
        break;
    case Type::IncreaseValue:
        if (!m_tile || !m_tile->HasStatus(TileStatuses::PreSpawn))
            return AddEvent(event);
        IncreaseValue(event.m_x);
        break;
    case Type::BoardResetVanish:
    case Type::ImmediateConvertVanish:
        CaptureAndDecouple(false);
        Drop();
        break;
    case Type::ImmediateConvert:
        ImmediateConvert();
        break;
    case Type::ArrivedAtExitEffect:
        StartRoutine(SplashAtExit({event.m_x, event.m_y}));
        break;
    default:
        return AddEvent(event);
    }
    Tile::EventPool.FreeEvent(event);
}

// The rules empty the tile right after the event that takes it away.
void TileRenderer::CaptureAndDecouple(bool withColour) {
    if (!m_tile)
        return;
    // Copied before the link is cut, as GetCountedPiece needs these later. A second call finds no
    // tile and leaves the copies alone.
    m_value = m_tile->Value();
    m_opens = m_tile->Opens();
    if (withColour)
        m_tileColour = m_tile->Colour();
    CoupleToTile(nullptr);
}

CountedPiece TileRenderer::GetCountedPiece(bool spawned) const {
    return {.m_colour = m_tileColour, .m_properties = m_properties, .m_value = m_value, .m_spawned = spawned, .m_opens = m_opens};
}

void TileRenderer::ImmediateConvert() {
    if (!m_tile || !m_tile->Properties())
        return;
    const TileProperties& properties = *m_tile->Properties();
    if (properties.m_referenceTile != m_properties->m_referenceTile)
        engine::LogError("A tile can't change in place from the template \"" + m_properties->m_referenceTile + "\" to \"" +
                         properties.m_referenceTile + "\"");
    m_properties = &properties;
    ShowTile(*m_tile);
}

void TileRenderer::AddEvent(TileEvent& event) {
    // Something new to play ends a final bounce early. A bounce that had events behind it isn't
    // final and runs to its end.
    m_cancelBounce |= m_inFinalBounce;
    m_events.push_back(&event);
}

bool TileRenderer::HasFallEvent() const {
    return std::any_of(m_events.begin(), m_events.end(), [](const TileEvent* event) { return event->m_type == Type::FallTo; });
}

// A fall that goes on in the same direction becomes part of the one before it.
bool TileRenderer::CollateFallEvent(const TileEvent& fall) {
    if (m_events.empty() || m_events.back()->m_type != Type::FallTo)
        return false;
    // Follows the column through the waiting events to learn which way the last fall goes. Shown
    // in column 2 with a swap to 3 and a fall in 3 queued, step is 0 and x is 3: a new fall in
    // column 3 only moves the end of the last one, while one to column 4 has sign 1 and stays an
    // event of its own.
    int x = int(std::lround(m_boardCoords.x));
    int step = 0; // sideways, of the last fall
    for (const TileEvent* event : m_events) {
        const bool isFall = event->m_type == Type::FallTo;
        step = isFall ? event->m_x - x : 0;
        if (isFall || event->m_type == Type::SwapTo || event->m_type == Type::MoveTo || event->m_type == Type::ShuffleTo)
            x = event->m_x;
    }
    const auto sign = [](int value) { return (value > 0) - (value < 0); };
    if (sign(step) != sign(fall.m_x - x))
        return false;
    m_events.back()->m_x = fall.m_x;
    m_events.back()->m_y = fall.m_y;
    return true;
}

bool TileRenderer::StartEvents() {
    if (m_events.empty() || m_state != StateType::Static)
        return false;
    const Type first = m_events.front()->m_type;
    // The first event decides for the whole run. The tile is counted before the routine starts, as
    // LeaveMovement takes it back at the end.
    m_inMovement = first != Type::Hint && first != Type::TapHint;
    ms_tilesInMovement += m_inMovement;
    StartRoutine(PlayEvents());
    return true;
}

Routine TileRenderer::PlayEvents() {
    // Events that arrive during a motion are played in the same run.
    while (!m_events.empty()) {
        TileEvent& next = *m_events.front();
        // Copied and given back before it plays: Drop may come during the motion and frees
        // whatever is queued, so the queue must no longer hold this one.
        const TileEvent event = next;
        m_events.erase(m_events.begin());
        Tile::EventPool.FreeEvent(next);
        // An empty routine means that the event was done at once, and the next follows without
        // waiting for a frame.
        if (Routine motion = Play(event))
            co_yield motion;
    }
    LeaveMovement();
    m_state = StateType::Static;
}

// What takes time is a routine; the rest is done when this returns.
Routine TileRenderer::Play(TileEvent event) {
    const Vector2 cell(event.m_x, event.m_y);
    switch (event.m_type) {
    case Type::SwapTo:
        return SwapTo(event);
    case Type::CantMoveTo:
        return CantMoveTo(event);
    case Type::Vanish:
        return Vanish(event.m_flag);
    case Type::Wait:
        return WaitFor(event.m_time);
    case Type::Spawn:
        return Grow(event.m_flag);
    case Type::Merge:
    case Type::MergeColour:
        return Merge(event);
    case Type::FallTo:
        return FallTo(event);
    case Type::ShuffleTo:
        return MoveTo(cell, event.m_time, event.m_flag, &BoardProperties::BoardLifeParameters.m_shuffleCurve);
    case Type::FloatTo:
        return MoveTo(cell, event.m_time, event.m_flag, nullptr);
    case Type::Hint:
        return Hint(event);
    case Type::TapHint:
        return TapHint();
    default:
        PlayAtOnce(event);
        return {};
    }
}

void TileRenderer::PlayAtOnce(const TileEvent& event) {
    // Null stays null; for any other target the cast relies on the view being a TileRenderer,
    // without a check.
    auto* target = static_cast<TileRenderer*>(event.m_target);
    const int variant = std::max(int(m_tileColour) - 1, 0);
    switch (event.m_type) {
    case Type::MoveTo:
        return SetBoardPosition({event.m_x, event.m_y});
    case Type::ColourBomb:
        StartRoutine(LaunchColourBomb(target));
        return;
    case Type::Big2x2Bomb:
        return LaunchNuke(target);
    case Type::FishBomb:
        return LaunchFish(target);
    case Type::LineBomb:
        return LaunchLineBomb(event.m_x, event.m_y);
    case Type::SquareBomb:
        StartEffect(ParticleEffectManager::SquareBombID, variant);
        return;
    case Type::BigSquareBomb:
        StartEffect(ParticleEffectManager::BigSquareBombID, variant);
        return;
    case Type::HBombed:
    case Type::VBombed:
    case Type::SquareBombed:
        return ApplyingForce.Raise(*this, event);
    case Type::IncreaseValue:
        return IncreaseValue(event.m_x);
    case Type::SingleTap:
        return SelectByTap(event.m_flag);
    case Type::BombDefusedByCombo:
        m_bombDefusedByCombo = true;
        return;
    case Type::HealthChange:
        return HealthChange(event.m_x);
    case Type::Big2x2Cascade:
        return PlayCascadeSound(event.m_x);
    case Type::FloatyScore:
        // With m_y set the points are shown now; otherwise they are kept in m_score. The cast to
        // void gives both branches the same type.
        event.m_y ? SpawnFloatyScore(event.m_x) : void(m_score = event.m_x);
        return;
    default:
        return;
    }
}

void TileRenderer::LeaveMovement() {
    // Subtracts 0 when this tile isn't counted, so PlayEvents and Drop may both call it.
    ms_tilesInMovement -= m_inMovement;
    m_inMovement = false;
}

void TileRenderer::ForceDecouple() {
    CoupleToTile(nullptr);
    Drop();
}

void TileRenderer::Drop() {
    // The queue holds bare pointers, so clearing it alone would not give the events back to the
    // pool.
    for (TileEvent* event : m_events)
        Tile::EventPool.FreeEvent(*event);
    m_events.clear();
    LeaveMovement();
    LeaveFinalBounce();
    ReleaseSelectionMarker();
    StopSpawnEffect();
    TileRemoved.Raise(*this, false);
    TileFullyVanished.Raise(*this, false);
    GetObject().SetActive(false);
    // Keeps StartEvents from playing anything until SetupFromTile makes the renderer Static again.
    m_state = StateType::Dead;
}

} // namespace game
