#include "boot/NewPlayer.h"

#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/Transaction.h"

namespace game {

void InitialiseProfileIfNew() {
    std::vector<InventoryItem> items;
    for (const InitialItem& item : Match3Settings::Instance().InitialInventory)
        items.emplace_back(item.ID, item.Count);
    PlayerManager::Instance()->InitialiseProfileIfNew(items);
}

} // namespace game
