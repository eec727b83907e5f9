/*
 * Reads a clip from JSON and samples its tracks. Read takes the plain fields first, then tracks
 * and events, and stretches the length last, because that needs the bones, all curves and the
 * sorted events. A part that fails makes the result false, but reading goes on.
 */
#include "engine/animation/AnimationClip.h"

#include "engine/animation/KeyOrder.h"
#include "engine/data/JsonFields.h"

namespace engine {

void AnimationEvent::Describe(Describer<AnimationEvent>& type) {
    type.Field<&AnimationEvent::time>("time").Field<&AnimationEvent::action>("action").Field<&AnimationEvent::target>("target");
}

void AnimationClip::Describe(Describer<AnimationClip>& type) {
    type.Field<&AnimationClip::m_length>("length").Field<&AnimationClip::m_bones>("bones");
}

// Beyond what the clip gives is 1: a colour without alpha is opaque.
Vector4 AnimationClip::Track::Sample(float time) const {
    // One curve drives all numbers of the value, such as a uniform scale.
    if (channels.size() == 1)
        return Vector4(channels.front().Evaluate(time));
    Vector4 value(1);
    for (size_t i = 0; i < channels.size(); ++i)
        value[int(i)] = channels[i].Evaluate(time);
    return value;
}

bool AnimationClip::Read(JsonReader& reader, const Json& json) {
    // Tracks and events have forms of their own and are read by the two calls below.
    bool good = reader.ReadFields(json, this, TypeOf<AnimationClip>(), {"tracks", "events"});
    good &= ReadTracks(reader, json["tracks"]);
    good &= ReadEvents(reader, json["events"]);
    StretchOverContent();
    return good;
}

bool AnimationClip::ReadTracks(JsonReader& reader, const Json& json) {
    bool good = true;
    for (const auto& [object, members] : json.GetMembers())
        for (const auto& [member, keys] : members.GetMembers()) {
            // "." stands for the animator's own object, which AnimatedMember knows by an empty
            // path.
            Track track{.address = {.object = object == "." ? "" : object, .member = member}, .channels = {}};
            good &= ReadCurves(reader, keys, track.channels);
            // A track without curves would sample as all ones, so it is dropped.
            if (!track.channels.empty())
                m_tracks.push_back(std::move(track));
        }
    return good;
}

bool AnimationClip::ReadEvents(JsonReader& reader, const Json& json) {
    bool good = true;
    for (const Json& each : json.GetItems()) {
        AnimationEvent& event = m_events.emplace_back();
        good &= reader.ReadFields(each, &event, TypeOf<AnimationEvent>(), {"argument"});
        // The argument may be text, a switch or a number, so it can't be read as a field of one
        // type. Anything else leaves it at its default.
        const Json& argument = each["argument"];
        if (argument.IsText())
            event.argument = argument.GetText();
        else if (argument.GetKind() == Json::Kind::Bool)
            event.argument = argument.GetBool();
        else if (argument.IsNumber())
            event.argument = float(argument.GetNumber());
    }
    // StretchOverContent takes the last event for the latest one.
    SortByTime(m_events);
    return good;
}

// Nothing may stand behind the end: it would never happen.
void AnimationClip::StretchOverContent() {
    // The length only grows: a given 1 with a last key at 1.5 becomes 1.5, while a given 2 stays
    // 2.
    for (const Track& track : m_tracks)
        for (const AnimationCurve& channel : track.channels)
            m_length = std::max(m_length, channel.GetEndTime());
    if (!m_events.empty())
        m_length = std::max(m_length, m_events.back().time);
    if (m_bones)
        m_length = std::max(m_length, m_bones->GetLength());
}

} // namespace engine
