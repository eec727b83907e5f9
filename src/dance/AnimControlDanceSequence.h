// Plays choreographies on the dancers and tells how far they are.
#pragma once
#include "dance/Choreography.h"
#include "framework/InstantMessageSystem.h"

#include <optional>

namespace engine {
class Animator;
}

namespace game {

class AnimControlMain;
class DanceAnimContainer;

class AnimControlDanceSequence final : public engine::Component {
public:
    static void Describe(engine::Describer<AnimControlDanceSequence>& type);
    void WhenCreated() override;
    void EachFrame() override;
    void EachLateFrame() override;
    void WhenDestroyed() override;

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
    // Another style brings its own choreographies.
    void TakeStyle(const DanceAnimContainer& style);

private:
    using Stage = Choreography::ChoreographyStage;

    bool BeginDanceSequenceTrigger() { return BeginDanceSequence(nullptr); }
    void SequenceStartCharacters();
    void DressPartner(const std::string& costume);
    void DressPartnerAsAlways();
    void NextStage();
    void PlayStage(const Stage& stage, bool isFirst);
    void PlaceCamera(const Stage& stage);
    void FilmCouple(bool isTravelling, bool isCut);
    void AttachCameraDelayed(int boneIndex);
    void End();
    void ResetCharactersToMenuFromChoreography();
    std::vector<engine::Ref<engine::Animator>> GetDancers(Choreography::ChoreographyAnimatedCharacters who) const;

    engine::Ref<AnimControlMain> m_animScript;
    std::string m_ID;
    engine::Ref<Choreography> m_choreography;
    engine::Ref<Choreography> m_endOfDayChoreographyIntro;
    engine::Ref<Choreography> m_endOfDayChoreographyOutro;
    float m_outTransitionNormalizedStart = 0.95f; // the part of a state after which the next stage begins

    bool m_manualTest = false; // for developers: begins the style's own as soon as there is one

    std::vector<Stage> m_stages; // of the choreography that plays
    std::string m_partnerCostume;
    bool m_changedMale = false; // he wears something for the dance only
    size_t m_currentIndex = 0;
    bool m_inTransition = false; // the next state has not begun yet
    bool m_isStarting = false;
    bool m_sequenceActive = false;
    std::optional<engine::Vector3> m_placeAtCameraCut; // where the couple goes once the camera changes
};

} // namespace game
