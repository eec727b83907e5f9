#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace game {

// How a box is to be opened.
struct OpenGachaParams {
    std::string Gacha;
    std::string Source; // what it is opened for
    std::string ShopOfferInstanceID;
    std::string DailyRewardID;
    int32_t Coins = 0;
    std::vector<std::string> ItemsReceivedFromGacha; // filled in once it is open; not sent
};

} // namespace game
