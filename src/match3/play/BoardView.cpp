/*
 * Registers the abstract view classes on top of Component and makes sure that a flight which can't
 * start still reports its arrival.
 */
#include "match3/play/BoardView.h"

#include "engine/core/RectTransform.h"

namespace game {

void BoardView::Describe(engine::Describer<BoardView>& type) {
    type.Base<Component>();
}
void LevelSounds::Describe(engine::Describer<LevelSounds>& type) {
    type.Base<Component>();
}
void ObjectFlyer::Describe(engine::Describer<ObjectFlyer>& type) {
    type.Base<Component>();
}
void LevelBuckets::Describe(engine::Describer<LevelBuckets>& type) {
    type.Base<Component>();
}

void ObjectFlyer::Fly(ObjectFlyer* flyer, engine::RectTransform* source, engine::RectTransform* destination,
                      engine::Delegate<> arrived) {
    // Here the arrival runs before Fly returns, so callers must finish their own bookkeeping, such
    // as counting the flight, first.
    if (!flyer || !source || !destination || !flyer->FlyObject(*source, *destination, arrived))
        arrived();
}

} // namespace game
