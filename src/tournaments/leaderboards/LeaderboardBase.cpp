/*
 * Fills a scrolling list of rows and can make the last row climb it, swap by swap, while its score
 * counts up. GenerateLeaderboard must come first, because it clears the state that
 * SetupToAnimateWholeSequence and SetupToAppear then set. EachFrame does the rest: one frame to
 * settle the rows, a wait for the list to come in, then Climb until FinishClimb. A climb doesn't
 * reorder m_rows: it changes the rows' places, sibling order and position numbers, so m_climber
 * and m_passed stay indexes into the list as it was filled. SkipAnimation takes the same steps at
 * once.
 */
#include "tournaments/leaderboards/LeaderboardBase.h"

#include "engine/canvas/Layout.h"
#include "engine/core/Clock.h"
#include "fashion/CharacterCustomisation.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"
#include "ui/StickyScrollbarEntries.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Axis;
using engine::Vector3;

namespace {

// EachFrame waits for the end of this state before the climb starts or the list may be scrolled.
constexpr engine::AnimatorName kAppearState = "LeaderboardAppear";
constexpr SoundId kProgressLoop = "ui_BRX_leaderboard_climb";
constexpr SoundId kFirst = "ui_BRX_leaderboard_first";
constexpr float kFadeTime = 0.05f;
constexpr float kArrived = 0.0001f;
constexpr float kHopPart = 0.1f; // of a swap: its end is a hop

Vector3 GetPlace(const LeaderboardPlayer& row) {
    return row.GetTransform().GetLocalPosition();
}
void SetPlace(const LeaderboardPlayer& row, const Vector3& place) {
    row.GetTransform().SetLocalPosition(place);
}

// Stops at the target instead of overshooting: from 500 towards 420 with a down step of 100 gives
// 420, not 400.
float MoveTowards(float value, float target, float down, float up) {
    return value > target ? std::max(value - down, target) : std::min(value + up, target);
}
// A distance within the step lands exactly on the target. This also covers a distance of zero,
// which would otherwise be divided by.
Vector3 MoveTowards(const Vector3& from, const Vector3& to, float step) {
    const Vector3 way = to - from;
    const float distance = glm::length(way);
    return distance <= step ? to : from + way * (step / distance);
}

} // namespace

void LeaderboardBase::Describe(engine::Describer<LeaderboardBase>& type) {
    type.Base<LevelTable>()
        .Field<&LeaderboardBase::m_contentParent>("m_contentParent")
        .Field<&LeaderboardBase::m_fakeEntriesCount>("m_fakeEntriesCount")
        .Field<&LeaderboardBase::m_playerTemplate>("m_playerTemplate")
        .Field<&LeaderboardBase::m_descelerationSpeed>("m_descelerationSpeed")
        .Field<&LeaderboardBase::m_decelerationStartPeople>("m_decelerationStartPeople")
        .Field<&LeaderboardBase::m_accelerationSpeed>("m_accelerationSpeed")
        .Field<&LeaderboardBase::m_startSpeed>("m_startSpeed")
        .Field<&LeaderboardBase::m_fastSpeed>("m_fastSpeed")
        .Field<&LeaderboardBase::m_endSpeed>("m_endSpeed")
        .Field<&LeaderboardBase::m_hopSpeed>("m_hopSpeed")
        .Field<&LeaderboardBase::m_speedCurve>("m_speedCurve")
        .Field<&LeaderboardBase::m_stickyEntries>("m_stickyEntries")
        .Field<&LeaderboardBase::m_scrollBar>("m_scrollBar")
        .Field<&LeaderboardBase::m_animator>("m_animator");
}

// ---- The list

void LeaderboardBase::GenerateLeaderboard(const Entries& entries, std::string levelID, bool sticksOwnRow, bool isClickable) {
    BeginGeneration(std::move(levelID), sticksOwnRow, int(entries.size()));
    for (size_t i = 0; i < entries.size(); ++i) {
        entries[i]->Position = int32_t(i);
        SetupPlayerEntry(*entries[i], isClickable);
    }
    for (size_t i = entries.size(); i < m_rows.size(); ++i)
        m_rows[i]->GetObject().SetActive(false);
    m_settup = true;
}

