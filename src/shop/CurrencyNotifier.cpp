/*
 * Sums up the coins and diamonds of a transaction and either lets them fly at once or, during a
 * delay, gathers them and holds their counters. Ending the delay frees the counters and sends off
 * what was gathered. Spending goes into the sums too, but only a positive sum flies.
 */
#include "shop/CurrencyNotifier.h"

#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/CurrencyRenderer.h"
#include "ui/PopupManager.h"

namespace game {

void CurrencyNotifier::Notify(const Transaction& transaction) {
    int64_t coins = 0, diamonds = 0;
    for (const InventoryItem& item : transaction.items) {
        if (item.id == PlayerProfile::ms_SoftCurrencyID)
            coins += item.counter.Count();
        else if (item.id == PlayerProfile::ms_HardCurrencyID)
            diamonds += item.counter.Count();
    }
    // After +50, a spending of 20 leaves 30 and sets a peak; one of 60 leaves -10 and sets none.
    m_netDiamonds += diamonds;
    if (const PlayerProfile* const profile = PlayerManager::CurrentProfile(); profile && diamonds < 0 && m_netDiamonds >= 1)
        CurrencyRenderer::SetPeakValue(CurrencyType::Diamonds, profile->GetHardCurrency());
    if (!m_isDelaying)
        return Fly(coins, diamonds);
    m_delayedCoins += coins;
    m_delayedDiamonds += diamonds;
    if (coins != 0)
        CurrencyRenderer::HoldAtCurrent(CurrencyType::Coins, true);
    if (diamonds != 0)
        CurrencyRenderer::HoldAtCurrent(CurrencyType::Diamonds, true);
}

void CurrencyNotifier::Delay(bool delay) {
    if (std::exchange(m_isDelaying, delay) == delay || delay)
        return;
    // Before Fly, since a flight may hold the counter anew, as GemFlyerBurst::FlyToRenderer does,
    // and this would undo it.
    CurrencyRenderer::HoldAtCurrent(CurrencyType::Coins, false);
    CurrencyRenderer::HoldAtCurrent(CurrencyType::Diamonds, false);
    Fly(std::exchange(m_delayedCoins, 0), std::exchange(m_delayedDiamonds, 0));
}

void CurrencyNotifier::Fly(int64_t coins, int64_t diamonds) {
    PopupManager* const popups = PopupManager::Instance();
    if (popups && coins > 0)
        popups->FlyCurrency(CurrencyType::Coins, int(coins));
    if (popups && diamonds > 0)
        popups->FlyCurrency(CurrencyType::Diamonds, int(diamonds));
}

} // namespace game
