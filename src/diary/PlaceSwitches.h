// What designers switch in a place with the time of day: lamps that glow, mist that rises.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Material.h"

#include <vector>

namespace game {

class EmissionController final : public engine::Component {
public:
    static void Describe(engine::Describer<EmissionController>& type);
    void EnableEmission() { Switch(true); }
    void DisableEmission() { Switch(false); }

private:
    void Switch(bool on);

    std::vector<engine::Asset<engine::Material>> m_materials; // whatever has them glows
};

class MistController final : public engine::Component {
public:
    static void Describe(engine::Describer<MistController>& type);
    void EnableMist();
    void DisableMist();

private:
    engine::Colour m_mistColour;
    float m_mistStartDist = 0;
    float m_mistEndDist = 0;
};

} // namespace game
