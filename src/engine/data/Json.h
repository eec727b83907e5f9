// JSON as a tree that keeps the order of members and knows the line of each value, for messages.
#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

class Json {
public:
    enum class Kind : uint8_t { Null, Bool, Integer, Number, Text, List, Object };
    using Member = std::pair<std::string, Json>;

    Json() = default;
    Json(std::nullptr_t) {}
    Json(bool value) : m_kind(Kind::Bool), m_integer(value) {}
    Json(int value) : Json(int64_t(value)) {}
    Json(int64_t value) : m_kind(Kind::Integer), m_integer(value) {}
    Json(double value) : m_kind(Kind::Number), m_number(value) {}
    Json(std::string value) : m_kind(Kind::Text), m_text(std::move(value)) {}
    Json(std::string_view value) : Json(std::string(value)) {}
    Json(const char* value) : Json(std::string(value)) {}
    static Json List() { return Json(Kind::List); }
    static Json Object() { return Json(Kind::Object); }

    // False for text that is no JSON; the error then says where: "line 3: ...", and so does the result's line. Comments are
    // allowed.
    static bool Parse(std::string_view text, Json& result, std::string& error);
    // One line, or one line a member with this indentation. Floats keep as many digits as they need.
    std::string Write(int indent = -1) const;

    Kind GetKind() const { return m_kind; }
    bool IsNull() const { return m_kind == Kind::Null; }
    bool IsText() const { return m_kind == Kind::Text; }
    bool IsList() const { return m_kind == Kind::List; }
    bool IsObject() const { return m_kind == Kind::Object; }
    bool IsNumber() const { return m_kind == Kind::Integer || m_kind == Kind::Number; }

    // A value of another kind reads as the default.
    bool GetBool(bool otherwise = false) const { return m_kind == Kind::Bool ? m_integer != 0 : otherwise; }
    int64_t GetInteger(int64_t otherwise = 0) const;
    double GetNumber(double otherwise = 0) const;
    const std::string& GetText() const { return m_text; }

    const std::vector<Json>& GetItems() const { return m_items; }
    const std::vector<Member>& GetMembers() const { return m_members; }
    // For data that may leave out the brackets: another value is a list of itself, null an empty one.
    std::span<const Json> GetList() const { return IsList() ? std::span(m_items) : std::span(this, size_t(!IsNull())); }
    // The member of an object, none when it has no such.
    const Json* Find(std::string_view name) const;
    // The same, or a null value: for reading chains.
    const Json& operator[](std::string_view name) const;

    void Add(Json item) { m_items.push_back(std::move(item)); }
    void Set(std::string_view name, Json value); // replaces a member of that name
    // The same without looking for one. Of two that share a name, the last is found.
    void Append(std::string name, Json value) { m_members.emplace_back(std::move(name), std::move(value)); }

    int GetLine() const { return m_line; }
    void SetLine(int line) { m_line = line; }

private:
    explicit Json(Kind kind) : m_kind(kind) {}
    void WriteTo(std::string& out, int indent, int depth) const;

    Kind m_kind = Kind::Null;
    int m_line = 0;
    int64_t m_integer = 0;
    double m_number = 0;
    std::string m_text;
    std::vector<Json> m_items;
    std::vector<Member> m_members;
};

} // namespace engine
