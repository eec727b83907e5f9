/*
 * Plays a store in which nothing is really paid. Buy puts a question to the player or goes
 * straight on to Pay, and the routine Answer waits, picks the outcome by the preferred manner and
 * tells the listener. A paid purchase is written to the ledger file before the listener hears of
 * it, and stays there until Confirm strikes it out, so it survives the end of the game. Initialise
 * has to come first: it sets the listener, the products and the ledger that the other methods use,
 * and hands out again what was left unconfirmed.
 */
#include "shop/StandInStore.h"

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/data/Translations.h"
#include "framework/CoroutineUtils.h"
#include "framework/FileUtil.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>
#include <fmt/format.h>
#include <unicode/numberformatter.h>

namespace game {

using engine::Bind;

namespace {

constexpr std::string_view kMannerPreference = "TestStore";

// A missing or unknown name counts as Quick. Answer asks anew for each payment, so a changed
// preference works from the next one on.
StandInStore::Manner GetManner() {
    return FindEnum<StandInStore::Manner>(engine::Preferences::GetText(kMannerPreference)).value_or(StandInStore::Manner::Quick);
}

std::filesystem::path GetLedgerFile() {
    return engine::Folders::GetPersistent() / "TestStore.json";
}

// As the player's country writes it: "€2.99", "2,99 €".
std::string WritePrice(int32_t cents) {
    // The currency is always the euro; the language decides only how it is written. 299 cents go
    // in as 2.99.
    UErrorCode error = U_ZERO_ERROR;
    std::string text;
    icu::number::NumberFormatter::withLocale(icu::Locale(engine::Translations::GetLanguage().code.c_str()))
        .unit(icu::CurrencyUnit(u"EUR", error))
        .formatDouble(cents / 100.0, error)
        .toString(error)
        .toUTF8String(text);
    return text;
}

// The document is JSON inside JSON: "Payload" is a string that holds an object, and its "json" is
// again a string with the order in it. A reader has to parse three times to get to "orderId".
StorePurchase MakePurchase(const StandInStore::Ledger::Entry& entry) {
    engine::Json data = engine::Json::Object();
    data.Set("orderId", entry.receipt);
    engine::Json payload = engine::Json::Object();
    payload.Set("json", data.Write());
    payload.Set("signature", "test");
    engine::Json document = engine::Json::Object();
    document.Set("Payload", payload.Write());
    return {entry.productID, entry.receipt, document.Write()};
}

bool IsForSale(const IAPCatalogue::IAP& product) {
    return std::ranges::any_of(product.StoreIDs,
                               [](const auto& store) { return store.Appstore == "google" || store.Appstore == "amazon"; });
}

} // namespace

void StandInPrices::Product::Describe(engine::Describer<Product>& type) {
    type.Field<&Product::m_cents>("m_cents").Field<&Product::m_name>("m_name");
}
void StandInPrices::Describe(engine::Describer<StandInPrices>& type) {
    type.Field<&StandInPrices::m_products>("m_products");
}
// The table is fetched at the first call and kept. The pointer leads into that table, so the
// caller doesn't own it.
const StandInPrices::Product* StandInPrices::Find(std::string_view productID) {
    static const engine::Asset<StandInPrices> prices("StandInPrices");
    const auto found = prices->m_products.find(productID);
    return found == prices->m_products.end() ? nullptr : &found->second;
}
void StandInStore::Ledger::Entry::Describe(engine::Describer<Entry>& type) {
    type.Field<&Entry::productID>("productID").Field<&Entry::receipt>("receipt");
}
void StandInStore::Ledger::Describe(engine::Describer<Ledger>& type) {
    type.Field<&Ledger::lastNumber>("lastNumber").Field<&Ledger::unconfirmed>("unconfirmed");
}

void StandInStore::Initialise(const StoreListener& listener, const IAPCatalogue& products) {
    m_listener = listener;
    m_products.clear();
    for (const IAPCatalogue::IAP& product : products.IAPs)
        if (IsForSale(product))
            m_products.push_back(product.GameID);
    // Emptied first, so that a missing file means a fresh ledger and not the one from an earlier
    // call.
    m_ledger = {};
    if (std::filesystem::exists(GetLedgerFile()))
        FileUtil::ReadJSONFile(GetLedgerFile(), m_ledger);
    m_listener.initialised(true);
    // Runs over a copy, since a listener may call Confirm from inside the call, and that removes
    // entries from the ledger's own list.
    for (const Ledger::Entry& entry : std::vector(m_ledger.unconfirmed))
        m_listener.purchased(MakePurchase(entry));
}

std::optional<StoreProduct> StandInStore::FindProduct(std::string_view productID) const {
    const StandInPrices::Product* const product = StandInPrices::Find(productID);
    // A product needs both a price in the table and a place in the catalogue's list for sale.
    if (!product || std::ranges::find(m_products, productID) == m_products.end())
        return std::nullopt;
    constexpr int64_t kMillionthsOfACent = 10'000;
    // 299 cents become 2'990'000 millionths of a euro. The 64-bit factor keeps the product from
    // overflowing 32 bits.
    return StoreProduct{WritePrice(product->m_cents), product->m_cents * kMillionthsOfACent, "EUR"};
}

void StandInStore::Buy(const std::string& productID) {
    if (!asksPlayer)
        return Pay(productID);
    PopupManager::ShowSpinner(false); // a real store lies above the game, this one in it
    // Counts on a product that FindProduct knows. StorePurchases::PurchaseItem looks it up before
    // it buys.
    const std::string price = FindProduct(productID)->localisedPriceText;
    SimplePopupCreator question;
    question.SetupPopup("<TEST_STORE_TITLE>", "<TEST_STORE_TEXT>");
    question.SetVariables({{"ITEM", {StandInPrices::Find(productID)->m_name}}, {"AMOUNT", {price}}});
    question.AddButtons({{"<TEST_STORE_PAY>", true, Bind<&StandInStore::PayPressed>(this, productID)}});
    question.SetPlayerClosedCallback(Bind<&StandInStore::CallOff>(this, productID));
    question.CreatePopup();
}

void StandInStore::PayPressed(Popup&, const std::string& productID) {
    PopupManager::ShowSpinner(true);
    Pay(productID);
}

void StandInStore::CallOff(Popup&, const std::string& productID) {
    m_listener.failed(productID, PurchaseFailureReason::UserCancelled);
}

void StandInStore::Pay(const std::string& productID) {
    OffNodeCoroutine::Instance()->StartRoutine(Answer(productID));
}

// Takes the id by value, because the routine goes on after the caller's string may be gone.
engine::Routine StandInStore::Answer(std::string productID) {
    const Manner manner = GetManner();
    co_yield engine::Seconds(manner == Manner::Slow ? 8 : 0.6);
    if (manner == Manner::Declined) {
        m_listener.failed(productID, PurchaseFailureReason::PaymentDeclined);
        co_return;
    }
    // The number is raised before use and saved with the ledger, so it goes on counting after a
    // restart: a last number of 4 gives a receipt that ends in "-5".
    const Ledger::Entry paid{productID, fmt::format("TEST-{}-{}", TimeUtil::GetUnixTimestampNow(), ++m_ledger.lastNumber)};
    m_ledger.unconfirmed.push_back(paid);
    WriteLedger();
    // In both of these cases the entry is already in the ledger although a failure is reported.
    // The next Initialise delivers it.
    if (manner == Manner::Pending)
        m_listener.failed(productID, PurchaseFailureReason::ExistingPurchasePending);
    else if (manner == Manner::Interrupted)
        m_listener.failed(productID, PurchaseFailureReason::Unknown);
    else
        m_listener.purchased(MakePurchase(paid));
}

void StandInStore::Confirm(const StorePurchase& purchase) {
    // The receipt alone decides. One that isn't in the ledger removes nothing.
    std::erase_if(m_ledger.unconfirmed, [&](const Ledger::Entry& entry) { return entry.receipt == purchase.receipt; });
    WriteLedger();
}

void StandInStore::WriteLedger() const {
    FileUtil::WriteJSONFile(GetLedgerFile(), m_ledger);
}

} // namespace game
