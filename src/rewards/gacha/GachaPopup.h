// What a prize box holds, before it is bought or won.
#pragma once
#include "rewards/gacha/GachaSummaryItem.h"
#include "ui/Popup.h"

#include <vector>

namespace game {

struct ShopOfferInstance;

class GachaPopup final : public Popup {
public:
    static void Describe(engine::Describer<GachaPopup>& type);

    // Before it is shown: with the price and the contents of an offer, or only to look at.
    void Setup(const ShopOfferInstance& offer);
    void SetupPreview(std::string_view title, const std::vector<GachaSummaryItem>& lines, std::string_view gachaID);
};

} // namespace game
