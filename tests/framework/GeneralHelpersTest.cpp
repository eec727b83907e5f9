/*
 * Pins the text that numbers turn into, the reading of a number out of text, and the arithmetic of
 * random draws. The number formats follow the current language, which is shared state, so those
 * tests switch to Greek for one check and then back to English. The draws become predictable
 * through a source that returns the same value each time.
 */
#include "framework/GeneralHelpers.h"
#include "engine/core/Random.h"
#include "engine/data/Translations.h"
#include "framework/MiscUtil.h"
#include "framework/StringUtil.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

TEST(GeneralHelpers, ShortNumbers) {
    // Short forms begin at 100000. Thousands are cut off (999999 gives 999K), while millions are
    // rounded to two places (1235000 gives 1.24M). The unit is chosen before rounding, so
    // 999999999 becomes 1000.00M and not 1.00B.
    const std::pair<int64_t, const char*> cases[] = {
        {-5, "-5"},         {99999, "99999"},   {100000, "100K"},        {999999, "999K"},      {1000000, "1.00M"},
        {1234999, "1.23M"}, {1235000, "1.24M"}, {999999999, "1000.00M"}, {1000000000, "1.00B"}, {2500000000000, "2500.00B"}};
    for (const auto& [number, text] : cases)
        EXPECT_EQ(game::GeneralHelpers::FormatNumber(number), text);
    ASSERT_TRUE(engine::Translations::SetLanguage("Greek"));
    EXPECT_EQ(game::GeneralHelpers::FormatNumber(1234999), "1,23M");
    engine::Translations::SetLanguage("English");
}

TEST(GeneralHelpers, NumbersInFull) {
    const std::pair<int64_t, const char*> cases[] = {
        {0, "0"}, {999, "999"}, {1000, "1,000"}, {100000, "100,000"}, {1234567, "1,234,567"}, {-1500, "-1,500"}};
    for (const auto& [number, text] : cases)
        EXPECT_EQ(game::GeneralHelpers::FormatWithGroups(number), text);
    ASSERT_TRUE(engine::Translations::SetLanguage("Greek"));
    EXPECT_EQ(game::GeneralHelpers::FormatWithGroups(1234567), "1.234.567");
    engine::Translations::SetLanguage("English");
}

TEST(Strings, TellTheirFirstNumber) {
    // The minus sign is not part of the number, and a first number too big for 32 bits gives
    // nothing; the search does not go on to the 1 behind it.
    const std::pair<const char*, std::optional<int32_t>> cases[] = {
        {"-12 of 30", 12}, {"level7b", 7}, {"none", std::nullopt}, {"", std::nullopt}, {"99999999999 or 1", std::nullopt}};
    for (const auto& [text, number] : cases)
        EXPECT_EQ(game::StringHelper::ReadFirstInt(text), number) << text;
    const uint8_t bytes[] = {1, 2, 255};
    EXPECT_EQ(game::StringUtil::ByteArrayToString(bytes), "1, 2, 255");
}

// Always draws the middle of what is left.
struct Middle final : engine::RandomSource {
    // Half of the 32-bit range, so a draw scaled to n choices gives n / 2.
    uint32_t Next() override { return 1u << 31; }
};

TEST(MiscUtil, EachDrawTakesOneOfThoseLeft) {
    Middle middle;
    engine::SetRandomSource(&middle);
    std::vector<int> indices{7};
    // A count of 0 leaves the vector as it was.
    game::MiscUtil::InitRandomIndices(indices, 0);
    EXPECT_THAT(indices, ElementsAre(7));
    game::MiscUtil::InitRandomIndices(indices, 5);
    // From 0 1 2 3 4 place 2 is taken, then place 2 of 0 1 3 4, place 1 of 0 1 4, place 1 of 0 4,
    // and the 0 that is left. The rest must keep its order for this result.
    EXPECT_THAT(indices, ElementsAre(2, 3, 1, 4, 0));
    EXPECT_EQ(game::MiscUtil::LongRandom(7, 7, middle), 7);
    // Not 150: unlike GetRandomFloat below, which gives -1 + 0.5 * 4 = 1, this draw does not scale
    // to the middle of its range.
    EXPECT_EQ(game::MiscUtil::LongRandom(100, 200, middle), 160);
    EXPECT_EQ(game::MiscUtil::GetRandomFloat(-1, 3, middle), 1);
    engine::SetRandomSource(nullptr);
}

} // namespace
