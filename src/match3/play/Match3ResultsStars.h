// A row of stars that shows which goals of a level were reached, and their flight to where they are collected.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Maths.h"

#include <vector>

namespace engine {
class Image;
}

namespace game {

class Match3ObjectiveSet;
class ObjectFlyer;

// The list of reached stars is one for the whole game: it outlives the level in which they were won.
class Match3ResultsStars final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3ResultsStars>& type);

    static void ClearCompletedObjectives() { ms_completedStars.clear(); }
    static const std::vector<int>& GetCompletedObjectives() { return ms_completedStars; }
    void SetCompletedObjectives(const Match3ObjectiveSet& objectives);
    bool GetCompletedAllObjectives() const { return ms_completedStars.size() == m_starObjectives.size(); }

    void ShowPanel(bool show);
    // Hides the stars that were not reached, or tints them.
    void ShowResults(bool hide);
    // None for a star that the row does not have.
    engine::Image* GetStarImage(int position) const;

private:
    static inline std::vector<int> ms_completedStars; // positions in the row

    engine::Ref<engine::SceneObject> m_rootObject;
    std::vector<engine::Ref<engine::Image>> m_starObjectives;
    engine::Colour m_incompleteStarColour;
    engine::Colour m_completeStarColour;
};

class CompletedObjectives final : public engine::Component {
public:
    static void Describe(engine::Describer<CompletedObjectives>& type);

    static inline engine::Event<> ObjectiveCompleted; // a star has arrived

    // Flies the reached stars one after the other, then hides the row.
    void Initialise();
    bool IsBusy() const { return m_busy; }
    void Pause(bool pause) { m_pause = pause; }

private:
    engine::Routine FlyStars(std::vector<int> stars);
    engine::Routine Pass(float seconds) const;

    float m_initialDelay = 2.5f;
    float m_flightTime = 1;
    float m_fillTime = 1; // after a flight
    float m_restTime = 0.125f;
    float m_finishedDelay = 0.5f;
    engine::Ref<ObjectFlyer> m_flyerManager;
    engine::Ref<engine::RectTransform> m_target;
    engine::Ref<Match3ResultsStars> m_resultsStars;

    bool m_busy = false;
    bool m_pause = false;
};

} // namespace game
