// Describing a type once:
//
//     void OutOfMovesPopup::Describe(engine::Describer<OutOfMovesPopup>& type) {
//         type.Base<Popup>()
//             .Field<&OutOfMovesPopup::m_titleText>("m_titleText")
//             .Action("CloseButtonPressed", &OutOfMovesPopup::CloseButtonPressed);
//     }
//
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"
#include "engine/core/Routine.h"
#include "engine/core/Type.h"

#include <array>
#include <cassert>
#include <cstring>
#include <map>
#include <memory>
#include <optional>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

class Component;
template <class T>
class Describer;

template <class T>
const Type& TypeOf();
template <class T>
const ValueType& ValueTypeOf();

// Describes a type that can't have a Describe of its own. Specialise it.
template <class T>
struct Description {
    // TypeOf goes through here for each type, so a specialisation takes the place of the type's
    // own Describe.
    static void Describe(Describer<T>& type) { T::Describe(type); }
};

// A JSON form of its own for a type. Specialise it with
//     static bool Read(JsonReader& reader, const Json& json, T& value);  // reports what is wrong
//     static Json Write(const T& value);
// and, when it holds references,
//     template <class Each> static void VisitReferences(T& value, Each each);  // each(Ref<Object>&)
template <class T>
struct JsonForm;

