// Shows one piece of the board and plays what happens to it.
//
// The rules change the board at once and send events to the tiles' views; a renderer keeps them and plays them one after the
// other when the level driver starts the step. Renderers come from the pools of BoardRenderer and go back there when their piece
// is gone.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Maths.h"
#include "match3/rules/Tile.h"

#include <vector>

namespace engine {
class Animator;
class AnimationCurve;
class Image;
class Material;
class Text;
} // namespace engine

namespace game {

class FlyerManager;
class FloatyScorePool;
class ParticleEffect;
class ParticleEffectManager;
struct CountedPiece;

class TileRenderer final : public engine::Component, public TileView {
public:
    static void Describe(engine::Describer<TileRenderer>& type);
    void WhenCreated() override;
    void EachFrame() override;
    void WhenDestroyed() override;

    // Static: at rest, the only state in which it starts to play.
    enum class StateType : uint8_t { Static, Spawning, Dead, Waiting, Moving, Vanishing, Vibrating, Merging, Hinting };

    // The renderer and whether the piece scores.
    static inline engine::Event<TileRenderer&, bool> TileSpawned; // begins to appear
    static inline engine::Event<TileRenderer&, bool> TileFullySpawned;
    static inline engine::Event<TileRenderer&, bool> TileRemoved; // begins to go
    // Nothing is seen of it any more. False: it was taken away in the middle of something.
    static inline engine::Event<TileRenderer&, bool> TileFullyVanished;
    static inline engine::Event<TileRenderer&, int> FloatyScored;
    // A blast passes over the renderer and pushes its neighbours.
    static inline engine::Event<TileRenderer&, const TileEvent&> ApplyingForce;

    // What the level scene lends to the tiles; each may be missing.
    static inline engine::Ref<FlyerManager> LoopyFishFlyerManager;
    static inline engine::Ref<FlyerManager> NukeFlyerManager;
    static inline engine::Ref<FlyerManager> LineFlyerManager;
    static inline engine::Ref<game::ParticleEffectManager> ParticleEffectManager;
    static inline engine::Ref<game::FloatyScorePool> FloatyScorePool;
    static inline engine::Ref<engine::SceneObject> SelectedTile; // marks the tile that was tapped

    // Whether the next step of a move has to wait. Landed tiles that only bounce don't count, nor do hints.
    static bool AnyMovingTiles() { return ms_tilesInMovement > ms_tilesInFinalBounce; }
    static void ResetTilesInMovementCounters() { ms_tilesInMovement = ms_tilesInFinalBounce = 0; }
    static float GetSpeedScale() { return ms_speedScale; }
    static void SetSpeedScale(float scale);

    // Where it waits between two tiles.
    using Pool = std::vector<engine::Ref<TileRenderer>>;
    void SetPool(Pool& pool) { m_pool = &pool; }
    void ReturnToPool() { m_pool->push_back(this); }

    void SetupFromTile(Tile& tile);
    // Begins to play what waits. False when there is nothing, or when it is playing already.
    bool StartEvents();
    void AbortHint();
    // Leaves its tile and is gone at once.
    void ForceDecouple();

    // How a new tile comes: at once; growing in its cell or falling from another; the same after a delay.
    void SpawnInstant(engine::Vector2 cell, bool scoring);
    void Spawn(engine::Vector2 cell, bool scoring, bool zeroScale);
    void SpawnDelay(float seconds);

    // A blast passes over another renderer: this one gives way if it lies beside it.
    void ApplyForce(const TileRenderer& source, const TileEvent& event);

    void SetBoardPosition(engine::Vector2 cell);
    void RefreshBoardPosition() { SetBoardPosition(m_boardCoords); }
    // Whether it shows only over the cells of the board.
    void SetStencilled(bool stencilled);

    StateType GetState() const { return m_state; }
    engine::Vector2 GetBoardCoord() const { return m_boardCoords; }
    engine::Ref<engine::Image> GetImage() const { return m_image; }
    int GetPoolIncrementSize() const { return m_poolIncrementSize; }
    // The kind and colour that are shown. The tile itself may have others by now.
    const TileProperties& GetProperties() const { return *m_properties; }
    TileColour GetTileColour() const { return m_tileColour; }
    int GetValue() const { return m_value; }
    // The same for objectives.
    CountedPiece GetCountedPiece(bool spawned) const;
    // Its bomb was used up by a combination, which shakes the board itself.
    bool IsBombDefusedByCombo() const { return m_bombDefusedByCombo; }
    size_t GetEventCount() const { return m_events.size(); }

