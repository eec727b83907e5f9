/*
 * Fills a popup with reward cards and turns the first accepted pick into a single report to its
 * owner. The cards are either instantiated under the holder or taken over from elsewhere; in the
 * second case m_origPos keeps their starting places, and EachFrame slides them into a row before
 * they can be clicked. A click goes to the card's own Examine, which hands back a claim, while the
 * continue button and a lone piece of clothing reach the same Claim by themselves. From there a
 * routine waits if asked to, flies the cards away, closes the popup and calls the callback.
 */
#include "diary/DiaryRewardPopup.h"

#include "dance/DanceStepManager.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/core/Clock.h"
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

// Kinds without a case, such as Dance, leave the title empty.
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
        .Field<&DiaryRewardPopup::m_cardMoveTime>("m_cardMoveTime")
        .Field<&DiaryRewardPopup::m_cardMoveCurve>("m_cardMoveCurve")
        .Field<&DiaryRewardPopup::m_cardSpacing>("m_cardSpacing")
        .Field<&DiaryRewardPopup::m_claimAnimDuration>("m_claimAnimDuration")
        .Field<&DiaryRewardPopup::m_claimAnimCurve>("m_claimAnimCurve")
        .Field<&DiaryRewardPopup::m_claimScaleCurve>("m_claimScaleCurve")
        .Action("OnContinue", &DiaryRewardPopup::OnContinue);
}

// The list must not be empty: its first reward decides the title and the behaviour for all of
// them.
void DiaryRewardPopup::Setup(std::span<const DiaryReward> rewards, const RewardPickedCallback& picked) {
    m_rewardPicked = picked;
    const EDiaryRewardType kind = ParseEnum<EDiaryRewardType>(rewards.front().Type);
    SetTitle(kind);
    // A single piece of clothing leaves nothing to choose, so the request for a choice that
    // SetTitle has just written is replaced.
    if (rewards.size() == 1 && kind == EDiaryRewardType::Cosmetic && m_text)
        m_text->SetText("<ITEM_RECEIVED>");
    for (const DiaryReward& reward : rewards) {
        DiaryRewardItemUI& card = AddCard();
        // AddCard has already stored the card, so its index is the size less one: of three cards
        // the first gets 0 and the last 2. Claims find the card again by this number.
        card.Setup(reward, int(m_cards.size()) - 1);
        ListenTo(card, kind != EDiaryRewardType::Dance);
    }
}

DiaryRewardItemUI& DiaryRewardPopup::AddCard() {
    return *m_cards.emplace_back(&m_rewardItemUI->InstantiateAs<DiaryRewardItemUI>(m_cardHolder.Get()));
}

void DiaryRewardPopup::ListenTo(DiaryRewardItemUI& card, bool isInteractable) {
    engine::Button* const button = card.GetButton();
    if (!button)
        return;
    // ExamineReward tests the bound reference before it uses the card.
    button->OnClick().Add(engine::Bind<&DiaryRewardPopup::ExamineReward>(this, engine::Ref<DiaryRewardItemUI>(&card)));
    button->SetInteractable(isInteractable);
}

void DiaryRewardPopup::SetCardsInteractable(bool on) {
    for (const auto& card : m_cards)
        if (engine::Button* const button = card->GetButton())
            button->SetInteractable(on);
}

void DiaryRewardPopup::Setup(std::vector<engine::Ref<DiaryRewardItemUI>> cards, const RewardPickedCallback& picked) {
    m_rewardPicked = picked;
    m_cards = std::move(cards);
    SetTitle(ParseEnum<EDiaryRewardType>(m_cards.front()->Reward().Type));
    // The layout group would place the cards itself and work against the slide.
    GeneralHelpers::Enable(m_cardHolder->GetComponent<engine::HorizontalGroup>(), false);
    for (size_t i = 0; i < m_cards.size(); ++i) {
        DiaryRewardItemUI& card = *m_cards[i];
        // The position is noted before the parent changes, so the slide starts where the player
        // last saw the card. A filled m_origPos is also what makes EachFrame run the slide.
        m_origPos.push_back(card.GetTransform().GetPosition());
        card.SetIndex(int(i));
        card.GetObject().SetParent(m_cardHolder.Get());
        ListenTo(card, false);
    }
}

void DiaryRewardPopup::SlideCardsIn() {
    m_time += engine::Clock::GetDeltaTime();
    // A move time of zero or less counts as arrived, which also avoids the division. With 0.5
    // seconds, 0.2 seconds on the way give 0.4.
    const float time = m_cardMoveTime > 0 ? std::min(m_time / m_cardMoveTime, 1.f) : 1;
    const float progress = m_cardMoveCurve.Evaluate(time, time);
    const float y = m_cardHolder->GetTransform().GetPosition().y;
    for (size_t i = 0; i < m_cards.size(); ++i) {
        const engine::Vector3 from = m_origPos[i];
        // The blend is not clamped, so a curve that rises above 1 carries a card past its slot and
        // back. The depth stays that of the start.
        m_cards[i]->GetTransform().SetPosition(engine::LerpUnclamped(from, engine::Vector3(GetSlot(i), y, from.z), progress));
    }
    if (time < 1)
        return;
    // An empty list ends the slide, and only now can the cards be clicked.
    m_origPos.clear();
    SetCardsInteractable(true);
}

