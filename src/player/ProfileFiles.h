// Where the player's profile lies on the device, and what happens when the device fails. Nothing is written over that may still
// hold the player's progress: what is damaged gets another name, and where that can't be done, or the device doesn't answer,
// saves go to another place beside it.
#pragma once
#include <array>
#include <filesystem>
#include <memory>
#include <string_view>

namespace game {

class PlayerProfile;

// One thread at a time.
class ProfileFiles {
public:
    struct Found {
        // None when there was nothing to read. When all there is can't be used: the defaults, or none for content that no version
        // of the game writes.
        std::shared_ptr<PlayerProfile> profile;
        bool hasLostProgress = false; // there is a newer state, which can't be used
    };
    Found Load();
    bool Save(std::string_view bytes) const;

    // For a profile that was read well but must not be used. The log says why.
    void SetAside(std::string_view problem);

private:
    // In the order in which they count. Who goes on from an older state saves before the place that failed; who begins anew
    // because nothing could be read saves last, so that the old progress counts again as soon as it can be read.
    static constexpr std::array<std::string_view, 4> kPlaces{"PlayerProfile.dat.3", "PlayerProfile.dat.2", "PlayerProfile.dat",
                                                             "PlayerProfile.dat.new"};
    static constexpr size_t kUsual = 2;
    static constexpr size_t kNewPlayers = 3;

    enum class Reading { Missing, Good, IsAside, Stays };
    Reading Read(const std::filesystem::path& file, Found& found);
    static std::filesystem::path GetFile(size_t place);

    size_t m_place = kUsual;      // where saves go; beyond the list there is none left
    std::filesystem::path m_used; // the file that was read
};

} // namespace game