namespace detail {

// The name of T without namespaces and enclosing types.
template <class T>
constexpr std::string_view ShortName() {
    // The view points into the function's signature, which lives as long as the program, so the
    // name may be kept.
    std::string_view text = __PRETTY_FUNCTION__; // "... [T = engine::Popup]"
    text = text.substr(text.find("T = ") + 4);
    text = text.substr(0, text.rfind(']'));
    // The search for the scope starts at the first '<', so that colons in template arguments don't
    // count: "engine::Pair<engine::Popup>" gives "Pair<engine::Popup>". Without a '<' it starts at
    // the end of the text.
    const size_t arguments = text.find('<');
    const size_t scope = text.rfind(':', arguments);
    return scope == std::string_view::npos ? text : text.substr(scope + 1);
}

template <class T>
struct IsList : std::false_type {};
template <class T, class A>
struct IsList<std::vector<T, A>> : std::true_type {};
template <class T, size_t N>
struct IsList<std::array<T, N>> : std::true_type {};
template <class T>
struct IsMap : std::false_type {};
template <class K, class V, class C, class A>
struct IsMap<std::map<K, V, C, A>> : std::true_type {};
template <class K, class V, class H, class E, class A>
struct IsMap<std::unordered_map<K, V, H, E, A>> : std::true_type {};
// All three hold either nothing or one element, so an optional is treated as a pointer too.
template <class T>
struct IsPointer : std::false_type {};
template <class T>
struct IsPointer<std::unique_ptr<T>> : std::true_type {
    using Element = T;
};
template <class T>
struct IsPointer<std::shared_ptr<T>> : std::true_type {
    using Element = T;
};
template <class T>
struct IsPointer<std::optional<T>> : std::true_type {
    using Element = T;
};
template <class T>
struct IsReference : std::false_type {};
template <class T>
struct IsReference<Ref<T>> : std::true_type {
    using Element = T;
};
template <class T>
struct IsAsset : std::false_type {};
template <class T>
struct IsAsset<Asset<T>> : std::true_type {
    using Element = T;
};

// The order matters for bool, which is an integral type as well and would otherwise be an Integer.
// What fits no case is a Record and needs a description.
template <class T>
constexpr Kind KindOf() {
    if constexpr (std::is_same_v<T, bool>)
        return Kind::Bool;
    else if constexpr (std::is_integral_v<T>)
        return Kind::Integer;
    else if constexpr (std::is_floating_point_v<T>)
        return Kind::Float;
    else if constexpr (std::is_same_v<T, std::string>)
        return Kind::Text;
    else if constexpr (std::is_enum_v<T>)
        return Kind::Enumeration;
    else if constexpr (IsList<T>::value)
        return Kind::List;
    else if constexpr (IsMap<T>::value)
        return Kind::Map;
    else if constexpr (IsPointer<T>::value)
        return Kind::Pointer;
    else if constexpr (IsReference<T>::value)
        return Kind::Reference;
    else if constexpr (IsAsset<T>::value)
        return Kind::Asset;
    else
        return Kind::Record;
}

// A reference or an asset takes the name of what it refers to: Ref<Graphic> gives "Graphic".
// Integers of other widths get the compiler's own spelling, such as "unsigned char" for uint8_t.
template <class T>
constexpr std::string_view ValueName() {
    if constexpr (std::is_same_v<T, bool>)
        return "Boolean";
    else if constexpr (std::is_same_v<T, int32_t>)
        return "Int32";
    else if constexpr (std::is_same_v<T, int64_t>)
        return "Int64";
    else if constexpr (std::is_same_v<T, float>)
        return "Single";
    else if constexpr (std::is_same_v<T, double>)
        return "Double";
    else if constexpr (std::is_same_v<T, std::string>)
        return "String";
    else if constexpr (std::is_same_v<T, Vector2>)
        return "Vector2";
    else if constexpr (std::is_same_v<T, Vector3>)
        return "Vector3";
    else if constexpr (std::is_same_v<T, Vector4>)
        return "Vector4";
    else if constexpr (std::is_same_v<T, Quaternion>)
        return "Quaternion";
    else if constexpr (IsReference<T>::value || IsAsset<T>::value)
        return ShortName<typename std::conditional_t<IsAsset<T>::value, IsAsset<T>, IsReference<T>>::Element>();
    else
        return ShortName<T>();
}

// EnumerationNames without a specialisation for T has no values, which makes this false rather
// than an error.
template <class T>
concept HasNames = requires { EnumerationNames<T>::values; };

// A last member called Noof only counts the others.
template <class E, E Value>
constexpr bool IsMember() {
    // The compiler prints a value that no member has as a cast, and one that a member has by that
    // member's name. The text therefore tells whether the member exists, without a list of them.
    const std::string_view signature = __PRETTY_FUNCTION__; // it ends in the member's name, or in "(Fruit)3]"
    return signature.find(" = (") == std::string_view::npos && !signature.ends_with("::Noof]");
}

// The value after those that have names. A table whose text stands elsewhere names all from 0 on.
template <class E>
constexpr E GetFirstUnnamed() {
    using Names = EnumerationNames<E>;
    // The value can be a template argument only when the contents of the table are known at
    // compile time, so this tells the two sorts of table apart.
    if constexpr (requires { typename std::integral_constant<int64_t, Names::values[0].value>; }) {
        // The largest value counts, not the number of entries: 0, 1 and 5 give 6. For
        // Slider::Direction, 0 to 3 give 4.
        int64_t last = 0;
        for (const EnumerationValue& each : Names::values)
            last = each.value > last ? each.value : last;
        return E(last + 1);
    } else {
        // Only the size is known here, so four names give 4, which is right as long as the values
        // run from 0 without gaps.
        return E(std::size(Names::values));
    }
}

// JsonForm is only declared in general, so it has a Read just where somebody specialised it.
template <class T>
concept HasJsonForm = requires { &JsonForm<T>::Read; };

// Builds the table through which data handles a T known only by its address: each function casts
// the void pointer back to T. What T can't do stays unset, such as assign for a type that can't be
// copied, so callers must check before they call.
template <class T>
constexpr ValueType MakeValueType() {
    static_assert(!std::is_same_v<T, std::vector<bool>>, "Use std::vector<uint8_t>: the bits of vector<bool> have no address");
    ValueType type{};
    type.kind = KindOf<T>();
    type.isSigned = std::is_signed_v<T>;
    type.size = sizeof(T);
    type.name = ValueName<T>();
    // The caller provides memory with the size and alignment of T. The counterpart, destroy, ends
    // the value but doesn't free that memory.
    type.create = [](void* memory) { new (memory) T(); };
    type.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
    if constexpr (IsPointer<T>::value) {
        // Copies of a pointer get a value of their own.
        using Element = typename IsPointer<T>::Element;
        if constexpr (std::is_copy_constructible_v<Element>)
            type.assign = [](void* to, const void* from) {
                // A unique_ptr can't be assigned from another and a shared_ptr would share its
                // element, so a new element is made from the old. It exists before the target lets
                // go of its own, which keeps a copy onto itself sound. An empty source empties the
                // target.
                const T& source = *static_cast<const T*>(from);
                T& target = *static_cast<T*>(to);
                if (!source)
                    target.reset();
                else if constexpr (std::is_same_v<T, std::optional<Element>>)
                    target = source;
                else
                    target = T(new Element(*source));
            };
    } else if constexpr (std::is_copy_assignable_v<T>) {
        type.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
    }
    // Records, lists, maps, pointers and assets get no comparison here.
    if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, std::string> || IsReference<T>::value)
        type.equal = [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); };

    if constexpr (KindOf<T>() == Kind::Record) {
        // The function is stored, not its result, so the table stays a constant and the record is
        // described only when somebody asks. A record that holds a list of its own type therefore
        // doesn't describe itself without end.
        type.record = &TypeOf<T>;
        // The cast goes through T because SavedForm may lie at an offset inside it; casting the
        // bare address straight to SavedForm would miss that offset.
        if constexpr (std::is_base_of_v<SavedForm, T>)
            type.savedForm = [](void* value) -> SavedForm* { return static_cast<T*>(value); };
    } else if constexpr (std::is_enum_v<T>) {
        // is_signed is false for every enumeration, so the sign set above is replaced by that of
        // the integer beneath.
        type.isSigned = std::is_signed_v<std::underlying_type_t<T>>;
        type.values = []() -> std::span<const EnumerationValue> {
            if constexpr (HasNames<T>) {
                // Stops the build when a member was added without a name. If Slider::Direction got
                // a fifth member of value 4, the first unnamed value, 4, would turn out to be a
                // member. Only that one value is tried, so a member further on goes unnoticed.
                static_assert(!IsMember<T, GetFirstUnnamed<T>()>(), "EnumerationNames lacks the last member");
                return EnumerationNames<T>::values;
            } else {
                return {};
            }
        };
    } else if constexpr (IsReference<T>::value) {
        type.record = &TypeOf<typename IsReference<T>::Element>;
    } else if constexpr (IsAsset<T>::value) {
        type.getAsset = [](const void* asset) { return static_cast<const T*>(asset)->GetName(); };
        // Find writes no line in the log, so the result tells the caller that a named asset is
        // missing. An empty name is a valid way to say none. The handle of a missing asset keeps
        // its name, so getAsset still gives it back.
        type.setAsset = [](void* asset, std::string_view name) {
            *static_cast<T*>(asset) = T::Find(name);
            return name.empty() || *static_cast<T*>(asset);
        };
    } else if constexpr (IsPointer<T>::value) {
        using Element = typename IsPointer<T>::Element;
        // A pointer is handled like a list of at most one element, so code that walks lists can
        // walk it too.
        type.element = &ValueTypeOf<Element>;
        type.count = [](const void* pointer) { return size_t(bool(*static_cast<const T*>(pointer))); };
        // Zero lets the element go, and any other count means one: resizing an empty pointer to 3
        // makes a single element. An element that is already there is kept with its contents.
        type.resize = [](void* pointer, size_t count) {
            T& value = *static_cast<T*>(pointer);
            if (!count)
                value.reset();
            else if constexpr (std::is_same_v<T, std::optional<Element>>)
                value ? void() : void(value.emplace());
            else if (!value)
                value = T(new Element());
        };
        // The index is ignored. The pointer must hold an element, so count has to be 1 before this
        // is called.
        type.at = [](void* pointer, size_t) -> void* { return &**static_cast<T*>(pointer); };
    } else if constexpr (IsList<T>::value) {
        type.element = &ValueTypeOf<typename T::value_type>;
        type.count = [](const void* list) { return static_cast<const T*>(list)->size(); };
        // A std::array has no resize and keeps its length: one of 3 that is asked for 5 still has
        // 3. Ask count again before writing elements.
        type.resize = [](void* list, size_t count) {
            if constexpr (requires(T& vector) { vector.resize(count); })
                static_cast<T*>(list)->resize(count);
        };
        // The index isn't checked and must be below count. The address holds until the list is
        // resized.
        type.at = [](void* list, size_t index) -> void* { return &(*static_cast<T*>(list))[index]; };
    } else if constexpr (IsMap<T>::value) {
        type.element = &ValueTypeOf<typename T::mapped_type>;
        type.key = &ValueTypeOf<typename T::key_type>;
        type.count = [](const void* map) { return static_cast<const T*>(map)->size(); };
        type.clear = [](void* map) { static_cast<T*>(map)->clear(); };
        // Finds or makes: a key that is already there gives its present value, a new one gets a
        // default value to be filled in. The address stays good while more keys are added, as both
        // kinds of map leave their elements in place.
        type.insert = [](void* map, const void* key) -> void* {
            return &(*static_cast<T*>(map))[*static_cast<const typename T::key_type*>(key)];
        };
        // The context is handed through untouched, as a plain function pointer can't carry any
        // state. The callback may change values but must not add or remove keys during the walk.
        type.visit = [](void* map, void* context, void (*each)(void*, const void*, void*)) {
            for (auto& [key, value] : *static_cast<T*>(map))
                each(context, &key, &value);
        };
    }
    // Comes on top of what the kind has set above, so a list with a JSON form still has its count
    // and at.
    if constexpr (HasJsonForm<T>) {
        type.readJson = [](JsonReader& reader, const Json& json, void* value) {
            return JsonForm<T>::Read(reader, json, *static_cast<T*>(value));
        };
        type.writeJson = [](const void* value) { return JsonForm<T>::Write(*static_cast<const T*>(value)); };
        // VisitReferences is optional: a trial call with an empty visitor finds out whether the
        // form has one, and without it the entry stays unset.
        if constexpr (requires(T& value) { JsonForm<T>::VisitReferences(value, [](Ref<Object>&) {}); })
            type.visitReferences = [](void* value, void* context, void (*each)(void*, Ref<Object>&)) {
                JsonForm<T>::VisitReferences(*static_cast<T*>(value), [&](Ref<Object>& reference) { each(context, reference); });
            };
    }
    return type;
}

