// The dances on the progress screen: every style with its steps, and the ones that are new unlock before the player's eyes.
#pragma once
#include "dance/DanceStepManager.h"
#include "engine/canvas/Image.h"
#include "engine/data/Template.h"

#include <vector>

namespace engine {
class Animator;
class ScrollView;
class Text;
} // namespace engine

namespace game {

// A style: its steps, or the level from which it is danced.
class DanceUnlocksDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceUnlocksDisplay>& type);

    static constexpr std::string_view LOCKED_TRIGGER = "lock";
    static constexpr std::string_view UNLOCK_TRIGGER = "unlock";

    // Takes those of its steps out of the new ones that wait for PlayUnlockAnimation.
    void Setup(const DanceDefinition& dance, std::vector<std::string>& newSteps);
    // False when no step has waited for it.
    bool PlayUnlockAnimation();

private:
    void ShowFirstLevel(DanceType dance, int level);
    void ShowSteps(DanceType dance, std::vector<std::string>& newSteps);

    std::vector<engine::Ref<engine::Image>> m_danceStepImages; // each below a slot of its own
    std::vector<engine::Ref<engine::Animator>> m_danceStepAnimators;
    engine::Ref<engine::Image> m_danceLogoImage;
    engine::Ref<engine::SceneObject> m_reachHigherLevelContainer;
    engine::Ref<engine::Text> m_reachHigherLevelText;
    std::vector<engine::Ref<engine::Animator>> m_animatorsToPreviewUnlock;
};

class DanceProgressDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceProgressDisplay>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

    void UpdateDanceProgress();
    // The player has come to the screen.
    void AnimateUnlock();

private:
    bool OnInventoryChanged();
    engine::Routine ShowDances();
    DanceUnlocksDisplay& GetRow(size_t index);

    engine::Asset<engine::Template> m_danceRow;
    engine::Ref<engine::SceneObject> m_danceContainer;
    engine::Ref<engine::ScrollView> m_scrollRect;
    std::vector<engine::Ref<DanceUnlocksDisplay>> m_instantiatedObjects;
    bool m_hasUnlockedDance = false;
};

} // namespace game
