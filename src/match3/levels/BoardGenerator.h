// One level to play: made from a recipe before the level starts, then laid on the board by BoardSetup.
#pragma once
#include "match3/levels/BoardDatabase.h"
#include "match3/levels/DiaryLevelInfo.h"
#include "match3/levels/ObjectiveSet.h"
#include "match3/levels/RecipePool.h"
#include "match3/levels/TournamentMultiplierThresholds.h"
#include "match3/rules/Array2D.h"
#include "match3/rules/Board.h"
#include "match3/rules/Match3Settings.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace game {

// What the player brings into a level.
struct Match3Bonus {
    int ExtraMoves = 0;
    int RandomBoosters = 0;
    float ScoreMultiplier = 1;
};

class BoardGenerator {
public:
    // Which level is wanted.
    struct GeneratorRecipe {
        std::shared_ptr<const game::RecipePool> m_recipePool;
        int m_boardIndexTotal = 0;      // of the level in its chapter
        int m_boardIndexWithinPool = 0; // past the last recipe it begins again
        int m_backgroundIndex = 0;
        std::shared_ptr<const IObjectiveSet> m_objectiveSet;         // none: from the recipe
        std::vector<ColourDistributionElement> m_colourDistribution; // empty: from the recipe
        TileColour m_timesTwoColour = TileColourNone;
        int m_timesTwoCount = 0;
        int m_randomBoosterCount = 0;
        std::shared_ptr<const DiaryLevelInfo> m_diaryLevel; // none outside the story
        std::optional<TournamentMultiplierThresholdParams> m_tournamentThresholdParams;
        int m_tournamentThresholdNumMoves = 0;
    };
    // Who knows which level comes.
    class RecipeGenerator {
    public:
        virtual ~RecipeGenerator() = default;
        virtual GeneratorRecipe Recipe() = 0;
        virtual void Next() {}
    };
    struct UncoverReference {
        int m_x = 0; // its top left cell
        int m_y = 0;
        TileType m_type = TileType::Uncover;
    };

    // The log of the level being played: its seeds and all that the player did.
    static inline std::string RecordCode;

    void SetRecipeGenerator(std::shared_ptr<RecipeGenerator> source);
    // Makes the level unless that is done; the bonus is taken each time. False, and the reason in the log, when no level can be
    // made: it must not be started.
    bool CompleteSetup(const Match3Bonus& bonus = {});
    void NextLevel();

    const game::RecipePool::Recipe* Recipe() const { return m_recipe; } // none before a level was made
    const game::RecipePool* RecipePool() const { return m_generatorRecipe.m_recipePool.get(); }
    const DiaryLevelInfo* DiaryLevel() const { return m_generatorRecipe.m_diaryLevel.get(); }
    int BombsForCompletion() const { return RecipePool() ? RecipePool()->m_bombsForLevelCompletion : 0; }
    int MovesSparePerBomb() const { return RecipePool() ? RecipePool()->m_movesSparePerBomb : 0; }
    int BaseMoves() const { return Layout.BaseMoves < 0 ? 0 : Layout.BaseMoves; }
    const std::vector<TileSpawner>& Spawners() const { return m_spawners; }
    const std::vector<TilePortal>& Portals() const { return m_portals; }
    // Names the level in reports and in the log.
    std::string GetBoardID() const;

    // The layers, as large as the board. Background and foreground are empty grids when the level has no such pieces.
    Array2D<TileType> Background;
    Array2D<TileType> Tiles;
    Array2D<TileType> Foreground;
    std::vector<UncoverReference> Uncover;
    // The characters of the layouts that placed the pieces: a digit is the health. '0' leaves a cell of the tile layer empty.
    Array2D<char> BackgroundSourceData;
    Array2D<char> TilesSourceData;
    Array2D<char> ForegroundSourceData;

    BoardDatabase::Layout Layout;
    std::shared_ptr<const IObjectiveSet> ObjectiveSet;
    Match3Bonus Bonus;
    std::string LevelComponents;       // what the level contains, for reports on play
    int BoardPopulationRandomSeed = 0; // of the first tiles, when the recipe fixes them
    std::optional<game::TournamentMultiplierThresholds> TournamentMultiplierThresholds;
    bool SetupValid = false;

private:
    struct PlacedThreat {
        const RecipeThreat& m_threat;
        BoardDatabase::Layout m_layout;
    };

    bool Refuse(std::string_view reason) const;
    bool SetupBoard();
    void SetupSolid();
    // False when tiles would fall in a circle.
    bool SetupSpawners();
    bool ReadEntries();
    TilePortal& GetPortal(char id);
    bool IsFedFromAbove(int x, int y) const;
    bool LeadsInCircle(const TilePortal& portal) const;
    void AutoPopulateSpawners();
    void AutoPopulateExits();

    void SetupOnBoardThreats();
    void SetupBackground(const PlacedThreat& threat);
    void SetupForeground(const PlacedThreat& threat);
    void SetupUncover(const PlacedThreat& threat);
    void PopulateThreat(const PlacedThreat& threat);
    void RemoveUnreachableBackers();
    template <class Place>
    bool PlaceThreat(const PlacedThreat& threat, Place&& place);
    bool IsFree(int x, int y, int size) const;
    void AddComponent(std::string_view id);

    void SetupColourDistribution();
    bool SetupObjectives();

    GeneratorRecipe m_generatorRecipe;
    std::shared_ptr<RecipeGenerator> m_recipeGenerator;
    const game::RecipePool::Recipe* m_recipe = nullptr;
    std::vector<TileSpawner> m_spawners;
    std::vector<TilePortal> m_portals;
};

} // namespace game
