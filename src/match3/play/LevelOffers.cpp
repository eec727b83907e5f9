/*
 * Describes both abstract components by their base alone, without fields or actions.
 */
#include "match3/play/LevelOffers.h"

namespace game {

void LevelIntro::Describe(engine::Describer<LevelIntro>& type) {
    type.Base<Component>();
}
void LevelOffers::Describe(engine::Describer<LevelOffers>& type) {
    type.Base<Component>();
}

} // namespace game
