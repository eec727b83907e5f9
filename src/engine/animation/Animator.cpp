#include "engine/animation/Animator.h"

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

// Clip files have numbers; the action may want a whole one or a switch.
ActionArgument FitArgument(const ActionArgument& argument, const Action& action) {
    const float* number = std::get_if<float>(&argument);
    if (!number || action.argument == argument.index())
        return argument;
    if (action.argument == ActionArgument(int32_t()).index())
        return int32_t(std::lround(*number));
    return *number != 0;
}

} // namespace

void StepAnimators() {
    std::vector<Ref<Animator>>& listed = Listed();
    for (size_t i = 0, count = listed.size(); i < count; ++i) {
        Animator* animator = listed[i].Get();
        if (!animator || !animator->m_hasStarted || !animator->IsActiveAndEnabled())
            continue;
        try {
            animator->Step(Clock::GetDeltaTime());
        } catch (...) {
            LogCurrentException(animator->GetObject().GetPath() + " (Animator)");
        }
    }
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
        .Action("ResetTrigger", &Animator::ResetTriggerByName)
        .Action("Play", &Animator::PlayByName)
        .Action("SetSpeed", &Animator::SetSpeed);
}

void Animator::WhenEnabled() {
    if (!IsReady())
        return;
    Pose(); // it may be drawn before the next step
    Wake();
}

void Animator::WhenStarted() {
    m_hasStarted = true;
}

void Animator::SetController(Asset<AnimatorController> controller) {
    if (controller == m_controller)
        return;
    m_pose.GiveBack();
    m_pose = AnimatedPose(controller.Get());
    m_machine = AnimatorMachine(controller.Get());
    m_frozen.assign(m_machine.GetLayers().size(), {});
    m_controller = std::move(controller);
    m_activation = 0;
    if (IsActiveAndEnabled())
        WhenEnabled();
}

bool Animator::IsReady() {
    if (!m_controller)
        return false;
    const SceneObject& object = GetObject();
    if (!object.IsActiveInHierarchy() || m_activation == object.GetActivationCount())
        return true;
    m_activation = object.GetActivationCount();
    m_machine.Restart();
    return true;
}

void Animator::Wake() {
    m_isAwake = true;
    if (std::exchange(m_isListed, true))
        return;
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
        return &m_machine.GetParameters()[index];
    LogWarningOnce(fmt::format("The animator \"{}\" has no parameter \"{}\" ({})", m_controller.GetName(), name.text, name.hash));
    return nullptr;
}

const AnimatorState* Animator::FindState(AnimatorName name, int layer) {
    if (!IsReady())
        return nullptr;
    const size_t index = m_controller->FindState(size_t(layer), name.hash);
    if (index != kNoSuchIndex)
        return &m_controller->GetLayers()[size_t(layer)].states[index];
    LogWarningOnce(fmt::format("The animator \"{}\" has no state \"{}\" ({}) in layer {}", m_controller.GetName(), name.text,
                               name.hash, layer));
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
    const AnimatorState* state = FindState(name, layer);
    if (!state)
        return;
    Layer& target = m_machine.GetLayers()[size_t(layer)];
    if (target.next.state)
        m_frozen[size_t(layer)] = m_pose.GetWritten();
    m_machine.Change(target, *state, double(blend) * m_machine.GetLength(*state), double(normalisedTime));
    Wake();
}

void Animator::JumpToEnd(int layer) {
    if (!IsReady() || layer < 0 || layer >= GetLayerCount())
        return;
    m_machine.JumpToEnd(m_machine.GetLayers()[size_t(layer)]);
    Wake();
}

AnimatorStateInfo Animator::GetInfo(int layer, AnimatorMachine::Playback Layer::*which) {
    if (!IsReady() || layer < 0 || layer >= GetLayerCount())
        return {};
    const AnimatorMachine::Playback& playback = m_machine.GetLayers()[size_t(layer)].*which;
    if (!playback.state)
        return {};
    return {.shortNameHash = playback.state->hash,
            .normalisedTime = float(playback.time),
            .length = float(m_machine.GetLength(*playback.state)),
            .speed = playback.state->speed,
            .loops = playback.state->loops};
}

AnimatorStateInfo Animator::GetCurrentState(int layer) {
    return GetInfo(layer, &Layer::current);
}
AnimatorStateInfo Animator::GetNextState(int layer) {
    return GetInfo(layer, &Layer::next);
}

