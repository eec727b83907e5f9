/*
 * Plays the opening of a level as one chain of routines. Run first waits for Preview, which
 * borrows the two plates from the top panel and shows them on the card; then the card flies up
 * while the plates move apart, boosters may be offered, and Vanish returns the plates to the top
 * panel. Messages sent on the way tell others when to fade in the objectives, slide in the board
 * and treat the opening as over. If a needed part is not set, a short form sends the same messages
 * and still enables the controls.
 */
#include "match3/view/ObjectivePanelAnimation.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Clock.h"
#include "engine/core/RectTransform.h"
#include "framework/CoroutineUtils.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/view/ObjectivePanel.h"
#include "services/AudioHandler.h"
#include "services/SceneController.h"

namespace game {

using engine::Clock;
using engine::RectTransform;
using engine::Routine;
using engine::Seconds;
using engine::Vector2;

void ObjectivePanelAnimation::Describe(engine::Describer<ObjectivePanelAnimation>& type) {
    type.Base<LevelIntro>()
        .Field<&ObjectivePanelAnimation::m_previewContent>("m_previewContent")
        .Field<&ObjectivePanelAnimation::m_topPanel>("m_topPanel")
        .Field<&ObjectivePanelAnimation::m_objectiveHolder>("m_objectiveHolder")
        .Field<&ObjectivePanelAnimation::m_remainingMoves>("m_remainingMoves")
        .Field<&ObjectivePanelAnimation::m_scoreBar>("m_scoreBar")
        .Field<&ObjectivePanelAnimation::m_objectivePanel>("m_objectivePanel")
        .Field<&ObjectivePanelAnimation::m_objectiveTextAnimator>("m_objectiveTextAnimator")
        .Field<&ObjectivePanelAnimation::m_boosterChoicePopup>("m_boosterChoicePopup")
        .Field<&ObjectivePanelAnimation::m_appearCurve>("m_appearCurve")
        .Field<&ObjectivePanelAnimation::m_flyUpCurve>("m_flyUpCurve")
        .Field<&ObjectivePanelAnimation::m_vanishCurve>("m_vanishCurve")
        .Field<&ObjectivePanelAnimation::m_appearDuration>("m_appearDuration")
        .Field<&ObjectivePanelAnimation::m_textPulseDuration>("m_textPulseDuration")
        .Field<&ObjectivePanelAnimation::m_objectiveAppearDuration>("m_objectiveAppearDuration")
        .Field<&ObjectivePanelAnimation::m_remainingMovesAppearDuration>("m_remainingMovesAppearDuration")
        .Field<&ObjectivePanelAnimation::m_preFlyUpDelay>("m_preFlyUpDelay")
        .Field<&ObjectivePanelAnimation::m_flyUpDuration>("m_flyUpDuration")
        .Field<&ObjectivePanelAnimation::m_preVanishDelay>("m_preVanishDelay")
        .Field<&ObjectivePanelAnimation::m_vanishDuration>("m_vanishDuration")
        .Field<&ObjectivePanelAnimation::m_scoreBarFadeDuration>("m_scoreBarFadeDuration")
        .Field<&ObjectivePanelAnimation::m_waitsForPlayer>("m_waitsForPlayer");
}

void ObjectivePanelAnimation::WhenCreated() {
    if (!m_previewContent)
        return;
    // ShowPreview changes this width and scale later, so the original values are kept now, as the
    // state to return to for a part of 1.
    m_previewWidth = m_previewContent->FindRect()->GetWidth();
    m_previewScale = m_previewContent->GetTransform().GetLocalScale().x;
    // Run moves the top panel to the end of its siblings; this index lets Preview and Vanish put
    // it back.
    m_topPanelIndex = m_topPanel ? m_topPanel->GetSiblingIndex() : 0;
}

// The level begins all the same when there is nothing to show.
Routine ObjectivePanelAnimation::RunWithoutPlates(engine::Ref<BoardManager> level) {
    // Keeps the messages in the same order as the full opening, so listeners need not know which
    // form ran.
    InstantMessageSystem::SendMessage("OBJECTIVES_FADEIN");
    co_yield level->ShowInitialExtraMoves();
    InstantMessageSystem::SendMessage("BOARD_LERPIN_TO_MATCH3");
    co_yield ShowDanceBucketUnlockAndEnableInput(level);
    InstantMessageSystem::SendMessage(COMPLETED_MESSAGE);
}

Routine ObjectivePanelAnimation::Run(engine::Ref<BoardManager> level) {
    // These four are used below without further checks. The score bar, the objective panel, the
    // text animator and the booster popup are optional and are tested where they are used.
    if (!m_previewContent || !m_topPanel || !m_objectiveHolder || !m_remainingMoves)
        co_return co_yield RunWithoutPlates(level);
    // Checks again each frame, so the card does not open while a scene is still loading.
    while (m_waitsForPlayer && SceneController::IsLoading())
        co_yield engine::NextFrame();
    co_yield Preview(level);

    AudioHandler::Play("ui_BRX_popup_close");
    m_topPanel->SetAsLastSibling();
    InstantMessageSystem::SendMessage("BOARD_LERPIN_TO_MATCH3");
    // Waits for both. They take the same m_flyUpDuration, so the plates reach their full distance
    // as the card arrives.
    co_yield CoroutineGroup::StartAndWaitForAll(this, {Animate(m_flyUpCurve, m_flyUpDuration), MoveApart()});
    if (m_boosterChoicePopup && OffersBoosters())
        co_yield m_boosterChoicePopup->ShowPopup();
    co_yield Seconds(m_preVanishDelay);
    // The controls can come on while the plates are still on their way, but the opening counts as
    // over only when both routines are done.
    co_yield CoroutineGroup::StartAndWaitForAll(this, {Vanish(), ShowDanceBucketUnlockAndEnableInput(level)});
    GetObject().SetActive(false);
    InstantMessageSystem::SendMessage(COMPLETED_MESSAGE);
}

// What there is to do, then in how many moves.
Routine ObjectivePanelAnimation::Preview(engine::Ref<BoardManager> level) {
    if (m_objectivePanel)
        m_objectivePanel->SetupBannerText(*BoardManager::Generator);
    GetObject().SetActive(false); // an attempt that was broken off has left it open
    GetObject().SetActive(true);
    // Run may have been broken off after it moved the top panel to the end, so the order is
    // restored here as well as in Vanish.
    m_topPanel->SetSiblingIndex(m_topPanelIndex);
    // MoveApart may have left the content wide and at normal scale; a new preview starts from the
    // full one.
    ShowPreview(1);
    // The score bar stays invisible until Vanish fades it in at the very end.
    if (m_scoreBar)
        m_scoreBar->SetAlpha(0);
    for (const auto& plate : {m_objectiveHolder, m_remainingMoves}) {
        // Both plates start hidden, so that they can appear one after the other once the card is
        // in place.
        plate->GetObject().SetActive(false);
        plate->GetObject().SetParent(m_previewContent.Get(), false);
    }
    AudioHandler::Play("ui_BRX_popup_open");
    co_yield Animate(m_appearCurve, m_appearDuration);
    if (m_objectiveTextAnimator) {
        m_objectiveTextAnimator->SetTrigger("Pulse");
        co_yield Seconds(m_textPulseDuration);
    }
    InstantMessageSystem::SendMessage("OBJECTIVES_FADEIN");
    m_objectiveHolder->GetObject().SetActive(true);
    co_yield Seconds(m_objectiveAppearDuration);
    m_remainingMoves->GetObject().SetActive(true);
    co_yield Seconds(m_remainingMovesAppearDuration);
    // Comes after the plate with the remaining moves is shown, and the card stays until the extra
    // moves have been dealt with.
    co_yield level->ShowInitialExtraMoves();
    co_yield Seconds(m_preFlyUpDelay);
}

bool ObjectivePanelAnimation::OffersBoosters() {
    const DiaryLevelInfo* const diaryLevel = BoardManager::Generator->DiaryLevel();
    // A level without diary data has no setting that could hide the boosters, so it offers them.
    return !diaryLevel || diaryLevel->PreMatchBoosterAvailability != PreMatchBoosterAvailability::Hidden;
}

Routine ObjectivePanelAnimation::ShowDanceBucketUnlockAndEnableInput(engine::Ref<BoardManager> level) {
    // Buckets are optional. If there are any, their unlocking runs to its end before the player
    // gets control.
    if (const auto buckets = level->GetBuckets())
        co_yield buckets->ShowUnlock();
    level->EnableControls(true, BoardManager::ControlEnableReason::Manager);
}

// The plates pass the couple on both sides, as far apart as they will stand above it.
Routine ObjectivePanelAnimation::MoveApart() {
    for (float t = 0; t < m_flyUpDuration;) {
        // Time is added before it is used, so the last pass has t at or past the duration, the
        // clamp gives 0, and the content ends exactly at the width of the top panel.
        t += Clock::GetDeltaTime();
        const float left = 1 - engine::Clamp01(t / m_flyUpDuration);
        // The cube makes the movement fast at first and gentle at the end: at half the time 0.125
        // is left, so seven eighths of the way are done.
        ShowPreview(left * left * left);
        co_yield engine::NextFrame();
    }
}

// Of a whole preview the plates are large and close together; of none they are as in the top panel.
void ObjectivePanelAnimation::ShowPreview(float part) {
    RectTransform& content = *m_previewContent->FindRect();
    // With a top panel of 1000, a preview of 600 and a part of 0.125 the width is 950; a preview
    // scale of 1.5 gives 1.0625 below.
    content.SetSize(engine::Axis::Horizontal, engine::Lerp(m_topPanel->FindRect()->GetWidth(), m_previewWidth, part));
    content.SetLocalScale(engine::Vector3(engine::Lerp(1.f, m_previewScale, part)));
}

Routine ObjectivePanelAnimation::Vanish() {
    for (const auto& plate : {m_objectiveHolder, m_remainingMoves}) {
        // Home has to be read before the change of parent. By now the content has the width and
        // scale it gets for a part of 0, so a position in it also fits the top panel. MoveHome
        // takes its start only after the change.
        const Vector2 home = plate->GetAnchoredPosition();
        plate->GetObject().SetParent(m_topPanel.Get());
        // Started without waiting, so both plates move while the card vanishes; all three take
        // m_vanishDuration.
        StartRoutine(MoveHome(plate, home));
    }
    co_yield Animate(m_vanishCurve, m_vanishDuration);
    m_topPanel->SetSiblingIndex(m_topPanelIndex);
    co_yield Fade(m_scoreBar, 0, 1, m_scoreBarFadeDuration);
}

// The top panel is wider than the preview, which shows them larger.
Routine ObjectivePanelAnimation::MoveHome(engine::Ref<RectTransform> plate, Vector2 home) {
    const Vector2 start = plate->GetAnchoredPosition();
    const engine::Vector3 startScale = plate->GetLocalScale(), homeScale(1, 1, 1);
    // The curve spans the whole duration, so the elapsed time goes in as it is, without dividing.
    const engine::AnimationCurve ease = engine::AnimationCurve::FromTo(0, 0, m_vanishDuration, 1, engine::Easing::InOutCubic);
    for (float t = 0; t < m_vanishDuration; t += Clock::GetDeltaTime()) {
        plate->SetAnchoredPosition(engine::Lerp(start, home, ease.Evaluate(t)));
        plate->SetLocalScale(engine::Lerp(startScale, homeScale, ease.Evaluate(t)));
        co_yield engine::NextFrame();
    }
    // The loop stops before the curve is evaluated at its end, so the exact place and scale are
    // set here.
    plate->SetAnchoredPosition(home);
    plate->SetLocalScale(homeScale);
}

float ObjectivePanelAnimation::GetTopHeight() const {
    // Expressed in the space of the card's parent, the same one in which Animate sets the card's
    // local position.
    return GetObject().GetParent()->GetTransform().InverseTransformPoint(m_topPanel->GetTransform().GetPosition()).y;
}

Routine ObjectivePanelAnimation::Animate(engine::AnimationCurve curve, float duration) {
    // The curve may have a length of its own; playback is stretched or squeezed to the duration.
    // With an end of 2 and a duration of 0.5, a frame of 0.05 seconds advances the curve by 0.2.
    const float end = curve.GetEndTime();
    const float height = GetTopHeight();
    for (float t = 0; t < end;) {
        // Stopping at the end makes the last pass show the final value of the curve. A duration of
        // 0 or less goes there in one step, which also avoids the division.
        t = duration > 0 ? std::min(t + Clock::GetDeltaTime() * end / duration, end) : end;
        engine::Vector3 place = GetTransform().GetLocalPosition();
        place.y = curve.Evaluate(t) * height;
        GetTransform().SetLocalPosition(place);
        co_yield engine::NextFrame();
    }
}

Routine ObjectivePanelAnimation::Fade(engine::Ref<engine::CanvasGroup> group, float start, float end, float duration) {
    // The group is tested in each pass, so a missing one ends the fade at once and Vanish need not
    // check for it.
    for (float t = 0; group && t < duration;) {
        t += Clock::GetDeltaTime();
        group->SetAlpha(engine::Lerp(start, end, t / duration));
        co_yield engine::NextFrame();
    }
    // Sets the exact end, since the last step can run past the duration; with a duration of 0 this
    // is the only change.
    if (group)
        group->SetAlpha(end);
}

} // namespace game
