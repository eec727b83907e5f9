/*
 * Turns game events into counters in the loaded profile's ChallengesData and tells
 * ChallengesManager when progress may have moved. The constructor adds the listeners and the
 * destructor removes them, so things count only while a tracker exists. Removed tiles just set a
 * flag, and the profile is saved once the board is stable again; a submitted score or a won level
 * is saved at once. The count of owned items stands apart: it is cached here, made at the first
 * request and renewed when the inventory changes.
 */
#include "rewards/challenges/TrackerForChallenges.h"

#include "dance/AnimControlMain.h"
#include "dance/DanceBucket.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "framework/ParseEnum.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3Results.h"
#include "match3/rules/MatchBombs.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/challenges/ChallengesManager.h"
#include "rewards/wheel/GachaSpinnerPopup.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/TournamentUIManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

namespace {

using Combo = ChallengeMatchComboType;

// Calls it with what the loaded profile counts, if there is one.
template <class Call>
void Change(Call&& call) {
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
        call(profile->ChallengesData);
}

// Raises entries that exist already and adds none: a name without an entry is dropped silently. A
// new name to be counted therefore needs its entry in the table beforehand.
void CountOne(ChallengesData::Counts& counts, std::string_view name) {
    if (const auto found = counts.find(name); found != counts.end())
        ++found->second;
}

// Empty for what is no special piece.
std::string_view GetCountedName(TileType type) {
    // Both directions of line bomb, clicked or not, share one counter. The names returned are keys
    // of the profile's tables, so a changed spelling here would stop the counting.
    switch (type) {
    case TileType::HorizontalLineBomb:
    case TileType::VerticalLineBomb:
    case TileType::ClickHorizontalLineBomb:
    case TileType::ClickVerticalLineBomb:
        return "LineBomb";
    case TileType::SquareBomb:
        return "SquareBomb";
    case TileType::ColourBomb:
        return "ColourBomb";
    case TileType::Big2x2Bomb:
        return "Big2x2Bomb";
    case TileType::Fish:
        return "Fish";
    default:
        return {};
    }
}

// Takes the partner of the colour bomb. Square bombs that detonate twice count as ordinary square
// ones, and a partner that is not listed makes no combo.
Combo GetComboWithColourBomb(TileType other) {
    switch (other) {
    case TileType::HorizontalLineBomb:
    case TileType::VerticalLineBomb:
        return Combo::StripeColour;
    case TileType::SquareBomb:
    case TileType::DoubleDetonationSquareBomb:
    case TileType::DoubleDetonationSquareBomb2:
        return Combo::CornerColour;
    default:
        return Combo::None;
    }
}

Combo GetCombo(ComboOutcome outcome, const Tile& first, const Tile& second) {
    switch (outcome) {
    case ComboOutcome::CrossExplosion:
        return Combo::StripeStripe;
    case ComboOutcome::BigSquareExplosion:
        return Combo::CornerCorner;
    case ComboOutcome::BigCrossExplosion:
        return Combo::StripeCorner;
    case ComboOutcome::FullBoardExplosion:
        return Combo::ColourColour;
    case ComboOutcome::ColourBombExplosion:
        // The colour bomb may be either tile, so the other one is looked up: (ColourBomb,
        // SquareBomb) and (SquareBomb, ColourBomb) both give CornerColour.
        return GetComboWithColourBomb(second.Type() == TileType::ColourBomb ? first.Type() : second.Type());
    case ComboOutcome::ColourFish:
        return Combo::UmbrellaColour;
    case ComboOutcome::MultiFish:
        return Combo::UmbrellaUmbrella;
    case ComboOutcome::HorizontalFish:
    case ComboOutcome::VerticalFish:
        return Combo::StripeUmbrella;
    case ComboOutcome::SquareFish:
        return Combo::CornerUmbrella;
    default:
        return Combo::None;
    }
}

// Not one that is played again.
bool IsNewLevel() {
    const DiaryLevelInfo* const level = BoardManager::Generator ? BoardManager::Generator->DiaryLevel() : nullptr;
    const DiaryProgressTracker* const diary = DiaryManager::ProgressTracker();
    // Both pointers may be null, which gives false. With 20 completed levels, a level numbered 20
    // passes and one numbered 19 does not.
    return level && diary && level->DisplayedLevelNumber >= diary->CompletedLevels();
}

template <class Call>
void ChangeDaily(ChallengesData& data, EDiaryTaskType type, Call&& call) {
    // The type is stored as text and parsed here. Text that names no task type never matches, and
    // if several challenges have the same type, each one's progress is changed.
    for (TimedChallengeProgress& progress : data.DailyChallenges)
        if (FindEnum<EDiaryTaskType>(progress.Challenge.Type) == type)
            call(progress.ProgressValue);
}

void CountInRow(int32_t& current, int32_t& highest) {
    // The current streak is raised before the comparison, so a new record counts at once: 4 and 4
    // become 5 and 5. After a reset to 0, the next success gives 1 and leaves the record at 5.
    highest = std::max(highest, ++current);
}

} // namespace

