// What the rules tell the view of a tile: each visible change as a small event, played later in the order of sending.
#pragma once
#include <cstdint>
#include <memory>
#include <vector>

namespace game {

class TileView;

struct TileEvent {
    // The comment names the fields that count for the type.
    enum class EventType : uint8_t {
        None,
        SwapTo,     // x, y, time, flag: drawn on top
        MoveTo,     // x, y, flag: on top
        CantMoveTo, // x, y: the cell it tried to reach, time, flag: on top
        Vanish,     // flag: the tile scored
        Wait,       // time
        Spawn,      // flag: scoring; made by the view itself
        Merge,      // x, y: where the new piece appears
        FallTo,     // x, y, flag: on top
        ShuffleTo,  // x, y, time, flag: on top
        ColourBomb, // x, y, target: the tile that is hit
        LineBomb,   // x, y: where the sweep ends
        Big2x2Bomb, // x, y, target
        SquareBomb,
        BigSquareBomb,
        Hint, // x, y
        TapHint,
        HBombed,
        VBombed,
        SquareBombed,  // x, y: the outward direction of that edge of the blast
        MergeLinked,   // x, y
        MergeColour,   // x, y
        IncreaseValue, // x: the new value
        BoardResetVanish,
        SingleTap, // flag: selected
        BombDefusedByCombo,
        HealthChange,     // x: the new health
        ImmediateConvert, // the view reads the tile again
        FloatTo,          // x, y: the row to rise to, time, flag: on top
        Big2x2Cascade,    // x: place in the chain
        FloatyScore,      // x: points, y: 1 to show them now, 0 with the vanishing
        FishBomb,         // x, y, target
        ImmediateConvertVanish,
        ArrivedAtExitEffect, // x, y
    };

    EventType m_type = EventType::None;
    bool m_flag = false;
    int m_x = 0;
    int m_y = 0;
    float m_time = 0;
    TileView* m_target = nullptr;
};

// Events are used again and again: once the pool has grown to what is in flight at a time, play allocates none.
class TileEventPool {
public:
    TileEvent& GetEvent(const TileEvent& content);
    // Gives back an event that GetEvent made.
    void FreeEvent(TileEvent& event);

private:
    std::vector<std::unique_ptr<TileEvent>> m_events;
    std::vector<TileEvent*> m_inactiveEvents;
};

// The view of one tile. It joins a tile with Tile::SetView and leaves it with Tile::RemoveView.
class TileView {
public:
    // The event belongs to the view from now on; it gives it back to Tile::EventPool after use. The tile may lose its kind right
    // after Vanish, Merge and MergeColour: what the view still needs of it, it copies now.
    virtual void HandleTileEvent(TileEvent& event) = 0;
    virtual void BombTimerChange(int timer) = 0;
    virtual void TileColourKnown() = 0;

protected:
    ~TileView() = default;
};

} // namespace game
