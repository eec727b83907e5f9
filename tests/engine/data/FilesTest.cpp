/*
 * Tests that writing, reading and setting aside files keeps content whole when a step fails. The
 * first test puts a disk in memory under the engine and cuts the power at each step of a write,
 * then looks at what a restart would find. The others work on real files below the temporary path,
 * two of them with a disk that fails on demand. A Disk lives on the stack of its test, so the
 * fixture takes it away from the engine at the end.
 */
#include "engine/data/Files.h"
#include "engine/data/FileOperations.h"
#include "support/FailingDisk.h"
#include "support/TestGame.h"

#include <cerrno>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <map>
#include <unistd.h>

using testing::AnyOf;

namespace {

using Path = std::filesystem::path;

// A folder in memory. It knows what reached the device and what a loss of power may still take back.
class Disk final : public engine::FileOperations {
public:
    struct File {
        std::string bytes;
        std::string flushed;
    };
    using Names = std::map<Path, std::shared_ptr<File>>;

    // Returns 2 for a folder and 1 for a file, which is how Flush tells them apart. A file is
    // emptied in place, and names and flushedNames may share it, so writing straight over a save
    // would take the old bytes from both.
    int Open(const Path& path, int flags) override {
        if (!Step())
            return -1;
        if (!(flags & O_DIRECTORY)) {
            std::shared_ptr<File>& file = names[path];
            if (!file)
                file = std::make_shared<File>();
            file->bytes.clear();
            m_open = file;
        }
        return flags & O_DIRECTORY ? 2 : 1;
    }
    ssize_t Read(int, void*, size_t) override { return -1; }
    ssize_t Write(int, const void* bytes, size_t count) override {
        if (!Step())
            return -1;
        // A write may take less than it was given, so the caller has to loop. The 11 bytes of "new
        // content" go in as 4, 4 and 3, which also adds places to cut.
        const size_t written = std::min<size_t>(count, 4);
        m_open->bytes.append(static_cast<const char*>(bytes), written);
        return ssize_t(written);
    }
    int Flush(int file) override {
        if (!Step())
            return -1;
        // Flushing a file secures its bytes but not its name. A new or renamed entry survives only
        // once the folder is flushed as well.
        if (file == 1)
            m_open->flushed = m_open->bytes;
        else
            flushedNames = names;
        return 0;
    }
    int Close(int) override { return Step() ? 0 : -1; }
    int Rename(const Path& from, const Path& to) override {
        if (!Step())
            return -1;
        if (!names.contains(from)) {
            errno = ENOENT;
            return -1;
        }
        names[to] = names[from];
        names.erase(from);
        return 0;
    }

    int Remove(const Path& path) override { return Step() && names.erase(path) ? 0 : -1; }

    // What the next start finds in the file, or in the one before it when there is none.
    static std::string Read(const Names& names, bool dataWasLost) {
        // The previous file counts only when the save has no entry. A save that exists but lost
        // its bytes is returned as it is, so it fails the test.
        for (const Path& path : {Path("save"), engine::GetPreviousFile("save")})
            if (const auto found = names.find(path); found != names.end())
                return dataWasLost ? found->second->flushed : found->second->bytes;
        return "nothing";
    }

