// What a prize wheel holds: a file of "gachaspinners/" in the content bundle "Economy".
#pragma once
#include "engine/core/Type.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game {

struct ShopOfferInstance;
struct Transaction;

struct GachaSpinnerLevel {
    static void Describe(engine::Describer<GachaSpinnerLevel>& type);

    int32_t Amount = 0;
    int32_t Weight = 0;
};

struct GachaSpinnerSegment {
    static void Describe(engine::Describer<GachaSpinnerSegment>& type);
    const std::string& GetItem() const { return Items.front(); }
    bool IsBox() const { return GetItem() == "gacha"; }
    // "1,000"; endless hearts are given by the minute: "15 min".
    std::string DescribeAmount(int32_t amount) const;

    std::vector<std::string> Items; // the first one counts: an inventory id, or "gacha" for a box
    std::string GachaBox;
    std::vector<GachaSpinnerLevel> Levels; // who wins it may find it better the next time
    std::string Icon;                      // in place of the item's own picture
};

struct GachaSpinnerDefinition {
    static void Describe(engine::Describer<GachaSpinnerDefinition>& type);

    // The wheel of an offer. None when its file is missing, or when a segment has no item or no level.
    static std::optional<GachaSpinnerDefinition> Load(const ShopOfferInstance& offer);
    // As far as the offer says; beyond a segment's levels its last one.
    size_t GetLevelIndex(const ShopOfferInstance& offer, size_t segment) const;
    const GachaSpinnerLevel& GetLevel(const ShopOfferInstance& offer, size_t segment) const {
        return Segments[segment].Levels[GetLevelIndex(offer, segment)];
    }
    // Decides by itself where the wheel stops, and adds the prize to the transaction. False for a wheel without weights.
    bool Spin(const ShopOfferInstance& offer, Transaction& transaction) const;

    std::string ID;
    std::vector<GachaSpinnerSegment> Segments;
};

} // namespace game
