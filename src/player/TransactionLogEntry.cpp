/*
 * Gives a logged transaction its saved form and reports it to analytics. For saving, parts with a
 * structure of their own become named children, and the remaining members follow through Describe;
 * ReadXml sorts the children by name, so their order in the file doesn't matter. For analytics,
 * SendAnalytic builds an economy event from the entry and the player's place in the diary and
 * hands it to InventoryServices.
 */
#include "player/TransactionLogEntry.h"

#include "engine/core/Log.h"
#include "framework/ParseEnum.h"
#include "player/InventoryServices.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

namespace {

// Sorts an item by its id: "booster_x" becomes a "booster", "lives" stays "lives", and whatever
// has no case of its own is reported as "wardrobe". A new kind of item, such as tickets, therefore
// lands there until it gets a case.
EconomyEvent::Product MakeProduct(const std::string& id, int64_t amount) {
    if (id == "diamonds")
        return {id, "PREMIUM", amount, true};
    if (id == "coins" || id == "stars")
        return {id, "GRIND", amount, true};
    return {id, id.starts_with("booster_") ? "booster" : id == "lives" ? "lives" : "wardrobe", amount, false};
}

EconomyEvent MakeEconomyEvent(const TransactionLogEntry& entry) {
    constexpr size_t kLongestId = 72;
    EconomyEvent event;
    event.transactionName = GetEnumName(entry.type);
    // Shortens the id in the event alone; the entry keeps the full one.
    event.transactionId = entry.id.substr(0, kLongestId);
    event.productId = entry.shopOfferInstanceID;
    int64_t starChange = 0;
    for (const InventoryItem& item : entry.items) {
        if (item.id == "stars")
            starChange = item.counter.Count();
        // A line may go into both lists: one that gained 5 and spent 2 is reported as 5 received
        // and 2 spent, not as 3. Amounts of zero or less are left out.
        if (item.counter.gained > 0)
            event.received.push_back(MakeProduct(item.id, item.counter.gained));
        if (item.counter.spent > 0)
            event.spent.push_back(MakeProduct(item.id, item.counter.spent));
    }
    if (entry.AnalyticsInfo.currentEnvironment != TransactionEnvironment::Unknown)
        event.parameters.emplace_back("currentEnvironment", GetEnumName(entry.AnalyticsInfo.currentEnvironment));
    // Without a position the event goes out lacking these three parameters. For the level: after a
    // win with 5 levels completed and one star gained, 5 - 1 + 1 gives 5, the level just won. With
    // 5 completed and no change of stars the result is 6, the level that comes next.
    if (const std::optional<DiaryPosition> position = InventoryServices::Get().GetDiaryPosition()) {
        event.parameters.emplace_back("chapter", position->chapter);
        event.parameters.emplace_back("userDay", position->day);
        // The star of a level that was just won is counted already, but its event still belongs to that level.
        event.parameters.emplace_back("levelInChapter", int32_t(position->completedLevelsInChapter - starChange + 1));
    }
    return event;
}

} // namespace

// The counter's amounts are written flat beside the id. Saved tournament scores use this form too,
// for their refundable items.
void WriteInventoryItem(XmlWriterNode node, const InventoryItem& item) {
    node.AddSaveDataValueString("id", item.id, false);
    node.AddSaveDataValueLong("gained", item.counter.gained);
    node.AddSaveDataValueLong("spent", item.counter.spent);
    node.AddSaveDataValueLong("purchased", item.counter.purchased);
    node.AddSaveDataValueString("diaryRewardType", item.diaryRewardType, true);
}

bool ReadInventoryItem(XmlReaderNode node, InventoryItem& item) {
    item.id = node.GetFirstChild("id").GetSaveDataValueString();
    item.counter.gained = node.GetFirstChild("gained").GetSaveDataValueLong();
    item.counter.spent = node.GetFirstChild("spent").GetSaveDataValueLong();
    item.counter.purchased = node.GetFirstChild("purchased").GetSaveDataValueLong();
    item.diaryRewardType = node.GetFirstChild("diaryRewardType").GetSaveDataValueString();
    // Without an id a line can't be assigned to an item, so it is reported as unreadable, although
    // its other members have been filled.
    return !item.id.empty();
}

void TransactionLogEntry::Describe(engine::Describer<TransactionLogEntry>& type) {
    type.Base<Transaction>()
        .Field<&TransactionLogEntry::UTCLocal>("UTCLocal")
        .Field<&TransactionLogEntry::UTCServer>("UTCServer")
        .Field<&TransactionLogEntry::appVersion>("appVersion")
        .Field<&TransactionLogEntry::catalogueVersion>("catalogueVersion")
        .Field<&TransactionLogEntry::match3SettingsVersion>("match3SettingsVersion");
}

void TransactionLogEntry::SendAnalytic() const {
    // Building the event is inside the try as well, so a failure while asking for the diary
    // position can't reach the caller either.
    try {
        InventoryServices::Get().RecordEconomyEvent(MakeEconomyEvent(*this));
    } catch (...) {
        engine::LogCurrentException("reporting a transaction");
    }
}

void TransactionLogEntry::WriteXml(XmlWriterNode node) const {
    node.AddList("Items", items, WriteInventoryItem);
    node.AddSimpleList("Chests", chests);
    node.AddSimpleList("Scenery", scenery);
    if (levelScore)
        levelScore->SerialiseXml(node.AddChild("LevelScore"));
    node.AddSaveDataFromObjectMembers(*this);
}

std::shared_ptr<const TransactionLogEntry> TransactionLogEntry::ReadXml(XmlReaderNode node) {
    // Both arguments are placeholders. The type is replaced when its child is read; the
    // environment is not saved and stays Unknown. The entry can be changed only here, since
    // callers receive a pointer to const.
    const auto entry =
        std::make_shared<TransactionLogEntry>(Transaction(TransactionType::DevCheat, TransactionEnvironment::Unknown));
    // The four names must match those in WriteXml. Other children are taken for plain members of
    // the entry.
    for (const XmlReaderNode child : node) {
        const std::string_view name = child.GetName();
        if (name == "Items")
            child.ReadList(entry->items, ReadInventoryItem);
        else if (name == "Chests")
            child.ReadSimpleList(entry->chests);
        else if (name == "Scenery")
            child.ReadSimpleList(entry->scenery);
        else if (name == "LevelScore")
            entry->levelScore.emplace().DeserialiseXml(child);
        else
            child.SetObjectMemberFromSaveData(*entry);
    }
    return entry;
}

} // namespace game