// Splits the type of a member pointer: float Slider::* gives Slider as Class and float as Value.
template <class Member>
struct MemberOf;
template <class C, class M>
struct MemberOf<M C::*> {
    using Class = C;
    using Value = M;
};

// The alternative of ActionArgument that a parameter of this type takes.
template <class P>
using ArgumentFor = std::conditional_t<
    std::is_same_v<P, bool>, bool,
    std::conditional_t<std::is_integral_v<P> || std::is_enum_v<P>, int32_t,
                       std::conditional_t<std::is_floating_point_v<P>, float,
                                          std::conditional_t<IsReference<P>::value, Ref<Object>, std::string>>>>;

// An argument of another sort gives the default instead of an exception: text where a bool is
// wanted counts as false.
template <class A>
A ArgumentOr(const ActionArgument& argument) {
    const A* value = std::get_if<A>(&argument);
    return value ? *value : A();
}

// Starts the routine that an action gave on the component it was called on.
void StartActionRoutine(Object& target, Routine routine);

template <class Call>
void CallAction(Object& target, Call&& call) {
    // decltype only asks for the type, so the operation runs once in either branch. A result other
    // than a Routine is dropped.
    if constexpr (std::is_same_v<decltype(call()), Routine>)
        StartActionRoutine(target, call());
    else
        static_cast<void>(call());
}

