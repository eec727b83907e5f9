/*
 * Builds a controller from JSON and looks up its parameters and states by name hash. Read hands
 * the work to Reader, which goes in a fixed order: parameters first, then layer by layer the state
 * names, the state bodies and the transitions from any state. Conditions and transitions are
 * stored as indices, so what they name has to be in place before they are read. Problems are
 * reported to the JsonReader and reading goes on, so one pass can report several.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/core/Hash.h"
#include "engine/core/ReadNumber.h"
#include "engine/data/JsonFields.h"

#include <fmt/format.h>

namespace engine {

void StateBehaviour::Describe(Describer<StateBehaviour>& type) {
    type.Base<Object>();
}

// "to" and "when" aren't described here: they turn into indices, which Reader has to look up.
void AnimatorTransition::Describe(Describer<AnimatorTransition>& type) {
    type.Field<&AnimatorTransition::exitTime>("exitTime").Field<&AnimatorTransition::blend>("blend");
}

void AnimatorState::Describe(Describer<AnimatorState>& type) {
    type.Field<&AnimatorState::speed>("speed").Field<&AnimatorState::loops>("loops");
}

void AnimatorLayer::Describe(Describer<AnimatorLayer>& type) {
    type.Field<&AnimatorLayer::name>("name").Field<&AnimatorLayer::weight>("weight").Field<&AnimatorLayer::isAdditive>(
        "additive");
}

// Animator uses the result as an index into the running machine's parameters as well, so the two
// must keep the same order.
size_t AnimatorController::FindParameter(uint32_t hash) const {
    for (size_t i = 0; i < m_parameters.size(); ++i)
        if (m_parameters[i].hash == hash)
            return i;
    return kNoSuchIndex;
}

size_t AnimatorController::FindState(size_t layer, uint32_t hash) const {
    if (layer >= m_layers.size())
        return kNoSuchIndex;
    const std::vector<AnimatorState>& states = m_layers[layer].states;
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].hash == hash)
            return i;
    return kNoSuchIndex;
}

// Names are looked up while the file is read, so that a wrong one is reported with its line.
class AnimatorController::Reader {
public:
    Reader(AnimatorController& controller, JsonReader& reader) : m_controller(controller), m_reader(reader) {}

    // Appends to the controller, so it expects an empty one. Parameters come first because states
    // and transitions look them up.
    void Read(const Json& json) {
        ReadParameters(json["parameters"]);
        ReadLayer(json, {"parameters", "layers", "states", "anyState"}); // the first layer is the file itself
        for (const Json& layer : json["layers"].GetItems())
            ReadLayer(layer, {"states", "anyState"});
    }

private:
    // {"close": "trigger", "Pressed": false, "stars": 0, "speed": 1.0}
    void ReadParameters(const Json& json) {
        for (const auto& [name, start] : json.GetMembers()) {
            using enum AnimatorParameter::Kind;
            // Begins as a trigger at 0. The kind of number in the file decides between Integer and
            // Float, so 0 and 1.0 can give different kinds. A wrong start is reported, yet the
            // parameter is still added, so later uses of its name aren't reported too.
            AnimatorParameter parameter{.name = name, .hash = HashName(name), .kind = Trigger, .start = 0};
            if (start.IsNumber()) {
                parameter.kind = start.GetKind() == Json::Kind::Integer ? Integer : Float;
                parameter.start = float(start.GetNumber());
            } else if (start.GetKind() == Json::Kind::Bool) {
                parameter.kind = Bool;
                parameter.start = float(start.GetBool());
            } else if (start.GetText() != "trigger") {
                m_reader.Report(start, "a parameter starts with a number, with true or false, or is a \"trigger\"");
            }
            m_controller.m_parameters.push_back(std::move(parameter));
        }
    }

    // Adds the names and hashes of the layer's states before it reads the first of them, because a
    // transition may lead to a state further down. skip lists the keys that Reader handles itself.
    void ReadLayer(const Json& json, std::initializer_list<std::string_view> skip) {
        AnimatorLayer& layer = m_controller.m_layers.emplace_back();
        m_reader.ReadFields(json, &layer, TypeOf<AnimatorLayer>(), skip);
        const Json& states = json["states"];
        for (const auto& [name, state] : states.GetMembers()) {
            layer.states.emplace_back().name = name;
            layer.states.back().hash = HashName(name);
        }
        if (layer.states.empty())
            m_reader.Report(json, "a layer needs \"states\"");
        for (size_t i = 0; i < layer.states.size(); ++i)
            ReadState(states.GetMembers()[i].second, layer.states[i]);
        ReadTransitions(json["anyState"], layer.fromAnyState);
    }

    void ReadState(const Json& json, AnimatorState& state) {
        m_reader.ReadFields(json, &state, TypeOf<AnimatorState>(), {"clip", "speedParameter", "transitions", "behaviours"});
        ReadClip(json["clip"], state);
        if (const Json* parameter = json.Find("speedParameter"))
            state.speedParameter = FindParameter(*parameter, parameter->GetText());
        ReadTransitions(json["transitions"], state.transitions);
        for (const Json& behaviour : json["behaviours"].GetItems())
            ReadBehaviour(behaviour, state);
    }

    // The name of a clip, or the clip itself
    void ReadClip(const Json& json, AnimatorState& state) {
        if (json.IsText()) {
            m_reader.Read(json, state.clip);
        } else if (json.IsObject()) {
            auto clip = std::make_shared<AnimationClip>();
            clip->Read(m_reader, json);
            state.clip = Asset<AnimationClip>(std::move(clip));
        }
        // A state without a clip ends up with no addresses. Otherwise it gets one per track, the
        // clip's own first and then those of its bones, and a repeated address repeats its index.
        if (!state.clip)
            return;
        for (const AnimationClip::Track& track : state.clip->GetTracks())
            state.addresses.push_back(AddAddress(track.address));
        if (const BoneMotion* bones = state.clip->GetBones())
            for (const BoneMotion::Track& track : bones->GetTracks()) {
                // Indexed by the number of track.part, so the order has to follow that enum.
                static constexpr const char* kParts[] = {"position", "rotation", "scale", "blendShape"};
                state.addresses.push_back(AddAddress({track.bone, kParts[size_t(track.part)], true}));
            }
    }

    // Returns the place of the address in the controller's list, adding it if it is new. States
    // that animate the same thing thus share an index, which lets Animator mix their values entry
    // by entry.
    size_t AddAddress(const AnimatedAddress& address) {
        std::vector<AnimatedAddress>& all = m_controller.m_addresses;
        const auto found = std::find(all.begin(), all.end(), address);
        if (found != all.end())
            return size_t(found - all.begin());
        all.push_back(address);
        return all.size() - 1;
    }

    // {"to": "Idle", "when": ["close", "stars >= 2", "!Pressed"], "exitTime": 1, "blend": 0.1}
    void ReadTransitions(const Json& json, std::vector<AnimatorTransition>& transitions) {
        for (const Json& each : json.GetItems()) {
            AnimatorTransition transition;
            const Json& when = each["when"];
            if (when.IsNull())
                transition.exitTime = 1; // with nothing to wait for, it follows at the end
            // Read after the default above, so an exitTime in the file wins.
            m_reader.ReadFields(each, &transition, TypeOf<AnimatorTransition>(), {"to", "when"});
            // A transition with an unknown parameter or state is reported and dropped, so no
            // kNoSuchIndex gets into the list.
            bool good = true;
            if (when.IsText())
                good = ReadCondition(when, transition);
            // The &= calls ReadCondition even after a failure, so a second bad condition is
            // reported as well.
            for (const Json& condition : when.GetItems())
                good &= ReadCondition(condition, transition);
            // The layer being read is the last one so far, and its transitions stay within it.
            transition.state = m_controller.FindState(m_controller.m_layers.size() - 1, HashName(each["to"].GetText()));
            if (transition.state == kNoSuchIndex)
                m_reader.Report(each, fmt::format("there is no state \"{}\"", each["to"].GetText()));
            else if (good)
                transitions.push_back(std::move(transition));
        }
    }

    // "close", "!Pressed" or "stars >= 2"
    bool ReadCondition(const Json& json, AnimatorTransition& transition) {
        using enum AnimatorCondition::Test;
        // The signs of two characters come first: with ">" ahead of ">=", "stars >= 2" would leave
        // "= 2" as the number.
        static constexpr std::pair<std::string_view, AnimatorCondition::Test> kTests[] = {
            {"==", Equal}, {"!=", NotEqual}, {"<=", LessOrEqual}, {">=", GreaterOrEqual}, {"<", Less}, {">", Greater}};
        const bool isNegated = json.GetText().starts_with('!');
        std::string_view name = std::string_view(json.GetText()).substr(isNegated);
        // Without a sign the parameter is tested against 0: "close" becomes close != 0 and
        // "!Pressed" becomes Pressed == 0.
        AnimatorCondition condition{.parameter = 0, .test = isNegated ? Equal : NotEqual, .value = 0};
        for (const auto& [sign, test] : kTests) {
            // In "stars >= 2" the sign is found at 6, which leaves "2" as the number and "stars"
            // as the name once the spaces are gone.
            const size_t place = name.find(sign);
            if (place == std::string_view::npos)
                continue;
            const std::string_view number = Trim(name.substr(place + sign.size()));
            const std::optional<float> value = ReadNumber<float>(number);
            if (!value)
                m_reader.Report(json, fmt::format("\"{}\" is no number", number));
            condition.value = value.value_or(0);
            condition.test = test;
            name = Trim(name.substr(0, place));
            break;
        }
        condition.parameter = FindParameter(json, name);
        transition.conditions.push_back(condition);
        return condition.parameter != kNoSuchIndex;
    }

    static std::string_view Trim(std::string_view text) {
        const size_t first = text.find_first_not_of(' ');
        return first == std::string_view::npos ? std::string_view() : text.substr(first, text.find_last_not_of(' ') - first + 1);
    }

    size_t FindParameter(const Json& where, std::string_view name) {
        const size_t found = m_controller.FindParameter(HashName(name));
        if (found == kNoSuchIndex)
            m_reader.Report(where, fmt::format("there is no parameter \"{}\"", name));
        return found;
    }

    // Its name, or {"type": NAME, ...} with its members.
    void ReadBehaviour(const Json& json, AnimatorState& state) {
        const std::string& name = json.IsText() ? json.GetText() : json["type"].GetText();
        const Type* type = FindType(name);
        if (!type || !type->IsA(TypeOf<StateBehaviour>()))
            return m_reader.Report(json, fmt::format("there is no StateBehaviour \"{}\"", name));
        // The cast relies on the IsA check above. The unique_ptr owns the new object from here on,
        // even if reading its members throws.
        std::unique_ptr<StateBehaviour> behaviour(static_cast<StateBehaviour*>(type->Create()));
        if (json.IsObject())
            m_reader.ReadFields(json, behaviour.get(), *type, {"type"});
        state.behaviours.push_back(std::move(behaviour));
    }

    AnimatorController& m_controller;
    JsonReader& m_reader;
};

// Compares counts, so problems that the reader had before don't matter. On false the controller
// may be partly filled.
bool AnimatorController::Read(JsonReader& reader, const Json& json) {
    const size_t problems = reader.GetProblems().size();
    Reader(*this, reader).Read(json);
    return reader.GetProblems().size() == problems;
}

} // namespace engine
