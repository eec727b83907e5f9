// A value of an answer that may not be there, or not be what one expects.
#pragma once
#include "engine/data/Json.h"

#include <optional>

namespace game {

class ReplyNode {
public:
    explicit ReplyNode(const engine::Json* json) : m_json(json) {}

    // Missing members are empty, and so are theirs. A member of a text, a number or null reads as no text at all; whoever wants
    // anything else of it gets an exception.
    ReplyNode operator[](std::string_view name) const;
    const engine::Json* GetJson() const { return m_json; } // none for an empty one

    std::string GetText() const; // a number's too; "null" for null
    std::optional<std::string> GetOptionalText() const;
    int64_t GetInt64() const; // cut towards zero; also of a text that holds a number
    int32_t GetInt32() const;
    double GetNumber() const;
    bool GetBool() const;                    // true also for numbers and any text but "false"
    std::vector<ReplyNode> GetItems() const; // of a list, or the values of an object

private:
    const engine::Json* Get() const;

    const engine::Json* m_json;
    bool m_isImpossible = false;
};

} // namespace game
