// Changes something about a place with the time of day.
#pragma once
#include "dance/TimeOfDay.h"
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"
#include "services/AdjustQualitySettings.h"

namespace game {

// What designers want to happen at one time of day. It may be too much for weak phones.
struct TimeEvents {
    static void Describe(engine::Describer<TimeEvents>& type);

    CustomQualityLevels m_minQuality = CustomQualityLevels::VeryHigh;
    engine::DesignerEvent<> m_action;
};

class TimeController : public engine::Component {
public:
    static void Describe(engine::Describer<TimeController>& type);
    TimeController() = default;

    // Makes the calls of the time that it is now.
    void CheckTime();
    // None is no time: nothing happens.
    virtual void TriggerTimeEvents(TimeOfDay time);

    void WhenEnabled() override;
    void WhenDisabled() override;

protected:
    explicit TimeController(CustomQualityLevels minQuality); // where scene data doesn't say
    // Whether the device is good enough for what is to happen then.
    bool SuitsDevice(TimeOfDay time);

private:
    TimeEvents* FindEvents(TimeOfDay time);

    TimeEvents m_sunrise;
    TimeEvents m_morning;
    TimeEvents m_afternoon;
    TimeEvents m_midday;
    TimeEvents m_sunset;
    TimeEvents m_night;
};

} // namespace game
