// Counts the pieces that bring points in a cup's level, shows them with the bar of their factors, and knows the score.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/RectTransform.h"
#include "engine/data/Template.h"
#include "match3/levels/ObjectiveSet.h"
#include "match3/levels/TournamentMultiplierThresholds.h"
#include "services/AnalyticEvent.h"
#include "ui/LiftedObject.h"

#include <vector>

namespace engine {
class Image;
} // namespace engine

namespace game {

class Match3ScoreBarRenderer;
class ObjectiveRenderer;
class Tile;
class TileRenderer;
class TournamentObjectiveSet;
struct CountedPiece;
struct ObjectiveType;

struct TournamentObjective {
    ObjectiveSet::Objective Objective;
    const game::ObjectiveType* ObjectiveType = nullptr;
    int m_boardValue = 0;  // pieces collected: what counts
    int m_renderValue = 0; // as far as the player has seen them go
    engine::Ref<ObjectiveRenderer> Renderer;
};

// Without a score bar it only lists what a cup asks for.
class TournamentObjectiveSetRenderer final : public engine::Component {
public:
    static inline engine::Event<Tile&> OnTileCountsForObjective; // a piece that brings points has gone

    static void Describe(engine::Describer<TournamentObjectiveSetRenderer>& type);
    void WhenDestroyed() override { Listen(false); }

    void SetupObjectives(const TournamentObjectiveSet& objectives);
    void Clear();
    void Show(bool show);

    int64_t GetScore(bool withMultipliers) const;
    // Of the highest factor reached; -1 for none.
    int GetMultiplierIndex() const;
    float GetMultiplier() const;
    int GetTilesCollected() const;
    const std::optional<TournamentMultiplierThresholds>& GetMultipliers() const { return m_multiplierThresholds; }
    std::vector<TournamentObjective>& GetObjectives() { return m_objectives; }
    engine::Ref<Match3ScoreBarRenderer> GetScoreBarRenderer() const { return m_scoreBarRenderer; }

    // At once, also what the player has not seen arrive yet.
    void ShowAllCollected();
    // Lifts goals and bar above the dimmer of the popups, or puts them back.
    void MoveInFrontOfDimmer(bool inFront);
    void AddEndAnalytics(AnalyticEvent& event) const;

private:
    void Listen(bool on);
    void AddObjective(const ObjectiveSet::Objective& objective);
    void SetupScoreBar();
    TournamentObjective* FindSuitable(const CountedPiece& piece);
    void TileRemoved(Tile& tile, bool scoring);
    void TileRendererRemoved(TileRenderer& renderer, bool scoring);
    void OnTileArrivesAtObjective();
    int GetVisualTilesCollected() const;

    engine::Asset<engine::Template> m_templateObjective;
    engine::Ref<engine::SceneObject> m_objectiveHolder;
    engine::Ref<Match3ScoreBarRenderer> m_scoreBarRenderer;
    engine::Ref<engine::SceneObject> m_scoreBarUIWithoutBackground; // what is lifted of it
    engine::Ref<engine::Image> m_waterImage;                        // takes the colour of the last objective

    std::vector<TournamentObjective> m_objectives;
    std::optional<TournamentMultiplierThresholds> m_multiplierThresholds;
    bool m_isListening = false;
    bool m_inFrontOfDimmer = false;
    // Above the dimmer for a while.
    LiftedObject m_liftedObjectives;
    LiftedObject m_liftedScoreBar;
};

} // namespace game
