// Every booster that players own and take into levels, and those that dance steps fire: content/data/OffBoardBoosterInfo.json.
#pragma once
#include "engine/core/Asset.h"
#include "engine/display/Sprite.h"
#include "match3/rules/ComboOutcome.h"
#include "match3/rules/DressBoosterData.h"
#include "services/ActionPurchase.h"

#include <string>
#include <string_view>
#include <vector>

namespace game {

// Settings name them by number.
enum class OffBoardBoosterType : int32_t {
    None,
    Single,
    Row,
    Column,
    Shuffle,
    Dress,
    PartyPopper,
    Umbrella,
    SquareBomb,
    ColourBomb,
    CornerStripe,
    DoubleUmbrella,
};

struct OffBoardBoosterInfo {
    static void Describe(engine::Describer<OffBoardBoosterInfo>& type);

    struct BoosterInfo {
        static void Describe(engine::Describer<BoosterInfo>& type);

        OffBoardBoosterType m_boosterType = OffBoardBoosterType::None;
        std::string m_inventoryID;
        ActionPurchaseType m_purchaseType = ActionPurchaseType::None; // that buys it
        std::string m_title;                                          // terms without their brackets
        std::string m_description;
        std::string m_instructions; // while it waits for its target
        engine::Asset<engine::Sprite> m_sprite;
        engine::Asset<engine::Sprite> m_flatSprite;     // on the cover of a day's present; none: the same
        ComboOutcome m_outcome = ComboOutcome::Nothing; // on the board, when it is used from the bar
        int m_unlockLevel = 0;
        std::string m_sfxName; // when it fires; empty for none
    };

    // The game's own table.
    static const OffBoardBoosterInfo& Instance();
    // The first row that fits, or none.
    const BoosterInfo* GetInfo(OffBoardBoosterType type) const;
    const BoosterInfo* GetInfo(ActionPurchaseType purchase) const;
    const BoosterInfo* GetInfo(std::string_view inventoryID) const;
    const BoosterInfo* GetInfo(ComboOutcome outcome) const;
    // That a dance step or an outfit names, or none.
    const DressBoosterData* GetDressBoosterData(std::string_view name) const;

    std::vector<BoosterInfo> m_boosterInfo;
    std::vector<DressBoosterData> m_dressBoosterData;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::OffBoardBoosterType> {
    static constexpr EnumerationValue values[] = {
        {"None", 0},        {"Single", 1},   {"Row", 2},        {"Column", 3},     {"Shuffle", 4},       {"Dress", 5},
        {"PartyPopper", 6}, {"Umbrella", 7}, {"SquareBomb", 8}, {"ColourBomb", 9}, {"CornerStripe", 10}, {"DoubleUmbrella", 11},
    };
};
