// Looks after each frame whether the player's money went where his book says.
#pragma once
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/Store.h"

#include <fmt/format.h>
#include <set>

namespace test {

// Stands in front of the store and counts who has paid.
class PaidStore final : public engine::Object, public game::Store {
public:
    // By now m_store already refers to the store that was set before, because members are
    // initialised ahead of this body. The destructor puts that one back.
    PaidStore() { game::Store::Set(this); }
    ~PaidStore() override { game::Store::Set(&m_store); }

    // A set, so a receipt that is delivered twice still counts as one payment.
    std::set<std::string> receipts;

private:
    void Initialise(const game::StoreListener& listener, const game::IAPCatalogue& products) override {
        m_listener = listener;
        // Only the answer to a purchase is led through Deliver; the other two go straight to the
        // listener. The watch therefore has to exist before the store is initialised, or no
        // receipt is seen.
        m_store.Initialise({listener.initialised, engine::Bind<&PaidStore::Deliver>(this), listener.failed}, products);
    }
    std::optional<game::StoreProduct> FindProduct(std::string_view product) const override {
        return m_store.FindProduct(product);
    }
    void Buy(const std::string& product) override { m_store.Buy(product); }
    void Confirm(const game::StorePurchase& purchase) override { m_store.Confirm(purchase); }
    void Deliver(const game::StorePurchase& purchase) {
        // Noted before the listener hears of it, so a payment counts even if nothing comes of it.
        receipts.insert(purchase.receipt);
        m_listener.purchased(purchase);
    }

    game::Store& m_store = game::Store::Get();
    game::StoreListener m_listener;
};

// Keeps the coins and the newest entry from the last look. At the next one, the old coins and the
// entries since then must add up to the new coins: 500 with entries of -120 and +50 must give 430.
class MoneyWatch {
public:
    // Once a frame.
    void Look() {
        const game::PlayerProfile* const player = game::PlayerManager::CurrentProfile();
        if (!player)
            return;
        const auto& book = player->Inventory.GetTransactionLog();
        const int64_t coins = player->Inventory.Get("coins").Count();
        int64_t explained = m_coins;
        size_t next = book.size();
        // Goes back from the end to the entry after the last known one. If that is not found, next
        // ends at 0 and the whole book is read.
        while (next > 0 && book[next - 1]->id != m_last)
            --next;
        // For another profile, or at the first look, nothing is read: its coins are simply where
        // the count begins.
        for (; next < book.size() && m_player == player; ++next)
            explained += Read(*book[next]);
        if (m_player == player && coins != explained)
            m_problems += fmt::format("\n  {} coins, and {} by his book", coins, explained);
        m_player = player;
        m_coins = coins;
        m_last = book.empty() ? "" : book.back()->id;
    }

    // What went wrong so far; empty when all is well.
    std::string FindProblems() const {
        // To be asked when no purchase is under way, for a receipt is noted before its entry is in
        // the book. Two receipts with one entry are reported as a problem.
        return m_store.receipts.size() == m_delivered
                   ? m_problems
                   : m_problems + fmt::format("\n  {} payments, {} deliveries", m_store.receipts.size(), m_delivered);
    }

private:
    // What it changes in coins.
    int64_t Read(const game::TransactionLogEntry& entry) {
        int64_t change = 0;
        bool isPaid = false;
        std::string text(game::GetEnumName(entry.type));
        for (const game::InventoryItem& item : entry.items) {
            if (item.id == "coins")
                change += item.counter.gained - item.counter.spent;
            // Paying means giving coins or diamonds; a spent life or booster doesn't make a
            // purchase.
            isPaid |= item.counter.spent > 0 && (item.id == "coins" || item.id == "diamonds");
            // The text holds the type and every change with its sign, so two purchases of the same
            // thing at the same price read alike.
            text += fmt::format(" {} {:+}", item.id, item.counter.gained - item.counter.spent);
        }
        // Adds one for each entry of a real purchase, to be compared with the receipts.
        m_delivered += entry.type == game::TransactionType::IAP;
        const int64_t now = game::TimeUtil::GetUnixTimestampNow();
        if (isPaid) {
            constexpr int64_t kDoubleTap = 3; // seconds
            // The same text 2 seconds later is a problem, 3 seconds later it is not. Time is kept
            // in whole seconds.
            if (const auto before = m_bought.find(text); before != m_bought.end() && now - before->second < kDoubleTap)
                m_problems += "\n  bought twice at once: " + text;
            // Set after every purchase, so the next is measured from the latest and not from the
            // first.
            m_bought[text] = now;
        }
        return change;
    }

    PaidStore m_store;
    const game::PlayerProfile* m_player = nullptr;
    int64_t m_coins = 0;
    std::string m_last; // the newest entry that is known
    std::map<std::string, int64_t> m_bought;
    size_t m_delivered = 0;
    std::string m_problems;
};

} // namespace test
