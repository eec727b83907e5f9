// Counts what the player achieves in a campaign level: its objectives, its score and its stars.
//
// Two counts run side by side. The board's own decides when the level is won. The other follows what the player sees: the view
// reports each tile when its picture goes, and shows the count that comes back.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <string>
#include <vector>

namespace game {

class ObjectiveSet;
class ObjectiveTypes;
class Tile;
struct CountedPiece;
struct ObjectiveType;
struct TileSpawningInfo;
enum class OffBoardBoosterType : int32_t;

class Match3Objective {
public:
    static inline engine::Event<const Match3Objective*> ObjectiveCompleted;         // on the board
    static inline engine::Event<const Match3Objective*> ObjectiveRendererCompleted; // as the player sees it

    Match3Objective(const game::ObjectiveType& type, int targetCount, int index);

    // What is still to do; for pieces of which none may be left, what is done.
    int GetRemaining() const { return TargetCount - m_boardValue; }
    // What is still to do, whatever the objective counts.
    int GetLeftToDo() const;
    int GetShownLeftToDo() const;
    bool CountsDown() const;

    // False when the piece does not count for it.
    bool TileEvent(const CountedPiece& piece);
    // How many were counted; below zero when there is more to do than before.
    int TileRendererEvent(const CountedPiece& piece);

    const game::ObjectiveType* ObjectiveType = nullptr;
    int TargetCount = 0;
    int Index = 0; // within its star objective
    bool Completed = false;
    bool RendererCompleted = false;

private:
    // What the count becomes by the piece.
    int Count(int value, const CountedPiece& piece) const;

    int m_boardValue = 0;
    int m_renderValue = 0;
};

// Objectives that are worth stars together.
struct Match3StarObjective {
    std::vector<Match3Objective> Objectives;
    int NoofStars = 0;
    bool Completed = false;
    bool RendererCompleted = false;
};

class Match3ObjectiveSet final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3ObjectiveSet>& type);
    void WhenDestroyed() override;

    static inline engine::Event<> AllObjectivesCompleted;
    static inline engine::Event<> AllObjectiveRenderersCompleted;
    static inline engine::Event<> OnObjectiveAcquired;
    static inline engine::Event<const Tile&> OnTileCountsForObjective;

    // For the view: the objectives were made anew, the old ones are gone; the shown score is another one.
    engine::Event<> ObjectivesChanged;
    engine::Event<int> RenderedScoreChanged;

    // At the start of a level: scores are zero, and from now on everything counts.
    void Initialise();
    void Show(bool on);
    void ShowStarImages(bool on);
    bool ShowsStarImages() const { return m_showsStarImages; }
    // Also outside a level, to show what it asks for.
    void SetupObjectives(const ObjectiveSet& objectives);

    int GetTotalScore() const { return m_totalScore; }
    int GetTotalRenderedScore() const { return m_totalRenderedScore; }
    int GetTotalStars() const { return int(m_starScoreValues.size()); }
    // Thresholds that the score has reached, or will with some more.
    int GetFilledStars(int scoreToCome = 0) const;
    const std::vector<int>& GetStarScoreValues() const { return m_starScoreValues; }
    const std::string& GetLevelIDForScoring() const { return m_levelIDForScoring; }

    // They stay where they are until the next SetupObjectives.
    std::vector<Match3StarObjective>& GetStarObjectives() { return m_starObjectives; }
    // The first of all; none without objectives.
    Match3Objective* GetObjective();
    // Of those that are still to be reached; none when all are.
    const Match3Objective* GetObjectiveThatLacksMost() const;
    bool IsStarObjectiveComplete(int index) const;
    int GetNoofStarsInStarObjective(int index) const;
    const ObjectiveTypes* GetObjectiveTypes() const { return m_objectiveTypes.Get(); }
    engine::Ref<engine::SceneObject> GetRootObject() const { return m_rootObject; }
    engine::Ref<engine::RectTransform> GetCoinSource() const { return m_coinSource; }

    // The view reports a piece whose picture goes or comes. The objective that counted it, or none, and how much it counted.
    struct ShownCount {
        Match3Objective* objective = nullptr;
        int amount = 0;
    };
    ShownCount TileRendererEvent(const CountedPiece& piece);
    // The view shows the points of a tile.
    void AddRenderedScore(int amount);
    // The view shows that the objective is done.
    void CompleteTickAppears(Match3Objective& objective);

    void DummyObjectiveCompleted() { Match3Objective::ObjectiveCompleted.Raise(nullptr); }

private:
    void TileRemoved(const Tile& tile, bool scoring);
    void TileSpawned(Tile& tile, const TileSpawningInfo& info);
    void FloatyScored(const Tile& tile, int amount);
    void ExtraMovesScored(int amount);
    void BoosterTriggered(OffBoardBoosterType type);
    void TileEvent(const CountedPiece& piece, const Tile* tile);
    void Listen(bool on);

    engine::Ref<engine::SceneObject> m_rootObject;
    engine::Ref<engine::SceneObject> m_scoreBar;
    engine::Ref<engine::RectTransform> m_coinSource;
    engine::Asset<ObjectiveTypes> m_objectiveTypes;

    std::vector<Match3StarObjective> m_starObjectives;
    std::string m_levelIDForScoring;
    std::vector<int> m_starScoreValues;
    int m_totalScore = 0;
    int m_totalRenderedScore = 0;
    bool m_initialised = false;
    bool m_showsStarImages = false;
};

} // namespace game
