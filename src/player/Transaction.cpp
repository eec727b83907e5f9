/*
 * Builds transactions from the backend's answers and does the arithmetic of item counters.
 * FromBackend reads the type first, fills absent fields with defaults, then converts the score,
 * items, scenery and chests in turn. An unknown name of a type, rarity or state drops the whole
 * transaction, so a caller gets all of it or none.
 */
#include "player/Transaction.h"

#include "engine/core/Log.h"
#include "framework/ParseEnum.h"
#include "player/InventoryModels.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

// Adds as unsigned because overflow of signed integers is undefined in C++, whereas unsigned sums
// wrap. The largest int64_t plus 1 gives the smallest one.
int64_t Sum(int64_t a, int64_t b) {
    return int64_t(uint64_t(a) + uint64_t(b));
}
// Wraps in the same way as Sum, so subtracting a counter that was added before restores the old
// value even if the sum had overflowed.
int64_t Difference(int64_t a, int64_t b) {
    return int64_t(uint64_t(a) - uint64_t(b));
}

// Fails for a text that is no member's name.
template <class E>
bool ReadName(const std::optional<std::string>& name, E& value) {
    // An absent name is looked up as empty text, and so fails like an unknown one.
    const std::optional<E> found = FindEnum<E>(name.value_or(""));
    value = found.value_or(value);
    if (!found)
        engine::LogError(fmt::format("The backend sent the unknown {} \"{}\"", engine::NameOf<E>(), name.value_or("")));
    return found.has_value();
}

// The rarity is read before the state, and an unknown rarity ends the test, so one log line
// appears even if both are unknown. An absent slot or opening time keeps the default of
// GachaChest.
std::optional<GachaChest> ReadChest(const rest::InventoryChest& input) {
    GachaChest chest;
    if (!ReadName(input.Type, chest.m_rarity) || !ReadName(input.State, chest.m_state))
        return std::nullopt;
    chest.m_id = input.Id.value_or("");
    chest.m_slot = input.Slot.value_or(chest.m_slot);
    chest.m_openTime = input.OpeningTime.value_or(chest.m_openTime);
    return chest;
}

SavedLevelScores::LevelScoreWithIDAndMetadata ReadLevelScore(const rest::LevelScore& input) {
    SavedLevelScores::LevelScoreWithIDAndMetadata score;
    score.Level = input.Level.value_or("");
    score.Score = input.Score.value_or(0);
    score.Stars = input.Stars.value_or(0);
    if (input.Meta)
        for (const rest::KvPair& pair : *input.Meta)
            score.Metadata.push_back({pair.Key.value_or(""), pair.Val.value_or("")});
    return score;
}

} // namespace

// The quoted names are the ones in saved chests. A member may be renamed in the code, but a
// changed text would no longer match logs already written.
void GachaChest::Describe(engine::Describer<GachaChest>& type) {
    type.Field<&GachaChest::m_id>("m_id")
        .Field<&GachaChest::m_rarity>("m_rarity")
        .Field<&GachaChest::m_state>("m_state")
        .Field<&GachaChest::m_openTime>("m_openTime")
        .Field<&GachaChest::m_slot>("m_slot");
}

void InventoryCounter::Describe(engine::Describer<InventoryCounter>& type) {
    type.Field<&InventoryCounter::gained>("gained").Field<&InventoryCounter::spent>("spent").Field<&InventoryCounter::purchased>(
        "purchased");
}

// The three amounts are added separately and not netted, so the history of gains and spending
// survives; Count makes the difference when it is asked for.
InventoryCounter& InventoryCounter::operator+=(const InventoryCounter& other) {
    gained = Sum(gained, other.gained);
    spent = Sum(spent, other.spent);
    purchased = Sum(purchased, other.purchased);
    return *this;
}

InventoryCounter& InventoryCounter::operator-=(const InventoryCounter& other) {
    gained = Difference(gained, other.gained);
    spent = Difference(spent, other.spent);
    purchased = Difference(purchased, other.purchased);
    return *this;
}

// What is missing here has a form of its own in the log, or is not saved.
void Transaction::Describe(engine::Describer<Transaction>& type) {
    // TransactionLogEntry::WriteXml writes the items, chests, scenery and level score. The
    // environment and convertedFrom are not written, so an entry that was read back has Unknown
    // and an empty list there.
    type.Field<&Transaction::type>("type")
        .Field<&Transaction::id>("id")
        .Field<&Transaction::shopOfferInstanceID>("shopOfferInstanceID")
        .Field<&Transaction::spinnerSegment>("spinnerSegment")
        .Field<&Transaction::diaryDate>("diaryDate")
        .Field<&Transaction::diaryDay>("diaryDay")
        .Field<&Transaction::diaryTask>("diaryTask")
        .Field<&Transaction::diaryRewardType>("diaryRewardType")
        .Field<&Transaction::diaryVersion>("diaryVersion")
        .Field<&Transaction::didWatchAd>("didWatchAd")
        .Field<&Transaction::tournamentID>("tournamentID");
}

std::optional<Transaction> Transaction::FromBackend(const rest::InventoryTransactionInput& input,
                                                    TransactionEnvironment environment) {
    // DevCheat only fills the constructor's argument: the next step replaces it or gives up.
    Transaction transaction(TransactionType::DevCheat, environment);
    if (!ReadName(input.Type, transaction.type))
        return std::nullopt;
    transaction.id = input.Id.value_or("");
    transaction.shopOfferInstanceID = input.ShopOfferInstanceID.value_or("");
    transaction.tournamentID = input.TournamentID.value_or("");
    transaction.spinnerSegment = input.SpinnerSegment.value_or(0);
    transaction.convertedFrom = input.ConvertedFrom.value_or(std::vector<std::string>());
    if (input.LevelScore)
        transaction.levelScore = ReadLevelScore(*input.LevelScore);
    // The lines keep the backend's order, which matters because several checks in the transaction
    // rules look at the first or the last line.
    if (input.Items)
        for (const rest::InventoryItem& item : *input.Items)
            transaction.items.emplace_back(item.Id.value_or(""), item.Gained.value_or(0), item.Spent.value_or(0),
                                           item.Purchased.value_or(0));
    if (input.Scenery)
        for (const rest::InventoryScenery& choice : *input.Scenery)
            transaction.scenery.push_back({choice.Id.value_or(""), choice.Val.value_or("")});
    if (input.Chests)
        for (const rest::InventoryChest& each : *input.Chests) {
            std::optional<GachaChest> chest = ReadChest(each);
            // Giving up here also discards the items and scenery read so far, so a reward can't
            // arrive without its chest.
            if (!chest)
                return std::nullopt;
            transaction.chests.push_back(std::move(*chest));
        }
    return transaction;
}

bool Transaction::IsEmpty() const {
    // Looks at whether lines exist, not at their amounts: an item that gains 0 and spends 0 still
    // makes the transaction non-empty. A diary day counts as a change by itself.
    return items.empty() && chests.empty() && scenery.empty() && !levelScore && diaryDay.empty();
}

const InventoryItem* Transaction::Find(std::string_view itemId) const {
    const auto found = std::find_if(items.begin(), items.end(), [&](const InventoryItem& item) { return item.id == itemId; });
    // Points into items, so the result is valid only until that vector is changed or destroyed.
    return found == items.end() ? nullptr : &*found;
}

} // namespace game
