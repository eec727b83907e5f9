/*
 * Makes sure that the game's data can be read on Android, and clears out data files that are no
 * longer used. The check is a routine that looks for a marker file, asks for permissions, has the
 * store fetch the data and then looks again. The cleaning compares file names with the paths the
 * store gives.
 */
#include "services/AndroidUtility.h"

#include "engine/core/Log.h"
#include "engine/text/Letters.h"
#include "services/AndroidFunctionCaller.h"

#include <fmt/format.h>

namespace game {

namespace {

// Lies at the top of the game's data.
constexpr const char* kMarkerFile = "ContentMarker.txt";
constexpr const char* kRead = "android.permission.READ_EXTERNAL_STORAGE";

// A failed call and a result that is no number both give -1, so both count as missing; a marker of
// size 0 still counts as found.
bool HasMarker(const std::string& method) {
    return AndroidFunctionCaller("com.brixo.custom.CopyAsset").Call(method, {kCurrentActivity, kMarkerFile}, -1).GetInteger(-1) >=
           0;
}

// The text is taken by value because the routine goes on after its caller's temporary string is
// gone.
engine::Routine AskFor(std::string permission) {
    if (AndroidPlatform::Get().HasPermission(permission))
        co_return;
    engine::Log("CheckOBB: requesting " + permission);
    co_yield engine::Wait(AndroidPlatform::Get().RequestPermissions({permission}));
    // The player may have refused, so the wait goes on until the permission is really there.
    while (!AndroidPlatform::Get().HasPermission(permission))
        co_yield engine::NextFrame();
}

std::string GetComparableName(const std::filesystem::path& file) {
    return engine::ToSmallLetters(file.filename().string());
}

} // namespace

engine::Routine AndroidUtility::CheckOBB() {
    while (AndroidPlatform::Get().IsPresent()) {
        if (HasMarker("GetSizeAPK")) {
            engine::Log("CheckOBB: assets are in the .apk");
            co_return;
        }
        if (HasMarker("GetSizeOBB")) {
            engine::Log("CheckOBB: assets are in the .obb");
            co_return;
        }
        if (!AndroidPlatform::Get().HasPermission(kRead)) {
            co_yield AskFor(kRead);
            continue; // it may have been there all the time
        }
        // Ends at once when the permission is already held, so later rounds don't ask again.
        co_yield AskFor("android.permission.WRITE_EXTERNAL_STORAGE");
        engine::Log("CheckOBB: fetching obb...");
        ExpansionFileDownloader::Get().FetchOBB();
        // Gives the frame back before the next look; without it the loop would hold up the game.
        co_yield engine::NextFrame();
    }
}

int AndroidUtility::DeleteLegacyOBB() {
    ExpansionFileDownloader& store = ExpansionFileDownloader::Get();
    const std::filesystem::path folder = store.GetExpansionFilePath(), main = store.GetMainOBBPath();
    std::error_code problem;
    if (main.empty() || !std::filesystem::exists(main, problem))
        return -1;
    engine::Log(fmt::format("DeleteLegacyOBB - Checking diectory {} for legacy files.", folder.string()));
    std::vector<std::filesystem::path> legacy;
    // Files are only collected here, so the folder doesn't change while it is being listed.
    for (std::filesystem::directory_iterator file(folder, problem), end; !problem && file != end; file.increment(problem)) {
        const std::string name = GetComparableName(*file);
        const bool isMain = name == GetComparableName(main), isPatch = name == GetComparableName(store.GetPatchOBBPath());
        if (isMain || isPatch)
            engine::Log(
                fmt::format("DeleteLegacyOBB - Keeping {} '{}'", isMain ? "main" : "patch", file->path().filename().string()));
        else if (file->is_regular_file(problem))
            legacy.push_back(*file);
    }
    // Nothing has been deleted yet, so a listing that breaks off costs no file.
    if (problem) {
        engine::LogError(fmt::format("DeleteLegacyOBB - failed reading directory '{}', {}", folder.string(), problem.message()));
        return -1;
    }
    int deleted = 0;
    for (const std::filesystem::path& file : legacy) {
        engine::Log(fmt::format("DeleteLegacyOBB - deleting '{}'", file.string()));
        if (std::filesystem::remove(file, problem))
            ++deleted;
        else
            engine::LogError(
                fmt::format("DeleteLegacyObb - failed deleting file '{}', {}", file.filename().string(), problem.message()));
    }
    return deleted;
}

} // namespace game
