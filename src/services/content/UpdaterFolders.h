// Where the updater keeps what it needs. Everything that an update writes belongs to one version of the app: a new one begins
// again with what came with it.
#pragma once
#include "services/content/GameUpdaterManifest.h"

namespace game {

struct UpdaterFolders {
    using Path = std::filesystem::path;
    using File = GameUpdaterManifestData::File;

    static Path GetRoot();              // of all versions of the app
    static Path GetDownloadManifests(); // what the server said
    static Path GetBlobs();             // downloads until they are installed
    static Path GetNext();              // an update until it is whole
    static Path GetCurrent();           // the installed one

    static Path GetBuiltInManifestFilePath(std::string_view bundle);
    static Path GetUpdatedManifestFilePath(std::string_view bundle);
    static Path GetNextManifestFilePath(std::string_view bundle);
    static Path GetDownloadManifestFilePath(std::string_view bundle, std::string_view version);
    static Path GetBuiltInFilePath(std::string_view bundle, const File& file);
    static Path GetUpdatedFilePath(std::string_view bundle, const File& file);
    static Path GetNextFilePath(std::string_view bundle, const File& file);
    // Where the file is now.
    static Path GetFile(std::string_view bundle, const File& file);
    // Files with the same name and content share a download.
    static std::string GetDownloadFilenameOnly(const File& file);
    static Path GetDownloadFilePath(const File& file) { return GetBlobs() / GetDownloadFilenameOnly(file); }

    // Paths and versions come from a server and must stay in their folder.
    static bool IsSafePath(std::string_view path);
    static bool IsSafeName(std::string_view name) { return name.find('/') == name.npos && IsSafePath(name); }

    // False for a folder that is none of the updater's.
    static bool IsAnAppVersion(std::string_view name);
    static void RemoveOldUpdaterDirs();
    static void EnsureUpdaterDirsExist();
};

} // namespace game
