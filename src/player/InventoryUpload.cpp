/*
 * Builds the next message to the backend from the front of the transaction log, and leaves the log
 * as it is. PeekTransactionLog walks the entries in order and stops at the first that can't share
 * a message with those before it, because a message has room for one app version, one diary day
 * and one version of each bundle. The converters above it turn game types into message types,
 * mostly with null for what is empty.
 */
#include "framework/ParseEnum.h"
#include "player/Inventory.h"
#include "player/InventoryModels.h"

#include <algorithm>

namespace game {

namespace {

std::optional<std::string> NoneIfEmpty(const std::string& text) {
    return text.empty() ? std::nullopt : std::optional(text);
}

// Gives null for an empty list. The caller has to name To, which can't be deduced; the other two
// types are.
template <class To, class From, class Convert>
std::optional<std::vector<To>> ConvertList(const std::vector<From>& list, Convert&& convert) {
    if (list.empty())
        return std::nullopt;
    std::vector<To> result;
    result.reserve(list.size());
    for (const From& item : list)
        result.push_back(convert(item));
    return result;
}

// Counters of 0 go out as 0, not as null. The reward type stays null here because totals have
// none; ConvertLine adds it.
rest::InventoryItem ConvertCounter(std::string_view id, const InventoryCounter& counter) {
    rest::InventoryItem result;
    result.Id = id;
    result.Gained = counter.gained;
    result.Purchased = counter.purchased;
    result.Spent = counter.spent;
    return result;
}

rest::InventoryItem ConvertLine(const InventoryItem& item) {
    rest::InventoryItem result = ConvertCounter(item.id, item.counter);
    result.DiaryRewardType = NoneIfEmpty(item.diaryRewardType);
    return result;
}

// The values follow the member order of rest::InventoryChest. Type and state are both texts, so
// swapping them would still compile.
rest::InventoryChest ConvertChest(const GachaChest& chest) {
    return {chest.m_id, GetEnumName(chest.m_rarity), GetEnumName(chest.m_state), chest.m_slot, chest.m_openTime};
}

// Unlike the lists of an entry, the metadata is set even when there is none, and then goes out as
// an empty list.
rest::LevelScore ConvertScore(const SavedLevelScores::LevelScoreWithIDAndMetadata& score) {
    std::vector<rest::KvPair> metadata;
    for (const KvPair& pair : score.Metadata)
        metadata.push_back({pair.Key, pair.Val});
    return {score.Level, score.Score, score.Stars, std::move(metadata)};
}

rest::InventoryTransactionInput ConvertEntry(const TransactionLogEntry& entry) {
    rest::InventoryTransactionInput result;
    result.Type = GetEnumName(entry.type);
    result.Id = NoneIfEmpty(entry.id);
    result.ShopOfferInstanceID = NoneIfEmpty(entry.shopOfferInstanceID);
    // A server time of 0 means that none is known, so it goes as null. The device's time is sent
    // in any case.
    if (entry.UTCServer != 0)
        result.Time = entry.UTCServer;
    result.Ctime = entry.UTCLocal;
    result.Items = ConvertList<rest::InventoryItem>(entry.items, ConvertLine);
    result.Chests = ConvertList<rest::InventoryChest>(entry.chests, ConvertChest);
    result.Scenery = ConvertList<rest::InventoryScenery>(
        entry.scenery, [](const PlayerScenery& choice) { return rest::InventoryScenery{choice.id, choice.val}; });
    if (entry.levelScore)
        result.LevelScore = ConvertScore(*entry.levelScore);
    result.DiaryTask = NoneIfEmpty(entry.diaryTask);
    result.TournamentID = NoneIfEmpty(entry.tournamentID);
    return result;
}

// False when the bundle is there with another version. An empty version adds nothing.
bool AddBundleVersion(std::vector<rest::BundleAndVersion>& versions, std::string_view bundle, const std::string& version) {
    if (version.empty())
        return true;
    const auto found = std::find_if(versions.begin(), versions.end(),
                                    [&](const rest::BundleAndVersion& each) { return each.BundleName == bundle; });
    if (found != versions.end())
        return found->Version == version;
    versions.push_back({std::string(bundle), version});
    return true;
}

// False, and nothing added, when the entry was made with other content than those before it.
bool AddContentVersions(std::vector<rest::BundleAndVersion>& versions, const TransactionLogEntry& entry) {
    // The first bundle may be added before the second one clashes. If the list holds only
    // Match3Settings "3" and the entry has catalogue "5" and settings "4", Catalogue is appended,
    // the settings clash, and the list shrinks back to one.
    const size_t countBefore = versions.size();
    // Compared as text, "0.0.10" comes before "0.0.4" and so counts as two bundles. With one
    // bundle both versions share a name, so they must be equal unless one is empty.
    const bool isOneBundle = entry.appVersion > "0.0.4"; // as text: that is how the backend sees it
    if (AddBundleVersion(versions, isOneBundle ? "Economy" : "Catalogue", entry.catalogueVersion) &&
        AddBundleVersion(versions, isOneBundle ? "Economy" : "Match3Settings", entry.match3SettingsVersion))
        return true;
    versions.resize(countBefore);
    return false;
}

} // namespace

rest::SetInventoryInput Inventory::PeekTransactionLog(int32_t maxEntries) const {
    std::vector<rest::InventoryTransactionInput> log;
    std::vector<rest::BundleAndVersion> versions;
    const TransactionLogEntry* ofDiaryDay = nullptr; // the first entry that belongs to one
    for (const auto& entry : m_transactions) {
        // The signed comparison makes a negative maximum stop at once instead of turning into a
        // huge unsigned number.
        if (int64_t(log.size()) >= maxEntries || entry->appVersion != m_transactions.front()->appVersion)
            break;
        // Entries without a diary day fit into any stretch. Of the days "", "3", "", "4" the first
        // three can go together and the fourth has to wait.
        const bool hasDiaryDay = !entry->diaryDay.empty();
        if (hasDiaryDay && ofDiaryDay && entry->diaryDay != ofDiaryDay->diaryDay)
            break;
        if (!AddContentVersions(versions, *entry))
            break;
        // Comes after the version check, so that a refused entry doesn't leave its day in the
        // message.
        if (hasDiaryDay && !ofDiaryDay) {
            ofDiaryDay = entry.get();
            AddBundleVersion(versions, "_diaryday", entry->diaryVersion);
        }
        log.push_back(ConvertEntry(*entry));
    }

    rest::SetInventoryInput result;
    // Has to be worked out before the log is moved into the result further down.
    result.More = log.size() < m_transactions.size();
    if (!log.empty())
        result.AppVersion = m_transactions.front()->appVersion;
    if (ofDiaryDay) {
        result.DiaryDate = NoneIfEmpty(ofDiaryDay->diaryDate);
        result.DiaryDay = ofDiaryDay->diaryDay;
    }
    // The counters include every entry, so they fit the message only if no entry is left behind:
    // with 120 entries and a maximum of 50 they stay null. An empty inventory is sent as an empty
    // list.
    if (!*result.More) {
        result.Inventory.emplace();
        for (const auto& [id, counter] : m_inventory)
            result.Inventory->push_back(ConvertCounter(id, counter));
    }
    result.Log = std::move(log);
    result.BundleVersions = std::move(versions);
    return result;
}

} // namespace game
