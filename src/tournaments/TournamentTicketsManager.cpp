/*
 * Keeps the player's stock of cup tickets, which lives in the profile's inventory, and the counter
 * and buy button that show it. StartManager catches up when a new day has begun since the last
 * refill, and EachFrame then refills at the start of the next day until StopManager. Refills,
 * spending and single gifts go through Change, so each is booked as a typed transaction. An
 * inventory message redraws the counter, whoever changed the stock.
 */
#include "tournaments/TournamentTicketsManager.h"

#include "engine/text/Text.h"
#include "framework/InstantMessageSystem.h"
#include "framework/TimeUtil.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/ShopManager.h"

#include <fmt/format.h>

namespace game {

namespace {

int GetTickets() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? profile->GetTournamentTickets() : 0;
}

int GetMaxTickets() {
    return Match3Settings::Instance().TournamentTicketsSettings.MaxTickets;
}

// More of them, or fewer for a change below zero.
void Change(TransactionType type, int change) {
    Transaction transaction(type, TransactionEnvironment::Tournament);
    // Gain and loss are two separate numbers, neither below zero: a change of 3 becomes 3 and 0, a
    // change of -2 becomes 0 and 2.
    transaction.items.emplace_back(PlayerProfile::ms_tournamentTickets, std::max(change, 0), std::max(-change, 0));
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
        profile->Inventory.ApplyTransaction(transaction);
}

} // namespace

void TournamentTicketsManager::Describe(engine::Describer<TournamentTicketsManager>& type) {
    type.Base<Component>()
        .Field<&TournamentTicketsManager::m_ticketSprite>("m_ticketSprite")
        .Field<&TournamentTicketsManager::m_ticketsAmountText>("m_ticketsAmountText")
        .Field<&TournamentTicketsManager::m_purchaseButton>("m_purchaseButton")
        .Action("PurchaseTickets", &TournamentTicketsManager::PurchaseTickets);
}

void TournamentTicketsManager::WhenCreated() {
    if (!RegisterInstance())
        return;
    if (m_purchaseButton)
        m_purchaseButton->OnClick().Add(engine::Bind<&TournamentTicketsManager::PurchaseTickets>(this));
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED,
                                      engine::Bind<&TournamentTicketsManager::InventoryChanged>(this));
}

void TournamentTicketsManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED,
                                         engine::Bind<&TournamentTicketsManager::InventoryChanged>(this));
}

// Boxes and presents may hold tickets too.
bool TournamentTicketsManager::InventoryChanged() {
    UpdateTicketUI();
    ShopManager* const shop = ShopManager::Instance();
    // Without m_isSelling, a ticket that arrives at another time would call off a purchase that
    // has nothing to do with tickets.
    if (m_isSelling && HasTickets() && shop)
        shop->CallOffPurchase(); // they have come by themselves
    return false;
}

bool TournamentTicketsManager::HasTickets() {
    return GetTickets() > 0;
}

void TournamentTicketsManager::StartManager() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    m_start = true;
    m_nextDay = TimeUtil::GetStartOfNextDay();
    // The cup's manager calls this for each playable record it sets up, so the saved date has to
    // keep a second call on the same day from refilling spent tickets.
    if (TimeUtil::IsNewUtcDay(profile->LastTournamentTicketFillDate))
        RefreshTournamentTickets(false);
    UpdateTicketUI();
}

void TournamentTicketsManager::EachFrame() {
    if (!m_start || TimeUtil::GetUnixTimestampNow() < m_nextDay)
        return;
    // Moved on along with the refill, or the next frame would refill again.
    m_nextDay = TimeUtil::GetStartOfNextDay();
    RefreshTournamentTickets(false);
    UpdateTicketUI();
}

void TournamentTicketsManager::RefreshTournamentTickets(bool keepTicketOverflow) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    // The date is written even if no ticket changes, so the day counts as filled. After the end of
    // a cup this also keeps StartManager from cutting the surplus on that same day.
    profile->LastTournamentTicketFillDate = TimeUtil::GetUnixTimestampNow();
    // With a maximum of 5, a stock of 2 gives 3, which are added. A stock of 7 gives -2, which are
    // taken away unless the overflow is to be kept.
    const int missing = GetMaxTickets() - GetTickets();
    if (missing > 0 || (missing < 0 && !keepTicketOverflow))
        Change(TransactionType::TournamentTicketsRefresh, missing);
    PlayerManager::SavePlayerProfile();
}

void TournamentTicketsManager::SpendTicket() {
    if (!HasTickets())
        return;
    Change(TransactionType::UseTournamentTicket, -1);
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AddRefundable(PlayerProfile::ms_tournamentTickets, 1);
    UpdateTicketUI();
}

// Doesn't look at the maximum, so 5/5 may become 6/5 until a refill cuts it.
void TournamentTicketsManager::AddTicket() {
    Change(TransactionType::TournamentTicketsRefresh, 1);
    UpdateTicketUI();
}

void TournamentTicketsManager::PurchaseTickets() {
    ShopManager* const shop = ShopManager::Instance();
    if (!shop || GetTickets() >= GetMaxTickets())
        return;
    m_isSelling = shop->PurchaseAction({.type = ActionPurchaseType::PurchaseTournamentTickets,
                                        .cost = Match3Settings::Instance().TournamentTicketsSettings.Cost,
                                        .environment = TransactionEnvironment::Tournament,
                                        .whenDone = engine::Bind<&TournamentTicketsManager::OnPurchaseComplete>(this)});
}

void TournamentTicketsManager::OnPurchaseComplete(PurchaseResult result) {
    m_isSelling = false;
    if (result != PurchaseResult::Cancelled)
        UpdateTicketUI();
}

void TournamentTicketsManager::UpdateTicketUI() {
    const int tickets = GetTickets();
    if (m_ticketsAmountText)
        m_ticketsAmountText->SetText(fmt::format("{}/{}", tickets, GetMaxTickets()));
    // The button shows at zero tickets, while PurchaseTickets itself accepts a call at a stock
    // below the maximum.
    if (m_purchaseButton)
        m_purchaseButton->GetObject().SetActive(tickets == 0);
}

} // namespace game
