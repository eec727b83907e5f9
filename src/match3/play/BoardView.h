// What the level driver asks of those who show the board and sound it. A level runs without any of them.
#pragma once
#include "engine/core/Component.h"
#include "player/DanceType.h"

#include <optional>

namespace game {

class Board;
class Tile;
struct DressBoosterAbility;

// Shows the board. Each step of a move waits until it stands still.
class BoardView : public engine::Component {
public:
    static void Describe(engine::Describer<BoardView>& type);

    // Once, before any board.
    virtual void Initialise() = 0;
    // After each set-up of a level: a view for each tile.
    virtual void SetupFromBoard(Board& board) = 0;
    // Begins to play the events that were sent to the tiles' views since the last call. True when there were any.
    virtual bool StartEvents() = 0;
    // Final bounces don't count.
    virtual bool AnyMovingTiles() const = 0;
    // Long cascades play faster.
    virtual void SetSpeedScale(float scale) = 0;
    virtual void AbortHints() = 0;
    virtual void BoardShapeChanged() {}
    // While the tiles are shuffled they pass under the gaps of the board.
    virtual void EnableVoidStencils(bool on) = 0;
    // A booster turned a tile into another: its picture flies there from where the booster was fired, in an arc or straight on.
    virtual void FlyBooster(const DressBoosterAbility& /*ability*/, Tile& /*tile*/, engine::RectTransform* /*origin*/,
                            bool /*isStraight*/) {}
    virtual void ShowBubble(const Board& /*board*/, Tile& /*spreader*/) {}
    // Where the tile is shown; none for one without a view.
    virtual engine::RectTransform* GetRectOf(const Tile& /*tile*/) const { return nullptr; }
};

// Plays the sounds of a level by the hash of their names.
class LevelSounds : public engine::Component {
public:
    static void Describe(engine::Describer<LevelSounds>& type);

    // However often it is asked for in a frame, a sound plays once.
    virtual void PlayOnceThisFrame(uint32_t id) = 0;
};

// Flies pictures across the screen.
class ObjectFlyer : public engine::Component {
public:
    static void Describe(engine::Describer<ObjectFlyer>& type);

    // Flies from one rectangle to another. Without a flyer, without one of the two or when nothing can fly, it arrives at once.
    static void Fly(ObjectFlyer* flyer, engine::RectTransform* source, engine::RectTransform* destination,
                    engine::Delegate<> arrived);

protected:
    // False when nothing can fly: the arrival then never comes.
    virtual bool FlyObject(engine::RectTransform& source, engine::RectTransform& destination, engine::Delegate<> arrived) = 0;
};

// The dance buckets beside the board.
class LevelBuckets : public engine::Component {
public:
    static void Describe(engine::Describer<LevelBuckets>& type);

    // What the couple dances in the next level, where that isn't the dance of the day, and how many steps of it they know:
    // without a number those that the player has learnt.
    struct Steps {
        DanceType dance = DanceType::Any;
        std::optional<int> learnt;
    };
    static inline std::optional<Steps> NextSteps;

    // At each set-up of a level.
    virtual void Initialise() = 0;
    virtual bool HasFullBucket() const = 0;
    // Fires the first full one: its booster reaches the board through BoardManager::TriggerDressBooster.
    virtual void DetonateFullBucket() = 0;
    // As if the player had pressed it. False when it isn't full.
    virtual bool UseBucket(int index) = 0;
    // Reveals a new one, for the opening of a level. Ends at once when there is none.
    virtual engine::Routine ShowUnlock() = 0;
};

} // namespace game
