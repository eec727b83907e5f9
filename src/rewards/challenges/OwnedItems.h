// How many things the player has in his wardrobe.
#pragma once
#include "player/DanceType.h"
#include "player/ItemType.h"

#include <map>

namespace game {

class OwnedItems {
public:
    // Of the loaded profile. What everybody has, or what is for free, doesn't count.
    static OwnedItems Count();

    // The style matters for outfits only.
    int Get(ItemType type, DanceType style = DanceType::Any) const;
    int GetAll() const;
    bool operator==(const OwnedItems&) const = default;

private:
    std::map<DanceType, int> m_outfits; // by what they are made for; one for several styles counts for each
    std::map<ItemType, int> m_others;
};

} // namespace game
