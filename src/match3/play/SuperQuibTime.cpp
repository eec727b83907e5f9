/*
 * Turns the moves left after a win into score and into line bombs that fly onto the board.
 * CalculateSuperQuibTimeCounts has to come first, as it sets the number of bombs that
 * BeginSuperQuibTime announces and launches. Full buckets go off before that; then two routines
 * run side by side, one launching bombs, the other counting the moves down. Each bomb is counted
 * in flight until BombArrived converts its tile, and IsFinished holds once buckets, moves and
 * bombs are all done.
 */
#include "match3/play/SuperQuibTime.h"

#include "engine/canvas/Image.h"
#include "engine/core/Hash.h"
#include "engine/core/RectTransform.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/Match3Settings.h"

#include <algorithm>

namespace game {

namespace {
constexpr uint32_t kLaunchSounds[] = {
    engine::HashName("ui_BRX_match3_extraMove_fly_1"), engine::HashName("ui_BRX_match3_extraMove_fly_2"),
    engine::HashName("ui_BRX_match3_extraMove_fly_3"), engine::HashName("ui_BRX_match3_extraMove_fly_4"),
    engine::HashName("ui_BRX_match3_extraMove_fly_5"), engine::HashName("ui_BRX_match3_extraMove_fly_6"),
    engine::HashName("ui_BRX_match3_extraMove_fly_7"), engine::HashName("ui_BRX_match3_extraMove_fly_8"),
};

bool Contains(const std::array<int, 2>& recent, int value) {
    return std::ranges::find(recent, value) != recent.end();
}
// Keeps the latest two, the newest first: after 4, 6 and 2 the array holds {2, 6}, and 4 may be
// chosen again.
void Remember(std::array<int, 2>& recent, int value) {
    recent = {value, recent[0]};
}
} // namespace

void SuperQuibTime::Describe(engine::Describer<SuperQuibTime>& type) {
    type.Base<Component>()
        .Field<&SuperQuibTime::m_bombFlyer>("m_bombFlyer")
        .Field<&SuperQuibTime::m_bombFlyerSource>("m_bombFlyerSource")
        .Field<&SuperQuibTime::m_bombInterval>("m_bombInterval")
        .Field<&SuperQuibTime::m_retryInterval>("m_retryInterval");
}
// The flag that is cleared lies in BoardProperties and outlives this component, so it is reset at
// both ends of its life.
void SuperQuibTime::WhenCreated() {
    DisableSuperQuibTime();
}
void SuperQuibTime::WhenDestroyed() {
    DisableSuperQuibTime();
}

void SuperQuibTime::BreakOff() {
    StopAllRoutines();
    // The stopped routine can no longer clear this itself, and IsFinished would stay false.
    m_countsMovesDown = false;
    DisableSuperQuibTime();
}

void SuperQuibTime::CalculateSuperQuibTimeCounts(BoardManager& level) {
    bool anyBomb = false;
    for (Tile* const tile : level.GetBoard().Tiles())
        if (tile->IsAnyBomb()) {
            tile->SetStatus(TileStatuses::PendingSuperQuibTimeBomb);
            anyBomb = true;
        }
    const BoardGenerator* const generator = BoardManager::Generator.get();
    m_noofBombsToFire = generator ? generator->BombsForCompletion() : 0;
    // Rounds up, so that a remainder of moves still earns a bomb: 7 moves at 3 a bomb give (7 + 2)
    // / 3 = 3. A rate of 0 adds none and is kept away from the division.
    if (const int movesPerBomb = generator ? generator->MovesSparePerBomb() : 0; movesPerBomb && level.GetMovesCounter())
        m_noofBombsToFire += (level.GetMovesCounter()->GetTotalMovesRemaining() + movesPerBomb - 1) / movesPerBomb;
    // Bombs already on the board count as action too, even when there is none to launch.
    ms_containsBoardAction = m_noofBombsToFire > 0 || anyBomb;
}

void SuperQuibTime::BeginSuperQuibTime(BoardManager& level) {
    m_level = &level;
    m_bombsFired = m_bombsInFlight = 0;
    // Set before the event is raised, so that listeners who ask HasBegun get true.
    BoardProperties::SuperQuibTimeBegun = true;
    OnSuperQuibTimeStart.Raise(m_noofBombsToFire);
    const auto buckets = level.GetBuckets();
    m_waitsForBuckets = buckets && buckets->HasFullBucket();
    if (m_waitsForBuckets)
        StartRoutine(FireBuckets());
    else
        Launch();
}

engine::Routine SuperQuibTime::FireBuckets() {
    // Looks everything up again after each pause, since level and buckets may be gone by then.
    while (m_level && m_level->GetBuckets() && m_level->GetBuckets()->HasFullBucket()) {
        m_level->GetBuckets()->DetonateFullBucket();
        co_yield engine::Seconds(0.5);
    }
    m_waitsForBuckets = false;
    Launch();
}

void SuperQuibTime::Launch() {
    // No action means that no bomb is due, so HaveBombsLanded is true at once and the phase can
    // end.
    if (!ContainsBoardAction())
        return;
    StartRoutine(DropBombs());
    StartRoutine(CountMovesDown());
}

engine::Routine SuperQuibTime::DropBombs() {
    co_yield engine::NextFrame();
    // Goes on after the last launch: FireBomb then returns false, and the loop looks again at the
    // short interval until the last bomb has landed.
    while (m_level && !HaveBombsLanded())
        co_yield engine::Seconds(FireBomb() ? m_bombInterval : m_retryInterval);
}

engine::Routine SuperQuibTime::CountMovesDown() {
    m_countsMovesDown = true;
    const auto moves = m_level->GetMovesCounter();
    const int remaining = moves ? moves->GetTotalMovesRemaining() : 0;
    // Spreads the moves over the time that the launches take. With 3 bombs at 0.5 seconds and 7
    // moves, each move gets 1.5 / 7, about 0.21 seconds.
    const double timePerMove = remaining ? double(m_bombInterval) * m_noofBombsToFire / remaining : 0;
    while (moves && !moves->IsOutOfMoves()) {
        ExtraMovesScore.Raise(Match3Settings::Instance().ScorePerMoveRemaining);
        moves->DecreaseMoves(false);
        co_yield engine::Seconds(timePerMove);
    }
    m_countsMovesDown = false;
}

// False when nothing was launched.
bool SuperQuibTime::FireBomb() {
    if (m_bombsFired == m_noofBombsToFire)
        return false;
    Tile* const tile = ChooseQuibTimeTile();
    if (!tile) {
        // Gives this bomb up only when none is in flight. While others still fly, the board may
        // yet change, so the same bomb is tried again.
        m_bombsFired += m_bombsInFlight == 0; // the board has no room for it: the phase must not wait for ever
        return false;
    }
    // Reserves the tile while the bomb is on its way; ChooseQuibTimeTile passes over tiles with
    // this status.
    tile->SetStatus(TileStatuses::PendingSuperQuibTimeBomb);
    const bool horizontal = BoardProperties::Randomiser.Next(2) == 1;
    const TileType type = horizontal ? TileType::HorizontalLineBomb : TileType::VerticalLineBomb;
    const TileProperties* const properties = BoardProperties::ReferenceTiles->GetProperties(type);
    const TileColour colour = properties && properties->HasProperty(TileProperty::Coloured) ? tile->Colour() : TileColourNone;
    // A horizontal bomb blocks its row and a vertical one its column for the next choices, which
    // spreads the bombs over the board.
    if (horizontal)
        Remember(m_recentHY, tile->Y());
    else
        Remember(m_recentVX, tile->X());
    ++m_bombsInFlight;
    // The sounds climb with each bomb; from the eighth on, the last one repeats.
    LevelServices::Get().PlaySound(kLaunchSounds[std::min<size_t>(size_t(m_bombsFired++), std::size(kLaunchSounds) - 1)]);
    FlyBomb(*tile, properties, {int16_t(tile->X()), int16_t(tile->Y()), type, colour});
    return true;
}

void SuperQuibTime::FlyBomb(const Tile& tile, const TileProperties* properties, FlyingBomb bomb) {
    const auto view = m_level->GetBoardView();
    engine::Image* const launcher = m_bombFlyerSource.Get();
    const engine::Colour launcherColour = launcher ? launcher->GetColour() : engine::Colour();
    if (launcher && properties) {
        // Sprites are numbered one below the colours: colour 1 takes sprite 0.
        launcher->SetSprite(properties->GetSprite(int(bomb.colour) - 1));
        launcher->SetColour({1, 1, 1, 1});
    }
    ObjectFlyer::Fly(m_bombFlyer.Get(), launcher ? &launcher->GetRect() : nullptr, view ? view->GetRectOf(tile) : nullptr,
                     engine::Bind<&SuperQuibTime::BombArrived>(this, bomb));
    // The launcher is at full colour just for the call to Fly and then gets its own colour back.
    if (launcher)
        launcher->SetColour(launcherColour);
}

void SuperQuibTime::BombArrived(FlyingBomb bomb) {
    if (!HasBegun()) // the level has begun anew meanwhile
        return;
    // Counted down even if the cell has no tile any more, as otherwise the phase would wait for
    // this bomb for ever.
    --m_bombsInFlight;
    // The bomb carries its cell, not a pointer to the tile, so whatever tile lies there on landing
    // is converted.
    if (Tile* const tile = m_level ? m_level->GetTile(bomb.x, bomb.y) : nullptr)
        m_level->GetBoard().ImmediateConvert(*tile, bomb.type, bomb.colour);
}

Tile* SuperQuibTime::ChooseQuibTimeTile() const {
    const Array2D<Tile*>& tiles = m_level->GetBoard().Tiles();
    // Drawn in a statement of its own: C++ does not fix the order of two calls within one
    // expression, and the same random numbers should lead to the same cell.
    const int firstColumn = BoardProperties::Randomiser.Next(tiles.Width());
    const int first = firstColumn + BoardProperties::Randomiser.Next(tiles.Height()) * tiles.Width();
    for (int i = 0; i < tiles.Size(); ++i) {
        // Walks over every cell once from the random start and wraps at the end, so a fitting tile
        // is found if there is one. On a board 8 wide and 9 high, a start at column 3, row 2 is
        // cell 19; 60 steps on, 79 % 72 = 7 is column 7, row 0.
        const int cell = (first + i) % tiles.Size();
        Tile* const tile = tiles.Get(cell % tiles.Width(), cell / tiles.Width());
        if (tile->Type() == TileType::Tile &&
            !tile->HasAnyStatus(StatusBits(TileStatuses::HeldInPlace, TileStatuses::PendingSuperQuibTimeBomb)) &&
            !Contains(m_recentHY, tile->Y()) && !Contains(m_recentVX, tile->X()))
            return tile;
    }
    return nullptr;
}

} // namespace game
