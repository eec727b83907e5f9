// What the player's profile and the menu ask of the diary.
#pragma once
#include "framework/Service.h"

namespace game {

// By itself there is no diary. The start of the game fills it in.
class DiaryServices : public Service<DiaryServices> {
public:
    // True while the menu waits for the player to start a level: a good time for a cloud sync.
    virtual bool IsReadyToPlayLevel() { return false; }
    // The story and how far the player is in it are known.
    virtual bool HasProgress() { return true; }
    // Once a frame, late.
    virtual void Update() {}
    // The profile is of an older game, and its diary begins again.
    virtual void StartOver() {}
    // Nothing of the story is being told: the menu has its bars.
    virtual bool IsMenuAtRest() { return true; }
    // The story does nothing that would end in another profile.
    bool MayProfileChange() { return IsMenuAtRest() || !HasProgress(); }
    // The title card of a new day is in front of the menu.
    virtual bool IsShowingTransition() { return false; }
    // The player wants the next level.
    virtual void PlayButtonPressed() {}
};

} // namespace game
