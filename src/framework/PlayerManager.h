// Owner of the player's profile for the whole run. Nobody else saves it: they ask for a save, which happens late in the frame.
#pragma once
#include "framework/Singleton.h"

#include <memory>

namespace game {

class PlayerProfile;

class PlayerManager final : public Singleton<PlayerManager> {
public:
    static void Describe(engine::Describer<PlayerManager>& type);

    // None until the first load has ended. Another one may take its place whenever the cloud has a newer one.
    PlayerProfile* GetPlayerProfile() const { return m_playerProfile.get(); }
    void SavePlayerProfile() { m_saveRequested = true; }

private:
    std::shared_ptr<PlayerProfile> m_playerProfile;
    bool m_saveRequested = false;
};

} // namespace game
