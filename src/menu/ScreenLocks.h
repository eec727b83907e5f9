// Which of the menu's screens the player has yet to earn.
#pragma once
#include "framework/Service.h"
#include "ui/MenuScreenType.h"

namespace game {

// By itself all are open.
class ScreenLocks : public Service<ScreenLocks> {
public:
    // False for a screen that is still closed: the player is told why.
    virtual bool TryEnter(MenuScreenType /*screen*/) { return true; }
};

} // namespace game
