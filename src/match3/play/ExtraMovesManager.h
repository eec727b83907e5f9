// The offers of a level: more moves for coins or an advert, and another attempt.
#pragma once
#include "engine/core/Asset.h"
#include "engine/data/Template.h"
#include "match3/play/LevelOffers.h"

namespace game {

class OutOfMovesPopup;
class Popup;

class ExtraMovesManager final : public LevelOffers {
public:
    static void Describe(engine::Describer<ExtraMovesManager>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    void ResetPricing() override { ResetPricing(false); }
    // For developers: the adverts of the day are forgotten too.
    void ResetPricing(bool alsoResetWatchedAds);
    bool OfferMoves(const IExtraMovesInfo& info, const Match3Objective* objective, PurchaseCallback bought,
                    engine::Delegate<> declined) override;
    void OfferMovesForStars(const IExtraMovesInfo& info, PurchaseCallback bought, engine::Delegate<> declined) override;
    void OfferTournamentMoves(const IExtraMovesInfo& info, const CupStake& stake, PurchaseCallback bought,
                              engine::Delegate<> declined) override;
    void OfferRetry(engine::Delegate<> retry, engine::Delegate<> giveUp) override;

    // The next offer after running out of moves costs nothing: tutorials ask for it.
    void SetNextExtraMovesFree() { m_showFreeExtraMoves = true; }
    // The price rises with each purchase in a level.
    int GetPricing(const IExtraMovesInfo& info) const;
    // Whether another advert is allowed in this level and today.
    bool CanWatchAd(const IExtraMovesInfo& info) const;

private:
    enum class Kind { OutOfMoves, ForStars, Tournament };

    void LevelEnded(bool won);
    void Begin(const IExtraMovesInfo& info, Kind kind, PurchaseCallback bought, engine::Delegate<> declined);
    OutOfMovesPopup& CreatePopup(const engine::Asset<engine::Template>& original);
    void Show(Popup& popup);
    void OfferFreeMoves(const Match3Objective* objective);
    void Buy();
    void WatchAd();
    void Purchased(PurchaseResult result);
    void AdvertShown(PurchaseResult result, engine::Ref<Popup> offer);
    bool Pay(PurchaseResult result) const;
    void Accept(PurchaseResult result);
    void AcceptFreeMoves() { Accept(PurchaseResult::Success); }
    void WhenPopupClosed();
    void CountAdvert();

    void TryAgainClicked();
    void Retry();
    void LivesPurchased();
    void WhenRetryPopupGone();

    engine::Asset<engine::Template> m_campaignOutOfMovesPopup;
    engine::Asset<engine::Template> m_tournamentOutOfMovesPopup;

    // The offer that is open.
    bool m_isOpen = false; // neither call has been made
    const IExtraMovesInfo* m_info = nullptr;
    PurchaseCallback m_success;
    engine::Delegate<> m_failure;
    engine::Ref<Popup> m_instantiatedPopup;
    Kind m_kind = Kind::OutOfMoves;
    std::string m_tournamentID; // of an offer in a cup

    int m_currentPriceIndex = 0;
    int m_adsThisLevel = 0;
    bool m_showFreeExtraMoves = false;

    engine::Ref<Popup> m_retryPopup;
    engine::Delegate<> m_retry;
    engine::Delegate<> m_giveUp;
};

} // namespace game
