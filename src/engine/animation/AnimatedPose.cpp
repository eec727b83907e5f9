/*
 * Keeps, for each address of the controller, the place found for it, its value at rest and whether
 * the animator is setting it. All Values are indexed like the controller's addresses. For each
 * pose, Find and Use come first, then GetRest gives the start, Sample, Mix and Add work on plain
 * vectors, and Write sets the result. Use marks what is needed and Write clears the marks, which
 * is how a value no longer used gets its rest back.
 */
#include "engine/animation/AnimatedPose.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

AnimatedPose::AnimatedPose(const AnimatorController& controller) : m_controller(controller) {
    // Only rotations of bones are blended as quaternions; everything else is blended number by
    // number.
    for (const AnimatedAddress& address : controller.GetAddresses())
        m_members.emplace_back().isRotation = address.isBone && address.member == "rotation";
}

void AnimatedPose::Find(SceneObject& root, const AnimatorState& state) {
    for (const size_t index : state.addresses) {
        Member& member = m_members[index];
        // A place whose object was destroyed is false again, so it is searched anew, and clearing
        // isHeld makes Use read a fresh rest value.
        if (member.place)
            continue;
        member.place = AnimatedMember(root, m_controller.GetAddresses()[index]);
        member.isHeld = false;
    }
}

void AnimatedPose::Use(const std::vector<size_t>& addresses) {
    for (const size_t index : addresses) {
        Member& member = m_members[index];
        member.isUsed = true;
        // Rest is read only before the first Write. Read later, it would be the animator's own
        // value.
        if (member.isHeld || !member.place)
            continue;
        member.rest = member.place.Read();
        member.isHeld = true;
    }
}

void AnimatedPose::GetRest(Values& values) const {
    values.resize(m_members.size());
    for (size_t i = 0; i < m_members.size(); ++i)
        values[i] = m_members[i].rest;
}

void AnimatedPose::Sample(const AnimatorState& state, float seconds, bool rootMotion, Values& values) const {
    if (!state.clip)
        return;
    // One index runs on through the tracks and then the bones, so the state's addresses must stand
    // in that same order.
    size_t index = 0;
    for (const AnimationClip::Track& track : state.clip->GetTracks())
        values[state.addresses[index++]] = track.Sample(seconds);
    const BoneMotion* bones = state.clip->GetBones();
    if (!bones)
        return;
    const BoneMotion::Track* root = rootMotion ? bones->FindRoot() : nullptr;
    for (const BoneMotion::Track& track : bones->GetTracks()) {
        Vector4& value = values[state.addresses[index++]];
        value = bones->Sample(track, seconds);
        if (&track != root)
            continue;
        // The root keeps x and z of the clip's start and only its height moves: a start of (0, 1,
        // 0) and a sample of (3, 1.2, 5) give (0, 1.2, 0).
        const Vector4 start = bones->Sample(track, 0);
        value = {start.x, value.y, start.z, 0};
    }
}

void AnimatedPose::Mix(Values& values, const Values& others, float part) const {
    for (size_t i = 0; i < m_members.size(); ++i) {
        if (!m_members[i].isHeld)
            continue;
        if (!m_members[i].isRotation) {
            values[i] = Lerp(values[i], others[i], part);
            continue;
        }
        // A quaternion and its negative are the same rotation; a negative dot product means that
        // the negated one is nearer.
        const Vector4 other = glm::dot(values[i], others[i]) < 0 ? -others[i] : others[i]; // the short way
        // A straight mix of two unit quaternions is shorter than 1, so it is brought back to
        // length.
        values[i] = glm::normalize(Lerp(values[i], other, part));
    }
}

void AnimatedPose::Add(Values& values, const Values& others, float part) const {
    const auto toRotation = [](const Vector4& value) { return Quaternion(value.w, value.x, value.y, value.z); };
    for (size_t i = 0; i < m_members.size(); ++i) {
        const Member& member = m_members[i];
        // What the other pose leaves at rest adds nothing.
        if (!member.isHeld || others[i] == member.rest)
            continue;
        if (!member.isRotation) {
            values[i] += (others[i] - member.rest) * part;
            continue;
        }
        // The turn that leads from rest to the other pose. Slerp from no turn at all takes the
        // wanted part of it, which is then applied on top of the current rotation.
        const Quaternion turn = glm::inverse(toRotation(member.rest)) * toRotation(others[i]);
        const Quaternion sum = toRotation(values[i]) * glm::slerp(Quaternion(1, 0, 0, 0), turn, part);
        values[i] = {sum.x, sum.y, sum.z, sum.w};
    }
}

void AnimatedPose::Write(const Values& values) {
    for (size_t i = 0; i < m_members.size(); ++i) {
        Member& member = m_members[i];
        if (!member.isHeld)
            continue;
        // A member that was not used since the last Write is set one more time, to the rest value
        // its pose started from, and then let go.
        member.isHeld = std::exchange(member.isUsed, false);
        member.place.Write(values[i]);
    }
}

void AnimatedPose::GiveBack() {
    Values rest;
    GetRest(rest);
    Write(rest);
}

} // namespace engine
