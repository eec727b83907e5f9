/*
 * Parses JSON text into a tree whose values know their lines, looks values up in it and writes it
 * out again. The library's parser pulls characters through an iterator that counts lines, and
 * reports what it finds to TreeBuilder, which keeps a stack of the open lists and objects. A
 * finished value goes into the innermost open one, or becomes the root. Iterator, builder and
 * Parse share one Lines, which must outlive the parse.
 */
#include "engine/data/Json.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace engine {

namespace {

struct Lines {
    int current = 1;
    int beforeLast = 1; // without the last character: a number's end is seen only by reading on
};

// Hands the characters to the parser and counts lines. It reads one character ahead at most.
struct CountingIterator {
    using difference_type = std::ptrdiff_t;
    using value_type = char;
    using pointer = const char*;
    using reference = const char&;
    using iterator_category = std::input_iterator_tag;

    // Copies of the iterator share the counter, so a line is counted whichever copy moves on.
    const char* at;
    Lines* lines;

    reference operator*() const { return *at; }
    CountingIterator& operator++() {
        lines->beforeLast = lines->current;
        if (*at == '\n')
            ++lines->current;
        ++at;
        return *this;
    }
    CountingIterator operator++(int) {
        CountingIterator before = *this;
        ++*this;
        return before;
    }
    bool operator==(const CountingIterator& other) const { return at == other.at; }
    bool operator!=(const CountingIterator& other) const { return at != other.at; }
};

class TreeBuilder {
public:
    TreeBuilder(Json& root, const Lines& lines, std::string& error) : m_root(root), m_lines(lines), m_error(error) {}

    bool null() { return Put(Json()); }
    bool boolean(bool value) { return Put(Json(value)); }
    bool number_integer(int64_t value) { return PutNumber(Json(value)); }
    // Integers from 2^63 on don't fit int64_t and become floating point, which may round them.
    bool number_unsigned(uint64_t value) {
        return PutNumber(value > uint64_t(INT64_MAX) ? Json(double(value)) : Json(int64_t(value)));
    }
    bool number_float(double value, const std::string&) { return PutNumber(Json(value)); }
    bool string(std::string& value) { return Put(Json(std::move(value))); }
    bool binary(std::vector<uint8_t>&) { return false; }
    bool start_object(size_t) { return Open(Json::Object()); }
    bool key(std::string& name) {
        m_open.back().name = std::move(name);
        return true;
    }
    bool end_object() { return Close(); }
    bool start_array(size_t) { return Open(Json::List()); }
    bool end_array() { return Close(); }
    // Returning false stops the parser; the message stays for Parse, which adds its own just when
    // there is none.
    bool parse_error(size_t, const std::string& token, const nlohmann::json::exception&) {
        m_error = fmt::format("line {}: not valid JSON near \"{}\"", m_lines.current, token);
        return false;
    }

private:
    struct Level {
        Json value;
        std::string name; // of the next member
    };
    static constexpr size_t kDeepest = 200;

    bool PutNumber(Json value) {
        // In "[1" followed by a line break and "]", the parser has read the break before it
        // reports the 1: current is 2 by then, beforeLast still 1.
        value.SetLine(m_lines.beforeLast);
        return Put(std::move(value));
    }
    bool Put(Json value) {
        if (!value.GetLine())
            value.SetLine(m_lines.current);
        if (m_open.empty())
            m_root = std::move(value);
        else if (m_open.back().value.IsList())
            m_open.back().value.Add(std::move(value));
        else
            m_open.back().value.Append(std::move(m_open.back().name), std::move(value));
        return true;
    }
    bool Open(Json value) {
        // Bounds the depth of the tree, and with it the recursion of WriteTo: the 201st open level
        // is refused.
        if (m_open.size() >= kDeepest) {
            m_error = fmt::format("line {}: nested too deeply", m_lines.current);
            return false;
        }
        value.SetLine(m_lines.current);
        m_open.push_back({std::move(value), {}});
        return true;
    }
    // A list or object joins its parent when it is complete. The level must be off the stack
    // first, or Put would add the value to itself.
    bool Close() {
        Json value = std::move(m_open.back().value);
        m_open.pop_back();
        return Put(std::move(value));
    }

    Json& m_root;
    const Lines& m_lines;
    std::string& m_error;
    std::vector<Level> m_open;
};

void WriteText(std::string& out, std::string_view text) {
    out += '"';
    for (const char c : text) {
        switch (c) {
        case '"':
            out += "\\\"";
            break;
        case '\\':
            out += "\\\\";
            break;
        case '\n':
            out += "\\n";
            break;
        case '\r':
            out += "\\r";
            break;
        case '\t':
            out += "\\t";
            break;
        default:
            if (uint8_t(c) < 0x20)
                out += fmt::format("\\u{:04x}", int(c));
            else
                out += c;
        }
    }
    out += '"';
}

} // namespace

