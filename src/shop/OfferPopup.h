// A popup that knows how to sell one kind of offer: a box, a prize wheel.
#pragma once
#include "player/PurchaseResult.h"
#include "ui/Popup.h"

#include <string_view>
#include <vector>

namespace game {

struct GachaSummaryItem;
struct ShopOfferInstance;

class OfferPopup : public Popup {
public:
    static void Describe(engine::Describer<OfferPopup>& type) { type.Base<Popup>(); }

    // Before it is shown. Who sells by himself calls back once: when the player has what he paid for, or when he leaves.
    virtual void Setup(const ShopOfferInstance& /*offer*/, const PurchaseCallback& /*whenDone*/) {}
    // Only to look at what a box holds.
    virtual void SetupPreview(std::string_view /*title*/, const std::vector<GachaSummaryItem>& /*lines*/,
                              std::string_view /*gachaID*/) {}
    // For the prizes of a cup.
    virtual void SetTournamentStyle() {}
};

} // namespace game