// Whether a T begins with its base B: the first base does, unless only T has virtual functions. With the builtin the compiler
// works out the cast.
template <class B, class T>
constexpr bool BeginsWith =
    __builtin_constant_p(0) ? static_cast<void*>(static_cast<B*>(reinterpret_cast<T*>(64))) == reinterpret_cast<void*>(64)
                            : false;

// Base below names it, but its body compares against the members of Component and so has to wait
// for that class.
template <class T>
constexpr uint8_t FrameCallsOf(); // in Component.h

// A type that merely inherits Describe fails this, as the inherited function takes the describer
// of the base and not of T.
template <class T>
concept DescribesItself = std::is_same_v<decltype(&T::Describe), void (*)(Describer<T>&)>;

} // namespace detail

template <class T>
const ValueType& ValueTypeOf() {
    // Worked out at compile time, so it is ready before any static object is built and needs no
    // lock. There is one table for each T, and its address may be kept.
    static constexpr ValueType type = detail::MakeValueType<T>();
    return type;
}

// The short name of T in data: "Int32", "String", "Popup".
template <class T>
constexpr std::string_view NameOf() {
    return detail::ValueName<T>();
}

// Fills the table of T. See the example above.
template <class T>
class Describer {
public:
    // The described class that T derives from. It must be T's first base.
    template <class B>
    Describer& Base() {
        // The fields of B receive the address of the whole object and cast it to B, which is only
        // right when B lies at its very beginning.
        static_assert(detail::BeginsWith<B, T>, "The members of B would be looked for at the wrong address");
        // Describes the base first if nobody has yet, so asking for one type brings in its whole
        // line of bases.
        m_type.m_base = &TypeOf<B>();
        // Here and not in TypeOf, which every file that looks for a component compiles.
        if constexpr (std::is_base_of_v<Object, T>) { // records may be described by any thread
            // A derived type is missing from this list until TypeOf was called for it, which
            // RegisterTypes does. The list belongs to the base and is changed without a lock, so
            // object types must be described by one thread at a time.
            m_type.m_base->m_derived.push_back(&m_type);
            if constexpr (std::is_default_constructible_v<T>)
                m_type.m_create = []() -> Object* { return new T(); };
        }
        if constexpr (std::is_base_of_v<Component, T>)
            m_type.m_frameCalls = detail::FrameCallsOf<T>();
        // An inherited FindOverrides is found as well. It is given T, so the answer is worked out
        // for the derived type and not taken over from its base.
        if constexpr (requires { T::template FindOverrides<T>(); })
            m_type.m_overrides = T::template FindOverrides<T>();
        return *this;
    }

