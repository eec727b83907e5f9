/*
 * Runs animator controllers on scene objects. StepAnimators walks a shared list of animators, and
 * Step takes one of them through a fixed order: advance the state machine, move the object by root
 * motion, write the blended pose, then deliver events and state changes. Changes of parameters and
 * states first pass IsReady, which restarts the machine after a new activation, and then Wake,
 * which puts the animator back on the list. Callbacks during delivery may change the controller,
 * the states and the list.
 */
#include "engine/animation/Animator.h"

#include "engine/animation/AnimatedPose.h"
#include "engine/animation/AnimatorMachine.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Transform.h"

#include <fmt/format.h>

namespace engine {

namespace {

// Those that have something to do. The list may grow while it is walked.
std::vector<Ref<Animator>>& Listed() {
    static auto* listed = new std::vector<Ref<Animator>>;
    return *listed;
}

struct Receiver {
    Object* object = nullptr;
    const Action* action = nullptr;
};

// Searches depth first and takes the first match: the object's components, then the actions of
// SceneObject itself, then the children. A match on the object thus hides those below it.
Receiver FindReceiver(SceneObject& object, std::string_view action, bool withChildren) {
    for (Component* component : object.GetComponents())
        if (const Action* found = component->Exists() ? component->GetType().FindAction(action) : nullptr)
            return {component, found};
    if (const Action* found = TypeOf<SceneObject>().FindAction(action))
        return {&object, found};
    for (SceneObject* child : object.GetChildren())
        if (withChildren && child->Exists())
            if (const Receiver found = FindReceiver(*child, action, true); found.action)
                return found;
    return {};
}

// Without a target, anything at or below the root may answer. With one, its children are not
// asked. A missing target ends in the same message as a missing action.
void Call(const AnimationEvent& event, SceneObject& root) {
    SceneObject* target = event.target.empty() ? &root : root.FindChild(event.target);
    const Receiver receiver = target ? FindReceiver(*target, event.action, event.target.empty()) : Receiver();
    if (receiver.action)
        return receiver.action->Call(*receiver.object, event.argument);
    LogErrorOnce(fmt::format("{}: the animation calls \"{}\", and nobody has it", root.GetPath(), event.action));
}

} // namespace

struct Animator::Playing {
    using Layer = AnimatorMachine::Layer;

    explicit Playing(Asset<AnimatorController> controller_) :
        controller(std::move(controller_)), machine(*controller), pose(*controller), frozen(machine.GetLayers().size()) {}

    // What one layer had reached by itself when its blend was interrupted.
    struct Frozen {
        AnimatedPose::Values values;
        std::vector<size_t> addresses;
    };

    Layer* FindLayer(int index) {
        std::vector<Layer>& layers = machine.GetLayers();
        return index >= 0 && size_t(index) < layers.size() ? &layers[size_t(index)] : nullptr;
    }
    void Pose(SceneObject& root, bool rootMotion);
    // What the layer makes of the values below it.
    void SampleLayer(size_t index, bool rootMotion, const AnimatedPose::Values& below, AnimatedPose::Values& values) const;
    void Freeze(size_t index, bool rootMotion);
    void Deliver(Animator& animator);

