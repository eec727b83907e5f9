/*
 * Draws colours for new tiles by weight and decides when a threat comes in place of a tile.
 * ChooseColours has to run before AddThreat, which may take a colour out of the slots again.
 * During spawning, BeginSpawnPass counts the board, then GetThreat is asked once per new tile and
 * updates the counters. Threats that must wait go into a queue for TakeTickThreat, and EndTurn
 * raises the rates of those that failed to come.
 */
#include "match3/rules/ColourDistribution.h"

#include "match3/rules/Board.h"
#include "match3/rules/BoardProperties.h"

namespace game {

// Drawn colours are removed from the list, so they differ from each other. Given indices are
// clamped to 1 to 7 and may repeat, which makes two slots of one colour. The count is cut to what
// is available: 4 colours with 6 indices use the first 4, and a negative count gives none.
void ColourDistribution::ChooseColours(SeededRandom& random, int noofColours, std::span<const int> indices,
                                       std::span<const float> chances, std::span<const float> maxima) {
    std::vector<TileColour> left{TileColour1, TileColour2, TileColour3, TileColour4, TileColour7};
    const size_t count = std::min(size_t(std::max(noofColours, 0)), indices.empty() ? left.size() : indices.size());
    m_colours.assign(count, {});
    for (size_t i = 0; i < count; ++i) {
        ColourDistributionElement& slot = m_colours[i];
        if (!indices.empty()) {
            slot.m_colour = TileColour(std::clamp(indices[i], 1, 7));
        } else {
            const int drawn = random.Next(int(left.size()));
            slot.m_colour = left[size_t(drawn)];
            left.erase(left.begin() + drawn);
        }
        // Slots beyond the end of the list keep the default chance of 1, and below, a maximum that
        // does not limit.
        if (i < chances.size())
            slot.m_chance = slot.m_originalChance = chances[i];
        if (i < maxima.size())
            slot.m_max = maxima[i];
    }
}

void ColourDistribution::StartGame() {
    ResetDistribution();
    for (ThreatDistributionElement& threat : m_threats) {
        threat.m_spawnedSoFar = 0;
        threat.m_requiredThisTurn = false;
        threat.m_spawnedThisTurn = 0;
    }
    m_totalSpawnCounter = 0;
}

TileColour ColourDistribution::RandomColour(SeededRandom& random) const {
    return RandomColour(random, ~0u);
}

// The allowed chances are laid end to end and the draw picks a point on them. With chances 1, 2, 1
// and a draw of 0.5 the point is 2, which lies past 1 but before 3, so the second slot wins.
TileColour ColourDistribution::RandomColour(SeededRandom& random, uint32_t allowed) const {
    float sum = 0;
    for (const ColourDistributionElement& slot : m_colours)
        if (allowed >> int(slot.m_colour) & 1)
            sum += slot.m_chance;
    const float drawn = sum * float(random.NextDouble());
    float total = 0;
    // Remembers the last allowed slot in case rounding puts the point at the very end. Stays
    // TileColourNone when no slot is allowed.
    TileColour last = TileColourNone;
    for (const ColourDistributionElement& slot : m_colours) {
        if (!(allowed >> int(slot.m_colour) & 1))
            continue;
        total += slot.m_chance;
        last = slot.m_colour;
        if (drawn < total)
            break;
    }
    return last;
}

// Has the form that RandomColour takes as its allowed colours: values 1 and 3 give 2 + 8 = 10.
uint32_t ColourDistribution::GetColourBits() const {
    uint32_t bits = 0;
    for (const ColourDistributionElement& slot : m_colours)
        bits |= 1u << int(slot.m_colour);
    return bits;
}

TileColour ColourDistribution::RandomColourEvenDistribution(SeededRandom& random) const {
    const int drawn = random.Next(int(m_colours.size()));
    return m_colours.empty() ? TileColourNone : m_colours[size_t(drawn)].m_colour;
}

TileColour ColourDistribution::RandomColourEvenDistribution(SeededRandom& random, TileColour excluded) const {
    const auto isOther = [excluded](const ColourDistributionElement& slot) { return slot.m_colour != excluded; };
    // Counts down over the other colours only. With 1, 2, 3 and 2 excluded, a draw of 1 passes
    // over 1, ignores 2 and returns 3. If there is no other colour, the excluded one comes back.
    int drawn = random.Next(int(std::count_if(m_colours.begin(), m_colours.end(), isOther)));
    for (const ColourDistributionElement& slot : m_colours)
        if (isOther(slot) && drawn-- == 0)
            return slot.m_colour;
    return excluded;
}

// Without slots this is the largest float.
float ColourDistribution::GetLowestOriginalChance() const {
    float lowest = std::numeric_limits<float>::max();
    for (const ColourDistributionElement& slot : m_colours)
        lowest = std::min(lowest, slot.m_originalChance);
    return lowest;
}

bool ColourDistribution::IsLowestOriginalChance(TileColour colour) const {
    // Searches from the back, so the last of several slots with one colour decides. Exact
    // comparison works because the lowest value is a copy of one of the chances.
    const auto slot =
        std::find_if(m_colours.rbegin(), m_colours.rend(), [&](const auto& each) { return each.m_colour == colour; });
    return slot != m_colours.rend() && slot->m_originalChance == GetLowestOriginalChance();
}

template <class Change>
void ColourDistribution::ChangeDistribution(TileColour colour, Change&& change) {
    // The maximum is applied last and wins if it lies below the lowest chance. With original
    // chances 1 and 0.5 and a maximum of 2, a chance of 1 times 0.25 ends at 0.5, and times 3 at
    // 2.
    const float lowest = GetLowestOriginalChance();
    for (ColourDistributionElement& slot : m_colours)
        if (slot.m_colour == colour)
            slot.m_chance = std::min(std::max(change(slot.m_chance), lowest), slot.m_max);
}
void ColourDistribution::IncreaseDistribution(TileColour colour, float multiplier) {
    ChangeDistribution(colour, [multiplier](float chance) { return chance * multiplier; });
}
void ColourDistribution::IncreaseDistributionByAmount(TileColour colour, float amount) {
    ChangeDistribution(colour, [amount](float chance) { return chance + amount; });
}

// Unlike the increases, this keeps no bounds, so a chance of 0 can take a colour out of the
// weighted draws.
void ColourDistribution::ReplaceDistribution(TileColour colour, float chance) {
    for (ColourDistributionElement& slot : m_colours)
        if (slot.m_colour == colour)
            slot.m_chance = chance;
}

void ColourDistribution::ResetDistribution() {
    for (ColourDistributionElement& slot : m_colours)
        slot.m_chance = slot.m_originalChance;
}

bool ColourDistribution::HasVariedDistribution() const {
    return std::any_of(m_colours.begin(), m_colours.end(),
                       [&](const auto& slot) { return slot.m_chance != m_colours[0].m_chance; });
}

// The recipe chooses the way of spawning. Rate 0 means PerMove with the spawnRate argument; a rate
// without a maximum means PerTile, also with the argument; a rate with a maximum means
// MaxCountPerTile with the recipe's own rate.
void ColourDistribution::AddThreat(const RecipeThreat& threat, int numberToSpawn, float spawnRate, bool isObjective) {
    const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(threat.m_threatType);
    if (!properties)
        return; // spawners would try for ever
    ThreatDistributionElement element{.m_referenceThreat = threat, .m_numberToSpawn = numberToSpawn, .m_spawnRate = spawnRate};
    if (threat.m_spawnRate != 0) {
        element.m_spawnType = threat.m_spawnMax != 0 ? EThreatSpawnType::MaxCountPerTile : EThreatSpawnType::PerTile;
        if (threat.m_spawnMax != 0)
            element.m_spawnRate = threat.m_spawnRate;
    }
    element.m_delaySpawnTillTick = threat.m_threatType == TileType::Balloon;
    element.m_isObjective = isObjective;
    element.m_maxSpawnsPerTurn = properties->m_maxSpawnsPerTurn;
    const bool takesColour =
        properties->HasProperty(TileProperty::Coloured) && properties->HasProperty(TileProperty::SingleColourObjective);
    // The last colour of a level is not taken away, so ordinary tiles keep at least one. The
    // threat then has TileColourNone.
    if (takesColour && m_colours.size() > 1) {
        element.m_colour = m_colours.back().m_colour;
        m_colours.pop_back();
    }
    m_threats.push_back(std::move(element));
}

void ColourDistribution::BeginSpawnPass(const Board& board) {
    if (m_threats.empty())
        return; // nobody asks for the counts
    m_tileTypesCount.fill(0);
    for (const Tile* const tile : board.Tiles())
        ++m_tileTypesCount[size_t(tile->Type())];
}

// Counts a piece of the threat. False when it has to wait for the board to rest.
bool ColourDistribution::Accept(ThreatDistributionElement& threat) {
    ++threat.m_spawnedSoFar;
    ++threat.m_spawnedThisTurn;
    if (threat.m_delaySpawnTillTick)
        m_tickThreats.push_back(threat.m_referenceThreat.m_threatType);
    return !threat.m_delaySpawnTillTick;
}

// Asks the threats in the order they were added, and the first that accepts wins. The pointer
// leads into m_threats, so it must be used before another AddThreat. A threat that has to wait is
// counted and queued, and the search goes on.
const ThreatDistributionElement* ColourDistribution::GetThreat(SeededRandom& random, int turnCount) {
    ++m_totalSpawnCounter;
    for (ThreatDistributionElement& threat : m_threats) {
        if (threat.m_isObjective && threat.m_spawnedSoFar >= threat.m_numberToSpawn)
            continue;
        const float rate = threat.m_spawnRate;
        switch (threat.m_spawnType) {
        case EThreatSpawnType::MaxCountPerTile: {
            int& count = m_tileTypesCount[size_t(threat.m_referenceThreat.m_threatType)];
            if (count >= threat.m_referenceThreat.m_spawnMax ||
                (threat.m_maxSpawnsPerTurn > 0 && threat.m_spawnedThisTurn >= threat.m_maxSpawnsPerTurn))
                return nullptr; // a full board keeps the later threats away as well
            if (double(rate) > random.NextDouble()) {
                // Takes back what EndTurn has added while the threat stayed away.
                threat.m_spawnRate = threat.m_referenceThreat.m_spawnRate;
                // The board is counted once per pass, so pieces made during the pass must be added
                // here for the limit to hold.
                ++count;
                if (Accept(threat))
                    return &threat;
            }
            threat.m_requiredThisTurn = true;
            break;
        }
        case EThreatSpawnType::PerTile: {
            // The chance grows once a piece is due, and reaches 1 where the piece after it is.
            const float due = float(threat.m_spawnedSoFar + 1) / rate;
            const float nextDue = float(threat.m_spawnedSoFar + 2) / rate;
            const auto counter = float(m_totalSpawnCounter);
            const float chance = due >= counter ? rate : rate + (1 - rate) * (counter - due) / (nextDue - due);
            if (random.NextDouble() < double(chance) && Accept(threat))
                return &threat;
            break;
        }
        case EThreatSpawnType::PerMove: {
            const auto drawn = float(random.NextDouble());
            const float before = rate * float(turnCount);
            // Picks a point between the totals due before and after this move and rounds up. With
            // rate 1.5 and turnCount 1 these are 1.5 and 3: a draw of 0.2 gives 1.8 and a target
            // of 2, a draw of 0.5 gives 2.25 and a target of 3.
            const float target = std::ceil(before + (rate * float(turnCount + 1) - before) * drawn);
            if (float(threat.m_spawnedSoFar) < target && Accept(threat))
                return &threat;
            break;
        }
        }
    }
    return nullptr;
}

// The piece was already counted by Accept when it was queued, so taking it changes no counter.
TileType ColourDistribution::TakeTickThreat() {
    if (m_tickThreats.empty())
        return TileType::None;
    const TileType type = m_tickThreats.front();
    m_tickThreats.pop_front();
    return type;
}

void ColourDistribution::EndTurn() {
    for (ThreatDistributionElement& threat : m_threats) {
        // Only MaxCountPerTile sets m_requiredThisTurn, so other rates stay. Rate 0.2 with a
        // fraction of 0.1 becomes 0.3, then 0.4, for turns in which it was tried without success,
        // up to 1.
        if (threat.m_requiredThisTurn && threat.m_spawnedThisTurn == 0)
            threat.m_spawnRate = std::min(threat.m_spawnRate + threat.m_referenceThreat.m_spawnRateTurnFraction, 1.0f);
        threat.m_spawnedThisTurn = 0;
        threat.m_requiredThisTurn = false;
    }
}

} // namespace game
