/*
 * Gathers figures during a level and sends them as two analytic events, "match3Entered" and
 * "match3Exit". Listen connects the component to the events of board, boosters, dance and scoring;
 * LevelStart clears the counters, notes where the player is and sends the first event. Handlers
 * then only count, until LevelResult or the end of a tournament calls SendEndAnalytic. Both events
 * share the fields of AddCommon, which rely on what LevelStart has stored.
 */
#include "boot/Match3AnalyticMonitor.h"

#include "dance/AnimControlMain.h"
#include "dance/DanceBucket.h"
#include "framework/ParseEnum.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardEditor.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/DynamicDifficulty.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "match3/rules/BoardProperties.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AnalyticsManager.h"
#include "services/InstallAttribution.h"
#include "tournaments/TournamentMatch3Results.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"
#include "tournaments/level/TournamentScoringInterface.h"
#include "tutorials/FtueScoringInterface.h"

#include <cmath>
#include <fmt/format.h>

namespace game {

using engine::Bind;
using Monitor = Match3AnalyticMonitor;

namespace {

// The order gives the numbers in the names of the fields: the first entry is booster1 both in the
// balances at the start and in the uses at the end.
constexpr OffBoardBoosterType kBoosters[] = {OffBoardBoosterType::CornerStripe, OffBoardBoosterType::ColourBomb,
                                             OffBoardBoosterType::DoubleUmbrella};

// Lets objective sets write into an event while they know only LevelReport. It keeps a reference,
// so the event must live longer than the report.
class EventReport final : public LevelReport {
public:
    explicit EventReport(AnalyticEvent& event) : m_event(event) {}
    void Add(std::string_view name, std::string_view text) override { m_event.Add(name, text); }
    void Add(std::string_view name, int number) override { m_event.Add(name, number); }

private:
    AnalyticEvent& m_event;
};

// Flattens the objectives of all stars into one list, star by star, so the position in Remaining
// follows that order.
ObjectiveResults GetResults(Match3ObjectiveSet& objectives) {
    ObjectiveResults results{{}, objectives.GetTotalScore(), objectives.GetFilledStars()};
    for (const Match3StarObjective& star : objectives.GetStarObjectives())
        for (const Match3Objective& objective : star.Objectives)
            results.Remaining.push_back(objective.GetLeftToDo());
    return results;
}

// Adds up the counts of several keys. A key that was never counted adds 0 and, thanks to find, is
// not put into the map.
template <class Key>
int GetCount(const std::map<Key, int>& counts, std::initializer_list<Key> keys) {
    int count = 0;
    for (const Key key : keys)
        if (const auto found = counts.find(key); found != counts.end())
            count += found->second;
    return count;
}

} // namespace

void Monitor::Describe(engine::Describer<Monitor>& type) {
    type.Base<Component>();
}

void Monitor::WhenStarted() {
    Listen(true);
}

void Monitor::WhenDestroyed() {
    Listen(false);
}

void Monitor::Listen(bool listens) {
    // One list serves for adding and removing, so that what is connected here is also
    // disconnected. A new event needs one line only.
    const auto set = [listens](auto& event, auto listener) { listens ? event.Add(listener) : event.Remove(listener); };
    set(BoardManager::OnLevelStart, Bind<&Monitor::LevelStart>(this));
    set(BoardManager::OnLevelEnd, Bind<&Monitor::LevelEnd>(this));
    set(BoardManager::OnNoMovesShuffle, Bind<&Monitor::NoMovesShuffle>(this));
    set(BoardManager::OnExtraMovesAccepted, Bind<&Monitor::ExtraMovesAccepted>(this));
    set(BoardManager::OnMatchesMade, Bind<&Monitor::MatchesMade>(this));
    set(MatchBombs::OnBombCombo, Bind<&Monitor::BombCombo>(this));
    set(MatchBombs::OnDiagonalMatch, Bind<&Monitor::DiagonalMatch>(this));
    set(OffBoardBoosterManager::OnBoosterTriggered, Bind<&Monitor::BoosterTriggered>(this));
    set(Board::OnSpawn, Bind<&Monitor::Spawned>(this));
    set(ObjectiveScoringInterface::OnObjectiveScoringResults, Bind<&Monitor::LevelResult>(this));
    set(FtueScoringInterface::OnFtueObjectiveScoringResults, Bind<&Monitor::LevelResult>(this));
    set(TournamentMatch3Results::OnFinishedTournament, Bind<&Monitor::SendEndAnalytic>(this, true));
    const auto setMessage = [listens](std::string_view key, const InstantMessageSystem::InstantMessageListener& listener) {
        listens ? InstantMessageSystem::AddListener(key, listener) : InstantMessageSystem::RemoveListener(key, listener);
    };
    setMessage(DanceBucket::BUCKET_ACTIVATION_MESSAGE, Bind<&Monitor::BucketActivated>(this));
    setMessage(BoosterChoicePopup::BOOSTERCHOICE_ACTIVATION_MESSAGE, Bind<&Monitor::BoostersChosen>(this));
    // The listener for the inventory is not in the list above, since LevelStart adds it. It has to
    // go here too if the component is destroyed in the middle of a level.
    if (!listens)
        LevelEnd();
}

void Monitor::LevelStart() {
    // Everything counted for the previous level goes, its results included. The balances are read
    // right after, because InventoryChanged measures spending against them.
    m_counters = {};
    if (const PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        m_counters.m_hardMonitorValue = profile->GetHardCurrency();
        m_counters.m_softMonitorValue = profile->GetSoftCurrency();
    }
    // Cleared for levels outside cups, as AddCommon sends these two whenever they are not empty.
    m_tournamentID.clear();
    m_tournamentDanceStarRankID.clear();
    const DiaryLevelInfo* const level = BoardManager::Generator ? BoardManager::Generator->DiaryLevel() : nullptr;
    if (BoardProperties::Match3Mode == TransactionEnvironment::Tournament) {
        m_chapterID = "Tournament";
        m_boardIndexWithinChapter = 0;
        if (const auto& cup = TournamentScoringInterface::GetLeaderboard(); cup && cup->Definition) {
            m_tournamentID = cup->Definition->TournamentID;
            m_tournamentDanceStarRankID = cup->Definition->DanceStarRankID;
        }
    } else if (level) {
        m_chapterID = level->ChapterAndDay.ChapterID;
        // LevelInChapter counts from 0, the report from 1: the first level of a chapter is sent as
        // 1.
        m_boardIndexWithinChapter = level->LevelInChapter + 1;
    }
    // Comes after the fields above are set, because AddCommon reads them.
    AnalyticEvent event("match3Entered");
    AddCommon(event);
    AddStart(event);
    AnalyticsManager::SendEvent(event);
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&Monitor::InventoryChanged>(this));
}

