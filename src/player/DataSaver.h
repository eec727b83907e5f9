// The player's profile as bytes: on the device in one file, and as the copy that the backend keeps. XML, gzip, then XXTEA.
// All of that happens on a thread of its own.
#pragma once
#include "framework/JobThread.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace game {

class PlayerProfile;

// A save under way.
class SaveJob : public Job {
public:
    // For after it is done.
    bool HasSucceeded() const { return m_succeeded; }
    const std::string& GetBytes() const { return m_bytes; } // of a save for the server

protected:
    bool m_succeeded = false;
    std::string m_bytes;
};

// A profile being read.
class LoadJob : public Job {
public:
    // For after it is done. None when there was nothing to read.
    const std::shared_ptr<PlayerProfile>& GetProfile() const { return m_profile; }

protected:
    std::shared_ptr<PlayerProfile> m_profile;
};

class DataSaver {
public:
    DataSaver();

    // Saves a copy of the profile as it is now. One for the server writes no file and lacks what stays on the device.
    std::shared_ptr<const SaveJob> SavePlayerProfile(const PlayerProfile& profile, bool isForServer);

    // Reads the file, or the one before it when that can't be read; such a file is set aside, and the log says so.
    // When there are only unreadable ones the profile has the defaults, or is none for content that no version of the game
    // writes.
    std::shared_ptr<const LoadJob> LoadPlayerProfile();
    // Reads the bytes of a save for the server. None when they can't be read: they must not replace the player's own profile.
    std::shared_ptr<const LoadJob> LoadPlayerProfileFromBase64Data(std::string_view text);

    // For when the game quits or goes to the background: waits until the saves under way are written. False when that took too
    // long.
    bool FinishSaves(std::chrono::milliseconds longest = std::chrono::seconds(2)) { return m_jobThread.WaitUntilIdle(longest); }

    // For a file that was read well but must not be used: keeps it under another name. The log says why.
    void SetFileAside(std::string_view problem) const;

    struct ReadResult {
        std::shared_ptr<PlayerProfile> profile;
        std::string problem; // empty for a good profile
    };
    // A profile as XML text, and back.
    static std::string Serialise(const PlayerProfile& profile, bool isForServer);
    static ReadResult Deserialise(std::string xml);
    // The bytes of a profile with that XML text, and back; none for bytes that hold no such text.
    static std::string Pack(std::string_view xml);
    static std::optional<std::string> Unpack(std::string bytes);
    static std::optional<std::string> UnpackFile(const std::filesystem::path& file);

private:
    std::filesystem::path m_filePath;
    JobThread m_jobThread{"DataSaver"};
};

} // namespace game
