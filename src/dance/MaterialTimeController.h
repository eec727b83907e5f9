// Tints a material of the scenery with the time of day and the weather, and dims it on request.
#pragma once
#include "dance/TimeController.h"
#include "engine/display/Material.h"

#include <map>
#include <vector>

namespace game {

class MaterialTimeController final : public TimeController {
public:
    static void Describe(engine::Describer<MaterialTimeController>& type);
    MaterialTimeController() : TimeController(CustomQualityLevels::VeryLow) {} // it costs nothing
    void WhenStarted() override { CheckTime(); }
    void TriggerTimeEvents(TimeOfDay time) override;

    // Fades to the dimmed colour, or back.
    engine::Routine Dim(bool on);
    // Factors for the materials by name; none: as on a clear day. For all of them.
    static void SetWeather(std::map<std::string, engine::Colour, std::less<>> factors);

private:
    // A property of the material; water has several.
    struct Tint {
        static void Describe(engine::Describer<Tint>& type);
        const engine::Colour* Find(TimeOfDay time) const;

        std::string m_property = "_BaseColor";
        engine::Colour m_sunriseColour;
        engine::Colour m_morningColour;
        engine::Colour m_middayColour;
        engine::Colour m_afternoonColour;
        engine::Colour m_sunsetColour;
        engine::Colour m_nightColour;
    };
    void SetColour();

    engine::Asset<engine::Material> m_material; // all of the place that have it change
    std::vector<Tint> m_tints;
    engine::Colour m_dimmerColour;
    float m_dimmedAmount = 0;
    TimeOfDay m_time = TimeOfDay::None;

    static inline std::map<std::string, engine::Colour, std::less<>> ms_weather;
};

} // namespace game
