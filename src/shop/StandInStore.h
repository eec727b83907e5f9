// A store without money, for playing and testing at the desk. It behaves like a real one: it asks the player, it can be slow or
// say no, it remembers what was paid for in a file of its own, and hands that out until the game has confirmed it.
#pragma once
#include "engine/core/Routine.h"
#include "shop/Store.h"

#include <map>

namespace game {

class Popup;

// What it sells: content/data/StandInPrices.json.
struct StandInPrices {
    struct Product {
        static void Describe(engine::Describer<Product>& type);
        int32_t m_cents = 0;
        std::string m_name;
    };
    static void Describe(engine::Describer<StandInPrices>& type);
    static const Product* Find(std::string_view productID); // or none

    std::map<std::string, Product, std::less<>> m_products;
};

class StandInStore final : public engine::Object, public Store {
public:
    // How the next payments go. The preference "TestStore" holds the name.
    enum class Manner {
        Quick,
        Slow,
        Declined,
        Pending,     // paid somewhere else later: delivered at the next start
        Interrupted, // paid, but the answer gets lost: the same
    };

    void Initialise(const StoreListener& listener, const IAPCatalogue& products) override;
    std::optional<StoreProduct> FindProduct(std::string_view productID) const override;
    void Buy(const std::string& productID) override;
    void Confirm(const StorePurchase& purchase) override;

    // Whether it asks before it takes nothing. Tests answer yes at once.
    bool asksPlayer = true;

    // What a real store keeps on its servers.
    struct Ledger {
        struct Entry {
            static void Describe(engine::Describer<Entry>& type);
            std::string productID;
            std::string receipt;
        };
        static void Describe(engine::Describer<Ledger>& type);
        int32_t lastNumber = 0;
        std::vector<Entry> unconfirmed;
    };

private:
    void PayPressed(Popup& question, const std::string& productID);
    void CallOff(Popup& question, const std::string& productID);
    void Pay(const std::string& productID);
    engine::Routine Answer(std::string productID);
    void WriteLedger() const;

    StoreListener m_listener;
    std::vector<std::string> m_products;
    Ledger m_ledger;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::StandInStore::Manner> {
    static constexpr EnumerationValue values[] = {{"Quick", 0}, {"Slow", 1}, {"Declined", 2}, {"Pending", 3}, {"Interrupted", 4}};
};
