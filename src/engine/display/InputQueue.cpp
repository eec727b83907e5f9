/*
 * Holds input from the moment it is pushed until the game takes it, and beside it the wish for
 * text and its place.
 */
#include "engine/display/InputQueue.h"

#include <utility>

namespace engine {

namespace {
struct State {
    std::vector<InputEvent> waiting;
    std::vector<InputEvent> taken;
    bool wantsText = false;
    Rect textPlace;
};
State& TheState() {
    static auto* state = new State;
    return *state;
}
} // namespace

void InputQueue::Push(InputEvent event) {
    TheState().waiting.push_back(std::move(event));
}

const std::vector<InputEvent>& InputQueue::Take() {
    State& state = TheState();
    state.taken.clear();
    // Events pushed while the caller reads go into the other list, and both lists keep their
    // memory for later frames.
    std::swap(state.taken, state.waiting);
    return state.taken;
}

bool InputQueue::WantsText() {
    return TheState().wantsText;
}
void InputQueue::SetWantsText(bool wants) {
    TheState().wantsText = wants;
}

const Rect& InputQueue::GetTextPlace() {
    return TheState().textPlace;
}
void InputQueue::SetTextPlace(const Rect& place) {
    TheState().textPlace = place;
}

} // namespace engine
