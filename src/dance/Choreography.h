// A short dance of the couple, written down step by step.
#pragma once
#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace game {

class Choreography final : public engine::Component {
public:
    static void Describe(engine::Describer<Choreography>& type);

    enum class DanceMoveType : int32_t { Intro, Static, Travel, Outro, Half };
    enum class ChoreographyAnimatedCharacters : int32_t { Both, Female, Male };
    enum class ChoreographyCameraAttach : int32_t { None, Female, Male };

    struct ChoreographyStage {
        static void Describe(engine::Describer<ChoreographyStage>& type);
        // A learnt step between an intro and an outro.
        static ChoreographyStage Step(int animationStepIndex);

        DanceMoveType m_type = DanceMoveType::Intro;
        int m_index = 0;
        std::string m_specificAnimName; // the state to play instead of the one that type and index name
        ChoreographyAnimatedCharacters m_charactersToAnimate = ChoreographyAnimatedCharacters::Both;
        ChoreographyCameraAttach m_AttachCamera = ChoreographyCameraAttach::None; // whose bone the camera rides
        float m_blendTime = 0;                                                    // as a part of the state; 0: a cut
        bool m_repositionCharacters = false;
        engine::Vector3 m_characterPosition; // where the couple goes, from the middle of the dance floor
    };

    std::vector<ChoreographyStage> m_sequence;
    std::string m_maleDancerOverride; // a costume that the partner wears for this dance
};

} // namespace game

template <>
struct engine::EnumerationNames<game::Choreography::DanceMoveType> {
    static constexpr EnumerationValue values[] = {{"Intro", 0}, {"Static", 1}, {"Travel", 2}, {"Outro", 3}, {"Half", 4}};
};
template <>
struct engine::EnumerationNames<game::Choreography::ChoreographyAnimatedCharacters> {
    static constexpr EnumerationValue values[] = {{"Both", 0}, {"Female", 1}, {"Male", 2}};
};
template <>
struct engine::EnumerationNames<game::Choreography::ChoreographyCameraAttach> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Female", 1}, {"Male", 2}};
};
