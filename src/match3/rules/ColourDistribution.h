// Which colours a level has, how often each comes, and which threats fall in among them.
#pragma once
#include "match3/rules/SeededRandom.h"
#include "match3/rules/TileColour.h"
#include "match3/rules/TileType.h"

#include <array>
#include <deque>
#include <limits>
#include <span>
#include <string>
#include <vector>

namespace game {

class Board;

// A threat as a level's recipe names it.
struct RecipeThreat {
    TileType m_threatType = TileType::Tile;
    std::string m_threatLayout; // empty: it only falls in
    int m_extraHealth = 0;
    float m_spawnRate = 0;
    int m_spawnHealth = 0; // 0: its own
    int m_spawnMax = 0;    // most on the board at a time, 0 for no limit
    float m_spawnRateTurnFraction = 0;
};

// One colour of a level.
struct ColourDistributionElement {
    TileColour m_colour = TileColourNone;
    float m_originalChance = 1;
    float m_chance = 1;
    float m_max = std::numeric_limits<float>::max();
};

enum class EThreatSpawnType { PerMove, PerTile, MaxCountPerTile };

// How one threat falls in.
struct ThreatDistributionElement {
    RecipeThreat m_referenceThreat;
    TileColour m_colour = TileColourNone;
    int m_numberToSpawn = 0;
    float m_spawnRate = 0;
    EThreatSpawnType m_spawnType = EThreatSpawnType::PerMove;
    int m_maxSpawnsPerTurn = 0; // 0: no limit
    bool m_isObjective = false; // ends after m_numberToSpawn
    bool m_delaySpawnTillTick = false;
    int m_spawnedSoFar = 0;
    bool m_requiredThisTurn = false;
    int m_spawnedThisTurn = 0;
};

// The slots keep their order: layouts name them by it. All draws come from the generator that is given.
class ColourDistribution {
public:
    // Makes the slots. Without indices (1 to 7) the colours are drawn, five at most. Chances and maxima may be missing or too
    // short.
    void ChooseColours(SeededRandom& random, int noofColours, std::span<const int> indices, std::span<const float> chances,
                       std::span<const float> maxima);
    // Chances and counters as at the start of the level. Rates that rose and threats in the queue stay, also for a second
    // attempt.
    void StartGame();

    TileColour RandomColour(SeededRandom& random) const;
    // One of those colours by their chances; a colour's bit is its value.
    TileColour RandomColour(SeededRandom& random, uint32_t allowed) const;
    uint32_t GetColourBits() const;
    TileColour RandomColourEvenDistribution(SeededRandom& random) const;
    TileColour RandomColourEvenDistribution(SeededRandom& random, TileColour excluded) const;

    // The new chance stays between the level's lowest original chance and the slot's maximum.
    void IncreaseDistribution(TileColour colour, float multiplier);
    void IncreaseDistributionByAmount(TileColour colour, float amount);
    void ReplaceDistribution(TileColour colour, float chance);
    void ResetDistribution();
    bool HasVariedDistribution() const;
    float GetLowestOriginalChance() const;
    bool IsLowestOriginalChance(TileColour colour) const;

    // A threat of a one-colour kind takes the last colour away from the ordinary tiles.
    void AddThreat(const RecipeThreat& threat, int numberToSpawn, float spawnRate, bool isObjective);
    // Counts the pieces on the board for the limits.
    void BeginSpawnPass(const Board& board);
    // The threat that comes instead of the next tile, or none.
    const ThreatDistributionElement* GetThreat(SeededRandom& random, int turnCount);
    // A threat that waited for the board to rest, oldest first; None when there is none.
    TileType TakeTickThreat();
    void EndTurn();

    std::vector<ColourDistributionElement> m_colours;
    std::vector<ThreatDistributionElement> m_threats;

private:
    template <class Change>
    void ChangeDistribution(TileColour colour, Change&& change);
    bool Accept(ThreatDistributionElement& threat);

    std::deque<TileType> m_tickThreats;
    int m_totalSpawnCounter = 0;
    std::array<int, size_t(TileType::Noof)> m_tileTypesCount{};
};

} // namespace game