// Only stops the watch on the inventory. The closing event is sent by SendEndAnalytic, which does
// not depend on this call.
void Monitor::LevelEnd() {
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&Monitor::InventoryChanged>(this));
}

void Monitor::LevelResult(const ObjectiveScoringResults& results, bool success) {
    // Stored before sending, since AddEnd and AddDetails take moves, objectives and time from
    // here.
    m_counters.m_results = results;
    SendEndAnalytic(success);
    if (success && PlayerManager::CurrentProfile())
        InstallAttribution::SendEvent("Match3Exit", fmt::format("{}-{}", m_chapterID, m_boardIndexWithinChapter));
}

void Monitor::SendEndAnalytic(bool success) {
    AnalyticEvent event("match3Exit");
    AddCommon(event);
    AddEnd(event, success);
    AddDetails(event);
    AnalyticsManager::SendEvent(event);
}

std::string Monitor::GameModeFromTransactionEnvironment(TransactionEnvironment environment) {
    switch (environment) {
    case TransactionEnvironment::Tournament:
    case TransactionEnvironment::TournamentDressRecommendation:
    case TransactionEnvironment::TournamentAccessoriesRecommendation:
        return "Tournament";
    case TransactionEnvironment::ReplayMatch3:
    case TransactionEnvironment::ReplayDressRecommendation:
    case TransactionEnvironment::ReplayAccessoriesRecommendation:
        return "Replay";
    default:
        return "Campaign";
    }
}

