// A player's profile as the backend keeps it: a few texts under names.
#pragma once
#include "engine/core/Clock.h"

#include <map>
#include <optional>
#include <string>

namespace game {

struct BrixoOstrelProfileConstants {
    static constexpr const char* ITEMID_VERSION_UTC_TIMESTAMP = "utc";
    static constexpr const char* ITEMID_PLAYER_PROFILE = "pprof";
    static constexpr const char* ITEMID_PLAYER_NAME = "name";
};

struct BrixoOstrelUserProfile {
    using KeyValueStore = std::map<std::string, std::string>;

    void ClearData() { *this = {}; }
    bool IsValid() const { return !m_ostrelUserId.empty(); }
    bool HasValidVersionUtcTimestamp() const { return m_versionUtcTimestamp.has_value(); }

    KeyValueStore GetKeyValueStore() const;
    // A time that can't be read is the present one; a profile without any counts as the oldest.
    void SetKeyValueStore(const KeyValueStore& store);

    std::string m_ostrelUserId;
    std::string PlayerProfileData; // a save for the server, in base64
    std::string PlayerName;
    int32_t IAPCount = 0;                                   // -1 when it isn't counted
    std::optional<engine::TimePoint> m_versionUtcTimestamp; // when it was made; none until it was stored
};

} // namespace game
