/*
 * Ties the fields of the tuning structures to their keys in the JSON file, loads them once and
 * answers look-ups in them. The first call of Instance() creates the settings and hands them to
 * the bundle loader, which fills them by way of the Describe functions. The last step registered
 * there turns the loaded curve keys into curves. The look-ups walk through their lists in file
 * order, so the order of rows can decide the result. The scores for tiles are read from the same
 * single instance.
 */
#include "match3/rules/Match3Settings.h"

#include "engine/core/Describe.h"
#include "framework/JSONBundle.h"
#include "match3/rules/BoardProperties.h"

namespace game {

// The strings are the keys in the file, prefix included. A member may be renamed freely as long as
// its string stays; a changed string no longer finds the old data.
void OffBoardBoosterPurchase::Describe(engine::Describer<OffBoardBoosterPurchase>& type) {
    type.Field<&OffBoardBoosterPurchase::m_boosterType>("m_boosterType")
        .Field<&OffBoardBoosterPurchase::m_boosterCount>("m_boosterCount")
        .Field<&OffBoardBoosterPurchase::m_currencyType>("m_currencyType")
        .Field<&OffBoardBoosterPurchase::m_currencyAmount>("m_currencyAmount");
}

// The reason is an enumeration whose names are listed beside FloatyScoreReason. A new reason needs
// an entry there as well.
void FloatyScoreEntry::Describe(engine::Describer<FloatyScoreEntry>& type) {
    type.Field<&FloatyScoreEntry::m_tileType>("m_tileType")
        .Field<&FloatyScoreEntry::m_reason>("m_reason")
        .Field<&FloatyScoreEntry::m_cascadeScores>("m_cascadeScores");
}

void PiggyBankLevel::Describe(engine::Describer<PiggyBankLevel>& type) {
    type.Field<&PiggyBankLevel::m_currencyForStar>("m_currencyForStar");
}

// These keys have no prefix, unlike those of most other structures, and are spelt with capitals.
void InitialItem::Describe(engine::Describer<InitialItem>& type) {
    type.Field<&InitialItem::ID>("ID").Field<&InitialItem::Count>("Count");
}

// Multipliers is a list of structures, and each element is read by the Describe of the nested
// type.
void TournamentMultiplierThresholdParams::Describe(engine::Describer<TournamentMultiplierThresholdParams>& type) {
    type.Field<&TournamentMultiplierThresholdParams::TilesPower>("TilesPower")
        .Field<&TournamentMultiplierThresholdParams::EdgesPower>("EdgesPower")
        .Field<&TournamentMultiplierThresholdParams::Scale>("Scale")
        .Field<&TournamentMultiplierThresholdParams::Offset>("Offset")
        .Field<&TournamentMultiplierThresholdParams::Rounding>("Rounding")
        .Field<&TournamentMultiplierThresholdParams::ReferenceNumMoves>("ReferenceNumMoves")
        .Field<&TournamentMultiplierThresholdParams::Multipliers>("Multipliers");
}

void TournamentMultiplierThresholdParams::Multiplier::Describe(engine::Describer<Multiplier>& type) {
    type.Field<&Multiplier::ThresholdMultiplier>("ThresholdMultiplier").Field<&Multiplier::ScoreMultiplier>("ScoreMultiplier");
}

void TournamentTicketsSettings::Describe(engine::Describer<TournamentTicketsSettings>& type) {
    type.Field<&TournamentTicketsSettings::MaxTickets>("MaxTickets").Field<&TournamentTicketsSettings::Cost>("Cost");
}

// The other items are nested structures with a Describe of their own; the box is a plain string.
void StarLevelMilestone::Describe(engine::Describer<StarLevelMilestone>& type) {
    type.Field<&StarLevelMilestone::m_totalStars>("m_totalStars")
        .Field<&StarLevelMilestone::m_coinReward>("m_coinReward")
        .Field<&StarLevelMilestone::m_diamondReward>("m_diamondReward")
        .Field<&StarLevelMilestone::m_otherItems>("m_otherItems")
        .Field<&StarLevelMilestone::m_gachaBox>("m_gachaBox");
}

void StarLevelMilestone::Item::Describe(engine::Describer<Item>& type) {
    type.Field<&Item::m_name>("m_name").Field<&Item::m_amount>("m_amount");
}

// Each step is described separately below, so a new field of a step belongs there and not here.
void DanceBucketDanceSettings::Describe(engine::Describer<DanceBucketDanceSettings>& type) {
    type.Field<&DanceBucketDanceSettings::m_dance>("m_dance").Field<&DanceBucketDanceSettings::m_stepSettings>("m_stepSettings");
}

void DanceBucketDanceSettings::Step::Describe(engine::Describer<Step>& type) {
    type.Field<&Step::m_tileColour>("m_tileColour")
        .Field<&Step::m_dressBooster>("m_dressBooster")
        .Field<&Step::m_bucketSize>("m_bucketSize");
}

// Only the keys are bound. The curve made from them is left out, because
// RebuildDynamicDifficultyCurves() derives it after loading.
void DynamicDifficultySettings::Longitudinal::Describe(engine::Describer<Longitudinal>& type) {
    type.Field<&Longitudinal::m_tailSize>("m_tailSize")
        .Field<&Longitudinal::m_noofEasyLevels>("m_noofEasyLevels")
        .Field<&Longitudinal::m_replayMultiplier>("m_replayMultiplier")
        .Field<&Longitudinal::m_handicapCurveKeys>("m_handicapCurveKeys");
}

void DynamicDifficultySettings::IntraLevel::Describe(engine::Describer<IntraLevel>& type) {
    type.Field<&IntraLevel::m_normalFailure>("m_normalFailure")
        .Field<&IntraLevel::m_lastLifeFailure>("m_lastLifeFailure")
        .Field<&IntraLevel::m_failureCap>("m_failureCap")
        .Field<&IntraLevel::m_replayMultiplier>("m_replayMultiplier");
}

void DynamicDifficultySettings::IntraSession::Describe(engine::Describer<IntraSession>& type) {
    type.Field<&IntraSession::m_initialValue>("m_initialValue")
        .Field<&IntraSession::m_successIncrement>("m_successIncrement")
        .Field<&IntraSession::m_cap>("m_cap")
        .Field<&IntraSession::m_decayPerHour>("m_decayPerHour");
}

void DynamicDifficultySettings::Misc::Describe(engine::Describer<Misc>& type) {
    type.Field<&Misc::m_dressPurchaseModifier>("m_dressPurchaseModifier")
        .Field<&Misc::m_dressPurchaseDuration>("m_dressPurchaseDuration")
        .Field<&Misc::m_easyDistribution4>("m_easyDistribution4")
        .Field<&Misc::m_easyDistribution5>("m_easyDistribution5")
        .Field<&Misc::m_easyDistribution6>("m_easyDistribution6");
}

// The three curves are not bound, only their keys. A further curve needs its keys here and a line
// in RebuildDynamicDifficultyCurves(), else it stays empty.
void DynamicDifficultySettings::Automatch::Describe(engine::Describer<Automatch>& type) {
    type.Field<&Automatch::m_easyCurveKeys>("m_easyCurveKeys")
        .Field<&Automatch::m_midCurveKeys>("m_midCurveKeys")
        .Field<&Automatch::m_hardCurveKeys>("m_hardCurveKeys")
        .Field<&Automatch::m_autoMatches>("m_autoMatches");
}

// A new setting must be added here as well as in the class, or the file can't change it. Several
// members share their name with their type; within the class the name means the member, which is
// what the field pointers need. AfterLoad names the method that brings the derived curves in line
// with the keys just read.
void Match3Settings::Describe(engine::Describer<Match3Settings>& type) {
    type.Field<&Match3Settings::PaidMovesAmount>("PaidMovesAmount")
        .Field<&Match3Settings::PaidMovesPricing>("PaidMovesPricing")
        .Field<&Match3Settings::AdMovesAmount>("AdMovesAmount")
        .Field<&Match3Settings::SoClosePaidMovesAmount>("SoClosePaidMovesAmount")
        .Field<&Match3Settings::SoClosePaidMovesPricing>("SoClosePaidMovesPricing")
        .Field<&Match3Settings::SoCloseAdMovesAmount>("SoCloseAdMovesAmount")
        .Field<&Match3Settings::AdMovesMaxPerDay>("AdMovesMaxPerDay")
        .Field<&Match3Settings::AdMovesMaxPerLevel>("AdMovesMaxPerLevel")
        .Field<&Match3Settings::OffBoardBoosterPurchases>("OffBoardBoosterPurchases")
        .Field<&Match3Settings::StartMaxLives>("StartMaxLives")
        .Field<&Match3Settings::LivesCost>("LivesCost")
        .Field<&Match3Settings::EnergyRequiredToPlay>("EnergyRequiredToPlay")
        .Field<&Match3Settings::EnergyGainPerLevel>("EnergyGainPerLevel")
        .Field<&Match3Settings::EnergyAdAmount>("EnergyAdAmount")
        .Field<&Match3Settings::EnergyPurchaseAmount>("EnergyPurchaseAmount")
        .Field<&Match3Settings::UseLifeSystem>("UseLifeSystem")
        .Field<&Match3Settings::LivesRegenerationRate>("LivesRegenerationRate")
        .Field<&Match3Settings::DressColourBoosterMax>("DressColourBoosterMax")
        .Field<&Match3Settings::CoinToGemRate>("CoinToGemRate")
        .Field<&Match3Settings::PiggyBankCap>("PiggyBankCap")
        .Field<&Match3Settings::AllowAdForDoubleGacha>("AllowAdForDoubleGacha")
        .Field<&Match3Settings::Big2x2TapTargets>("Big2x2TapTargets")
        .Field<&Match3Settings::Big2x2MatchTargets>("Big2x2MatchTargets")
        .Field<&Match3Settings::Big2x2StripeTargets>("Big2x2StripeTargets")
        .Field<&Match3Settings::Big2x2SquareTargets>("Big2x2SquareTargets")
        .Field<&Match3Settings::Big2x2CascadeTargets>("Big2x2CascadeTargets")
        .Field<&Match3Settings::Big2x2Big2x2Targets>("Big2x2Big2x2Targets")
        .Field<&Match3Settings::ScorePerMoveRemaining>("ScorePerMoveRemaining")
        .Field<&Match3Settings::CascadeScoreBonusInSuperQuibTime>("CascadeScoreBonusInSuperQuibTime")
        .Field<&Match3Settings::ScoringInSuperQuibTime>("ScoringInSuperQuibTime")
        .Field<&Match3Settings::GachaDuplicateCatalogueItemCurrencyConversionPercentage>(
            "GachaDuplicateCatalogueItemCurrencyConversionPercentage")
        .Field<&Match3Settings::TournamentMultiplierThresholdParams>("TournamentMultiplierThresholdParams")
        .Field<&Match3Settings::PiggyBankLevels>("PiggyBankLevels")
        .Field<&Match3Settings::FloatyScoreEntries>("FloatyScoreEntries")
        .Field<&Match3Settings::InitialInventory>("InitialInventory")
        .Field<&Match3Settings::DynamicDifficultyLongitudinal>("DynamicDifficultyLongitudinal")
        .Field<&Match3Settings::DynamicDifficultyIntraLevel>("DynamicDifficultyIntraLevel")
        .Field<&Match3Settings::DynamicDifficultyIntraSession>("DynamicDifficultyIntraSession")
        .Field<&Match3Settings::DynamicDifficultyMisc>("DynamicDifficultyMisc")
        .Field<&Match3Settings::DynamicDifficultyAutomatch>("DynamicDifficultyAutomatch")
        .Field<&Match3Settings::TournamentTicketsSettings>("TournamentTicketsSettings")
        .Field<&Match3Settings::StarLevelMilestones>("StarLevelMilestones")
        .Field<&Match3Settings::DanceBucketDanceSettings>("DanceBucketDanceSettings")
        .AfterLoad<&Match3Settings::RebuildDynamicDifficultyCurves>();
}

Match3Settings& Match3Settings::Instance() {
    // The language runs the initialiser of a local static once, even when several threads arrive
    // together. The object is never deleted, so references to it remain valid during the
    // destruction of other statics at exit.
    static Match3Settings* const instance = [] {
        auto* const settings = new Match3Settings;
        // The object already has its defaults when loading starts, so keys that are absent leave
        // them in place.
        JSONBundle("Economy", "Match3Settings.json").LoadBundle(*settings);
        return settings;
    }();
    return *instance;
}

const std::string& Match3Settings::BundleVersion() {
    static std::string version;
    // An empty answer is not kept: the next call asks again. Once there is a version it stays for
    // the rest of the run, and the returned reference stays valid.
    if (version.empty())
        version = GetCurrentBundleVersion("Economy");
    return version;
}

// Replaces the curves as a whole, so it can be called any number of times. Whoever changes keys in
// code has to call it, since the curves don't follow by themselves.
void Match3Settings::RebuildDynamicDifficultyCurves() {
    DynamicDifficultyLongitudinal.m_handicapCurve = engine::AnimationCurve(DynamicDifficultyLongitudinal.m_handicapCurveKeys);
    DynamicDifficultySettings::Automatch& automatch = DynamicDifficultyAutomatch;
    automatch.m_easyCurve = engine::AnimationCurve(automatch.m_easyCurveKeys);
    automatch.m_midCurve = engine::AnimationCurve(automatch.m_midCurveKeys);
    automatch.m_hardCurve = engine::AnimationCurve(automatch.m_hardCurveKeys);
}

// The first row of that type wins, and later duplicates are never reached. The pointer leads into
// the list itself, so it is lost when the list is changed or reloaded.
const OffBoardBoosterPurchase* Match3Settings::GetOffBoardBoosterPurchase(int boosterType) const {
    for (const OffBoardBoosterPurchase& purchase : OffBoardBoosterPurchases)
        if (purchase.m_boosterType == boosterType)
            return &purchase;
    return nullptr;
}

// A row with the exact name wins wherever it stands, so the loop can't stop at a row without a
// name. With the rows "", "A" and "", asking for "A" gives the second and asking for "B" gives the
// third.
const DanceBucketDanceSettings* Match3Settings::GetDanceBucketSettings(std::string_view dance) const {
    const game::DanceBucketDanceSettings* forOthers = nullptr;
    // The type needs its namespace here, because the member of the same name hides it.
    for (const game::DanceBucketDanceSettings& settings : DanceBucketDanceSettings) {
        if (settings.m_dance == dance)
            return &settings;
        // The last nameless row is kept as the fallback. An empty request never gets this far: it
        // already matches the first nameless row above.
        if (settings.m_dance.empty())
            forOthers = &settings;
    }
    return forOthers;
}

// The first entry that fits decides, even if its list is empty. Entries for one type therefore
// have to stand before an entry for any type with the same reason, or they are never reached.
int FloatyScore::GetScore(FloatyScoreReason reason, TileType type, int cascadeStep) {
    const Match3Settings& settings = Match3Settings::Instance();
    // Without the bonus all cascades of this phase count as step 0 and get the first score of
    // their entry.
    if (BoardProperties::SuperQuibTimeBegun && !settings.CascadeScoreBonusInSuperQuibTime)
        cascadeStep = 0;
    for (const FloatyScoreEntry& entry : settings.FloatyScoreEntries) {
        // An entry fits when its reason is the same and its type is either the one asked for or
        // None.
        if (entry.m_reason != reason || (entry.m_tileType != type && entry.m_tileType != TileType::None))
            continue;
        const auto& scores = entry.m_cascadeScores;
        // With the scores 10, 20 and 30, step 1 gives 20, step 5 is held at index 2 and gives 30,
        // and a negative step gives 10. The empty list is caught first, because std::clamp must
        // not get an upper bound of -1 below its lower bound of 0.
        return scores.empty() ? 0 : scores[size_t(std::clamp(cascadeStep, 0, int(scores.size()) - 1))];
    }
    return 0;
}

} // namespace game
