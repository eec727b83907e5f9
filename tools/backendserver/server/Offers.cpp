/*
 * Builds a player's shop from Shop.json and hands out what a prize box or a turn of a wheel gives.
 * GetShopOffers picks the day's deals and turns the offers into the form that the game reads.
 * OpenGacha and SpinGacha hold the request against the offer it names, build a transaction and
 * pass it to Grant, which adds the price and answers. The player's balance doesn't change on this
 * path: it changes when the game sends the transaction back with its inventory.
 */
#include "ServerCalls.h"
#include "backend/OstrelID.h"
#include "engine/core/Random.h"
#include "engine/data/Files.h"

#include <algorithm>
#include <fmt/format.h>

namespace server {

using engine::Json;

namespace {

constexpr int64_t kDay = 24 * 60 * 60;

// Keeps an absent number apart from 0. MakeOffer passes the gap on to the game.
std::optional<int32_t> ReadNumber(const Json& json) {
    return json.IsNumber() ? std::optional(int32_t(json.GetInteger())) : std::nullopt;
}

rest::ShopOfferCost ReadCost(const Json& json) {
    rest::ShopOfferCost cost;
    cost.Type = json["Type"].GetText();
    cost.Diamonds = ReadNumber(json["Diamonds"]);
    cost.Coins = ReadNumber(json["Coins"]);
    cost.Discount = ReadNumber(json["Discount"]);
    if (json["IAP"].IsText())
        cost.Iap = json["IAP"].GetText();
    return cost;
}

// Both kinds begin their purchase count afresh every day. ChooseDeals picks among those marked
// DailyDeal alone, so a gift without that mark is offered every day.
bool IsDaily(const Json& offer) {
    constexpr int64_t kDailyGift = 1;
    return offer["DailyDeal"].GetBool() || offer["ClientInfo"]["OfferType"].GetInteger() == kDailyGift;
}

bool IsOwned(const Json& offer, const Player& player) {
    // The first item stands for the whole offer; at() throws if there is none. Ownership goes by
    // Gained, whatever has been spent since.
    const Json& item = offer["Items"].GetItems().at(0);
    const auto owned = player.items.find(item["ID"].GetText());
    return item["Type"].GetText() == "CatalogueItem" && owned != player.items.end() && owned->second.Gained.value_or(0) > 0;
}

// Those of today, where the offer comes back every day. A clock that was ahead has left some on days to come.
int32_t CountPurchases(const Json& offer, const Json& instance, const Player& player, int64_t startOfDay) {
    // Purchases are filed under the instance id that the game names in its transactions. What
    // Grant has answered but the game hasn't sent back yet doesn't count.
    const auto found = player.purchases.find(instance["OfferInstanceID"].GetText());
    const auto counts = [&](int64_t time) { return !IsDaily(offer) || (time >= startOfDay && time < startOfDay + kDay); };
    return found == player.purchases.end() ? 0 : int32_t(std::ranges::count_if(found->second, counts));
}

// The deals change every day, in an order of their own for each player. What was bought today stays among them.
std::vector<const Json*> ChooseDeals(const Json& shop, const Player& player, int64_t startOfDay) {
    // Within one time zone the starts of two days in a row lie kDay apart, so this number grows by
    // one each day and brings a new order.
    const int64_t day = startOfDay / kDay;
    std::vector<const Json*> deals;
    for (const Json& offer : shop["offers"].GetItems()) {
        const auto wasBought = [&](const Json& instance) { return CountPurchases(offer, instance, player, startOfDay) > 0; };
        if (offer["DailyDeal"].GetBool() &&
            (!IsOwned(offer, player) || std::ranges::any_of(offer["Instances"].GetItems(), wasBought)))
            deals.push_back(&offer);
    }
    // The hash serves as a shuffle that can be repeated: it depends on the day, the player and the
    // offer alone, so asking twice on one day gives the same order. As a deal bought today isn't
    // filtered out above, no other moves up into its place.
    std::ranges::sort(deals, {}, [&](const Json* offer) {
        return HashAsHex(fmt::format("{} {} {}", day, player.id, (*offer)["OfferID"].GetText()));
    });
    const auto& rules = shop["schedule"]["Rules"].GetItems();
    const int64_t count = rules.empty() ? 0 : rules[0]["ShopModifiers"]["NumDailyDeals"].GetInteger();
    // Taking the smaller number keeps resize from filling up with null pointers: a count of 6
    // leaves 6 of 12 deals, but 4 of 4. A negative count leaves none.
    deals.resize(std::min(deals.size(), size_t(std::max<int64_t>(count, 0))));
    return deals;
}

// The price is part of what the game then books.
void AddPrice(rest::InventoryTransactionInput& transaction, const Player& player, const char* currency, int32_t amount) {
    if (amount <= 0)
        return;
    // The balance is Gained less Spent: with 500 and 420 a price of 100 is refused, since 80 are
    // left. Without an entry there is nothing to pay with.
    const auto found = player.items.find(currency);
    if (found == player.items.end() || found->second.Gained.value_or(0) - found->second.Spent.value_or(0) < amount)
        throw Refusal{403, "the player can't pay"};
    // Items must hold a list by now. GrantBox refuses a box without one, and SpinGacha creates it
    // for a plain segment.
    transaction.Items->push_back({currency, 0, 0, amount, {}});
}

// The first item whose weights add up to more than chance took.
template <class GetWeight>
size_t Draw(size_t count, GetWeight&& getWeight) {
    double total = 0;
    for (size_t i = 0; i < count; ++i)
        total += getWeight(i);
    // With weights 1, 3 and 6 and a chance of 0.35, left begins at 3.5. The first weight leaves
    // 2.5, the second takes it below 0, so index 1 is drawn.
    double left = double(engine::RandomRange(0.0f, 1.0f)) * total;
    size_t drawn = 0;
    // The last item is never subtracted, so rounding can't lead past the end. Without items the
    // result is 0, and the caller's at() throws.
    while (drawn + 1 < count && (left -= getWeight(drawn)) > 0)
        ++drawn;
    return drawn;
}

} // namespace

// Reads the file anew at each call, so an edited one takes effect with the next request.
Json ReadSettings(const std::filesystem::path& file) {
    Json json;
    std::string error;
    if (!Json::Parse(engine::ReadFile(file).value_or(""), json, error))
        throw Refusal{500, "the server can't read " + file.filename().string()};
    return json;
}

// The offset is in minutes and is added to get local time. At time 100000 with an offset of 120,
// local time is 107200, which rounds down to 86400; taking the 7200 off again gives 79200, the
// local midnight on the server's clock.
int64_t Server::GetStartOfDay(const std::optional<int32_t>& timezoneOffset) const {
    const int64_t offset = int64_t(timezoneOffset.value_or(0)) * 60;
    return (GetTime() + offset) / kDay * kDay - offset;
}

rest::ShopOfferInstanceV2 Server::MakeOffer(const Json& offer, const Json& instance, const Player& player,
                                            int64_t startOfDay) const {
    rest::ShopOfferInstanceV2 result;
    result.OfferID = offer["OfferID"].GetText();
    result.OfferInstanceID = instance["OfferInstanceID"].GetText();
    result.DisplayPriority = ReadNumber(instance["DisplayPriority"]);
    result.VideoAd = false;
    result.BaseCost = ReadCost(offer["Cost"]);
    result.InstanceCost = ReadCost(instance["Cost"]);
    // The list has to exist before the loop fills it and before at(0) below looks at what the
    // offer is about.
    result.Items.emplace();
    for (const Json& item : offer["Items"].GetItems())
        result.Items->push_back({item["Type"].GetText(), item["ID"].GetText(), ReadNumber(item["Quantity"])});
    result.ExtraFree = ReadNumber(instance["ExtraFree"]);
    result.Popularity = ReadNumber(instance["Popularity"]);
    result.Value = ReadNumber(instance["Value"]);
    result.Consumable = true;
    result.ShopPriority = ReadNumber(instance["ShopPriority"]);
    result.PurchaseCount = CountPurchases(offer, instance, player, startOfDay);
    result.MaxPurchaseCount = ReadNumber(instance["MaxPurchases"]);
    result.ClientInfo = offer["ClientInfo"].Write();
    // The first item decides on the extras: a box gets a summary, and anything else gets the
    // levels of its segments if the player has a wheel of that id.
    if (const rest::ShopOfferItemV2& first = result.Items->at(0); first.Type == "Gacha")
        result.GachaSummary = m_settings.boxes.Describe(*first.Id, &player);
    else if (const auto wheel = player.wheels.find(*first.Id); wheel != player.wheels.end())
        result.SpinnerUpgrades = wheel->second;
    return result;
}

std::string Server::GetShopOffers(Call& call) {
    const auto input = call.Read<rest::GetShopOffersBodyV2>();
    const Json shop = ReadSettings(m_settings.economy / "Shop.json");
    const int64_t startOfDay = GetStartOfDay(input.TimezoneOffset);
    // The deals are pointers into shop, and the loop below recognises them by address. Both have
    // to use this one parsed copy, which must outlive them.
    const std::vector<const Json*> deals = ChooseDeals(shop, *call.player, startOfDay);
    // The game counts real seconds, so times of the server's calendar are converted before they go
    // out.
    const auto untilTomorrow = int32_t(ToClientSeconds(startOfDay + kDay - GetTime()));
    rest::GetShopOffersSuccessV2 reply{std::vector<rest::ShopOfferInstanceV2>(), untilTomorrow, untilTomorrow,
                                       int32_t(ToClientSeconds(kDay)), untilTomorrow};
    for (const Json& offer : shop["offers"].GetItems())
        if (!offer["DailyDeal"].GetBool() || Contains(deals, &offer))
            for (const Json& instance : offer["Instances"].GetItems())
                reply.Offers->push_back(MakeOffer(offer, instance, *call.player, startOfDay));
    return rest::WriteModel(reply);
}

rest::InventoryTransactionInput Server::GrantBox(const std::string& box, const Player& player) const {
    // A box that can't be opened and one that gives no list of items end in the same refusal, so
    // callers can rely on Items.
    std::optional<rest::InventoryTransactionInput> transaction = m_settings.boxes.Open(box, player);
    if (!transaction || !transaction->Items)
        throw Refusal{404, "no such box"};
    return std::move(*transaction);
}

// Nobody gets an offer more often than it is made, nor another box than the one in it.
void Server::CheckOffer(const Call& call, const rest::OpenGachaBody& input) const {
    if (input.OfferInstanceID.value_or("").empty() || input.Source == "Respin")
        return;
    const Json shop = ReadSettings(m_settings.economy / "Shop.json");
    for (const Json& offer : shop["offers"].GetItems())
        for (const Json& instance : offer["Instances"].GetItems()) {
            if (instance["OfferInstanceID"].GetText() != *input.OfferInstanceID)
                continue;
            // Made just as for the shop, so the purchase count follows the same rule for daily
            // offers.
            const auto made = MakeOffer(offer, instance, *call.player, GetStartOfDay(input.TimezoneOffset));
            if (made.Items->at(0).Id != input.Gacha)
                throw Refusal{403, "another box"};
            // An absent or zero MaxPurchases sets no limit. With 1, the first purchase passes and
            // the next is refused once the game has reported the first.
            if (made.MaxPurchaseCount.value_or(0) > 0 && made.PurchaseCount >= made.MaxPurchaseCount)
                throw Refusal{403, "the player has had it"};
            return;
        }
    throw Refusal{404, "no such offer"};
}

std::string Server::Grant(const Call& call, const rest::OpenGachaBody& input, rest::InventoryTransactionInput transaction,
                          std::string type) const {
    transaction.Type = std::move(type);
    // The id has to be set before lastSpin copies it. UseTransaction later compares the two to see
    // that the prize of this very turn was booked.
    transaction.Id = "x:" + game::OstrelID::Generate("prod").Encode();
    if (transaction.SpinnerSegment)
        call.player->lastSpin = {*transaction.Id, input.Gacha.value_or(""), *transaction.SpinnerSegment};
    transaction.ShopOfferInstanceID = input.OfferInstanceID;
    AddPrice(transaction, *call.player, "coins", input.Coins.value_or(0));
    AddPrice(transaction, *call.player, "diamonds", input.Diamonds.value_or(0));
    return rest::WriteModel(rest::OpenGachaSuccess{std::move(transaction)});
}

std::string Server::OpenGacha(Call& call) {
    const auto input = call.Read<rest::OpenGachaBody>();
    CheckOffer(call, input);
    return Grant(call, input, GrantBox(input.Gacha.value_or(""), *call.player), "Gacha");
}

std::string Server::SpinGacha(Call& call) {
    const auto input = call.Read<rest::OpenGachaBody>();
    CheckOffer(call, input);
    // Just the last part of the name counts, so "a/b" reads b.json in the folder of the wheels.
    const std::filesystem::path name = std::filesystem::path(input.Gacha.value_or("")).filename();
    const Json wheel = ReadSettings(m_settings.economy / "gachaspinners" / (name.string() + ".json"));
    const std::vector<Json>& segments = wheel["Segments"].GetItems();
    const std::vector<int32_t> upgrades = input.SpinnerUpgrades.value_or(std::vector<int32_t>());
    const auto getLevel = [&](size_t segment) -> const Json& {
        const std::vector<Json>& levels = segments.at(segment)["Levels"].GetItems();
        // A segment without an upgrade is at level 0, and one beyond the last level stays at the
        // last: with three levels an upgrade of 5 gives index 2. If there are no levels, at()
        // throws.
        const size_t wanted = segment < upgrades.size() ? size_t(std::max(upgrades[segment], 0)) : 0;
        return levels.at(std::min(wanted, levels.size() - 1));
    };
    // The weight is that of the segment's present level, so upgrades can shift the odds as well as
    // the amount.
    const size_t winner = Draw(segments.size(), [&](size_t segment) { return getLevel(segment)["Weight"].GetNumber(); });

    // A segment gives either what its box holds or, if it names none, its own items in the amount
    // of its level.
    const std::string& box = segments.at(winner)["GachaBox"].GetText();
    rest::InventoryTransactionInput transaction;
    if (!box.empty())
        transaction = GrantBox(box, *call.player);
    else
        transaction.Items.emplace();
    if (box.empty())
        for (const Json& item : segments[winner]["Items"].GetItems())
            transaction.Items->push_back({item.GetText(), getLevel(winner)["Amount"].GetInteger(), 0, 0, {}});
    // This is what makes Grant remember the turn; a box that is simply opened reaches it without a
    // segment unless Open has set one.
    transaction.SpinnerSegment = int32_t(winner);
    return Grant(call, input, std::move(transaction), "GachaSpinner");
}

} // namespace server