    void HandleTileEvent(TileEvent& event) override;
    void BombTimerChange(int timer) override;
    void TileColourKnown() override;

private:
    // TileRenderer.cpp: the tile and the events
    void CoupleToTile(Tile* tile);
    void ShowTile(const Tile& tile);
    void CaptureAndDecouple(bool withColour);
    void ImmediateConvert();
    void AddEvent(TileEvent& event);
    bool CollateFallEvent(const TileEvent& fall);
    bool HasFallEvent() const;
    engine::Routine PlayEvents();
    engine::Routine Play(TileEvent event);
    void PlayAtOnce(const TileEvent& event);
    void LeaveMovement();
    void Drop();

    // TileMotion.cpp
    static float GetStep(); // of the tiles' own time in this frame
    void SetScale(float x, float y);
    void SetScale(float both) { SetScale(both, both); }
    float GetNormalScale() const;
    void DrawOnTop(bool onTop);
    bool IsAcross(engine::Vector2 target) const;
    engine::Routine SwapTo(TileEvent event);
    engine::Routine MoveTo(engine::Vector2 target, float time, bool onTop, const engine::AnimationCurve* curve);
    engine::Routine CantMoveTo(TileEvent event);
    engine::Routine WaitFor(float seconds);
    engine::Routine FallTo(TileEvent event);
    engine::Routine AnimateBounce(engine::Vector2 target);
    engine::Routine Bounce(engine::Vector2 target);
    void LeaveFinalBounce();
    engine::Routine Grow(bool scoring);
    void StartSpawnEffect();
    engine::Routine Hint(TileEvent event);
    engine::Routine TapHint();
    engine::Routine Push(engine::Vector2 direction);

    // TileEffects.cpp
    engine::Routine Vanish(bool scoring);
    engine::Routine Merge(TileEvent event);
    void End();
    ParticleEffect* StartEffect(uint32_t id, int variant);
    ParticleEffect* GetSpawnEffect() const; // none once it has ended
    void StopSpawnEffect();
    engine::Routine LaunchColourBomb(engine::Ref<TileRenderer> target);
    void LaunchNuke(TileRenderer* target);
    uint32_t GetArrivalSound() const;
    void BombArrived(uint32_t sound);
    void LaunchFish(TileRenderer* target);
    void LaunchLineBomb(int endX, int endY);
    static void PlayCascadeSound(int step);
    void HealthChange(int health);
    void IncreaseValue(int value);
    void SelectByTap(bool selected);
    void ReleaseSelectionMarker();
    engine::Routine SplashAtExit(engine::Vector2 cell);
    void SpawnFloatyScore(int points);
    void ShowHeldScore();

    static inline int ms_tilesInMovement = 0;
    static inline int ms_tilesInFinalBounce = 0; // of these, those that have landed and have nothing more to play
    static inline float ms_speedScale = 1;
    static inline engine::Ref<TileRenderer> ms_selectedTileRenderer;

    int m_poolIncrementSize = 10;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Image> m_glow;     // behind pieces that explode
    engine::Ref<engine::Text> m_bombTimer; // the parents of both texts are their badges
    engine::Ref<engine::Text> m_counterText;
    engine::Ref<engine::Animator> m_animator;

    engine::Asset<engine::Material> m_material; // the template's
    Pool* m_pool = nullptr;
    Tile* m_tile = nullptr;
    const TileProperties* m_properties = nullptr;
    std::vector<TileEvent*> m_events; // the oldest first
    engine::Vector2 m_boardCoords{0, 0};
    engine::Vector2 m_forceOffset{0, 0};
    engine::Vector2 m_oldForceOffset{0, 0};
    engine::Ref<ParticleEffect> m_spawnEffect; // travels with the tile
    float m_speed = 0;                         // of a fall, in cells a second
    int m_value = 1;
    int m_score = 0; // shown when the tile goes
    TileColour m_tileColour = TileColourNone;
    StateType m_state = StateType::Static;
    bool m_inMovement = false;
    bool m_inFinalBounce = false;
    bool m_cancelBounce = false;
    bool m_abortHint = false;
    bool m_bombDefusedByCombo = false;
    bool m_opens = false; // when it goes
};

} // namespace game
