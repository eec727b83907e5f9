/*
 * Keeps two counts for one goal: the target, which changes when a flight lands, and the rendered
 * one, which follows it by one step per interval. Tile and booster flights both go through Fly and
 * end in FlightComplete, which only moves the target; EachFrame then does the visible counting.
 * The step that shows zero raises the completion events. Setup and ShowCount set both counts
 * together, so nothing is left to step and no event is raised.
 */
#include "match3/view/ObjectiveRenderer.h"

#include "engine/canvas/Image.h"
#include "engine/core/Clock.h"
#include "engine/core/Hash.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/BoardView.h"
#include "match3/rules/ObjectiveType.h"
#include "match3/view/TileRenderer.h"
#include "services/AudioHandler.h"

namespace game {

namespace {

constexpr uint32_t kTileGetSound = engine::HashName("ui_BRX_match3_tileGet");
constexpr uint32_t kAchieveSound = engine::HashName("ui_BRX_match3_objectiveAchieve");

} // namespace

void ObjectiveRenderer::Describe(engine::Describer<ObjectiveRenderer>& type) {
    type.Base<Component>()
        .Field<&ObjectiveRenderer::m_objectiveImage>("m_objectiveImage")
        .Field<&ObjectiveRenderer::m_withImage>("m_withImage")
        .Field<&ObjectiveRenderer::m_counterText>("m_counterText")
        .Field<&ObjectiveRenderer::m_counterContainer>("m_counterContainer")
        .Field<&ObjectiveRenderer::m_tick>("m_tick")
        .Field<&ObjectiveRenderer::m_counterInterval>("m_counterInterval")
        .Field<&ObjectiveRenderer::m_tileArrivesEvent>("m_tileArrivesEvent")
        .Field<&ObjectiveRenderer::m_completeEvent>("m_completeEvent")
        .Field<&ObjectiveRenderer::m_danceAnimationCompleteEvent>("m_danceAnimationCompleteEvent");
}

void ObjectiveRenderer::Setup(const ObjectiveType& type, int count) {
    // Only the address is kept, and BeginTileFlight reads through it later, so the type must
    // outlive its use here.
    m_objectiveType = &type;
    if (m_objectiveImage)
        m_objectiveImage->SetSprite(type.m_sprite);
    m_renderedCount = m_targetCount = count;
    SetCounter(count, false);
}

// The time also runs while nothing changes, so that the first step comes at once.
void ObjectiveRenderer::EachFrame() {
    m_timeSinceCountChange += engine::Clock::GetDeltaTime();
    if (m_renderedCount == m_targetCount || m_timeSinceCountChange < m_counterInterval)
        return;
    // Set to zero rather than reduced by the interval, so a long frame still gives one step. With
    // an interval of 0.1, a fall from 5 to 2 shows 4, 3 and 2 in three separate frames, at least
    // 0.1 seconds apart.
    m_timeSinceCountChange = 0;
    m_renderedCount += m_targetCount > m_renderedCount ? 1 : -1;
    SetCounter(m_renderedCount, true);
}

// Changes only what is shown, not m_renderedCount, so callers keep that field in line themselves.
void ObjectiveRenderer::SetCounter(int counter, bool trigger) {
    GeneralHelpers::Enable(m_counterContainer.Get(), counter > 0);
    if (m_counterText)
        m_counterText->SetText(std::to_string(counter));
    GeneralHelpers::Enable(m_tick.Get(), counter <= 0);
    if (!trigger)
        return;
    m_tileArrivesEvent.Raise();
    if (counter != 0)
        return;
    AudioHandler::Play(kAchieveSound);
    m_completeEvent.Raise();
    CompleteTickAppears.Raise(*this);
}

void ObjectiveRenderer::BeginTileFlight(const TileRenderer& renderer, int count) {
    const uint32_t sound = renderer.GetProperties().m_objectiveCollectSFXID;
    const auto image = renderer.GetImage();
    // The source is null unless the type has m_flySprite and the tile has an image. The count and
    // sound are handed on in either case.
    Fly(m_objectiveType && m_objectiveType->m_flySprite && image ? &image->GetRect() : nullptr,
        {count, sound ? sound : kTileGetSound});
}

void ObjectiveRenderer::BeginBoosterFlight(engine::RectTransform* button, int count) {
    Fly(button, {count, kTileGetSound});
}

void ObjectiveRenderer::Fly(engine::RectTransform* source, Arrival arrival) {
    // The arrival is bound into the callback, so flights under way at the same time each keep
    // their own count and sound.
    ObjectFlyer::Fly(FlyerManager.Get(), source, &GetRect(), engine::Bind<&ObjectiveRenderer::FlightComplete>(this, arrival));
}

void ObjectiveRenderer::FlightComplete(Arrival arrival) {
    // An arrival of 5 on a target of 3 gives 0, not -2. A negative count raises the target: 3 with
    // -2 becomes 5, and EachFrame then steps upwards.
    m_targetCount = std::max(0, m_targetCount - arrival.count);
    AudioHandler::PlayOnceThisFrame(arrival.sound);
}

void ObjectiveRenderer::ShowCount(int count) {
    m_renderedCount = m_targetCount = count;
    SetCounter(count, false);
}

engine::RectTransform& ObjectiveRenderer::GetPictureRect() const {
    return m_objectiveImage ? m_objectiveImage->GetRect() : GetRect();
}

void ObjectiveRenderer::EnableImage(bool on) {
    GeneralHelpers::Enable(m_objectiveImage.Get(), on);
    GeneralHelpers::Enable(m_withImage, on);
}

void ObjectiveRenderer::SetTextColour(const engine::Colour& colour) {
    if (m_counterText)
        m_counterText->SetColour(colour);
}

engine::Asset<engine::Sprite> ObjectiveRenderer::GetObjectiveSprite() const {
    return m_objectiveImage ? m_objectiveImage->GetSprite() : nullptr;
}

} // namespace game
