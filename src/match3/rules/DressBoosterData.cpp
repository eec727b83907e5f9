/*
 * Ties the members of the dress booster types to text names through engine::Describer. The three
 * types nest: a booster holds abilities and an ability holds targets, each with its own Describe.
 * A member left out here stays unknown to the describer.
 */
#include "match3/rules/DressBoosterData.h"

#include "engine/core/Describe.h"

namespace game {

void DressAbilityTarget::Describe(engine::Describer<DressAbilityTarget>& type) {
    type.Field<&DressAbilityTarget::m_targetTileType>("m_targetTileType")
        .Field<&DressAbilityTarget::m_positioningRule>("m_positioningRule");
}

void DressBoosterAbility::Describe(engine::Describer<DressBoosterAbility>& type) {
    // The key is a separate string, so renaming a member does not rename its key.
    type.Field<&DressBoosterAbility::m_probability>("m_probability")
        .Field<&DressBoosterAbility::m_fireAmount>("m_fireAmount")
        .Field<&DressBoosterAbility::m_autodetonate>("m_autodetonate")
        .Field<&DressBoosterAbility::m_fireColour>("m_fireColour")
        .Field<&DressBoosterAbility::m_flyerIcon>("m_flyerIcon")
        .Field<&DressBoosterAbility::m_launchSFXName>("m_launchSFXName")
        .Field<&DressBoosterAbility::m_fireType>("m_fireType")
        .Field<&DressBoosterAbility::m_replaceColour>("m_replaceColour")
        .Field<&DressBoosterAbility::m_targets>("m_targets");
}

void DressBoosterData::Describe(engine::Describer<DressBoosterData>& type) {
    // This key has no m_ in front, unlike all the others here; keep the difference when editing
    // the list.
    type.Field<&DressBoosterData::m_name>("name")
        .Field<&DressBoosterData::m_icon>("m_icon")
        .Field<&DressBoosterData::m_descriptionTerm>("m_descriptionTerm")
        .Field<&DressBoosterData::m_spitCount>("m_spitCount")
        .Field<&DressBoosterData::m_ordered>("m_ordered")
        .Field<&DressBoosterData::m_orientFliers>("m_orientFliers")
        .Field<&DressBoosterData::m_abilities>("m_abilities");
}

} // namespace game