    Names names, flushedNames;
    int stepsLeft = 1000;

private:
    // Spends one step. Once the budget is gone, this call and those after it fail: with 2 steps
    // left, two calls pass and the third fails.
    bool Step() {
        errno = EIO;
        return stepsLeft-- > 0;
    }
    std::shared_ptr<File> m_open;
};

class Files : public test::Game {
protected:
    Files() { failOnErrors = false; }
    ~Files() override { engine::SetFileOperations(nullptr); }
};

TEST_F(Files, ACutAtAnyStepLeavesTheOldOrTheNewContent) {
    for (const auto write : {&engine::WriteFile, &engine::WriteFileKeepingPrevious}) {
        int steps = 0;
        // The budget grows by one until the write succeeds. Success with n steps leaves the
        // counter at n + 1, so the check after the loop asks for at least nine steps and would
        // notice a write that bypasses the disk.
        for (bool written = false; !written; ++steps) {
            Disk disk;
            engine::SetFileOperations(&disk);
            // The budget is still 1000, so both writes finish. After them "first" is outdated and
            // must not turn up again.
            ASSERT_TRUE(write("save", "first") && write("save", "old content"));
            disk.stepsLeft = steps;
            written = write("save", "new content");
            // Names and bytes can be lost independently, which makes four cases. A write that
            // reported success has to show the new content in all four, a cut one may show either.
            for (const bool namesWereLost : {false, true})
                for (const bool dataWasLost : {false, true})
                    EXPECT_THAT(Disk::Read(namesWereLost ? disk.flushedNames : disk.names, dataWasLost),
                                AnyOf("new content", written ? "new content" : "old content"))
                        << "cut after " << steps << " steps";
        }
        EXPECT_GT(steps, 9);
    }
}

TEST_F(Files, ThePreviousAndTheUnreadableStayBeside) {
    const Path folder = std::filesystem::temp_directory_path() / ("files" + std::to_string(::getpid()));
    const Path file = folder / "inner" / "save";
    EXPECT_TRUE(engine::WriteFileKeepingPrevious(file, "1"));
    EXPECT_TRUE(engine::WriteFileKeepingPrevious(file, "2"));
    EXPECT_EQ(engine::ReadFile(engine::GetPreviousFile(file)), "1");
    // A second file set aside needs another path, or it would replace the first. With no file left
    // to move, the path is empty.
    const Path first = engine::SetFileAside(file);
    EXPECT_EQ(engine::ReadFile(first), "2");
    EXPECT_TRUE(engine::WriteFile(file, "3"));
    EXPECT_NE(engine::SetFileAside(file), first);
    EXPECT_EQ(engine::ReadFile(first), "2");
    EXPECT_EQ(engine::SetFileAside(file), Path());
    // The target is a folder, so the write has to fail, and without leaving its temporary file
    // behind.
    EXPECT_FALSE(engine::WriteFile(folder / "inner", "a folder is in the way"));
    EXPECT_FALSE(engine::WriteFile(first / "save", "a file is in the way"));
    EXPECT_FALSE(std::filesystem::exists(folder / "inner.tmp"));

    const Path other = folder / "other";
    // Folders with something in them can't be replaced by a plain rename or delete. They block the
    // temporary and the previous name, yet both writes must reach the file.
    for (const Path& inTheWay : {Path(other.string() + ".tmp"), engine::GetPreviousFile(other)})
        std::filesystem::create_directories(inTheWay / "x");
    EXPECT_TRUE(engine::WriteFileKeepingPrevious(other, "1"));
    EXPECT_TRUE(engine::WriteFileKeepingPrevious(other, "2"));
    EXPECT_EQ(engine::ReadFile(other), "2");
    std::filesystem::remove_all(folder);
}

TEST_F(Files, AreReadToTheirEndOrNotAtAll) {
    using Outcome = engine::FileContent::Outcome;
    const Path file = std::filesystem::temp_directory_path() / ("file" + std::to_string(::getpid()));
    const std::string bytes(100'000, 'x');
    ASSERT_TRUE(engine::WriteFile(file, bytes));
    EXPECT_EQ(engine::ReadFile(file), bytes);
    EXPECT_EQ(engine::TryReadFile(file, 70'000).bytes.size(), 70'000u);
    EXPECT_EQ(engine::TryReadFile(file.string() + "-").outcome, Outcome::Missing);
    // A folder exists but has no content to read. That is Unknown and not Missing, so a caller
    // won't take it for absent.
    EXPECT_EQ(engine::TryReadFile(file.parent_path()).outcome, Outcome::Unknown);
    test::FailingDisk disk;
    disk.failingReads = 1;
    EXPECT_FALSE(engine::ReadFile(file));
    disk.unreadable.insert(file);
    EXPECT_EQ(engine::TryReadFile(file).outcome, Outcome::Unknown);
    std::filesystem::remove(file);
}

TEST_F(Files, AreWrittenLaterInTheirLatestForm) {
    const Path file = std::filesystem::temp_directory_path() / ("later" + std::to_string(::getpid()));
    test::FailingDisk disk;
    disk.isFull = true;
    engine::WriteFileLater(file, "old");
    // FinishWrites returns true although the full disk took nothing. The content is kept, and a
    // later write to another path brings it to the disk too.
    EXPECT_TRUE(engine::FinishWrites(std::chrono::minutes(1)));
    EXPECT_FALSE(engine::ReadFile(file));
    disk.isFull = false;
    engine::WriteFileLater(file.string() + "2", "other");
    EXPECT_TRUE(engine::FinishWrites(std::chrono::minutes(1)));
    EXPECT_EQ(engine::ReadFile(file), "old");
    // Of the twenty texts only the last has to be in the file at the end.
    for (int i = 0; i < 20; ++i)
        engine::WriteFileLater(file, std::to_string(i));
    EXPECT_TRUE(engine::FinishWrites(std::chrono::minutes(1)));
    EXPECT_EQ(engine::ReadFile(file), "19");
    std::filesystem::remove(file);
    std::filesystem::remove(file.string() + "2");
}

} // namespace
