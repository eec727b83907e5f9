// Plays the story as somebody who takes what comes first, for tests and pictures.
#pragma once
#include "engine/canvas/Button.h"

namespace game {

struct StoryPlayer {
    // What the game waits for the player to tap, from the play button to a reward's card; none while it goes on by itself.
    static engine::Button* FindAnswer();
    // What a tutorial wants to be tapped, or none.
    static const engine::RectTransform* FindLesson();
};

// The step "story" of input scripts: a finger taps what the game waits for, and plays the level that comes of it. It ends at the
// next moment that is worth a picture. The step "menu": it takes all that has come until the menu waits for the player.
// The step "lesson": it plays on until the menu teaches something. The step "untaught": no tutorials for this player.
void RegisterStoryPlayer();

} // namespace game
