/*
 * Keeps one blocker object that other code switches on and off through the static Enable, and
 * passes each tap on it as a message. It registers itself and goes off when created.
 */
#include "ui/GeneralInputBlocker.h"

#include "framework/InstantMessageSystem.h"

namespace game {

void GeneralInputBlocker::Describe(engine::Describer<GeneralInputBlocker>& type) {
    type.Base<Component>().Action("Tapped", &GeneralInputBlocker::Tapped);
}

void GeneralInputBlocker::WhenCreated() {
    ms_instance = this;
    GetObject().SetActive(false);
}

void GeneralInputBlocker::Enable(bool enable) {
    // Without a blocker the call is dropped, not remembered. Calls aren't counted either: one
    // false undoes several trues.
    if (ms_instance)
        ms_instance->GetObject().SetActive(enable);
}

void GeneralInputBlocker::Tapped() {
    InstantMessageSystem::SendMessage(TAPPED);
}

} // namespace game
