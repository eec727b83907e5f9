/*
 * Both requests accept a sound id and do nothing with it.
 */
#include "match3/view/Match3Audio.h"

namespace game {

void Match3Audio::PlayAudioRequest(uint32_t) {}
void Match3Audio::PlayAudioRequestOnceThisFrame(uint32_t) {}

} // namespace game
