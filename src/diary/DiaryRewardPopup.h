// Shows what a task of the diary brings, as cards: to choose from, to look at, or to watch as it flies to its place.
#pragma once
#include "diary/DiaryDayConfig.h"
#include "diary/DiaryRewardItemUI.h"
#include "engine/data/Template.h"
#include "ui/Popup.h"
#include "ui/UIObjectMover.h"

#include <optional>

namespace game {

class DiaryRewardPopup final : public Popup {
public:
    // The card's place in the list, -1 for none, and the purchase that paid for it, if any.
    using RewardPickedCallback = engine::Delegate<int, const Cost*>;
    static void Describe(engine::Describer<DiaryRewardPopup>& type);

    // For a popup that is not shown yet; all rewards are of one kind. The callback comes at most once.
    void Setup(std::span<const DiaryReward> rewards, const RewardPickedCallback& picked);
    void SetupDanceStep(std::span<const DiaryReward> rewards);
    void OnContinue();
    void HideMessage();
    const std::vector<engine::Ref<DiaryRewardItemUI>>& GetRewardCards() const { return m_cards; }

    void EachFrame() override;

private:
    void SetTitle(EDiaryRewardType kind);
    void ExamineReward(engine::Ref<DiaryRewardItemUI> card);
    void StartClaim(DiaryRewardItemUI& card, bool pause, const Cost* price);
    void Claim(int index, bool pause, std::optional<Cost> price);
    engine::Routine ClaimReward(int index, bool pause, std::optional<Cost> price);
    std::vector<UIObjectMover> MakeFlights(int index) const;
    void FlyCurrency(const DiaryRewardItemUI& card) const;

    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::SceneObject> m_cardHolder;
    engine::Ref<engine::Button> m_continueButton;
    engine::Ref<engine::Text> m_continueText;
    engine::Asset<engine::Template> m_rewardItemUI;
    engine::Ref<engine::Text> m_message;
    float m_claimAnimDuration = 0.5f;
    engine::AnimationCurve m_claimAnimCurve;
    engine::AnimationCurve m_claimScaleCurve;

    bool m_claimed = false;
    std::vector<engine::Ref<DiaryRewardItemUI>> m_cards;
    RewardPickedCallback m_rewardPicked;
};

} // namespace game
