// What the designers tune in play: "Match3Settings.json" of the content bundle "Economy".
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "match3/rules/FloatyScore.h"
#include "match3/rules/TileType.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// The amounts of the offers to go on. Tournaments have their own and fall back to the settings.
class IExtraMovesInfo {
public:
    virtual ~IExtraMovesInfo() = default;
    virtual int GetPaidMovesAmount() const = 0;
    // Returned by reference, so an implementation has to own the list and keep it alive while
    // callers use it.
    virtual const std::vector<int>& GetPaidMovesPricing() const = 0;
    virtual int GetAdMovesAmount() const = 0;
    virtual int GetSoClosePaidMovesAmount() const = 0;
    virtual const std::vector<int>& GetSoClosePaidMovesPricing() const = 0;
    virtual int GetSoCloseAdMovesAmount() const = 0;
    virtual int GetAdMovesMaxPerDay() const = 0;
    virtual int GetAdMovesMaxPerLevel() const = 0;
};

// One row of the purchase table. The booster type is what GetOffBoardBoosterPurchase() searches
// for, so it should occur once: of duplicates only the first is found.
struct OffBoardBoosterPurchase {
    static void Describe(engine::Describer<OffBoardBoosterPurchase>& type);

    int m_boosterType = 0;
    int m_boosterCount = 0;
    int m_currencyType = 0;
    int m_currencyAmount = 0;
};

// One row of the score table. Type and reason select it, and the cascade step then picks a score
// from its list.
struct FloatyScoreEntry {
    static void Describe(engine::Describer<FloatyScoreEntry>& type);

    // A row that leaves this out counts for TileType::Tile alone, not for any kind.
    TileType m_tileType = TileType::Tile; // None: any kind
    FloatyScoreReason m_reason = FloatyScoreReason::SingleTile;
    // An empty list gives 0 and still ends the search.
    std::vector<int> m_cascadeScores; // by cascade step; later steps take the last
};

// Wraps a list of numbers, so that the settings can hold a list of such lists.
struct PiggyBankLevel {
    static void Describe(engine::Describer<PiggyBankLevel>& type);

    std::vector<int> m_currencyForStar;
};

struct InitialItem {
    static void Describe(engine::Describer<InitialItem>& type);

    std::string ID;
    int Count = 0;
};

// All numbers start at 0 and the list empty, so this has no usable defaults of its own: the values
// come from the file.
struct TournamentMultiplierThresholdParams {
    static void Describe(engine::Describer<TournamentMultiplierThresholdParams>& type);

    struct Multiplier {
        static void Describe(engine::Describer<Multiplier>& type);

        float ThresholdMultiplier = 0;
        float ScoreMultiplier = 0;
    };

    float TilesPower = 0;
    float EdgesPower = 0;
    float Scale = 0;
    float Offset = 0;
    int Rounding = 0;
    int ReferenceNumMoves = 0;
    std::vector<Multiplier> Multipliers;
};

struct TournamentTicketsSettings {
    static void Describe(engine::Describer<TournamentTicketsSettings>& type);

    int MaxTickets = 0;
    int Cost = 0;
};

// The coins and diamonds are plain amounts, while further rewards are listed by name and amount.
struct StarLevelMilestone {
    static void Describe(engine::Describer<StarLevelMilestone>& type);

    struct Item {
        static void Describe(engine::Describer<Item>& type);

        std::string m_name;
        int m_amount = 0;
    };

    int m_totalStars = 0;
    int m_coinReward = 0;
    int m_diamondReward = 0;
    std::vector<Item> m_otherItems;
    std::string m_gachaBox;
};

struct DanceBucketDanceSettings {
    static void Describe(engine::Describer<DanceBucketDanceSettings>& type);

    struct Step {
        static void Describe(engine::Describer<Step>& type);

