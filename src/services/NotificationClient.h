// The notifications of the device that are still to come.
#pragma once
#include <cstdint>
#include <map>
#include <string>

namespace game {

class NotificationClient {
public:
    virtual ~NotificationClient() = default;
    // The device's own; where there is none, a list in the player's folder that developers can read.
    static NotificationClient& Get();

    virtual void Add(int64_t secondsFromNow, const std::string& id, int groupID, const std::string& title,
                     const std::string& message, const std::string& buttonText = {}) = 0;
    virtual void Cancel(const std::string& id) = 0;
    virtual void CancelAll() = 0;
};

} // namespace game
