// Calls into the part of the game that is written for Android. What fails there is logged, and the caller gets the value it
// chose.
#pragma once
#include "engine/core/Routine.h"
#include "engine/data/Json.h"
#include "framework/Service.h"

namespace game {

// The way there. By itself there is no Android. Calls throw when they fail.
class AndroidPlatform : public Service<AndroidPlatform> {
public:
    virtual bool IsPresent() { return false; }
    // A new object of the class, made with the current activity; its number goes with calls to it.
    virtual int MakeInstance(const std::string& className);
    // 0 for a static method. The result is null for one that gives nothing.
    virtual engine::Json Call(const std::string& className, int instance, const std::string& method,
                              const std::vector<engine::Json>& arguments);

    virtual bool HasPermission(const std::string& /*permission*/) { return true; }
    // Done once the player has answered.
    virtual std::shared_ptr<engine::AsyncOperation> RequestPermissions(const std::vector<std::string>& /*permissions*/) {
        return {};
    }
};

// The game's own small class over there.
inline constexpr const char* kCustomClass = "com.brixo.custom.Custom";
// An argument that only the platform has: it hands over the activity that runs, which is also a context, in place of this text.
inline constexpr const char* kCurrentActivity = "currentActivity";

class AndroidFunctionCaller {
public:
    explicit AndroidFunctionCaller(std::string className, bool makesInstance = false);

    // False when it failed.
    bool Call(const std::string& method, const std::vector<engine::Json>& arguments = {}) const;
    engine::Json Call(const std::string& method, const std::vector<engine::Json>& arguments,
                      const engine::Json& failureValue) const;

private:
    std::string m_className;
    int m_instance = 0;
};

} // namespace game
