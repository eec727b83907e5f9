// What a content bundle consists of: its version, and each file with its place, size and digest. There is one for what is on the
// device and one for what the server has.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace game {

// The JSON document, member by member.
struct GameUpdaterManifestData {
    enum class EClientLocation : int32_t {
        BuiltIn,     // it came with the game
        UpdaterDirs, // it was downloaded
    };
    struct HashAndAlgorithm {
        std::string Algorithm;
        std::string Hash;
        static void Describe(engine::Describer<HashAndAlgorithm>& type);
    };
    struct File {
        EClientLocation ClientLoc = EClientLocation::BuiltIn;
        std::string ClientPath; // in the bundle, with "/"
        std::string UniqueID;
        std::vector<HashAndAlgorithm> Hashes;
        std::string URL; // below the root
        std::string Compression;
        int64_t Size = 0;
        static void Describe(engine::Describer<File>& type);

        // MD5 in lower-case digits; empty when the manifest has none.
        std::string_view GetHash() const;
        void SetHash(std::string_view hash);
        std::string ToDebugString() const;
    };
    std::string BundleVersion;
    std::string RootURL;
    std::vector<File> Files;
    static void Describe(engine::Describer<GameUpdaterManifestData>& type);
};

class GameUpdaterManifest {
public:
    using File = GameUpdaterManifestData::File;
    enum class ELoadResult { Success, FileError, ParsingError };

    explicit GameUpdaterManifest(std::string bundle = {}) : BundleBaseName(std::move(bundle)) {}
    // One without files and without a version.
    static GameUpdaterManifest MakeEmpty(std::string bundle);

    std::string BundleBaseName;
    std::string BundleVersion; // empty when what is on the device is incomplete, or unknown

    // Holds a document. Files may come from anybody: one whose paths leave the bundle or meet each other is refused.
    bool IsValid() const { return m_isValid; }
    const std::string& GetRootURL() const { return m_data.RootURL; }
    const std::vector<File>& GetFiles() const { return m_data.Files; }

    // After a file error the manifest is as before, after any other it is cleared. A document without a version keeps the one
    // that was set.
    ELoadResult LoadFromJSON(const std::filesystem::path& path);
    ELoadResult LoadFromJSONText(std::string_view text);
    ELoadResult Load(GameUpdaterManifestData data);
    bool SaveToJSON(const std::filesystem::path& path) const;
    void Clear();

    // Letter case is ignored. None when there is no such file.
    const File* GetFile(std::string_view clientPath) const;
    // The first one of that name in any folder.
    const File* FindFilename(std::string_view name) const;

    // Keeps what is there: files that are gone leave it, sizes are corrected, and any difference costs it its version.
    void CompareWithLocalFilesAndUpdate();
    static bool GetFileNeedsUpdating(const File& local, const File& server);
    // The server's file has been installed.
    void UpdateFileInfo(const File& server);
    void RemoveFile(std::string_view clientPath);

    // A line for each file, for developers.
    std::string ToDebugString() const;

private:
    bool BuildDictionary();

    GameUpdaterManifestData m_data;
    std::unordered_map<std::string, size_t> m_files; // by path in lower case
    bool m_isValid = false;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::GameUpdaterManifestData::EClientLocation> {
    static constexpr EnumerationValue values[] = {{"BuiltIn", 0}, {"UpdaterDirs", 1}};
};
