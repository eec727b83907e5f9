/*
 * Loads all players into memory at the start and finds them there by id, key or account. Callers
 * get pointers into the map, change the player in place and call Save to write the file. The
 * pointers stay valid while others are created, because a std::map doesn't move its elements and
 * nothing here removes any.
 */
#include "PlayerStore.h"

#include "framework/FileUtil.h"

#include <algorithm>

namespace server {

PlayerStore::PlayerStore(std::filesystem::path folder) : m_folder(std::move(folder)) {
    std::error_code ignored;
    // A folder that can't be opened gives an empty range, so the store begins without players.
    for (const auto& file : std::filesystem::directory_iterator(m_folder, ignored)) {
        Player player;
        // The id in the file is the key, not the file's name. Files that can't be read or have no
        // id are passed over.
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

// Type and id must both agree. An empty list has nothing in common with any other.
bool HaveCommon(const std::vector<rest::ExternalID>& some, const std::vector<rest::ExternalID>& others) {
    const auto isSame = [](const rest::ExternalID& a, const rest::ExternalID& b) { return a.Type == b.Type && a.Id == b.Id; };
    return std::ranges::find_first_of(some, others, isSame) != some.end();
}

std::vector<Player*> PlayerStore::FindByAccounts(const std::vector<rest::ExternalID>& accounts) {
    std::vector<Player*> result;
    for (auto& [id, player] : m_players)
        if (HaveCommon(player.accounts, accounts))
            result.push_back(&player);
    // Pairs compare the choice first and the time second: a chosen profile saved at 100 comes
    // before another saved at 200.
    std::ranges::sort(result, std::greater(),
                      [&](const Player* player) { return std::pair(HaveCommon(player->choices, accounts), player->lastSave); });
    return result;
}

void PlayerStore::Choose(Player& player, const std::vector<rest::ExternalID>& accounts) {
    // The player has to have one of these accounts already, or the loop doesn't reach it.
    for (Player* const each : FindByAccounts(accounts)) {
        std::erase_if(each->choices, [&](const rest::ExternalID& account) { return HaveCommon({account}, accounts); });
        if (each == &player)
            each->choices = accounts;
        // Saved here because Handle saves just the player who made the request.
        Save(*each);
    }
}

// Returns the player already there if the id is taken. Nothing is written until Save.
Player& PlayerStore::Create(const std::string& id) {
    Player& player = m_players[id];
    player.id = id;
    return player;
}

void PlayerStore::Save(const Player& player) const {
    game::FileUtil::WriteJSONFile(m_folder / (player.id + ".json"), player);
}

} // namespace server
