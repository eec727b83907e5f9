// What the profile keeps of the player's tournament.
#pragma once
#include "engine/core/Clock.h"
#include "player/CharacterCostume.h"
#include "player/DanceType.h"
#include "player/Transaction.h"

#include <map>
#include <optional>

namespace game {

// What a tournament or one of its levels gives.
struct TournamentReward {
    static void Describe(engine::Describer<TournamentReward>& type);

    std::string CurrencyType; // "Coins", "Gacha", ...
    int32_t Amount = 0;
    std::string GachaBox;
};

// What the player has spent and done in one tournament, until its result is reported.
struct TournamentAnalytics final : IXmlUtilSerialisable {
    static void Describe(engine::Describer<TournamentAnalytics>& type);
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    std::string BucketID;
    int64_t InitialTimeRemaining = 0; // seconds
    int32_t SpentSoftCurrency = 0;
    int32_t SpentHardCurrency = 0;
    int32_t Sessions = 0;
    int32_t MovesBought = 0;
    int32_t BoostersUsed = 0;
    int32_t ExtraMovesAdsWatched = 0;
    int32_t CooldownsSkipped = 0;
    // Not kept in saves.
    int32_t BlueShellAdsWatched = 0;
    int32_t MovesBonus = 0;
    int32_t BoostStarting = 0;
    float BoostMultiplier = 0;
};

// Of a score that doesn't count: not yet, since the backend hasn't answered, or never.
enum class ScoreState { Waiting, TooLate, Refused };

// The score of a level, from when its moves run out until it counts, or the player has got back what he spent on it, or has left
// the level.
struct TournamentScore final : IXmlUtilSerialisable {
    struct Multiplier {
        static void Describe(engine::Describer<Multiplier>& type);

        int64_t Threshold = 0;
        float Factor = 1;
    };

    static void Describe(engine::Describer<TournamentScore>& type);
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    std::string TournamentID;
    std::string BucketID; // empty: with this score the player joins
    int32_t LevelIndex = 0;
    bool IsTutorial = false;
    int64_t Score = 0;
    int64_t BaseScore = 0; // without the multipliers
    std::vector<Multiplier> Multipliers;
    game::DanceType DanceType = game::DanceType::Any;
    std::optional<CharacterCostume> FemaleCharacterCostume;
    TournamentAnalytics Spending;          // of the level
    std::vector<InventoryItem> Refundable; // given back if the score can't count
    int32_t Failures = 0;                  // of the backend, which answers everything else
    ScoreState State = ScoreState::Waiting;

private:
    // The state in players' files, some of which have the backend's own words.
    std::string GetFailureReason() const;
    void SetFailureReason(std::string reason);
};

// For an advert: the next level begins without a rest, and with a bonus.
struct TournamentCatchUp {
    static void Describe(engine::Describer<TournamentCatchUp>& type);

    std::string BucketID; // of the only tournament where it counts
    int32_t ExtraMoves = 0;
    int32_t RandomBoosters = 0;
    float ScoreMultiplier = 1;
};

// The tournament as the player last saw it.
struct TournamentCachedData final : IXmlUtilSerialisable {
    struct CachedPlayer {
        static void Describe(engine::Describer<CachedPlayer>& type);

        std::string Name; // empty until it is known
        int32_t Pos = 0;  // from 0
    };

    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    bool InTournament = false;
    std::string LastSeenBucket; // the group of players below
    std::map<std::string, CachedPlayer, std::less<>> Players;
    std::optional<engine::TimePoint> Timestamp; // the times below count from here
    int64_t CooldownTime = 0;                   // seconds
    int64_t TimeRemaining = 0;
    // Of the last level.
    std::optional<TournamentScore> Score;
    std::optional<TournamentReward> LevelReward; // until it is given
    // Of the next one.
    std::optional<TournamentCatchUp> CatchUp; // until it begins
};

} // namespace game
