// What the engine knows of a described type: its members by name and the actions that data may call. One table serves saves,
// settings, scenes, templates, copies, animations and the developer menu. Describe.h fills it.
#pragma once
#include "engine/core/Object.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

class Json;
class JsonReader;
class Type;
struct PointerEvent;
template <class T>
class Describer;

enum class Kind : uint8_t {
    Bool,
    Integer,
    Float,
    Text,
    Enumeration,
    Record,    // a described struct
    List,      // std::vector, std::array
    Map,       // std::map, std::unordered_map
    Pointer,   // std::unique_ptr, std::shared_ptr, std::optional of one value
    Reference, // Ref<T>
    Asset,     // Asset<T>
};

struct EnumerationValue {
    std::string_view name;
    int64_t value;
};
// Names of an enumeration for settings and saves. Specialise it:
//     template <> struct engine::EnumerationNames<Fruit> { static constexpr EnumerationValue values[] = {{"Apple", 1}}; };
template <class E>
struct EnumerationNames;

// Base of records that write and read their saved form themselves, instead of member by member.
struct SavedForm {
    virtual ~SavedForm() = default;
    // Such a record needs no described members, but may have some.
    template <class T>
    static void Describe(Describer<T>&) {}
};

// How a member of one C++ type is stored, made, read and written. Values are passed by address.
struct ValueType {
    Kind kind;
    bool isSigned = false;
    uint32_t size;
    std::string_view name; // short type name: "Int32", "String", "TileType"

    void (*create)(void* memory);
    void (*destroy)(void* value);
    void (*assign)(void* to, const void* from);  // none for what can't be copied
    bool (*equal)(const void* a, const void* b); // none where the type has no ==

    const Type& (*record)() = nullptr;                       // Record: its description; Reference: what it points to
    const ValueType& (*element)() = nullptr;                 // List, Map, Pointer
    const ValueType& (*key)() = nullptr;                     // Map
    std::span<const EnumerationValue> (*values)() = nullptr; // Enumeration; empty when it has no names

    size_t (*count)(const void* container) = nullptr;      // List, Map; Pointer: 0 or 1
    void (*resize)(void* list, size_t count) = nullptr;    // List; Pointer: 0 empties it, 1 makes a value if there is none
    void* (*at)(void* list, size_t index) = nullptr;       // List; Pointer: the value at 0
    void (*clear)(void* map) = nullptr;                    // Map
    void* (*insert)(void* map, const void* key) = nullptr; // Map: the value under the key, made when missing
    void (*visit)(void* map, void* context, void (*each)(void* context, const void* key, void* value)) = nullptr;

    std::string_view (*getAsset)(const void* asset) = nullptr;      // Asset: its name, empty for none
    bool (*setAsset)(void* asset, std::string_view name) = nullptr; // false when there is no such asset

    bool (*readJson)(JsonReader& reader, const Json& json, void* value) = nullptr; // for a type with a JSON form of its own
    Json (*writeJson)(const void* value) = nullptr;
    // The references in it, which copies re-point: for a type with a JSON form of its own.
    void (*visitReferences)(void* value, void* context, void (*each)(void* context, Ref<Object>& reference)) = nullptr;
    SavedForm* (*savedForm)(void* value) = nullptr; // for a record with a saved form of its own

    // The number in an integer or enumeration of any size. Storing one that does not fit changes nothing and gives false.
    int64_t LoadInteger(const void* value) const;
    bool StoreInteger(void* value, int64_t number) const;
};

// Memory for one value of a type that only the table knows.
class ValueMemory {
public:
    explicit ValueMemory(const ValueType& type) :
        m_type(type), m_memory(type.size <= sizeof(m_inside) ? m_inside : ::operator new(type.size)) {
        type.create(m_memory);
    }
    ~ValueMemory() {
        m_type.destroy(m_memory);
        if (m_memory != m_inside)
            ::operator delete(m_memory);
    }
    ValueMemory(const ValueMemory&) = delete;
    ValueMemory& operator=(const ValueMemory&) = delete;
    void* Get() const { return m_memory; }

private:
    const ValueType& m_type;
    alignas(std::max_align_t) std::byte m_inside[64];
    void* m_memory;
};

enum class Marks : uint8_t {
    None = 0,
    ExcludeFromSave = 1,      // never in an XML save
    ExcludeFromCloudSave = 2, // only in saves that stay on the device
    NotInData = 4,            // state that copies take along but that scenes and settings don't set
    SetsOthers = 8,           // read before the others, wherever data has it
};
constexpr Marks operator|(Marks a, Marks b) {
    return Marks(uint8_t(a) | uint8_t(b));
}
constexpr bool Has(Marks marks, Marks mark) {
    return uint8_t(marks) & uint8_t(mark);
}

