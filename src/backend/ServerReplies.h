// Answers of the backend about accounts and profiles, read leniently: what is missing is empty. TryParseInFromJSON gives false
// for text that can't be read at all.
#pragma once
#include "backend/CallResults.h"
#include "backend/rest/Signing.h"

namespace game {

// A player's profile as the backend keeps it.
struct BrixoOstrelUserProfile {
    std::string m_ostrelUserId;
    std::string PlayerProfileData; // a save for the server, in base64
    std::string PlayerName;
    int32_t IAPCount = 0; // -1 when it isn't counted
};

struct GetProfileOutput : CallResult {
    bool TryParseInFromJSON(const std::string& reply);

    std::optional<BrixoOstrelUserProfile> m_ostrelUserProfile;
    int32_t m_cloudSaveID = 0;
};

struct UpdateProfileOutput : GetProfileOutput {
    // Without a new id the old one stays.
    bool TryParseInFromJSON(const std::string& reply);
};

struct CreateProfileOutput : CallResult {
    bool TryParseInFromJSON(const std::string& reply);

    std::optional<BrixoOstrelUserProfile> m_ostrelUserProfile;
    std::string m_sessionToken;
    rest::KeyPair m_keys; // made for the player
};

struct LoginViaExternalIDOutput : GetProfileOutput {
    bool TryParseInFromJSON(const std::string& reply);

    std::string m_sessionToken;
    bool m_unknownUser = false;
    rest::SigningInfo NewSigningInfo; // how the player signs from now on
};

struct GetProfilesOutput : CallResult {
    bool TryParseInFromJSON(const std::string& reply);

    std::vector<BrixoOstrelUserProfile> m_ostrelUserProfiles;
};

struct GetInventoryOutput : CallResult {
    rest::GetInventoryOutput m_inventory;
};

struct LoginV1Output : CallResult {
    // Another profile that belongs to the player's accounts.
    struct CompareProfile {
        BrixoOstrelUserProfile Profile;
        std::vector<rest::InventoryItem> Inventory;
        int32_t LevelStars = 0;
        std::optional<engine::TimePoint> Timestamp;
    };
    bool TryParseInFromJSON(const std::string& reply);

    bool m_csidMatched = false; // nobody else has saved since this device did
    int32_t m_newCSID = 0;
    bool m_inventoryError = false;
    bool m_getError = false;
    std::optional<rest::GetInventoryOutput> m_inventory;
    std::optional<BrixoOstrelUserProfile> m_profile;
    std::vector<CompareProfile> m_otherProfiles;
};

} // namespace game
