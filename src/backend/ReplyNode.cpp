#include "backend/ReplyNode.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <stdexcept>
#include <strings.h>

namespace game {

using engine::Json;

namespace {

template <class Integer>
Integer Truncate(double number) {
    constexpr auto lowest = double(std::numeric_limits<Integer>::min());
    constexpr auto highest = double(std::numeric_limits<Integer>::max());
    if (!(number > lowest))
        return number == number ? std::numeric_limits<Integer>::min() : 0;
    return number < highest ? Integer(number) : std::numeric_limits<Integer>::max();
}

} // namespace

ReplyNode ReplyNode::operator[](std::string_view name) const {
    if (!m_json || m_json->IsList())
        return ReplyNode(nullptr);
    if (!m_json->IsObject())
        throw std::runtime_error("a reply of the backend has a plain value in place of an object");
    return ReplyNode(m_json->Find(name));
}

std::string ReplyNode::GetText() const {
    if (!m_json || m_json->IsList() || m_json->IsObject())
        return {};
    return m_json->IsText() ? m_json->GetText() : m_json->Write();
}

std::optional<std::string> ReplyNode::GetOptionalText() const {
    return !m_json || m_json->IsNull() ? std::nullopt : std::optional(GetText());
}

double ReplyNode::GetNumber() const {
    if (!m_json || !m_json->IsText())
        return m_json ? m_json->GetNumber() : 0;
    const std::string& text = m_json->GetText();
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

int64_t ReplyNode::GetInt64() const {
    return Truncate<int64_t>(GetNumber());
}

int32_t ReplyNode::GetInt32() const {
    return Truncate<int32_t>(GetNumber());
}

bool ReplyNode::GetBool() const {
    if (!m_json)
        return false;
    if (m_json->IsText())
        return !m_json->GetText().empty() && strcasecmp(m_json->GetText().c_str(), "false") != 0;
    return m_json->IsNumber() || m_json->GetBool();
}

std::vector<ReplyNode> ReplyNode::GetItems() const {
    std::vector<ReplyNode> items;
    if (!m_json)
        return items;
    for (const Json& item : m_json->GetItems())
        items.emplace_back(&item);
    for (const auto& [name, value] : m_json->GetMembers())
        items.emplace_back(&value);
    return items;
}

} // namespace game