bool Json::Parse(std::string_view text, Json& result, std::string& error) {
    // Skips the UTF-8 byte order mark that some editors put first.
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    Lines lines;
    error.clear();
    TreeBuilder builder(result, lines, error);
    const CountingIterator begin{text.data(), &lines}, end{text.data() + text.size(), &lines};
    // The last two arguments demand that nothing follows the value, and allow comments in the
    // text.
    if (nlohmann::json::sax_parse(begin, end, &builder, nlohmann::json::input_format_t::json, true, true))
        return true;
    if (error.empty())
        error = fmt::format("line {}: not valid JSON", lines.current);
    // No half-read tree gets out. The null keeps the line for callers that build their own
    // message.
    result = Json();
    result.SetLine(lines.current);
    return false;
}

// Cuts off fractions: 2.9 gives 2 and -2.9 gives -2. Not-a-number fails the comparison and gives
// the fallback, as do other kinds and numbers too large.
int64_t Json::GetInteger(int64_t otherwise) const {
    if (m_kind == Kind::Integer)
        return m_integer;
    // Beyond 2^63 a conversion would be undefined.
    if (m_kind == Kind::Number && std::abs(m_number) < 9.2e18)
        return int64_t(m_number);
    return otherwise;
}

double Json::GetNumber(double otherwise) const {
    return m_kind == Kind::Integer ? double(m_integer) : m_kind == Kind::Number ? m_number : otherwise;
}

// Searches from the back, so of equal names the last counts: {"a": 1, "a": 2} gives 2.
const Json* Json::Find(std::string_view name) const {
    const auto found =
        std::find_if(m_members.rbegin(), m_members.rend(), [&](const Member& member) { return member.first == name; });
    return found == m_members.rend() ? nullptr : &found->second;
}

const Json& Json::operator[](std::string_view name) const {
    // A shared null for missing members lets lookups be chained without checks.
    static const Json null;
    const Json* found = Find(name);
    return found ? *found : null;
}

// Replaces the member that Find would return, in its place, so the order of the members stays.
void Json::Set(std::string_view name, Json value) {
    if (const Json* member = Find(name))
        *const_cast<Json*>(member) = std::move(value);
    else
        Append(std::string(name), std::move(value));
}

std::string Json::Write(int indent) const {
    std::string out;
    WriteTo(out, indent, 0);
    return out;
}

void Json::WriteTo(std::string& out, int indent, int depth) const {
    // With indent 2, level 3 starts with 6 spaces. Indent 0 still breaks lines; a negative one
    // puts everything on one line.
    const auto newLine = [&](int level) {
        if (indent >= 0)
            out.append("\n").append(size_t(indent * level), ' ');
    };
    switch (m_kind) {
    case Kind::Null:
        out += "null";
        break;
    case Kind::Bool:
        // A bool is kept in the integer member.
        out += m_integer ? "true" : "false";
        break;
    case Kind::Integer:
        out += std::to_string(m_integer);
        break;
    // A number that came from a float is written with a float's digits: 0.1f gives 0.1 and not
    // 0.10000000149011612. Read back into a float it is the same value.
    case Kind::Number:
        if (!std::isfinite(m_number))
            out += "null"; // JSON has no such numbers
        else if (double(float(m_number)) == m_number)
            out += fmt::format("{}", float(m_number));
        else
            out += fmt::format("{}", m_number);
        break;
    case Kind::Text:
        WriteText(out, m_text);
        break;
    case Kind::List:
        out += '[';
        for (size_t i = 0; i < m_items.size(); ++i) {
            out += i ? "," : "";
            newLine(depth + 1);
            m_items[i].WriteTo(out, indent, depth + 1);
        }
        // An empty list stays "[]", without a line break inside; objects do the same.
        if (!m_items.empty())
            newLine(depth);
        out += ']';
        break;
    case Kind::Object:
        out += '{';
        for (size_t i = 0; i < m_members.size(); ++i) {
            out += i ? "," : "";
            newLine(depth + 1);
            WriteText(out, m_members[i].first);
            out += indent >= 0 ? ": " : ":";
            m_members[i].second.WriteTo(out, indent, depth + 1);
        }
        if (!m_members.empty())
            newLine(depth);
        out += '}';
        break;
    }
}

} // namespace engine
