/*
 * Runs the bar of boosters during a level: shows the buttons, lets the player pick a target on the
 * board, and sells a booster that has run out. A press leads to BeginSelection or to Purchase, and
 * a purchase may end in a selection too. m_choosingTarget and m_purchasing tell which of the two
 * is under way. From the press on, the board's controls are off for the reason Booster, until
 * Deselect, Bought or EndPurchase turns them on; a new way out must do the same.
 */
#include "match3/play/OffBoardBoosterManager.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "match3/play/BoardInput.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/LevelStory.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "services/PurchaseServices.h"
#include "ui/Dimmer.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"

#include <algorithm>

namespace game {

using engine::Bind;
using enum BoardManager::ControlEnableReason;

void OffBoardBoosterManager::Describe(engine::Describer<OffBoardBoosterManager>& type) {
    type.Base<Component>()
        .Field<&OffBoardBoosterManager::m_boosterInfo>("m_boosterInfo")
        .Field<&OffBoardBoosterManager::m_boosterChoicePopup>("m_boosterChoicePopup")
        .Field<&OffBoardBoosterManager::m_boardManager>("m_boardManager")
        .Field<&OffBoardBoosterManager::m_shown>("m_shown")
        .Field<&OffBoardBoosterManager::m_purchaseEndsWithBoosterSelected>("m_purchaseEndsWithBoosterSelected")
        .Field<&OffBoardBoosterManager::m_buttons>("m_buttons")
        .Field<&OffBoardBoosterManager::m_dressButton>("m_dressButton")
        .Field<&OffBoardBoosterManager::m_dimmer>("m_dimmer")
        .Field<&OffBoardBoosterManager::m_dimmerBehindBar>("m_dimmerBehindBar")
        .Field<&OffBoardBoosterManager::m_undimmed>("m_undimmed")
        .Field<&OffBoardBoosterManager::m_flyerManager>("m_flyerManager")
        .Field<&OffBoardBoosterManager::m_instructionsPopup>("m_instructionsPopup")
        .Action("EnableNoConsume", &OffBoardBoosterManager::EnableNoConsume)
        .Action("Deselect", &OffBoardBoosterManager::Deselect);
}

// The level begins after this.
void OffBoardBoosterManager::WhenStarted() {
    // Each button is bound into its own handler, so ButtonPressed knows which one was pressed.
    for (const engine::Ref<OffBoardBoosterButton>& button : m_buttons)
        button->GetButton()->OnClick().Add(Bind<&OffBoardBoosterManager::ButtonPressed>(this, button));
    if (m_dressButton) {
        m_dressButton->GetButton()->OnClick().Add(Bind<&OffBoardBoosterManager::DressButtonPressed>(this));
        m_dressButton->GetObject().SetActive(false);
    }
    BoardManager::OnLevelStart.Add(Bind<&OffBoardBoosterManager::LevelStarts>(this));
    BoardManager::OnLevelEnd.Add(Bind<&OffBoardBoosterManager::LevelEnds>(this));
}

// These events are static and outlive this object. The handler for taps is removed as well, in
// case the level goes away while a target is being chosen.
void OffBoardBoosterManager::WhenDestroyed() {
    BoardManager::OnLevelStart.Remove(Bind<&OffBoardBoosterManager::LevelStarts>(this));
    BoardManager::OnLevelEnd.Remove(Bind<&OffBoardBoosterManager::LevelEnds>(this));
    BoardInput::OnScaledClick.Remove(Bind<&OffBoardBoosterManager::TargetTapped>(this));
}

void OffBoardBoosterManager::LevelStarts() {
    for (const engine::Ref<OffBoardBoosterButton>& button : m_buttons) {
        const OffBoardBoosterInfo::BoosterInfo* const booster = GetInfo(*button);
        // With Shown::Owned a booster with a count of 0 is hidden, with Shown::All it stays and
        // shows its add sign. Either way the button needs a row in the table and an unlocked
        // booster.
        const bool isShown = m_shown == Shown::All || (m_shown == Shown::Owned && booster && GetCount(*booster) > 0);
        button->GetObject().SetActive(isShown && booster && IsUnlocked(*booster));
        ShowCount(*button);
    }
}

const OffBoardBoosterInfo::BoosterInfo* OffBoardBoosterManager::GetInfo(const OffBoardBoosterButton& button) const {
    return m_boosterInfo->GetInfo(button.BoosterType());
}

engine::Ref<OffBoardBoosterButton> OffBoardBoosterManager::GetBoosterButton(OffBoardBoosterType type) const {
    const auto found = std::ranges::find_if(m_buttons, [type](const auto& button) { return button->BoosterType() == type; });
    return found == m_buttons.end() ? nullptr : *found;
}

void OffBoardBoosterManager::ShowCount(OffBoardBoosterButton& button) const {
    const OffBoardBoosterInfo::BoosterInfo* const booster = GetInfo(button);
    button.UpdateText(booster ? GetCount(*booster) : 0);
}

// ---- The choice of a target

void OffBoardBoosterManager::ButtonPressed(engine::Ref<OffBoardBoosterButton> button) {
    // While a target is being chosen, a press on any button of the bar cancels the choice; it
    // doesn't switch to the other booster.
    if (m_choosingTarget)
        return Deselect();
    const OffBoardBoosterInfo::BoosterInfo* const booster = GetInfo(*button);
    if (!booster || !IsBoardReady())
        return;
    m_boardManager->EnableControls(false, Booster);
    // A free use needs no stock, so it opens the selection even at a count of 0.
    if (m_doNotConsume || GetCount(*booster) > 0)
        return BeginSelection(*button);
    // Set before Purchase, because Bought and EndPurchase find the button through it. If no
    // purchase starts, Bought is called as cancelled, which clears it and turns the controls back
    // on.
    m_purchasing = button;
    if (!Purchase(*booster, Bind<&OffBoardBoosterManager::Bought>(this), Bind<&OffBoardBoosterManager::OfferTaken>(this)))
        Bought(PurchaseResult::Cancelled);
}

// m_purchasing also covers the flight of the bought picture, so no second press is taken before
// EndPurchase.
bool OffBoardBoosterManager::IsBoardReady() const {
    return !m_purchasing && m_boardManager->AreControlsEnabled() &&
           m_boardManager->GetBoardState() == BoardManager::BoardStateType::Idle;
}

// Expects the controls to be off already and the button to have a row in the table, since the
// result of GetInfo is used without a check. ButtonPressed sees to both, also for a selection that
// follows a purchase.
void OffBoardBoosterManager::BeginSelection(OffBoardBoosterButton& button) {
    AudioHandler::Play("ui_BRX_match3_booster_select");
    BoardInput::OnScaledClick.Add(Bind<&OffBoardBoosterManager::TargetTapped>(this));
    m_choosingTarget = &button;
    if (m_dimmer) {
        m_dimmer->Fade({.blockerActive = true, .tapOutsideCloses = true}, false);
        // The two slots hold what stays usable above the dimmer: m_undimmed and the pressed
        // button. Deselect puts them back.
        m_lifted[0].object = m_undimmed;
        m_lifted[1].object = &button.GetObject();
        for (LiftedObject& lifted : m_lifted)
            lifted.Lift(m_dimmer->GetObject());
    }
    button.Selected(true);
    ShowInstructions(*GetInfo(button));
}

void OffBoardBoosterManager::ShowInstructions(const OffBoardBoosterInfo::BoosterInfo& booster) {
    const PopupManager* const popups = PopupManager::Instance();
    if (!popups || !m_instructionsPopup)
        return;
    m_instructions = &m_instructionsPopup->InstantiateAs<SimplePopup>(popups->GetPopupsContainer());
    // The table holds terms without their brackets, so a title "abc" is passed on as "<abc>".
    m_instructions->SetTitle("<" + booster.m_title + ">");
    m_instructions->SetText("<" + booster.m_instructions + ">");
    m_instructions->SetImage(booster.m_sprite);
    m_instructions->SetAmount(0);
    m_instructions->PopupClosed.Add(Bind<&OffBoardBoosterManager::InstructionsClosed>(this));
    m_instructions->GetObject().SetActive(true);
}

// Ends the choice, after a use as well as after a cancel. Without a choice it returns before
// EnableControls, so a purchase under way keeps the board locked.
void OffBoardBoosterManager::Deselect() {
    // Emptied first, so a call that comes back in while the popup closes returns at once.
    const engine::Ref<OffBoardBoosterButton> button = std::exchange(m_choosingTarget, nullptr);
    if (!button)
        return;
    BoardInput::OnScaledClick.Remove(Bind<&OffBoardBoosterManager::TargetTapped>(this));
    for (LiftedObject& lifted : m_lifted)
        lifted.PutBack();
    if (m_dimmer)
        m_dimmer->Fade({}, false);
    button->Selected(false);
    if (m_instructions)
        m_instructions->Close();
    m_boardManager->EnableControls(true, Booster);
}

// What can't be its target leaves the choice open.
void OffBoardBoosterManager::TargetTapped(int x, int y) {
    // The handler is subscribed only from BeginSelection to Deselect, and there m_choosingTarget
    // is set.
    OffBoardBoosterButton& button = *m_choosingTarget;
    const OffBoardBoosterInfo::BoosterInfo& booster = *GetInfo(button);
    // The board decides first, so a refused tap costs nothing. Only then is the booster consumed,
    // and the count is shown after that so that the button has the new number.
    if (!m_boardManager->TriggerOffBoardBooster(x, y, booster.m_outcome))
        return;
    OnBoosterTriggered.Raise(button.BoosterType());
    if (!booster.m_sfxName.empty())
        AudioHandler::Play(booster.m_sfxName);
    Consume(booster.m_inventoryID);
    ShowCount(button);
    Deselect();
}

// ---- What the player owns

int64_t OffBoardBoosterManager::GetCount(const OffBoardBoosterInfo::BoosterInfo& booster) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? profile->Inventory.Get(booster.m_inventoryID).Count() : 0;
}

