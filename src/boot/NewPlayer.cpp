#include "boot/NewPlayer.h"

#include "framework/PlayerManager.h"
#include "framework/Transaction.h"
#include "match3/model/Match3Settings.h"

namespace game {

void InitialiseProfileIfNew() {
    std::vector<InventoryItem> items;
    for (const InitialItem& item : Match3Settings::Instance().InitialInventory)
        items.emplace_back(item.ID, item.Count);
    PlayerManager::Instance()->InitialiseProfileIfNew(items);
}

} // namespace game