// A named member: a field, or a property behind two functions.
struct Field {
    std::string_view name;
    const ValueType* type;
    Marks marks = Marks::None;
    void* (*address)(void* object) = nullptr; // none for a property
    void (*get)(const void* object, void* value) = nullptr;
    void (*set)(void* object, const void* value) = nullptr;
};

// The one value that data may hand to an action. A pointer event can't be written down: it comes with the event that calls.
using ActionArgument = std::variant<std::monostate, bool, int32_t, float, std::string, Ref<Object>, PointerEvent*>;

// An operation that scene data, buttons and animations may call by name.
struct Action {
    std::string_view name;
    size_t argument = 0;                                       // index of the alternative of ActionArgument that it takes
    const ValueType* argumentType = nullptr;                   // the parameter's own type; none when it takes no argument
    ActionArgument (*toArgument)(const void* value) = nullptr; // from a value of that type
    std::byte method[2 * sizeof(void*)];
    void (*invoke)(const Action& action, Object& target, const ActionArgument& argument);

    // Numbers and switches turn into each other as the action needs; another unfitting argument, or none, counts as zero.
    void Call(Object& target, const ActionArgument& value = {}) const;
};

class Type {
public:
    std::string_view GetName() const { return m_name; }
    const Type* GetBase() const { return m_base; }
    bool IsA(const Type& other) const {
        for (const Type* type = this; type; type = type->m_base)
            if (type == &other)
                return true;
        return false;
    }

    // Own fields, without those of the bases, in the order of their description.
    std::span<const Field> GetOwnFields() const { return m_fields; }
    // Looks in the bases too; none when there is no such member.
    const Field* FindField(std::string_view name) const;
    const Action* FindAction(std::string_view name) const;
    // Every field, those of the bases first.
    template <class Visitor>
    void VisitFields(Visitor&& visit) const {
        if (m_base)
            m_base->VisitFields(visit);
        for (const Field& field : m_fields)
            visit(field);
    }

    // Runs the operation that the type or its bases named for that moment.
    void BeforeStore(void* object) const { Run(&Type::m_beforeStore, object); }
    void AfterLoad(void* object) const { Run(&Type::m_afterLoad, object); }
    void AfterChange(void* object) const { Run(&Type::m_afterChange, object); }

    // A new object of this type, or none for an abstract one.
    Object* Create() const { return m_create ? m_create() : nullptr; }
    bool IsAbstract() const { return !m_create; }
    // The per-frame calls that a component type overrides, as bits: frame, late frame, fixed step.
    uint8_t GetFrameCalls() const { return m_frameCalls; }
    // Which calls of its base the type overrides, as bits that the base counts for itself: see InputTarget.
    uint32_t GetOverrides() const { return m_overrides; }
    bool StartsLast() const { return m_startsLast || (m_base && m_base->StartsLast()); }
    bool MakesObjects() const { return m_makesObjects; }
    bool NeedsRect() const { return m_needsRect || (m_base && m_base->NeedsRect()); }

    // Living components of exactly this type, and the types that derive from it: kept by the engine for scene-wide searches.
    std::vector<Object*>& GetInstances() const { return m_instances; }
    std::span<const Type* const> GetDerived() const { return m_derived; }

private:
    template <class T>
    friend class Describer;
    void Run(void (*Type::*operation)(void*), void* object) const {
        if (m_base)
            m_base->Run(operation, object);
        if (this->*operation)
            (this->*operation)(object);
    }

    std::string_view m_name;
    const Type* m_base = nullptr;
    std::vector<Field> m_fields;
    std::vector<Action> m_actions;
    void (*m_beforeStore)(void*) = nullptr;
    void (*m_afterLoad)(void*) = nullptr;
    void (*m_afterChange)(void*) = nullptr;
    Object* (*m_create)() = nullptr;
    uint8_t m_frameCalls = 0;
    uint32_t m_overrides = 0;
    bool m_startsLast = false;
    bool m_needsRect = false;
    bool m_makesObjects = false;
    mutable std::vector<Object*> m_instances;
    mutable std::vector<const Type*> m_derived;
};

// Types that data can name: a library registers its own in one function called at start (see RegisterTypes in Describe.h).
void RegisterType(const Type& type);
const Type* FindType(std::string_view name);

} // namespace engine