// Adding and removing both go through this one list, so an event named here is dealt with in both.
// The listeners for instant messages are not in it: the constructor and the destructor name them
// separately and must be kept in step.
template <class Call>
void TrackerForChallenges::EachSource(Call&& call) {
    call(Tile::TileRemoved, Bind<&TrackerForChallenges::TileRemoved>(this));
    call(Board::OnSpawn, Bind<&TrackerForChallenges::TileSpawned>(this));
    call(MatchBombs::OnBombCombo, Bind<&TrackerForChallenges::BombsCombined>(this));
    call(BoardManager::OnBoardBecomesStable, Bind<&TrackerForChallenges::BoardBecameStable>(this));
    call(TournamentMatch3Results::OnScoreSubmitted, Bind<&TrackerForChallenges::ScoreSubmitted>(this));
    call(TournamentMatch3Results::OnTournamentEnter, Bind<&TrackerForChallenges::TournamentEntered>(this));
    call(TournamentUIManager::OnTournamentLeave, Bind<&TrackerForChallenges::TournamentLeft>(this));
    call(Match3Results::OnMatch3Success, Bind<&TrackerForChallenges::LevelWon>(this));
}

TrackerForChallenges::TrackerForChallenges() {
    EachSource([](auto& event, auto listener) { event.Add(listener); });
    InstantMessageSystem::AddListener(DanceBucket::BUCKET_ACTIVATION_MESSAGE, Bind<&TrackerForChallenges::BucketUsed>(this));
    InstantMessageSystem::AddListener(GachaSpinnerPopup::SPIN_COMPLETE_MESSAGE, Bind<&TrackerForChallenges::WheelSpun>(this));
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&TrackerForChallenges::InventoryChanged>(this));
}

// The events are static and the listeners are bound to this object, so they have to go before it
// does, or a later event would call into a destroyed tracker.
TrackerForChallenges::~TrackerForChallenges() {
    EachSource([](auto& event, auto listener) { event.Remove(listener); });
    InstantMessageSystem::RemoveListener(DanceBucket::BUCKET_ACTIVATION_MESSAGE, Bind<&TrackerForChallenges::BucketUsed>(this));
    InstantMessageSystem::RemoveListener(GachaSpinnerPopup::SPIN_COMPLETE_MESSAGE, Bind<&TrackerForChallenges::WheelSpun>(this));
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&TrackerForChallenges::InventoryChanged>(this));
}

void TrackerForChallenges::TileRemoved(Tile& tile, bool scoring) {
    if (!scoring)
        return;
    m_dataWasModified = true;
    Change([&](ChallengesData& data) {
        // A special piece can count in both tables, by its colour and by its kind, while an
        // ordinary tile has only its colour.
        CountOne(data.CollectedColourTiles, GetEnumName(tile.Colour()));
        CountOne(data.SpecialTilesCollected, GetCountedName(tile.Type()));
    });
}

void TrackerForChallenges::TileSpawned(Tile& tile, const TileSpawningInfo& info) {
    // Doesn't set m_dataWasModified, so these counts are written with the next save that something
    // else brings about.
    if (info.m_scoring)
        Change([&](ChallengesData& data) { CountOne(data.SpecialTilesMade, GetCountedName(tile.Type())); });
}

void TrackerForChallenges::BombsCombined(ComboOutcome outcome, Tile& first, Tile& second) {
    Change([&](ChallengesData& data) { CountOne(data.CombosMade, GetEnumName(GetCombo(outcome, first, second))); });
}

