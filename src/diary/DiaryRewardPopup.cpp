#include "diary/DiaryRewardPopup.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Random.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "menu/BottomBarController.h"
#include "menu/MenuController.h"
#include "menu/RewardAnimationHelper.h"
#include "services/AudioHandler.h"
#include "ui/I2Tags.h"

namespace game {

namespace {

constexpr double kPauseBeforeClaim = 0.5;

std::string_view GetTitle(EDiaryRewardType kind) {
    switch (kind) {
    case EDiaryRewardType::CUnlock:
        return "<ITEM_UNLOCKED>";
    case EDiaryRewardType::Cosmetic:
        return "<CHOOSE_REWARD>";
    default:
        return {};
    }
}

} // namespace

void DiaryRewardPopup::Describe(engine::Describer<DiaryRewardPopup>& type) {
    type.Base<Popup>()
        .Field<&DiaryRewardPopup::m_text>("m_text")
        .Field<&DiaryRewardPopup::m_cardHolder>("m_cardHolder")
        .Field<&DiaryRewardPopup::m_continueButton>("m_continueButton")
        .Field<&DiaryRewardPopup::m_continueText>("m_continueText")
        .Field<&DiaryRewardPopup::m_rewardItemUI>("m_rewardItemUI")
        .Field<&DiaryRewardPopup::m_message>("m_message")
        .Field<&DiaryRewardPopup::m_claimAnimDuration>("m_claimAnimDuration")
        .Field<&DiaryRewardPopup::m_claimAnimCurve>("m_claimAnimCurve")
        .Field<&DiaryRewardPopup::m_claimScaleCurve>("m_claimScaleCurve")
        .Action("OnContinue", &DiaryRewardPopup::OnContinue);
}

void DiaryRewardPopup::Setup(std::span<const DiaryReward> rewards, const RewardPickedCallback& picked) {
    m_rewardPicked = picked;
    const EDiaryRewardType kind = ParseEnum<EDiaryRewardType>(rewards.front().Type);
    SetTitle(kind);
    if (rewards.size() == 1 && kind == EDiaryRewardType::Cosmetic && m_text)
        m_text->SetText("<ITEM_RECEIVED>");
    for (const DiaryReward& reward : rewards) {
        auto* const card = &m_rewardItemUI->InstantiateAs<DiaryRewardItemUI>(m_cardHolder.Get());
        card->Setup(reward, int(m_cards.size()));
        m_cards.push_back(card);
        if (engine::Button* const button = card->GetButton()) {
            button->OnClick().Add(engine::Bind<&DiaryRewardPopup::ExamineReward>(this, m_cards.back()));
            button->SetInteractable(kind != EDiaryRewardType::Dance);
        }
    }
}

void DiaryRewardPopup::SetTitle(EDiaryRewardType kind) {
    if (m_text)
        m_text->SetText(GetTitle(kind));
    constexpr std::string_view words[] = {"<THANKS_BUTTON>", "<FANTASTIC_BUTTON>", "<YAY_BUTTON>", "<GREAT_BUTTON>"};
    if (m_continueText)
        m_continueText->SetText(words[engine::RandomRange(0, int(std::size(words)))]);
    GeneralHelpers::EnableObject(m_continueButton.Get(), kind == EDiaryRewardType::CUnlock);
}

void DiaryRewardPopup::SetupDanceStep(std::span<const DiaryReward> rewards) {
    Setup(rewards, {});
    AudioHandler::Play("ui_BRX_dance_move_unlock");
    const DanceStepDefinition* const step = DanceStepManager::Instance().GetDefinition(rewards.front().ItemID);
    if (!m_message || !step)
        return;
    I2Tags::Of(*m_message).SetVariable("STEP", VariableContext(step->name, true));
    m_message->SetText("<DANCE_STEP_UNLOCKED>");
}

void DiaryRewardPopup::HideMessage() {
    GeneralHelpers::EnableObject(m_message.Get(), false);
}

// A single thing that was won takes itself.
void DiaryRewardPopup::EachFrame() {
    if (m_claimed || m_cards.size() != 1 || !m_cards.front() || m_cards.front()->Reward().Type != "Cosmetic")
        return;
    Claim(0, true, {});
}

void DiaryRewardPopup::ExamineReward(engine::Ref<DiaryRewardItemUI> card) {
    if (card)
        card->Examine(engine::Bind<&DiaryRewardPopup::StartClaim>(this));
}

void DiaryRewardPopup::StartClaim(DiaryRewardItemUI& card, bool pause, const Cost* price) {
    Claim(card.Index(), pause, price ? std::optional(*price) : std::nullopt);
}

void DiaryRewardPopup::OnContinue() {
    if (m_continueButton)
        m_continueButton->SetInteractable(false);
    Claim(-1, false, {});
}

void DiaryRewardPopup::Claim(int index, bool pause, std::optional<Cost> price) {
    if (std::exchange(m_claimed, true))
        return;
    for (const auto& card : m_cards)
        if (engine::Button* const button = card->GetButton())
            button->SetInteractable(false);
    if (DiaryManager* const diary = DiaryManager::Instance())
        diary->StartRoutine(ClaimReward(index, pause, std::move(price))); // the popup goes before it ends
}

engine::Routine DiaryRewardPopup::ClaimReward(int index, bool pause, std::optional<Cost> price) {
    if (pause)
        co_yield engine::Seconds(kPauseBeforeClaim);
    if (index >= 0 && m_cards.size() > 1)
        GeneralHelpers::EnableObject(m_text.Get(), false); // it asked for a choice
    for (const auto& card : m_cards)
        if (index >= 0 && card->Index() != index)
            card->Puff();
    std::vector<UIObjectMover> flights = MakeFlights(index);
    while (!flights.empty()) {
        std::erase_if(flights, [](UIObjectMover& flight) { return flight.Update(); });
        co_yield engine::EndOfFrame();
    }
    const RewardPickedCallback picked = std::exchange(m_rewardPicked, {});
    Close();
    picked(index, price ? &*price : nullptr);
}

// Clothes go to the wardrobe's button, coins and diamonds to their counters.
std::vector<UIObjectMover> DiaryRewardPopup::MakeFlights(int index) const {
    const BottomBarController* const bar = BottomBarController::Instance();
    const BottomBarButton* const target = bar ? bar->GetButton(MenuController::SCREEN_WARDROBE) : nullptr;
    std::vector<UIObjectMover> flights;
    for (const auto& card : m_cards) {
        if (index >= 0 && card->Index() != index)
            continue;
        const std::string& kind = card->Reward().Type;
        if (kind == "Currency")
            FlyCurrency(*card);
        if (!target || (kind != "Cosmetic" && kind != "CUnlock"))
            continue;
        engine::Transform& place = card->GetTransform();
        flights.push_back({.m_object = &card->GetObject(),
                           .m_start = engine::Vector2(place.GetPosition()),
                           .m_end = engine::Vector2(target->GetTransform().GetPosition()),
                           .m_duration = m_claimAnimDuration,
                           .m_completionCurve = m_claimAnimCurve,
                           .m_scaleCurve = m_claimScaleCurve,
                           .m_baseScale = place.GetLocalScale()});
    }
    return flights;
}

void DiaryRewardPopup::FlyCurrency(const DiaryRewardItemUI& card) const {
    if (RewardAnimationHelper* const helper = RewardAnimationHelper::Instance())
        helper->FlyCurrency(ParseEnum<CurrencyType>(card.Reward().ItemID), card.Reward().Quantity,
                            card.GetTransform().GetPosition());
}

} // namespace game
