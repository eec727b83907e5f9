// What the wardrobe and the choice of clothes before a level ask of the menu around them.
#pragma once
#include "fashion/RecommendationEnvironment.h"
#include "framework/Service.h"
#include "player/ItemType.h"

namespace game {

// By itself there is none: the camera stays where it is. The menu fills it in while it is there.
class WardrobeMenu : public Service<WardrobeMenu> {
public:
    // The player is on the way to another screen.
    virtual bool IsLeavingWardrobe() const { return false; }
    // Marks the way to the wardrobe while there is something new in it.
    virtual void EnableWardrobeNotification(bool /*enable*/) {}
    // The camera goes to what such things are worn on.
    virtual void SetupWardrobeLerpPositions(ItemType /*type*/) {}
    // The camera and the partner make room for the choice, and come back.
    virtual void LerpForDressRecommendation(RecommendationEnvironment /*environment*/) {}
    virtual void LerpOutOfDressRecommendation(RecommendationEnvironment /*environment*/) {}
};

} // namespace game