// Runs before the rows are filled, since SetupPlayerEntry sets the own position that is cleared
// here. The selected row is merely forgotten: SetupPlayer takes the mark off each row that is used
// again. An earlier climb is dropped too, so a new one has to be set up after this.
void LeaderboardBase::BeginGeneration(std::string levelID, bool sticksOwnRow, int count) {
    m_levelID = std::move(levelID);
    m_playersCount = count;
    m_currentlyEquippedPosition = m_ownPosition = -1;
    m_selectedPlayer = nullptr;
    m_addStickyEntries = sticksOwnRow;
    m_animate = false;
    m_accelleratedSpeed = m_previousSpeed = 0;
    m_viewportContentStage = ViewportContentStage::Initial;
    m_speedStage = SpeedStage::Start;
    // A climb switches the layout rules off; without them the new list would keep the places of
    // the old one.
    ArrangeRows(true);
}

void LeaderboardBase::ArrangeRows(bool on) const {
    if (!m_contentParent)
        return;
    for (engine::Component* const component : m_contentParent->GetComponents())
        if (auto* const rule = dynamic_cast<engine::LayoutRule*>(component))
            rule->SetEnabled(on);
}

// Entries must come in order of position from 0, because a row is created only when the index is
// exactly one past the last.
void LeaderboardBase::SetupPlayerEntry(const FacebookLeaderboardEntry& entry, bool isClickable) {
    const auto index = size_t(entry.Position);
    if (index == m_rows.size())
        m_rows.emplace_back(&m_playerTemplate->InstantiateAs<LeaderboardPlayer>(m_contentParent.Get()));
    LeaderboardPlayer& row = *m_rows[index];
    row.GetObject().SetSiblingIndex(index); // an earlier climb has mixed them up
    row.GetObject().SetActive(true);
    // SetupPlayer clears the picture and the link to the pinned copy, so it has to come before
    // SetPicture.
    row.SetupPlayer(entry.Position, entry.Name, entry.Score, false, entry.IsPlayer);
    row.SetPicture(entry.Picture);
    if (isClickable)
        row.SetOnClick(engine::Bind<&LeaderboardBase::RowPressed>(this, int(index)));
    else
        row.DisableButton();
    if (!entry.IsPlayer)
        return;
    m_currentlyEquippedPosition = m_ownPosition = entry.Position;
    SetupAsSelected(&row);
}

void LeaderboardBase::EnableContent(bool enable) {
    GeneralHelpers::Enable(m_contentParent.Get(), enable);
}

bool LeaderboardBase::SelectPlayer(int position) {
    // A negative position turns into a huge size_t and is turned away by the same comparison as
    // one past the end.
    if (position == m_currentlyEquippedPosition || size_t(position) >= m_rows.size())
        return false;
    m_currentlyEquippedPosition = position;
    SetupAsSelected(m_rows[size_t(position)].Get());
    return true;
}

// The old mark goes first, so choosing the row that is marked already leaves it marked.
void LeaderboardBase::SetupAsSelected(LeaderboardPlayer* row) {
    if (m_selectedPlayer)
        m_selectedPlayer->SetSelected(false);
    m_selectedPlayer = row;
    if (row) // with the list, its rows may go first
        row->SetSelected(true);
}

void LeaderboardBase::ResetCostumeOverride(bool curtain) {
    // The exchange lets only the first call after another player's clothes were shown do the work;
    // repeated calls change nothing.
    if (!std::exchange(m_viewingOtherPlayer, false))
        return;
    if (CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale())
        heroine->SetRendererCostume(heroine->GetPlayerCostume(), curtain);
    if (GetObject().IsActiveInHierarchy())
        SelectOwnRow();
}

void LeaderboardBase::SelectOwnRow() {
    if (m_selectedPlayer)
        m_selectedPlayer->SetSelected(false);
    m_selectedPlayer = nullptr;
    // With no own row this becomes -1, which means that no row is chosen.
    m_currentlyEquippedPosition = m_ownPosition;
    if (m_ownPosition >= 0)
        SetupAsSelected(m_rows[size_t(m_ownPosition)].Get());
}

// ---- Coming in

void LeaderboardBase::SetupToAppear() {
    // A list of one row, or one without an animator, is simply there, with no coming in to wait
    // for.
    m_appearing = m_animator && m_playersCount > 1;
    if (!m_appearing)
        return;
    m_animator->SetTrigger("appear");
    if (!m_scrollBar)
        return;
    // Before a climb the list stays at the lower end, where the climbing row starts, so it is
    // centred only when there is none.
    if (!m_animate && m_ownPosition >= 0)
        m_scrollBar->CentreOn(m_rows[size_t(m_ownPosition)]->GetRect());
    // Scrolling by hand stays off until the list has come in, or until FinishClimb when there is a
    // climb.
    m_scrollBar->SetScrolls(Axis::Vertical, false);
}

