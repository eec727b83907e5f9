// After a level that brought new stars the star levels are counted up, and each milestone on the way is rewarded.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"
#include "match3/play/StarLevels.h"
#include "player/Transaction.h"

#include <string>

namespace engine {
// Named only, as the members hold them through Ref; the source file includes their headers.
class Animator;
class Image;
class Text;
} // namespace engine

namespace game {

// OnStart sets the numbers of a count, the fill and increase handlers move its targets, and
// EachFixedStep follows them until the two flags stop it.
class StarLevelResults final : public engine::Component {
public:
    static void Describe(engine::Describer<StarLevelResults>& type);
    void WhenStarted() override;
    void EachFixedStep() override;
    void WhenDestroyed() override;

private:
    void OnLevelStart();
    static void PromiseReward(int previousStars, int newStars);
    bool OnStart(const InstantMessageSystem::Parameters* parameters);
    bool OnFill();
    bool OnIncrease();
    engine::Routine CountUp();
    engine::Routine RunFinalSequence();
    // Takes both by value: a coroutine keeps its own copies across waits, whatever happens to the
    // caller's.
    static engine::Routine OpenReward(Transaction reward, std::string gachaBox);
    void SkipAhead();
    void SetFillTarget(int stars);
    void ShowFill() const;
    void ShowLevel() const;
    // Where m_renderedLevel ends up once all new stars are counted.
    int GetNewLevel() const { return m_previousStarLevel + m_noofNewStars; }

    engine::Ref<engine::Text> m_levelText;
    engine::Ref<engine::Image> m_milestoneRadial;
    engine::Ref<engine::SceneObject> m_spinner; // turns with the fill
    // Share of the remaining way per fixed step. At 0 the bar would stand still and wait for a
    // press.
    float m_radialLerpFactor = 0.1f;
    bool m_countsUpByItself = false; // else an animation sends the messages to fill and increase
    engine::Ref<engine::Animator> m_increaseReactAnimator;
    engine::Ref<engine::Animator> m_starLevelStarAnimator;
    engine::Ref<engine::SceneObject> m_levelUpBanner;
    float m_pauseAfterStars = 1.5f;
    engine::Ref<engine::Animator> m_levelUpAnimator;
    engine::DesignerEvent<> m_reset;
    engine::DesignerEvent<> m_oneStarStart;
    engine::DesignerEvent<> m_twoStarStart;
    engine::DesignerEvent<> m_threeStarStart;

    int m_previousStarLevel = 0;
    int m_noofNewStars = 0;
    int m_renderedLevel = 0;
    StarLevelMilestones m_milestone;
    // Stars at which the bar is empty.
    int m_milestoneBaseStars = 0;
    int m_radialTotal = 0;
    // In stars above that base, like m_radialCurrent.
    int m_radialTarget = 0;
    float m_radialCurrent = 0;
    bool m_started = false;
    // Holds EachFixedStep off while the banner and the reward are shown.
    bool m_inFinalSequence = false;
    std::string m_chapterID;
    int m_boardIndexWithinChapter = 0;
};

} // namespace game
