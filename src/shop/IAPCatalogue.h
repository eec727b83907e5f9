// What the store sells for real money, and what is in it: "iaps.json" of the bundle "Economy".
#pragma once
#include "engine/core/Type.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

struct IAPCatalogue {
    static void Describe(engine::Describer<IAPCatalogue>& type);

    enum class ProductType : int32_t { Consumable, NonConsumable, Subscription };
    struct Item {
        static void Describe(engine::Describer<Item>& type);

        std::string Type; // as those of offers
        std::string ID;
        int32_t Quantity = 0;
    };
    struct StoreID {
        static void Describe(engine::Describer<StoreID>& type);

        std::string Appstore; // "google", "amazon", "apple" or "sandbox"
        std::string ID;
    };
    struct IAP {
        static void Describe(engine::Describer<IAP>& type);

        // How many diamonds or coins a pack of nothing else holds; 0 for any other product.
        int32_t IsAutoDiamondPack() const { return GetPackSize("diamonds"); }
        int32_t IsAutoCoinPack() const { return GetPackSize("coins"); }

        std::string GameID; // what the game calls it
        ProductType Type = ProductType::Consumable;
        std::vector<Item> Items;
        std::vector<StoreID> StoreIDs;

    private:
        int32_t GetPackSize(std::string_view currency) const;
    };

    // Read at first use. Without a good file there are no products.
    static const IAPCatalogue& Instance();
    // None for an unknown product.
    const IAP* Get(std::string_view gameID) const;

    std::vector<IAP> IAPs;
    std::string BundleVersion; // that it came from
};

} // namespace game

template <>
struct engine::EnumerationNames<game::IAPCatalogue::ProductType> {
    static constexpr EnumerationValue values[] = {{"Consumable", 0}, {"NonConsumable", 1}, {"Subscription", 2}};
};
