// What the designers say of one tournament. The backend keeps these definitions.
#pragma once
#include "player/TournamentSaves.h"

#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace game {

struct TournamentDefinition {
    using Reward = TournamentReward;
    struct RankedReward : Reward {
        static void Describe(engine::Describer<RankedReward>& type);

        bool IsPercentage = false;
        int32_t Position = 0; // a rank from 1, or a percentage of the players
        std::string Icon;
    };
    struct CurrencyAndAmount {
        static void Describe(engine::Describer<CurrencyAndAmount>& type);

        std::string CurrencyType;
        int32_t Amount = 0;
    };
    struct Objective {
        static void Describe(engine::Describer<Objective>& type);

        std::string ObjectiveType;
        int32_t Score = 0;
    };
    struct ColourDistribution {
        static void Describe(engine::Describer<ColourDistribution>& type);

        std::string Colour; // colour tags with commas between them; empty for a random one
        float Chance = 0;
    };
    // The offer when moves run out. For an amount below zero that of ordinary levels counts.
    struct ExtraMovesDef {
        static void Describe(engine::Describer<ExtraMovesDef>& type);

        int32_t PaidMovesAmount = -1;
        std::vector<int32_t> PaidMovesPricing;
        int32_t AdMovesAmount = -1;
        int32_t AdMovesMaxPerDay = std::numeric_limits<int32_t>::max();
        int32_t AdMovesMaxPerLevel = 1;
    };

    static void Describe(engine::Describer<TournamentDefinition>& type);

    // The first reward of the list for that rank, counted from 1; none when there is none.
    const RankedReward* GetReward(int32_t rank, int32_t numPlayers) const;

    std::string TournamentID;
    std::string Name;
    int32_t Duration = 0; // seconds
    int32_t LeaderboardSize = 0;
    std::vector<RankedReward> TournamentRewards;
    Reward Match3Reward; // for each level
    int32_t Match3Cooldown = 0;
    std::vector<CurrencyAndAmount> Match3CooldownSkipCosts; // of the first skip, the second and so on
    std::vector<Objective> Objectives;
    int32_t MinMoves = 0;
    int32_t MaxMoves = 0;
    std::vector<ColourDistribution> Colours;
    std::string RecipePool;
    std::shared_ptr<ExtraMovesDef> ExtraMoves; // none: as in ordinary levels
};

struct DownloadedTournamentDefinition : TournamentDefinition {
    static void Describe(engine::Describer<DownloadedTournamentDefinition>& type);

    std::string DanceStarRankID; // the players it is made for
};

} // namespace game
