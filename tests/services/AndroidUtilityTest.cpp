/*
 * Checks how the game gets hold of its large data files on Android: waiting for permission,
 * fetching what is missing and clearing out old copies. A phone and a store made of plain fields
 * stand in for the platform, and the tests change those fields while the check runs as a routine,
 * frame by frame. The check ends once the phone reports a size for the data.
 */
#include "services/AndroidUtility.h"

#include "engine/core/Component.h"
#include "engine/data/Files.h"
#include "services/AndroidFunctionCaller.h"
#include "support/PlayerFolder.h"

#include <gmock/gmock.h>
#include <set>

using game::AndroidUtility;
using testing::UnorderedElementsAre;

namespace {

// Does nothing itself; a routine needs a component to run on.
class Host final : public engine::Component {
public:
    static void Describe(engine::Describer<Host>& type) { type.Base<Component>(); }
};

class Phone final : public game::AndroidPlatform {
public:
    bool IsPresent() override { return true; }
    engine::Json Call(const std::string&, int, const std::string& method, const std::vector<engine::Json>&) override {
        // The size of the APK can be had without a permission, other places need the right to
        // read. With place "GetSizeOBB" and nothing granted the answer is -1, and with the right
        // it is 12.
        const bool canRead = method == "GetSizeAPK" || HasPermission("android.permission.READ_EXTERNAL_STORAGE");
        return method == place && canRead ? 12 : -1;
    }
    bool HasPermission(const std::string& permission) override { return granted.contains(permission); }

    std::string place; // where the data lies
    std::set<std::string> granted;
};

class Store final : public game::ExpansionFileDownloader {
public:
    std::filesystem::path GetExpansionFilePath() override { return folder; }
    std::filesystem::path GetMainOBBPath() override { return main; }
    std::filesystem::path GetPatchOBBPath() override { return folder / "patch.12.obb"; }
    // Counts and brings no file, so a test has to set the phone's place itself to let a fetch
    // succeed.
    void FetchOBB() override { ++fetches; }

    std::filesystem::path folder, main;
    int fetches = 0;
};

class AndroidUtilityTest : public test::PlayerFolder {
protected:
    // The base has made the folder by now, and the phone and the store are built before this body
    // runs, so their addresses can be handed out.
    AndroidUtilityTest() {
        game::AndroidPlatform::Set(&phone);
        game::ExpansionFileDownloader::Set(&store);
        store.folder = m_folder / "obb";
        std::filesystem::create_directories(store.folder);
    }
    ~AndroidUtilityTest() override {
        game::AndroidPlatform::Set(nullptr);
        game::ExpansionFileDownloader::Set(nullptr);
    }

    Phone phone;
    Store store;
};

TEST_F(AndroidUtilityTest, FetchesTheDataOnceThePlayerAllowsIt) {
    auto& host = engine::SceneObject::Create("host").AddComponent<Host>();
    const engine::RoutineHandle check = host.StartRoutine(AndroidUtility::CheckOBB());
    RunFrames(3);
    // Without permission the check waits and fetches nothing.
    EXPECT_EQ(store.fetches, 0);
    phone.granted = {"android.permission.READ_EXTERNAL_STORAGE", "android.permission.WRITE_EXTERNAL_STORAGE"};
    RunFrames(3);
    EXPECT_GT(store.fetches, 0);
    // Fetching has begun, but the phone still finds no data, so the check has to go on.
    EXPECT_TRUE(check.IsRunning());
    phone.place = "GetSizeOBB";
    RunFrames(2);
    EXPECT_FALSE(check.IsRunning());
}

TEST_F(AndroidUtilityTest, FindsWhatItMayReadWithoutFetchingIt) {
    phone.place = "GetSizeOBB";
    auto& host = engine::SceneObject::Create("host").AddComponent<Host>();
    const engine::RoutineHandle check = host.StartRoutine(AndroidUtility::CheckOBB());
    RunFrames(3);
    // The data lies there from the start, but can't be seen without the right to read. The check
    // has to wait for that right, not take the data for missing and fetch it.
    EXPECT_TRUE(check.IsRunning());
    phone.granted = {"android.permission.READ_EXTERNAL_STORAGE"};
    RunFrames(3);
    EXPECT_FALSE(check.IsRunning());
    EXPECT_EQ(store.fetches, 0);
}

TEST_F(AndroidUtilityTest, DataOfEarlierVersionsGoesAndNothingElse) {
    // Two current files in unusual case and two of an earlier version.
    for (const char* const name : {"MAIN.12.obb", "patch.12.OBB", "main.11.obb", "patch.11.obb"})
        engine::WriteFile(store.folder / name, "data");
    EXPECT_EQ(AndroidUtility::DeleteLegacyOBB(), -1) << "nobody knows which one is in use";
    store.main = store.folder / "main.12.obb";
    // The store names "main.12.obb" and the folder has "MAIN.12.obb", which is another file where
    // case counts. Nothing may be deleted on such a guess; the count of 2 further down shows that
    // nothing was.
    EXPECT_EQ(AndroidUtility::DeleteLegacyOBB(), -1) << "it isn't there";
    store.main = store.folder / "MAIN.12.obb";
    // The result is the number of files deleted. The patch stays although the store spells its
    // ending in lower case.
    EXPECT_EQ(AndroidUtility::DeleteLegacyOBB(), 2);
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(store.folder))
        names.push_back(file.path().filename());
    EXPECT_THAT(names, UnorderedElementsAre("MAIN.12.obb", "patch.12.OBB"));
}

} // namespace
