// The light of a place at each time of day.
#pragma once
#include "dance/TimeController.h"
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

// What the weather makes of every light.
struct WeatherLight {
    float sunlight = 1; // a factor
    bool hasMist = false;
    engine::Colour mistColour;
    float mistFrom = 0;
    float mistTo = 100;
};

// Beside the directional light of the place.
class LightTimeController final : public TimeController {
public:
    static void Describe(engine::Describer<LightTimeController>& type);
    LightTimeController() : TimeController(CustomQualityLevels::VeryLow) {}

    void TriggerTimeEvents(TimeOfDay time) override;
    void WhenStarted() override;
    void WhenDisabled() override;

    static void SetWeather(const WeatherLight& weather); // for all of them

private:
    const LightSettings* GetLightSettings(TimeOfDay time) const;
    void Apply(const LightSettings& settings, const WeatherLight& weather);

    LightSettings m_morningLight;
    LightSettings m_middayLight;
    LightSettings m_eveningLight;
    LightSettings m_nightLight;
    LightSettings m_previousLightSetting; // that were there before

    static inline WeatherLight ms_weather;
    static inline bool ms_hasMist = false; // that the weather has brought
};

} // namespace game
