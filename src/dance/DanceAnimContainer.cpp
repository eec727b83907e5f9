/*
 * Registers the data of a dance style with the engine's describer. Both components just hold
 * values, and the container reaches the positions and camera permission through m_animParameters.
 */
#include "dance/DanceAnimContainer.h"

namespace game {

// Values that aren't set keep the defaults of the header: a rotation of 0 and no animated cameras.
void DanceStyleAnimationParameters::Describe(engine::Describer<DanceStyleAnimationParameters>& type) {
    type.Base<Component>()
        .Field<&DanceStyleAnimationParameters::m_startRotation>("m_startRotation")
        .Field<&DanceStyleAnimationParameters::m_maleMenuPosition>("m_maleMenuPosition")
        .Field<&DanceStyleAnimationParameters::m_femaleMenuPosition>("m_femaleMenuPosition")
        .Field<&DanceStyleAnimationParameters::m_allowAnimatedCameras>("m_allowAnimatedCameras");
}
// The entries of m_danceBucketUnlock are found by position, so reordering them changes which
// choreography a step gets. A new field needs its own entry here to be registered.
void DanceAnimContainer::Describe(engine::Describer<DanceAnimContainer>& type) {
    type.Base<Component>()
        .Field<&DanceAnimContainer::m_maleAnim>("m_maleAnim")
        .Field<&DanceAnimContainer::m_femaleAnim>("m_femaleAnim")
        .Field<&DanceAnimContainer::m_disableMaleCharacter>("m_disableMaleCharacter")
        .Field<&DanceAnimContainer::m_disableFemaleCharacter>("m_disableFemaleCharacter")
        .Field<&DanceAnimContainer::m_choreography>("m_choreography")
        .Field<&DanceAnimContainer::m_endOfDayChoreographyIntro>("m_endOfDayChoreographyIntro")
        .Field<&DanceAnimContainer::m_endOfDayChoreographyOutro>("m_endOfDayChoreographyOutro")
        .Field<&DanceAnimContainer::m_danceBucketUnlock>("m_danceBucketUnlock")
        .Field<&DanceAnimContainer::m_animParameters>("m_animParameters");
}

} // namespace game
