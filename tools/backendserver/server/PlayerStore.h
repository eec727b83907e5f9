// Players as files in a folder, one each.
#pragma once
#include "Player.h"

#include <filesystem>
#include <functional>

namespace server {

class PlayerStore {
public:
    explicit PlayerStore(std::filesystem::path folder);

    Player* Find(const std::string& id);
    Player* FindByKey(const std::string& publicKey);
    // With any of those accounts; the one that they go on with comes first.
    std::vector<Player*> FindByAccounts(const std::vector<rest::ExternalID>& accounts);
    // From now on these accounts, which the player has, go on with this one; others that did are asked again.
    void Choose(Player& player, const std::vector<rest::ExternalID>& accounts);
    Player& Create(const std::string& id);
    void Save(const Player& player) const;

private:
    std::filesystem::path m_folder;
    std::map<std::string, Player> m_players;
};

bool HaveCommon(const std::vector<rest::ExternalID>& some, const std::vector<rest::ExternalID>& others);

} // namespace server
