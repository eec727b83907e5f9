// A reward on a card. It flies out of the box into its place; one that the player had already turns into coins.
#pragma once
#include "engine/core/Component.h"

#include <string>

namespace game {

class GachaCard final : public engine::Component {
public:
    enum class Type : int32_t { Unknown = -1, Currency, Booster, Accessory, Outfit };

    // What one card shows.
    struct Item {
        Type m_type = Type::Unknown;
        std::string m_itemID;
        int32_t m_amount = 0;
        std::string m_convertedFrom; // the catalogue item that the player had already, else empty
        Type m_convertedFromType = Type::Unknown;

        bool operator==(const Item&) const = default;
    };

    static void Describe(engine::Describer<GachaCard>& type);
};

} // namespace game
