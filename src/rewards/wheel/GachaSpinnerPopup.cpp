/*
 * Runs a wheel from the first turn to the collected prize. The winner is settled in a transaction
 * before the wheel stops, and the animation only leads to that segment. Free, advert and currency
 * offers request their transaction when the popup is enabled, while a money offer gets it from the
 * shop's purchase callback; both ways meet in Spin. The routines run on a host outside the popup
 * and therefore check Exists() after waiting. m_stopPressed ends the turning loops, and
 * m_iapProduct holds a paid product until its goods are given.
 */
#include "rewards/wheel/GachaSpinnerPopup.h"

#include "engine/canvas/Button.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/text/Text.h"
#include "framework/CoroutineUtils.h"
#include "framework/GeneralHelpers.h"
#include "rewards/gacha/GachaController.h"
#include "rewards/wheel/GachaSpinnerFloatyReward.h"
#include "rewards/wheel/SpinnerOddsPopup.h"
#include "rewards/wheel/SpinnerTransactions.h"
#include "services/AdjustQualitySettings.h"
#include "services/AdvertManager.h"
#include "services/AudioHandler.h"
#include "shop/CurrencyRenderer.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferUtils.h"
#include "ui/CameraFitters.h"
#include "ui/CanvasGroupFader.h"

#include <cmath>
#include <numbers>

