// The results of a won campaign level, and its reward. The reward is applied in the menu, so this object outlives the level.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
class Text;
} // namespace engine

namespace game {

class Match3ObjectiveSet;

class Match3Results final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3Results>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    static constexpr std::string_view REWARD_SEQUENCE_ENDED = "STARS_SHOWM";
    static inline engine::Event<const std::string&, int64_t> OnMatch3Success; // the level's id for scores, the score

    // Shown for the whole sequence, it goes on to the menu by itself; else it sends REWARD_SEQUENCE_ENDED once the stars are
    // shown.
    void ShowPanel(bool show, bool wholeSequence);
    void SetObjectiveSet(Match3ObjectiveSet* objectives) { m_objectiveSet = objectives; }
    // The stars for the diary that this win gives.
    void SetRewardProgress(int count);
    // The last part: friends, then the menu.
    void ShowLeaderboard();
    void CloseResults();
    void ReturnToMenu();
    // Once for each result shown.
    void ApplyTransaction();
    // The player taps beside the results: what is waited for is over.
    void PopupPressed() { m_popupPressed = true; }

    const std::string& GetLevelIDForScoring() const { return m_levelIDForScoring; }
    int GetScore() const { return m_score; }
    int GetFilledStars() const { return m_filledStars; }
    // Stars that this level had not given before.
    int GetNewlyGainedStars() const { return m_newlyGainedStars; }

private:
    engine::Ref<Match3ObjectiveSet> m_objectiveSet;
    bool m_popupPressed = false;
    std::string m_levelIDForScoring;
    int m_score = 0;
    int m_filledStars = 0;
    int m_newlyGainedStars = 0;
};

} // namespace game
