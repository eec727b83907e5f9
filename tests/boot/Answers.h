// For tests that live with the whole game: what it asks on the way is answered as by somebody who takes what comes first.
#pragma once
#include "boot/StoryPlayer.h"
#include "engine/canvas/Button.h"
#include "menu/MenuController.h"
#include "support/TestGame.h"
#include "ui/BoxOpener.h"
#include "ui/PopupManager.h"

namespace test {

inline bool IsAsked() {
    return game::PopupManager::GetActivePopup() || game::BoxOpener::IsAnyActive();
}

// Until the menu has rested for that many frames. False when it never does.
template <class RunFrame>
bool TakeWhatComes(int frames, RunFrame&& runFrame) {
    int rests = 0;
    for (Patience patience; patience && rests < frames;) {
        runFrame();
        rests = game::MenuController::IsFree() ? rests + 1 : 0;
        if (engine::Button* const answer = IsAsked() ? game::StoryPlayer::FindAnswer() : nullptr)
            answer->Click();
    }
    return rests == frames;
}

} // namespace test
