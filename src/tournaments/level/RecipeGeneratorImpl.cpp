/*
 * Turns a cup's record into the recipe for its board and the objectives that go with it. Setup
 * runs a single random sequence from the record's seed through ChooseBoard and then through the
 * colours. The same record gives the same result, but only while the number and order of the draws
 * stay as they are: one more draw shifts all that follow.
 */
#include "tournaments/level/RecipeGeneratorImpl.h"

#include "backend/Leaderboard.h"
#include "framework/NumberText.h"
#include "match3/levels/BoardGeneratorData.h"
#include "match3/levels/RecipePoolDatabase.h"
#include "tournaments/level/TournamentObjectiveSet.h"

#include <algorithm>
#include <numeric>
#include <set>

namespace game {

namespace {

// Drawn from by index, so its order and length also decide which colour a seed gives.
constexpr TileColour kRandomColours[]{TileColour1, TileColour2, TileColour3, TileColour4, TileColour7};
// A cup lasts a few days with a level every few minutes: whatever lies beyond is no level of ours.
constexpr int kMostLevels = 100000;

std::shared_ptr<const RecipePool> FindPool(const std::string& name) {
    const engine::Asset<RecipePoolDatabase> pools("RecipePoolDatabase");
    return pools && pools->IsValidPoolName(name) ? RecipePoolCache::LoadFromPoolName(name) : nullptr;
}

// Draws the colours of a definition one after the other.
class ColourChoice {
public:
    explicit ColourChoice(SeededRandom& random) : m_random(random) {}

    TileColour Choose(const std::string& wish) {
        const TileColour colour = Find(wish);
        // Later choices avoid this colour where they can.
        m_used.insert(colour);
        return colour;
    }

private:
    TileColour Find(const std::string& wish) {
        // A single tag is taken as it is, even if its colour is used already, and costs no draw.
        if (!wish.empty() && wish.find(',') == std::string::npos)
            return m_tags ? m_tags->GetColourBoosterColour(wish) : TileColourNone;
        // Two tags of the same colour count once, so they do not double its chance.
        std::set<TileColour> candidates; // chosen by their order as colours
        if (wish.empty())
            candidates.insert(std::begin(kRandomColours), std::end(kRandomColours));
        else if (m_tags)
            for (const std::string_view tag : Split(wish))
                candidates.insert(m_tags->GetColourBoosterColour(tag));
        candidates.erase(TileColourNone); // of unknown tags
        std::erase_if(candidates, [this](TileColour colour) { return m_used.contains(colour); });
        if (!candidates.empty())
            return *std::next(candidates.begin(), m_random.Next(int(candidates.size())));
        // Nothing is left to choose from, so a colour may repeat: after five empty wishes have
        // used all five, the sixth ends here.
        return kRandomColours[m_random.Next(int(std::size(kRandomColours)))];
    }

    SeededRandom& m_random;
    const engine::Asset<TileColourTags> m_tags{"TileColourTags"};
    std::set<TileColour> m_used;
};

} // namespace

// The levels of a cup go through the whole pool before a board comes again.
int RecipeGeneratorImpl::ChooseBoard(SeededRandom& random, const Leaderboard& leaderboard) {
    const size_t boards = m_recipe.m_recipePool ? m_recipe.m_recipePool->m_recipes.size() : 0;
    // Ends before any draw. The limit also bounds the loop below, whose length comes from the
    // record.
    if (!boards || leaderboard.LevelIndex < 0 || leaderboard.LevelIndex > kMostLevels)
        return 0;
    const TournamentDefinition& definition = *leaderboard.Definition;
    std::vector<int> bag;
    int moves = 0;
    // Replays the cup from its first level, so the seed and the index are enough. With 3 boards
    // and LevelIndex 4, levels 0 to 2 empty the bag, level 3 fills it again and level 4 draws from
    // the two left.
    for (int level = 0; level <= leaderboard.LevelIndex; ++level) {
        if (bag.empty()) {
            bag.resize(boards);
            std::iota(bag.begin(), bag.end(), 0);
        }
        const auto place = bag.begin() + random.Next(int(bag.size()));
        m_recipe.m_boardIndexWithinPool = *place;
        bag.erase(place);
        // Drawn at each level although only the last counts, as it moves the sequence on. The
        // upper end is exclusive: 20 to 25 asks for Next(20, 26). A maximum below the minimum
        // counts as the minimum.
        moves = random.Next(definition.MinMoves, std::max(definition.MinMoves, definition.MaxMoves) + 1);
    }
    return moves;
}

void RecipeGeneratorImpl::Setup(const Leaderboard& leaderboard) {
    m_recipe = {};
    if (leaderboard.Definition) {
        m_recipe.m_recipePool = FindPool(leaderboard.Definition->RecipePool);
        SeededRandom random(leaderboard.ObjectivesSeed);
        // Must come before the colours, which go on in the same sequence.
        m_recipe.m_tournamentThresholdNumMoves = ChooseBoard(random, leaderboard);
        m_recipe.m_tournamentThresholdParams = Match3Settings::Instance().TournamentMultiplierThresholdParams;
        ColourChoice colours(random);
        for (const TournamentDefinition::ColourDistribution& each : leaderboard.Definition->Colours)
            m_recipe.m_colourDistribution.push_back({colours.Choose(each.Colour), each.Chance, each.Chance, 0});
    }
    m_objectiveSet = std::make_shared<TournamentObjectiveSet>(leaderboard, m_recipe.m_tournamentThresholdNumMoves);
    m_recipe.m_objectiveSet = m_objectiveSet;
}

} // namespace game