// Once for all tiles of a move.
void TrackerForChallenges::BoardBecameStable(bool stable) {
    // The flag is read and cleared only when the board is stable: while it is not, the && stops
    // early and the mark stays for the next call.
    if (stable && std::exchange(m_dataWasModified, false))
        PlayerManager::SavePlayerProfile();
}

bool TrackerForChallenges::BucketUsed(const InstantMessageSystem::Parameters* parameters) {
    // A message with no parameters, or with those of another kind, gives null here and is not
    // counted.
    if (const auto* const bucket = dynamic_cast<const DanceBucket::InstantMessageParameters*>(parameters))
        Change([&](ChallengesData& data) { CountOne(data.DanceBucketsUsed, GetEnumName(bucket->m_tileColour)); });
    return true;
}

void TrackerForChallenges::ScoreSubmitted(int64_t score) {
    Change([&](ChallengesData& data) {
        const auto raise = [&](int64_t& best) { best = std::max(best, score); };
        // Daily challenges of this type keep the best single score, not a sum: after 300 and then
        // 200 they stand at 300, while the tournament total has grown by 500.
        ChangeDaily(data, EDiaryTaskType::ScoreInTournament, raise);
        raise(data.HighestTournamentScore);
        data.TotalScoreInTournaments += score;
    });
    PlayerManager::SavePlayerProfile();
    ChallengesManager::UpdateChallengesProgress();
}

void TrackerForChallenges::TournamentEntered() {
    Change([](ChallengesData& data) { ++data.TournamentsEntered; });
    PlayerManager::SavePlayerProfile();
}

void TrackerForChallenges::TournamentLeft(int position) {
    Change([&](ChallengesData& data) {
        // Positions start at 0. First place extends both streaks; 2 ends the winning streak but
        // extends the top three one; 3 or a negative position ends both.
        if (position == 0) {
            ++data.TournamentsWon;
            CountInRow(data.TournamentCurrentWinStreak, data.TournamentHighestWinStreak);
        } else {
            data.TournamentCurrentWinStreak = 0;
        }
        if (position >= 0 && position <= 2) {
            ++data.TournamentFinishedTop3;
            CountInRow(data.TournamentFinishedTop3CurrentStreak, data.TournamentFinishedTop3HighestStreak);
        } else {
            data.TournamentFinishedTop3CurrentStreak = 0;
        }
    });
    ChallengesManager::UpdateChallengesProgress();
}

void TrackerForChallenges::LevelWon(const std::string&, int64_t score) {
    Change([&](ChallengesData& data) {
        data.TotalScoreInLevels += score;
        ++data.TotalLevelsCompleted;
        // A replayed level still raises the totals above and its chapter's counter below; only the
        // daily challenges for new levels leave it out.
        if (IsNewLevel())
            ChangeDaily(data, EDiaryTaskType::CompleteNewLevels, [](int64_t& levels) { ++levels; });
        CountOne(data.LevelsCompletedInChapter, GetEnumName(AnimControlMain::GetCurrentDance()));
    });
    PlayerManager::SavePlayerProfile();
    ChallengesManager::UpdateChallengesProgress();
}

bool TrackerForChallenges::WheelSpun() {
    Change([](ChallengesData& data) { ++data.SpinnersUsed; });
    ChallengesManager::UpdateChallengesProgress();
    return true;
}

bool TrackerForChallenges::InventoryChanged() {
    // Nobody has asked for the count yet, so there is none to renew, and the first request will
    // make a fresh one.
    if (!m_ownedItems)
        return true;
    const OwnedItems before = *m_ownedItems;
    m_ownedItems = OwnedItems::Count();
    // Many inventory changes leave the counts alone, such as a second copy of something already
    // owned, and these need no update of the challenges.
    if (!(*m_ownedItems == before))
        ChallengesManager::UpdateChallengesProgress();
    return true;
}

// The reference leads into the cache, which InventoryChanged overwrites and ForgetOwnedItems
// empties, so use it at once and don't keep it.
const OwnedItems& TrackerForChallenges::GetOwnedItems() {
    if (!m_ownedItems)
        m_ownedItems = OwnedItems::Count();
    return *m_ownedItems;
}

} // namespace game
