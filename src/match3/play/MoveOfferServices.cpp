/*
 * Answers a purchase by comparing the player's coins with the price, and shows a popup when they
 * fall short. No coins are taken here.
 */
#include "match3/play/MoveOfferServices.h"

#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/SimplePopupCreator.h"

namespace game {

void MoveOfferServices::Purchase(int coins, const PurchaseCallback& whenDone) {
    const PlayerProfile* profile = PlayerManager::CurrentProfile();
    // Without a profile the answer is the same as for too few coins.
    if (profile && profile->Inventory.Get("coins").Count() >= coins)
        return whenDone(PurchaseResult::Success);
    SimplePopupCreator popup;
    popup.SetupPopup("<NOT_ENOUGH_COINS_TITLE>", "", engine::Asset<engine::Sprite>("coin"));
    popup.AddOKButton();
    popup.CreatePopup();
    whenDone(PurchaseResult::Cancelled);
}

} // namespace game
