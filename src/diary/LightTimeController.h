// The light of a place at each time of day.
#pragma once
#include "diary/TimeController.h"
#include "engine/display/Lighting.h"

namespace game {

struct LightSettings {
    static void Describe(engine::Describer<LightSettings>& type);

    engine::Colour directionalColor;
    float directionalIntensity = 0;
    engine::Colour skyColor;
    engine::Colour equatorColor;
    engine::Colour groundColor;
};

// Beside the directional light of the place.
class LightTimeController final : public TimeController {
public:
    static void Describe(engine::Describer<LightTimeController>& type);

    void TriggerTimeEvents(TimeOfDay time) override;
    void WhenStarted() override;
    void WhenDisabled() override;

private:
    const LightSettings* GetLightSettings(TimeOfDay time) const;
    void Apply(const LightSettings& settings);

    LightSettings m_morningLight;
    LightSettings m_middayLight;
    LightSettings m_eveningLight;
    LightSettings m_nightLight;
    LightSettings m_previousLightSetting; // that were there before
};

} // namespace game
