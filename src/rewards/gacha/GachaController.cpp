/*
 * Takes a prize box from the request to its cards on the screen, and doubles its content after an
 * advert. The box is opened by the backend or, for a game without one, on the device; both ways
 * end in the TriggerGacha that takes a transaction. That one applies the transaction and saves the
 * profile before anything is shown, so the reward does not depend on the show. The counters of
 * coins and diamonds stand still from before the applying until FinishGacha. The transaction waits
 * in m_cachedTransaction for an advert and moves to m_doubledTransaction while one runs.
 */
#include "rewards/gacha/GachaController.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "engine/canvas/Image.h"
#include "engine/display/Camera.h"
#include "engine/display/RenderQuality.h"
#include "engine/display/RenderTexture.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/recommendation/BoughtItems.h"
#include "framework/BundleFiles.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaFlow.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "rewards/gacha/GachaRewardText.h"
#include "services/AdvertManager.h"
#include "shop/CurrencyRenderer.h"
#include "shop/ShopManager.h"
#include "ui/NetworkErrorPopup.h"

namespace game {

using engine::Bind;

namespace {

constexpr std::string_view kFreeBoxOffer = "freeGiftBox1Offer"; // an advert doubles it
constexpr double kClosedCheckInterval = 0.1;

GachaController::BoxType FindBoxType(std::string_view gachaId) {
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    return art ? art->GetBoxType(gachaId) : GachaController::BoxType::Common;
}

void ShowOfflinePopup() {
    SimplePopupCreator popup;
    popup.SetupPopupForType("<SHOP_OFFLINE_TITLE>", "<SHOP_OFFLINE_MESSAGE>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddOKButton();
    popup.CreatePopup();
}

} // namespace

void GachaController::Describe(engine::Describer<GachaController>& type) {
    type.Base<BoxOpener>()
        .Field<&GachaController::m_gachaFlow>("m_gachaFlow")
        .Field<&GachaController::m_gachaPopup>("m_gachaPopup")
        .Field<&GachaController::m_gacha3DRoot>("m_gacha3DRoot")
        .Field<&GachaController::m_backgroudImage>("m_backgroudImage")
        .Field<&GachaController::m_characterCamera>("m_characterCamera")
        .Action("OpenBox", &GachaController::OpenBox)
        .Action("SpinWheel", &GachaController::SpinWheel)
        .Action("WatchAdForDoubleReward", &GachaController::WatchAdForDoubleReward);
}

// Lets the counters go if the controller disappears in the middle of an opening; otherwise they
// would stay held.
void GachaController::WhenDestroyed() {
    HoldCurrency(false);
}

engine::Routine GachaController::TriggerGacha(OpenGachaParams params, TransactionEnvironment environment,
                                              GachaSuccessCallback onSuccess) {
    BrixoOstrelManager* const backend = BrixoOstrelManager::Instance();
    if (!backend)
        co_return;
    if (OstrelSettings::Get().URL.empty()) { // a game without a backend opens all its boxes itself
        co_yield TriggerOfflineGacha(std::move(params), environment, onSuccess);
        co_return;
    }
    PopupManager::ShowSpinner(true);
    const Patience patience;
    // Shared, so that the result outlives whichever of the two, this routine or the backend's,
    // ends first.
    const auto flush = std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>();
    // What the player did on the device goes to the server before the box is asked for. If that
    // fails, no box is opened at all.
    co_yield backend->FlushToServer(flush, patience);
    if (!flush->Success) {
        PopupManager::ShowSpinner(false);
        ShowOfflinePopup();
        co_return;
    }
    const auto output = std::make_shared<OpenGachaOutput>();
    co_yield backend->OpenGacha(GetCurrentBundleVersion("Economy"), params, output, patience);
    PopupManager::ShowSpinner(false);
    // There is no transaction if the request failed, if the answer carries none, or if it cannot
    // be turned into one. All three end in the same popup.
    auto transaction = output->m_requestOutcome.IsSuccess() && output->m_response.Transaction
                           ? Transaction::FromBackend(*output->m_response.Transaction, environment)
                           : std::nullopt;
    if (!transaction) {
        SimplePopupCreator popup;
        SetupNetworkErrorPopup(popup, output->m_requestOutcome);
        popup.CreatePopup();
        PlayerManager::SavePlayerProfile();
        co_return;
    }
    // Needs params.Gacha, so it comes before the next line moves params away.
    const BoxType boxType = FindBoxType(params.Gacha);
    const Success success = MakeSuccess(std::move(params), *transaction, onSuccess);
    co_yield TriggerGacha(std::move(*transaction), environment, true, boxType,
                          Bind<&GachaController::ReportSuccess>(this, success));
}

// Also the way of OpenBox, even in a game with a backend. A box that gives nothing ends here
// without a popup, and the callback is not called.
engine::Routine GachaController::TriggerOfflineGacha(OpenGachaParams params, TransactionEnvironment environment,
                                                     GachaSuccessCallback onSuccess) {
    GachaOfflineManager* const boxes = GachaOfflineManager::Instance();
    auto transaction = boxes ? boxes->OpenGacha(params.Gacha, environment) : std::nullopt;
    PopupManager::ShowSpinner(false);
    if (!transaction)
        co_return;
    const BoxType boxType = FindBoxType(params.Gacha);
    // Set before the show, since ShowOpening recognises the free box by it.
    transaction->shopOfferInstanceID = params.ShopOfferInstanceID;
    // Read now, because params is moved away in the next line.
    const int32_t price = params.Coins;
    // The list of received items is made before the price joins the transaction; otherwise the
    // coins paid would be reported as received.
    const Success success = MakeSuccess(std::move(params), *transaction, onSuccess);
    // The price is a line with nothing gained and the coins spent, so reward and payment are
    // applied together. ExtractGachaItems leaves it out of the cards.
    if (price > 0)
        transaction->items.emplace_back(PlayerProfile::ms_SoftCurrencyID, 0, price);
    co_yield TriggerGacha(std::move(*transaction), environment, true, boxType,
                          Bind<&GachaController::ReportSuccess>(this, success));
}

engine::Routine GachaController::OpenBox(std::string gachaId) {
    // The action may come before the profile is loaded, so it looks again each frame until there
    // is one.
    while (!PlayerManager::CurrentProfile())
        co_yield engine::NextFrame();
    OpenGachaParams params;
    params.Gacha = std::move(gachaId);
    co_yield TriggerOfflineGacha(std::move(params), TransactionEnvironment::Unknown);
}

// Wraps the wheel in an offer with a single item, since the purchase popup takes only offers.
// Without a shop nothing happens.
void GachaController::SpinWheel(std::string wheelId) {
    ShopOfferInstance offer;
    offer.Items.push_back({.Type = "GachaSpinner", .ID = std::move(wheelId), .Tags = {}});
    offer.BaseCost.Type = offer.InstanceCost.Type = "Currency";
    if (ShopManager* const shop = ShopManager::Instance())
        shop->OpenGachaSpinnerPurchasePopup(offer);
}

// Keeps the parameters, now with the ids received, and the callback together on the heap, so that
// the delegate bound to them can be called after this routine's own variables are gone. An id that
// stands on two lines is listed twice.
GachaController::Success GachaController::MakeSuccess(OpenGachaParams params, const Transaction& transaction,
                                                      const GachaSuccessCallback& callback) {
    for (const InventoryItem& line : transaction.items)
        params.ItemsReceivedFromGacha.push_back(line.id);
    return std::make_shared<const std::pair<OpenGachaParams, GachaSuccessCallback>>(std::move(params), callback);
}
void GachaController::ReportSuccess(const Success& success) {
    success->second(success->first);
}

// The transaction comes by value because the routine goes on over many frames, while the caller
// has given its own away.
engine::Routine GachaController::TriggerGacha(Transaction transaction, TransactionEnvironment environment, bool needsApply,
                                              BoxType boxType, engine::Delegate<> onApplied) {
    // Remembered for two later steps: FinishGacha checks it for a daily gift, and the doubled
    // reward is booked under it.
    m_lastTriggeredGachaEnvironment = environment;
    // Held before the applying; otherwise the counters would jump to the new sum before the player
    // has seen a card.
    HoldCurrency(true);
    if (needsApply && !Apply(transaction)) {
        HoldCurrency(false);
        co_return;
    }
    // Comes right after a successful applying, so the callback does not wait for the player to
    // close the box.
    if (needsApply)
        onApplied();
    // Copied after Apply, which writes the id that the doubled transaction is named after.
    m_cachedTransaction = transaction;
    co_yield ShowOpening(transaction, boxType);
}

// Returns false, and changes nothing in the transaction, if there is no profile or the inventory
// gives back no id.
bool GachaController::Apply(Transaction& transaction) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const auto id = profile ? profile->Inventory.ApplyTransaction2(transaction) : std::nullopt;
    if (!id)
        return false;
    transaction.id = *id; // an advert that doubles it names it
    profile->Inventory.UnseeItems(transaction);
    for (const InventoryItem& line : transaction.items)
        AddBoughtItemToRecommend(*profile, line.id);
    // Saved before the show begins, so a game closed in the middle of it keeps the reward.
    PlayerManager::SavePlayerProfile();
    return true;
}

engine::Routine GachaController::ShowOpening(const Transaction& transaction, BoxType boxType) {
    // Without its scene parts there is nothing to show. The reward is applied already, so only the
    // cleaning up is left, above all releasing the counters.
    if (!m_gachaFlow || !m_gacha3DRoot) {
        FinishGacha();
        co_return;
    }
    // Taken before the popup and the box are switched on, so that neither gets into the picture.
    CaptureCameraView();
    m_isActive = true;
    GeneralHelpers::Enable(m_gachaPopup.Get(), true);
    m_gacha3DRoot->SetActive(true);
    m_gachaFlow->SetupGacha(ExtractGachaItems(transaction), transaction.shopOfferInstanceID == kFreeBoxOffer, boxType);
    InstantMessageSystem::SendMessage(GachaDisableFrontEnd::START_KEY);
    // The show is over when the root is switched off, which FinishGacha does, or when it is gone.
    // A look ten times a second is enough for that.
    while (m_gacha3DRoot && m_gacha3DRoot->IsActiveSelf())
        co_yield engine::Seconds(kClosedCheckInterval);
    if (m_backgroudImage)
        m_backgroudImage->SetTexture({}); // the still is large
    m_isActive = false;
}

// The menu stands still behind the box.
void GachaController::CaptureCameraView() {
    // Looked for once and then kept. The main camera serves only when no object has the tag; a
    // tagged object without a camera leaves none, and then no picture is taken.
    if (!m_characterCamera) {
        const engine::SceneObject* const tagged = engine::FindObjectByTag("CharacterCamera");
        m_characterCamera = tagged ? tagged->GetComponent<engine::Camera>() : engine::Camera::GetMain();
    }
    if (!m_characterCamera || !m_backgroudImage)
        return;
    const engine::Asset<engine::Texture> target = m_characterCamera->GetTarget();
    // Read while the camera still has its own target; with the still as target the size could be
    // that of the still.
    const engine::Rect size = m_characterCamera->GetPixelRect();
    const float scale = engine::RenderQuality::GetRenderScale(); // as sharp as it was until now
    // A view of 1080 by 1920 at a render scale of 0.75 gives a still of 810 by 1440.
    const engine::Asset<engine::Texture> still(
        std::make_shared<engine::RenderTexture>(int(size.width * scale), int(size.height * scale)));
    m_characterCamera->SetTarget(still);
    m_characterCamera->Draw();
    // Without this the camera would go on drawing into the still and no longer to where it drew
    // before.
    m_characterCamera->SetTarget(target);
    m_backgroudImage->SetTexture(still);
    engine::RectTransform& picture = m_backgroudImage->GetRect();
    // The height stays and the width follows: at a height of 1000, a view of 1080 by 1920 gives
    // 562.5.
    picture.SetSizeDelta({picture.GetHeight() * size.width / size.height, picture.GetHeight()}); // the shape of the screen
}

void GachaController::HoldCurrency(bool hold) {
    // Only a change reaches the renderer. FinishGacha and WhenDestroyed may therefore both
    // release, and a second hold does not need a second release.
    if (std::exchange(m_holdingCurrency, hold) == hold)
        return;
    CurrencyRenderer::HoldAtCurrent(CurrencyType::Coins, hold);
    CurrencyRenderer::HoldAtCurrent(CurrencyType::Diamonds, hold);
}

void GachaController::FinishGacha() {
    // This ends the waiting loop in ShowOpening.
    GeneralHelpers::Enable(m_gacha3DRoot.Get(), false);
    InstantMessageSystem::SendMessage(GachaDisableFrontEnd::END_KEY);
    HoldCurrency(false);
    const bool wasDailyGift = m_lastTriggeredGachaEnvironment == TransactionEnvironment::DailyGiftAdvert ||
                              m_lastTriggeredGachaEnvironment == TransactionEnvironment::DailyGiftFree;
    if (ShopManager* const shop = wasDailyGift ? ShopManager::Instance() : nullptr)
        shop->CheckAndShowNotificationPermissionPopup();
    // From here on no advert can be started for this box. One that runs already is not touched, as
    // its transaction lies in m_doubledTransaction.
    m_cachedTransaction.reset();
    InstantMessageSystem::SendMessage(CatalogueManager::UNLOCKS_CHANGED);
}

void GachaController::WatchAdForDoubleReward() {
    if (!m_cachedTransaction)
        return;
    // Moved, not copied: a second tap finds m_cachedTransaction empty and does nothing, so the box
    // cannot be doubled twice.
    m_doubledTransaction = std::exchange(m_cachedTransaction, std::nullopt);
    AdvertManager::ShowReward(AdPlacementType::DoubleGachaRewards, Bind<&GachaController::DoubleGachaRewards>(this),
                              Bind<&GachaController::AdvertFailed>(this));
}

// He may try again as long as he sees the box.
void GachaController::AdvertFailed() {
    // The check for an empty m_cachedTransaction protects a box opened in the meantime, whose
    // transaction must not be replaced by the old one.
    if (m_isActive && !m_cachedTransaction)
        m_cachedTransaction = m_doubledTransaction;
    m_doubledTransaction.reset();
}

// The player may have left the box while the advert ran: he has earned it all the same.
void GachaController::DoubleGachaRewards() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!m_doubledTransaction || !profile)
        return;
    Transaction transaction(TransactionType::DoubleGachaAd, m_lastTriggeredGachaEnvironment);
    // Made from the id of the first transaction: "abc" becomes "abcGachaDouble", which ties the
    // second reward to the first.
    transaction.id = m_doubledTransaction->id + "GachaDouble";
    // Only the items are taken over, not convertedFrom. A duplicate that became 50 coins simply
    // gives another 50 coins.
    transaction.items = m_doubledTransaction->items;
    // Cleared before the applying, so a second call for the same advert stops at the check above.
    m_doubledTransaction.reset();
    // The applying stands first in the condition and so happens whether or not the box is still
    // open; the other two decide only whether the cards show the doubling.
    if (profile->Inventory.ApplyTransaction(transaction) && m_isActive && m_gachaFlow)
        m_gachaFlow->DoubleRewards();
}

