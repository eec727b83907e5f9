#include "shop/ShopOfferPanelCore.h"

#include "fashion/CatalogueHandler.h"
#include "shop/ShopManager.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Bind;

void ShopOfferPanelCore::Describe(engine::Describer<ShopOfferPanelCore>& type) {
    type.Base<Component>();
}

void ShopOfferPanelCore::SetOffer(std::shared_ptr<ShopOfferInstance> offer, const ShopOfferPanel::Marks& marks) {
    m_offer = std::move(offer);
    for (ShopOfferPanel* const panel : GetOfferPanels())
        panel->SetOffer(m_offer, marks);
}

engine::Button* ShopOfferPanelCore::GetOfferBuyButton() const {
    const std::vector<ShopOfferPanel*> panels = GetOfferPanels();
    return panels.empty() ? nullptr : panels[0]->GetOfferBuyButton();
}

void ShopOfferPanelCore::OnClickPurchase() {
    ShopManager* const shop = ShopManager::Instance();
    if (!shop || !m_offer)
        return;
    switch (m_offer->PurchaseType()) {
    case ShopPurchaseType::IAP:
        if (m_offer->ClientInfo.OfferType == ShopOfferType::Diamonds)
            AskForDiamonds();
        else
            PurchaseIAP();
        break;
    case ShopPurchaseType::Gacha:
        shop->OpenGachaPurchasePopup(*m_offer);
        break;
    case ShopPurchaseType::Inventory:
        shop->PurchaseInventoryShopOffer(*m_offer, TransactionEnvironment::Shop);
        break;
    case ShopPurchaseType::GachaSpinner:
        shop->OpenGachaSpinnerPurchasePopup(*m_offer);
        break;
    }
}

void ShopOfferPanelCore::AskForDiamonds() {
    const IAPCatalogue::IAP* const product = IAPCatalogue::Instance().Get(m_offer->InstanceCost.IAP);
    const std::optional<StoreProduct> price = ShopManager::Instance()->LookupIAPProduct(m_offer->InstanceCost.IAP);
    SimplePopupCreator question;
    question.SetupPopupForType(
        "<" + m_offer->ClientInfo.Name + ">", "",
        CatalogueHandler::Instance()->GetCatalogueManager().m_thumbnailManager.GetThumbnail(m_offer->ClientInfo.Icon),
        SimplePopupCreator::PopupType::AmountUnderImage);
    question.HasImageAmount = product ? std::max(product->IsAutoDiamondPack(), product->IsAutoCoinPack()) : 0;
    question.AddButtons({{price ? price->localisedPriceText : "<BUY>", true, Bind<&ShopOfferPanelCore::BuyPressed>(this)}});
    question.CreatePopup();
}

void ShopOfferPanelCore::BuyPressed(Popup&) {
    PurchaseIAP();
}

void ShopOfferPanelCore::PurchaseIAP() {
    ShopManager& shop = *ShopManager::Instance();
    const IAPCatalogue::IAP* const product = IAPCatalogue::Instance().Get(m_offer->InstanceCost.IAP);
    if (product && !product->Items.empty() && product->Items[0].ID.starts_with("spinner"))
        return shop.OpenGachaSpinnerPurchasePopup(*m_offer);
    const auto purchase = std::make_shared<IAPEvent>();
    purchase->ProductID = m_offer->InstanceCost.IAP;
    purchase->ShopOfferInstanceID = m_offer->OfferInstanceID;
    purchase->Notifier = Bind<&ShopManager::Notify>(&shop);
    shop.StartRoutine(shop.PurchaseItem(purchase));
}

} // namespace game
