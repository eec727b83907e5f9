// The player's dance stars on the progress screen: how far it is to the next prize and to the next rank.
#pragma once
#include "dance/RankSettings.h"
#include "engine/canvas/Image.h"
#include "engine/core/Event.h"

#include <optional>

namespace engine {
class Animator;
class Slider;
class Text;
} // namespace engine

namespace game {

class PlayerProfile;

class DanceStarsDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceStarsDisplay>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

    // The player has risen, and has not been shown it yet.
    static bool HasNewRank();
    static inline engine::Event<> OnRankShown;

    // The player looks at something else now, or at this: then a new rank is celebrated, once.
    void OnTabOpen();

    // For the animation of a new rank.
    void UpdateCurrentRankText();
    void UpdateNextRankText();
    engine::Routine UpdateSlider(float fillDuration);

private:
    struct Progress {
        const RankSettings::Rank& current;
        const RankSettings::Rank& next; // at the top it is the current one
        int stars = 0;

        // Of the way from the one to the other.
        float GetFraction() const;
        bool IsAtTop() const { return next.StarsNeeded <= stars; }
    };
    // None while nobody knows the ranks.
    static std::optional<Progress> GetProgress();

    bool RefreshStarProgress();
    engine::Routine ShowPage();
    void ShowRankUnlock();
    void SetupMilestoneInfo(const PlayerProfile& profile);
    void SetupDanceRank();
    void ShowCurrentRank(const Progress& progress);
    void ShowNextRank(const Progress& progress);
    void ShowStars(const Progress& progress, int stars, float fraction);
    void ShowTop();

    engine::Ref<engine::Text> m_getStarsForRewardText;
    engine::Ref<engine::Text> m_getStarsForRankText;
    engine::Ref<engine::Text> m_currentRankText;
    engine::Ref<engine::Text> m_nextRankText;
    engine::Ref<engine::Text> m_starAmountText;
    engine::Ref<engine::Text> m_sliderText;
    engine::Ref<engine::Slider> m_slider;
    engine::Ref<engine::Image> m_radialFill;
    engine::Ref<engine::Animator> m_animator;
};

// Marks the way to the display while there is a new rank to see.
class DanceRankExclaim final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceRankExclaim>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    bool OnRankUp();
    void Show();
    engine::Routine Begin();

    engine::Ref<engine::SceneObject> m_tabExclaim;
};

} // namespace game
