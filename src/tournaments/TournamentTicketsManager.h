// A level of a cup costs a ticket. Every day there are new ones, and more can be bought.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/core/Asset.h"
#include "engine/display/Sprite.h"
#include "framework/Singleton.h"
#include "player/PurchaseResult.h"

namespace engine {
class Text;
} // namespace engine

namespace game {

class TournamentTicketsManager final : public SceneSingleton<TournamentTicketsManager> {
public:
    static void Describe(engine::Describer<TournamentTicketsManager>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;

    const engine::Asset<engine::Sprite>& GetPurchaseTicketsSprite() const { return m_ticketSprite; }
    static bool HasTickets();

    // While there is a cup to play: brings the tickets of the days since the last time, and those of each day to come.
    void StartManager();
    void StopManager() { m_start = false; }
    // Tickets above the daily number are kept only at the end of a cup.
    void RefreshTournamentTickets(bool keepTicketOverflow);
    void RefreshTicketsOnNewTournamentFinish() { RefreshTournamentTickets(true); }
    void SpendTicket();
    void AddTicket();
    void PurchaseTickets();
    void UpdateTicketUI();

private:
    bool InventoryChanged();
    void OnPurchaseComplete(PurchaseResult result);

    engine::Asset<engine::Sprite> m_ticketSprite;
    engine::Ref<engine::Text> m_ticketsAmountText;
    engine::Ref<engine::Button> m_purchaseButton;
    bool m_start = false;
    bool m_isSelling = false; // the player is being asked
    int64_t m_nextDay = 0;
};

} // namespace game