// Expects the list best first with the player's row last. If there is no row above, or it has more
// points, the score is just written into the row and nothing climbs.
void LeaderboardBase::SetupToAnimateWholeSequence(int64_t score) {
    if (m_playersCount == 0)
        return;
    m_currentPlayerScore = score;
    m_climber = m_playersCount - 1;
    m_passed = m_climber - 1;
    if (m_passed < 0 || score < Passed().GetCurrentPoints()) {
        Climbing().SetCurrentPoints(score);
    } else {
        // Rows with an equal score are passed too. With 900, 700 and 500 above the player and a
        // score of 700, the goal moves from 3 to 2 and then to 1, and stops below the 900.
        m_expectedPosition = m_climber;
        while (m_expectedPosition > 0 && m_rows[size_t(m_expectedPosition) - 1]->GetCurrentPoints() <= score)
            --m_expectedPosition;
        m_animate = true;
        AudioHandler::Play(kProgressLoop);
    }
    if (m_scrollBar) {
        engine::UpdateLayout();
        m_scrollBar->SetNormalisedPosition({0, 0});
    }
    SetupToAppear();
}

// At most one stage runs in a frame. The frame that ends the coming in only prepares the first
// swap; the rows begin to move in the next one.
void LeaderboardBase::EachFrame() {
    if (std::exchange(m_settup, false))
        return SetupRows();
    if (m_appearing) {
        if (!m_animator || m_animator->HasEnded(kAppearState)) {
            m_appearing = false;
            if (m_animate)
                SetupNewSwapEntries();
            else if (m_scrollBar)
                m_scrollBar->SetScrolls(Axis::Vertical, true);
        }
    } else if (m_animate) {
        Climb(float(engine::Clock::GetDeltaTime()));
    }
}

void LeaderboardBase::SetupRows() {
    for (int i = 0; i < m_playersCount; ++i)
        m_rows[size_t(i)]->SetDefaultState();
    if (m_stickyEntries)
        m_stickyEntries->Clear();
    if (m_addStickyEntries && m_ownPosition >= 0)
        StickOwnRow();
    if (!m_animate)
        return;
    // The places read below, and kept once the rules are off, must be those of the finished
    // layout, so this order matters.
    engine::UpdateLayout();
    ArrangeRows(false); // from now on they lie where the climb puts them
    // The way that the speed curve is read over ends one place below the goal. For a climb of a
    // single place that is the climber's own row, so the distance is 0 and becomes 1 to keep the
    // later division valid.
    m_yPositionBeforeFinal = GetPlace(*m_rows[size_t(std::min(m_expectedPosition + 1, m_playersCount - 1))]).y;
    m_distanceToExpectedYPosition = m_yPositionBeforeFinal - GetPlace(Climbing()).y;
    if (m_distanceToExpectedYPosition == 0)
        m_distanceToExpectedYPosition = 1;
}

// Pins a copy of the own row. The copy gets its own click handler, and the row is linked to it so
// that its selection and colours are passed on. If no usable copy comes back, the row stays
// unlinked.
void LeaderboardBase::StickOwnRow() {
    if (!m_stickyEntries)
        return;
    engine::UpdateLayout();
    m_stickyEntries->Initialise();
    LeaderboardPlayer& row = *m_rows[size_t(m_ownPosition)];
    engine::SceneObject* const copy = m_stickyEntries->AddStickyEntry(&row.GetObject());
    LeaderboardPlayer* const pinned = copy ? copy->GetComponent<LeaderboardPlayer>() : nullptr;
    if (!pinned)
        return;
    GeneralHelpers::Enable(copy->GetComponent<engine::Animator>(), false);
    pinned->SetOnClick(engine::Bind<&LeaderboardBase::RowPressed>(this, m_ownPosition));
    row.SetStickyEntry(pinned);
}

// ---- The climb

void LeaderboardBase::SetupNewSwapEntries() {
    m_moveUpLocalPosition = GetPlace(Passed());
    m_moveDownLocalPosition = GetPlace(Climbing());
    m_yDistanceAtSwapStart = m_moveUpLocalPosition.y - m_moveDownLocalPosition.y;
    Climbing().GetObject().SetAsLastSibling(); // in front of the others
    Climbing().TriggerPlayerUp();
    Passed().TriggerPlayerDown();
    m_lowerScore = Climbing().GetCurrentPoints();
    // The last swap counts up to the player's real score, the earlier ones to the score of the row
    // being passed. With 400 and 600 to pass and a score of 650, the first swap ends at 400 and
    // the second at 650.
    m_upperScore = m_passed == m_expectedPosition ? m_currentPlayerScore : Passed().GetCurrentPoints();
}

