// The game's folders, and the one way in which it writes files.
#pragma once
#include <chrono>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Folders {
    static const std::filesystem::path& GetPersistent();    // what belongs to the player: profile, preferences, downloads
    static const std::filesystem::path& GetCache();         // may vanish at any time
    static const std::filesystem::path& GetContent();       // the game's own data, read only
    static const std::filesystem::path& GetPacked();        // the part of it that ships as files of their own, read only
    static const std::filesystem::path& GetArt();           // atlases that the build packed from its pictures, read only
    static const std::filesystem::path& GetPackedByBuild(); // what the build made of the packed part, read only

    // The player's folder; the cache lies inside. Created when missing.
    static void SetPersistent(std::filesystem::path folder);
    static void SetContent(std::filesystem::path folder);

    // Takes the player's folder for this program until it ends. False while another one has it: two games on one folder would
    // undo each other's saves.
    static bool ClaimPersistent();
};

// A file that isn't there and a device that doesn't answer are two things: what can't be read now must not be written over.
struct FileContent {
    enum class Outcome { Read, Missing, Unknown };
    Outcome outcome = Outcome::Unknown;
    std::string bytes;
};
// At most that many bytes.
FileContent TryReadFile(const std::filesystem::path& file, size_t atMost = std::string::npos);
// The same with some more attempts, for a device that doesn't answer at once.
FileContent ReadFilePatiently(const std::filesystem::path& file, std::chrono::milliseconds patience,
                              size_t atMost = std::string::npos);
// The bytes of a file, or none when it can't be read to its end.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Replaces a file so that after a cut at any moment the old or the new content is there: a temporary file, flushed, renamed over
// the old one, and the folder flushed. Missing folders are made. False, and an error in the log, when it could not be written.
bool WriteFile(const std::filesystem::path& file, std::string_view bytes);

// The same, but what the file held before stays beside it under another name. A cut may leave only that one. Without it when
// something else lies under that name and can't be replaced.
bool WriteFileKeepingPrevious(const std::filesystem::path& file, std::string_view bytes);
std::filesystem::path GetPreviousFile(const std::filesystem::path& file);

// Puts a file in another place, in the stead of what is there. Missing folders are made. False when it could not be done.
bool MoveFile(const std::filesystem::path& from, const std::filesystem::path& to);

// Writes it on another thread while the game goes on. Of several contents for a file the latest counts; what fails is tried again
// together with the next.
void WriteFileLater(const std::filesystem::path& file, std::string bytes);
// For when the game ends: waits until that is done. False when it took longer.
bool FinishWrites(std::chrono::milliseconds longest = std::chrono::seconds(2));

// Gives a file that can't be used another name, so that nothing overwrites it. Returns that name; empty when it could not be
// done.
std::filesystem::path SetFileAside(const std::filesystem::path& file);

} // namespace engine
