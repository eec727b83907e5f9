/*
 * Lights a place by the hour and the weather. The base class reports the time of day, which picks
 * one of four settings; Apply writes it to the directional light on the same object and to the
 * global lighting, dimmed and misted by the weather. That weather is static and shared by all
 * controllers, so SetWeather makes each one check its time again.
 */
#include "dance/LightTimeController.h"

#include <algorithm>
#include <utility>

namespace game {

namespace {

// The mist is as bright as the hour: its colour is that of midday.
engine::Colour Compare(const engine::Colour& light, const engine::Colour& midday) {
    // Each channel by itself: 0.4 now against 0.8 at midday gives 0.5. A channel that is 0 at
    // midday counts as full, which avoids a division by zero.
    const auto share = [](float now, float most) { return most > 0 ? std::min(now / most, 1.f) : 1; };
    return {share(light.r, midday.r), share(light.g, midday.g), share(light.b, midday.b)};
}

} // namespace

void LightSettings::Describe(engine::Describer<LightSettings>& type) {
    type.Field<&LightSettings::directionalColor>("directionalColor")
        .Field<&LightSettings::directionalIntensity>("directionalIntensity")
        .Field<&LightSettings::skyColor>("skyColor")
        .Field<&LightSettings::equatorColor>("equatorColor")
        .Field<&LightSettings::groundColor>("groundColor");
}

void LightTimeController::Describe(engine::Describer<LightTimeController>& type) {
    type.Base<TimeController>()
        .Field<&LightTimeController::m_morningLight>("m_morningLight")
        .Field<&LightTimeController::m_middayLight>("m_middayLight")
        .Field<&LightTimeController::m_eveningLight>("m_eveningLight")
        .Field<&LightTimeController::m_nightLight>("m_nightLight");
}

void LightTimeController::WhenStarted() {
    const engine::Lighting& lighting = engine::Lighting::Get();
    // Kept before CheckTime can put an hour's light over it; WhenDisabled gives it back. Without a
    // directional light the empty colour and the 0 are never used, as Apply skips them too.
    m_previousLightSetting = {{}, 0, lighting.sky, lighting.horizon, lighting.ground};
    if (const auto* const light = GetComponent<engine::DirectionalLight>()) {
        m_previousLightSetting.directionalColor = light->colour;
        m_previousLightSetting.directionalIntensity = light->intensity;
    }
    CheckTime();
}

void LightTimeController::WhenDisabled() {
    TimeController::WhenDisabled();
    Apply(m_previousLightSetting, {});
}

void LightTimeController::TriggerTimeEvents(TimeOfDay time) {
    TimeController::TriggerTimeEvents(time);
    if (SuitsDevice(time))
        Apply(*GetLightSettings(time), ms_weather);
}

const LightSettings* LightTimeController::GetLightSettings(TimeOfDay time) const {
    switch (time) {
    case TimeOfDay::Morning:
    case TimeOfDay::Sunrise:
        return &m_morningLight;
    case TimeOfDay::Midday:
    case TimeOfDay::Afternoon:
        return &m_middayLight;
    case TimeOfDay::Sunset:
        return &m_eveningLight;
    case TimeOfDay::Night:
        return &m_nightLight;
    default:
        // TriggerTimeEvents dereferences the answer, so a time that gets past SuitsDevice needs a
        // case above.
        return nullptr;
    }
}

void LightTimeController::SetWeather(const WeatherLight& weather) {
    ms_weather = weather;
    for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<LightTimeController>()))
        static_cast<LightTimeController*>(each)->CheckTime();
}

void LightTimeController::Apply(const LightSettings& settings, const WeatherLight& weather) {
    if (auto* const light = GetComponent<engine::DirectionalLight>()) {
        light->colour = settings.directionalColor;
        light->intensity = settings.directionalIntensity * weather.sunlight;
    }
    engine::Lighting& lighting = engine::Lighting::Get();
    lighting.sky = settings.skyColor;
    lighting.horizon = settings.equatorColor;
    lighting.ground = settings.groundColor;
    // The exchange runs only without mist. If the last call had set mist, it clears the flag and
    // goes on, so that the fog is switched off once; after that, calls without mist return here.
    if (!weather.hasMist && !std::exchange(ms_hasMist, false))
        return; // what others have let rise stays
    lighting.hasFog = ms_hasMist = weather.hasMist;
    // At midday the two colours are equal and the mist keeps its own colour; at darker hours it is
    // dimmed like the horizon.
    lighting.fogColour = weather.mistColour * Compare(settings.equatorColor, m_middayLight.equatorColor);
    lighting.fogStart = weather.mistFrom;
    lighting.fogEnd = weather.mistTo;
}

} // namespace game