void Monitor::BombCombo(ComboOutcome /*outcome*/, Tile& tile1, Tile& tile2) {
    // The same tile may be passed twice, which is no combination; two different tiles count if
    // both are bombs of any kind.
    if (&tile1 != &tile2 && tile1.IsAnyBomb() && tile2.IsAnyBomb())
        ++m_counters.m_bombCombos;
}

void Monitor::Spawned(Tile& tile, const TileSpawningInfo& info) {
    // Only tiles whose spawning is marked as scoring enter the numbers of created bombs.
    if (info.m_scoring)
        ++m_counters.m_tileTypesCreated[tile.Type()];
}

bool Monitor::BucketActivated(const InstantMessageSystem::Parameters* parameters) {
    const auto* const bucket = dynamic_cast<const DanceBucket::InstantMessageParameters*>(parameters);
    // The cast gives null for parameters of another type, and the index is checked against the
    // array: with 5 buckets 0 to 4 are counted and others ignored.
    if (bucket && bucket->m_bucketIndex >= 0 && size_t(bucket->m_bucketIndex) < m_counters.m_bucketActivations.size())
        ++m_counters.m_bucketActivations[size_t(bucket->m_bucketIndex)];
    return false;
}

bool Monitor::BoostersChosen(const InstantMessageSystem::Parameters* parameters) {
    if (const auto* const chosen = dynamic_cast<const BoosterChoicePopup::InstantMessageParameters*>(parameters))
        for (const OffBoardBoosterType type : chosen->m_boosterTypes)
            ++m_counters.m_boosters[type];
    // As in the other message handlers here, false leaves the message to further listeners.
    return false;
}

bool Monitor::InventoryChanged() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return false;
    const int hard = profile->GetHardCurrency();
    const int soft = profile->GetSoftCurrency();
    // The exchange stores the new balance and yields the old one. A fall from 50 to 30 adds 20; a
    // rise from 30 to 80 would add -50, which the maximum turns into 0, and 80 is the base for the
    // next change. Income therefore never lowers what was spent.
    m_counters.m_hardSpend += std::max(std::exchange(m_counters.m_hardMonitorValue, hard) - hard, 0);
    m_counters.m_softSpend += std::max(std::exchange(m_counters.m_softMonitorValue, soft) - soft, 0);
    return false;
}

void Monitor::AddCommon(AnalyticEvent& event) const {
    event.Add("dance", GetEnumName(AnimControlMain::GetCurrentDance()));
    // Without a generator or its recipe these fields are left out of the event, not sent as empty
    // ones.
    if (const auto& level = BoardManager::Generator; level && level->Recipe()) {
        event.Add("levelID", std::to_string(level->Recipe()->m_randSeed))
            .Add("curated", !level->Recipe()->m_detailedObjectives.empty())
            .Add("movesStarting", level->ObjectiveSet ? level->ObjectiveSet->GetNoofMoves() : 0)
            .Add("levelComponents", level->LevelComponents);
    }
    if (const auto* const difficulty = engine::FindComponentOfType<DynamicDifficulty>())
        event.Add("difficulty", double(difficulty->GetHandicap()));
    if (const PlayerProfile* const profile = PlayerManager::CurrentProfile())
        event.Add("lives", profile->GetLives())
            .Add("dress", profile->FemaleCharacterCostume ? profile->FemaleCharacterCostume->Outfit : "null")
            .Add("chapter", m_chapterID)
            .Add("levelInChapter", m_boardIndexWithinChapter);
    // Outside cups both texts are empty and the fields are absent.
    if (!m_tournamentID.empty())
        event.Add("tournamentID", m_tournamentID);
    if (!m_tournamentDanceStarRankID.empty())
        event.Add("tournamentDanceStarRankID", m_tournamentDanceStarRankID);
    event.Add("gameMode", GameModeFromTransactionEnvironment(BoardProperties::Match3Mode));
}

