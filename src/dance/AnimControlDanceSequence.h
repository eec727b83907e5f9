// Plays choreographies on the dancers and tells how far they are.
#pragma once
#include "dance/Choreography.h"
#include "framework/InstantMessageSystem.h"

namespace game {

class AnimControlDanceSequence final : public engine::Component {
public:
    static void Describe(engine::Describer<AnimControlDanceSequence>& type);

    // Sent as each stage begins, with the parameters below.
    static constexpr std::string_view CHOREOGRAPHY_STAGE_MESSAGE = "CHOREOGRAPHY_STAGE";
    struct ChoreographyStageMessageParameter final : InstantMessageSystem::Parameters {
        explicit ChoreographyStageMessageParameter(Choreography::ChoreographyStage stage_) : stage(std::move(stage_)) {}
        Choreography::ChoreographyStage stage;
    };
    // Starts the style's own choreography on the player of that id.
    static std::string GetTriggerInstantMessageKey(std::string_view id) { return std::string(id) + ".trigger"; }
    // Sent when a choreography has ended or was skipped. Listen to it before you begin one.
    static std::string GetFinishedInstantMessageKey(std::string_view id) { return std::string(id) + ".finished"; }

    // None: the style's own. It begins after a second. False, and nothing happens, while another one plays.
    bool BeginDanceSequence(const Choreography* choreography);
    void SkipSequence();
    bool IsSequenceActive() const { return m_sequenceActive; }

    const std::string& GetID() const { return m_ID; }
    // Of the style that is loaded; may be missing.
    engine::Ref<Choreography> EndOfDayChoreographyIntro() const { return m_endOfDayChoreographyIntro; }
    engine::Ref<Choreography> EndOfDayChoreographyOutro() const { return m_endOfDayChoreographyOutro; }

private:
    void End();

    std::string m_ID;
    engine::Ref<Choreography> m_endOfDayChoreographyIntro;
    engine::Ref<Choreography> m_endOfDayChoreographyOutro;
    bool m_sequenceActive = false;
};

} // namespace game