float Animator::GetLayerWeight(int layer) const {
    return layer >= 0 && layer < GetLayerCount() ? m_machine.GetLayers()[size_t(layer)].weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight) {
    if (layer < 0 || layer >= GetLayerCount())
        return;
    m_machine.GetLayers()[size_t(layer)].weight = Clamp01(weight);
    Wake();
}

void Animator::Advance(float seconds) {
    if (!IsReady())
        return;
    Step(seconds);
    Wake();
}

void Animator::Step(float seconds) {
    m_isAwake = false;
    m_machine.Step(double(seconds) * double(m_speed));
    const Vector3 move = m_machine.TakeRootMove();
    if (m_rootMotion && move != Vector3(0, 0, 0)) {
        Transform& transform = GetTransform();
        const Vector3 overGround = transform.GetLocalRotation() * (Vector3(move.x, 0, move.z) * transform.GetLocalScale());
        transform.SetLocalPosition(transform.GetLocalPosition() + overGround);
    }
    Pose();
    Deliver();
    m_isAwake |= !m_machine.IsAtRest();
}

void Animator::Pose() {
    static AnimatedPose::Values values, layerValues, nextValues; // filled and used up before anything else is called
    const std::vector<Layer>& layers = m_machine.GetLayers();
    for (const AnimatorMachine::Notice& notice : m_machine.GetNotices())
        if (notice.kind == AnimatorMachine::Notice::Kind::Entered)
            m_pose.Find(GetObject(), *notice.state);
    for (const Layer& layer : layers) {
        for (const AnimatorMachine::Playback* playback : {&layer.current, &layer.next})
            if (playback->state && layer.weight > 0)
                m_pose.Use(*playback->state);
        if (layer.next.state && layer.isInterrupted)
            m_pose.UseHeld();
    }

    m_pose.GetRest(values);
    for (size_t i = 0; i < layers.size(); ++i) {
        const Layer& layer = layers[i];
        if (!layer.current.state || layer.weight <= 0)
            continue;
        layerValues = values;
        if (layer.next.state && layer.isInterrupted)
            layerValues = m_frozen[i];
        else
            m_pose.Sample(*layer.current.state, layer.current.GetClipSeconds(), m_rootMotion, layerValues);
        if (layer.next.state) {
            nextValues = values;
            m_pose.Sample(*layer.next.state, layer.next.GetClipSeconds(), m_rootMotion, nextValues);
            m_pose.Mix(layerValues, nextValues, float(layer.blended));
        }
        if (layer.weight < 1)
            m_pose.Mix(values, layerValues, layer.weight);
        else
            std::swap(values, layerValues);
    }
    m_pose.Write(values);
}

void Animator::Deliver() {
    using Kind = AnimatorMachine::Notice::Kind;
    std::vector<AnimatorMachine::Notice>& notices = m_machine.GetNotices();
    // What comes up meanwhile waits for the next step: states whose behaviours play each other would never end.
    for (size_t count = notices.size(); count > 0 && !notices.empty() && Exists(); --count) {
        const Asset<AnimatorController> controller = m_controller; // a call may replace it
        const AnimatorMachine::Notice notice = notices.front();
        notices.erase(notices.begin());
        try {
            if (notice.kind == Kind::Event)
                Call(*notice.event);
            for (const std::unique_ptr<StateBehaviour>& behaviour : notice.state->behaviours)
                if (notice.kind == Kind::Entered)
                    behaviour->WhenEntered(*this);
                else if (notice.kind == Kind::Left)
                    behaviour->WhenLeft(*this);
        } catch (...) {
            LogCurrentException(fmt::format("{} (state \"{}\")", GetObject().GetPath(), notice.state->name));
        }
    }
}

void Animator::Call(const AnimationEvent& event) {
    SceneObject* target = event.target.empty() ? &GetObject() : GetObject().FindChild(event.target);
    const Receiver receiver = target ? FindReceiver(*target, event.action, event.target.empty()) : Receiver();
    if (receiver.action)
        return receiver.action->Call(*receiver.object, FitArgument(event.argument, *receiver.action));
    LogErrorOnce(fmt::format("{}: the animation calls \"{}\", and nobody has it", GetObject().GetPath(), event.action));
}

} // namespace engine
