// The settings of the level being played. There is one such level at a time; rules, level driver and views read them here.
#pragma once
#include "engine/core/Asset.h"
#include "match3/rules/BoardLifeParameters.h"
#include "match3/rules/ColourDistribution.h"
#include "match3/rules/DressBoosterData.h"
#include "match3/rules/MergeResults.h"
#include "match3/rules/ObjectiveType.h"
#include "match3/rules/ReferenceTiles.h"
#include "match3/rules/SeededRandom.h"
#include "player/TransactionEnvironment.h"

namespace game {

struct BoardProperties {
    // The kind of level: Match3, ReplayMatch3 or Tournament. It stays after the level has ended.
    static inline TransactionEnvironment Match3Mode = TransactionEnvironment::Match3;

    static inline int BoardWidth = 8;
    static inline int BoardHeight = 8;
    static inline int BoardPanelWidth = 9; // the panel in which the board is centred
    static inline int BoardPanelHeight = 9;

    // The designers' tables. The kinds must be there before any board is.
    static inline engine::Asset<game::ReferenceTiles> ReferenceTiles;
    static inline game::MergeResults MergeResults;
    static inline game::BoardLifeParameters BoardLifeParameters;

    // All that chance decides during play is drawn here. Level generation draws from it as well, before the first move.
    static inline SeededRandom Randomiser;
    static inline game::ColourDistribution ColourDistribution;

    static inline bool DiagonalFallsRequireHorizontalSpace = false;
    static inline bool AllowDiagonalMatches = false;
    static inline bool BonusColourIncreasesTileValue = false;

    // What the worn outfit gives.
    static inline TileColour BonusTileColour = TileColourNone;
    static inline int BonusTileMaxCounter = 1;
    static inline std::string DressBoosterName;

    // Gifts of the level, used up while they are handed out.
    static inline TileColour TimesTwoColour = TileColourNone;
    static inline int TimesTwoCount = 0;
    static inline int ExtraBoosters = 0;

    static inline int FishCount = 1;
    static inline int ScoreMultiplier = 1;
    static inline std::vector<ObjectiveType> BoosterObjectiveTargets;
    static inline std::vector<DressAbilityTarget> FallbackBoosterTargets;

    static inline bool PlayingGame = false;
    static inline bool ShowFloatyScores = false; // the level has stars to score
    // The moves that were left turn into bombs and score.
    static inline bool SuperQuibTimeBegun = false;
};

} // namespace game
