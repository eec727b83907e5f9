// What the campaign asks the player or shows him around a level. Each may be missing: a level then begins at once, and is lost
// without a question.
#pragma once
#include "engine/core/Component.h"
#include "player/PurchaseResult.h"

namespace game {

class BoardManager;
class IExtraMovesInfo;
class Match3Objective;

// The opening of a level.
class LevelIntro : public engine::Component {
public:
    static void Describe(engine::Describer<LevelIntro>& type);

    // By its end it has called BoardManager::ShowInitialExtraMoves and EnableControls.
    virtual engine::Routine Run(engine::Ref<BoardManager> level) = 0;
};

// The questions when moves or lives run out. Exactly one of the given calls follows each question, however it is closed.
class LevelOffers : public engine::Component {
public:
    static void Describe(engine::Describer<LevelOffers>& type);

    // At the start of a level: prices begin anew. The adverts of the day stay counted.
    virtual void ResetPricing() = 0;
    // More moves after running out; the objective shows what is missing. False when there is nothing to offer.
    virtual bool OfferMoves(const IExtraMovesInfo& info, const Match3Objective* objective, PurchaseCallback bought,
                            engine::Delegate<> declined) = 0;
    // More moves after a win with fewer than all stars.
    virtual void OfferMovesForStars(const IExtraMovesInfo& info, PurchaseCallback bought, engine::Delegate<> declined) = 0;
    // More moves in a cup, where the score is what is at stake. The purchase is booked for that cup.
    struct CupStake {
        int64_t score = 0;
        std::string tournamentID;
    };
    virtual void OfferTournamentMoves(const IExtraMovesInfo& /*info*/, const CupStake& /*stake*/, PurchaseCallback /*bought*/,
                                      engine::Delegate<> declined) {
        declined();
    }
    // Another attempt for the price of a play. It is paid before the first call comes.
    virtual void OfferRetry(engine::Delegate<> retry, engine::Delegate<> giveUp) = 0;
};

} // namespace game
