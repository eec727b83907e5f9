// Sounds that belong to objects of a scene.
#pragma once
#include "engine/core/Component.h"

#include <string>

namespace game {

// Plays by itself at a moment of its life, or when scene data calls PlayAudioRequest.
class PlayAudio : public engine::Component {
public:
    // The order is tied to the numbers in EnumerationNames below; change both together.
    enum class Timing { Never, Created, Enabled, FirstUpdate, Disabled, Destroyed };
    static void Describe(engine::Describer<PlayAudio>& type);

    // Silent here: a derived class decides what is heard.
    virtual void PlayAudioRequest() {}

    // A derived class that overrides one of these five has to call the base version, or the
    // automatic sound of that moment is lost.
    void WhenCreated() override { PlayAt(Timing::Created); }
    void WhenEnabled() override { PlayAt(Timing::Enabled); }
    void WhenStarted() override { PlayAt(Timing::FirstUpdate); }
    void WhenDisabled() override { PlayAt(Timing::Disabled); }
    void WhenDestroyed() override { PlayAt(Timing::Destroyed); }

private:
    // At most one moment matches, and with Never none does, which leaves only explicit requests.
    void PlayAt(Timing moment) {
        if (m_whenToPlayAutomatically == moment)
            PlayAudioRequest();
    }
    Timing m_whenToPlayAutomatically = Timing::Never;
};

class PlayGeneralAudio final : public PlayAudio {
public:
    static void Describe(engine::Describer<PlayGeneralAudio>& type);
    // The automatic moments end up here too, through the virtual call in PlayAt.
    void PlayAudioRequest() override { PlaySpecifiedAudioRequest(m_audioContainer); }
    void PlaySpecifiedAudioRequest(const std::string& sound);

private:
    std::string m_audioContainer;
};

} // namespace game

// Lets Describe handle the timing field by name.
template <>
struct engine::EnumerationNames<game::PlayAudio::Timing> {
    static constexpr EnumerationValue values[] = {{"Never", 0},       {"Created", 1},  {"Enabled", 2},
                                                  {"FirstUpdate", 3}, {"Disabled", 4}, {"Destroyed", 5}};
};
