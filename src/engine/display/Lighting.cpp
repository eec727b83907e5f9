/*
 * Keeps the one Lighting that cameras draw with, and names the fields of these types for their
 * descriptions. An enabled SceneLighting overwrites it whole.
 */
#include "engine/display/Lighting.h"

namespace engine {

Lighting& Lighting::Get() {
    static Lighting lighting;
    return lighting;
}

void Lighting::Describe(Describer<Lighting>& type) {
    type.Field<&Lighting::sky>("sky")
        .Field<&Lighting::horizon>("horizon")
        .Field<&Lighting::ground>("ground")
        .Field<&Lighting::hasFog>("hasFog")
        .Field<&Lighting::fogColour>("fogColour")
        .Field<&Lighting::fogStart>("fogStart")
        .Field<&Lighting::fogEnd>("fogEnd");
}

void SceneLighting::Describe(Describer<SceneLighting>& type) {
    type.Base<Component>().Field<&SceneLighting::m_lighting>("lighting");
}

void SceneLighting::WhenEnabled() {
    // A copy: later changes to m_lighting don't show until it is enabled again, and of several
    // components the last one enabled counts.
    Lighting::Get() = m_lighting;
}

void DirectionalLight::Describe(Describer<DirectionalLight>& type) {
    type.Base<Component>().Field<&DirectionalLight::colour>("colour").Field<&DirectionalLight::intensity>("intensity");
}

DirectionalLight* DirectionalLight::FindActive() {
    return FindComponentOfType<DirectionalLight>();
}

} // namespace engine
