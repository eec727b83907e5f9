/*
 * Finds the profile that counts among several places and decides where later saves go. Load tries
 * the places in order, each with its file and the previous version of it, and Read sorts every
 * outcome into one of four cases. From these Load derives m_place, which Save then uses without
 * changing it. SetAside needs a Load that has found a profile, as it works on the file remembered
 * in m_used.
 */
#include "player/ProfileFiles.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "player/DataSaver.h"
#include "player/PlayerProfile.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fmt/format.h>

namespace game {

namespace {

using engine::FileContent;

// False when it keeps its name.
bool Rename(const std::filesystem::path& file, std::string_view problem) {
    // An empty path means that the renaming failed; the callers must then keep saves away from
    // this file.
    const std::filesystem::path aside = engine::SetFileAside(file);
    engine::LogError(
        fmt::format("Can't use {}: {}. {}", file.string(), problem,
                    aside.empty() ? "It can't be renamed and stays as it is" : "It is kept as " + aside.filename().string()));
    return !aside.empty();
}

} // namespace

std::filesystem::path ProfileFiles::GetFile(size_t place) {
    return engine::Folders::GetPersistent() / kPlaces[place];
}

ProfileFiles::Reading ProfileFiles::Read(const std::filesystem::path& file, Found& found) {
    constexpr std::chrono::seconds kPatience(8); // without it the player loses the last thing that happened
    // The limit is one byte above the largest allowed size, so that a file that is too large
    // differs from one that just fits.
    FileContent content = engine::ReadFilePatiently(file, kPatience, DataSaver::kLargestFile + 1);
    if (content.outcome == FileContent::Outcome::Missing)
        return Reading::Missing;
    if (content.outcome == FileContent::Outcome::Unknown) {
        engine::LogError(fmt::format("Can't read {}: {}. It stays as it is", file.string(), std::strerror(errno)));
        found.hasLostProgress = true;
        return Reading::Stays;
    }
    DataSaver::ReadResult result = DataSaver::Read(std::move(content.bytes));
    const bool isGood = result.problem.empty();
    // The first damaged profile is held as a fallback. A good one found later replaces it, but
    // another damaged one doesn't, since it would count for less.
    if (isGood || m_used.empty()) {
        found.profile = std::move(result.profile);
        m_used = file;
    }
    if (isGood)
        return Reading::Good;
    found.hasLostProgress = true;
    return Rename(file, result.problem) ? Reading::IsAside : Reading::Stays;
}

ProfileFiles::Found ProfileFiles::Load() {
    constexpr size_t kNone = kPlaces.size();
    Found found;
    std::array<bool, kNone> stays{};
    size_t good = kNone;
    // The break below ends only the inner loop; the outer one stops because good is set.
    for (size_t place = 0; place < kNone && good == kNone; ++place)
        for (const std::filesystem::path& file : {GetFile(place), engine::GetPreviousFile(GetFile(place))}) {
            const Reading reading = Read(file, found);
            stays[place] |= reading == Reading::Stays;
            if (reading == Reading::Good) {
                good = place;
                break;
            }
        }
    const auto firstThatStays = size_t(std::find(stays.begin(), stays.end(), true) - stays.begin());
    // Saves must land before a place that stays, or the next Load would meet that one first. With
    // place 2 good and place 1 unreadable, m_place becomes 0. If place 0 itself stays, the
    // subtraction wraps to the largest size_t and Save refuses.
    if (good < kNewPlayers)
        m_place = firstThatStays == kNone ? good : firstThatStays - 1;
    else if (good == kNone && firstThatStays == kNone)
        m_place = kUsual;
    else
        m_place = stays[kNewPlayers] ? kNone : kNewPlayers;
    return found;
}

bool ProfileFiles::Save(std::string_view bytes) const {
    if (m_place < kPlaces.size())
        return engine::WriteFileKeepingPrevious(GetFile(m_place), bytes);
    engine::LogError("There is no place left for the player's profile");
    return false;
}

void ProfileFiles::SetAside(std::string_view problem) {
    // The file still has its name, so saves move one place forward, say from 2 to 1, where the
    // next Load looks earlier. From 0 the value wraps and no place is left.
    if (!Rename(m_used, problem))
        --m_place;
}

} // namespace game
