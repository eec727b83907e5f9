/*
 * Checks two ways of reading numbers from text: one takes a number off the front and leaves the
 * rest, the other accepts the text only if nothing is left over. The table serves both.
 */
#include "engine/core/ReadNumber.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

// What is left of the text tells how far the number goes.
TEST(ReadNumber, TakesExactlyWhatIsANumber) {
    constexpr std::optional<double> none;
    const struct {
        std::string_view text;
        std::optional<double> number;
        // Empty unless given, which means that the number takes up the whole text.
        std::string_view rest = "";
    } cases[] = {
        {"0.1", 0.1},
        {"-1.5e3", -1500},
        {".5", 0.5},
        {"5.", 5},
        {"1.5em", 1.5, "em"},
        {"12px", 12, "px"},
        {"1,5", 1, ",5"},
        {"0x10", 0, "x10"},
        {"1e+", 1, "e+"},
        {"9007199254740993", 9007199254740992.0}, // half way between two: to the even one
        {"1.7976931348623157e308", std::numeric_limits<double>::max()},
        {"4.9e-324", std::numeric_limits<double>::denorm_min()},
        {"1e309", none, "1e309"},
        {"1e-400", none, "1e-400"},
        {"+1", none, "+1"},
        {" 1", none, " 1"},
        {"-", none, "-"},
        {"", none, ""},
    };
    for (const auto& each : cases) {
        // A copy, because TakeNumber shortens the view it is given. Where there is no number, it
        // must leave the view as it was.
        std::string_view text = each.text;
        EXPECT_EQ(engine::TakeNumber<double>(text), each.number) << each.text;
        EXPECT_EQ(text, each.rest);
        EXPECT_EQ(engine::ReadNumber<double>(each.text), each.rest.empty() ? each.number : none) << each.text;
    }
    // 16777217 lies halfway between two floats, 16777216 and 16777218, and the last digit tips it
    // upwards.
    EXPECT_EQ(engine::ReadNumber<float>("16777217.0000001"), 16777218.f) << "rounded once, not by way of a double";
    EXPECT_EQ(engine::ReadNumber<int>("-12"), -12);
    EXPECT_EQ(engine::ReadNumber<int>("1.5"), std::nullopt);
    // One more than the type can hold gives no number instead of wrapping round.
    EXPECT_EQ(engine::ReadNumber<int8_t>("128"), std::nullopt);
}

} // namespace
