// What a level asks of the couple that dances above it.
#pragma once
#include "framework/Service.h"
#include "player/DanceType.h"

namespace game {

// By itself there is none, and everybody begins with a waltz.
class LevelCouple : public Service<LevelCouple> {
public:
    virtual DanceType GetCurrentDance() { return DanceType::Waltz; }
};

} // namespace game
