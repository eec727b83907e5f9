// The list of the day's challenges, or that of the achievements.
#pragma once
#include "engine/data/Template.h"
#include "rewards/challenges/ChallengeDisplay.h"

namespace engine {
class ScrollView;
}

namespace game {

enum class ChallengesType : int32_t { DailyChallenges, FunEvents, Achievements };

class ChallengesPanel final : public engine::Component {
public:
    static void Describe(engine::Describer<ChallengesPanel>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    const ChallengeIcons& GetIcons() const { return m_icons; }

private:
    engine::Event<>& GetChangeEvent() const;
    void Populate();
    ChallengeDisplay& GetDisplay(size_t index);

    engine::Asset<engine::Template> m_challengeDisplay;
    engine::Ref<engine::SceneObject> m_contentHolder;
    engine::Ref<engine::ScrollView> m_scrollRect;
    ChallengeIcons m_icons;
    ChallengesType m_challengesType = ChallengesType::DailyChallenges;

    std::vector<engine::Ref<ChallengeDisplay>> m_displays; // the first ones are shown
};

// Marks the way to rewards that wait for the player.
class ChallengesExclaim final : public engine::Component {
public:
    static void Describe(engine::Describer<ChallengesExclaim>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    void ShowDailyChallenges();
    void ShowAchievements();

    engine::Ref<engine::SceneObject> m_dailyExclaim; // on the tabs of the screen
    engine::Ref<engine::SceneObject> m_achievementsExclaim;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::ChallengesType> {
    static constexpr EnumerationValue values[] = {{"DailyChallenges", 0}, {"FunEvents", 1}, {"Achievements", 2}};
};
