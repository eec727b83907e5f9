// What the owner of the player's profile asks of the diary.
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
};

} // namespace game
