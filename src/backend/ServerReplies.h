// Answers of the backend about accounts and profiles, read leniently: what is missing is empty. TryParseInFromJSON gives false
// for text that can't be read at all.
#pragma once
#include "backend/BrixoOstrelUserProfile.h"
#include "backend/CallResults.h"
#include "backend/ExternalIDStructure.h"
#include "backend/rest/Signing.h"

namespace game {

struct GetProfileOutput : CallResult {
    bool TryParseInFromJSON(const std::string& reply);

    std::optional<BrixoOstrelUserProfile> m_ostrelUserProfile;
    int32_t m_cloudSaveID = 0;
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

// Which of some accounts are the player's.
struct CompareViaExternalIDOutput : CallResult {
    std::optional<std::vector<ExternalIDStructure>> m_better; // none when the backend says nothing about them
    bool m_success = false;
    bool m_csidMatched = false; // nobody else has saved since this device did
};

struct LookupExternalIDPair {
    ExternalIDStructure m_externalID;
    BrixoOstrelUserProfile m_ostrelProfile;
};

// Whose accounts they are. Of several profiles of one account the newest.
struct LookupProfilesByExternalIDsOutput : CallResult {
    bool TryParseInFromJSON(const std::string& reply);
    size_t GetNumProfiles() const { return m_retrievedDataByExternalID.size(); }
    std::vector<LookupExternalIDPair> GetDataList() const;
    void ClearData() { m_retrievedDataByExternalID.clear(); }

    std::map<std::string, LookupExternalIDPair> m_retrievedDataByExternalID; // by the account's text
};

struct GetInventoryOutput : CallResult {
    rest::GetInventoryOutput m_inventory;
};

struct LoginV1Output : CallResult {
    // Another profile that belongs to the player's accounts.
    struct CompareProfile {
        std::vector<rest::ExternalID> ExternalIDs;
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
    bool m_compareSuccess = false;
    std::optional<rest::GetInventoryOutput> m_inventory;
    std::optional<BrixoOstrelUserProfile> m_profile;
    std::vector<CompareProfile> m_otherProfiles;
};

} // namespace game
