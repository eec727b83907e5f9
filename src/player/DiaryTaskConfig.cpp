/*
 * Registers the members of the diary's task types with the engine's Describer, each under a name
 * spelled like the member. The types nest: a task's description names its rewards and its
 * narrative, the narrative names its lines, and each of these has a description of its own.
 */
#include "player/DiaryTaskConfig.h"

#include "engine/core/Describe.h"

namespace game {

void DiaryReward::Describe(engine::Describer<DiaryReward>& type) {
    type.Field<&DiaryReward::Type>("Type")
        .Field<&DiaryReward::ItemID>("ItemID")
        .Field<&DiaryReward::Quantity>("Quantity")
        .Field<&DiaryReward::Currency>("Currency")
        .Field<&DiaryReward::Price>("Price");
}

void DiaryNarrativeLine::Describe(engine::Describer<DiaryNarrativeLine>& type) {
    type.Field<&DiaryNarrativeLine::m_partner>("m_partner").Field<&DiaryNarrativeLine::m_text>("m_text");
}

void DiaryNarrativeScript::Describe(engine::Describer<DiaryNarrativeScript>& type) {
    type.Field<&DiaryNarrativeScript::m_lines>("m_lines");
}

void DiaryTaskConfig::Describe(engine::Describer<DiaryTaskConfig>& type) {
    // The name is a separate string, so renaming a member in C++ leaves the described name as it
    // was, and a new member stays undescribed until it gets a line here.
    type.Field<&DiaryTaskConfig::UID>("UID")
        .Field<&DiaryTaskConfig::Type>("Type")
        .Field<&DiaryTaskConfig::Title>("Title")
        .Field<&DiaryTaskConfig::Description>("Description")
        .Field<&DiaryTaskConfig::ItemID>("ItemID")
        .Field<&DiaryTaskConfig::Attrib>("Attrib")
        .Field<&DiaryTaskConfig::ItemID2>("ItemID2")
        .Field<&DiaryTaskConfig::Attrib2>("Attrib2")
        .Field<&DiaryTaskConfig::SuccessReqd>("SuccessReqd")
        .Field<&DiaryTaskConfig::NumRequired>("NumRequired")
        .Field<&DiaryTaskConfig::Currency>("Currency")
        .Field<&DiaryTaskConfig::Cost>("Cost")
        .Field<&DiaryTaskConfig::Weather>("Weather")
        .Field<&DiaryTaskConfig::TimeOfDay>("TimeOfDay")
        .Field<&DiaryTaskConfig::Rewards>("Rewards")
        .Field<&DiaryTaskConfig::Narrative>("Narrative");
}

} // namespace game
