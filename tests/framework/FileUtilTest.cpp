/*
 * Checks file reading on a local file and on an address, each with fixed contents. The fixture
 * writes the file into the player's folder and takes the place of the HTTP transport, so requests
 * end in its own Send. One table then runs text and size lookups over disk and address alike. The
 * name helpers work on the path's text alone and need no fixture.
 */
#include "framework/FileUtil.h"
#include "engine/net/Http.h"
#include "support/PlayerFolder.h"

#include <array>
#include <gtest/gtest.h>

using game::FileUtil;

namespace {

// One file on the net, and one on the disk.
class FileUtilTest : public test::PlayerFolder, public engine::HttpTransport {
protected:
    FileUtilTest() {
        engine::SetHttpTransport(this);
        engine::WriteFile(m_file, "on the disk");
    }
    // The transport is a pointer to this fixture, so it has to be unset before the fixture is
    // gone.
    ~FileUtilTest() override { engine::SetHttpTransport(nullptr); }
    void Send(std::shared_ptr<engine::HttpOperation> operation) override {
        const engine::HttpRequest& request = operation->GetRequest();
        // The 404 comes with a body and a length, so error text taken for the file would show as
        // "what?" or as size 5.
        if (request.url != "https://host/file")
            return operation->Finish({.status = 404, .headers = {{"Content-Length", "5"}}, .body = "what?"});
        // A HEAD answer has no body, so the size can come only from Content-Length: 10, the length
        // of "on the net".
        operation->Finish(
            {.status = 200, .headers = {{"Content-Length", "10"}}, .body = request.method == "HEAD" ? "" : "on the net"});
    }
    const std::filesystem::path m_file = m_folder / "file";
};

TEST_F(FileUtilTest, ReadsFilesAndAddresses) {
    const struct {
        std::filesystem::path location;
        std::optional<std::string> text;
    } cases[] = {{m_file, "on the disk"}, {"no such file", {}}, {"https://host/file", "on the net"}, {"https://host/other", {}}};
    for (const auto& [location, text] : cases) {
        EXPECT_EQ(FileUtil::ReadTextFile(location), text) << location;
        EXPECT_EQ(FileUtil::GetFileSize(location), text ? int64_t(text->size()) : -1) << location;
    }
    std::string word;
    *FileUtil::OpenRead(m_file) >> word;
    EXPECT_EQ(word, "on");
    EXPECT_EQ(FileUtil::OpenRead("no such file"), nullptr);
    EXPECT_EQ(FileUtil::OpenRead("https://host/file"), nullptr);
}

TEST(FileNames, LoseTheirFolderAndTheirLastExtension) {
    // Both kinds of slash end a folder. A dot in a folder's name starts no extension ("a.b/c"
    // gives "c" twice), and a path that ends in a slash has an empty name.
    const std::array<const char*, 3> cases[] = {{"a/b.c/d.tar.gz", "d.tar.gz", "d.tar"},
                                                {"a/b\\c.json", "c.json", "c"},
                                                {"a.b/c", "c", "c"},
                                                {"a.b\\c/", "", ""},
                                                {"plain", "plain", "plain"}};
    for (const auto& [path, name, bareName] : cases) {
        EXPECT_EQ(FileUtil::StripFilePath(path), name) << path;
        EXPECT_EQ(FileUtil::StripFilePathAndExtension(path), bareName);
    }
}

} // namespace
