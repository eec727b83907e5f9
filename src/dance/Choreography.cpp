/*
 * Registers the fields of a choreography and its stages with the engine's describer, and builds a
 * single stage from a step number.
 */
#include "dance/Choreography.h"

namespace game {

void Choreography::Describe(engine::Describer<Choreography>& type) {
    type.Base<Component>()
        .Field<&Choreography::m_sequence>("m_sequence")
        .Field<&Choreography::m_maleDancerOverride>("m_maleDancerOverride");
}
void Choreography::ChoreographyStage::Describe(engine::Describer<ChoreographyStage>& type) {
    type.Field<&ChoreographyStage::m_type>("m_type")
        .Field<&ChoreographyStage::m_index>("m_index")
        .Field<&ChoreographyStage::m_specificAnimName>("m_specificAnimName")
        .Field<&ChoreographyStage::m_charactersToAnimate>("m_charactersToAnimate")
        .Field<&ChoreographyStage::m_AttachCamera>("m_AttachCamera")
        .Field<&ChoreographyStage::m_blendTime>("m_blendTime")
        .Field<&ChoreographyStage::m_repositionCharacters>("m_repositionCharacters")
        .Field<&ChoreographyStage::m_characterPosition>("m_characterPosition");
}

// Type and index are set here and the rest keeps its defaults: both dancers, no camera attached, a
// cut instead of a blend, no repositioning. Step(3) gives a Static stage with index 3; the index
// isn't checked.
Choreography::ChoreographyStage Choreography::ChoreographyStage::Step(int animationStepIndex) {
    ChoreographyStage stage;
    stage.m_type = DanceMoveType::Static;
    stage.m_index = animationStepIndex;
    return stage;
}

} // namespace game
