/*
 * Writes the log of a level as compact text and reads it back. The head is seven members, each
 * closed by a colon. An optional outfit and then the actions follow without separators, so the
 * next characters decide how each piece is read. Cursor walks over the text for LevelRecord::Read,
 * and the first failure ends the reading with a position and a reason. Writing and reading share
 * the constants at the top and must change together, or written records can't be read back.
 */
#include "match3/play/LevelRecord.h"

#include "engine/core/ReadNumber.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

// A mark may share its character with a value, as '!' does with the first kind of piece (33),
// because the place in the text tells them apart. 'F' and '+' stand where a column digit would
// otherwise be; behind column and row, '!', '%', small letters and capitals are all distinct.
constexpr char kDoubleUmbrella = 'F', kMoreMoves = '+', kConvert = '!', kOutfit = '*', kOffBoardBooster = '%';
constexpr char kFirstMove = 'A', kFirstBucket = 'a', kFirstType = 33, kFirstColour = 48, kFirstNumber = 48, kFirstOutcome = 48;
constexpr int kMostBuckets = 26;
constexpr int kMostExtraMoves = 75; // what one character can say

// Reads the text piece by piece and remembers what was wrong first.
class Cursor {
public:
    Cursor(std::string_view text, LevelRecord::Error& error) : m_text(text), m_error(error) {}

    bool IsAtEnd() const { return m_position == m_text.size(); }
    bool Fail(std::string what) {
        m_error = {m_position, std::move(what)};
        return false;
    }
    // What stands before the next colon.
    bool TakeMember(std::string& member) {
        const size_t end = m_text.find(':', m_position);
        if (end == std::string_view::npos)
            return Fail("a member of the head is missing");
        member = m_text.substr(m_position, end - m_position);
        m_position = end + 1;
        return true;
    }
    template <class Number>
    bool TakeMember(Number& number) {
        const size_t start = m_position;
        std::string text;
        // This takes the overload for strings, which leaves the position behind the colon. When
        // the text is no number, the position goes back to its start, so that the error points
        // there.
        if (!TakeMember(text))
            return false;
        if (const auto read = engine::ReadNumber<Number>(text)) {
            number = *read;
            return true;
        }
        m_position = start;
        return Fail("not a number");
    }
    // One character of a range whose first means 0.
    bool TakeOneOf(char first, int count, const char* what, int& value) {
        return SkipOneOf(first, count, value) || Fail(IsAtEnd() ? "the text ends too early" : what);
    }
    bool TakeColour(int& colour) { return TakeOneOf(kFirstColour, int(NotYetColoured), "not a colour", colour); }
    bool SkipOneOf(char first, int count, int& value) {
        // Going through uint8_t keeps bytes above 127 from turning negative, and the end of the
        // text gives -1, which no range takes. With 'a' as the first, 'c' gives 2. On failure
        // neither value nor position changes.
        const int found = IsAtEnd() ? -1 : uint8_t(m_text[m_position]) - uint8_t(first);
        if (found < 0 || found >= count)
            return false;
        value = found;
        ++m_position;
        return true;
    }
    bool Skip(char character) {
        if (IsAtEnd() || m_text[m_position] != character)
            return false;
        ++m_position;
        return true;
    }

private:
    std::string_view m_text;
    size_t m_position = 0;
    LevelRecord::Error& m_error;
};

