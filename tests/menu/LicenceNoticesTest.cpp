/*
 * Reads the gathered notices and checks that each has a text of some length without a path from
 * the build machine, then that the expected names are among them.
 */
#include "menu/LicenceNotices.h"

#include <gmock/gmock.h>

// What the build has gathered for the settings.
TEST(LicenceNotices, NameEverybodyWhoseWorkIsInTheGame) {
    const std::vector<game::LicenceNotices::Notice> notices = game::LicenceNotices::Read();
    std::vector<std::string> names;
    for (const game::LicenceNotices::Notice& notice : notices) {
        names.push_back(notice.name);
        // More than 200 characters, so that a bare name or a single line doesn't pass for a
        // licence.
        EXPECT_GT(notice.text.size(), 200u) << notice.name;
        EXPECT_EQ(notice.text.find("/usr/"), std::string::npos) << notice.name << " names a place on the machine that built it";
    }
    // Looked up one by one, so further notices and another order do no harm.
    for (const char* const name : {"Fluent Emoji", "FluidR3 GM", "M PLUS Rounded 1c", "noto-cjk", "SDL", "FreeType", "HarfBuzz",
                                   "ICU", "openal-soft", "curl", "OpenSSL", "glm", "TinyGLTF", "libwebp", "libzip"})
        EXPECT_THAT(names, testing::Contains(name));
}
