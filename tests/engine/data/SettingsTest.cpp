/*
 * Tests what is kept in the persistent folder, which is crash reports and preferences, and how
 * terms are translated from the content folder. Each test has a new folder of its own, and
 * pointing the engine at another one stands for a change of player. Preferences and reports are
 * checked by what can be read back later, after a pause, a change of folder or the end of a child
 * process. Translations have to be reloaded when the files below them change.
 */
#include "engine/core/Application.h"
#include "engine/data/BuildFacts.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Translations.h"
#include "support/TestGame.h"

#include <csignal>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

using engine::Preferences;
using engine::Translations;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class Settings : public test::Game {
protected:
    Settings() { engine::Folders::SetPersistent(m_folder / "a"); }
    // Pending writes are finished first, as a late one could bring the removed folder back. The
    // reload comes after the content folder is reset, so later tests don't see the terms written
    // here.
    ~Settings() override {
        engine::FinishWrites(std::chrono::minutes(1));
        engine::Folders::SetContent("content");
        Translations::Reload();
        std::filesystem::remove_all(m_folder);
    }
    // Another one each time, as preferences that were read once are remembered.
    static inline int s_count = 0;
    const std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / fmt::format("settings{}-{}", getpid(), ++s_count);
};

TEST_F(Settings, ACrashLeavesAReportForWhichTheOldestMakesRoom) {
    for (int i = 0; i < 12; ++i)
        engine::WriteFile(m_folder / "a" / "crashes" / (std::to_string(1000 + i) + ".txt"), "old");
    engine::CrashFacts::Set("player", "Ada");
    // Ends in an abort, so it runs in a child process. The report it leaves on the disk is then
    // read by the parent.
    const auto crash = [] {
        engine::CrashFacts::KeepReports();
        engine::CrashFacts::PrintOnCrash();
        std::abort();
    };
    // The pattern is matched against what the child prints as errors. The report in the file is
    // checked separately below.
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGABRT), "crash: player = Ada");
    const std::vector<std::filesystem::path> reports = engine::CrashFacts::FindReports();
    // Twelve old reports and the new one make 13, of which 10 are kept. The new one comes first in
    // the list, and signal 6, the abort, is written with two digits.
    ASSERT_EQ(reports.size(), 10u);
    EXPECT_THAT(engine::ReadFile(reports[0]).value_or(""), testing::StartsWith("crash: signal 06\n"));
    EXPECT_THAT(engine::ReadFile(reports[0]).value_or(""), HasSubstr("crash: player = Ada\n"));
}

TEST_F(Settings, PreferencesOutliveTheProgram) {
    EXPECT_EQ(Preferences::GetInt("SettingsQuality", 2), 2);
    Preferences::SetInt("SettingsQuality", 1);
    Preferences::SetFloat("NewRenderQuality", 0.8f);
    Preferences::SetText("CurrentEnvironment", "BG02");
    Preferences::Save();
    // No Save follows this one, so the pause and the frame after it have to see to it.
    Preferences::SetInt("EnergySaver", 1);
    engine::Application::NotifyPause(true);
    RunFrames(1);

    engine::Folders::SetPersistent(m_folder / "b"); // another player, then the first again
    EXPECT_FALSE(Preferences::Has("EnergySaver"));
    engine::Folders::SetPersistent(m_folder / "a");
    EXPECT_EQ(Preferences::GetInt("SettingsQuality"), 1);
    // Compared exactly, as a float must not lose digits by being stored.
    EXPECT_EQ(Preferences::GetFloat("NewRenderQuality"), 0.8f);
    EXPECT_EQ(Preferences::GetText("CurrentEnvironment"), "BG02");
    // The key holds a number. Asked for as text it gives the fallback and not "1".
    EXPECT_EQ(Preferences::GetText("SettingsQuality", "other kind"), "other kind");
    EXPECT_EQ(Preferences::GetInt("EnergySaver"), 1);
}

TEST_F(Settings, BrokenPreferencesAreSetAside) {
    // The text breaks off before the value, so it can't be parsed.
    engine::WriteFile(m_folder / "b/preferences.json", "{\"CurrentEnvironment\": ");
    engine::Folders::SetPersistent(m_folder / "b");
    Preferences::SetInt("EnergySaver", 1);
    Preferences::Save();
    EXPECT_TRUE(engine::FinishWrites(std::chrono::minutes(1)));
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("The preferences are damaged")));
    EXPECT_THAT(engine::ReadFile(m_folder / "b/preferences.json"), testing::Optional(HasSubstr("EnergySaver")));
    const std::filesystem::directory_iterator files(m_folder / "b");
    // Two files are left: the new preferences and the damaged ones, which were moved aside and not
    // overwritten.
    EXPECT_EQ(std::count_if(begin(files), end(files), [](const auto& file) { return file.is_regular_file(); }), 2);
}

TEST_F(Settings, TermsSpeakTheChosenLanguage) {
    engine::Folders::SetContent(m_folder);
    engine::WriteFile(m_folder / "data/Languages.json",
                      R"([{"name": "English", "code": "en"}, {"name": "Greek", "code": "el"}])");
    engine::WriteFile(m_folder / "texts/English.json",
                      R"({"PLAY": "Play", "GREETING": "Hello <b><FRIEND></b>", "FRIEND": "Bernard", "LOOP": "<LOOP>"})");
    engine::WriteFile(m_folder / "texts/Greek.json", R"({"PLAY": "Παίξε", "FRIEND": "Μπερνάρ"})");
    Translations::Reload();
    EXPECT_EQ(Translations::Get("PLAY"), "Play");
    EXPECT_EQ(Translations::Get("NOTHING"), "NOTHING");
    EXPECT_FALSE(Translations::Has("NOTHING"));
    // A replaced text is searched again, as GREETING contains the term FRIEND. Formatting tags and
    // a single "<" stay as they are, while "<NOTHING>" loses its brackets although it has no
    // translation.
    EXPECT_EQ(Translations::ReplaceTerms("<GREETING>, <i>2 < 3</i> <X> <NOTHING>"),
              "Hello <b>Bernard</b>, <i>2 < 3</i> <X> NOTHING");
    // The term contains itself, so replacing has to stop by itself and leave the term standing.
    EXPECT_EQ(Translations::ReplaceTerms("<LOOP>"), "<LOOP>");

    EXPECT_FALSE(Translations::SetLanguage("Klingon"));
    EXPECT_TRUE(Translations::SetLanguage("Greek"));
    EXPECT_EQ(Translations::GetLanguage().code, "el");
    // Greek has no GREETING, so the English text is taken, but the term inside it is still looked
    // up in Greek.
    EXPECT_EQ(Translations::ReplaceTerms("<PLAY> <GREETING>"), "Παίξε Hello <b>Μπερνάρ</b>");
}

} // namespace
