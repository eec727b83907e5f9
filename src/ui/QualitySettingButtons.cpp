/*
 * Passes the player's tap on to AdjustQualitySettings and then shows the state that it reports,
 * without keeping one here.
 */
#include "ui/QualitySettingButtons.h"

#include "services/AdjustQualitySettings.h"

namespace game {

void QualitySettingButtons::Describe(engine::Describer<QualitySettingButtons>& type) {
    type.Base<Component>()
        .Field<&QualitySettingButtons::m_energySaverText>("m_energySaverText")
        .Action("ToggleEnergySaver", &QualitySettingButtons::ToggleEnergySaver);
}

void QualitySettingButtons::ToggleEnergySaver() {
    if (auto* const adjuster = engine::FindComponentOfType<AdjustQualitySettings>())
        adjuster->UserToggleEnergySaver();
    Refresh();
}

void QualitySettingButtons::Refresh() {
    // Looked up on each call, so no reference can go stale; without an adjuster the text says that
    // the saver is off.
    const auto* const adjuster = engine::FindComponentOfType<AdjustQualitySettings>();
    if (m_energySaverText)
        m_energySaverText->SetText(adjuster && adjuster->UserEnergySaverStatus() ? "<ENERGY_SAVER_ON>" : "<ENERGY_SAVER_OFF>");
}

} // namespace game
