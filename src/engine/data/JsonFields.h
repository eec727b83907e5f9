// JSON in and out of described types, member by member.
#pragma once
#include "engine/core/Describe.h"
#include "engine/data/Json.h"

#include <string>
#include <vector>

namespace engine {

// Reads into existing objects: members that the data names are overwritten, the others keep their values. What does not fit is
// reported with file and line, and the rest goes on.
class JsonReader {
public:
    // Settings may have members that this version of the game does not know; scenes may not.
    enum class Unknown { Ignored, Reported };

    explicit JsonReader(std::string file, Unknown unknown = Unknown::Ignored) : m_file(std::move(file)), m_unknown(unknown) {}
    virtual ~JsonReader() = default;

    template <class T>
    bool Read(const Json& json, T& value) {
        return ReadValue(json, &value, ValueTypeOf<T>());
    }
    // The members of an object; "after load" runs at the end. The names to skip are the caller's own.
    bool ReadFields(const Json& json, void* object, const Type& type, std::initializer_list<std::string_view> skip = {});
    bool ReadValue(const Json& json, void* value, const ValueType& type);

    // What a text means as a reference to an object of that type: scenes know.
    virtual bool ReadReference(const Json& json, Ref<Object>& reference, const Type& type);

    void Report(const Json& where, std::string_view problem);
    const std::string& GetFile() const { return m_file; }
    const std::vector<std::string>& GetProblems() const { return m_problems; }

protected:
    // One member of an object that is being read.
    virtual bool ReadField(const Json& json, void* object, const Field& field);

private:
    bool ReadRecord(const Json& json, void* value, const ValueType& type);
    bool ReadList(const Json& json, void* value, const ValueType& type);
    bool ReadMap(const Json& json, void* value, const ValueType& type);
    bool ReadEntry(const Json& key, const Json& value, void* map, const ValueType& type);
    bool Mismatch(const Json& json, const ValueType& type);

    std::string m_file;
    Unknown m_unknown;
    std::vector<std::string> m_problems;
};

// Reads "#F2564F" or "#F2564F80". False, and no change, for anything else.
bool ParseColour(std::string_view text, Colour& colour);

// All members, also those that hold their defaults. Maps take the form {"m_kvps":[{"m_key":..,"m_value":..}]}.
Json WriteJson(const void* value, const ValueType& type);
template <class T>
Json WriteJson(const T& value) {
    return WriteJson(&value, ValueTypeOf<T>());
}

} // namespace engine
