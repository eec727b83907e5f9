// A transaction as the log keeps it: it never changes again.
#pragma once
#include "player/Transaction.h"

#include <memory>

namespace game {

class XmlReaderNode;
class XmlWriterNode;

// A line of a transaction in its saved form.
void WriteInventoryItem(XmlWriterNode node, const InventoryItem& item);
bool ReadInventoryItem(XmlReaderNode node, InventoryItem& item);

struct TransactionLogEntry : Transaction {
    static void Describe(engine::Describer<TransactionLogEntry>& type);

    explicit TransactionLogEntry(const Transaction& transaction) : Transaction(transaction) {}

    // Tells analytics. A service that fails is logged and otherwise ignored.
    void SendAnalytic() const;

    void WriteXml(XmlWriterNode node) const;
    // What can't be read keeps its default.
    static std::shared_ptr<const TransactionLogEntry> ReadXml(XmlReaderNode node);

    int64_t UTCLocal = 0;  // Unix seconds, by the clock of the device
    int64_t UTCServer = 0; // by that of the backend; 0: unknown
    std::string appVersion;
    // The version of the content that set the prices: of bought moves the second, of all else the first.
    std::string catalogueVersion;
    std::string match3SettingsVersion;
};

} // namespace game
