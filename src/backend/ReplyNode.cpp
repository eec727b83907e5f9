/*
 * Reads an answer leniently: what is missing gives zero, false or empty text. A node merely points
 * into the Json, which must outlive it. Lookups can be chained without checks, because a missing
 * member gives an empty node; a member sought in a plain value gives a marked one, and Get throws
 * when that is read.
 */
#include "backend/ReplyNode.h"

#include "engine/core/ReadNumber.h"

#include <cmath>
#include <limits>
#include <stdexcept>
#include <strings.h>

namespace game {

using engine::Json;

namespace {

// Casting a double outside the integer's range is undefined, so it is clamped first: 3e9 gives
// 2147483647 for int32_t. The negated comparison also catches NaN, which gives 0.
template <class Integer>
Integer Truncate(double number) {
    constexpr auto lowest = double(std::numeric_limits<Integer>::min());
    constexpr auto highest = double(std::numeric_limits<Integer>::max());
    if (!(number > lowest))
        return number == number ? std::numeric_limits<Integer>::min() : 0;
    return number < highest ? Integer(number) : std::numeric_limits<Integer>::max();
}

} // namespace

const Json* ReplyNode::Get() const {
    if (m_isImpossible)
        throw std::runtime_error("a reply of the backend has a plain value in place of an object");
    return m_json;
}

ReplyNode ReplyNode::operator[](std::string_view name) const {
    const Json* const json = Get();
    ReplyNode member(json ? json->Find(name) : nullptr);
    // If "a" is 5, looking up "b" in it marks the result; looking up "b" in a missing "a" doesn't.
    member.m_isImpossible = json && !json->IsObject() && !json->IsList();
    return member;
}

std::string ReplyNode::GetText() const {
    const Json* const json = Get();
    if (!json || json->IsList() || json->IsObject())
        return {};
    return json->IsText() ? json->GetText() : json->Write();
}

std::optional<std::string> ReplyNode::GetOptionalText() const {
    // Looks at the pointer before Get is called, so a marked node gives none here instead of an
    // exception.
    return !m_json || m_json->IsNull() ? std::nullopt : std::optional(GetText());
}

double ReplyNode::GetNumber() const {
    const Json* const json = Get();
    if (!json || !json->IsText())
        return json ? json->GetNumber() : 0;
    return engine::ReadNumber<double>(json->GetText()).value_or(0);
}

int64_t ReplyNode::GetInt64() const {
    return Truncate<int64_t>(GetNumber());
}

int32_t ReplyNode::GetInt32() const {
    return Truncate<int32_t>(GetNumber());
}

bool ReplyNode::GetBool() const {
    const Json* const json = Get();
    if (!json)
        return false;
    // Empty text and "FALSE" are false; "0" is true, and so is the number 0 below.
    if (json->IsText())
        return !json->GetText().empty() && strcasecmp(json->GetText().c_str(), "false") != 0;
    return json->IsNumber() || json->GetBool();
}

std::vector<ReplyNode> ReplyNode::GetItems() const {
    std::vector<ReplyNode> items;
    const Json* const json = Get();
    if (!json)
        return items;
    for (const Json& item : json->GetItems())
        items.emplace_back(&item);
    for (const auto& [name, value] : json->GetMembers())
        items.emplace_back(&value);
    return items;
}

} // namespace game