// Makes the cards in the order of the lines. Lines with something spent, trophies and dance stars
// get no card.
std::vector<GachaCard::Item> GachaController::ExtractGachaItems(const Transaction& transaction) {
    std::vector<GachaCard::Item> items;
    for (size_t i = 0; i < transaction.items.size(); ++i) {
        const InventoryItem& line = transaction.items[i];
        if (line.counter.spent > 0 || line.id == PlayerProfile::ms_trophy || line.id == PlayerProfile::ms_DanceProgressStars)
            continue;
        GachaCard::Item item{.m_type = GachaItemType(line.id),
                             .m_itemID = line.id,
                             .m_amount = int32_t(line.counter.gained),
                             .m_convertedFrom = {}};
        // convertedFrom runs parallel to items but may be shorter. A missing or empty entry means
        // that the line was not converted. With three items and the entries "", "hat", only the
        // second card is a duplicate.
        if (i < transaction.convertedFrom.size() && !transaction.convertedFrom[i].empty()) {
            item.m_convertedFrom = transaction.convertedFrom[i];
            item.m_convertedFromType = GachaItemType(item.m_convertedFrom);
        }
        items.push_back(std::move(item));
    }
    return items;
}

// The order decides: currencies first, then boosters, then the catalogue. Whatever none of them
// knows, or when there is no catalogue, counts as an accessory.
GachaCard::Type GachaController::GachaItemType(std::string_view itemID) {
    if (itemID == PlayerProfile::ms_SoftCurrencyID || itemID == PlayerProfile::ms_HardCurrencyID ||
        itemID == PlayerProfile::ms_tournamentTickets)
        return GachaCard::Type::Currency;
    if (OffBoardBoosterInfo::Instance().GetInfo(itemID))
        return GachaCard::Type::Booster;
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    const CatalogueItem* const item = catalogue ? catalogue->GetCatalogueManager().m_catalogueData.Find(itemID) : nullptr;
    return item && item->m_itemType == ItemType::Outfit ? GachaCard::Type::Outfit : GachaCard::Type::Accessory;
}

