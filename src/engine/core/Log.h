// The game's log: short plain messages, readable by tests. Any thread may write.
#pragma once
#include <exception>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Plain, Warning, Error, Exception };

void Log(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);
void LogException(std::string_view where, const std::exception& exception);
// For use inside a catch block: logs whatever is being handled.
void LogCurrentException(std::string_view where) noexcept;

// The same message once a run; for what would otherwise repeat every frame.
void LogErrorOnce(std::string_view text);
void LogWarningOnce(std::string_view text);

// Who gets the messages instead of the console; none sets the console back. Returns the one before.
using LogTarget = void (*)(LogLevel level, std::string_view text);
LogTarget SetLogTarget(LogTarget target);

} // namespace engine
