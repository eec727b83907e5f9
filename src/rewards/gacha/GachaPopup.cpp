#include "rewards/gacha/GachaPopup.h"

namespace game {

void GachaPopup::Describe(engine::Describer<GachaPopup>& type) {
    type.Base<Popup>();
}

void GachaPopup::Setup(const ShopOfferInstance&) {}
void GachaPopup::SetupPreview(std::string_view, const std::vector<GachaSummaryItem>&, std::string_view) {}

} // namespace game
