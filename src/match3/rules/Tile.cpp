/*
 * Changes the state of a single piece and reports each step to its view as a TileEvent; without a
 * view the state changes silently. A removal has two parts: Vanish or Merge sends the last events
 * and raises TileRemoved while kind and colour are still there, then Reset empties the cell.
 * ReduceHealth and CountdownFinished do both parts themselves. Points collect in m_score, already
 * multiplied, until the removal pays them out through IssueFloatyScore.
 */
#include "match3/rules/Tile.h"

#include "match3/rules/BoardProperties.h"
#include "match3/rules/FloatyScore.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/MatchList.h"
#include "match3/rules/YinYang.h"

namespace game {

using enum TileProperty;
using enum TileStatuses;
using EventType = TileEvent::EventType;

// Needs a view: SendTileEvent and SendShot test for one before they call it.
void Tile::SendToView(const TileEvent& event) {
    m_view->HandleTileEvent(EventPool.GetEvent(event));
}

void Tile::SendShot(EventType type, const Tile& bombed) {
    if (m_view)
        SendToView({.m_type = type, .m_x = bombed.X(), .m_y = bombed.Y(), .m_target = bombed.m_view});
}

void Tile::Recolour(TileColour colour) {
    SetColour(colour);
    if (m_view)
        m_view->TileColourKnown();
}

void Tile::ImmediateConvert(const TileProperties* properties, TileColour colour) {
    // The colour goes in first because SetProperties works out the match code from it.
    m_tileColour = colour;
    SetProperties(properties);
    SendTileEvent(EventType::ImmediateConvert);
}

void Tile::Reset(bool keepStatuses) {
    m_properties = nullptr;
    if (!keepStatuses)
        m_statuses = 0;
    m_tileColour = TileColourNone;
    m_matchCode = 0;
    m_bombTimer = 5;
    m_value = 1;
    m_score = 0;
    m_big2x2CascadeCount = 0;
    ClearEventTimes();
    // Cuts only this tile's own link. Others of the ring may still point here, and
    // ForEachLinkedTile ends at the null link.
    SetLink(nullptr, false);
    m_view = nullptr;
}

void Tile::SetHealth(int health, bool sendEvent) {
    m_health = health;
    if (sendEvent)
        SendTileEvent(EventType::HealthChange, health);
}

// Takes health and, once none is left, lets the first fitting property decide what becomes of the
// tile. With health 2, a hit of 1 leaves 1 and returns early; a hit of 3 gives -1, is clamped to 0
// and goes on to the outcome. A tile that already has no health skips the subtraction but still
// reaches the outcome.
ForegroundMatchResult Tile::ReduceHealth(int amount) {
    using Result = ForegroundMatchResult;
    if (amount < 1 || HasStatus(HealthProcessed) || !m_properties)
        return Result::Nothing;
    Result result = Result::Nothing;
    if (m_health > 0) {
        m_health -= amount;
        result = HasProperty(HoldsTileInPlace) ? Result::RetainHeldInPlaceStatus : Result::HealthReduced;
        // A hit that leaves health pays its points here; one that removes the tile pays them
        // through Vanish below.
        if (m_health > 0)
            HealthDecreaseFloatyScore();
    }
    m_health = std::max(m_health, 0);
    SendTileEvent(EventType::HealthChange, m_health);
    if (m_health > 0)
        return result;

    if (HasProperty(HoldsTileInPlace))
        result = Result::RemoveHeldInPlaceStatus;
    else if (HasProperty(VanishesAtZeroHealth))
        result = Result::Vanish;
    else if (HasProperty(SpawnNextTileAtZeroHealth))
        result = Result::SpawnNextTile;
    else if (HasProperty(VanishWhenFree) && !HasAnyStatus(StatusBits(HeldInPlace, MatchPrevented)))
        result = Result::Vanish;
    else
        return result;
    Vanish(true);
    Reset();
    return result;
}

bool Tile::BackgroundDamageByMainTile(const Tile& mainTile) const {
    if (!m_properties || HasStatus(HealthProcessed) || !mainTile.HasProperty(DeathAffectsBackgroundLayer))
        return false;
    return HasProperty(ForegroundMatchReducesHealth) ||
           (HasProperty(ForegroundMatchOfSameColourReducesHealth) && m_tileColour == mainTile.m_tileColour);
}

void Tile::AddValue(int amount) {
    const bool isYinYang = Type() == TileType::YinYang;
    // With a cap of 9, a value of 8 plus 3 becomes 9. Adding to a tile at the cap changes nothing,
    // so no event is sent.
    const int value = isYinYang ? m_value + amount : std::min(m_value + amount, BoardProperties::BonusTileMaxCounter);
    if (value == m_value)
        return;
    m_value = value;
    if (isYinYang)
        YinYang::ShowCharge(*this);
    SendTileEvent(EventType::IncreaseValue, value);
}

// The marked master wins. If the ring has lost it, the tile with the smallest y stands in, and the
// smallest x among equals: (3, 4) goes before (2, 5).
Tile& Tile::GetMasterOfLinkedTiles() {
    if (!m_linkedTile)
        return *this;
    Tile* master = nullptr;
    Tile* first = this;
    ForEachLinkedTile([&](Tile& tile) {
        if (tile.m_linkedTileMaster && !master)
            master = &tile;
        if (tile.m_y < first->m_y || (tile.m_y == first->m_y && tile.m_x < first->m_x))
            first = &tile;
    });
    return master ? *master : *first;
}

void Tile::Swap(int x, int y, bool top) {
    SetXY(x, y);
    SendTileEvent(EventType::SwapTo, x, y, BoardProperties::BoardLifeParameters.m_swapTime, top);
}

void Tile::Fall(int x, int y, bool top) {
    SetXY(x, y);
    SendTileEvent(EventType::FallTo, x, y, 0, top);
}

// The rules store y as the cell, while the view is sent to rendererY, which may differ.
void Tile::Float(int x, int y, int rendererY, bool top) {
    SetXY(x, y);
    SendTileEvent(EventType::FloatTo, x, rendererY, 0.5f, top);
}

void Tile::Shuffle(int x, int y, bool top) {
    SetXY(x, y);
    SendTileEvent(EventType::ShuffleTo, x, y, BoardProperties::BoardLifeParameters.m_shuffleTime, top);
}

// The cell stays as it is; x and y only tell the view where the failed move was aimed.
void Tile::CantMove(int x, int y, bool top) {
    if (HasProperty(Swappable) && !HasAnyStatus(StatusBits(MatchPrevented, HeldInPlace)))
        SendTileEvent(EventType::CantMoveTo, x, y, BoardProperties::BoardLifeParameters.m_cantSwapTime, top);
}

void Tile::Hint(int x, int y) {
    if (x == m_x && y == m_y)
        SendTileEvent(EventType::TapHint);
    else
        SendTileEvent(EventType::Hint, x, y);
}

void Tile::TapSelect(bool select) {
    if (HasStatus(TapSelected) == select)
        return;
    SetStatus(TapSelected, select);
    SendTileEvent(EventType::SingleTap, 0, 0, 0, select);
}

void Tile::Spawn(float delay) {
    const BoardLifeParameters& timing = BoardProperties::BoardLifeParameters;
    // Sets the time instead of adding to it, so an earlier Wait in the same step is overwritten,
    // while a later one adds to it.
    m_timeConsumedByEvents = (HasProperty(BigSpawnAnim) ? timing.m_bigSpawnTime : timing.m_normalSpawnTime) + delay;
}

void Tile::Wait(float time) {
    m_timeConsumedByEvents += time;
    if (time > 0)
        SendTileEvent(EventType::Wait, 0, 0, time);
}

void Tile::Vanish(bool scoring) {
    const bool scored = scoring && (!BoardProperties::SuperQuibTimeBegun || Match3Settings::Instance().ScoringInSuperQuibTime);
    if (scored)
        VanishingFloatyScore();
    SendTileEvent(EventType::Vanish, 0, 0, 0, scored);
    // A 2x2 piece has four linked tiles, and only its master raises the event, so listeners count
    // one removal instead of four.
    if (SpeaksForItsPiece())
        TileRemoved.Raise(*this, scored);
}

void Tile::Merge(int x, int y, EventType type) {
    // Unlike in Vanish, the points are asked for in any case; SuperQuibTimeBegun only decides the
    // flag that listeners get.
    VanishingFloatyScore();
    SendTileEvent(type, x, y);
    if (SpeaksForItsPiece())
        TileRemoved.Raise(*this, !BoardProperties::SuperQuibTimeBegun);
}

void Tile::ShowArrivedAtExitEffect() {
    if (HasStatus(ArrivedAtExitEffect))
        return;
    SetStatus(ArrivedAtExitEffect);
    SendTileEvent(EventType::ArrivedAtExitEffect, m_x, m_y);
}

void Tile::SetFloatyScore(int amount) {
    // Replaces the score and multiplies it here, so later code must not multiply m_score again.
    m_score = amount * BoardProperties::ScoreMultiplier;
}

void Tile::IssueFloatyScore(int points, bool now) {
    if (!points)
        return;
    FloatyScored.Raise(*this, points);
    // The event carries the points in its x and the now flag, as 0 or 1, in its y.
    SendTileEvent(EventType::FloatyScore, points, now);
}

void Tile::VanishingFloatyScore() {
    // A plain tile of a match already has its score from SetFloatyScore, so nothing is added for
    // it. Other pieces add theirs: a stored 60 plus 20 points at a multiplier of 2 pays 100.
    const bool scoredByMatch = HasStatus(PartOfMatch) && Type() == TileType::Tile;
    if (!scoredByMatch) {
        const int points = Type() == TileType::Big2x2Bomb
                               ? FloatyScore::GetScore(FloatyScoreReason::PopperCascade, Type(), m_big2x2CascadeCount)
                               : FloatyScore::GetScore(FloatyScoreReason::SingleTile, Type(), MatchList::CascadeCount);
        m_score += points * BoardProperties::ScoreMultiplier;
    }
    // Emptying m_score as it is paid keeps a second call from paying it again.
    IssueFloatyScore(std::exchange(m_score, 0), false);
}

void Tile::HealthDecreaseFloatyScore() {
    const int points = FloatyScore::GetScore(FloatyScoreReason::SingleTile, Type(), MatchList::CascadeCount);
    IssueFloatyScore(points * BoardProperties::ScoreMultiplier, true);
}

void Tile::SpawningFloatyScore() {
    const int points = FloatyScore::GetScore(FloatyScoreReason::SpawnTile, Type(), MatchList::CascadeCount);
    IssueFloatyScore(points * BoardProperties::ScoreMultiplier, true);
}

void Tile::Big2x2Bomb(Tile& bombed) {
    Tile& master = GetMasterOfLinkedTiles(); // the view of a big piece listens there
    // The count grows along the chain: a master at 1 gives the bomb it hits 2, and
    // VanishingFloatyScore later scores that bomb by it.
    if (bombed.Type() == TileType::Big2x2Bomb)
        bombed.m_big2x2CascadeCount = master.m_big2x2CascadeCount + 1;
    master.SendShot(EventType::Big2x2Bomb, bombed);
}

TickThreatOutcome Tile::TickThreat(Board& board, bool firstStable) {
    if (!m_properties)
        return TickThreatOutcome::Nothing;
    TickThreatOutcome outcome = TickThreatOutcome::Nothing;
    // The timer stops at 0, so the step from 1 to 0 runs CountdownFinished once, until the timer
    // is set anew.
    if (firstStable && m_bombTimer >= 1 && HasProperty(BombCountdown)) {
        --m_bombTimer;
        if (m_view)
            m_view->BombTimerChange(m_bombTimer);
        if (m_bombTimer == 0)
            outcome = CountdownFinished();
    }
    // If the countdown has reset the tile, Type() is None here and the countdown's outcome is
    // returned.
    return Type() == TileType::YinYang ? YinYang::MoveYinYang(board, *this) : outcome;
}

// Reads m_properties unchecked, as TickThreat has already turned empty cells away. GameOver leaves
// the tile in place.
TickThreatOutcome Tile::CountdownFinished() {
    switch (m_properties->m_countdownOutcome) {
    case ForegroundMatchResult::Vanish:
        Vanish(true);
        Reset();
        return TickThreatOutcome::RescanRequired;
    case ForegroundMatchResult::GameOver:
        return TickThreatOutcome::GameOver;
    default:
        return TickThreatOutcome::Nothing;
    }
}

} // namespace game