// In the world: the row lies in the middle of the screen, and on a narrow one the cards come closer to each other.
float DiaryRewardPopup::GetSlot(size_t card) const {
    constexpr float kPartOfScreen = 0.6f;
    const engine::Rect screen = GetRect().GetRect();
    const auto gaps = float(m_cards.size() - 1);
    // Three cards have two gaps. On a screen 400 wide that gives 400 * 0.6 / 2 = 120, and the
    // cards stand at -120, 0 and 120 from the centre; at a width of 800 the result of 240 is cut
    // to m_cardSpacing, 150 by default. A single card has no gap and stands in the centre.
    const float spacing = gaps > 0 ? std::min(screen.width * kPartOfScreen / gaps, m_cardSpacing) : 0;
    return GetRect().TransformPoint({screen.Centre().x + spacing * (float(card) - gaps / 2), 0, 0}).x;
}

void DiaryRewardPopup::SetTitle(EDiaryRewardType kind) {
    if (m_text)
        m_text->SetText(GetTitle(kind));
    constexpr std::string_view words[] = {"<THANKS_BUTTON>", "<FANTASTIC_BUTTON>", "<YAY_BUTTON>", "<GREAT_BUTTON>"};
    if (m_continueText)
        m_continueText->SetText(words[engine::RandomRange(0, int(std::size(words)))]);
    // Only an unlock has the button from the start. For other kinds it stays hidden until
    // EnableContinueButton shows it.
    GeneralHelpers::EnableObject(m_continueButton.Get(), kind == EDiaryRewardType::CUnlock);
}

void DiaryRewardPopup::SetupDanceStep(std::span<const DiaryReward> rewards) {
    // No pick is reported from here, so the callback is empty: dance cards can't be clicked,
    // SetTitle hides the button, and EachFrame claims nothing but clothing.
    Setup(rewards, {});
    AudioHandler::Play("ui_BRX_dance_move_unlock");
    const DanceStepDefinition* const step = DanceStepManager::Instance().GetDefinition(rewards.front().ItemID);
    if (!m_message || !step)
        return;
    I2Tags::Of(*m_message).SetVariable("STEP", VariableContext(step->name, true));
    m_message->SetText("<DANCE_STEP_UNLOCKED>");
}

void DiaryRewardPopup::SetupBooster(std::string_view id, int count) {
    SetTitle(EDiaryRewardType::CUnlock); // nothing to choose either
    if (m_text)
        m_text->SetText("<ITEM_RECEIVED>");
    DiaryRewardItemUI& card = AddCard();
    card.SetupBooster(id, count);
    ListenTo(card, false);
}

void DiaryRewardPopup::EnableContinueButton(const engine::Delegate<>& action) {
    GeneralHelpers::EnableObject(m_continueButton.Get(), true);
    m_onContinue = action;
}

void DiaryRewardPopup::HideMessage() {
    GeneralHelpers::EnableObject(m_message.Get(), false);
}

// A single thing that was won takes itself.
void DiaryRewardPopup::EachFrame() {
    if (!m_origPos.empty())
        return SlideCardsIn();
    // The popup stays until the flight is over, so m_claimed is what keeps the lone card from
    // being claimed again in each following frame.
    if (m_claimed || m_cards.size() != 1 || !m_cards.front() || m_cards.front()->Reward().Type != "Cosmetic")
        return;
    Claim(0, true, {});
}

void DiaryRewardPopup::ExamineReward(engine::Ref<DiaryRewardItemUI> card) {
    if (card)
        card->Examine(engine::Bind<&DiaryRewardPopup::StartClaim>(this));
}

void DiaryRewardPopup::StartClaim(DiaryRewardItemUI& card, bool pause, const Cost* price) {
    // The price is copied, because the routine goes on after this call has returned and must not
    // hold on to the pointer.
    Claim(card.Index(), pause, price ? std::optional(*price) : std::nullopt);
}

void DiaryRewardPopup::OnContinue() {
    if (m_continueButton)
        m_continueButton->SetInteractable(false);
    if (m_onContinue)
        return m_onContinue();
    // With -1 no card counts as rejected: none of them puffs away, and MakeFlights looks at them
    // all.
    Claim(-1, false, {});
}

void DiaryRewardPopup::Claim(int index, bool pause, std::optional<Cost> price) {
    // The exchange tests and sets the flag in one step, so a second click or press ends here and
    // the callback can't come twice.
    if (std::exchange(m_claimed, true))
        return;
    // Stops a slide that is still under way, which would otherwise move the cards against their
    // flights.
    m_origPos.clear();
    SetCardsInteractable(false);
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
        // A flight leaves the list when its Update returns true. If there was none to begin with,
        // the popup closes without waiting for a frame.
        std::erase_if(flights, [](UIObjectMover& flight) { return flight.Update(); });
        co_yield engine::EndOfFrame();
    }
    // The callback is taken out before Close, since the popup's members may go with it. After that
    // the routine uses only its own locals.
    const RewardPickedCallback picked = std::exchange(m_rewardPicked, {});
    Close();
    // The pointer leads to the routine's own copy and is good only during the call.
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
        // Currency is handed to the helper and gets no mover, so the loop in ClaimReward doesn't
        // wait for it.
        if (kind == "Currency")
            FlyCurrency(*card);
        // An empty type flies like clothes do; Dance and Scenery cards stay where they are.
        if (!target || (kind != "Cosmetic" && kind != "CUnlock" && !kind.empty()))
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
    // The item's id must be the name of a CurrencyType here, such as Coins.
    if (RewardAnimationHelper* const helper = RewardAnimationHelper::Instance())
        helper->FlyCurrency(ParseEnum<CurrencyType>(card.Reward().ItemID), card.Reward().Quantity,
                            card.GetTransform().GetPosition());
}

} // namespace game
