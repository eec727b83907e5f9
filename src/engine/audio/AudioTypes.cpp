/*
 * Hooks sound clips, voices and the music's step into loading and the frame.
 */
#include "engine/audio/AudioTypes.h"

#include "engine/audio/AudioSource.h"
#include "engine/core/Frame.h"

namespace engine {

void RegisterAudioTypes() {
    AudioClip::RegisterLoader();
    RegisterTypes<AudioSource>();
    AddFrameStep(FrameStep::Draw, &StepMusic);
}

} // namespace engine