// The speed is set before the move that uses it. The list is scrolled by what the row rose in this
// frame, before a finished swap can change the targets.
void LeaderboardBase::Climb(float seconds) {
    const float before = GetPlace(Climbing()).y;
    AdjustScrollingSpeed(seconds);
    SwapEntries(seconds);
    ViewportContentMovement(GetPlace(Climbing()).y - before);
    UpdateSwapOnMovementDone();
}

// Start speeds up along the curve, Slow brakes to m_endSpeed, and Hop keeps m_hopSpeed. No branch
// leaves Hop, so that speed lasts for the rest of the climb.
void LeaderboardBase::AdjustScrollingSpeed(float seconds) {
    const float height = GetPlace(Climbing()).y;
    if (m_speedStage == SpeedStage::Start) {
        // With the default of 2 and a goal of 3, a row at position 6 still speeds up, and at
        // position 5 it begins to slow down.
        if (Climbing().GetCurrentPosition() - m_expectedPosition <= m_decelerationStartPeople) {
            m_speedStage = SpeedStage::Slow;
        } else {
            // Of a way of 600 units with 200 left, progress is 400 / 600, about 0.67. The clamp
            // keeps it between 0 and 1 when the row is already past the end of that way.
            const float left = std::clamp(m_yPositionBeforeFinal - height, 0.f, m_distanceToExpectedYPosition);
            const float progress = (m_distanceToExpectedYPosition - left) / m_distanceToExpectedYPosition;
            m_accelleratedSpeed = std::min(m_accelleratedSpeed + m_accelerationSpeed * seconds, m_fastSpeed);
            m_currentSpeed = m_startSpeed + m_speedCurve.Evaluate(progress) * m_accelleratedSpeed;
            // m_previousSpeed holds the highest speed so far. A dip below it is allowed, but once
            // the speed has also fallen under m_endSpeed the braking stage takes over.
            if (m_currentSpeed >= m_previousSpeed) {
                m_previousSpeed = m_currentSpeed;
            } else if (m_currentSpeed < m_endSpeed) {
                m_currentSpeed = m_endSpeed;
                m_speedStage = SpeedStage::Slow;
            }
        }
    }
    // Not an else: the frame that switches to Slow already brakes.
    if (m_speedStage == SpeedStage::Slow) {
        m_currentSpeed = MoveTowards(m_currentSpeed, m_endSpeed, m_descelerationSpeed * seconds, m_accelerationSpeed * seconds);
        if (m_moveUpLocalPosition.y - height < m_yDistanceAtSwapStart * kHopPart) {
            m_speedStage = SpeedStage::Hop;
            m_currentSpeed = m_hopSpeed;
        }
    }
    // A speed equal to the distance makes a swap last one second.
    if (m_currentSpeed <= 0) // the scene's numbers would never let it arrive
        m_currentSpeed = m_yDistanceAtSwapStart;
    // The animations are stretched to the time of a whole swap at this speed: 120 units at 600 a
    // second give 0.2 seconds.
    Climbing().SetAnimationSpeedDependingOnLength(m_yDistanceAtSwapStart / m_currentSpeed);
    Passed().SetAnimationSpeedDependingOnLength(m_yDistanceAtSwapStart / m_currentSpeed);
}

void LeaderboardBase::SwapEntries(float seconds) {
    const Vector3 place = GetPlace(Climbing());
    const float step = m_currentSpeed * seconds;
    SetPlace(Climbing(), MoveTowards(place, m_moveUpLocalPosition, step));
    SetPlace(Passed(), MoveTowards(GetPlace(Passed()), m_moveDownLocalPosition, step));
    // Measured from the place before this frame's step, so the count lags slightly;
    // UpdateSwapOnMovementDone writes the exact end value. A quarter of the way from 400 to 600
    // shows 450. The product is a double because a float can't hold every whole number above
    // 16,777,216.
    const float covered =
        m_yDistanceAtSwapStart > 0 ? std::clamp((place.y - m_moveDownLocalPosition.y) / m_yDistanceAtSwapStart, 0.f, 1.f) : 1;
    Climbing().SetCurrentPoints(m_lowerScore + std::llrint(double(m_upperScore - m_lowerScore) * double(covered)));
}

