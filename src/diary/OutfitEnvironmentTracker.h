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

private:
    void Forget() { m_seenOutfits.clear(); }
    bool Update();

    std::set<std::string, std::less<>> m_seenOutfits; // in this chapter
    std::string m_lastChapter;
};

} // namespace game
