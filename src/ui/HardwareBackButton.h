// The device's back key.
#pragma once
#include "engine/data/DesignerEvent.h"
#include "framework/Singleton.h"

#include <vector>

namespace game {

// What the back key does on a screen, while this is enabled and no popup of a higher priority is open.
class HardwareBackButton final : public engine::Component {
public:
    static void Describe(engine::Describer<HardwareBackButton>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    friend class HardwareBackButtonManager;
    int m_priority = 0;
    engine::DesignerEvent<> m_action;
};

class HardwareBackButtonManager final : public SceneSingleton<HardwareBackButtonManager> {
public:
    static void Describe(engine::Describer<HardwareBackButtonManager>& type);
    void EachFrame() override;

    // One press: the screen's own action, or the popup on top closes as by a tap outside, or the player is asked whether to leave
    // the game.
    void TriggerBackAction();
    void QuitGame();

private:
    friend class HardwareBackButton;
    static HardwareBackButton* FindWinner();
    static inline std::vector<engine::Ref<HardwareBackButton>> m_backButtons; // in the order in which they were enabled
};

} // namespace game
