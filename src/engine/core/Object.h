// Objects that others refer to without owning them, and the references that notice when such an object is gone.
#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

namespace engine {

class Object;

// Using what isn't there throws one of these. It ends the call that did it, is logged once, and the frame goes on: a screen with
// a damaged file lacks something, and the game is still there.
class NothingThere : public std::logic_error {
public:
    using std::logic_error::logic_error;
};

// A place in the table of living objects. The generation tells a new tenant of the place from the one before.
struct ObjectId {
    uint32_t slot = 0;
    uint32_t generation = 0;

    bool operator==(const ObjectId&) const = default;
};

namespace detail {
struct ObjectSlot {
    Object* object;
    uint32_t generation;
};
extern ObjectSlot* g_objectSlots;
inline Object* FindObject(ObjectId id) {
    const ObjectSlot& slot = g_objectSlots[id.slot];
    return slot.generation == id.generation ? slot.object : nullptr;
}
// The signature of the function that found nothing tells the type.
[[noreturn]] void ThrowNothingThere(const char* function);
} // namespace detail

// Base of everything that a Ref or a stored call may point to. Main thread only.
class Object {
public:
    Object();
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    ObjectId GetId() const { return m_id; }
    // False from the moment of destruction on, although the memory may live a little longer.
    bool Exists() const { return detail::FindObject(m_id) == this; }

protected:
    // From now on every reference to this object reads as none.
    void ForgetReferences();

private:
    ObjectId m_id;
};

// A reference that does not own. It reads as none once the object is destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : m_id(object ? object->GetId() : ObjectId{}) {}
    template <class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : m_id(other.GetId()) {}

    T* Get() const {
        Object* object = detail::FindObject(m_id);
        if constexpr (std::is_base_of_v<Object, T>)
            return static_cast<T*>(object);
        else
            return dynamic_cast<T*>(object);
    }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* const object = Get();
        if (!object) [[unlikely]]
            detail::ThrowNothingThere(__PRETTY_FUNCTION__);
        return *object;
    }
    explicit operator bool() const { return detail::FindObject(m_id) != nullptr; }

    // Two references are equal when they read the same: all that read as none are equal.
    friend bool operator==(const Ref& a, const Ref& b) { return detail::FindObject(a.m_id) == detail::FindObject(b.m_id); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }
    friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }

    ObjectId GetId() const { return m_id; }
    static Ref FromId(ObjectId id) {
        Ref reference;
        reference.m_id = id;
        return reference;
    }

private:
    ObjectId m_id;
};

} // namespace engine

template <>
struct std::hash<engine::ObjectId> {
    size_t operator()(const engine::ObjectId& id) const noexcept { return (size_t(id.generation) << 32) ^ id.slot; }
};
