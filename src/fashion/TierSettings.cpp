/*
 * Looks up a tier's appearance in a table asset shared by all calls, and falls back to a default
 * entry when the asset or the tier is absent.
 */
#include "fashion/TierSettings.h"

namespace game {

const TierSettings::TierDefinition& TierSettings::Get(CatalogueItem::Tier tier) {
    // Static because Get returns a reference, which must outlive the call.
    static const TierDefinition none;
    static const engine::Asset<TierSettings> settings("TierSettings");
    if (!settings)
        return none;
    const auto found = settings->TierDefinitions.find(tier);
    return found == settings->TierDefinitions.end() ? none : found->second;
}

void TierSettings::TierDefinition::Describe(engine::Describer<TierDefinition>& type) {
    type.Field<&TierDefinition::Colour>("Colour").Field<&TierDefinition::Name>("Name").Field<&TierDefinition::Frame>("Frame");
}

void TierSettings::Describe(engine::Describer<TierSettings>& type) {
    type.Field<&TierSettings::TierDefinitions>("TierDefinitions");
}

} // namespace game
