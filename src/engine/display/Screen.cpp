#include "engine/display/Screen.h"

namespace engine {

namespace {
struct State {
    Vector2 size{1080, 1920};
    Rect safeArea{0, 0, 1080, 1920};
    float dotsPerInch = 400;
    Event<> changed;
    void (*fit)() = nullptr;
};
State& TheState() {
    static auto* state = new State;
    return *state;
}
} // namespace

Vector2 Screen::GetSize() {
    return TheState().size;
}
Rect Screen::GetSafeArea() {
    return TheState().safeArea;
}
float Screen::GetDotsPerInch() {
    return TheState().dotsPerInch;
}
Event<>& Screen::OnChanged() {
    return TheState().changed;
}

void Screen::SetFitter(void (*fit)()) {
    TheState().fit = fit;
}

void Screen::Set(Vector2 size, const Rect& safeArea, float dotsPerInch) {
    State& state = TheState();
    const Rect safe = safeArea.width > 0 && safeArea.height > 0 ? safeArea : Rect{0, 0, size.x, size.y};
    if (state.size == size && state.safeArea == safe && state.dotsPerInch == dotsPerInch)
        return;
    state.size = size;
    state.safeArea = safe;
    state.dotsPerInch = dotsPerInch;
    if (state.fit)
        state.fit();
    state.changed.Raise();
}

} // namespace engine
