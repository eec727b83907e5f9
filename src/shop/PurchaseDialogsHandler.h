// The popups of purchases: what is sold, what it costs, and where the missing coins come from.
#pragma once
#include "engine/core/Component.h"
#include "services/ActionPurchase.h"
#include "shop/Purchaseable.h"
#include "ui/SimplePopupCreator.h"

namespace game {

class CatalogueItem;

class PurchaseDialogsHandler final : public engine::Component {
public:
    static void Describe(engine::Describer<PurchaseDialogsHandler>& type);

    // What follows the player's answer. Without a call there is no such button; none of the buttons closes the popup.
    struct Answers {
        engine::Delegate<Popup&> buy;
        engine::Delegate<Popup&> watchAd;
        engine::Delegate<Popup&> closedByPlayer;
    };
    SimplePopup* CreateSpendPopup(const Purchaseable& item, const Answers& answers);

    // Offers the pack of coins that helps best. Once it is bought the popup closes and "try again" is called.
    SimplePopup* NotEnoughSoftCurrencyPopup(int coinsNeeded, const engine::Delegate<>& tryAgain,
                                            const engine::Delegate<Popup&>& closedByPlayer);

    // For the texts of the popups that come from now on.
    void SetVariable(std::string tag, VariableContext value) { m_variables.insert_or_assign(std::move(tag), std::move(value)); }

private:
    // What a popup says of the thing that is sold.
    struct Contents {
        std::string title{};
        std::string text{};
        engine::Asset<engine::Sprite> image{};
        SimplePopupCreator::PopupType type = SimplePopupCreator::PopupType::Original;
        int amount = 0;
        TextWithTimer::TimerType timer = TextWithTimer::TimerType::None;
        int discount = 0;
        std::string oldPrice{};
        const CatalogueItem* catalogueItem = nullptr;
    };
    struct MissingCoins {
        int coins;
        engine::Delegate<> tryAgain;
    };
    struct MissingDiamonds {
        int diamonds;
        engine::Delegate<Popup&> callOff;
    };

    Contents GetContents(const Purchaseable& item) const;
    Contents GetContents(ActionPurchaseType action) const;
    void DescribeDiaryReward(Contents& contents, const Purchaseable& item) const;
    void DescribeOffer(Contents& contents, const Purchaseable& item) const;
    void DescribeItems(Contents& contents, const std::vector<ShopOfferItem>& items) const;
    std::string GetPrice(const Purchaseable& item, SimplePopupCreator::PopupType type) const;
    ButtonParameter OfferDiamonds(int missing, const Answers& answers);
    void GetDiamonds(Popup& popup, MissingDiamonds missing);
    void GetCoins(Popup& popup, MissingCoins missing);
    // Both look for the pack once more, as the offers may have come only now. Without one the player hears why.
    engine::Routine NoIAPPopup(engine::Ref<SimplePopup> popup, MissingCoins missing);
    engine::Routine NoIAPPopup(engine::Ref<SimplePopup> popup, MissingDiamonds missing);
    engine::Routine BuyIAP(engine::Ref<SimplePopup> popup, std::shared_ptr<ShopOfferInstance> pack,
                           engine::Delegate<> whenBought);
    engine::Routine TellThatNothingIsSold(engine::Ref<SimplePopup> popup);

    engine::Asset<engine::Sprite> m_coinImage;
    engine::Asset<engine::Sprite> m_ticketImage;
    StringVariableContextDictionary m_variables;
};

} // namespace game