// Adds one line to the reward for a text that PickGachaItem turns into an id. Without a profile or
// a catalogue the reward stays as it was.
void GachaController::AddGachaReward(Transaction& reward, std::string_view rewardText, int amount) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    if (!profile || !handler)
        return;
    const CatalogueManager& catalogue = handler->GetCatalogueManager();
    std::string id = PickGachaItem(rewardText, catalogue, profile->IsFemale);
    // Looked up only if the player owns it, so a null item covers both what he does not own and
    // what is not in the catalogue, such as a currency.
    const CatalogueItem* const item = profile->CheckIfOwnItem(id) ? catalogue.m_catalogueData.Find(id) : nullptr;
    // An owned item without a price has no worth to convert, so it is added as it is.
    if (!item || item->m_cost <= 0) {
        reward.items.emplace_back(id, amount);
        return;
    }
    const int64_t percentage = Match3Settings::Instance().GachaDuplicateCatalogueItemCurrencyConversionPercentage;
    // Filled up with empty entries first, so that the id gets the same index as the line added
    // below. With two items and no entries it grows to two, and both the id and the coins land at
    // index 2. After adding the line, the size would be one too large.
    reward.convertedFrom.resize(reward.items.size());
    reward.convertedFrom.push_back(std::move(id));
    // The amount asked for does not count here. At 20 percent a price of 250 gives 50 coins; a
    // price of 3 gives 60 / 100, which is 0 in whole numbers, and is raised to 1.
    reward.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, std::max<int64_t>(1, percentage * item->m_cost / 100));
}

} // namespace game
