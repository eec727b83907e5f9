// The game's folders, and the one way in which it writes files.
#pragma once
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Folders {
    static const std::filesystem::path& GetPersistent(); // what belongs to the player: profile, preferences, downloads
    static const std::filesystem::path& GetCache();      // may vanish at any time
    static const std::filesystem::path& GetContent();    // the game's own data, read only
    static const std::filesystem::path& GetPacked();     // the part of it that ships as files of their own, read only
    static const std::filesystem::path& GetArt();        // atlases that the build packed from its pictures, read only

    // The player's folder; the cache lies inside. Created when missing.
    static void SetPersistent(std::filesystem::path folder);
    static void SetContent(std::filesystem::path folder);
};

// The bytes of a file, or none when it can't be read.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Replaces a file so that after a cut at any moment the old or the new content is there: a temporary file, flushed, renamed over
// the old one, and the folder flushed. Missing folders are made. False, and an error in the log, when it could not be written.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes);

// The same, but what the file held before stays beside it under another name. A cut may leave only that one.
bool WriteFileKeepingPrevious(const std::filesystem::path& file, std::string_view bytes);
std::filesystem::path GetPreviousFile(const std::filesystem::path& file);

// Gives a file that can't be used another name, so that nothing overwrites it. Returns that name; empty when it could not be
// done.
std::filesystem::path SetFileAside(const std::filesystem::path& file);

} // namespace engine