    template <auto Member>
    Describer& Field(std::string_view name, Marks marks = Marks::None) {
        using Value = typename detail::MemberOf<decltype(Member)>::Value;
        // The member is a template argument, so the function needs to capture nothing. Fields
        // stand in the table in the order in which Describe names them.
        m_type.m_fields.push_back(
            {.name = name, .type = &ValueTypeOf<Value>(), .marks = marks, .address = [](void* object) -> void* {
                 return &(static_cast<T*>(object)->*Member);
             }});
        return *this;
    }

    // A member behind two functions: `Value Get() const` and `void Set(Value)`.
    template <auto Get, auto Set>
    Describer& Property(std::string_view name, Marks marks = Marks::None) {
        using Value = std::decay_t<decltype((std::declval<const T&>().*Get)())>;
        // A property has no address, so it must be read and written through get and set. The
        // getter's result is assigned, so the memory it goes to must already hold a constructed
        // Value. A getter that returns a const std::string& gives a std::string as Value.
        m_type.m_fields.push_back(
            {.name = name,
             .type = &ValueTypeOf<Value>(),
             .marks = marks,
             .get = [](const void* object,
                       void* value) { *static_cast<Value*>(value) = (static_cast<const T*>(object)->*Get)(); },
             .set = [](void* object, const void* value) { (static_cast<T*>(object)->*Set)(*static_cast<const Value*>(value)); }});
        return *this;
    }

