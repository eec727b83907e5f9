/*
 * Two components that switch looks of a place, with actions registered by name: one sets emission
 * on its materials, the other sets the fog of the shared lighting.
 */
#include "diary/PlaceSwitches.h"

#include "engine/display/Lighting.h"

namespace game {

void EmissionController::Describe(engine::Describer<EmissionController>& type) {
    type.Base<Component>()
        .Field<&EmissionController::m_materials>("m_materials")
        .Action("EnableEmission", &EmissionController::EnableEmission)
        .Action("DisableEmission", &EmissionController::DisableEmission);
}

// Changes the listed materials themselves, so whatever else uses them changes too; empty entries
// are skipped.
void EmissionController::Switch(bool on) {
    for (const engine::Asset<engine::Material>& material : m_materials)
        if (material)
            material->SetKeyword("_EMISSION", on);
}

void MistController::Describe(engine::Describer<MistController>& type) {
    type.Base<Component>()
        .Field<&MistController::m_mistColour>("m_mistColour")
        .Field<&MistController::m_mistStartDist>("m_mistStartDist")
        .Field<&MistController::m_mistEndDist>("m_mistEndDist")
        .Action("EnableMist", &MistController::EnableMist)
        .Action("DisableMist", &MistController::DisableMist);
}

// Overwrites the one shared fog: with two controllers, the last one enabled decides colour and
// distances.
void MistController::EnableMist() {
    engine::Lighting& lighting = engine::Lighting::Get();
    lighting.hasFog = true;
    lighting.fogColour = m_mistColour;
    lighting.fogStart = m_mistStartDist;
    lighting.fogEnd = m_mistEndDist;
}

// Clears only the flag, whichever controller had set it; colour and distances keep their values.
void MistController::DisableMist() {
    engine::Lighting::Get().hasFog = false;
}

} // namespace game
