/*
 * Follows a profile from memory to disk or server and back, layer by layer: encryption and
 * compression against fixed bytes, then whole saves through DataSaver. The later tests damage
 * files, fill the disk or kill the process in mid-save, and check that a usable profile and a log
 * line remain. Saving and loading are jobs, so a test has to let the saver finish before it reads
 * a result. The helpers make a new saver for each step, so that what is loaded really comes from
 * the file.
 */
#include "player/DataSaver.h"
#include "player/PlayerProfile.h"
#include "saves/Base64.h"
#include "saves/DataCompressor.h"
#include "saves/DataEncrypter.h"
#include "saves/XmlReader.h"
#include "support/FailingDisk.h"
#include "support/PlayerFolder.h"

#include <csignal>
#include <gmock/gmock.h>
#include <sys/wait.h>

using game::DataSaver;
using game::PlayerProfile;
using game::XmlDocReader;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

// Takes two digits for each byte, so the text needs an even length.
std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

// The expected bytes come from other implementations.
TEST(DataEncrypter, AgreesWithOthers) {
    constexpr game::DataEncrypter::Key key{0x00112233, 0x44556677, 0x8899aabb, 0xccddeeff};
    struct Case {
        game::DataEncrypter::Key key;
        std::string plain, encrypted;
    };
    // The text of 21 letters becomes 24 bytes, as the encrypter fills up to whole words. Three
    // letters are too short for it and stay as they are.
    const Case cases[] = {
        {{}, std::string(8, '\0'), FromHex("053704ab575d8c80")},
        {key, "12345678", FromHex("9b70107fb3671652")},
        {key, "Opera cake, 7 layers.", FromHex("56c9f87c9cd6cf128d7c6fc256efb092e8e668a288a2d1c1")},
        {key, "abc", "abc"},
    };
    for (const Case& each : cases) {
        const game::DataEncrypter encrypter(each.key);
        std::string bytes = each.plain;
        encrypter.Encrypt(bytes);
        EXPECT_EQ(bytes, each.encrypted);
        encrypter.Decrypt(bytes);
        // Decrypting leaves the filling in place, so the result may be longer than the text and
        // just its beginning is compared.
        EXPECT_THAT(bytes, StartsWith(each.plain));
    }
}

TEST(DataCompressor, AgreesWithOthers) {
    constexpr std::string_view text = "<PlayerProfile>\n  <Name type=\"string\">Zoë</Name>\n</PlayerProfile>\n";
    const std::string packed =
        FromHex("1f8b0800000000000003b309c849ac4c2d0a28ca4fcbcc49b5e35250b0f14bcc4d5528a92c48b5552a2e29cacc4b57b28bca"
                "3fbcda461f2461c765a38fa605003b74c37543000000");
    EXPECT_EQ(game::Decompress(game::Compress(text), 1000), text);
    // Zeros after the end of the packed data are what the encrypter's filling leaves behind, and
    // unpacking has to overlook them.
    EXPECT_EQ(game::Decompress(packed + std::string(3, '\0'), 1000), text);
    // The second argument limits the unpacked size. One byte less than the text needs gives no
    // result rather than a shortened text.
    EXPECT_FALSE(game::Decompress(packed, text.size() - 1));
    EXPECT_FALSE(game::Decompress(packed.substr(0, packed.size() - 1), 1000));
    EXPECT_FALSE(game::Decompress("no gzip", 1000));
    EXPECT_FALSE(game::Decompress("", 1000));
}

class Profiles : public test::PlayerFolder {
protected:
    template <class Job>
    static auto Finish(DataSaver& saver, std::shared_ptr<Job> job) {
        EXPECT_TRUE(saver.FinishSaves() && job->IsDone());
        return job;
    }
    // Null when there is no file.
    static std::shared_ptr<PlayerProfile> Load() {
        DataSaver saver;
        return Finish(saver, saver.LoadPlayerProfile())->GetProfile();
    }
    static bool Save(const std::string& name) {
        DataSaver saver;
        PlayerProfile profile;
        profile.Name = name;
        profile.IsFemale = false;
        return Finish(saver, saver.SavePlayerProfile(profile, false))->HasSucceeded();
    }
};

TEST_F(Profiles, ComeBackFromTheFile) {
    EXPECT_FALSE(Load());
    EXPECT_TRUE(Save("Zoë"));
    const auto profile = Load();
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->Name, "Zoë");
    EXPECT_FALSE(profile->IsFemale);
    const std::string bytes = engine::ReadFile(m_file).value();
    EXPECT_EQ(bytes.size() % 4, 0u);
    // Packing what was unpacked gives the same bytes again, so no layer adds anything that changes
    // from one run to the next.
    EXPECT_EQ(DataSaver::Pack(DataSaver::Unpack(bytes).value()), bytes);
}

// The log of somebody who has danced for years without the backend is that long.
TEST_F(Profiles, AreReadHoweverMuchTheyHold) {
    // One letter more than the reader allows in a text from a server. The player's own file has to
    // be read all the same.
    const std::string much(XmlDocReader::kLongestText + 1, 'x');
    EXPECT_TRUE(Save(much));
    const auto profile = Load();
    ASSERT_TRUE(profile);
    // Compares inside EXPECT_TRUE, so that a failure prints the length and not the whole text.
    EXPECT_TRUE(profile->Name == much) << profile->Name.size() << " letters";
    EXPECT_FALSE(DataSaver::Read(engine::ReadFile(m_file).value(), true).problem.empty()) << "servers send no such thing";
}

