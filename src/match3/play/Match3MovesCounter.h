// Counts the moves of a level. They lie in three pools that are spent in this order: the gifts of the outfit, the level's own
// moves, and those that were bought after running out.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"

namespace engine {
class Animator;
class Image;
class Text;
} // namespace engine

namespace game {

class ObjectFlyer;

class Match3MovesCounter final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3MovesCounter>& type);

    // Raised when a move of the player leaves few.
    static inline engine::Event<> OnLowMovesRemaining;

    int GetTotalMovesRemaining() const { return m_extraMovesRemaining + m_movesRemaining + m_paidMoves; }
    bool IsOutOfMoves() const { return GetTotalMovesRemaining() <= 0; }
    int GetMovesTaken() const { return m_movesTaken; }

    void Reset();
    void SetInitialMoves(int moves);
    // The gifts fly in one by one, or are there at once when nothing can fly. Ends when all have arrived.
    engine::Routine SetExtraMoves(int moves);
    // Replaces what is left of moves bought before.
    void RenewPaidMoves(int amount);
    // True when none is left. Only moves of the player himself warn that few are left.
    bool DecreaseMoves(bool inGame);

    engine::Ref<engine::SceneObject> GetRootObject() const { return m_rootObject; }
    engine::Ref<engine::RectTransform> GetCoinSource() const { return m_coinSource; }
    engine::Ref<engine::Image> GetMovesPanelImage() const { return m_movesPanelImage; }
    engine::Ref<engine::Image> GetExtraMovesPanelImage() const { return m_extraMovesPanelImage; }

private:
    engine::Routine FlyExtraMovesIn(int moves);
    void ShowSoon(engine::Delegate<> show);
    void ExtraMoveArrived();
    void ShowMoves();
    void ShowPaidMoves();
    void ShowExtraMoves();
    void SetLow(bool low);

    engine::Ref<engine::Text> m_movesText;
    engine::Ref<engine::Text> m_extraMovesText; // its parent is the badge, hidden while there are none
    engine::DesignerEvent<> m_countdownEvent;
    engine::Ref<engine::SceneObject> m_rootObject;
    engine::Ref<engine::RectTransform> m_coinSource;
    engine::Ref<engine::Animator> m_animator; // gets "Tick", "Low" and "High"
    int m_lowTrigger = 5;
    float m_movesDelay = 0.15f; // from spending a move to its text
    engine::Ref<engine::RectTransform> m_extraMovesSource;
    engine::Ref<engine::RectTransform> m_extraMovesTarget;
    float m_extraMoveInterval = 0.15f;
    engine::Ref<ObjectFlyer> m_extraMovesFlyer;
    engine::DesignerEvent<> m_extraMoveArrivesEvent;
    bool m_useFlyerForInitialExtraMoves = false;
    float m_extraMovesArrivesDuration = 0.5f;
    engine::Ref<engine::Image> m_movesPanelImage;
    engine::Ref<engine::Image> m_extraMovesPanelImage;

    int m_movesRemaining = 0;
    int m_paidMoves = 0;
    int m_extraMovesRemaining = 0;
    int m_movesTaken = 0;
    int m_initialExtraMoves = 0; // gifts that have arrived so far
    bool m_low = false;
};

} // namespace game
