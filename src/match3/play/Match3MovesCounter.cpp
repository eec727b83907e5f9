/*
 * Keeps three pools of moves and the texts that show them. A spent move changes its pool at once,
 * while the text follows a little later through ShowSoon, so game logic must read the counts and
 * not the display. Own and bought moves share one text, and the gifts have their own with a badge.
 * The low state is remembered in m_low, so that its animation and warning come once per crossing
 * and not with every move.
 */
#include "match3/play/Match3MovesCounter.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "match3/play/BoardView.h"

namespace game {

void Match3MovesCounter::Describe(engine::Describer<Match3MovesCounter>& type) {
    type.Base<Component>()
        .Field<&Match3MovesCounter::m_movesText>("m_movesText")
        .Field<&Match3MovesCounter::m_extraMovesText>("m_extraMovesText")
        .Field<&Match3MovesCounter::m_countdownEvent>("m_countdownEvent")
        .Field<&Match3MovesCounter::m_rootObject>("m_rootObject")
        .Field<&Match3MovesCounter::m_coinSource>("m_coinSource")
        .Field<&Match3MovesCounter::m_animator>("m_animator")
        .Field<&Match3MovesCounter::m_lowTrigger>("m_lowTrigger")
        .Field<&Match3MovesCounter::m_movesDelay>("m_movesDelay")
        .Field<&Match3MovesCounter::m_extraMovesSource>("m_extraMovesSource")
        .Field<&Match3MovesCounter::m_extraMovesTarget>("m_extraMovesTarget")
        .Field<&Match3MovesCounter::m_extraMoveInterval>("m_extraMoveInterval")
        .Field<&Match3MovesCounter::m_extraMovesFlyer>("m_extraMovesFlyer")
        .Field<&Match3MovesCounter::m_extraMoveArrivesEvent>("m_extraMoveArrivesEvent")
        .Field<&Match3MovesCounter::m_useFlyerForInitialExtraMoves>("m_useFlyerForInitialExtraMoves")
        .Field<&Match3MovesCounter::m_extraMovesArrivesDuration>("m_extraMovesArrivesDuration")
        .Field<&Match3MovesCounter::m_movesPanelImage>("m_movesPanelImage")
        .Field<&Match3MovesCounter::m_extraMovesPanelImage>("m_extraMovesPanelImage");
}

// The low state is not touched here; SetInitialMoves clears it once the new moves are in.
void Match3MovesCounter::Reset() {
    m_movesRemaining = m_paidMoves = m_extraMovesRemaining = m_movesTaken = m_initialExtraMoves = 0;
    ShowExtraMoves();
    ShowMoves();
}

void Match3MovesCounter::SetInitialMoves(int moves) {
    m_movesRemaining = moves;
    ShowMoves();
    SetLow(false);
}

engine::Routine Match3MovesCounter::SetExtraMoves(int moves) {
    // Zero gifts also take the direct way below, which assigns the count instead of adding to it
    // and hides the badge.
    if (moves > 0 && m_extraMovesFlyer) {
        co_yield FlyExtraMovesIn(moves);
        co_return;
    }
    m_extraMovesRemaining = m_initialExtraMoves = moves;
    ShowExtraMoves();
}

engine::Routine Match3MovesCounter::FlyExtraMovesIn(int moves) {
    // The first gifts can skip the flight: they are added in one step and raise the arrival event
    // once, not once per move.
    if (!m_useFlyerForInitialExtraMoves && m_initialExtraMoves == 0) {
        m_extraMovesRemaining += moves;
        m_initialExtraMoves = moves;
        ShowExtraMoves();
        m_extraMoveArrivesEvent.Raise();
    } else {
        // Arrivals are counted in m_initialExtraMoves because the remaining gifts can drop while
        // others still fly. With 2 arrived before and 3 launched, the routine waits for 5.
        const int allArrived = m_initialExtraMoves + moves;
        for (int i = 0; i < moves; ++i) {
            co_yield engine::Seconds(m_extraMoveInterval);
            ObjectFlyer::Fly(m_extraMovesFlyer.Get(), m_extraMovesSource.Get(), m_extraMovesTarget.Get(),
                             engine::Bind<&Match3MovesCounter::ExtraMoveArrived>(this));
        }
        while (m_initialExtraMoves < allArrived)
            co_yield engine::NextFrame();
    }
    co_yield engine::Seconds(m_extraMovesArrivesDuration);
}

void Match3MovesCounter::ExtraMoveArrived() {
    ++m_extraMovesRemaining;
    ++m_initialExtraMoves;
    ShowExtraMoves();
    m_extraMoveArrivesEvent.Raise();
}

void Match3MovesCounter::RenewPaidMoves(int amount) {
    // Bought moves end the low state only when they lift the total above the trigger: from 0 left,
    // 5 more with a trigger of 5 keep it low, 6 end it.
    if (GetTotalMovesRemaining() + amount > m_lowTrigger)
        SetLow(false);
    m_paidMoves = amount;
    ShowPaidMoves();
}

bool Match3MovesCounter::DecreaseMoves(bool inGame) {
    if (m_animator)
        m_animator->SetTrigger("Tick");
    // With nothing left the animator still ticks, but no move is counted and no countdown event is
    // raised.
    if (!IsOutOfMoves()) {
        ++m_movesTaken;
        if (m_extraMovesRemaining > 0) {
            --m_extraMovesRemaining;
            ShowSoon(engine::Bind<&Match3MovesCounter::ShowExtraMoves>(this));
        } else if (m_movesRemaining > 0) {
            --m_movesRemaining;
            ShowSoon(engine::Bind<&Match3MovesCounter::ShowMoves>(this));
        } else {
            --m_paidMoves;
            ShowSoon(engine::Bind<&Match3MovesCounter::ShowPaidMoves>(this));
        }
        m_countdownEvent.Raise();
    }
    // With a trigger of 5, going from 6 to 5 warns and from 5 to 4 is silent, as m_low is set by
    // then. Moves that are not inGame neither warn nor set it.
    if (inGame && !m_low && GetTotalMovesRemaining() <= m_lowTrigger) {
        SetLow(true);
        OnLowMovesRemaining.Raise();
    }
    return IsOutOfMoves();
}

void Match3MovesCounter::SetLow(bool low) {
    if (m_low == low)
        return;
    m_low = low;
    if (m_animator)
        m_animator->SetTrigger(low ? "Low" : "High");
}

// The delayed call reads the pool when it runs, so after two quick moves both updates may show the
// latest count. An inactive counter writes its text at once.
void Match3MovesCounter::ShowSoon(engine::Delegate<> show) {
    if (IsActiveAndEnabled())
        CallLater(m_movesDelay, std::move(show));
    else
        show();
}
void Match3MovesCounter::ShowMoves() {
    if (m_movesText)
        m_movesText->SetText(std::to_string(m_movesRemaining));
}
void Match3MovesCounter::ShowPaidMoves() {
    // The plus sign marks bought moves in the text they share with the level's own: 5 shows as
    // "+5", 0 as plain "0".
    if (m_movesText)
        m_movesText->SetText((m_paidMoves > 0 ? "+" : "") + std::to_string(m_paidMoves));
}
void Match3MovesCounter::ShowExtraMoves() {
    if (!m_extraMovesText)
        return;
    m_extraMovesText->SetText("+" + std::to_string(m_extraMovesRemaining));
    if (engine::SceneObject* const badge = m_extraMovesText->GetObject().GetParent())
        badge->SetActive(m_extraMovesRemaining > 0);
}

} // namespace game
