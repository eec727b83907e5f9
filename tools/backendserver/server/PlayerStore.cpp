#include "PlayerStore.h"

#include "engine/data/Files.h"
#include "framework/FileUtil.h"

#include <algorithm>

namespace server {

PlayerStore::PlayerStore(std::filesystem::path folder) : m_folder(std::move(folder)) {
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(m_folder, ignored)) {
        Player player;
        if (file.path().extension() == ".json" && game::FileUtil::ReadJSONFile(file.path(), player) && !player.id.empty())
            m_players[player.id] = std::move(player);
    }
}

Player* PlayerStore::Find(const std::string& id) {
    const auto found = m_players.find(id);
    return found == m_players.end() ? nullptr : &found->second;
}

Player* PlayerStore::FindByKey(const std::string& publicKey) {
    for (auto& [id, player] : m_players)
        if (std::ranges::count(player.keys, publicKey, &Key::publicKey) > 0)
            return &player;
    return nullptr;
}

bool HasAccount(const Player& player, const rest::ExternalID& account) {
    return std::ranges::any_of(player.accounts,
                               [&](const rest::ExternalID& each) { return each.Type == account.Type && each.Id == account.Id; });
}

std::vector<Player*> PlayerStore::FindByAccounts(const std::vector<rest::ExternalID>& accounts) {
    std::vector<Player*> result;
    for (auto& [id, player] : m_players)
        if (std::ranges::any_of(accounts, [&](const rest::ExternalID& account) { return HasAccount(player, account); }))
            result.push_back(&player);
    std::ranges::sort(result, std::greater(),
                      [](const Player* player) { return std::pair(player->activeSince, player->lastSave); });
    return result;
}

Player& PlayerStore::Create(const std::string& id) {
    Player& player = m_players[id];
    player.id = id;
    return player;
}

void PlayerStore::Save(const Player& player) const {
    game::FileUtil::WriteJSONFile(m_folder / (player.id + ".json"), player);
}

} // namespace server
