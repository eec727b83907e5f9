// The way to the people who help players: questions and answers, a conversation, and a mark for what they have written.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Json.h"

namespace game {

// What the support service offers.
class SupportSdk : public engine::Component {
public:
    static void Describe(engine::Describer<SupportSdk>& type) { type.Base<Component>(); }
    virtual void LogIn(const std::string& id, const std::string& name) = 0;
    virtual void LogOut() = 0;
    virtual void ShowFAQ(const engine::Json& metadata) = 0;
    virtual void ShowConversation(const engine::Json& metadata) = 0;
    virtual void RequestUnreadMessageCount() = 0;

    engine::Event<const std::string&> MessageCount; // as text
    engine::Event<> SessionEnded;
};

// Beside a SupportSdk. Without one there is nobody to ask, and the buttons do nothing.
class SupportController final : public engine::Component {
public:
    static void Describe(engine::Describer<SupportController>& type);
    void WhenStarted() override;

    // As who plays now.
    void LogIn();
    void LogOut();
    void ShowFAQ();
    void ShowConversation();

private:
    void ProfileLoaded();
    void GetUnreadMessageCount();
    void HandleMessageCount(const std::string& text);
    engine::Json GetConfig() const;

    engine::Ref<engine::SceneObject> m_settingsNotification; // on the button that leads to the settings
    engine::Ref<engine::SceneObject> m_supportNotification;
    engine::Ref<SupportSdk> m_supportSdk;
    std::string m_player; // the id of who is logged in
};

} // namespace game