// A booster opens on the level it names, not after it: for unlock level 5, 4 completed levels give
// 4 + 1 = 5 and it is open, while 3 give 4 and it is locked. Without a current story nothing is
// locked.
bool OffBoardBoosterManager::IsUnlocked(const OffBoardBoosterInfo::BoosterInfo& booster) {
    return !LevelStory::Current || LevelStory::Current->CompletedLevels() + 1 >= booster.m_unlockLevel;
}

// Spends one booster, or uses up the free use, which is cleared here and so lasts for a single
// booster. Returns false if there is no profile or the inventory refuses the transaction.
bool OffBoardBoosterManager::Consume(std::string_view inventoryID) {
    if (std::exchange(m_doNotConsume, false))
        return true;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return false;
    Transaction transaction(TransactionType::ConsumeBooster, BoardProperties::Match3Mode);
    transaction.items.emplace_back(inventoryID, 0, 1);
    if (!profile->Inventory.ApplyTransaction(transaction))
        return false;
    // Reached only after the transaction went through, so a free or refused use is not noted as
    // refundable.
    PurchaseServices::Get().AddRefundable(inventoryID, 1);
    return true;
}

// Outside a tutorial the call changes nothing, for false as well as for true. A free use that is
// still set ends with the next Consume.
void OffBoardBoosterManager::EnableNoConsume(bool enable) {
    if (BoardManager::IsTutorialRunning())
        m_doNotConsume = enable;
}

