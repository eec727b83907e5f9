// The rules of a game mode around a level: what a play costs, what happens when moves run out, what the results look like. The
// level driver holds one for the level and calls it at fixed points.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "player/PurchaseResult.h"

namespace game {

class BoardManager;
class IExtraMovesInfo;

class ScoringInterface : public engine::Component {
public:
    static void Describe(engine::Describer<ScoringInterface>& type);

    engine::Event<> AllObjectivesCompleted;

    // The level is played by another mode: hide what belongs to this one.
    virtual void DisableObjects() = 0;
    // At each set-up of a level, when board and moves are ready.
    virtual void Initialise(BoardManager& level) = 0;
    virtual void FirstMoveMade() = 0;
    virtual void HideResults() = 0;
    // The level is won. The call comes when the player buys moves to go on for more stars.
    virtual void ShowResults(PurchaseCallback continuePlaying) = 0;
    // The driver is about to leave a lost level.
    virtual void FailReturnToMenu() = 0;
    // The amounts of an offer to go on; none in modes without such offers.
    virtual const IExtraMovesInfo* GetExtraMovesInfo() const = 0;
    // Moves have run out. False when there is no offer; else exactly one of the calls follows.
    virtual bool ShowExtraMoves(PurchaseCallback success, engine::Delegate<> failure, engine::Delegate<> restart) = 0;
    // No move is left and no shuffle gives one. One of the calls follows, now or after a question.
    virtual void LevelFailure(engine::Delegate<> failure, engine::Delegate<> restart) = 0;
    virtual void DisableUI() = 0;
    virtual int GetFilledStars() const = 0;
    virtual bool IsTournament() const { return false; }

protected:
    void OnAllObjectivesCompleted();
    // The opening of a level that has none to show.
    static engine::Routine StartAtOnce(engine::Ref<BoardManager> level);

    bool m_allObjectivesCompleted = false;
};

} // namespace game
