// Remembers for each outfit that the player owns the place it belongs to.
#pragma once
#include "engine/core/Object.h"

#include <set>
#include <string>

namespace game {

class OutfitEnvironmentTracker final : public engine::Object {
public:
    OutfitEnvironmentTracker();
    ~OutfitEnvironmentTracker() override;
    // Another save may have other places for them.
    void Forget() { m_seenOutfits.clear(); }

private:
    bool Update();

    std::set<std::string, std::less<>> m_seenOutfits; // in this chapter
    std::string m_lastChapter;
};

} // namespace game
