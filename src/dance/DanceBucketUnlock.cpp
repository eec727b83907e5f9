/*
 * Plays a banner for a learnt step whose picture then flies to its bucket. Setup takes colour and
 * pictures from the renderer, which must have its step's sprite by then, and starts the routine
 * that destroys the object after the animation. Meanwhile EachLateFrame places the picture by
 * m_wayToBucket, which the animation drives.
 */
#include "dance/DanceBucketUnlock.h"

#include "dance/DanceBucketRenderer.h"
#include "engine/animation/Animator.h"
#include "engine/core/RectTransform.h"
#include "match3/rules/BoardProperties.h"
#include "services/AudioHandler.h"

namespace game {

void DanceBucketUnlock::Describe(engine::Describer<DanceBucketUnlock>& type) {
    type.Base<Component>()
        .Field<&DanceBucketUnlock::m_bannerImage>("m_bannerImage")
        .Field<&DanceBucketUnlock::m_danceMoveImage>("m_danceMoveImage")
        .Field<&DanceBucketUnlock::m_tileImage>("m_tileImage")
        .Field<&DanceBucketUnlock::m_animator>("m_animator")
        .Field<&DanceBucketUnlock::m_wayToBucket>("m_wayToBucket");
}

void DanceBucketUnlock::Setup(const DanceBucketRenderer& renderer) {
    const TileColour colour = renderer.GetTileColour();
    m_bucket = renderer.GetFlyerOrigin();
    if (m_bannerImage)
        m_bannerImage->SetColour(BoardProperties::BoardLifeParameters.GetTileColour(colour).WithAlpha(m_bannerImage->GetAlpha()));
    if (m_danceMoveImage)
        m_danceMoveImage->SetSprite(renderer.GetDanceMoveSprite());
    const TileProperties* const piece = BoardProperties::ReferenceTiles->GetProperties(TileType::Tile);
    if (m_tileImage && piece)
        m_tileImage->SetSprite(piece->GetSprite(int(colour) - 1));
    StartRoutine(DestroyAfterAnimation());
}

void DanceBucketUnlock::EachLateFrame() {
    if (!m_danceMoveImage || !m_bucket)
        return;
    engine::RectTransform& step = m_danceMoveImage->GetRect();
    // Until the flight starts, the resting place is noted anew; afterwards it stays fixed, since
    // the picture itself is moving. At 0.25 the picture is a quarter of the way from there to the
    // bucket.
    if (m_wayToBucket <= 0)
        m_home = step.GetPosition();
    else
        step.SetPosition(engine::Lerp(m_home, m_bucket->GetPosition(), m_wayToBucket));
}

engine::Routine DanceBucketUnlock::DestroyAfterAnimation() {
    co_yield engine::EndOfFrame(); // the animator has begun by then
    AudioHandler::PlayOnceThisFrame("ui_BRX_match3_danceStep_banner");
    // During a transition the current state is on its way out, so the length of the next one
    // counts. Without an animator the object goes at once.
    if (m_animator)
        co_yield engine::Seconds(
            (m_animator->IsInTransition() ? m_animator->GetNextState() : m_animator->GetCurrentState()).length);
    engine::Destroy(&GetObject());
}

} // namespace game
