/*
 * Computes the colours of a material from three stored things: the time of day, the weather's
 * factors and how far it is dimmed. A change of time or weather and each step of Dim go through
 * SetColour, which works them out afresh from the tints, so the changes may come in any order.
 */
#include "dance/MaterialTimeController.h"

namespace game {

using engine::Colour;

void MaterialTimeController::Describe(engine::Describer<MaterialTimeController>& type) {
    type.Base<TimeController>()
        .Field<&MaterialTimeController::m_material>("m_material")
        .Field<&MaterialTimeController::m_tints>("m_tints")
        .Field<&MaterialTimeController::m_dimmerColour>("m_dimmerColour");
}
void MaterialTimeController::Tint::Describe(engine::Describer<Tint>& type) {
    type.Field<&Tint::m_property>("m_property")
        .Field<&Tint::m_sunriseColour>("m_sunriseColour")
        .Field<&Tint::m_morningColour>("m_morningColour")
        .Field<&Tint::m_middayColour>("m_middayColour")
        .Field<&Tint::m_afternoonColour>("m_afternoonColour")
        .Field<&Tint::m_sunsetColour>("m_sunsetColour")
        .Field<&Tint::m_nightColour>("m_nightColour");
}

const Colour* MaterialTimeController::Tint::Find(TimeOfDay time) const {
    switch (time) {
    case TimeOfDay::Sunrise:
        return &m_sunriseColour;
    case TimeOfDay::Morning:
        return &m_morningColour;
    case TimeOfDay::Midday:
        return &m_middayColour;
    case TimeOfDay::Afternoon:
        return &m_afternoonColour;
    case TimeOfDay::Sunset:
        return &m_sunsetColour;
    case TimeOfDay::Night:
        return &m_nightColour;
    case TimeOfDay::None:
        break;
    }
    // SetColour skips a tint without a colour, so before the first suitable time the material
    // keeps what it has.
    return nullptr;
}

void MaterialTimeController::TriggerTimeEvents(TimeOfDay time) {
    TimeController::TriggerTimeEvents(time);
    // A time that doesn't suit the device leaves m_time, and with it the colours, as they were.
    if (!SuitsDevice(time))
        return;
    m_time = time;
    SetColour();
}

void MaterialTimeController::SetColour() {
    if (!m_material)
        return;
    const std::string_view name = m_material.GetName();
    // The factors go by the last part of the name: "a/b/water" is looked up as "water". Without a
    // slash rfind gives npos, which plus 1 wraps to 0, and the whole name is used.
    const auto weather = ms_weather.find(name.substr(name.rfind('/') + 1));
    const Colour factor = weather == ms_weather.end() ? Colour() : weather->second;
    for (const Tint& tint : m_tints)
        if (const Colour* const colour = tint.Find(m_time))
            m_material->SetColour(tint.m_property, engine::Lerp(*colour * factor, m_dimmerColour, m_dimmedAmount));
}

engine::Routine MaterialTimeController::Dim(bool on) {
    constexpr int kFrames = 20;
    // Nothing is dimmed, so there is nothing to fade back.
    if (!on && m_dimmedAmount == 0)
        co_return;
    for (int frame = 1; frame <= kFrames; ++frame) {
        SetColour();
        m_dimmedAmount = float(on ? frame : kFrames - frame) / kFrames;
        co_yield engine::NextFrame();
    }
}

void MaterialTimeController::SetWeather(std::map<std::string, Colour, std::less<>> factors) {
    // Stored before the loop, as SetColour reads it. Controllers that start later find it there
    // too.
    ms_weather = std::move(factors);
    for (engine::Component* const each : engine::FindComponentsOfType(engine::TypeOf<MaterialTimeController>()))
        static_cast<MaterialTimeController*>(each)->SetColour();
}

} // namespace game
