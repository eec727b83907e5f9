// Changes something about a place with the time of day.
#pragma once
#include "diary/TimeOfDay.h"
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"

namespace game {

class TimeController : public engine::Component {
public:
    static void Describe(engine::Describer<TimeController>& type);

    // Makes the calls of the time that it is now.
    void CheckTime();
    // None is no time: nothing happens.
    virtual void TriggerTimeEvents(TimeOfDay time);

    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    engine::DesignerEvent<>* FindEvent(TimeOfDay time);

    engine::DesignerEvent<> m_sunrise;
    engine::DesignerEvent<> m_morning;
    engine::DesignerEvent<> m_afternoon;
    engine::DesignerEvent<> m_midday;
    engine::DesignerEvent<> m_sunset;
    engine::DesignerEvent<> m_night;
};

} // namespace game
