// What the weather does to a place: light, colours and mist, and what falls from the sky.
#pragma once
#include "dance/SeasonManager.h"
#include "engine/core/Event.h"
#include "engine/core/Maths.h"

#include <map>
#include <string>

namespace game {

struct WeatherLook {
    static void Describe(engine::Describer<WeatherLook>& type);

    float m_sunlight = 1;                                       // a factor
    std::map<std::string, engine::Colour, std::less<>> m_tints; // factors for the materials of the scenery, by name
    bool m_hasMist = false;
    engine::Colour m_mistColour;
    float m_mistFrom = 0;
    float m_mistTo = 100;
};

// Beside the SeasonManager, whose events tell it.
class PlaceWeather final : public engine::Component {
public:
    static void Describe(engine::Describer<PlaceWeather>& type);

    void Show(Weather weather);
    static Weather GetCurrent() { return ms_current; }
    static inline engine::Event<> OnChanged;

private:
    std::map<Weather, WeatherLook> m_looks; // none: as on a clear day
    static inline Weather ms_current = Weather::None;
};

// Rain, snow and the like of one place: each is active in its weather.
class WeatherEffects final : public engine::Component {
public:
    static void Describe(engine::Describer<WeatherEffects>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void ShowCurrent();

    std::map<Weather, engine::Ref<engine::SceneObject>> m_effects;
};

} // namespace game
