/*
 * Plays the states of a controller's layers through time and gathers what is to be called on the
 * way. Step gives the same seconds to one layer after another; a layer spends them on a running
 * blend, then on the way to its soonest exit, and the rest goes to the state behind that. The
 * layers share the parameters, so a trigger that one takes is gone for those after it. Notices and
 * root movement pile up until the caller takes them.
 */
#include "engine/animation/AnimatorMachine.h"

#include <limits>

namespace engine {

namespace {

constexpr double kNever = std::numeric_limits<double>::infinity();
constexpr double kHair = 1e-6;      // where sums of frames miss the mark
constexpr double kMostPasses = 100; // of a clip in one step
constexpr int kMostChanges = 16; // of one layer in one step: states that lead to each other without taking time go on next frame

double GetClipLength(const AnimatorState& state) {
    return state.clip ? double(state.clip->GetLength()) : 0;
}
// A clip without a length can't repeat.
bool Loops(const AnimatorState& state) {
    return state.loops && GetClipLength(state) > 0;
}

} // namespace

// Seconds of the clip, whatever the speed: time 2.25 in pass 2 of a clip of 4 seconds gives 1.
float AnimatorMachine::Playback::GetClipSeconds() const {
    return float((time - pass) * GetClipLength(*state));
}

// Layers and playbacks point into the controller's own lists, so it must outlive the machine and
// keep them unchanged.
AnimatorMachine::AnimatorMachine(const AnimatorController& controller) : m_controller(controller) {
    for (const AnimatorLayer& layer : controller.GetLayers())
        m_layers.emplace_back(layer);
    Restart();
}

void AnimatorMachine::Restart() {
    m_notices.clear();
    m_parameters.clear();
    for (const AnimatorParameter& parameter : m_controller.GetParameters())
        m_parameters.push_back(parameter.start);
    for (Layer& layer : m_layers) {
        const float weight = layer.weight;
        layer = Layer(*layer.data);
        layer.weight = weight;
        if (!layer.data->states.empty())
            Start(layer.current, layer.data->states.front(), 0);
    }
}

// A clip of 3 seconds at speed 1.5, with a speed parameter of 2, lasts 1 second. Without a clip
// the length is 0, which is over at once; at speed 0 or below it is kNever.
double AnimatorMachine::GetLength(const AnimatorState& state) const {
    double speed = state.speed;
    if (state.speedParameter != kNoSuchIndex)
        speed *= m_parameters[state.speedParameter];
    const double length = GetClipLength(state);
    return length <= 0 ? 0 : speed > 0 ? length / speed : kNever;
}

void AnimatorMachine::Step(double seconds) {
    for (Layer& layer : m_layers)
        if (layer.current.state)
            StepLayer(layer, seconds);
}

// With 0.5 seconds to spend and an exit in 0.2, the state moves on by 0.2, the transition is
// taken, and the next round has 0.3 for the new state. When the rounds run out, the remaining
// seconds are dropped.
void AnimatorMachine::StepLayer(Layer& layer, double seconds) {
    for (int changes = 0; changes < kMostChanges; ++changes) {
        if (layer.next.state && !Blend(layer, seconds))
            return;
        const Exit exit = FindExit(layer);
        const double length = GetLength(*layer.current.state);
        const double hair = length < kNever ? kHair * std::max(length, 1.0) : kHair; // or a loop would go on for another pass
        if (!exit.transition || exit.seconds > seconds + hair)
            return MoveOn(layer.current, seconds, 1);
        MoveOn(layer.current, exit.seconds, 1);
        seconds = std::max(seconds - exit.seconds, 0.0);
        Take(layer, *exit.transition);
    }
}

// A blend of 0.4 seconds that is a quarter done has 0.3 left: a step of 0.1 brings it to a half,
// one of 0.5 finishes it and leaves 0.2 in seconds. Change starts blends only with a positive,
// finite time, which the division needs.
bool AnimatorMachine::Blend(Layer& layer, double& seconds) {
    const double left = (1 - layer.blended) * layer.blendSeconds;
    const double part = std::min(seconds, left);
    if (!layer.isInterrupted)
        MoveOn(layer.current, part, 1 - layer.blended);
    MoveOn(layer.next, part, layer.blended);
    layer.blended += part / layer.blendSeconds;
    seconds -= part;
    if (part < left)
        return false;
    FinishBlend(layer);
    return true;
}

void AnimatorMachine::FinishBlend(Layer& layer) {
    if (!layer.next.state)
        return;
    Leave(layer);
    layer.current = std::exchange(layer.next, {});
}

// Root movement is the place after the step minus the place before, plus a whole way for each pass
// that ended. If a clip carries its root evenly from 0 to 2, going from time 0.75 to 1.25 gives
// -1.5 + 2 + 0.5 = 1.
void AnimatorMachine::MoveOn(Playback& playback, double seconds, double weight) {
    const AnimatorState& state = *playback.state;
    const double clipLength = GetClipLength(state);
    const double length = GetLength(state);
    const BoneMotion* bones = state.clip ? state.clip->GetBones() : nullptr;
    const BoneMotion::Track* root = bones ? bones->FindRoot() : nullptr;
    const auto getRoot = [&](double clipSeconds) {
        return root ? Vector3(bones->Sample(*root, float(clipSeconds))) * float(weight) : Vector3(0, 0, 0);
    };

    m_rootMove -= getRoot(playback.GetClipSeconds());
    playback.time = std::min(playback.time + (length > 0 ? seconds / length : 1), playback.pass + kMostPasses);
    if (!Loops(state))
        playback.time = std::min(playback.time, 1.0);
    while (Loops(state) && playback.time - playback.pass >= 1 - kHair) {
        RaiseEvents(playback, clipLength);
        m_rootMove += getRoot(clipLength) - getRoot(0);
        playback.nextEvent = 0;
        ++playback.pass;
    }
    // The loop above can close a pass a hair early: time 2.9999995 ends pass 2 and is lifted to 3
    // here, or the place in the clip would be negative.
    playback.time = std::max(playback.time, playback.pass);
    if (playback.time > playback.pass) // at the very end of a pass the next one has not begun
        RaiseEvents(playback, playback.GetClipSeconds());
    m_rootMove += getRoot(playback.GetClipSeconds());
}

// nextEvent marks how far the list has been called, so nothing comes twice in a pass. The walk
// stops at the first event still ahead, which needs them in order of time.
void AnimatorMachine::RaiseEvents(Playback& playback, double clipSeconds) {
    if (!playback.state->clip)
        return;
    const std::vector<AnimationEvent>& events = playback.state->clip->GetEvents();
    for (; playback.nextEvent < events.size() && events[playback.nextEvent].time <= clipSeconds + kHair; ++playback.nextEvent)
        m_notices.push_back({Notice::Kind::Event, playback.state, &events[playback.nextEvent]});
}

void AnimatorMachine::Start(Playback& playback, const AnimatorState& state, double time) {
    playback = {.state = &state, .time = Loops(state) ? std::max(time, 0.0) : std::clamp(time, 0.0, 1.0)};
    playback.pass = Loops(state) ? std::floor(playback.time) : 0;
    // Events before the starting place count as called, one right at it does not: halfway into a
    // clip of 4 seconds with events at 1, 2 and 3, nextEvent becomes 1.
    if (state.clip)
        for (const AnimationEvent& event : state.clip->GetEvents())
            playback.nextEvent += event.time < playback.GetClipSeconds() - float(kHair);
    m_notices.push_back({Notice::Kind::Entered, &state});
}

void AnimatorMachine::Change(Layer& layer, const AnimatorState& state, double blendSeconds, double time, bool byItself) {
    // The order matters: FinishBlend empties next, and its Leave still needs the leavesByItself of
    // the change before, so that is overwritten afterwards.
    layer.isInterrupted = layer.next.state;
    FinishBlend(layer);
    layer.leavesByItself = byItself;
    if (blendSeconds > 0 && blendSeconds < kNever) {
        layer.blendSeconds = blendSeconds;
        layer.blended = 0;
        return Start(layer.next, state, time);
    }
    Leave(layer);
    Start(layer.current, state, time);
}

// Whoever waits for an event of a state that came to its exit gets it, also when it stands behind that.
void AnimatorMachine::Leave(const Layer& layer) {
    Playback last = layer.current;
    if (layer.leavesByItself && !Loops(*last.state))
        RaiseEvents(last, GetClipLength(*last.state));
    m_notices.push_back({Notice::Kind::Left, last.state});
}

// The skipped part adds no root movement, as MoveOn does not run for it. A loop calls the pass's
// remaining events when it next moves on.
void AnimatorMachine::JumpToEnd(Layer& layer) {
    FinishBlend(layer);
    layer.current.time = layer.current.pass + 1;
}

bool AnimatorMachine::IsAtRest() const {
    for (const Layer& layer : m_layers) {
        const Playback& playback = layer.current;
        if (playback.state && (layer.next.state || Loops(*playback.state) || playback.time < 1))
            return false;
    }
    return m_notices.empty();
}

// The soonest exit wins, and at equal times the first one considered, so transitions from any
// state go before the state's own. If none can be reached, transition stays null.
AnimatorMachine::Exit AnimatorMachine::FindExit(const Layer& layer) const {
    Exit first{.seconds = kNever};
    const AnimatorState& state = *layer.current.state;
    const auto consider = [&](const AnimatorTransition& transition) {
        const double seconds = GetSecondsUntil(transition, layer.current);
        if (seconds < first.seconds)
            first = {&transition, seconds};
    };
    for (const AnimatorTransition& transition : layer.data->fromAnyState) {
        // A state is not left for itself again and again while a switch is on.
        const bool isOther = &layer.data->states[transition.state] != &state;
        if (isOther || std::any_of(transition.conditions.begin(), transition.conditions.end(),
                                   [this](const AnimatorCondition& condition) { return IsTrigger(condition); }))
            consider(transition);
    }
    for (const AnimatorTransition& transition : state.transitions)
        consider(transition);
    return first;
}

double AnimatorMachine::GetSecondsUntil(const AnimatorTransition& transition, const Playback& playback) const {
    for (const AnimatorCondition& condition : transition.conditions)
        if (!Holds(condition))
            return kNever;
    if (transition.exitTime == AnimatorTransition::kAnyTime)
        return 0;
    double exit = transition.exitTime;
    if (!Loops(*playback.state)) {
        exit = std::min(exit, 1.0);
    } else if (exit <= 1) { // comes again in each pass
        exit += playback.pass;
        if (exit < playback.time)
            exit += 1;
    }
    // An exit already reached must not be multiplied, as 0 times an endless length is not a
    // number.
    return exit <= playback.time ? 0 : (exit - playback.time) * GetLength(*playback.state);
}

bool AnimatorMachine::Holds(const AnimatorCondition& condition) const {
    const float value = m_parameters[condition.parameter];
    switch (condition.test) {
    case AnimatorCondition::Test::Equal:
        return value == condition.value;
    case AnimatorCondition::Test::NotEqual:
        return value != condition.value;
    case AnimatorCondition::Test::Less:
        return value < condition.value;
    case AnimatorCondition::Test::LessOrEqual:
        return value <= condition.value;
    case AnimatorCondition::Test::Greater:
        return value > condition.value;
    case AnimatorCondition::Test::GreaterOrEqual:
        return value >= condition.value;
    }
    return false;
}

bool AnimatorMachine::IsTrigger(const AnimatorCondition& condition) const {
    return m_controller.GetParameters()[condition.parameter].kind == AnimatorParameter::Kind::Trigger;
}

// Triggers go back to 0 before the change, or the next round of StepLayer would find them still
// set.
void AnimatorMachine::Take(Layer& layer, const AnimatorTransition& transition) {
    for (const AnimatorCondition& condition : transition.conditions)
        if (IsTrigger(condition))
            m_parameters[condition.parameter] = 0;
    Change(layer, layer.data->states[transition.state], transition.blend, 0, transition.exitTime != AnimatorTransition::kAnyTime);
}

} // namespace engine