// Tries the two marks that need no cell, then reads the cell, then what stands behind it; a move's
// capital letter is what is left. "34B" becomes column 3, row 4 and move 1, since 'B' is one after
// 'A'.
bool ReadAction(Cursor& cursor, LevelRecord::Action& action) {
    using enum LevelRecord::ActionKind;
    if (cursor.Skip(kDoubleUmbrella)) {
        action.kind = DoubleUmbrella;
        return true;
    }
    if (cursor.Skip(kMoreMoves)) {
        action.kind = MoreMoves;
        return cursor.TakeOneOf('0', 3, "not a way to buy moves", action.number);
    }
    if (!cursor.TakeOneOf('0', 10, "not a column", action.x) || !cursor.TakeOneOf('0', 10, "not a row", action.y))
        return false;
    if (cursor.Skip(kConvert)) {
        int type = 0, colour = 0;
        action.kind = Convert;
        if (!cursor.TakeOneOf(kFirstType, int(TileType::Noof), "not a kind of piece", type) || !cursor.TakeColour(colour))
            return false;
        action.type = TileType(type);
        action.colour = TileColour(colour);
        return true;
    }
    if (cursor.Skip(kOffBoardBooster)) {
        action.kind = OffBoardBooster;
        return cursor.TakeOneOf(kFirstOutcome, int(std::size(engine::EnumerationNames<ComboOutcome>::values)),
                                "not an effect of a booster", action.number);
    }
    if (cursor.SkipOneOf(kFirstBucket, kMostBuckets, action.number)) {
        action.kind = DressBooster;
        return true;
    }
    int move = 0;
    if (!cursor.TakeOneOf(kFirstMove, int(InputMoveType::Tap) + 1, "not a move", move))
        return false;
    action.move = InputMoveType(move);
    return true;
}

} // namespace

// The names of pool and booster must hold no colon, for TakeMember stops at the first one. An
// empty booster leaves two colons in a row and reads back as empty.
std::string LevelRecord::WriteHead() const {
    return fmt::format("{}:{}:{}:{}:{}:{}:{}:", pool, recipeSeed, boardSeed, int(bonusTileColour), bonusTileMaxCounter,
                       dressBooster, handicap);
}

std::string LevelRecord::WriteOutfit() const {
    if (bestColour == TileColourNone && wornColour == TileColourNone && extraMoves <= 0)
        return {};
    // The clamp keeps the count in one character that Read accepts: 12 moves become '<', which is
    // 48 + 12 = 60.
    return {kOutfit, char(kFirstColour + int(bestColour)), char(kFirstColour + int(wornColour)),
            char(kFirstNumber + std::clamp(extraMoves, 0, kMostExtraMoves))};
}

std::string LevelRecord::Write(const Action& action) {
    switch (action.kind) {
    case ActionKind::Move:
        return fmt::format("{}{}{}", action.x, action.y, char(kFirstMove + int(action.move)));
    case ActionKind::DressBooster:
        // A bucket has no cell, but ReadAction wants two digits before the letter: bucket 2
        // becomes "00c".
        return fmt::format("00{}", char(kFirstBucket + action.number));
    case ActionKind::Convert:
        return fmt::format("{}{}{}{}{}", action.x, action.y, kConvert, char(kFirstType + int(action.type)),
                           char(kFirstColour + int(action.colour)));
    case ActionKind::DoubleUmbrella:
        return {kDoubleUmbrella};
    case ActionKind::OffBoardBooster:
        return fmt::format("{}{}{}{}", action.x, action.y, kOffBoardBooster, char(kFirstOutcome + action.number));
    case ActionKind::MoreMoves:
        return fmt::format("{}{}", kMoreMoves, action.number);
    }
    return {};
}

// Clears the record first, so that nothing of an earlier one stays. After a failure it holds what
// was read until then, perhaps with a half-read last action.
bool LevelRecord::Read(std::string_view text, Error& error) {
    *this = {};
    Cursor cursor(text, error);
    int colour = 0, best = 0, worn = 0;
    if (!cursor.TakeMember(pool) || !cursor.TakeMember(recipeSeed) || !cursor.TakeMember(boardSeed) ||
        !cursor.TakeMember(colour) || !cursor.TakeMember(bonusTileMaxCounter) || !cursor.TakeMember(dressBooster) ||
        !cursor.TakeMember(handicap))
        return false;
    if (colour < 0 || colour > int(TileColour10))
        return cursor.Fail("no such bonus colour");
    bonusTileColour = TileColour(colour);
    if (cursor.Skip(kOutfit) && !(cursor.TakeColour(best) && cursor.TakeColour(worn) &&
                                  cursor.TakeOneOf(kFirstNumber, kMostExtraMoves + 1, "not a number of moves", extraMoves)))
        return false;
    bestColour = TileColour(best);
    wornColour = TileColour(worn);
    // Each action that succeeds has taken at least one character, so the loop comes to an end.
    while (!cursor.IsAtEnd())
        if (!ReadAction(cursor, actions.emplace_back()))
            return false;
    return true;
}

} // namespace game
