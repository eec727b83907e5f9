// Calls that are kept and made later: by the message bus, events, buttons, purchases.
#pragma once
#include "engine/core/Object.h"

#include <concepts>
#include <cstring>
#include <memory>
#include <tuple>
#include <utility>

namespace engine {

template <class Result, class... Args>
class Query;

namespace detail {
template <auto Operation, class Target>
struct Binding {
    Target* target;
};
template <auto Operation, class Target, class Bound>
struct BindingWithValue {
    Target* target;
    Bound value;
};
struct NoTarget;

// A bound value that is too large to lie in the call itself.
struct SharedValue {
    virtual ~SharedValue() = default;
    virtual bool Equals(const SharedValue& other) const = 0; // of the same type
};
template <class T>
struct SharedValueOf final : SharedValue {
    explicit SharedValueOf(T&& value_) : value(std::move(value_)) {}
    bool Equals(const SharedValue& other) const override {
        if constexpr (std::equality_comparable<T>)
            return value == static_cast<const SharedValueOf&>(other).value;
        else
            return this == &other;
    }
    T value;
};
} // namespace detail

// An operation and the object it is called on. It can be compared, and it is skipped when its object is gone:
// a call then gives a default result. Build one with Bind.
template <class Result, class... Args>
class Query {
public:
    Query() = default;
    Query(std::nullptr_t) {}

    template <auto Operation, class Target>
    Query(detail::Binding<Operation, Target> binding) : m_call(&Call<Operation, Target>) {
        SetTarget(binding.target);
    }
    template <auto Operation, class Target, class Bound>
    Query(detail::BindingWithValue<Operation, Target, Bound> binding) : m_call(&CallWithValue<Operation, Target, Bound>) {
        static_assert(!std::is_convertible_v<Bound, const Object*>, "Bind a Ref: the object may be gone when the call is made");
        SetTarget(binding.target);
        if constexpr (FitsInline<Bound>)
            std::memcpy(&m_inlineValue, &binding.value, sizeof(Bound));
        else
            m_sharedValue = std::make_shared<detail::SharedValueOf<Bound>>(std::move(binding.value));
    }

    // True while there is something to call.
    explicit operator bool() const { return m_call && (!m_hasTarget || detail::FindObject(m_target)); }

    Result operator()(Args... args) const {
        if (!*this)
            return Result();
        return m_call(*this, std::forward<Args>(args)...);
    }

    // The same operation on the same object, with the same bound value.
    bool operator==(const Query& other) const {
        return m_call == other.m_call && m_target == other.m_target && m_inlineValue == other.m_inlineValue &&
               (m_sharedValue == other.m_sharedValue ||
                (m_sharedValue && other.m_sharedValue && m_sharedValue->Equals(*other.m_sharedValue)));
    }

    // The object that is called, or none.
    Ref<Object> GetTarget() const { return Ref<Object>::FromId(m_target); }

private:
    template <class Bound>
    static constexpr bool FitsInline = std::is_trivially_copyable_v<Bound> && sizeof(Bound) <= sizeof(uint64_t);

    template <class Target>
    void SetTarget(Target* target) {
        if constexpr (!std::is_same_v<Target, detail::NoTarget>) {
            static_assert(std::is_base_of_v<Object, Target>, "A stored call needs a target that derives from engine::Object");
            m_target = target ? target->GetId() : ObjectId{};
            m_hasTarget = true;
        }
    }

    template <auto Operation, class Target, class... Values>
    static Result Invoke(const Query& query, Values&&... values) {
        if constexpr (std::is_same_v<Target, detail::NoTarget>) {
            return Operation(std::forward<Values>(values)...);
        } else {
            auto* target = static_cast<Target*>(detail::FindObject(query.m_target));
            return (target->*Operation)(std::forward<Values>(values)...);
        }
    }
    template <auto Operation, class Target>
    static constexpr bool TakesArguments() {
        if constexpr (std::is_same_v<Target, detail::NoTarget>)
            return std::is_invocable_v<decltype(Operation), Args...>;
        else
            return std::is_invocable_v<decltype(Operation), Target*, Args...>;
    }
    template <auto Operation, class Target>
    static Result Call(const Query& query, Args... args) {
        if constexpr (TakesArguments<Operation, Target>())
            return Result(Invoke<Operation, Target>(query, std::forward<Args>(args)...));
        else
            return Result(Invoke<Operation, Target>(query)); // an operation may leave all the arguments out
    }
    template <auto Operation, class Target, class Bound>
    static Result CallWithValue(const Query& query, Args... args) {
        if constexpr (FitsInline<Bound>) {
            Bound value;
            std::memcpy(&value, &query.m_inlineValue, sizeof(Bound));
            return Result(Invoke<Operation, Target>(query, std::forward<Args>(args)..., value));
        } else {
            const std::shared_ptr<const detail::SharedValue> keep = query.m_sharedValue;
            const auto& bound = static_cast<const detail::SharedValueOf<Bound>&>(*keep);
            return Result(Invoke<Operation, Target>(query, std::forward<Args>(args)..., bound.value));
        }
    }

    Result (*m_call)(const Query&, Args...) = nullptr;
    ObjectId m_target;
    bool m_hasTarget = false;
    uint64_t m_inlineValue = 0;
    std::shared_ptr<const detail::SharedValue> m_sharedValue;
};

// The common case: nothing comes back.
template <class... Args>
using Delegate = Query<void, Args...>;

// Bind<&Popup::Close>(popup): the operation on that object.
template <auto Operation, class Target>
detail::Binding<Operation, Target> Bind(Target* target) {
    return {target};
}
// Bind<&Row::Pressed>(this, index): the value comes after the arguments of the call.
template <auto Operation, class Target, class Bound>
detail::BindingWithValue<Operation, Target, std::decay_t<Bound>> Bind(Target* target, Bound&& value) {
    return {target, std::forward<Bound>(value)};
}
// Bind<&Function>(): a function that belongs to no object.
template <auto Operation>
detail::Binding<Operation, detail::NoTarget> Bind() {
    return {nullptr};
}

} // namespace engine
