// The break in a level, with its buttons that end it: begin again, and leave.
#pragma once
#include "engine/core/Component.h"
#include "engine/text/Text.h"

namespace game {

class Popup;

class RestartMatch3 final : public engine::Component {
public:
    static void Describe(engine::Describer<RestartMatch3>& type);
    void WhenEnabled() override;

    // Asks first: another attempt costs what a play costs.
    void TryToRestartMatch3();

private:
    void Confirmed(Popup& question);
    void LivesPurchased();
    void Restart();

    engine::Ref<engine::SceneObject> m_button; // not in cups: a ticket is for one dance
};

class QuitMatch3 final : public engine::Component {
public:
    static void Describe(engine::Describer<QuitMatch3>& type);
    void WhenEnabled() override;

    void Quit();

private:
    engine::Ref<engine::Text> m_label; // says what it costs
};

// Closes the popup beside it, shown or hidden, when the level ends under it.
class ClosesWithLevel final : public engine::Component {
public:
    static void Describe(engine::Describer<ClosesWithLevel>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

private:
    void Close();
};

} // namespace game
