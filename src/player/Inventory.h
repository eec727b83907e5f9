// All that the player has: one counter for each item id, from "coins" to a dress. Only transactions change it.
#pragma once
#include "player/TransactionLogEntry.h"

#include <map>
#include <set>

namespace game {

class PlayerProfile;

namespace rest {
struct InventoryItem;
struct SetInventoryInput;
} // namespace rest

class Inventory final : public IXmlUtilSerialisable {
public:
    // Sent without parameters after every change of the counters.
    static constexpr std::string_view INVENTORY_CHANGED = "InventoryChanged";
    // Sent by the results of a level once its stars are counted.
    static constexpr std::string_view STARS_UPDATED = "StarsUpdated";

    // All zero for an item that the player never had.
    InventoryCounter Get(std::string_view itemId) const;
    const std::map<std::string, InventoryCounter, std::less<>>& GetCounters() const { return m_inventory; }
    bool IsNewProfile() const { return m_inventory.empty(); }

    // Checks a transaction, applies and logs it, has the profile saved and tells analytics and the bus. A refused one changes
    // nothing, and the log says why.
    bool ApplyTransaction(const Transaction& transaction) { return ApplyTransaction2(transaction).has_value(); }
    // The same; the id under which it was logged, or none.
    std::optional<std::string> ApplyTransaction2(const Transaction& transaction);
    // Applies and logs one that is allowed, and tells nobody. For a copy of the player's profile, which is its owner.
    std::shared_ptr<const TransactionLogEntry> Book(PlayerProfile* owner, const Transaction& transaction);
    // Each line alone must be covered by what the player has, and the rule of its type must allow the transaction.
    bool ValidateTransaction(const Transaction& transaction) const { return FindRefusal(transaction).empty(); }

    // The transactions that the backend does not have yet, oldest first.
    const std::vector<std::shared_ptr<const TransactionLogEntry>>& GetTransactionLog() const { return m_transactions; }
    bool IsInTransactionLog(std::string_view id) const;
    int32_t TransactionLogLength() const { return int32_t(m_transactions.size()); }
    // True when transactions have waited long enough for their upload.
    bool AutoCloudSync() const;
    // The oldest entries that fit into one upload: they share the versions of app and content and the day of the diary.
    rest::SetInventoryInput PeekTransactionLog(int32_t maxEntries) const;
    // Forgets that many of the oldest entries, or of those that are no tasks of the diary. For when the backend has them.
    void PopTransactionLog(int32_t count, bool withTasks = true);
    // Forgets the diary's tasks in the log, and gives back what they cost. For when another save of the player's takes the place
    // of this one: who goes on with it has not done them, or has paid for them there.
    void TakeBackTasks();
    // Adds all results of levels once more, for a backend that may have lost them.
    void LogScores(const SavedLevelScores& scores);

    // Replaces all counters by the backend's. The pending transactions can be applied again on top: the diary's tasks, which may
    // be taken back, and what else is still allowed. The level scores of those go to the profile, if there is one.
    void SetInventory(PlayerProfile* profile, const std::vector<rest::InventoryItem>& items, bool applyPending);

    void UpdateCrashMetadata() const;

    // The items that the player has looked at; the others show as new.
    bool IsSeenItem(std::string_view itemId) const { return m_seenItems.contains(itemId); }
    void AddSeenItem(std::string_view itemId);
    void RemoveSeenItem(std::string_view itemId);
    bool AreAnySeenItems() const { return !m_seenItems.empty(); }
    // What the transaction brings shows as new again.
    void UnseeItems(const Transaction& transaction);

    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    // The environment scene that belongs to an outfit.
    std::map<std::string, std::string, std::less<>> OutfitEnvironments;

private:
    std::string FindRefusal(const Transaction& transaction) const; // empty when it is allowed
    void ApplyTransactionToInventory(PlayerProfile* profile, const Transaction& transaction);

    std::map<std::string, InventoryCounter, std::less<>> m_inventory;
    std::vector<std::shared_ptr<const TransactionLogEntry>> m_transactions;
    std::set<std::string, std::less<>> m_seenItems;
};

} // namespace game
