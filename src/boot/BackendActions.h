// What the developers' menu can ask the backend. Answers come in the log.
#pragma once
#include "engine/core/Component.h"

#include <memory>

namespace game {

class BackendActions final : public engine::Component {
public:
    static void Describe(engine::Describer<BackendActions>& type);

    // For scenes without the start-up, where nobody has told the backend of the player.
    void IntroducePlayer();
    // Which profiles belong to the player's accounts, and whether this phone has the newest save.
    engine::Routine LookUpAccounts();
    // How long an answer takes.
    void Ping();

private:
    class PingJob;
    void TellPing();

    std::shared_ptr<PingJob> m_ping;
};

} // namespace game
