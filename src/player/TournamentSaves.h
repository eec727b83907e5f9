// What the profile keeps of the player's tournament.
#pragma once
#include "engine/core/Clock.h"
#include "saves/IXmlUtilSerialisable.h"

#include <map>
#include <optional>

namespace game {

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

} // namespace game
