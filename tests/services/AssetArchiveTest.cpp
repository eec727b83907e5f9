/*
 * Checks reading assets out of zip archives and splitting the text that names an asset. A file is
 * damaged on purpose to see that its content is refused and not handed out altered.
 */
#include "services/AssetArchive.h"
#include "engine/data/Files.h"
#include "services/AssetBundleItemManager.h"
#include "support/PlayerFolder.h"

#include <zip.h>

namespace {

class AssetArchiveTest : public test::PlayerFolder {};

TEST_F(AssetArchiveTest, ADamagedFileIsNone) {
    const std::filesystem::path file = m_folder / "a.assetbundle";
    constexpr std::string_view dress = "red silk";
    zip_t* const zip = zip_open(file.c_str(), ZIP_CREATE, nullptr);
    // The last 0 of the source leaves the buffer with the caller, so the text has to live until
    // zip_close, which reads it.
    const auto index = zip_file_add(zip, "dress", zip_source_buffer(zip, dress.data(), dress.size(), 0), 0);
    // Stored without compression, so that the word can be found and changed in the raw bytes
    // below.
    zip_set_file_compression(zip, zip_uint64_t(index), ZIP_CM_STORE, 0);
    ASSERT_EQ(zip_close(zip), 0);
    EXPECT_EQ(game::AssetArchive::Open(file)->Read("dress"), dress);
    EXPECT_EQ(game::AssetArchive::Open(file)->Read("hat"), std::nullopt);

    std::string bytes = engine::ReadFile(file).value();
    // "silk" becomes "milk": the length stays the same and just the checksum tells.
    bytes[bytes.find("silk")] = 'm';
    engine::WriteFile(file, bytes);
    EXPECT_EQ(game::AssetArchive::Open(file)->Read("dress"), std::nullopt);
}

TEST(AssetDefinition, NamesAnArchiveAndAnAsset) {
    const struct {
        const char* text;
        const char* bundleName;
        const char* assetName;
    } cases[] = {{"meshes:hat", "meshes", "hat"}, {":meshes::hat:red", "meshes", "hat"}, {"::meshes:", "", ""}, {"", "", ""}};
    for (const auto& each : cases) {
        const game::AssetDefinition asset = game::GetAssetDefinitionFromString(each.text);
        EXPECT_EQ(asset.bundleName, each.bundleName) << each.text;
        EXPECT_EQ(asset.assetName, each.assetName) << each.text;
    }
}

} // namespace