        // Colour and booster are kept as text, not as enumeration values like m_tileType.
        std::string m_tileColour;
        std::string m_dressBooster;
        std::vector<int> m_bucketSize; // by filling; later ones take the last
    };

    std::string m_dance; // empty: for dances without settings of their own
    std::vector<Step> m_stepSettings;
};

namespace DynamicDifficultySettings {

// The keys are the source and the curve is derived from them; only the keys are read from the
// file.
struct Longitudinal {
    static void Describe(engine::Describer<Longitudinal>& type);

    int m_tailSize = 20;
    int m_noofEasyLevels = 12;
    float m_replayMultiplier = 0.5f;
    std::vector<engine::CurveKey> m_handicapCurveKeys;
    engine::AnimationCurve m_handicapCurve; // made from the keys, as those below
};

// The failure values and their cap are all negative. By default the cap of -6 equals six times the
// normal value or three times the one for the last life.
struct IntraLevel {
    static void Describe(engine::Describer<IntraLevel>& type);

    float m_normalFailure = -1;
    float m_lastLifeFailure = -2;
    float m_failureCap = -6;
    float m_replayMultiplier = 0.5f;
};

// Positive, in contrast to the values within a level. By default six increments of 0.5 span the
// way from 0 to the cap of 3, and 3 at 0.2 an hour corresponds to 15 hours.
struct IntraSession {
    static void Describe(engine::Describer<IntraSession>& type);

    float m_initialValue = 0;
    float m_successIncrement = 0.5f;
    float m_cap = 3;
    float m_decayPerHour = 0.2f;
};

struct Misc {
    static void Describe(engine::Describer<Misc>& type);

    float m_dressPurchaseModifier = -1;
    int m_dressPurchaseDuration = 1;
    // Each of the three lists has as many entries as its name says, and they add up to that
    // number: 1.5 + 1.3 + 0.6 + 0.6 = 4. The average is thus 1. Keep the sum when changing an
    // entry, or the average shifts.
    std::vector<float> m_easyDistribution4{1.5f, 1.3f, 0.6f, 0.6f};
    std::vector<float> m_easyDistribution5{1.5f, 1.2f, 1.2f, 0.55f, 0.55f};
    std::vector<float> m_easyDistribution6{1.6f, 1.25f, 1.25f, 0.9f, 0.5f, 0.5f};
};

// Three pairs of keys and curve, plus a list of whole numbers that has no curve.
struct Automatch {
    static void Describe(engine::Describer<Automatch>& type);

    std::vector<engine::CurveKey> m_easyCurveKeys;
    std::vector<engine::CurveKey> m_midCurveKeys;
    std::vector<engine::CurveKey> m_hardCurveKeys;
    std::vector<int> m_autoMatches;
    // Out of date as soon as the keys change, until RebuildDynamicDifficultyCurves() runs.
    engine::AnimationCurve m_easyCurve;
    engine::AnimationCurve m_midCurve;
    engine::AnimationCurve m_hardCurve;
};

} // namespace DynamicDifficultySettings

// What the file leaves out keeps its default.
class Match3Settings : public IExtraMovesInfo {
public:
    static void Describe(engine::Describer<Match3Settings>& type);

    // Read at first use. A missing or broken file leaves the defaults and a line in the log.
    static Match3Settings& Instance();
    // The version of the bundle that they came from.
    static const std::string& BundleVersion();

    // Called after loading. Call it again after changing curve keys in code.
    void RebuildDynamicDifficultyCurves();

    // None when there is no such row.
    const OffBoardBoosterPurchase* GetOffBoardBoosterPurchase(int boosterType) const;
    // The settings of that dance, else those for all others, else none.
    const DanceBucketDanceSettings* GetDanceBucketSettings(std::string_view dance) const;

