/*
 * Passes each request on to Android classes through AndroidFunctionCaller; making the manager
 * marks the game as running and cancels what was scheduled, so notifications must be added after
 * that.
 */
#include "services/AndroidNotificationManager.h"

namespace game {

AndroidNotificationManager::AndroidNotificationManager() {
    m_taskSwitchIntentCaller.Call("SetIsRunning", {true});
    m_serviceClientCaller.Call("Prune");
    CancelAll();
}

void AndroidNotificationManager::Add(int64_t secondsFromNow, const std::string& id, int groupID, const std::string& title,
                                     const std::string& message, const std::string& buttonText) {
    m_serviceClientCaller.Call("AddUpdate", {id, groupID, title, message, buttonText, secondsFromNow});
}

} // namespace game