namespace game {

using engine::Bind;
using engine::Clock;

namespace {

constexpr const char* kLoopSound = "ui_BRX_dailySpin_sequence_loop";

void StopLoopSound() {
    if (AudioHandler* const audio = AudioHandler::Instance())
        audio->StopAudio(kLoopSound, 1);
}
void SendFade(std::string_view message, bool instant = false) {
    const CanvasGroupFader::InstantMessageParameters parameters(instant);
    InstantMessageSystem::SendMessage(message, &parameters);
}

// The pictures of the wheel: a box shows as a whole.
class WheelArt final : public IGetRewardSprite {
public:
    // Keeps references only, so it must not outlive the wheel or the definition that the segment
    // belongs to.
    WheelArt(const GachaSpinner& wheel, const GachaSpinnerSegment& segment) : m_wheel(wheel), m_segment(segment) {}
    std::string ConfigureItemImage(std::string_view itemID, engine::Image& image) const override {
        if (!m_segment.IsBox())
            return m_wheel.GetRewardSprites().ConfigureItemImage(itemID, image);
        image.SetSprite(m_wheel.GetRewardSprite(m_segment));
        return {};
    }

private:
    const GachaSpinner& m_wheel;
    const GachaSpinnerSegment& m_segment;
};

} // namespace

void GachaSpinnerPopup::Describe(engine::Describer<GachaSpinnerPopup>& type) {
    type.Base<OfferPopup>()
        .Field<&GachaSpinnerPopup::m_title>("m_title")
        .Field<&GachaSpinnerPopup::m_spinnerContainer>("m_spinnerContainer")
        .Field<&GachaSpinnerPopup::m_wheelRoot>("m_wheelRoot")
        .Field<&GachaSpinnerPopup::m_stopRoot>("m_stopRoot")
        .Field<&GachaSpinnerPopup::m_stopText>("m_stopText")
        .Field<&GachaSpinnerPopup::m_adIcon>("m_adIcon")
        .Field<&GachaSpinnerPopup::m_iapContainer>("m_iapContainer")
        .Field<&GachaSpinnerPopup::m_oddsButton>("m_oddsButton")
        .Field<&GachaSpinnerPopup::m_purchaseButton>("m_purchaseButton")
        .Field<&GachaSpinnerPopup::m_price>("m_price")
        .Field<&GachaSpinnerPopup::m_spinnerRewardContainer>("m_spinnerRewardContainer")
        .Field<&GachaSpinnerPopup::m_floatyReward>("m_floatyReward")
        .Field<&GachaSpinnerPopup::m_cardRewardRoot>("m_cardRewardRoot")
        .Field<&GachaSpinnerPopup::m_cardTemplate>("m_cardTemplate")
        .Field<&GachaSpinnerPopup::m_rewardAdButton>("m_rewardAdButton")
        .Field<&GachaSpinnerPopup::m_respinButton>("m_respinButton")
        .Field<&GachaSpinnerPopup::m_rewardCollectButton>("m_rewardCollectButton")
        .Field<&GachaSpinnerPopup::m_upgradeHintContainer>("m_upgradeHintContainer")
        .Field<&GachaSpinnerPopup::m_oddsPopup>("m_oddsPopup")
        .Field<&GachaSpinnerPopup::m_upgradeTime>("m_upgradeTime")
        .Field<&GachaSpinnerPopup::m_spinnerSpeed>("m_spinnerSpeed")
        .Field<&GachaSpinnerPopup::m_extraRotations>("m_extraRotations")
        .Field<&GachaSpinnerPopup::m_slowdownFactor>("m_slowdownFactor")
        .Field<&GachaSpinnerPopup::m_haltRange>("m_haltRange")
        .Field<&GachaSpinnerPopup::m_centreTime>("m_centreTime")
        .Action("StopButtonPressed", &GachaSpinnerPopup::StopButtonPressed)
        .Action("PurchaseButtonPressed", &GachaSpinnerPopup::PurchaseButtonPressed)
        .Action("OddsButtonPressed", &GachaSpinnerPopup::OddsButtonPressed)
        .Action("RewardAdButtonPressed", &GachaSpinnerPopup::RewardAdButtonPressed)
        .Action("RewardCollectButtonPressed", &GachaSpinnerPopup::RewardCollectButtonPressed)
        .Action("RespinButtonPressed", &GachaSpinnerPopup::RespinButtonPressed)
        .Action("CloseButtonPressed", &GachaSpinnerPopup::CloseButtonPressed)
        .Action("Finish", &GachaSpinnerPopup::Finish);
}

// ---- Before the spin

GachaSpinnerPopup::Payment GachaSpinnerPopup::GetPayment() const {
    // The order decides: an offer with a video counts as Advert even if its cost is free as well.
    if (m_offer.PurchaseType() == ShopPurchaseType::IAP)
        return Payment::Money;
    if (m_offer.VideoAd)
        return Payment::Advert;
    return m_offer.GetCost().IsFree() ? Payment::Free : Payment::Currency;
}

void GachaSpinnerPopup::Setup(const ShopOfferInstance& offer, const PurchaseCallback& whenDone) {
    m_offer = offer;
    m_result = whenDone;
    m_spinnerDefinition = GachaSpinnerDefinition::Load(offer);
    // The chances need both the definition and the wheel. If either fails, m_spinner stays empty
    // and SpinForFree closes the popup later.
    if (m_spinnerDefinition && m_wheelRoot)
        m_spinner = GachaSpinner::Create(m_offer, *m_spinnerDefinition, *m_wheelRoot);
    if (m_spinner && m_oddsPopup)
        m_oddsPopup->Setup(m_offer, *m_spinnerDefinition, *m_spinner);
    if (m_title && !offer.ClientInfo.Name.empty())
        m_title->SetText("<" + offer.ClientInfo.Name + ">");
    const Payment payment = GetPayment();
    GeneralHelpers::Enable(m_adIcon.Get(), payment == Payment::Advert);
    // With money the stop button stays hidden until SpinWasPaid brings it back.
    GeneralHelpers::Enable(m_stopRoot.Get(), payment != Payment::Money);
    GeneralHelpers::Enable(m_iapContainer.Get(), payment == Payment::Money);
    GeneralHelpers::EnableObject(m_respinButton.Get(), false);
    GeneralHelpers::Enable(m_spinnerRewardContainer.Get(), false);
    GeneralHelpers::Enable(m_upgradeHintContainer.Get(), false);
    GeneralHelpers::EnableObject(m_oddsPopup.Get(), false);
    ShowPrice();
}

void GachaSpinnerPopup::ShowPrice() {
    if (GetPayment() == Payment::Money && m_price)
        m_price->Config(ShopOfferUtils::CalculateCost(m_offer).values);
    if (GetPayment() != Payment::Currency || !m_stopText)
        return;
    // Only one currency is shown, and diamonds win: a cost of 20 diamonds and 500 coins reads as
    // 20 diamonds.
    const Cost cost = m_offer.GetCost();
    const CurrencyType currency = cost.Diamonds > 0 ? CurrencyType::Diamonds : CurrencyType::Coins;
    m_stopText->SetText(std::string(CurrencyDisplay::CurrencyGlyph(currency)) +
                        std::to_string(cost.Diamonds > 0 ? cost.Diamonds : cost.Coins));
}

void GachaSpinnerPopup::WhenEnabled() {
    Popup::WhenEnabled();
    // Being enabled a second time must not request another spin.
    if (!std::exchange(m_hasBegun, true))
        Start(SpinForFree());
}

// Catches the ways out that skip Cancel and Finish. A result that was reported before stands,
// because Report has already taken the callback away.
void GachaSpinnerPopup::WhenDestroyed() {
    Report(PurchaseResult::Cancelled);
    HoldCurrency(false);
    SaveEnergy(true);
    Popup::WhenDestroyed();
}

// A spin goes on behind the popups that its purchase brings.
engine::RoutineHandle GachaSpinnerPopup::Start(engine::Routine routine) {
    // The routine is not tied to this object, so it can resume after the popup has gone.
    OffNodeCoroutine* const host = OffNodeCoroutine::Instance();
    return host ? host->StartRoutine(std::move(routine)) : engine::RoutineHandle();
}

engine::Routine GachaSpinnerPopup::TurnDuring(engine::RoutineHandle request) {
    // Keeps the wheel moving while the transaction is being fetched. It also ends when the popup
    // goes, which is why callers test Exists() before they read the result.
    while (request.IsRunning() && Exists()) {
        SpinWheel();
        co_yield engine::NextFrame();
    }
}

engine::Routine GachaSpinnerPopup::SpinForFree() {
    if (!m_spinner) {
        // Waits a frame so that the popup isn't closed while it is still being enabled.
        co_yield engine::NextFrame();
        Cancel();
        co_return;
    }
    const Payment payment = GetPayment();
    // Nothing turns by itself here; the purchase button starts the spin through SpinWasPaid.
    if (payment == Payment::Money)
        co_return;
    AudioHandler::Play("ui_BRX_dailySpin_sequence_start");
    // Shared between this routine and the request, so it stays valid whichever of them ends first.
    // It is still empty if the request brought no transaction.
    const auto result = std::make_shared<std::optional<Transaction>>();
    const SpinRequest request = payment == Payment::Advert ? SpinRequest{"WatchAdvert", TransactionEnvironment::DailyGiftAdvert}
                                : payment == Payment::Free ? SpinRequest{"Free", TransactionEnvironment::DailyGiftFree}
                                                           : SpinRequest{"IngamePurchase", TransactionEnvironment::Shop, true};
    co_yield TurnDuring(Start(RequestSpin(m_offer, *m_spinnerDefinition, request, result)));
    if (!Exists())
        co_return;
    if (*result && UseTransaction(std::move(**result)))
        co_yield Spin();
    else
        Cancel();
}

// False when it names a segment that this wheel doesn't have.
bool GachaSpinnerPopup::UseTransaction(Transaction transaction) {
    // Later code indexes Segments with this number unchecked, so a transaction has to pass here
    // before it is stored.
    if (transaction.spinnerSegment < 0 || size_t(transaction.spinnerSegment) >= m_spinnerDefinition->Segments.size())
        return false;
    m_spinnerTransaction = std::move(transaction);
    return true;
}

void GachaSpinnerPopup::PurchaseButtonPressed() {
    ShopManager* const shop = ShopManager::Instance();
    if (!shop)
        return;
    const auto purchase = std::make_shared<IAPEvent>();
    purchase->ProductID = m_offer.GetCost().IAP;
    purchase->ShopOfferInstanceID = m_offer.OfferInstanceID;
    // The shop hands over the transaction through this callback and holds the goods back, so that
    // the wheel can be shown first. GiveSpin or GiveDelayedGoods releases them.
    purchase->DelayTransaction = Bind<&GachaSpinnerPopup::SpinWasPaid>(this);
    Start(shop->PurchaseItem(purchase));
}

void GachaSpinnerPopup::SpinWasPaid(const std::string& productID, const Transaction& transaction) {
    // From here on the spin counts as paid: the close button stops the wheel instead of
    // cancelling, and the stop button asks for no currency.
    m_iapProduct = productID;
    GeneralHelpers::Enable(m_iapContainer.Get(), false);
    // Without a usable wheel or segment the goods are still handed over, only without the
    // animation.
    if (!m_spinner || !IsRegistered() || !UseTransaction(transaction)) {
        GiveWithoutShow();
        return Cancel();
    }
    GeneralHelpers::Enable(m_stopRoot.Get(), true);
    Start(Spin());
}

void GachaSpinnerPopup::GiveWithoutShow() {
    ShopManager* const shop = ShopManager::Instance();
    // Taking the product out of the member means that a second call finds it empty and gives
    // nothing.
    if (const std::string product = std::exchange(m_iapProduct, {}); shop && !product.empty())
        shop->GiveDelayedGoods(product);
}

void GachaSpinnerPopup::OddsButtonPressed() {
    if (!m_oddsPopup)
        return;
    EnableCloseButton(false);
    // Opening the chances again would otherwise add a second handler beside the first.
    m_oddsPopup->OnFullyClosed.Clear();
    m_oddsPopup->OnFullyClosed.Add(Bind<&GachaSpinnerPopup::OddsClosed>(this));
    m_oddsPopup->Open();
}
void GachaSpinnerPopup::OddsClosed() {
    // The wheel may have been stopped while the chances were open, and then the close button has
    // to stay hidden.
    EnableCloseButton(!m_stopPressed);
}

// ---- The spin

void GachaSpinnerPopup::StopButtonPressed() {
    ShopManager* const shop = ShopManager::Instance();
    // In a currency offer the press only starts the payment. The wheel turns on until
    // CurrencySpent reports success.
    if (GetPayment() == Payment::Currency && m_iapProduct.empty() && shop)
        shop->PurchaseSpinner(m_offer, Bind<&GachaSpinnerPopup::CurrencySpent>(this));
    else
        m_stopPressed = true;
}
void GachaSpinnerPopup::CurrencySpent(PurchaseResult result) {
    // A failed payment leaves the wheel turning, so the player can press again; it never takes
    // back a stop that was already made.
    m_stopPressed |= result == PurchaseResult::Success;
}

void GachaSpinnerPopup::SpinWheel() {
    m_angle += m_spinnerSpeed * Clock::GetDeltaTime();
    // Keeps the angle at 360 or below, as Halt expects: 350 + 20 becomes 10. The loop also covers
    // a long frame that adds more than one turn.
    while (m_angle > 360)
        m_angle -= 360;
    if (m_spinner)
        m_spinner->SetAngle(m_angle);
}

// The wheel turns on until the advert has ended, whichever way.
engine::Routine GachaSpinnerPopup::WatchAdvert(AdPlacementType placement) {
    // Here the flag means that the advert has ended. It is still set from the stop button, so the
    // loop below would end at once without this reset. The reset comes before ShowReward so that
    // an early callback isn't lost.
    m_stopPressed = false;
    const auto ended = Bind<&GachaSpinnerPopup::AdvertEnded>(this);
    AdvertManager::ShowReward(placement, ended, ended);
    while (!m_stopPressed && Exists()) {
        SpinWheel();
        co_yield engine::NextFrame();
    }
}

engine::Routine GachaSpinnerPopup::Spin() {
    // Prepares the card while the wheel turns, so that Halt only has to reveal it.
    SetupUpgradeAndReward();
    SaveEnergy(false);
    AudioHandler::Play(kLoopSound);
    while (!m_stopPressed && Exists()) {
        SpinWheel();
        co_yield engine::NextFrame();
    }
    if (!Exists()) {
        // Matters for a paid spin only; in the other cases the product is empty and nothing is
        // given.
        GiveWithoutShow();
        co_return;
    }
    GeneralHelpers::Enable(m_stopRoot.Get(), false);
    GeneralHelpers::EnableObject(m_oddsButton.Get(), false);
    EnableCloseButton(false);
    // The advert comes after the stop press but before the prize is given.
    if (GetPayment() == Payment::Advert)
        co_yield WatchAdvert(AdPlacementType::FreeGacha);
    // The prize is given before the wheel slows down, so leaving during the animation doesn't lose
    // it.
    ApplySpinnerTransaction();
    co_yield Halt();
    if (!Exists())
        co_return;
    GeneralHelpers::EnableObject(m_rewardAdButton.Get(),
                                 GetPayment() != Payment::Money && AdvertManager::IsAdvertReady(AdPlacementType::FreeGacha));
    GeneralHelpers::EnableObject(m_respinButton.Get(), AdvertManager::IsAdvertReady(AdPlacementType::Respin));
}

engine::Routine GachaSpinnerPopup::Halt() {
    StopLoopSound();
    AudioHandler::Play("ui_BRX_dailySpin_sequence_stopping");
    AudioHandler::Play("ui_BRX_button_dailySpin_stop");
    if (!m_spinner)
        co_return;
    const float width = 360.0f / float(m_spinnerDefinition->Segments.size());
    // The wheel turns by the winner's offset backwards: with 8 segments a width is 45, and segment
    // 2 is centred at 360 - 90 = 270.
    const float centre = 360 - width * float(m_spinnerTransaction->spinnerSegment);
    // Stops off centre for suspense. With a range of 0.8 and a random value of 0.75 this is 270 +
    // 45 * 0.8 * 0.25 = 279; a range up to 1 stays inside the segment.
    const float rest = centre + width * m_haltRange * (engine::RandomUnit() - 0.5f);
    // The wheel must only go forwards. From 300 to a rest of 279 it needs one more turn, so the
    // end is 639, plus 360 for each extra rotation.
    const float end = rest + (rest < m_angle ? 360.0f : 0.0f) + 360.0f * float(m_extraRotations);
    const float speed = m_spinnerSpeed > 0 ? m_spinnerSpeed : 360;
    // The braking starts at 2 * speed / m_slowdownFactor, so a factor of 2 carries on at the
    // turning speed without a jump. From 300 to 639 at speed 360 that takes 2 * 339 / 360, about
    // 1.9 seconds.
    const float duration = m_slowdownFactor * (end - m_angle) / speed;
    const float braking = 2 * (end - m_angle) / (duration * duration);
    m_spinner->SetLightsAnimation(GachaSpinner::LightsAnimation::OneLight);
    for (float left = duration; left > 0 && Exists();) {
        left = std::max(0.0f, left - Clock::GetDeltaTime());
        // Counts back from the end: with the whole duration left this is the current angle, with
        // nothing left exactly the end. Clamping the time at 0 keeps a long frame from
        // overshooting.
        m_spinner->SetAngle(end - 0.5f * braking * left * left);
        co_yield engine::NextFrame();
    }
    co_yield engine::Seconds(0.5);
    if (!Exists())
        co_return;
    m_spinner->SetLightsAnimation(GachaSpinner::LightsAnimation::Flashing);
    for (float time = 0; time < m_centreTime && Exists();) {
        time = std::min(m_centreTime, time + Clock::GetDeltaTime());
        // Eases from 0 through 0.5 at half time to 1. A centre time of 0 skips the loop, and so
        // the division too.
        const float part = (1 - std::cos(std::numbers::pi_v<float> * time / m_centreTime)) / 2;
        m_spinner->SetAngle(rest + (centre - rest) * part);
        co_yield engine::NextFrame();
    }
    SaveEnergy(true);
    co_yield engine::Seconds(0.5);
    if (!Exists())
        co_return;
    // A respin turns on from here, so the angle has to match where the wheel now stands.
    m_angle = centre;
    AudioHandler::Play("ui_BRX_dailySpin_sequence_confetti");
    GeneralHelpers::Enable(m_spinnerRewardContainer.Get(), true);
    SendFade("SPINNER_FADE_OUT");
    // The reward is first hidden at once, so that its fade-in starts from nothing.
    SendFade("SPINNER_REWARD_FADE_OUT", true);
    SendFade("SPINNER_REWARD_FADE_IN");
}

void GachaSpinnerPopup::SaveEnergy(bool save) {
    // Messages go out only when the state changes, so the repeated calls from Halt, Cancel and
    // WhenDestroyed don't send a second restore.
    if (std::exchange(m_framerateLocked, !save) == !save)
        return;
    InstantMessageSystem::SendMessage(save ? AdjustQualitySettings::QUALITY_RESTORE_ENERGYSAVER_MESSAGE
                                           : AdjustQualitySettings::QUALITY_OVERRIDE_ENERGYSAVER_MESSAGE);
    InstantMessageSystem::SendMessage(save ? CameraStopper::RENDER_RESUME_MESSAGE : CameraStopper::RENDER_PAUSE_MESSAGE);
}

// Freezes the shown balances, since the prize is booked while the wheel still turns and a rising
// counter would give it away.
void GachaSpinnerPopup::HoldCurrency(bool hold) {
    if (std::exchange(m_holdingCurrency, hold) == hold)
        return;
    CurrencyRenderer::HoldAtCurrent(CurrencyType::Coins, hold);
    CurrencyRenderer::HoldAtCurrent(CurrencyType::Diamonds, hold);
}

void GachaSpinnerPopup::ApplySpinnerTransaction() {
    if (Exists())
        HoldCurrency(true);
    // The product is taken out as it is handed over, so neither GiveWithoutShow nor a respin can
    // release it again.
    if (GiveSpin(*m_spinnerTransaction, std::exchange(m_iapProduct, {})))
        InstantMessageSystem::SendMessage(SPIN_COMPLETE_MESSAGE);
}

// ---- The reward

void GachaSpinnerPopup::SetupUpgradeAndReward() {
    const size_t segment = size_t(m_spinnerTransaction->spinnerSegment);
    const GachaSpinnerSegment& won = m_spinnerDefinition->Segments[segment];
    // A money spin never upgrades its segment. For the others the wheel prepares the new look now,
    // and Collect shows it.
    m_pendingUpgrade = GetPayment() != Payment::Money && m_spinner->SetupUpgrade(m_offer, *m_spinnerDefinition, segment);

    GachaCard::Item item{
        .m_itemID = won.GetItem(), .m_amount = m_spinnerDefinition->GetLevel(m_offer, segment).Amount, .m_convertedFrom = {}};
    const std::vector<InventoryItem>& lines = m_spinnerTransaction->items;
    const auto line = std::ranges::find_if(lines, [](const InventoryItem& each) { return each.counter.Count() > 0; });
    // What the transaction really gives replaces the wheel's own item and amount, for instance
    // when an owned prize was converted. A box keeps its own entry.
    if (line != lines.end() && !won.IsBox()) {
        item.m_itemID = line->id;
        item.m_amount = int32_t(line->counter.Count());
        const size_t index = size_t(line - lines.begin());
        // convertedFrom runs parallel to items but may be shorter; a missing entry means that
        // nothing was converted.
        if (index < m_spinnerTransaction->convertedFrom.size())
            item.m_convertedFrom = m_spinnerTransaction->convertedFrom[index];
    }
    m_isDuplicate = !item.m_convertedFrom.empty();
    const WheelArt art(*m_spinner, won);
    // A respin comes through here again, and the card of the first spin must not stay beside the
    // new one.
    if (m_rewardVisualObject)
        engine::Destroy(m_rewardVisualObject.Get());
    engine::SceneObject& object = m_cardTemplate->Instantiate(m_cardRewardRoot.Get());
    auto* const card = object.GetComponent<GachaCard>();
    card->SetupGeneric(item, art);
    m_rewardVisualObject = &object;
    m_rewardVisuals = engine::Ref(card);
    GeneralHelpers::Enable(m_cardRewardRoot.Get(), true);
    if (m_isDuplicate && m_floatyReward)
        m_floatyReward->Setup(item.m_itemID, item.m_amount, art, true);
    GeneralHelpers::EnableObject(m_floatyReward.Get(), false);
}

void GachaSpinnerPopup::RewardAdButtonPressed() {
    EnableButtons(false);
    AdvertManager::ShowReward(AdPlacementType::FreeGacha, Bind<&GachaSpinnerPopup::DoubleReward>(this),
                              Bind<&GachaSpinnerPopup::RewardCollectButtonPressed>(this));
}

void GachaSpinnerPopup::DoubleReward() {
    // The shown amount doubles only if the second giving worked. Either way the reward is
    // collected afterwards.
    if (GiveSpinAgain(*m_spinnerTransaction) && m_rewardVisuals)
        m_rewardVisuals->Spinner_DoubleReward();
    RewardCollectButtonPressed();
}

void GachaSpinnerPopup::RewardCollectButtonPressed() {
    AudioHandler::Play("ui_BRX_button_dailySpin_collect");
    EnableButtons(false);
    Start(Collect());
}

engine::Routine GachaSpinnerPopup::Collect() {
    // A duplicate swaps its card for the floating reward, which then does the collecting.
    // Otherwise the card itself does.
    if (m_isDuplicate && m_floatyReward) {
        if (m_rewardVisualObject)
            engine::Destroy(m_rewardVisualObject.Get());
        GeneralHelpers::Enable(m_cardRewardRoot.Get(), false);
        m_floatyReward->GetObject().SetActive(true);
        m_rewardVisuals = m_floatyReward;
    }
    if (m_rewardVisuals)
        co_yield m_rewardVisuals->Spinner_CollectRewards();
    if (!Exists())
        co_return;
    SendFade("SPINNER_REWARD_FADE_OUT");
    // The purchase is reported before the upgrade is shown, so closing during that animation
    // doesn't turn it into a cancelled one.
    Report(m_offer.VideoAd ? PurchaseResult::WatchedAd : PurchaseResult::Success);
    if (!m_pendingUpgrade || !m_spinner) {
        Finish();
        co_return;
    }
    SendFade("SPINNER_FADE_IN");
    co_yield engine::Seconds(0.25);
    AudioHandler::Play("ui_BRX_dailySpin_sequence_rewardUpgrade");
    if (m_spinner)
        m_spinner->PerformUpgrade();
    co_yield engine::Seconds(m_upgradeTime);
    if (!Exists())
        co_return;
    // With an upgrade the popup stays open under its hint, and the Finish action closes it later.
    EnableButtons(true);
    GeneralHelpers::Enable(m_upgradeHintContainer.Get(), true);
    SendFade("SPINNER_HINT_FADE_OUT", true);
    SendFade("SPINNER_HINT_FADE_IN");
}

// ---- Another try for an advert: the first reward goes back.

void GachaSpinnerPopup::RespinButtonPressed() {
    Start(SpinAgain());
}

engine::Routine GachaSpinnerPopup::SpinAgain() {
    EnableButtons(false);
    GeneralHelpers::EnableObject(m_respinButton.Get(), false);
    SendFade("SPINNER_REWARD_FADE_OUT");
    SendFade("SPINNER_FADE_IN");
    AudioHandler::Play("ui_BRX_dailySpin_sequence_start");
    const auto result = std::make_shared<std::optional<Transaction>>();
    const SpinRequest request{"Respin", TransactionEnvironment::DailyGiftRespin, true};
    co_yield TurnDuring(Start(RequestSpin(m_offer, *m_spinnerDefinition, request, result)));
    if (!Exists())
        co_return;
    // UseTransaction overwrites the stored transaction, but the first one is still needed to take
    // its prize back.
    const Transaction first = *m_spinnerTransaction;
    if (!*result || !UseTransaction(std::move(**result))) {
        Report(m_offer.VideoAd ? PurchaseResult::WatchedAd : PurchaseResult::Success); // the first reward stays
        Finish();
        co_return;
    }
    // The advert is shown only once a new result is there, so a failed request costs the player
    // neither an advert nor the first reward.
    co_yield WatchAdvert(AdPlacementType::Respin);
    // The old prize goes before the new one comes, and both steps run even if the popup has gone
    // by now, so the swap isn't left half done.
    TakeSpinBack(first);
    ApplySpinnerTransaction();
    if (!Exists())
        co_return;
    SetupUpgradeAndReward();
    co_yield Halt();
    if (Exists())
        EnableButtons(true);
}

// ---- The end

void GachaSpinnerPopup::Report(PurchaseResult result) {
    // The callback leaves the member before it is called, so it gets one result only, even if the
    // call leads back here.
    std::exchange(m_result, {})(result);
}

void GachaSpinnerPopup::Finish() {
    HoldCurrency(false);
    // Needs a stored transaction, so this can only run after a spin was accepted.
    const GachaSpinnerSegment& won = m_spinnerDefinition->Segments[size_t(m_spinnerTransaction->spinnerSegment)];
    if (won.IsBox())
        OpenWonBox(won.GachaBox);
    else if (m_rewardVisualObject && !m_isDuplicate)
        m_rewardVisualObject->GetComponent<GachaCard>()->FlyHome();
    Popup::Close();
    const bool isDailyGift = m_offer.ClientInfo.OfferType == ShopOfferType::DailyGift && GetPayment() != Payment::Money;
    ShopManager* const shop = isDailyGift && !won.IsBox() ? ShopManager::Instance() : nullptr; // a box asks when it closes
    if (shop)
        shop->CheckAndShowNotificationPermissionPopup();
}

// What the player has got already comes out of it now.
void GachaSpinnerPopup::OpenWonBox(const std::string& box) {
    GachaController* const boxes = GachaController::Instance();
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    if (boxes && art)
        boxes->StartRoutine(boxes->TriggerGacha(*m_spinnerTransaction, m_spinnerTransaction->AnalyticsInfo.currentEnvironment,
                                                false, art->GetBoxType(box)));
}

void GachaSpinnerPopup::Cancel() {
    StopLoopSound();
    SaveEnergy(true);
    HoldCurrency(false);
    Popup::Close();
    Report(PurchaseResult::Cancelled);
}

// A spin that is paid for can't be left: the wheel stops, and the player sees what he has got.
void GachaSpinnerPopup::CloseButtonPressed() {
    // Until the stop no prize has been given, so an unpaid spin can simply be dropped.
    if (m_iapProduct.empty() && !m_stopPressed)
        Cancel();
    else
        m_stopPressed = true;
}

// The back key closes the chances, and the wheel only as long as its close button is there.
void GachaSpinnerPopup::Close() {
    if (m_oddsPopup && m_oddsPopup->GetObject().IsActiveSelf())
        m_oddsPopup->StartRoutine(m_oddsPopup->CloseAnimation());
    // Opening the chances hid the close button, so one press of the key doesn't close both popups.
    if (IsCloseButtonShown())
        CloseButtonPressed();
}

} // namespace game
