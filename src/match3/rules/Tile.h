// One piece on one layer of a cell. A tile without a kind is an empty cell.
#pragma once
#include "engine/core/Event.h"
#include "match3/rules/TileColour.h"
#include "match3/rules/TileEvent.h"
#include "match3/rules/TileProperties.h"

#include <cstdint>
#include <utility>

namespace game {

class Board;

enum class TileStatuses : uint8_t {
    HeldInPlace, // a piece of the over layer holds it: it neither falls nor takes a tap
    PreSpawn,    // placed in this step and not settled yet
    MovedByPlayer,
    SwappedWithPlayer,
    Fell,
    PreRemoval,      // goes, or is harmed, at the end of this step
    BombProcessed,   // part of the combination or tap that runs: its own blasts don't set it off again
    HealthProcessed, // lost health in this step and loses no more
    TapSelected,
    SingleTileRemovalBoosted, // the next hit takes all of its health
    MatchPrevented,
    CarpetOnRemoval,
    CascadedBomb,
    PendingSuperQuibTimeBomb,
    LineBombReorienting,
    IgnoreOneBombAdjacency,
    PartOfMatch, // its match has set its score
    BombExplosionMuted,
    ArrivedAtExitEffect,
};

// Sets of statuses, to test or clear several at once.
template <class... Status>
constexpr uint32_t StatusBits(Status... statuses) {
    return (0u | ... | (1u << int(statuses)));
}

// The higher value wins when several tiles tick.
enum class TickThreatOutcome { Nothing, SpreaderSpread, RescanRequired, VanishTestRequired, BombTriggered, GameOver };

class Tile {
public:
    // A tile left the board, and whether it scored. It still has its kind and colour.
    static inline engine::Event<Tile&, bool> TileRemoved;
    // A tile got points that float up from it.
    static inline engine::Event<Tile&, int> FloatyScored;
    static inline TileEventPool EventPool;
    // Whether there has ever been a piece that acts by itself. Most levels have none, and nobody looks for them.
    static inline bool AnyTicks = false;
    static inline bool AnyAutoDetonates = false;

    int X() const { return m_x; }
    int Y() const { return m_y; }
    void SetXY(int x, int y) {
        m_x = int16_t(x);
        m_y = int16_t(y);
    }

    bool HasStatus(TileStatuses status) const { return m_statuses >> int(status) & 1; }
    bool HasAnyStatus(uint32_t bits) const { return m_statuses & bits; }
    void SetStatus(TileStatuses status, bool on = true) {
        m_statuses = on ? m_statuses | StatusBits(status) : m_statuses & ~StatusBits(status);
    }
    void ClearStatuses(uint32_t bits) { m_statuses &= ~bits; }

    // None for an empty cell.
    const TileProperties* Properties() const { return m_properties; }
    bool HasProperty(TileProperty property) const { return m_properties && m_properties->HasProperty(property); }
    // None for an empty cell.
    TileType Type() const { return m_properties ? m_properties->m_tileType : TileType::None; }
    // The tile takes the kind with its starting health. No kind leaves the health as it was.
    void SetProperties(const TileProperties* properties) {
        m_properties = properties;
        RefreshMatchCode();
        if (!properties)
            return;
        m_health = properties->m_startingHealth;
        AnyTicks |= properties->Ticks();
        AnyAutoDetonates |= properties->HasProperty(TileProperty::AutoDetonate);
    }
    // Each gets the other's kind and colour, and nothing else.
    void ExchangeKind(Tile& other) {
        std::swap(m_properties, other.m_properties);
        std::swap(m_tileColour, other.m_tileColour);
        std::swap(m_matchCode, other.m_matchCode);
    }

    TileColour Colour() const { return m_tileColour; }
    void SetColour(TileColour colour) {
        m_tileColour = colour;
        RefreshMatchCode();
    }
    // As the search for matches sees it now.
    uint8_t GetMatchCode() const {
        return HasAnyStatus(StatusBits(TileStatuses::MatchPrevented, TileStatuses::PreRemoval)) ? 0 : m_matchCode;
    }
    // Sets the colour and tells the view.
    void Recolour(TileColour colour);
    // Takes another kind that is drawn from the same template.
    void ImmediateConvert(const TileProperties* properties, TileColour colour);
    // An empty cell again. Health, view and fall iteration stay.
    void Reset(bool keepStatuses = false);

    int Health() const { return m_health; }
    void SetHealth(int health, bool sendEvent);
    // Used up, with another piece inside that takes its place.
    bool Opens() const { return m_health == 0 && HasProperty(TileProperty::SpawnNextTileAtZeroHealth); }
    // At zero health the tile vanishes and is reset here; the caller does what else the answer asks for.
    ForegroundMatchResult ReduceHealth(int amount);
    // Whether the removal of the tile above harms this one of the under layer.
    bool BackgroundDamageByMainTile(const Tile& mainTile) const;

    // How many units the tile counts for.
    int Value() const { return m_value; }
    // Capped by the level's bonus, except for yin-yang pieces, which are charged by it.
    void AddValue(int amount);

    int BombTimer() const { return m_bombTimer; }
    void SetBombTimer(int timer) { m_bombTimer = int16_t(timer); }
    int Score() const { return m_score; }
    // Points that are shown when the tile vanishes, before the level's multiplier.
    void SetFloatyScore(int amount);
    int Big2x2CascadeCount() const { return m_big2x2CascadeCount; }