    // An operation that data may call, with at most one argument: bool, number, enumeration, text, a Ref, or the pointer event
    // that it is wired to.
    template <class C, class R>
    Describer& Action(std::string_view name, R (C::*method)()) {
        // The method may belong to a base C of T. Its type is spelled out again inside invoke,
        // since the action keeps only the bytes.
        engine::Action& action = NewAction(name, method);
        action.invoke = [](const engine::Action& self, Object& target, const ActionArgument&) {
            detail::CallAction(target, [&] { return (static_cast<T&>(target).*Method<R (C::*)()>(self))(); });
        };
        return *this;
    }
    template <class C, class R>
    Describer& Action(std::string_view name, R (C::*method)(PointerEvent&)) {
        engine::Action& action = NewAction(name, method);
        // The position in the variant tells callers which sort of argument the action takes.
        action.argument = ActionArgument(static_cast<PointerEvent*>(nullptr)).index();
        action.invoke = [](const engine::Action& self, Object& target, const ActionArgument& argument) {
            // Without an event the method isn't called at all, as a reference needs something to
            // refer to. The other actions fall back to a default argument instead.
            if (PointerEvent* const event = detail::ArgumentOr<PointerEvent*>(argument))
                detail::CallAction(target, [&] { return (static_cast<T&>(target).*Method<R (C::*)(PointerEvent&)>(self))(*event); });
        };
        return *this;
    }
    template <class C, class R, class P>
    Describer& Action(std::string_view name, R (C::*method)(P)) {
        using Value = std::decay_t<P>;
        using Argument = detail::ArgumentFor<Value>;
        engine::Action& action = NewAction(name, method);
        // The empty argument is made only to learn its position in the variant.
        action.argument = ActionArgument(Argument()).index();
        using Stored = std::conditional_t<std::is_same_v<Value, std::string_view>, std::string, Value>;
        // Data needs a value that owns its text, so a string_view parameter is stored as a
        // std::string. Other parameters keep their own type, which lets an enumeration be read by
        // its names.
        action.argumentType = &ValueTypeOf<Stored>();
        // Turns a stored value into what invoke expects. A parameter of type Slider::Direction
        // with the value TopToBottom becomes the int32_t 3, and the cast in invoke makes it
        // TopToBottom again. References travel by id and assets by name.
        action.toArgument = [](const void* value) -> ActionArgument {
            const Stored& stored = *static_cast<const Stored*>(value);
            if constexpr (detail::IsReference<Stored>::value)
                return Ref<Object>::FromId(stored.GetId());
            else if constexpr (detail::IsAsset<Stored>::value)
                return std::string(stored.GetName());
            else
                return Argument(stored);
        };
        // An asset is looked up by its name when the action runs, through the constructor that
        // logs a missing one. A string_view parameter points into the argument, so the method must
        // copy the text if it wants to keep it.
        action.invoke = [](const engine::Action& self, Object& target, const ActionArgument& argument) {
            detail::CallAction(target, [&] {
                auto call = Method<R (C::*)(P)>(self);
                if constexpr (detail::IsReference<Value>::value)
                    return (static_cast<T&>(target).*call)(Value::FromId(detail::ArgumentOr<Argument>(argument).GetId()));
                else
                    return (static_cast<T&>(target).*call)(Value(detail::ArgumentOr<Argument>(argument)));
            });
        };
        return *this;
    }

    // Called before the object is written or copied.
    template <auto Operation>
    Describer& BeforeStore() {
        // There is one place for each hook, so a second call replaces the first. The hook goes
        // into the table of T alone; one that a base has set stays in the base's table.
        m_type.m_beforeStore = &CallHook<Operation>;
        return *this;
    }
    // Called once all members of an object are read or copied.
    template <auto Operation>
    Describer& AfterLoad() {
        m_type.m_afterLoad = &CallHook<Operation>;
        return *this;
    }
    // Called whenever data wrote to fields directly: after a load, a copy, or a step of an animation.
    template <auto Operation>
    Describer& AfterChange() {
        // Needed where a setter does more than store: Toggle names ShowMark here, so the mark
        // follows when data writes m_isOn without going through SetOn.
        m_type.m_afterChange = &CallHook<Operation>;
        return *this;
    }
    // Its components are started after those of all other types.
    Describer& StartsLast() {
        // Sets the flag for T alone, not for its bases or for types derived from it.
        m_type.m_startsLast = true;
        return *this;
    }

    // It makes objects of its own once its members are read. Scenes therefore read them at once, so that others can name what it
    // makes; they can't refer to objects themselves.
    Describer& MakesObjects() {
        m_type.m_makesObjects = true;
        return *this;
    }
    // Its components only work on objects with a rectangle.
    Describer& NeedsRect() {
        m_type.m_needsRect = true;
        return *this;
    }

private:
    // The constructor is private, so only TypeOf can make a describer, and a table is filled just
    // once.
    template <class U>
    friend const Type& TypeOf();
    // The name is set before Describe runs, so a type with an empty Describe has one too.
    explicit Describer(Type& type) : m_type(type) { type.m_name = detail::ValueName<T>(); }