    // The order of these members matters: the machine and the pose are built from *controller, and
    // frozen takes its size from the machine's layers.
    const Asset<AnimatorController> controller;
    AnimatorMachine machine;
    AnimatedPose pose;
    std::vector<Frozen> frozen; // for each layer
};

// Builds the pose from the first layer up. A normal layer is sampled over the result so far. An
// additive one is sampled over the rest values and then added, so its sample doesn't contain what
// the layers before it did.
void Animator::Playing::Pose(SceneObject& root, bool rootMotion) {
    static AnimatedPose::Values values, rest, layerValues; // filled and used up before anything else is called
    const std::vector<Layer>& layers = machine.GetLayers();
    for (const AnimatorMachine::Notice& notice : machine.GetNotices())
        if (notice.kind == AnimatorMachine::Notice::Kind::Entered)
            pose.Find(root, *notice.state);
    for (size_t i = 0; i < layers.size(); ++i) {
        const Layer& layer = layers[i];
        for (const AnimatorMachine::Playback* playback : {&layer.current, &layer.next})
            if (playback->state && layer.weight > 0)
                pose.Use(playback->state->addresses);
        // An interrupted blend still shows the frozen values, whose addresses may belong to a
        // state that is neither current nor next by now.
        if (layer.next.state && layer.isInterrupted)
            pose.Use(frozen[i].addresses);
    }

    pose.GetRest(values);
    rest = values;
    for (size_t i = 0; i < layers.size(); ++i) {
        const Layer& layer = layers[i];
        if (!layer.current.state || layer.weight <= 0)
            continue;
        // At full weight the result is swapped in without a copy. What that leaves in layerValues
        // doesn't matter, since SampleLayer overwrites it first.
        SampleLayer(i, rootMotion, layer.data->isAdditive ? rest : values, layerValues);
        if (layer.data->isAdditive)
            pose.Add(values, layerValues, layer.weight);
        else if (layer.weight < 1)
            pose.Mix(values, layerValues, layer.weight);
        else
            std::swap(values, layerValues);
    }
    pose.Write(values);
}

// Starts from a copy of below, so addresses that the state doesn't animate keep their value. The
// next state is sampled over the same base and mixed in, a quarter of the way at blended 0.25.
// below and values must be different objects, as below is read again after values has changed.
void Animator::Playing::SampleLayer(size_t index, bool rootMotion, const AnimatedPose::Values& below,
                                    AnimatedPose::Values& values) const {
    static AnimatedPose::Values nextValues;
    const Layer& layer = machine.GetLayers()[index];
    values = below;
    if (layer.next.state && layer.isInterrupted)
        for (const size_t address : frozen[index].addresses)
            values[address] = frozen[index].values[address];
    else
        pose.Sample(*layer.current.state, layer.current.GetClipSeconds(), rootMotion, values);
    if (!layer.next.state)
        return;
    nextValues = below;
    pose.Sample(*layer.next.state, layer.next.GetClipSeconds(), rootMotion, nextValues);
    pose.Mix(values, nextValues, float(layer.blended));
}

// Takes a snapshot of a running blend, from which a new one can start. It has to run before
// machine.Change and needs a next state. SampleLayer reads an earlier snapshot before it is
// overwritten here, so repeated interruptions build on each other.
void Animator::Playing::Freeze(size_t index, bool rootMotion) {
    const Layer& layer = machine.GetLayers()[index];
    AnimatedPose::Values rest, values;
    pose.GetRest(rest);
    SampleLayer(index, rootMotion, rest, values);
    std::vector<size_t> addresses = layer.isInterrupted ? frozen[index].addresses : layer.current.state->addresses;
    addresses.insert(addresses.end(), layer.next.state->addresses.begin(), layer.next.state->addresses.end());
    std::sort(addresses.begin(), addresses.end());
    addresses.erase(std::unique(addresses.begin(), addresses.end()), addresses.end());
    frozen[index] = {std::move(values), std::move(addresses)};
}

// Delivers at most as many notices as were waiting at the start: with three waiting and a callback
// that adds two, two stay. An exception skips the rest of its notice, while later ones still
// arrive.
void Animator::Playing::Deliver(Animator& animator) {
    using Kind = AnimatorMachine::Notice::Kind;
    std::vector<AnimatorMachine::Notice>& notices = machine.GetNotices();
    // What comes up meanwhile waits for the next step: states whose behaviours play each other would never end.
    for (size_t count = notices.size(); count > 0 && !notices.empty() && animator.Exists(); --count) {
        // Copied and removed before the call, because a callback may change the list, and a notice
        // that throws must not come again.
        const AnimatorMachine::Notice notice = notices.front();
        notices.erase(notices.begin());
        try {
            if (notice.kind == Kind::Event)
                Call(*notice.event, animator.GetObject());
            for (const std::unique_ptr<StateBehaviour>& behaviour : notice.state->behaviours)
                if (notice.kind == Kind::Entered)
                    behaviour->WhenEntered(animator);
                else if (notice.kind == Kind::Left)
                    behaviour->WhenLeft(animator);
        } catch (...) {
            LogCurrentException(fmt::format("{} (state \"{}\")", animator.GetObject().GetPath(), notice.state->name));
        }
    }
}

// The count is taken before the loop, so animators added during it wait for the next frame. Access
// goes by index because push_back may move the list.
void StepAnimators() {
    std::vector<Ref<Animator>>& listed = Listed();
    for (size_t i = 0, count = listed.size(); i < count; ++i) {
        Animator* animator = listed[i].Get();
        // One that hasn't started yet is passed over but stays listed while it is awake and
        // active.
        if (!animator || !animator->m_hasStarted || !animator->IsActiveAndEnabled())
            continue;
        try {
            animator->Step(Clock::GetDeltaTime());
        } catch (...) {
            LogCurrentException(animator->GetPath());
        }
    }
    // Drops the destroyed, the idle and the inactive. m_isListed is cleared along with the entry,
    // otherwise Wake would take the animator for listed and not add it again.
    std::erase_if(listed, [](const Ref<Animator>& reference) {
        Animator* animator = reference.Get();
        if (animator)
            animator->m_isListed = animator->m_isAwake && animator->IsActiveAndEnabled();
        return !animator || !animator->m_isListed;
    });
}

void Animator::Describe(Describer<Animator>& type) {
    type.Base<Component>()
        .Property<&Animator::GetController, &Animator::SetController>("controller")
        .Property<&Animator::GetSpeed, &Animator::SetSpeed>("speed")
        .Property<&Animator::HasRootMotion, &Animator::SetRootMotion>("rootMotion")
        .Action("SetTrigger", &Animator::SetTriggerByName)
        .Action("Play", &Animator::PlayByName)
        .Action("SetSpeed", &Animator::SetSpeed);
}

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::WhenEnabled() {
    if (!IsReady())
        return;
    m_playing->Pose(GetObject(), m_rootMotion); // it may be drawn before the next step
    Wake();
}

void Animator::WhenStarted() {
    m_hasStarted = true;
}

void Animator::SetController(Asset<AnimatorController> controller) {
    if (controller == m_controller)
        return;
    if (m_playing)
        m_playing->pose.GiveBack();
    m_playing = controller ? std::make_shared<Playing>(controller) : nullptr;
    m_controller = std::move(controller);
    m_activation = 0;
    if (IsActiveAndEnabled())
        WhenEnabled();
}

// The restart happens on the first use after an activation, whoever that is: if a setter comes
// before WhenEnabled, WhenEnabled finds the count equal and keeps what was set.
bool Animator::IsReady() {
    const SceneObject& object = GetObject();
    if (m_playing && object.IsActiveInHierarchy() && m_activation != object.GetActivationCount()) {
        m_activation = object.GetActivationCount();
        m_playing->machine.Restart();
    }
    return bool(m_playing);
}

void Animator::Wake() {
    m_isAwake = true;
    if (!std::exchange(m_isListed, true))
        Listed().push_back(this);
}

void Animator::SetSpeed(float speed) {
    m_speed = std::max(0.f, speed);
    Wake();
}

float* Animator::FindParameter(AnimatorName name) {
    if (!IsReady())
        return nullptr;
    const size_t index = m_controller->FindParameter(name.hash);
    if (index != kNoSuchIndex)
        return &m_playing->machine.GetParameters()[index];
    LogWarningOnce(fmt::format("The animator \"{}\" has no parameter \"{}\" ({})", m_controller.GetName(), name.text, name.hash));
    return nullptr;
}

void Animator::SetParameter(AnimatorName name, float value) {
    float* parameter = FindParameter(name);
    if (!parameter || *parameter == value)
        return;
    *parameter = value;
    Wake();
}

float Animator::GetFloat(AnimatorName name) {
    const float* parameter = FindParameter(name);
    return parameter ? *parameter : 0;
}

void Animator::Play(AnimatorName state, int layer, float normalisedTime) {
    CrossFade(state, 0, layer, normalisedTime);
}

void Animator::CrossFade(AnimatorName name, float blend, int layer, float normalisedTime) {
    if (!IsReady())
        return;
    const size_t index = m_controller->FindState(size_t(layer), name.hash);
    if (index == kNoSuchIndex)
        return LogWarningOnce(fmt::format("The animator \"{}\" has no state \"{}\" ({}) in layer {}", m_controller.GetName(),
                                          name.text, name.hash, layer));
    AnimatorMachine& machine = m_playing->machine;
    AnimatorMachine::Layer& target = machine.GetLayers()[size_t(layer)];
    const AnimatorState& state = target.data->states[index];
    if (target.next.state)
        m_playing->Freeze(size_t(layer), m_rootMotion);
    machine.Change(target, state, double(blend) * machine.GetLength(state), double(normalisedTime));
    Wake();
}

void Animator::JumpToEnd(int layer) {
    AnimatorMachine::Layer* target = IsReady() ? m_playing->FindLayer(layer) : nullptr;
    if (!target)
        return;
    m_playing->machine.JumpToEnd(*target);
    Wake();
}

AnimatorStateInfo Animator::GetInfo(int layer, bool next) {
    const AnimatorMachine::Layer* source = IsReady() ? m_playing->FindLayer(layer) : nullptr;
    if (!source)
        return {};
    const AnimatorMachine::Playback& playback = next ? source->next : source->current;
    if (!playback.state)
        return {};
    return {.shortNameHash = playback.state->hash,
            .normalisedTime = float(playback.time),
            .length = float(m_playing->machine.GetLength(*playback.state)),
            .speed = playback.state->speed,
            .loops = playback.state->loops};
}

// A looping state counts as ended after its first round. One that is still being blended in is not
// the current state yet, so the answer is false.
bool Animator::HasEnded(AnimatorName state, int layer) {
    if (!m_controller || m_controller->FindState(size_t(layer), state.hash) == kNoSuchIndex)
        return true;
    const AnimatorStateInfo current = GetCurrentState(layer);
    return current.Is(state) && current.normalisedTime >= 1;
}

AnimatorStateInfo Animator::GetCurrentState(int layer) {
    return GetInfo(layer, false);
}
AnimatorStateInfo Animator::GetNextState(int layer) {
    return GetInfo(layer, true);
}

int Animator::GetLayerCount() const {
    return m_playing ? int(m_playing->machine.GetLayers().size()) : 0;
}

// The clamped value is compared, so asking for 3 at weight 1 changes nothing and doesn't wake the
// animator.
void Animator::SetLayerWeight(int layer, float weight) {
    AnimatorMachine::Layer* target = m_playing ? m_playing->FindLayer(layer) : nullptr;
    if (!target || target->weight == Clamp01(weight))
        return;
    target->weight = Clamp01(weight);
    Wake();
}

void Animator::Advance(float seconds) {
    if (!IsReady())
        return;
    Step(seconds);
    Wake();
}

void Animator::Step(float seconds) {
    // Cleared first, so that a Wake from a callback during Deliver survives; the last line can set
    // the flag but not clear it.
    m_isAwake = false;
    const std::shared_ptr<Playing> playing = m_playing; // a call may give the animator another controller
    if (!playing)
        return;
    playing->machine.Step(double(seconds) * double(m_speed));
    const Vector3 move = playing->machine.TakeRootMove();
    if (m_rootMotion && move != Vector3(0, 0, 0)) {
        Transform& transform = GetTransform();
        // The height is dropped, and the move is turned from the object's space into its parent's:
        // (0, 0.1, 1) at scale 2 without rotation shifts the position by (0, 0, 2).
        const Vector3 overGround = transform.GetLocalRotation() * (Vector3(move.x, 0, move.z) * transform.GetLocalScale());
        transform.SetLocalPosition(transform.GetLocalPosition() + overGround);
    }
    playing->Pose(GetObject(), m_rootMotion);
    playing->Deliver(*this);
    m_isAwake |= !playing->machine.IsAtRest();
}

} // namespace engine