    // These hand out the fields below unchanged. The price lists are returned by reference, so
    // callers see the list itself and not a copy.
    int GetPaidMovesAmount() const override { return PaidMovesAmount; }
    const std::vector<int>& GetPaidMovesPricing() const override { return PaidMovesPricing; }
    int GetAdMovesAmount() const override { return AdMovesAmount; }
    int GetSoClosePaidMovesAmount() const override { return SoClosePaidMovesAmount; }
    const std::vector<int>& GetSoClosePaidMovesPricing() const override { return SoClosePaidMovesPricing; }
    int GetSoCloseAdMovesAmount() const override { return SoCloseAdMovesAmount; }
    int GetAdMovesMaxPerDay() const override { return AdMovesMaxPerDay; }
    int GetAdMovesMaxPerLevel() const override { return AdMovesMaxPerLevel; }

    // Amounts of 0 and empty price lists are what remains without a file, so code that picks a
    // price has to expect an empty list.
    int PaidMovesAmount = 0;
    std::vector<int> PaidMovesPricing;
    int AdMovesAmount = 0;
    int SoClosePaidMovesAmount = 0;
    std::vector<int> SoClosePaidMovesPricing;
    int SoCloseAdMovesAmount = 0;
    // The default is 0, not the value for no limit: unlimited offers have to be written into the
    // file.
    int AdMovesMaxPerDay = 0;   // -1: no limit
    int AdMovesMaxPerLevel = 0; // -1: no limit
    std::vector<OffBoardBoosterPurchase> OffBoardBoosterPurchases;

    int StartMaxLives = 0;
    int LivesCost = 0;
    int EnergyRequiredToPlay = 0;
    int EnergyGainPerLevel = 0;
    int EnergyAdAmount = 0;
    int EnergyPurchaseAmount = 0;
    bool UseLifeSystem = false;    // else energy
    int LivesRegenerationRate = 0; // seconds

    std::vector<int> DressColourBoosterMax;
    int CoinToGemRate = 0;
    int PiggyBankCap = 0;
    bool AllowAdForDoubleGacha = false;

    // Shots of the piece that flies to other tiles.
    int Big2x2TapTargets = 4;
    int Big2x2MatchTargets = 4;
    int Big2x2StripeTargets = 4;
    int Big2x2SquareTargets = 4;
    int Big2x2CascadeTargets = 4;
    // The only one of the six that differs by default: 10 shots in place of 4.
    int Big2x2Big2x2Targets = 10;

    int ScorePerMoveRemaining = 1000;
    // While false, GetScore() treats each cascade step as 0 once that phase has begun.
    bool CascadeScoreBonusInSuperQuibTime = false;
    bool ScoringInSuperQuibTime = true;
    int GachaDuplicateCatalogueItemCurrencyConversionPercentage = 20;

    // The member bears the name of its type and hides it within the class, so the type is written
    // with its namespace. The same holds for the tickets and the dances below.
    game::TournamentMultiplierThresholdParams TournamentMultiplierThresholdParams;
    std::vector<PiggyBankLevel> PiggyBankLevels;
    // Order matters: the first row that fits is taken, so rows for any type belong behind the
    // particular ones.
    std::vector<FloatyScoreEntry> FloatyScoreEntries;
    std::vector<InitialItem> InitialInventory;
    DynamicDifficultySettings::Longitudinal DynamicDifficultyLongitudinal;
    DynamicDifficultySettings::IntraLevel DynamicDifficultyIntraLevel;
    DynamicDifficultySettings::IntraSession DynamicDifficultyIntraSession;
    DynamicDifficultySettings::Misc DynamicDifficultyMisc;
    DynamicDifficultySettings::Automatch DynamicDifficultyAutomatch;
    game::TournamentTicketsSettings TournamentTicketsSettings;
    std::vector<StarLevelMilestone> StarLevelMilestones;
    // At most one row should have an empty name. It serves the dances that have no row of their
    // own, and its place in the list doesn't matter.
    std::vector<game::DanceBucketDanceSettings> DanceBucketDanceSettings;
};

} // namespace game
