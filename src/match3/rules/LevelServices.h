// What the rules ask of the game around a level.
#pragma once
#include "framework/Service.h"

#include <cstdint>

namespace game {

class Board;
class Tile;
struct DressBoosterAbility;

// By itself a level gets no help, makes no sound and shows nothing. The level driver and the views fill in the rest.
class LevelServices : public Service<LevelServices> {
public:
    // How many of the next new tiles are laid out as ready-made matches. The progress is the part of the moves that is made.
    virtual int EvaluateAutoMatch(float /*progress*/) { return 0; }
    virtual void PlaySound(uint32_t /*id*/) {}
    // A booster turned a tile into another: its picture flies there.
    virtual void FlyBooster(const DressBoosterAbility& /*ability*/, Tile& /*tile*/) {}
    // A bubble rises somewhere in a spreader; it may come near the edges that border on other spreaders.
    virtual void ShowBubble(const Board& /*board*/, Tile& /*spreader*/) {}
};

} // namespace game
