/*
 * Writes a picture as PNG, reads it back and checks that incomplete files are refused.
 */
#include "engine/display/Picture.h"

#include <gtest/gtest.h>

namespace {

TEST(Picture, SurvivesItsFile) {
    engine::Picture picture(3, 2);
    // The 3 * 2 * 4 = 24 values run from 0 to 230, so all differ and a swapped channel or row
    // would show.
    for (size_t i = 0; i < picture.pixels.size(); ++i)
        picture.pixels[i] = uint8_t(i * 10);
    const std::string file = engine::WritePng(picture);
    const auto read = engine::ReadPicture(file);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 3);
    EXPECT_EQ(read->pixels, picture.pixels);

    for (size_t length = 0; length < file.size() - 12; length += 7) // the last 12 bytes only say that it ends
        EXPECT_FALSE(engine::ReadPicture(std::string_view(file).substr(0, length))) << length;
    EXPECT_FALSE(engine::ReadPicture("RIFF\x10\0\0\0WEBPVP8 "));
}

} // namespace
