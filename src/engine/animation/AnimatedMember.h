// The place in memory of one animated value.
#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/core/Object.h"

namespace engine {

class SceneObject;
struct Field;

// Found once, then read and written without a look-up. Reads as none once its object is destroyed.
class AnimatedMember {
public:
    AnimatedMember() = default;
    // None, without a word, when there is no such object below the root: screens may leave parts out. An object that lacks the
    // member is reported.
    AnimatedMember(SceneObject& root, const AnimatedAddress& address);

    explicit operator bool() const { return bool(m_owner); }
    Vector4 Read() const;
    // A value of fewer numbers takes the first ones.
    void Write(const Vector4& value) const;

private:
    void FindBone(SceneObject& root, const AnimatedAddress& address);
    bool FindMember(SceneObject& object, std::string_view member);
    bool FindField(Object& owner, const Type& type, std::string_view member);
    Vector4 ReadBone() const;
    void WriteBone(const Vector4& value) const;

    Ref<Object> m_owner;
    const Type* m_type = nullptr;   // the owner's
    const Field* m_field = nullptr; // none for a bone and a blend shape
    BoneMotion::Part m_bonePart = BoneMotion::Part::Position;
    uint8_t m_first = 0; // of a vector or colour: which of its numbers; the index of a blend shape
    uint8_t m_count = 1;
};

} // namespace engine
