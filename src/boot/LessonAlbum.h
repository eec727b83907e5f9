// The step "album" of input scripts: from then on each step of a tutorial that says something leaves a picture,
// lessons/TUTORIAL-STEP.png.
#pragma once

namespace game {

void RegisterLessonAlbum();

} // namespace game
