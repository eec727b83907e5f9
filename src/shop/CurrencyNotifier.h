// Coins and diamonds of transactions on their way to their counters.
#pragma once
#include "engine/core/Object.h"
#include "player/Transaction.h"

namespace game {

class CurrencyNotifier final : public engine::Object {
public:
    // For every transaction, in the moment in which it is applied: what it brings flies in from the middle of the screen.
    void Notify(const Transaction& transaction);
    // While it is delayed, what comes waits, and its counter with it. Then it flies all together.
    void Delay(bool delay);

private:
    static void Fly(int64_t coins, int64_t diamonds);

    bool m_isDelaying = false;
    int64_t m_delayedCoins = 0;
    int64_t m_delayedDiamonds = 0;
    int64_t m_netDiamonds = 0; // of all transactions
};

} // namespace game
