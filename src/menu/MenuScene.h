// Tells the game that the menu has begun, and keeps the player from it while something else goes on.
#pragma once
#include "engine/core/Component.h"

#include <string_view>
#include <vector>

namespace game {

class MenuController;
class PlayerProfile;

class MenuScene final : public engine::Component {
public:
    static constexpr std::string_view START_KEY = "MenuSceneStart"; // the message

    static void Describe(engine::Describer<MenuScene>& type);
    void WhenStarted() override;

    // Switches off what the scene lists for that, and swipes.
    void SetBusy(bool busy);
    int GetObjectivesCompleted() const;
    void SetObjectivesCompleted(int count);
    float GetProgress() const { return 1; }
    PlayerProfile* GetPlayerProfile() const;

private:
    engine::Ref<MenuController> m_menuController;
    std::vector<engine::Ref<engine::Component>> m_busyBehaviours;
    std::vector<engine::Ref<engine::SceneObject>> m_busyGameObjects;
};

} // namespace game
