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
    // For developers: so many from the left. What the row has no room for comes back.
    int DebugSetCompletedObjectives(int count);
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

    // Where they fly to: from 0, the first of the two ends, to 1, the other.
    void SetTargetLerp(float lerp) { m_targetLerp = lerp; }
    bool HasTarget() const { return m_targetStart || m_targetEnd; }
    void ShowStarsPanel(bool show);
    engine::Ref<Match3ResultsStars> GetResultsStars() const { return m_resultsStars; }
    // How far the present star is, from 0 to 1.
    float GetFlightProgress() const { return GetPart(m_flightProgress, m_flightTime); }
    float GetFillProgress() const { return GetPart(m_fillProgress, m_fillTime); }

private:
    static float GetPart(float progress, float duration) { return progress >= duration ? 1 : progress / duration; }
    engine::Routine FlyStars(std::vector<int> stars);
    engine::Routine Pass(float seconds, float* progress = nullptr) const;
    engine::RectTransform* GetTarget();

    float m_initialDelay = 2.5f;
    float m_flightTime = 1;
    float m_fillTime = 1; // after a flight
    float m_restTime = 0.125f;
    float m_finishedDelay = 0.5f;
    engine::Ref<ObjectFlyer> m_flyerManager;
    engine::Ref<engine::RectTransform> m_targetStart;
    engine::Ref<engine::RectTransform> m_targetEnd;
    engine::Ref<Match3ResultsStars> m_resultsStars;

    bool m_busy = false;
    bool m_pause = false;
    float m_targetLerp = 0;
    engine::Ref<engine::RectTransform> m_between; // stands at the target when there are two ends
    float m_flightProgress = 0;                   // in seconds
    float m_fillProgress = 0;
};

} // namespace game
