// Where the shop's offers come from: the backend, or the game's own file while that can't be asked.
#pragma once
#include "backend/rest/ShopModels.h"
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "shop/ShopOfferInstance.h"

#include <functional>

namespace game {

class ShopOfferSource final : public engine::Component {
public:
    static void Describe(engine::Describer<ShopOfferSource>& type);
    void WhenCreated() override;

    // The offers in the order in which they are shown, and a number that tells one list from the next.
    engine::Event<const ShopOffers&, int> NewOffers;
    const ShopOffers& GetOffers() const { return m_shopOffers; }
    std::shared_ptr<ShopOfferInstance> GetOffer(std::string_view offerInstanceID) const;
    // Whether it can still be bought: while the player thinks it may end, or be bought on another phone.
    bool IsOnOffer(std::string_view offerInstanceID) const;
    // They came with the game.
    bool IsOffline() const { return m_isOffline; }

    // Brings the list up to date, if it is not, and tells the listeners. While that is going on it does nothing.
    void Refresh();
    bool IsRefreshing() const { return m_isRefreshing; }
    // The same for a list that has turned out to be old.
    void FetchAnew();
    // The same once the list is due, for a player whom the backend knows. Whatever shows offers calls it each frame; they stay as
    // they are while a popup is open.
    void AutoRefresh();
    // The store has begun to sell, or has stopped: the listeners hear of it with the next list.
    void FilterOffers();
    // After a purchase: counts it at once, then asks the backend.
    void CountPurchase(std::string_view offerInstanceID);

    bool IsOfferNew(const ShopOfferInstance& offer) const;
    void MarkOfferSeen(const ShopOfferInstance& offer);

    // In seconds from now; below 0 when the time has passed.
    double GetDailyDealTime() const;
    double GetDailyGiftTime() const;
    int GetTimeBetweenDailyGifts() const { return m_timeBetweenDailyGifts; } // in seconds
    // Asks whether the player wants to hear of the next gift, once its time is known.
    void AskForNotifications();

    // None, and an error in the log, for an offer that can't be shown or has no price.
    static std::shared_ptr<ShopOfferInstance> FromBackend(const rest::ShopOfferInstanceV2& input);

private:
    // Goes on while the device sleeps.
    struct Countdown {
        double seconds = 0; // from then on
        engine::Moment begin{};
        double GetTimeLeft() const { return seconds - std::chrono::duration<double>(begin.GetAge()).count(); }
        bool IsOver() const { return GetTimeLeft() < 0 || begin.GetUtc() > engine::GetUtcNow(); }
    };

    engine::Routine RefreshOffers();
    engine::Routine FetchOffers();
    bool TakeOver(const rest::GetShopOffersSuccessV2& response);
    bool IsDue() const;
    void Tell() { NewOffers.Raise(m_shopOffers, m_serial); }
    engine::Routine AskOnceTimeIsKnown();

    ShopOffers m_unfilteredOffers;
    ShopOffers m_shopOffers;
    int m_serial = 0;
    bool m_isRefreshing = false;
    bool m_isValid = false; // the backend was asked, whatever it said
    bool m_isOffline = false;
    bool m_lacksNetwork = false; // that is why: the backend is asked as soon as there is one
    std::string m_ostrelID;      // for whom the list is
    Countdown m_refresh;
    std::optional<Countdown> m_dealsEnd; // none when the backend doesn't say
    Countdown m_dailyGift;
    int m_timeBetweenDailyGifts = 0;
    bool m_isGiftTimeKnown = false;
    bool m_isAsking = false;

    struct SeenOffers {
        static void Describe(engine::Describer<SeenOffers>& type);
        std::vector<std::string> o;
    };
    SeenOffers m_seenOffers;
    bool m_hasForgottenOld = false; // offers that are gone leave the list once a run
};

} // namespace game
