// What an update has to do, file by file, and how far it has got.
#pragma once
#include "services/content/GameUpdaterManifest.h"

#include <algorithm>
#include <atomic>

namespace game {

enum class EFileUpdateState { ToDownload, ToDuplicate, Downloaded, ToDelete };

struct FileToUpdate {
    EFileUpdateState state;
    GameUpdaterManifestData::File file; // the server's; the local one for a file to delete
    std::string duplicateOf{};          // the file of this update with the same content: "Economy/diary/day_1.json"
};

// Of one bundle.
struct FilesToUpdate {
    GameUpdaterManifest ServerManifest;
    std::vector<FileToUpdate> Files;
};

enum class EGameUpdaterResult { InProgress, Failed, Succeeded };

struct GameUpdaterDownloadStatus {
    EGameUpdaterResult Result = EGameUpdaterResult::InProgress;
    int TotalNumFilesToDownload = 0;
    int64_t TotalSizeToDownload = 0; // in bytes
    int TotalNumFilesDownloaded = 0;
    int64_t TotalDownloadedSize = 0; // with what has come of the files on their way

    float GetProgress() const {
        return TotalSizeToDownload > 0 ? std::min(float(double(TotalDownloadedSize) / double(TotalSizeToDownload)), 1.0f) : 0;
    }
};

// Any thread may look how far it is.
struct GameUpdaterApplyStatus {
    EGameUpdaterResult Result = EGameUpdaterResult::InProgress;
    int TotalNumFilesToApply = 0;
    std::atomic<int> TotalNumFilesApplied = 0;

    float GetProgress() const { return TotalNumFilesToApply > 0 ? float(TotalNumFilesApplied) / float(TotalNumFilesToApply) : 0; }
};

} // namespace game
