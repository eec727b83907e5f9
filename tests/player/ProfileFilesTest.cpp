/*
 * Puts the profile's two files on a simulated failing disk and checks which profile is found,
 * whether lost progress is reported and whether the old bytes survive a save. Each row of the main
 * test gives the previous and the latest file a fault, loads and saves while the fault lasts, then
 * loads through a fresh object once the disk is well again. Profiles are told apart by their Name
 * alone, so results compare as plain strings.
 */
#include "player/ProfileFiles.h"
#include "player/DataSaver.h"
#include "player/PlayerProfile.h"
#include "support/FailingDisk.h"
#include "support/PlayerFolder.h"

#include <algorithm>

namespace {

using game::DataSaver;

class ProfileFiles : public test::PlayerFolder {
protected:
    // The faults are provoked on purpose, so an error reported along the way must not fail a test
    // by itself.
    ProfileFiles() { failOnErrors = false; }

    static std::string Pack(const std::string& name) {
        game::PlayerProfile profile;
        profile.Name = name;
        return DataSaver::Pack(DataSaver::Serialise(profile, false));
    }
    // "nobody" means that Load returned no profile at all, which is not the same as a profile
    // whose name is none of those prepared.
    static std::string GetName(const game::ProfileFiles::Found& found) { return found.profile ? found.profile->Name : "nobody"; }
    // Compares whole contents in every folder below m_folder, so a file that was renamed or moved
    // aside still counts as kept, while one written over does not.
    bool IsKept(const std::string& bytes) const {
        const std::filesystem::recursive_directory_iterator files(m_folder);
        return std::any_of(begin(files), end(files), [&](const auto& file) { return engine::ReadFile(file.path()) == bytes; });
    }

    const std::filesystem::path m_previous = engine::GetPreviousFile(m_file);
};

// A game begins while the device fails, saves, and the next one begins after the device has recovered.
TEST_F(ProfileFiles, NothingIsLostWhateverTheDeviceDoes) {
    enum Fault { None, Silent, Falters, Damaged, DamagedAndStuck, AFolder };
    struct Case {
        Fault latest, previous;
        std::string found;
        bool hasLostProgress;
        std::string foundNext;
    };
    for (const Case& each : {
             // The third column is what Load finds during the fault, the fifth what the next game
             // finds. With both files Silent nobody is found and "later" is saved, yet afterwards
             // "latest" wins over it, because it could merely not be read.
             Case{None, None, "latest", false, "later"},
             Case{None, Silent, "latest", false, "later"},
             Case{Falters, None, "latest", false, "later"},
             Case{Silent, None, "previous", true, "later"},
             Case{Silent, Silent, "nobody", true, "latest"}, // not the new player who could not know better
             Case{Silent, Damaged, "", true, "latest"},
             Case{Damaged, None, "previous", true, "later"},
             Case{Damaged, Silent, "", true, "previous"},
             Case{Damaged, Damaged, "", true, "later"},
             Case{DamagedAndStuck, None, "previous", true, "later"},
             Case{DamagedAndStuck, DamagedAndStuck, "", true, "later"},
             Case{AFolder, None, "previous", true, "later"},
             Case{None, AFolder, "latest", false, "later"},
         }) {
        SCOPED_TRACE(testing::Message() << each.latest << " and " << each.previous);
        // Files left by the row before could be loaded, or could satisfy IsKept by mistake.
        std::filesystem::remove_all(m_folder);
        std::vector<std::string> contents;
        {
            test::FailingDisk disk;
            const auto prepare = [&](const std::filesystem::path& file, Fault fault, const std::string& name) {
                if (fault == AFolder) {
                    // A directory with something in it can't be deleted by a plain remove, so the
                    // path stays blocked.
                    std::filesystem::create_directories(file / "inside");
                    return;
                }
                contents.push_back(Pack(name));
                // The shortened bytes are also what IsKept looks for later: even a damaged file
                // has to be kept.
                if (fault == Damaged || fault == DamagedAndStuck)
                    contents.back().resize(contents.back().size() / 2);
                engine::WriteFile(file, contents.back());
                // The latest file is prepared last, so its value is the one that Load meets.
                disk.silence = fault == Falters ? 5000 : 0;
                if (fault == Silent)
                    disk.unreadable.insert(file);
                if (fault == DamagedAndStuck)
                    disk.stuck.insert(file);
            };
            prepare(m_previous, each.previous, "previous");
            prepare(m_file, each.latest, "latest");

            game::ProfileFiles files;
            const game::ProfileFiles::Found found = files.Load();
            EXPECT_EQ(GetName(found), each.found);
            EXPECT_EQ(found.hasLostProgress, each.hasLostProgress);
            EXPECT_TRUE(files.Save(Pack("later")));
            // IsKept has to read the files again. Stuck files stay stuck until the disk goes out
            // of scope, before the last Load.
            disk.unreadable.clear();
            if (each.hasLostProgress)
                for (const std::string& bytes : contents)
                    EXPECT_TRUE(IsKept(bytes));
        }
        EXPECT_EQ(GetName(game::ProfileFiles().Load()), each.foundNext);
    }
}

TEST_F(ProfileFiles, WithoutAPlaceLeftNothingIsWrittenOver) {
    test::FailingDisk disk;
    // The empty suffix is m_file itself. With these four names unreadable, Save has to refuse
    // instead of choosing one of them.
    for (const char* name : {".3", ".2", "", ".new"})
        disk.unreadable.insert(m_file.string() + name);
    game::ProfileFiles files;
    EXPECT_FALSE(files.Load().profile);
    EXPECT_FALSE(files.Save("bytes"));
}

} // namespace
