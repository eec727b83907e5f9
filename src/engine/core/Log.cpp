/*
 * Passes each message under one lock to the current target, the console unless another is set.
 * Messages meant to appear once are first looked up in a set of texts already told, which lasts
 * until the target changes.
 */
#include "engine/core/Log.h"

#include "engine/core/Object.h"

#include <cstdio>
#include <mutex>
#include <set>
#include <utility>

namespace engine {

namespace {
// Recursive, so a target that logs something itself doesn't deadlock.
std::recursive_mutex& Mutex() {
    static auto* mutex = new std::recursive_mutex; // workers may still write while the program ends
    return *mutex;
}

void WriteToConsole(LogLevel level, std::string_view text) {
    static constexpr const char* kPrefix[] = {"", "warning: ", "error: ", "exception: "};
    std::FILE* stream = level == LogLevel::Plain ? stdout : stderr;
    // The length is given because a string_view need not end in a zero.
    std::fprintf(stream, "%s%.*s\n", kPrefix[int(level)], int(text.size()), text.data());
    std::fflush(stream);
}

LogTarget g_target = &WriteToConsole;
auto& g_toldOnce = *new std::set<std::string, std::less<>>; // to this target; it stays as long as the mutex

void Write(LogLevel level, std::string_view text) {
    const std::lock_guard lock(Mutex());
    g_target(level, text);
}

bool IsNew(std::string_view text) {
    const std::lock_guard lock(Mutex());
    return g_toldOnce.emplace(text).second;
}
} // namespace

void Log(std::string_view text) {
    Write(LogLevel::Plain, text);
}
void LogWarning(std::string_view text) {
    Write(LogLevel::Warning, text);
}
void LogError(std::string_view text) {
    Write(LogLevel::Error, text);
}

void LogException(std::string_view where, const std::exception& exception) {
    Write(LogLevel::Exception, std::string(where) + ": " + exception.what());
}

void LogCurrentException(std::string_view where) noexcept {
    try {
        // Throws the handled exception again to sort it by type; outside a catch block this would
        // end the program. NothingThere must come before its base std::exception, or it would be
        // logged at every repeat.
        throw;
    } catch (const NothingThere& exception) {
        if (IsNew(std::string(where) + exception.what()))
            LogException(where, exception);
    } catch (const std::exception& exception) {
        LogException(where, exception);
    } catch (...) {
        Write(LogLevel::Exception, std::string(where) + ": unknown exception");
    }
}

// Shares its set with LogWarningOnce: a text told as one is not told again as the other.
void LogErrorOnce(std::string_view text) {
    if (IsNew(text))
        LogError(text);
}
void LogWarningOnce(std::string_view text) {
    if (IsNew(text))
        LogWarning(text);
}

LogTarget SetLogTarget(LogTarget target) {
    const std::lock_guard lock(Mutex());
    // Lets the new target get once-only messages the former one has already had.
    g_toldOnce.clear();
    return std::exchange(g_target, target ? target : &WriteToConsole);
}

} // namespace engine
