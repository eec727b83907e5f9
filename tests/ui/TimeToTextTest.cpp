/*
 * Checks seconds written as a clock, where negative time shows as zero, and minutes written in
 * words.
 */
#include "ui/TimeToText.h"

#include <gtest/gtest.h>

TEST(TimeToText, ShowsWhatThereIs) {
    struct Case {
        int64_t seconds;
        const char* text;
    };
    for (const auto& [seconds, text] :
         {Case{-5, "00:00"}, {59, "00:59"}, {3661, "01:01:01"}, {90061, "01:01:01:01"}, {86400, "01:00:00:00"}})
        EXPECT_EQ(game::TimeToText::GetTimeFromSeconds(seconds), text);
}

// Units that are zero are left out: 1441 minutes are 1440 + 1, so no hours appear.
TEST(TimeToText, SaysOnlyWhatThereIs) {
    for (const auto& [minutes, text] : {std::pair(0, "0 min"), {2, "2 min"}, {60, "1 h"}, {1500, "1 d 1 h"}, {1441, "1 d 1 min"}})
        EXPECT_EQ(game::TimeToText::GetDuration(minutes), text);
}
