// How tiles go, what bombs fire, and what shows on a tile: counters, countdowns, points.
#include "engine/animation/Animator.h"
#include "engine/animation/TrailGraphic.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/BoardLayout.h"
#include "match3/view/FloatyScorePool.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/ParticleEffectManager.h"
#include "match3/view/TileRenderer.h"
#include "services/AudioHandler.h"

#include <glm/common.hpp>

namespace game {

using engine::AnimationCurve;
using engine::HashName;
using engine::LerpUnclamped;
using engine::NextFrame;
using engine::Routine;
using engine::Vector2;

namespace {

constexpr uint32_t kBigBombArrivalSound = HashName("ui_BRX_match3_bomb_small_end");
constexpr uint32_t kFishLaunchSound = HashName("ui_BRX_match3_umbrella_bomb");
constexpr uint32_t kFishLandSound = HashName("ui_BRX_match3_umbrella_pop");
constexpr uint32_t kCascadeSounds[] = {HashName("ui_BRX_match3_bomb_small_chain_1"), HashName("ui_BRX_match3_bomb_small_chain_2"),
                                       HashName("ui_BRX_match3_bomb_small_chain_3"),
                                       HashName("ui_BRX_match3_bomb_small_chain_4")};

const BoardLifeParameters& Life() {
    return BoardProperties::BoardLifeParameters;
}

} // namespace

// The removal is announced at once, but the picture stays through the optional delay and then
// scales along the curve. End comes last, as it deactivates the object.
Routine TileRenderer::Vanish(bool scoring) {
    m_state = StateType::Vanishing;
    ReleaseSelectionMarker();
    // Turns the colour into an index from 0. An enum value of 0 gives -1, which an effect
    // collection refuses and a plain effect ignores.
    const int colour = int(m_tileColour) - 1;
    StartEffect(m_properties->m_vanishVFXID, colour);
    StopSpawnEffect();
    if (scoring)
        AudioHandler::PlayOnceThisFrame(m_properties->m_vanishSFXID);
    // Raised before the vanish sprite replaces the picture, because ObjectivesHud may start a
    // flight from this tile's image.
    TileRemoved.Raise(*this, scoring);
    // The delay is divided by the speed scale: 0.4 seconds at scale 2 wait for 0.2.
    if (m_properties->m_vanishDelayTime > 0)
        co_yield engine::Seconds(m_properties->m_vanishDelayTime / ms_speedScale);
    ShowHeldScore();
    if (m_image && !m_properties->m_vanishSprites.empty())
        m_image->SetSprite(m_properties->GetVanishSprite(colour));
    // A vanish time of 0 skips the loop, so the division inside never meets a zero.
    for (float t = 0; t < Life().m_vanishTime; t += GetStep()) {
        SetScale(Life().m_vanishCurve.Evaluate(t / Life().m_vanishTime) * m_properties->m_vanishScale);
        co_yield NextFrame();
    }
    End();
}

// Moves the tile into the cell of the event while stretching it, then ends it. MergeColour takes
// its own position curve and also swings out sideways.
Routine TileRenderer::Merge(TileEvent event) {
    const Vector2 start = m_boardCoords, target(event.m_x, event.m_y);
    const bool isAcross = IsAcross(target);
    // The two scale curves belong to the direction of travel and the direction across it, so they
    // change axes with the way the tile moves.
    const AnimationCurve& xScale = isAcross ? Life().m_mergeAnimPosScale : Life().m_mergeAnimPerpScale;
    const AnimationCurve& yScale = isAcross ? Life().m_mergeAnimPerpScale : Life().m_mergeAnimPosScale;
    const bool swings = event.m_type == TileEvent::EventType::MergeColour;
    const AnimationCurve& way = swings ? Life().m_mergeAnim5PosCurve : Life().m_mergeAnimPosCurve;
    m_state = StateType::Merging;
    StopSpawnEffect();
    ReleaseSelectionMarker();
    // Merged tiles count as scoring only until SuperQuibTimeBegun is set.
    TileRemoved.Raise(*this, !BoardProperties::SuperQuibTimeBegun);
    ShowHeldScore();
    for (float t = 0; t < Life().m_mergeAnimTime; t += GetStep()) {
        const float u = t / Life().m_mergeAnimTime;
        SetScale(xScale.Evaluate(u, u) * GetNormalScale(), yScale.Evaluate(u, u) * GetNormalScale());
        // Unclamped, so a curve that goes above 1 carries the tile past the target and back.
        Vector2 place = LerpUnclamped(start, target, way.Evaluate(u, u));
        const Vector2 left = target - m_boardCoords;
        // Turns the remaining way by a quarter and brings it to length 1 before the curve scales
        // it: (3, 4) becomes (0.8, -0.6). At the target the length is 0 and the division has to be
        // skipped.
        if (swings && left != Vector2(0, 0))
            place += Vector2(left.y, -left.x) / std::hypot(left.x, left.y) * Life().m_mergeAnim5PerpCurve.Evaluate(u, u);
        SetBoardPosition(place);
        co_yield NextFrame();
    }
    End();
}

// The renderer goes back to its pool.
void TileRenderer::End() {
    // Listeners are told while the object is still active and its state is not yet Dead.
    TileFullyVanished.Raise(*this, true);
    GetObject().SetActive(false);
    m_state = StateType::Dead;
    LeaveMovement();
}

// Gives null without a manager or when nothing could be spawned, so callers that use the result
// must check it.
ParticleEffect* TileRenderer::StartEffect(uint32_t id, int variant) {
    ParticleEffect* effect = ParticleEffectManager ? ParticleEffectManager->SpawnEffect(id, variant) : nullptr;
    if (!effect)
        return nullptr;
    BoardLayout::Place(effect->GetRect(), m_boardCoords, m_properties->m_scale);
    effect->SetColour(m_tileColour);
    return effect;
}

// Copies are pooled, so the remembered one may have ended and now serve another tile. Only while
// this renderer is still its holder may it be used or stopped.
ParticleEffect* TileRenderer::GetSpawnEffect() const {
    return m_spawnEffect && m_spawnEffect->IsHeldBy(*this) ? m_spawnEffect.Get() : nullptr;
}

void TileRenderer::StopSpawnEffect() {
    // GetSpawnEffect may give null here, which StopEffect ignores. An effect that has passed to
    // another holder is thus left running.
    if (ParticleEffectManager)
        ParticleEffectManager->StopEffect(GetSpawnEffect());
    m_spawnEffect = nullptr;
}

// The target is taken by value, so the routine keeps its own reference across the delay and reads
// it only afterwards.
Routine TileRenderer::LaunchColourBomb(engine::Ref<TileRenderer> target) {
    co_yield engine::Seconds(Life().m_colourBombDelay / ms_speedScale);
    LaunchNuke(target.Get());
}

void TileRenderer::LaunchNuke(TileRenderer* target) {
    if (!NukeFlyerManager || !target)
        return;
    engine::SceneObject* flyer =
        NukeFlyerManager->FlyObject(&GetRect(), GetRect().GetAnchoredPosition(), target->GetRect().GetAnchoredPosition(),
                                    engine::Bind<&TileRenderer::BombArrived>(this, GetArrivalSound()));
    if (!flyer)
        return;
    if (auto* trail = flyer->GetComponentInChildren<engine::TrailGraphic>())
        trail->SetRibbonColour(Life().GetTileColour(target->m_tileColour));
    BoardLayout::Place(*flyer->FindRect(), m_boardCoords, m_properties->m_scale);
}

uint32_t TileRenderer::GetArrivalSound() const {
    const TileType type = m_properties->m_tileType;
    return type == TileType::Big2x2Bomb ? kBigBombArrivalSound : type == TileType::Fish ? kFishLandSound : 0;
}

// The renderer may show another tile by now.
void TileRenderer::BombArrived(uint32_t sound) {
    AudioHandler::PlayOnceThisFrame(sound);
}

void TileRenderer::LaunchFish(TileRenderer* target) {
    if (!LoopyFishFlyerManager || !target || !m_image || !target->m_image)
        return;
    // The sprite changes before the launch, so the flyer is given an image that already shows the
    // vanish sprite.
    if (!m_properties->m_vanishSprites.empty())
        m_image->SetSprite(m_properties->GetVanishSprite(int(m_tileColour) - 1));
    LoopyFishFlyerManager->FlyObject(m_image->GetRect(), target->m_image->GetRect(),
                                     engine::Bind<&TileRenderer::BombArrived>(this, GetArrivalSound()));
    AudioHandler::PlayOnceThisFrame(kFishLaunchSound);
    AudioHandler::PlayOnceThisFrame(kFishLandSound);
}

// Sends a sweep along the row or column of this tile to the given end cell, which may lie outside
// the board.
void TileRenderer::LaunchLineBomb(int endX, int endY) {
    if (!LineFlyerManager)
        return;
    constexpr int kBeyond = 10;        // cells that a sweep flies on when it leaves the board
    constexpr int kBeyondUpwards = 26; // over the stage
    // Rounded to whole cells, so a tile that has not quite settled, say at y 2.98, still matches
    // an end in row 3 in the comparison below.
    const Vector2 own = glm::round(m_boardCoords);
    Vector2 end(endX, endY);
    if (Life().m_offBoardLineBomb) {
        // With m_offBoardLineBomb an end at x -1 moves to -10, and one at y -1 to -26. An end on
        // the board stays as it is.
        end.x += endX < 0 ? 1 - kBeyond : endX >= BoardProperties::BoardWidth ? kBeyond : 0;
        end.y += endY < 0 ? 1 - kBeyondUpwards : endY >= BoardProperties::BoardHeight ? kBeyond : 0;
    }
    Vector2 way = end.y == own.y ? Vector2(end.x - own.x, 0) : Vector2(0, end.y - own.y);
    // From cell 3 to cell 0 the way is -3 and becomes -2.5. A way of 0 has sign 0 and stays 0.
    way -= glm::sign(way) * 0.5f; // up to the near edge of the last cell
    const Vector2 start = GetRect().GetAnchoredPosition();
    // Rows count downwards on the board while anchored positions grow upwards, so y changes its
    // sign.
    const Vector2 destination = start + way * BoardLayout::GetCellSize() * Vector2(1, -1);
    // A tile whose colour value is 0 would give -1 and uses the first flyer instead.
    const int colour = std::max(int(m_tileColour) - 1, 0);
    if (engine::SceneObject* flyer = LineFlyerManager->FlyObject(colour, &GetRect(), start, destination, {}))
        BoardLayout::Place(*flyer->FindRect(), m_boardCoords, m_properties->m_scale);
}

void TileRenderer::PlayCascadeSound(int step) {
    // Steps from 0 to 3 take their own sound; step 7 repeats the last one and a negative step
    // plays the first.
    AudioHandler::PlayOnceThisFrame(kCascadeSounds[std::clamp(step, 0, int(std::size(kCascadeSounds)) - 1)]);
}

void TileRenderer::HealthChange(int health) {
    if (m_image && m_properties->HasProperty(TileProperty::SpriteFromHealth))
        m_image->SetSprite(m_properties->GetSprite(health - 1));
    // The loss that brings health to zero shows no loss effect and plays no loss sound.
    if (health <= 0)
        return;
    StartEffect(m_properties->m_healthLossVFXID, int(m_tileColour) - 1);
    AudioHandler::PlayOnceThisFrame(m_properties->m_healthLossSFXID);
}

void TileRenderer::IncreaseValue(int value) {
    m_value = value;
    const bool isYinYang = m_properties->m_tileType == TileType::YinYang;
    if (m_counterText) {
        // The parent is switched rather than the text alone, so whatever else sits under it
        // disappears as well while the value is 1 or less.
        m_counterText->GetObject().GetParent()->SetActive(value > 1);
        // YinYang shows one less than its value: 3 appears as 2, other tiles show 3.
        m_counterText->SetText(std::to_string(isYinYang ? value - 1 : value));
    }
    if (isYinYang && value > 1 && m_tile && m_image)
        m_image->SetSprite(m_properties->GetSprite(m_tile->Health() - 1)); // charged
}

void TileRenderer::BombTimerChange(int timer) {
    // Zero is still written out; only a negative timer empties the text.
    if (m_bombTimer)
        m_bombTimer->SetText(timer >= 0 ? std::to_string(timer) : "");
}

void TileRenderer::SelectByTap(bool selected) {
    if (!m_animator)
        return;
    m_animator->SetTrigger(selected ? "SingleTap" : "CancelTap");
    if (!selected)
        return ReleaseSelectionMarker();
    if (!SelectedTile)
        return;
    // There is one marker for all tiles, so selecting moves it here from wherever it was.
    SelectedTile->SetParent(GetObject().GetParent(), false);
    BoardLayout::Place(*SelectedTile->FindRect(), m_boardCoords, m_properties->m_scale);
    SelectedTile->SetAsFirstSibling();
    SelectedTile->SetActive(true);
    // Recording the new owner means that a later cancel from the previously selected tile leaves
    // the marker alone.
    ms_selectedTileRenderer = this;
}

void TileRenderer::ReleaseSelectionMarker() {
    // Vanish and Merge call this for every tile, but only the owner may hide the marker.
    if (ms_selectedTileRenderer != this)
        return;
    if (SelectedTile)
        SelectedTile->SetActive(false);
    ms_selectedTileRenderer = nullptr;
}

// The tile is still on its way to the exit.
Routine TileRenderer::SplashAtExit(Vector2 cell) {
    constexpr float kNear = 0.9f;
    // For an exit at y 9 this waits until the tile has reached 8.1, a little before it arrives.
    while (m_boardCoords.y < cell.y - kNear)
        co_yield NextFrame();
    ParticleEffect* effect =
        ParticleEffectManager ? ParticleEffectManager->SpawnEffect(m_properties->m_arriveAtExitVFXID) : nullptr;
    if (effect)
        BoardLayout::Place(effect->GetRect(), cell - Vector2(0, 0.5f), m_properties->m_scale);
    AudioHandler::PlayOnceThisFrame(m_properties->m_arriveAtExitSFXID);
    InstantMessageSystem::SendMessage("WEIGHT_ARRIVES_AT_EXIT");
}

void TileRenderer::SpawnFloatyScore(int points) {
    if (FloatyScorePool && BoardProperties::ShowFloatyScores)
        FloatyScorePool->CreateFloatyScore(*this, points, GetTransform().GetPosition());
    // Raised even when no floating number is shown, because ObjectivesHud adds the points to the
    // rendered score from this event.
    FloatyScored.Raise(*this, points);
}

void TileRenderer::ShowHeldScore() {
    // The held points are taken and cleared in one step, so a second call shows nothing and the
    // points are not counted twice.
    if (const int points = std::exchange(m_score, 0))
        SpawnFloatyScore(points);
}

} // namespace game
