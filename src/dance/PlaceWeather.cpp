/*
 * Show looks up what the given weather does, hands it to the materials and lights, and then raises
 * OnChanged. WeatherEffects hears that and switches its objects to match the weather, which is
 * shared by static state.
 */
#include "dance/PlaceWeather.h"

#include "dance/LightTimeController.h"
#include "dance/MaterialTimeController.h"
#include "framework/GeneralHelpers.h"

namespace game {

using engine::Bind;

void WeatherLook::Describe(engine::Describer<WeatherLook>& type) {
    type.Field<&WeatherLook::m_sunlight>("m_sunlight")
        .Field<&WeatherLook::m_tints>("m_tints")
        .Field<&WeatherLook::m_hasMist>("m_hasMist")
        .Field<&WeatherLook::m_mistColour>("m_mistColour")
        .Field<&WeatherLook::m_mistFrom>("m_mistFrom")
        .Field<&WeatherLook::m_mistTo>("m_mistTo");
}

void PlaceWeather::Describe(engine::Describer<PlaceWeather>& type) {
    type.Base<Component>().Field<&PlaceWeather::m_looks>("m_looks").Action("Show", &PlaceWeather::Show);
}

void PlaceWeather::Show(Weather weather) {
    // Set before the event, because the listeners ask GetCurrent for it.
    ms_current = weather;
    const auto found = m_looks.find(weather);
    // A weather without an entry gets the default look, with full sunlight, no tints and no mist,
    // which also takes away what the last weather brought.
    const WeatherLook look = found == m_looks.end() ? WeatherLook() : found->second;
    MaterialTimeController::SetWeather(look.m_tints);
    LightTimeController::SetWeather({look.m_sunlight, look.m_hasMist, look.m_mistColour, look.m_mistFrom, look.m_mistTo});
    OnChanged.Raise();
}

void WeatherEffects::Describe(engine::Describer<WeatherEffects>& type) {
    type.Base<Component>().Field<&WeatherEffects::m_effects>("m_effects");
}

void WeatherEffects::WhenEnabled() {
    PlaceWeather::OnChanged.Add(Bind<&WeatherEffects::ShowCurrent>(this));
    // Catches up with a weather that came while this wasn't listening.
    ShowCurrent();
}
void WeatherEffects::WhenDisabled() {
    PlaceWeather::OnChanged.Remove(Bind<&WeatherEffects::ShowCurrent>(this));
}
void WeatherEffects::ShowCurrent() {
    // Goes through the whole map, so that the effect of the former weather is switched off as
    // well.
    for (const auto& [weather, effect] : m_effects)
        GeneralHelpers::Enable(effect.Get(), weather == PlaceWeather::GetCurrent());
}

} // namespace game
