// The show after a won level: the moves that are left turn into score and into line bombs that drop onto the board.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "match3/rules/BoardProperties.h"

#include <array>
#include <string_view>

namespace engine {
class Image;
}

namespace game {

class BoardManager;
class ObjectFlyer;
class Tile;

class SuperQuibTime final : public engine::Component {
public:
    static void Describe(engine::Describer<SuperQuibTime>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    static constexpr std::string_view SUPERQUIBTIME_START_MESSAGE = "SUPERQUIBTIME_START"; // to the level driver
    static constexpr std::string_view SUPERQUIBTIME_ENDED_MESSAGE = "SUPERQUIBTIME_ENDED"; // from the level driver
    static inline engine::Event<int> OnSuperQuibTimeStart;                                 // bombs to launch
    static inline engine::Event<int> ExtraMovesScore;                                      // points of a move that was left

    // Objectives and challenges don't count while it runs.
    static bool HasBegun() { return BoardProperties::SuperQuibTimeBegun; }
    static void DisableSuperQuibTime() { BoardProperties::SuperQuibTimeBegun = false; }
    // There are bombs to launch or to set off.
    static bool ContainsBoardAction() { return ms_containsBoardAction; }

    // When the level is won: how many bombs there will be. Those that lie on the board are primed.
    void CalculateSuperQuibTimeCounts(BoardManager& level);
    void BeginSuperQuibTime(BoardManager& level);
    // The level begins anew, whatever was going on.
    void BreakOff();
    // All bombs have landed and all moves are counted.
    bool IsFinished() const { return !m_waitsForBuckets && !m_countsMovesDown && HaveBombsLanded(); }

private:
    struct FlyingBomb {
        int16_t x, y;
        TileType type;
        TileColour colour;
        bool operator==(const FlyingBomb&) const = default;
    };

    engine::Routine FireBuckets();
    engine::Routine DropBombs();
    engine::Routine CountMovesDown();
    void Launch();
    bool HaveBombsLanded() const { return m_bombsFired == m_noofBombsToFire && m_bombsInFlight == 0; }
    bool FireBomb();
    void FlyBomb(const Tile& tile, const TileProperties* properties, FlyingBomb bomb);
    Tile* ChooseQuibTimeTile() const;
    void BombArrived(FlyingBomb bomb);

    engine::Ref<ObjectFlyer> m_bombFlyer;
    engine::Ref<engine::Image> m_bombFlyerSource; // shows the bomb that is launched
    float m_bombInterval = 0.5f;
    float m_retryInterval = 0.1f; // after no tile could be chosen

    static inline bool ms_containsBoardAction = false;
    engine::Ref<BoardManager> m_level;
    int m_noofBombsToFire = 0;
    int m_bombsFired = 0; // or given up
    int m_bombsInFlight = 0;
    bool m_waitsForBuckets = false;
    bool m_countsMovesDown = false;
    std::array<int, 2> m_recentHY{-1, -1}; // rows of the last two horizontal bombs, the latest first
    std::array<int, 2> m_recentVX{-1, -1}; // columns of the last two vertical ones
};

} // namespace game
