// Hands notifications to the game's service on Android.
#pragma once
#include "services/AndroidFunctionCaller.h"
#include "services/NotificationClient.h"

namespace game {

// Both callers are members with initialisers, so they are ready before the constructor's body
// makes its first calls.
class AndroidNotificationManager final : public NotificationClient {
public:
    AndroidNotificationManager();
    void Add(int64_t secondsFromNow, const std::string& id, int groupID, const std::string& title, const std::string& message,
             const std::string& buttonText) override;
    void Cancel(const std::string& id) override { m_serviceClientCaller.Call("Cancel", {id}); }
    void CancelAll() override { m_serviceClientCaller.Call("CancelAll"); }

private:
    // Left without an instance: calls go out with number 0, which means a static method.
    AndroidFunctionCaller m_taskSwitchIntentCaller{"com.brixo.brixonotifications.BrixoTaskSwitchIntent"};
    // The true asks for an object of the class, whose number then goes with the calls.
    AndroidFunctionCaller m_serviceClientCaller{"com.brixo.brixonotifications.BrixoNotificationServiceClient", true};
};

} // namespace game
