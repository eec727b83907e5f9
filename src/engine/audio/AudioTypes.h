#pragma once

namespace engine {

// Makes sounds and voices known to scene data and starts the audio part of each frame: call it once at start.
void RegisterAudioTypes();

// The music's part of a frame.
void StepMusic();

} // namespace engine
