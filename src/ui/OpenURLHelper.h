// Buttons and texts that lead out of the game.
#pragma once
#include "engine/canvas/InputTarget.h"

#include <string>

namespace game {

class OpenURLHelper final : public engine::Component {
public:
    static void Describe(engine::Describer<OpenURLHelper>& type);
    void OpenURL();

private:
    std::string m_url;
};

// Beside a text with <link=https://...> in it.
class OpenHyperlinks final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<OpenHyperlinks>& type) { type.Base<InputTarget>(); }
    void WhenClicked(engine::PointerEvent& event) override;
};

} // namespace game
