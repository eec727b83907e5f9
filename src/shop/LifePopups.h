// What the player is told and offered about lives.
#pragma once
#include "match3/play/LifeServices.h"
#include "shop/CurrencyRenderer.h"
#include "ui/SimplePopup.h"

namespace game {

class LifeManager;

class LifePopups final : public engine::Object, public LifeServices {
public:
    bool IsAdvertReady(LifePurchaseType type) override;
    bool PurchaseAction(const LifePurchase& purchase, const PurchaseCallback& whenDone) override;
    void ShowStatusPopup() override;
    void CallOffPurchase() override;
    void CounterTapped() override;
    int GetDanceRank() override;
    bool AreCoinsArriving() override { return CurrencyRenderer::IsArriving(CurrencyType::Coins); }

private:
    void ShowFilling(LifeManager& lives);
    void Follow(engine::Ref<SimplePopup>& place, SimplePopup* popup);
    void LifeCountChanged();

    // These follow what becomes of the lives while they are open.
    engine::Ref<SimplePopup> m_filling;
    engine::Ref<SimplePopup> m_endless;
};

} // namespace game