    // Methods of different classes have no common pointer type, so the bytes are stored and Method
    // puts them back together. The size is checked because a pointer to a method is larger than a
    // plain one on common platforms. Fill in the returned action before adding another, as that
    // may move it.
    template <class M>
    engine::Action& NewAction(std::string_view name, M method) {
        static_assert(sizeof(M) <= sizeof(engine::Action::method) && std::is_base_of_v<Object, T>);
        engine::Action& action = m_type.m_actions.emplace_back();
        action.name = name;
        std::memcpy(action.method, &method, sizeof(M));
        return action;
    }
    // M must be exactly the type that NewAction was given: the bytes carry no sign of their type,
    // and a mismatch wouldn't be noticed.
    template <class M>
    static M Method(const engine::Action& action) {
        M method;
        std::memcpy(&method, action.method, sizeof(M));
        return method;
    }
    // Gives each hook the same plain signature, whatever class it belongs to. The object must be a
    // T.
    template <auto Operation>
    static void CallHook(void* object) {
        (static_cast<T*>(object)->*Operation)();
    }

    Type& m_type;
};

// The description of T, made at first use.
template <class T>
const Type& TypeOf() {
    // Object is left out as the root, with its description in a specialisation below. Records are
    // left out because they may have one too.
    if constexpr (std::is_base_of_v<Object, T> && !std::is_same_v<T, Object>)
        static_assert(detail::DescribesItself<T>, "Each component and object type needs its own static Describe");
    // The language runs this once, and other threads that ask meanwhile wait for it. The Describe
    // of T must not call TypeOf<T> itself, as it would enter the unfinished initialisation again.
    static const Type& type = []() -> const Type& {
        // It must not move afterwards: its base's list and the tables of derived types keep its
        // address.
        Type* made = new Type; // lives as long as the program
        Describer<T> describer(*made);
        Description<T>::Describe(describer);
        return *made;
    }();
    return type;
}

// One line of registration: RegisterTypes<Popup, SimplePopup>();
template <class... T>
void RegisterTypes() {
    (RegisterType(TypeOf<T>()), ...);
}

// The root of all object types: it has neither base nor fields, and the line of Base calls ends
// here.
template <>
struct Description<Object> {
    static void Describe(Describer<Object>&) {}
};
// This and the following specialisations must be seen before the first TypeOf of their type, or
// the general form would look for a Describe in it.
template <>
struct Description<Vector2> {
    static void Describe(Describer<Vector2>& type) { type.Field<&Vector2::x>("x").Field<&Vector2::y>("y"); }
};
template <>
struct Description<Vector3> {
    static void Describe(Describer<Vector3>& type) {
        type.Field<&Vector3::x>("x").Field<&Vector3::y>("y").Field<&Vector3::z>("z");
    }
};
template <>
struct Description<Vector4> {
    static void Describe(Describer<Vector4>& type) {
        type.Field<&Vector4::x>("x").Field<&Vector4::y>("y").Field<&Vector4::z>("z").Field<&Vector4::w>("w");
    }
};
template <>
struct Description<Quaternion> {
    static void Describe(Describer<Quaternion>& type) {
        type.Field<&Quaternion::x>("x").Field<&Quaternion::y>("y").Field<&Quaternion::z>("z").Field<&Quaternion::w>("w");
    }
};
// ValueName has no case for Colour or Rect, so their names in data come from ShortName.
template <>
struct Description<Colour> {
    static void Describe(Describer<Colour>& type) {
        type.Field<&Colour::r>("r").Field<&Colour::g>("g").Field<&Colour::b>("b").Field<&Colour::a>("a");
    }
};
template <>
struct Description<Rect> {
    static void Describe(Describer<Rect>& type) {
        type.Field<&Rect::x>("x").Field<&Rect::y>("y").Field<&Rect::width>("width").Field<&Rect::height>("height");
    }
};

} // namespace engine
