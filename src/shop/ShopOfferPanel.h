// How a card shows an offer, or one thing of it. What a card lacks is left out.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "shop/ShopOfferInstance.h"
#include "ui/CurrencyDisplay.h"

namespace game {

class Popup;

class ShopOfferPanel final : public engine::Component {
public:
    // What praises an offer.
    struct Marks {
        bool mostPopular = false;
        bool bestValue = false;
        bool isNew = false; // to the player
        bool operator==(const Marks&) const = default;
    };
    // All that the card shows, so that only changes cost anything.
    struct OfferState {
        engine::Asset<engine::Sprite> image;
        std::string name; // a text
        int itemQuantity = 0;
        std::string contents; // of a bundle for money, one thing a line
        const CatalogueItem* item = nullptr;
        std::string description;                    // of a helper: what it does
        int unlockLevel = 0;                        // of a helper that can't be used yet, nor bought
        std::optional<engine::Colour> headerColour; // of a box
        engine::Asset<engine::Sprite> tagIcon;
        engine::Colour tagColour;
        std::string wheel; // the prize wheel that the card shows, and how good it has become
        CurrencyDisplay::Values price;
        bool hasPrice = true;
        int discount = 0;
        std::optional<CurrencyDisplay::Values> currencyContent;
        int extraFree = 0;
        bool isAvailable = true;
        bool hasTimer = false;
        Marks marks;
        bool operator==(const OfferState&) const = default;
    };
    static void Describe(engine::Describer<ShopOfferPanel>& type);
    void EachFrame() override;

    // Of the whole offer, or with an index of one of its things.
    static OfferState GetOfferState(const ShopOfferInstance& offer, const Marks& marks, int itemIndex = -1);

    void SetOffer(std::shared_ptr<ShopOfferInstance> offer, const Marks& marks);
    const std::shared_ptr<ShopOfferInstance>& GetOffer() const { return m_offer; }
    // The button that names the price, or none.
    engine::Button* GetOfferBuyButton() const { return m_price ? m_price->Button() : nullptr; }
    bool IsAvailable() const { return m_state.isAvailable; }

    // Buys it, or says that the player has it already.
    void OnClickPurchase();
    void OpenPurchaseDialog();

private:
    void OpenWardrobe(Popup& notice);
    void Show(const OfferState& state);
    void CelebratePurchase(const ShopOfferInstance& offer);
    void ShowPicture(const OfferState& state);
    void ShowWheel(const std::string& wheel);
    void ShowMarks(const OfferState& state);
    void ShowTimer();
    void WatchWhetherSeen();
    bool IsOnScreen() const;

    int m_itemIndex = -1;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Image> m_headerBackground;
    engine::Ref<engine::Image> m_boxTagIcon;
    engine::Ref<engine::SceneObject> m_boxTag;
    engine::Ref<engine::Image> m_tierFrame;
    engine::Ref<engine::SceneObject> m_spinnerHolder; // a prize wheel stands here instead of its picture
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::Text> m_extraText; // for how long, or from which level
    engine::Ref<engine::Text> m_itemQuantity;
    engine::Ref<engine::Text> m_contents;
    engine::Ref<CurrencyDisplay> m_price;
    engine::Ref<CurrencyDisplay> m_currencyContent;
    engine::Ref<CatalogueItemInfoDisplay> m_catalogueItemInfo;
    engine::Ref<engine::Text> m_reductionText;
    engine::Ref<engine::Text> m_extraFreeText;
    engine::Ref<engine::SceneObject> m_popularImage;
    engine::Ref<engine::SceneObject> m_bestValueImage;
    engine::Ref<engine::SceneObject> m_ownedImage;
    engine::Ref<engine::SceneObject> m_notPurchasable;
    engine::Ref<engine::SceneObject> m_exclamation;
    engine::Ref<engine::SceneObject> m_bought; // shows for a moment

    std::shared_ptr<ShopOfferInstance> m_offer;
    OfferState m_state;
    engine::Ref<engine::SceneObject> m_spinner;
    std::string m_shownWheel;
    bool m_hasState = false;
    int m_purchaseCount = 0;
    int m_shownTime = -1; // twice the minutes, and one more while the colon shows
    float m_visibleTime = 0;
};

} // namespace game
