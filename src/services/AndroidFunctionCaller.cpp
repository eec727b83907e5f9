/*
 * Calls methods of Android classes by name and keeps standard exceptions away from the caller.
 * Both forms of Call go through TryCall, which gives no value on failure; one turns that into
 * false, the other into failureValue.
 */
#include "services/AndroidFunctionCaller.h"

#include "engine/core/Log.h"

#include <fmt/format.h>
#include <optional>
#include <stdexcept>

namespace game {

namespace {

void LogFailure(std::string_view operation, std::string_view name, const std::exception& exception) {
    engine::LogError(fmt::format("{} ** FAILED ** for '{}', '{}'", operation, name, exception.what()));
}

std::optional<engine::Json> TryCall(std::string_view operation, const std::string& className, int instance,
                                    const std::string& method, const std::vector<engine::Json>& arguments) {
    // Off Android this ends quietly, without a log entry. The check also keeps the call away from
    // the base AndroidPlatform, whose Call throws.
    if (!AndroidPlatform::Get().IsPresent())
        return std::nullopt;
    try {
        return AndroidPlatform::Get().Call(className, instance, method, arguments);
    } catch (const std::exception& exception) {
        LogFailure(operation, className + "." + method, exception);
        return std::nullopt;
    }
}

} // namespace

int AndroidPlatform::MakeInstance(const std::string& /*className*/) {
    throw std::logic_error("this is not Android");
}

engine::Json AndroidPlatform::Call(const std::string& /*className*/, int /*instance*/, const std::string& /*method*/,
                                   const std::vector<engine::Json>& /*arguments*/) {
    throw std::logic_error("this is not Android");
}

AndroidFunctionCaller::AndroidFunctionCaller(std::string className, bool makesInstance) : m_className(std::move(className)) {
    // Without a platform, or when MakeInstance throws, m_instance is not assigned and the object
    // can still be used.
    if (!makesInstance || !AndroidPlatform::Get().IsPresent())
        return;
    try {
        m_instance = AndroidPlatform::Get().MakeInstance(m_className);
    } catch (const std::exception& exception) {
        LogFailure("GetAndroidClass", m_className, exception);
    }
}

bool AndroidFunctionCaller::Call(const std::string& method, const std::vector<engine::Json>& arguments) const {
    // True means that the call went through, whatever it returned. Whether m_instance is 0 decides
    // only the label in the log; the number itself is passed on.
    return TryCall(m_instance ? "Call(void)" : "CallStatic(void)", m_className, m_instance, method, arguments).has_value();
}

engine::Json AndroidFunctionCaller::Call(const std::string& method, const std::vector<engine::Json>& arguments,
                                         const engine::Json& failureValue) const {
    // A failure looks the same as a method that returned failureValue, so a caller that must tell
    // them apart needs a value that the method can't return.
    return TryCall(m_instance ? "Call" : "CallStatic", m_className, m_instance, method, arguments).value_or(failureValue);
}

} // namespace game