TEST_F(Profiles, TheCopyForTheServerLacksWhatStaysHere) {
    DataSaver saver;
    PlayerProfile profile;
    profile.Name = "Zoë";
    profile.AppVersion = "1.9.1";
    // With true the bytes stay in the job and no file is written. The name is missing from them,
    // so it comes back empty, while the version survives.
    const std::string bytes = Finish(saver, saver.SavePlayerProfile(profile, true))->GetBytes();
    EXPECT_THAT(DataSaver::Unpack(bytes).value(), Not(HasSubstr("Name")));
    EXPECT_FALSE(std::filesystem::exists(m_file));
    const auto loaded = Finish(saver, saver.LoadPlayerProfileFromBase64Data(game::EncodeBase64(bytes)))->GetProfile();
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->Name, "");
    EXPECT_EQ(loaded->AppVersion, "1.9.1");
    EXPECT_FALSE(Finish(saver, saver.LoadPlayerProfileFromBase64Data("no base64!"))->GetProfile());
    // Cuts off the first four bytes, so the length is still a multiple of four and the damage has
    // to be noticed in the contents.
    EXPECT_FALSE(Finish(saver, saver.LoadPlayerProfileFromBase64Data(game::EncodeBase64(bytes.substr(4))))->GetProfile());
    // The whole log has to match, so the two refusals above may leave one line between them.
    EXPECT_THAT(TakeLog(), ElementsAre(StartsWith("error: Can't use the profile of the server: ")));
}

TEST_F(Profiles, UnreadableFilesAreKeptAndTheOneBeforeIsUsed) {
    // The second save turns the first into the previous file, which is the one that each damaged
    // file below has to fall back on.
    EXPECT_TRUE(Save("old"));
    EXPECT_TRUE(Save("new"));
    const std::string good = engine::ReadFile(m_file).value();
    // 100 << 20 blanks, about 105 million bytes, pack into very little. Unpacking has to stop at
    // its limit instead of filling the memory.
    const std::string bomb = DataSaver::Pack(std::string(100 << 20, ' '));
    int number = 0;
    for (const std::string& bad : {std::string(), std::string("abc"), good.substr(0, good.size() / 2), std::string(1000, 'x'),
                                   bomb, DataSaver::Pack("<PlayerProfile>")}) {
        engine::WriteFile(m_file, bad);
        const auto profile = Load();
        ASSERT_TRUE(profile);
        EXPECT_EQ(profile->Name, "old");
        // Each bad file is put aside under the next number, from 1 to 6, with its bytes untouched,
        // so none replaces an earlier one.
        const std::string aside = "PlayerProfile.dat.bak-" + std::to_string(++number);
        EXPECT_EQ(engine::ReadFile(m_folder / aside), bad);
        EXPECT_THAT(TakeLog(), ElementsAre(AllOf(StartsWith("error: Can't use " + m_file.string() + ": "), HasSubstr(aside))));
    }
    // Now the previous file is unusable as well. The player gets a new profile without a name, not
    // null as in an empty folder, and one line in the log.
    engine::WriteFile(engine::GetPreviousFile(m_file), "abc");
    const auto profile = Load();
    ASSERT_TRUE(profile);
    EXPECT_EQ(profile->Name, "");
    EXPECT_EQ(TakeLog().size(), 1u);
}

TEST_F(Profiles, AFailedSaveIsKnown) {
    test::FailingDisk disk;
    disk.isFull = true;
    EXPECT_FALSE(Save("Zoë"));
    EXPECT_EQ(TakeLog().size(), 1u);
}

// A child process saves without end and is killed at some point. Each save has a counter and a
// name of 1000 letters for each count, so a file mixed from two saves would show a length that
// doesn't fit.
TEST_F(Profiles, SurviveTheDeathOfTheGame) {
    for (int round = 0; round < 5; ++round) {
        int saved[2];
        ASSERT_EQ(::pipe(saved), 0);
        const pid_t child = ::fork();
        if (child == 0) {
            DataSaver saver;
            PlayerProfile profile;
            for (profile.IAPCount = 1; true; ++profile.IAPCount) {
                profile.Name.assign(size_t(profile.IAPCount) * 1000, 'n');
                const auto job = saver.SavePlayerProfile(profile, false);
                saver.FinishSaves();
                // Sends one byte, the zero that ends the empty text, after the save is finished.
                // The parent can then count completed saves.
                static_cast<void>(::write(saved[1], "", 1));
            }
        }
        char signal;
        // Waits for round + 1 saves, so in round 2 the counter in the file is at least 3. The kill
        // then falls wherever the child happens to be in a later save.
        for (int i = 0; i <= round; ++i)
            ASSERT_EQ(::read(saved[0], &signal, 1), 1);
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        ::close(saved[0]);
        ::close(saved[1]);
        // The child has been waited for, so nobody writes to the folder any more while the profile
        // is read.
        const auto profile = Load();
        ASSERT_TRUE(profile);
        EXPECT_GT(profile->IAPCount, round);
        EXPECT_EQ(profile->Name.size(), size_t(profile->IAPCount) * 1000);
    }
}

} // namespace
