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
    // Cards that stand elsewhere on the screen, all of one kind: they slide into a row and can be chosen there.
    void Setup(std::vector<engine::Ref<DiaryRewardItemUI>> cards, const RewardPickedCallback& picked);
    void SetupDanceStep(std::span<const DiaryReward> rewards);
    // Something for the levels, by its id in the inventory.
    void SetupBooster(std::string_view id, int count);
    // Shows the button, which from now on does this and nothing else.
    void EnableContinueButton(const engine::Delegate<>& action);
    void OnContinue();
    void HideMessage();
    const std::vector<engine::Ref<DiaryRewardItemUI>>& GetRewardCards() const { return m_cards; }

    void EachFrame() override;

private:
    void SetTitle(EDiaryRewardType kind);
    DiaryRewardItemUI& AddCard();
    void ListenTo(DiaryRewardItemUI& card, bool isInteractable);
    void SetCardsInteractable(bool on);
    void SlideCardsIn();
    float GetSlot(size_t card) const;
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
    float m_cardMoveTime = 0.5f; // of cards from elsewhere
    engine::AnimationCurve m_cardMoveCurve;
    float m_cardSpacing = 150; // at most, from one of them to the next
    float m_claimAnimDuration = 0.5f;
    engine::AnimationCurve m_claimAnimCurve;
    engine::AnimationCurve m_claimScaleCurve;

    bool m_claimed = false;
    std::vector<engine::Ref<DiaryRewardItemUI>> m_cards;
    RewardPickedCallback m_rewardPicked;
    engine::Delegate<> m_onContinue;
    std::vector<engine::Vector3> m_origPos; // where the cards came from; none once they have arrived
    float m_time = 0;                       // since then
};

} // namespace game
