// The step "watch" of input scripts measures the dancers: from one such line to the next, then it tells how near the camera came
// to them, how long their shoes were hidden, how fast she turned, how wide her hem was, how far apart their hands were and
// whether they kept time. Each frame is a line of build/watch.csv.
#pragma once

namespace game {

void RegisterStageWatch();

} // namespace game