// Takes the price from the settings by the booster's number. Returns false, with no purchase
// begun, if the settings have no terms for it; otherwise the answer is that of PurchaseAction.
bool OffBoardBoosterManager::Purchase(const OffBoardBoosterInfo::BoosterInfo& booster, PurchaseCallback whenDone,
                                      engine::Delegate<Popup*> interruptClose) {
    const OffBoardBoosterPurchase* const terms =
        Match3Settings::Instance().GetOffBoardBoosterPurchase(int(booster.m_boosterType));
    return terms && PurchaseServices::Get().PurchaseAction({.type = booster.m_purchaseType,
                                                            .cost = terms->m_currencyAmount,
                                                            .currency = CurrencyType(terms->m_currencyType),
                                                            .environment = BoardProperties::Match3Mode,
                                                            .whenDone = std::move(whenDone),
                                                            .interruptClose = std::move(interruptClose)});
}

// It stays until what was bought has left it.
void OffBoardBoosterManager::OfferTaken(Popup* offer) {
    // Another kind of popup gives null, and the purchase then goes on as if there were no offer to
    // fly from or to close.
    m_offer = dynamic_cast<SimplePopup*>(offer);
}

void OffBoardBoosterManager::Bought(PurchaseResult result) {
    const engine::Ref<SimplePopup> offer = std::exchange(m_offer, nullptr);
    if (result != PurchaseResult::Success) {
        m_purchasing = nullptr;
        return m_boardManager->EnableControls(true, Booster);
    }
    const engine::Ref<engine::Image> picture = offer ? offer->GetImage() : nullptr;
    // m_purchasing stays set during the flight, since EndPurchase needs the button. Without a
    // picture the flight gets a null start.
    ObjectFlyer::Fly(m_flyerManager.Get(), picture ? &picture->GetRect() : nullptr, &m_purchasing->GetImage()->GetRect(),
                     Bind<&OffBoardBoosterManager::EndPurchase>(this, offer));
    if (!offer)
        return;
    // The offer stays open during the flight but with its buttons off. Its image is emptied after
    // Fly, which was given that image's place; EndPurchase then closes it.
    offer->SetPlayerClosed(false);
    offer->EnableButtons(false);
    offer->EmptyImage();
}

void OffBoardBoosterManager::EndPurchase(engine::Ref<SimplePopup> offer) {
    if (offer)
        offer->Close();
    OffBoardBoosterButton& button = *std::exchange(m_purchasing, nullptr);
    ShowCount(button);
    // A selection keeps the controls off and leaves it to Deselect to turn them on; without one
    // they must be turned on here.
    if (m_purchaseEndsWithBoosterSelected)
        BeginSelection(button);
    else
        m_boardManager->EnableControls(true, Booster);
}

} // namespace game
