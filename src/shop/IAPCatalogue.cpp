/*
 * Reads the products sold for real money once, keeps them for the rest of the run and finds one by
 * the name the game gives it.
 */
#include "shop/IAPCatalogue.h"

#include "framework/JSONBundle.h"

#include <algorithm>

namespace game {

void IAPCatalogue::Item::Describe(engine::Describer<Item>& type) {
    type.Field<&Item::Type>("Type").Field<&Item::ID>("ID").Field<&Item::Quantity>("Quantity");
}
void IAPCatalogue::StoreID::Describe(engine::Describer<StoreID>& type) {
    type.Field<&StoreID::Appstore>("Appstore").Field<&StoreID::ID>("ID");
}
void IAPCatalogue::IAP::Describe(engine::Describer<IAP>& type) {
    type.Field<&IAP::GameID>("GameID").Field<&IAP::Type>("Type").Field<&IAP::Items>("Items").Field<&IAP::StoreIDs>("StoreIDs");
}
void IAPCatalogue::Describe(engine::Describer<IAPCatalogue>& type) {
    type.Field<&IAPCatalogue::IAPs>("IAPs");
}

int32_t IAPCatalogue::IAP::GetPackSize(std::string_view currency) const {
    // The size is checked first, so Items[0] exists when it is read. A single item "coins" with
    // Quantity 500 gives 500 for "coins" and 0 for "diamonds"; a second item makes both 0.
    return Items.size() == 1 && Items[0].ID == currency ? Items[0].Quantity : 0;
}

const IAPCatalogue& IAPCatalogue::Instance() {
    static const IAPCatalogue catalogue = [] {
        IAPCatalogue loaded;
        if (JSONBundle("Economy", "iaps.json").LoadBundle(loaded))
            loaded.BundleVersion = GetCurrentBundleVersion("Economy");
        return loaded;
    }();
    return catalogue;
}

const IAPCatalogue::IAP* IAPCatalogue::Get(std::string_view gameID) const {
    const auto found = std::ranges::find(IAPs, gameID, &IAP::GameID);
    // Points into IAPs, so it holds only while that vector stays unchanged.
    return found == IAPs.end() ? nullptr : &*found;
}

} // namespace game
