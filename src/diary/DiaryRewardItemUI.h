// A card of the reward popup.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "player/Cost.h"
#include "player/DiaryTaskConfig.h"

#include <optional>

namespace engine {
class Text;
} // namespace engine

namespace game {

class DiaryRewardItemUI final : public engine::Component {
public:
    // Takes the reward. A pause first gives the player time to see it; a price is to be paid for it.
    using Claim = engine::Delegate<DiaryRewardItemUI&, bool, const Cost*>;
    static void Describe(engine::Describer<DiaryRewardItemUI>& type);

    void Setup(const DiaryReward& reward, int index);
    // Something for the levels, by its id in the inventory. It is no reward of a task: there is nothing to choose.
    void SetupBooster(std::string_view id, int count);
    const DiaryReward& Reward() const { return m_reward; }
    int Index() const { return m_index; }
    void SetIndex(int index) { m_index = index; }
    engine::Button* GetButton() const { return GetComponent<engine::Button>(); }

    // The card was not chosen.
    void Puff();
    // Shows what it is, or takes it where there is nothing to show.
    void Examine(const Claim& claim);

private:
    void Show(const engine::Asset<engine::Sprite>& picture, std::optional<int> amount);
    void ExamineWardrobeItem(const Claim& claim);
    void ClaimExamined();
    void ClaimBought(const Cost& price) { m_claim(*this, true, &price); }

    engine::Ref<engine::Image> m_card;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::SceneObject> m_particles;
    engine::Ref<engine::SceneObject> m_shadow;

    DiaryReward m_reward;
    int m_index = 0;
    Claim m_claim; // of the card that the player looks at
};

} // namespace game
