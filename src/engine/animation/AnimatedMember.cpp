/*
 * Turns the address in a clip into a place that can be read and written as up to four floats. The
 * constructor looks the place up once and keeps either an owner with one of its fields, or, for a
 * bone or blend shape, an owner without a field. Read and Write choose between the two by whether
 * m_field is set. The owner is set only when the search succeeds, so a failed one leaves the
 * member false. Without an owner, Read gives zeros and Write does nothing.
 */
#include "engine/animation/AnimatedMember.h"

#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Transform.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <cstring>
#include <fmt/format.h>

namespace engine {

namespace {

// Room for any value that can be animated: up to four floats, or one number.
struct alignas(8) Room {
    // Aligned to 8 so that a double or a 64-bit integer can be used in place too.
    std::byte bytes[sizeof(Vector4)];
};

// How many numbers a value has; 0 for what can't be animated.
uint8_t CountNumbers(const ValueType& type) {
    if (type.kind == Kind::Bool || type.kind == Kind::Integer || type.kind == Kind::Enumeration || type.kind == Kind::Float)
        return 1;
    // Load and Store copy a whole record to or from a Vector4, so a larger one would run past its
    // end.
    if (type.kind != Kind::Record || type.size > sizeof(Vector4))
        return 0;
    const auto fields = type.record().GetOwnFields();
    for (const Field& field : fields)
        if (field.type->kind != Kind::Float || field.type->size != sizeof(float) || !field.address)
            return 0;
    // The floats must fill the record without gaps for a plain copy to work: three floats in 12
    // bytes count as 3, three floats in 16 bytes as 0.
    return fields.size() * sizeof(float) == type.size ? uint8_t(fields.size()) : uint8_t(0);
}

Vector4 Load(const ValueType& type, const void* value) {
    Vector4 numbers(0);
    int64_t integer = 0;
    switch (type.kind) {
    case Kind::Record:
        // A record of three floats fills x, y and z; w stays 0.
        std::memcpy(&numbers, value, type.size);
        return numbers;
    case Kind::Float:
        // A single number goes into all four places, so whoever reads x gets it.
        return Vector4(type.size == sizeof(float) ? *static_cast<const float*>(value)
                                                  : float(*static_cast<const double*>(value)));
    default:
        std::memcpy(&integer, value, type.size);
        return Vector4(float(integer));
    }
}

void Store(const ValueType& type, void* value, const Vector4& numbers) {
    // Whole numbers are rounded, not cut off: a blend that has reached 2.6 stores 3.
    const auto integer = int64_t(std::lround(numbers.x));
    switch (type.kind) {
    case Kind::Record:
        std::memcpy(value, &numbers, type.size);
        break;
    case Kind::Float:
        if (type.size == sizeof(float))
            *static_cast<float*>(value) = numbers.x;
        else
            *static_cast<double*>(value) = numbers.x;
        break;
    // A switch that is being blended flips half way: 0.4 is off, 0.5 is on.
    case Kind::Bool:
        *static_cast<bool*>(value) = numbers.x >= 0.5f;
        break;
    default:
        std::memcpy(value, &integer, type.size);
        break;
    }
}

// The first mesh below that has the blend shape.
SkinnedMeshRenderer* FindFace(const SceneObject& object, std::string_view shape) {
    // The object's own mesh comes before its children, and each child is searched to the bottom
    // before the next one.
    auto* const mesh = object.GetComponent<SkinnedMeshRenderer>();
    if (mesh && mesh->FindBlendShape(shape) >= 0)
        return mesh;
    for (const SceneObject* child : object.GetChildren())
        if (SkinnedMeshRenderer* const found = child->Exists() ? FindFace(*child, shape) : nullptr)
            return found;
    return nullptr;
}

} // namespace

AnimatedMember::AnimatedMember(SceneObject& root, const AnimatedAddress& address) {
    if (address.isBone) {
        FindBone(root, address);
        return;
    }
    // An empty path means the root itself.
    SceneObject* object = address.object.empty() ? &root : root.FindChild(address.object);
    if (object && !FindMember(*object, address.member))
        LogErrorOnce(fmt::format("Nothing on {} has a \"{}\" that can be animated", object->GetPath(), address.member));
}

void AnimatedMember::FindBone(SceneObject& root, const AnimatedAddress& address) {
    // Any other member name counts as a rotation.
    m_bonePart = address.member == "position"     ? BoneMotion::Part::Position
                 : address.member == "scale"      ? BoneMotion::Part::Scale
                 : address.member == "blendShape" ? BoneMotion::Part::BlendShape
                                                  : BoneMotion::Part::Rotation;
    if (m_bonePart == BoneMotion::Part::BlendShape) {
        if (SkinnedMeshRenderer* const face = FindFace(root, address.object)) {
            m_owner = face;
            // FindFace only returns a mesh that has the shape, so the index is not negative here.
            m_first = uint8_t(face->FindBlendShape(address.object));
        }
    } else if (const SceneObject* const bone = root.FindBelow(address.object)) {
        m_owner = &bone->GetTransform();
    }
}

// "alpha" is whichever component has it first; "Image.alpha" names the component.
bool AnimatedMember::FindMember(SceneObject& object, std::string_view member) {
    // The part before the dot may be a component's type or a field. "Image.alpha" looks only in
    // that component if Image is a known type; "colour.a" names no type and goes on below with its
    // dot.
    const size_t dot = member.find('.');
    if (const Type* type = dot == std::string_view::npos ? nullptr : FindType(member.substr(0, dot))) {
        Component* component = object.FindComponent(*type);
        return component && FindField(*component, component->GetType(), member.substr(dot + 1));
    }
    // The object's own fields win over those of its components.
    if (FindField(object, TypeOf<SceneObject>(), member))
        return true;
    for (Component* component : object.GetComponents())
        if (component->Exists() && FindField(*component, component->GetType(), member))
            return true;
    return false;
}

// "colour", or "colour.a" for one of its numbers
bool AnimatedMember::FindField(Object& owner, const Type& type, std::string_view member) {
    const size_t dot = member.find('.');
    const Field* field = type.FindField(member.substr(0, dot));
    // A failed try may leave a count behind, but the next try overwrites it, and without an owner
    // it is not used.
    m_count = field ? CountNumbers(*field->type) : 0;
    if (!m_count)
        return false;
    if (dot != std::string_view::npos) {
        // Only a value of several numbers has parts to name; "alpha.x" on a single float fails.
        const Field* part = m_count > 1 ? field->type->record().FindField(member.substr(dot + 1)) : nullptr;
        if (!part)
            return false;
        // The part's place among the record's fields is also its place in the Vector4: with the
        // fields r, g, b, a, "colour.a" gives 3.
        m_first = uint8_t(part - field->type->record().GetOwnFields().data());
        m_count = 1;
    }
    m_owner = &owner;
    m_type = &type;
    m_field = field;
    return true;
}

Vector4 AnimatedMember::ReadBone() const {
    if (m_bonePart == BoneMotion::Part::BlendShape)
        return Vector4(static_cast<const SkinnedMeshRenderer&>(*m_owner).GetBlendWeight(m_first), 0, 0, 0);
    const auto& bone = static_cast<const Transform&>(*m_owner);
    const Quaternion rotation = bone.GetLocalRotation();
    switch (m_bonePart) {
    case BoneMotion::Part::Position:
        return Vector4(bone.GetLocalPosition(), 0);
    case BoneMotion::Part::Scale:
        return Vector4(bone.GetLocalScale(), 0);
    default:
        break;
    }
    // Rotations travel as x, y, z, w, while the Quaternion constructor takes w first, hence the
    // other order in WriteBone.
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

void AnimatedMember::WriteBone(const Vector4& value) const {
    if (m_bonePart == BoneMotion::Part::BlendShape)
        return static_cast<SkinnedMeshRenderer&>(*m_owner).SetBlendWeight(m_first, value.x);
    auto& bone = static_cast<Transform&>(*m_owner);
    switch (m_bonePart) {
    case BoneMotion::Part::Position:
        return bone.SetLocalPosition(Vector3(value));
    case BoneMotion::Part::Scale:
        return bone.SetLocalScale(Vector3(value));
    default:
        return bone.SetLocalRotation(Quaternion(value.w, value.x, value.y, value.z));
    }
}

Vector4 AnimatedMember::Read() const {
    Object* owner = m_owner.Get();
    if (!owner)
        return Vector4(0);
    if (!m_field)
        return ReadBone();
    Room room;
    if (m_field->get)
        m_field->get(owner, &room);
    // A field with an address is read straight from the owner; otherwise its getter has just put
    // the value into the room.
    const Vector4 numbers = Load(*m_field->type, m_field->address ? m_field->address(owner) : &room);
    // For a single number m_first is 0, for a part it is the part's index. Either way the number
    // is spread over all four places, so that Write finds it in x.
    return m_count == 1 ? Vector4(numbers[m_first]) : numbers;
}

void AnimatedMember::Write(const Vector4& value) const {
    Object* owner = m_owner.Get();
    if (!owner)
        return;
    if (!m_field)
        return WriteBone(value);
    Room room;
    void* place = m_field->address ? m_field->address(owner) : &room;
    Vector4 numbers = value;
    // Writing one number of a record must keep the others, so the whole is loaded, changed and
    // stored. Colour (1, 0.5, 0, 1) with m_first 3 and a value of 0.2 becomes (1, 0.5, 0, 0.2).
    if (m_count == 1 && m_field->type->kind == Kind::Record) {
        if (m_field->get)
            m_field->get(owner, place);
        numbers = Load(*m_field->type, place);
        numbers[m_first] = value.x;
    }
    Store(*m_field->type, place, numbers);
    // A setter takes the finished value; without one the memory has been changed directly, and the
    // owner's type is told so afterwards.
    if (m_field->set)
        m_field->set(owner, place);
    else
        m_type->AfterChange(owner);
}

} // namespace engine
