// Pools of recipes. Levels are not stored: a recipe says how to make one from layouts, colours, threats and a seed.
#pragma once
#include "match3/rules/ColourDistribution.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Whether the boosters chosen before a level are offered.
enum class PreMatchBoosterAvailability { Available, Hidden, Locked };

// How many tiles the first colour objective asks for, by chance.
struct ColourVarianceEntry {
    float m_probability = 0;
    int m_minVariance = 0;
    int m_maxVariance = 0;
    float m_distributionMultiplier = 0; // for the chances of the colours asked for
};

// How many objectives belong to how many stars.
struct PoolStarObjective {
    int m_noofSubObjectives = 0;
    int m_noofStars = 0;
};

// Never changed once loaded.
class RecipePool {
public:
    struct Recipe {
        int m_randSeed = 0;
        std::string m_layoutName;
        int m_overrideMoves = 0; // 0: the moves follow from the objectives
        int m_difficulty = 0;    // shown on the level's marker
        bool m_fixedLayout = false;
        std::vector<RecipeThreat> m_threats;
        std::vector<PoolStarObjective> m_objectives;
        int m_noofColours = 5;
        std::vector<float> m_colourDistribution;
        std::vector<float> m_colourDistributionMax;
        std::vector<int> m_colourIndices; // 1 to 7; empty: drawn by the seed
        int m_colourRecommendation = 0;
        std::string m_detailedObjectives; // "T1:20,BK:*"; empty: chosen by the seed
        std::string m_allowedShapes;      // empty: all
        std::vector<std::string> m_recommendations;
        std::string m_levelIDForScoring;
        std::vector<int> m_starScoreValues;
        PreMatchBoosterAvailability m_preMatchBoosterAvailability = PreMatchBoosterAvailability::Available;
    };

    // Reads "LevelPools/NAME.XML" of the bundle "Match3"; RecipePoolCache shares what was read. False, and the reason in the log,
    // when there is no such file or it is malformed.
    bool LoadFromPoolName(std::string_view name);
    // The same from the text of such a file.
    bool Load(std::string text, std::string_view name);

    // The first recipe with that seed, or none.
    const Recipe* FindRecipe(int seed) const;

    std::string m_name;
    int m_poolSeed = 0;
    int m_bombsForLevelCompletion = 5;
    int m_movesSparePerBomb = 5;
    bool m_defaultFixedLayout = false;
    float m_colourVarianceIncreaseMin = 1.5f;
    float m_colourVarianceIncreaseMax = 2;
    std::vector<ColourVarianceEntry> m_colourVariances;
    std::vector<Recipe> m_recipes;
};

struct RecipePoolCache {
    // Read once while anybody holds it. An empty name gives a pool without recipes; none when the pool can't be had.
    static std::shared_ptr<const RecipePool> LoadFromPoolName(std::string_view name);
};

} // namespace game

namespace engine {
template <>
struct EnumerationNames<game::PreMatchBoosterAvailability> {
    static constexpr EnumerationValue values[] = {{"Available", 0}, {"Hidden", 1}, {"Locked", 2}};
};
} // namespace engine
