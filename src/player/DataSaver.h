// The player's profile as bytes: on the device in one file, and as the copy that the backend keeps. XML, gzip, then XXTEA.
// All of that happens on a thread of its own.
#pragma once
#include "framework/JobThread.h"

#include <optional>
#include <string>
#include <string_view>

namespace game {

class PlayerProfile;
class ProfileFiles;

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
    // There is a newer state, which can't be used.
    bool HasLostProgress() const { return m_hasLostProgress; }

protected:
    std::shared_ptr<PlayerProfile> m_profile;
    bool m_hasLostProgress = false;
};

class DataSaver {
public:
    DataSaver();

    // Saves a copy of the profile as it is now. One for the server writes no file and lacks what stays on the device.
    std::shared_ptr<const SaveJob> SavePlayerProfile(const PlayerProfile& profile, bool isForServer);

    // Reads the file, or the one before it when that can't be used: see ProfileFiles.
    std::shared_ptr<const LoadJob> LoadPlayerProfile();
    // Reads the bytes of a save for the server. None when they can't be read: they must not replace the player's own profile.
    std::shared_ptr<const LoadJob> LoadPlayerProfileFromBase64Data(std::string_view text);

    // Waits until the saves under way are written. False when that took too long.
    bool FinishSaves(std::chrono::milliseconds longest = std::chrono::minutes(1)) { return m_jobThread.WaitUntilIdle(longest); }

    // For a profile that was loaded well but must not be used: keeps its file under another name. The log says why.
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
    static std::optional<std::string> Unpack(std::string bytes, size_t longestText = kLongestText);
    // Both ways at once. Data of the server is refused when its text is longer than that of other files.
    static ReadResult Read(std::string bytes, bool isFromServer = false);
    static constexpr size_t kLargestFile = 64 << 20; // bytes; larger ones are damaged
    // A player who dances for years without the backend has all his transactions still here: a thousand levels take 5 MB.
    static constexpr size_t kLongestText = 512 << 20;

private:
    std::shared_ptr<ProfileFiles> m_files; // the jobs use it one after another
    JobThread m_jobThread{"DataSaver"};
};

} // namespace game
