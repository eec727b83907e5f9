/*
 * Collects pause and focus notices in a queue and raises their events later, in the order they
 * came, when RaiseNotices runs. Quitting skips the queue: its event is raised at once, and only by
 * the first call until Reset.
 */
#include "engine/core/Application.h"

#include <malloc.h>
#include <vector>

namespace engine {

namespace {
struct Notice {
    enum class Kind { Pause, Focus } kind;
    bool on;
};
struct State {
    Event<bool> pause;
    Event<bool> focus;
    Event<> quit;
    std::vector<Notice> notices;
    bool quitting = false;
};
State& TheState() {
    // Never deleted, so the events stay valid for destructors that run while the program ends.
    static auto* state = new State;
    return *state;
}
} // namespace

Event<bool>& Application::OnPause() {
    return TheState().pause;
}
Event<bool>& Application::OnFocusChanged() {
    return TheState().focus;
}
Event<>& Application::OnQuit() {
    return TheState().quit;
}

void Application::Quit() {
    if (!std::exchange(TheState().quitting, true))
        TheState().quit.Raise();
}
bool Application::IsQuitting() {
    return TheState().quitting;
}

void Application::ReturnFreeMemory() {
#if defined(__GLIBC__)
    malloc_trim(0);
#elif defined(M_PURGE)
    mallopt(M_PURGE, 0);
#endif
}

void Application::NotifyPause(bool paused) {
    TheState().notices.push_back({Notice::Kind::Pause, paused});
}
void Application::NotifyFocus(bool focused) {
    TheState().notices.push_back({Notice::Kind::Focus, focused});
}

void Application::RaiseNotices() {
    // The queue is emptied before the first event, so a notice that a handler adds waits for the
    // next call.
    for (const Notice notice : std::exchange(TheState().notices, {}))
        (notice.kind == Notice::Kind::Pause ? TheState().pause : TheState().focus).Raise(notice.on);
}

void Application::Reset() {
    TheState().notices.clear();
    TheState().quitting = false;
}

} // namespace engine