    // When its removal or blast happens, in seconds from the start of the step.
    float EventTime() const { return m_eventTime; }
    void SetEventTime(float time) { m_eventTime = time; }
    // How long the events sent to its view in this step take.
    float TimeConsumedByEvents() const { return m_timeConsumedByEvents; }
    void ClearEventTimes() { m_eventTime = m_timeConsumedByEvents = 0; }
    int FallIteration() const { return m_fallIteration; }
    void SetFallIteration(int iteration) { m_fallIteration = iteration; }

    // The tiles of a 2x2 piece form a ring: top left (the master), top right, bottom left, bottom right.
    Tile* LinkedTile() const { return m_linkedTile; }
    bool LinkedTileMaster() const { return m_linkedTileMaster; }
    void SetLink(Tile* next, bool master) {
        m_linkedTile = next;
        m_linkedTileMaster = master;
    }
    Tile& GetMasterOfLinkedTiles();
    // Calls it for this tile, then for the others of its ring. A ring that lost a member ends there.
    template <class Visit>
    void ForEachLinkedTile(Visit&& visit) {
        constexpr int kMembers = 4;
        Tile* tile = this;
        for (int i = 0; i < kMembers && tile && (i == 0 || tile != this); ++i) {
            Tile* const next = tile->m_linkedTile;
            visit(*tile);
            tile = next;
        }
    }

    bool IsWildcard() const { return m_matchCode & TileProperties::kMatchesAnyColour; }
    bool IsAnyBomb() const { return m_properties && m_properties->IsAnyBomb(); }
    bool IsMatch3Able() const { return HasProperty(TileProperty::Match3able) && !HasStatus(TileStatuses::MatchPrevented); }
    bool TapWillDoSomething() const {
        return m_properties && m_properties->m_clickOutcome != ComboOutcome::Nothing && !HasStatus(TileStatuses::HeldInPlace);
    }
    bool CanFall() const { return m_properties && m_properties->CanFall() && !HasStatus(TileStatuses::HeldInPlace); }
    // A piece like most: one cell large, free to fall, and nothing for exits.
    bool OnlyFalls() const { return m_properties && m_properties->OnlyFalls() && !HasStatus(TileStatuses::HeldInPlace); }

    // Motions: they store the new cell and tell the view. The board exchanges the cells.
    void Swap(int x, int y, bool top);
    void Fall(int x, int y, bool top);
    void Float(int x, int y, int rendererY, bool top);
    void Shuffle(int x, int y, bool top);
    void CantMove(int x, int y, bool top);
    void Hint(int x, int y);
    void TapSelect(bool select);

    // Spends the time of a spawn after a delay.
    void Spawn(float delay);
    // Holds the tile's next animation back.
    void Wait(float time);

    // The caller resets the tile after these two.
    void Vanish(bool scoring);
    void Merge(int x, int y, TileEvent::EventType type);
    void BoardResetVanish() { SendTileEvent(TileEvent::EventType::BoardResetVanish); }
    void ImmediateConvertVanish() { SendTileEvent(TileEvent::EventType::ImmediateConvertVanish); }
    void ShowArrivedAtExitEffect();
    void SpawningFloatyScore();

    // Bombs show themselves.
    void ColourBomb(const Tile& bombed) { SendShot(TileEvent::EventType::ColourBomb, bombed); }
    void FishBomb(const Tile& bombed) { SendShot(TileEvent::EventType::FishBomb, bombed); }
    // Numbers a chain of such bombs too.
    void Big2x2Bomb(Tile& bombed);

    // Countdowns run on the first rest after a move.
    TickThreatOutcome TickThreat(Board& board, bool firstStable);

    void SendTileEvent(TileEvent::EventType type, int x = 0, int y = 0, float time = 0, bool flag = false) {
        if (m_view)
            SendToView({.m_type = type, .m_flag = flag, .m_x = x, .m_y = y, .m_time = time});
    }

    TileView* View() const { return m_view; }
    void SetView(TileView* view) { m_view = view; }
    // Nothing when the tile has another view by now.
    void RemoveView(const TileView* view) {
        if (m_view == view)
            m_view = nullptr;
    }

private:
    friend class Board; // points the rings of a copied board to its own tiles

    void RefreshMatchCode() { m_matchCode = m_properties ? m_properties->GetMatchCode(m_tileColour) : 0; }
    void SendToView(const TileEvent& event);
    void SendShot(TileEvent::EventType type, const Tile& bombed);
    void IssueFloatyScore(int points, bool now);
    void VanishingFloatyScore();
    void HealthDecreaseFloatyScore();
    bool SpeaksForItsPiece() const { return !m_linkedTile || m_linkedTileMaster; }
    TickThreatOutcome CountdownFinished();

    const TileProperties* m_properties = nullptr;
    uint32_t m_statuses = 0;
    TileColour m_tileColour = TileColourNone;
    uint8_t m_matchCode = 0; // of kind and colour
    bool m_linkedTileMaster = false;
    int16_t m_x = 0;
    int16_t m_y = 0;
    int16_t m_bombTimer = 0;
    int m_health = 0;
    int m_value = 1;
    int m_score = 0;
    int m_big2x2CascadeCount = 0;
    int m_fallIteration = 0;
    float m_eventTime = 0;
    float m_timeConsumedByEvents = 0;
    Tile* m_linkedTile = nullptr;
    TileView* m_view = nullptr;
};

} // namespace game