// Once the row has come up to the middle of the view, the list moves instead of it, until its top shows.
void LeaderboardBase::ViewportContentMovement(float rise) {
    if (!m_scrollBar || m_viewportContentStage == ViewportContentStage::End)
        return;
    const engine::RectTransform& view = m_scrollBar->GetViewport();
    engine::RectTransform& content = *m_scrollBar->GetContent();
    if (m_viewportContentStage == ViewportContentStage::Initial) {
        const float above = view.InverseTransformPoint(Climbing().GetTransform().GetPosition()).y - view.GetRect().Centre().y;
        if (above < 0)
            return;
        m_viewportContentStage = ViewportContentStage::Scroll;
        // The row may have jumped past the middle within one frame, so the first scroll makes up
        // the whole excess, not just this frame's rise.
        rise = above;
    }
    const engine::Rect contentRect = content.GetRect(), viewRect = view.GetRect();
    // How much of the content lies above the view: a content top at 900 and a view top at 300
    // leave 600. The list moves down by no more than this, and the inner max keeps the clamp's
    // upper bound from falling below 0.
    const float hidden = content.GetLocalPosition().y + contentRect.y + contentRect.height - (viewRect.y + viewRect.height);
    if (hidden <= rise)
        m_viewportContentStage = ViewportContentStage::End;
    content.SetAnchoredPosition(content.GetAnchoredPosition() - engine::Vector2(0, std::clamp(rise, 0.f, std::max(hidden, 0.f))));
}

void LeaderboardBase::UpdateSwapOnMovementDone() {
    // Both rows cover the same distance with the same steps, so testing one is enough.
    if (glm::length(GetPlace(Passed()) - m_moveDownLocalPosition) > kArrived)
        return;
    Climbing().SetCurrentPoints(m_upperScore);
    TakePlace();
    // Uses the same rule for equal scores as the search for the goal, so the climb ends at
    // m_expectedPosition. The check for m_passed comes first because it is -1 after the top row
    // has been passed.
    if (m_passed >= 0 && m_currentPlayerScore >= Passed().GetCurrentPoints())
        SetupNewSwapEntries();
    else
        FinishClimb();
}

// The swap is over: both rows lie where they belong, and the next row up is to be passed.
void LeaderboardBase::TakePlace() {
    SetPlace(Climbing(), m_moveUpLocalPosition);
    SetPlace(Passed(), m_moveDownLocalPosition);
    // Passing the row at position 4 gives the climber 4 and the other row 5. The resting state
    // depends on the position, so it is set after that, and m_passed changes last because Passed()
    // reads it.
    const int place = Passed().GetCurrentPosition();
    Climbing().SetCurrentPosition(place);
    Passed().SetCurrentPosition(place + 1);
    Passed().SetDefaultState();
    --m_passed;
}

// Ends the coming in, the climb or both. With nothing to climb it only gives the scrolling back.
void LeaderboardBase::SkipAnimation() {
    if (std::exchange(m_appearing, false)) {
        if (m_animator)
            m_animator->SetTrigger("default");
        // The rows may not have had their first frame; this EachFrame runs just SetupRows, which
        // fixes the places that the swaps start from.
        if (m_settup)
            EachFrame();
        if (m_animate)
            SetupNewSwapEntries();
    }
    if (!m_animate) {
        if (m_scrollBar)
            m_scrollBar->SetScrolls(Axis::Vertical, true);
        return;
    }
    // Completes the swap under way, then does the remaining ones without movement. With a goal of
    // 2 and m_passed at 4, this call handles 4 and the loop 3 and 2, which leaves the climber at
    // position 2.
    TakePlace();
    while (m_passed >= m_expectedPosition) {
        m_moveUpLocalPosition = GetPlace(Passed());
        m_moveDownLocalPosition = GetPlace(Climbing());
        TakePlace();
    }
    FinishClimb();
    if (m_scrollBar)
        m_scrollBar->CentreOn(Climbing().GetRect());
}

void LeaderboardBase::FinishClimb() {
    m_animate = false;
    // Writes the final score again, because skipped swaps don't count up.
    Climbing().SetCurrentPoints(m_currentPlayerScore);
    Climbing().SetDefaultState();
    AnimationCompleteAudio();
    if (m_scrollBar)
        m_scrollBar->SetScrolls(Axis::Vertical, true);
}

void LeaderboardBase::AnimationCompleteAudio() const {
    if (AudioHandler* const sounds = AudioHandler::Instance())
        sounds->StopAudio(kProgressLoop, kFadeTime);
    // Position 0 is the top of the table; a climb that ends lower only stops the loop.
    if (Climbing().GetCurrentPosition() == 0)
        AudioHandler::Play(kFirst);
}

} // namespace game
