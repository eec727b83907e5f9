// The page of the hub that shows what the shop offers.
#pragma once
#include "engine/canvas/Toggle.h"
#include "engine/core/RectTransform.h"
#include "engine/data/Template.h"
#include "framework/Singleton.h"
#include "shop/ShopOfferPanelCore.h"

#include <optional>

namespace game {

// A section of the page: cards of one kind.
struct ShopOfferPanelGroup {
    static void Describe(engine::Describer<ShopOfferPanelGroup>& type);

    engine::Ref<engine::RectTransform> m_section;
    engine::Ref<engine::RectTransform> m_childContainer;
    engine::Ref<engine::Toggle> m_tab; // behind which it lies
};

class ShopScreen final : public SceneSingleton<ShopScreen> {
public:
    static void Describe(engine::Describer<ShopScreen>& type);
    void WhenStarted() override;
    void WhenEnabled() override;
    void EachFrame() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

    // For the hub, when the player comes here: the offers may be old.
    void OnEnterScreen();

    // The card of the offer with that id; none when it has no card.
    ShopOfferPanelCore* GetShopOfferPanel(std::string_view offerID) const;
    // Both choose the tab and bring what is asked for into view.
    void ScrollShopOffer(const ShopOfferPanelCore& card);
    void ScrollToSection(ShopOfferType type);
    // The cards of these sections that are shown.
    std::vector<ShopOfferPanel*> GetDailyDeals() const { return GetCards(m_dailyDealsGroup); }
    std::vector<ShopOfferPanel*> GetCoinOffers() const { return GetCards(m_coinsGroup); }
    // What the page says of a shop without the backend.
    void EnableOfflineObjects(bool enable) const;
    // Takes all cards away, until the next offers.
    void Clear();
    // Whether the cards are still finding their places.
    bool IsLayingOut() const { return m_isLayingOut; }

private:
    struct PanelPlacement {
        const engine::Asset<engine::Template>* cardTemplate = nullptr; // none for an offer that is not shown here
        const ShopOfferPanelGroup* group = nullptr;
        bool operator==(const PanelPlacement&) const = default;
    };
    static std::vector<ShopOfferPanel*> GetCards(const ShopOfferPanelGroup& group);
    void ShowOffers(const ShopOffers& offers, int serial);
    PanelPlacement PanelType(const ShopOfferInstance& offer) const;
    bool NeedRepopulate(const ShopOffers& offers) const;
    void Repopulate(const ShopOffers& offers);
    void AddCard(const ShopOfferInstance& offer);
    void ShowSections(const ShopOffers& offers);
    void Show(const ShopOfferPanelGroup& group, bool mayBeShown);
    engine::Routine LayOut();
    bool OstrelIDAvailable();
    void ScrollTo(engine::Toggle* tab, const engine::RectTransform& target);
    bool FillsScreen() const;
    void CoverWorld(bool covers);

    engine::Asset<engine::Template> m_outfitDealTemplate;
    engine::Asset<engine::Template> m_doubleDealTemplate;
    engine::Asset<engine::Template> m_currencyDealTemplate;
    engine::Asset<engine::Template> m_gachaDealTemplate;
    engine::Asset<engine::Template> m_dailyGiftTemplate;
    engine::Asset<engine::Template> m_packTemplate;
    engine::Asset<engine::Template> m_helperTemplate;
    ShopOfferPanelGroup m_dailyDealsGroup;
    ShopOfferPanelGroup m_gachaDealsGroup;
    ShopOfferPanelGroup m_freeGiftGroup;
    ShopOfferPanelGroup m_coinsGroup;
    ShopOfferPanelGroup m_diamondsGroup;
    ShopOfferPanelGroup m_exchangeGroup; // coins for diamonds
    engine::Ref<engine::SceneObject> m_noDeals;
    std::vector<engine::Ref<engine::SceneObject>> m_offlineObjects;
    engine::Ref<engine::Text> m_offlineText; // which tells of the helpers while there are any
    engine::Ref<engine::SceneObject> m_offlineHelpers;

    struct Card {
        PanelPlacement placement;
        engine::Ref<ShopOfferPanelCore> core; // none for an offer without a card
    };
    std::vector<Card> m_cards; // as the offers
    int m_lastShopOfferSerial = -1;
    std::optional<ShopOfferType> m_awaitedSection; // to be shown once there are cards
    bool m_isLayingOut = false;
    bool m_coversWorld = false;
};

} // namespace game
