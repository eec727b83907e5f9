/*
 * Holds the player's counters and a log of the transactions that the backend still lacks. A
 * transaction is checked, added to the counters and logged; then the profile is saved and
 * listeners are told. Log entries go once the backend has them, and when its counters replace the
 * local ones, the entries still waiting can be applied on top. The counters thus already contain
 * what the log describes, and the two must be kept in step.
 */
#include "player/Inventory.h"

#include "engine/core/Log.h"
#include "engine/data/BuildFacts.h"
#include "framework/BundleFiles.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "player/InventoryModels.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "player/TransactionRules.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <algorithm>
#include <fmt/format.h>
#include <random>

namespace game {

namespace {

// Not from the game's source of chance: ids must stay different when a run repeats itself.
std::string MakeUniqueId() {
    std::random_device random;
    const uint32_t a = random(), b = random(), c = random(), d = random();
    // The digits follow the layout of a random UUID, version 4, after the "x:". The masks fix the
    // version and variant bits: with b = 0x12345678 the second and third groups are 1234 and 4678.
    return fmt::format("x:{:08x}-{:04x}-{:04x}-{:04x}-{:04x}{:08x}", a, b >> 16, (b & 0xfff) | 0x4000,
                       (c >> 16 & 0x3fff) | 0x8000, c & 0xffff, d);
}

std::shared_ptr<const TransactionLogEntry> MakeLogEntry(const Transaction& transaction) {
    const auto entry = std::make_shared<TransactionLogEntry>(transaction);
    entry->UTCLocal = TimeUtil::GetUnixTimestampNow();
    entry->appVersion = engine::BuildFacts::GetVersion();
    // An id that the transaction brings along is kept, so that it can be found again with
    // IsInTransactionLog.
    if (entry->id.empty())
        entry->id = MakeUniqueId();
    const bool isForMoves = entry->type == TransactionType::BuyMoves || entry->type == TransactionType::TournamentBuyMoves;
    (isForMoves ? entry->match3SettingsVersion : entry->catalogueVersion) = GetCurrentBundleVersion("Economy");
    return entry;
}

bool IsOfTask(const std::shared_ptr<const TransactionLogEntry>& entry) {
    return !entry->diaryTask.empty();
}

} // namespace

InventoryCounter Inventory::Get(std::string_view itemId) const {
    // Looks up without inserting, since even a zero counter would make IsNewProfile false.
    const auto found = m_inventory.find(itemId);
    return found == m_inventory.end() ? InventoryCounter() : found->second;
}

std::optional<std::string> Inventory::ApplyTransaction2(const Transaction& transaction) {
    // Refusals come before any change. Only counted types leave a warning; others are refused
    // silently.
    if (const std::string refusal = FindRefusal(transaction); !refusal.empty()) {
        if (IsCounted(transaction.type))
            engine::LogWarning(fmt::format("Refused the transaction {}: {}", GetEnumName(transaction.type), refusal));
        return std::nullopt;
    }
    PlayerManager* const manager = PlayerManager::Instance();
    const std::shared_ptr<const TransactionLogEntry> entry = Book(manager ? manager->GetPlayerProfile() : nullptr, transaction);
    if (manager)
        manager->ForgetPromise(transaction.type);
    PlayerManager::SavePlayerProfile();
    entry->SendAnalytic();
    UpdateCrashMetadata();
    // Sent after booking, so that whoever reacts already reads the new counters and finds the
    // entry in the log.
    InstantMessageSystem::SendMessage(INVENTORY_CHANGED);
    return entry->id;
}

std::shared_ptr<const TransactionLogEntry> Inventory::Book(PlayerProfile* owner, const Transaction& transaction) {
    // Nothing is checked here: the caller must have validated the transaction. Without an owner
    // the counters still change, but a level score is recorded only in the log.
    ApplyTransactionToInventory(owner, transaction);
    return m_transactions.emplace_back(MakeLogEntry(transaction));
}

std::string Inventory::FindRefusal(const Transaction& transaction) const {
    // Two phones may have spent the same coins: whoever owes some must be able to earn again.
    for (const InventoryItem& item : transaction.items)
        if (const int64_t count = Get(item.id).Count(); item.counter.spent > 0 && count < item.counter.spent)
            return fmt::format("it spends {} of \"{}\", and there are {}", item.counter.spent, item.id, count);
    return std::string(FindBrokenRule(transaction, *this));
}

void Inventory::ApplyTransactionToInventory(PlayerProfile* profile, const Transaction& transaction) {
    for (const InventoryItem& item : transaction.items)
        m_inventory[item.id] += item.counter;
    if (profile && transaction.levelScore)
        profile->LevelScores.UpdateScore(*transaction.levelScore);
}

bool Inventory::IsInTransactionLog(std::string_view id) const {
    return std::any_of(m_transactions.begin(), m_transactions.end(), [&](const auto& entry) { return entry->id == id; });
}

bool Inventory::AutoCloudSync() const {
    constexpr int64_t kLongestWait = 60; // of the oldest entry, in seconds
    constexpr int64_t kQuietTime = 10;   // since the newest one
    if (m_transactions.empty())
        return false;
    const int64_t now = TimeUtil::GetUnixTimestampNow();
    // Entries are appended as they are made, so the front is the oldest. One entry 5 seconds old
    // waits; with the oldest at 30 and the newest at 11 seconds the quiet time is over; under
    // steady play the upload is due once the oldest passes 60.
    return now - m_transactions.front()->UTCLocal > kLongestWait || now - m_transactions.back()->UTCLocal > kQuietTime;
}

void Inventory::PopTransactionLog(int32_t count, bool withTasks) {
    // The count goes down only for entries that qualify. With a count of 2, without tasks, a log
    // of task, A, B, C keeps the task and C. The counters stay as they are, since they include
    // these entries already.
    std::erase_if(m_transactions, [&](const auto& entry) { return (withTasks || !IsOfTask(entry)) && count-- > 0; });
    UpdateCrashMetadata();
}

void Inventory::TakeBackTasks() {
    // Must run before the entries are erased, as they alone know the amounts. Whole counters are
    // subtracted, so what a task brought is taken back along with its cost.
    for (const auto& entry : m_transactions)
        if (IsOfTask(entry))
            for (const InventoryItem& item : entry->items)
                m_inventory[item.id] -= item.counter;
    std::erase_if(m_transactions, IsOfTask);
}

void Inventory::LogScores(const SavedLevelScores& scores) {
    Transaction result(TransactionType::Match3CompleteReward, TransactionEnvironment::Match3Reward);
    for (const auto& [level, score] : scores.GetScores()) {
        // MakeLogEntry copies the transaction, so one object serves for all levels; emplace starts
        // a fresh score each time. Only the log grows, and the counters aren't touched.
        result.levelScore.emplace().Level = level;
        result.levelScore->Score = score.Score;
        result.levelScore->Stars = score.Stars;
        m_transactions.push_back(MakeLogEntry(result));
    }
}

void Inventory::SetInventory(PlayerProfile* profile, const std::vector<rest::InventoryItem>& items, bool applyPending) {
    m_inventory.clear();
    // A missing number counts as 0, and if an id comes twice, the last one wins.
    for (const rest::InventoryItem& item : items)
        m_inventory[item.Id.value_or("")] = {item.Gained.value_or(0), item.Spent.value_or(0), item.Purchased.value_or(0)};
    if (applyPending)
        for (const auto& entry : m_transactions)
            if (IsOfTask(entry) || ValidateTransaction(*entry))
                ApplyTransactionToInventory(profile, *entry);
    UpdateCrashMetadata();
    InstantMessageSystem::SendMessage(INVENTORY_CHANGED);
}

void Inventory::UpdateCrashMetadata() const {
    engine::CrashFacts::Set("stars", std::to_string(Get("stars").Count()));
    engine::CrashFacts::Set("transactions", std::to_string(m_transactions.size()));
    engine::CrashFacts::Set("lastTransaction", m_transactions.empty() ? std::string() : m_transactions.back()->id);
}

void Inventory::AddSeenItem(std::string_view itemId) {
    if (!itemId.empty())
        m_seenItems.emplace(itemId);
}

void Inventory::RemoveSeenItem(std::string_view itemId) {
    // Erased through the iterator, because std::set can erase by a string_view directly only from
    // C++23 on.
    if (const auto found = m_seenItems.find(itemId); found != m_seenItems.end())
        m_seenItems.erase(found);
}

void Inventory::UnseeItems(const Transaction& transaction) {
    for (const InventoryItem& item : transaction.items)
        if (item.counter.gained > 0)
            RemoveSeenItem(item.id);
}

void Inventory::SerialiseXml(XmlWriterNode node) const {
    // Counters and log are saved side by side, and reading applies no entry again, since the saved
    // counters already include them.
    node.AddSimpleDictionaryStringKey("Content", m_inventory);
    node.AddList("Transactions", m_transactions, [](XmlWriterNode item, const auto& entry) { entry->WriteXml(item); });
    node.AddUnorderedSetStringKey("SeenItems", m_seenItems);
    node.AddDictionaryStringKey("OutfitEnvironments", OutfitEnvironments,
                                [](XmlWriterNode item, const std::string& scene) { item.AddAttribute("value", scene); });
}

void Inventory::DeserialiseXml(XmlReaderNode node) {
    node.GetFirstChild("Content").ReadSimpleDictionaryStringKey(m_inventory);
    // The entries are read back as they were written, with the id and time they had, so waiting
    // times for the upload go on across a restart.
    node.GetFirstChild("Transactions").ReadList(m_transactions, [](XmlReaderNode item, auto& entry) {
        entry = TransactionLogEntry::ReadXml(item);
        return true;
    });
    node.GetFirstChild("SeenItems").ReadUnorderedSetStringKey(m_seenItems);
    node.GetFirstChild("OutfitEnvironments")
        .ReadDictionaryStringKey(OutfitEnvironments, [](XmlReaderNode item, std::string& scene) {
            scene = item.GetAttributeString("value");
            return true;
        });
}

} // namespace game
