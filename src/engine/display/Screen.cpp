/*
 * Keeps the size, safe area and density of the display in one shared state. Set settles the safe
 * area, ignores calls that change nothing, then runs the fitter and last raises the event.
 */
#include "engine/display/Screen.h"

namespace engine {

namespace {
struct State {
    Vector2 size{1080, 1920};
    Rect safeArea{0, 0, 1080, 1920};
    std::array<int, 4> safeMargins{};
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

// Takes effect at the next Set; the current safe area stays as it is.
void Screen::SetSafeMargins(const std::array<int, 4>& margins) {
    TheState().safeMargins = margins;
}

void Screen::Set(Vector2 size, const Rect& safeArea, float dotsPerInch) {
    State& state = TheState();
    const auto [left, top, right, bottom] = state.safeMargins;
    // Places count from the lower left, so the bottom margin gives y: a top of 90 and a bottom of
    // 40 on 1080 x 1920 leave y 40 and height 1790.
    const Rect usual{float(left), float(bottom), size.x - float(left + right), size.y - float(top + bottom)};
    const Rect safe = safeArea.width > 0 && safeArea.height > 0 ? safeArea : usual;
    if (state.size == size && state.safeArea == safe && state.dotsPerInch == dotsPerInch)
        return;
    // Stored before the calls below, which read the new values through the getters.
    state.size = size;
    state.safeArea = safe;
    state.dotsPerInch = dotsPerInch;
    if (state.fit)
        state.fit();
    state.changed.Raise();
}

} // namespace engine
