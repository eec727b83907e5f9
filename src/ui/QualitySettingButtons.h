// The settings' switch for the energy saver.
#pragma once
#include "engine/text/Text.h"

namespace game {

class QualitySettingButtons final : public engine::Component {
public:
    static void Describe(engine::Describer<QualitySettingButtons>& type);
    void WhenEnabled() override { Refresh(); }
    void ToggleEnergySaver();

private:
    void Refresh();
    engine::Ref<engine::Text> m_energySaverText;
};

} // namespace game