void Monitor::AddStart(AnalyticEvent& event) const {
    EventReport report(event);
    if (BoardManager::Generator && BoardManager::Generator->ObjectiveSet)
        BoardManager::Generator->ObjectiveSet->AddStartAnalytics(report);
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    for (size_t i = 0; i < std::size(kBoosters); ++i) {
        const auto* const booster = OffBoardBoosterInfo::Instance().GetInfo(kBoosters[i]);
        // The index starts at 0 and the name at 1. Without a profile, or for a booster without an
        // entry, the balance is 0, so the field is present in any case.
        event.Add(fmt::format("booster{}Balance", i + 1),
                  profile && booster ? profile->Inventory.Get(booster->m_inventoryID).Count() : int64_t(0));
    }
}

void Monitor::AddEnd(AnalyticEvent& event, bool success) const {
    const Match3Bonus bonus = BoardManager::Generator ? BoardManager::Generator->Bonus : Match3Bonus{0, 0, 0};
    // Empty when the end is reported without LevelResult before it; movesRemaining is then -1,
    // which sets it apart from a level that ended with 0 moves left.
    const std::optional<ObjectiveScoringResults>& results = m_counters.m_results;
    event.Add("pass", success)
        .Add("movesBought", m_counters.m_extraMovesBought)
        .Add("movesRemaining", results ? results->m_movesRemaining : -1)
        .Add("movesBonus", bonus.ExtraMoves)
        .Add("boostStarting", bonus.RandomBoosters)
        .Add("boostMultiplier", double(bonus.ScoreMultiplier));
    EventReport report(event);
    // In a cup the renderer on the screen writes its own figures. If there is none, or in other
    // modes, the objective set of the generator reports, provided that results with their
    // objectives exist.
    const auto* const cup = BoardProperties::Match3Mode == TransactionEnvironment::Tournament
                                ? engine::FindComponentOfType<TournamentObjectiveSetRenderer>()
                                : nullptr;
    if (cup)
        cup->AddEndAnalytics(event);
    else if (results && results->m_objectiveSet && BoardManager::Generator && BoardManager::Generator->ObjectiveSet)
        BoardManager::Generator->ObjectiveSet->AddEndAnalytics(report, GetResults(*results->m_objectiveSet));
    for (size_t i = 0; i < std::size(kBoosters); ++i)
        event.Add(fmt::format("booster{}Used", i + 1), GetCount(m_counters.m_boosters, {kBoosters[i]}));
}

void Monitor::AddDetails(AnalyticEvent& event) const {
    using enum TileType;
    constexpr size_t kLongestRecord = 500;
    // Sums up a bomb and its Click variant, which are separate tile types: 3 HorizontalLineBomb
    // and 1 ClickHorizontalLineBomb give createH 4.
    const auto made = [&](std::initializer_list<TileType> types) { return GetCount(m_counters.m_tileTypesCreated, types); };
    event.Add("totalMatches", m_counters.m_matchesMade);
    for (size_t i = 0; i < m_counters.m_bucketActivations.size(); ++i)
        event.Add(fmt::format("dB{}Uses", i + 1), m_counters.m_bucketActivations[i]);
    event.Add("createH", made({HorizontalLineBomb, ClickHorizontalLineBomb}))
        .Add("createV", made({VerticalLineBomb, ClickVerticalLineBomb}))
        .Add("createX", made({SquareBomb, ClickSquareBomb}))
        .Add("createC", made({ColourBomb, ClickColourBomb}))
        .Add("create2", made({Fish}))
        .Add("comboB", m_counters.m_bombCombos)
        .Add("noMovesShuffle", m_counters.m_noMovesShuffles)
        .Add("diagonalMatches", m_counters.m_diagonalMatches)
        .Add("timeTaken", m_counters.m_results ? int(std::lrint(m_counters.m_results->m_secondsSpent)) : 0)
        .Add("spendSoft", m_counters.m_softSpend)
        .Add("spendHard", m_counters.m_hardSpend)
        .Add("cheatState", int(BoardEditor::BoardEdited));
    const std::string& record = BoardGenerator::RecordCode;
    // Keeps the field bounded: a record of 500 characters goes out whole, a longer one as its
    // first 500 and three dots. An empty one is named, so that the field has a text in any case.
    event.Add("playback", record.empty()                   ? "(none)"
                          : record.size() > kLongestRecord ? record.substr(0, kLongestRecord) + "..."
                                                           : record);
}

} // namespace game
