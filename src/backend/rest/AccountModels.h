// Who a player is to the backend: identities, stored profiles, accounts of other services, and the login that does all in one.
// All members are optional, as in InventoryModels.h.
#pragma once
#include "backend/rest/JsonMember.h"
#include "player/InventoryModels.h"

namespace game::rest {

// Tells the backend about a public key, when a profile is created and in both logins by external
// account. There is no member for the private key, which has no place in a request.
struct VerificationParams {
    static void Describe(engine::Describer<VerificationParams>& type);

    std::optional<std::string> Hash;      // "SHA1"
    std::optional<std::string> KeyType;   // "RSA"
    std::optional<std::string> PublicKey; // DER in base64
};

// The answers wrap the token in an object of its own. It comes with a created profile and with a
// login by external account.
struct ClientTokenInfo {
    static void Describe(engine::Describer<ClientTokenInfo>& type);

    std::optional<std::string> SessionToken;
};

// Names an account without proving anything, which does for removing, looking up and comparing.
// Where the V2 requests claim an account, ExternalIDWithAuth takes its place.
struct ExternalID {
    static void Describe(engine::Describer<ExternalID>& type);

    std::optional<std::string> Type; // "facebook_id" or "test"
    std::optional<std::string> Id;
};

struct ExternalIDWithAuth {
    static void Describe(engine::Describer<ExternalIDWithAuth>& type);

    std::optional<std::string> Type;
    std::optional<std::string> Id;
    std::optional<std::string> Auth; // proves that the account is the player's
};

// Kv stays a JSON tree because its keys aren't fixed here; ReadProfile copies such members into
// the game's key-value store.
struct Profile {
    static void Describe(engine::Describer<Profile>& type);

    std::optional<std::string> Id;
    std::optional<engine::Json> Kv;  // an object of texts
    std::optional<int32_t> IapCount; // store purchases; -1 when not counted
};

struct CreateProfileInput {
    static void Describe(engine::Describer<CreateProfileInput>& type);

    std::optional<engine::Json> Kv;
    std::optional<VerificationParams> TokenParams;
    std::optional<std::string> Clientid; // the id that the device made up for itself
};

struct CreateProfileOutput {
    static void Describe(engine::Describer<CreateProfileOutput>& type);

    // The member hides the type of the same name inside this struct, so the type needs rest:: in
    // front. Plain Profile would change its meaning within the class, which compilers may reject.
    std::optional<rest::Profile> Profile;
    std::optional<ClientTokenInfo> PlayerToken;
};

struct ProfileOutput {
    static void Describe(engine::Describer<ProfileOutput>& type);

    std::optional<rest::Profile> Profile;
    std::optional<int32_t> Csid; // counts the cloud saves
};

// Both are lists of texts; in the other structs Kv is a JSON object.
struct GetProfilesInput {
    static void Describe(engine::Describer<GetProfilesInput>& type);

    std::optional<std::vector<std::string>> List;
    std::optional<std::vector<std::string>> Kv;
};

struct GetProfilesOutput {
    static void Describe(engine::Describer<GetProfilesOutput>& type);

    std::optional<std::vector<Profile>> Profiles;
};

// Also travels inside LoginV1Input, so a member added here reaches the login too.
struct UpdateProfileInput {
    static void Describe(engine::Describer<UpdateProfileInput>& type);

    std::optional<engine::Json> Kv;
    // An optional bool has three states: unset isn't the same as false.
    std::optional<bool> SetKV;
    std::optional<bool> GetCsid; // counts this as a cloud save
    std::optional<int32_t> Tcv;
};

struct SetExternalIDsInput {
    static void Describe(engine::Describer<SetExternalIDsInput>& type);

    std::optional<std::vector<ExternalID>> Add;
    std::optional<std::vector<ExternalID>> Remove;
};

// An account to add comes with its proof, one to remove doesn't, hence the two types of entries.
struct SetExternalIDsV2Input {
    static void Describe(engine::Describer<SetExternalIDsV2Input>& type);

    std::optional<std::vector<ExternalIDWithAuth>> Add;
    std::optional<std::vector<ExternalID>> Remove;
};

struct ExternalIDsResponse {
    static void Describe(engine::Describer<ExternalIDsResponse>& type);

    std::optional<std::vector<ExternalID>> ExternalIDs;
};

// The accounts are what sets this error apart from GenericError.
struct ExternalIDConflict {
    static void Describe(engine::Describer<ExternalIDConflict>& type);

    std::optional<std::string> Message;
    std::optional<int32_t> Code;
    std::optional<std::vector<ExternalID>> ExternalIDs;
};

// Not the GetInventoryOutput of namespace game, which is a call result with one of these inside.
// Code in that namespace needs the rest:: prefix to mean this one.
struct GetInventoryOutput {
    static void Describe(engine::Describer<GetInventoryOutput>& type);

    std::optional<std::vector<InventoryItem>> Items;
    std::optional<std::vector<InventoryChest>> Chests;
    std::optional<std::vector<InventoryDanceStep>> DanceSteps;
    std::optional<std::vector<InventoryDance>> Dances;
    std::optional<std::vector<InventoryScenery>> Scenery;
    std::optional<std::vector<LevelScore>> Levelscores;
};

// Puts several requests in one: linking accounts, storing inventory and profile, and asking for
// other profiles. The parts are optional, so a login can carry any of them.
struct LoginV1Input {
    static void Describe(engine::Describer<LoginV1Input>& type);

    std::optional<SetExternalIDsV2Input> SetExternalIDs;
    std::optional<int32_t> Csid; // of the last cloud save that the device knows
    std::optional<SetInventoryInput> SetInventory;
    std::optional<UpdateProfileInput> UpdateProfile;
    std::optional<std::vector<ExternalID>> CompareIDs;        // whose other profiles are wanted
    std::optional<std::vector<std::string>> InventorySummary; // the items wanted of those
};

// Looser than its reader: ReadOtherProfile throws when LevelStars is unset, while it takes an
// unset list as empty and a Timestamp of 0 as none.
struct LoginV1OtherProfile {
    static void Describe(engine::Describer<LoginV1OtherProfile>& type);

    std::optional<std::vector<ExternalID>> ExternalIDs;
    std::optional<rest::Profile> Profile;
    std::optional<std::vector<InventoryItem>> InventoryItems;
    std::optional<int32_t> LevelStars;
    std::optional<int64_t> Timestamp; // Unix seconds
};

struct LoginV1CompareOutput {
    static void Describe(engine::Describer<LoginV1CompareOutput>& type);

    std::optional<bool> Success;
    std::optional<std::vector<LoginV1OtherProfile>> OtherProfiles;
};

// ServerReplies.cpp takes the parts one by one from the tree, not through this struct as a whole,
// so a missing inventory or profile doesn't spoil the others.
struct LoginV1Output {
    static void Describe(engine::Describer<LoginV1Output>& type);

    std::optional<bool> CsidMatched;
    std::optional<bool> InventoryError;
    std::optional<bool> GetError;
    std::optional<GetInventoryOutput> InventoryOutput;
    std::optional<rest::ProfileOutput> ProfileOutput;
    std::optional<LoginV1CompareOutput> CompareOutput;
};

struct LoginViaExternalIDInput {
    static void Describe(engine::Describer<LoginViaExternalIDInput>& type);

    std::optional<std::vector<ExternalID>> Ids;
    std::optional<VerificationParams> TokenParams;
};

struct LoginViaExternalIDV2Input {
    static void Describe(engine::Describer<LoginViaExternalIDV2Input>& type);

    std::optional<std::vector<ExternalIDWithAuth>> Ids;
    std::optional<VerificationParams> TokenParams;
    std::optional<std::string> Profileid;
};

// A true UnknownUser is an answer, not an error: the game's parser still reports success for it.
struct LoginViaExternalIDOutput {
    static void Describe(engine::Describer<LoginViaExternalIDOutput>& type);

    std::optional<std::vector<ExternalID>> MatchedIds;
    std::optional<rest::Profile> Profile;
    std::optional<ClientTokenInfo> PlayerToken;
    std::optional<bool> UnknownUser; // the rest is missing then
    std::optional<int32_t> Csid;
};

struct LookupExternalIDsInput {
    static void Describe(engine::Describer<LookupExternalIDsInput>& type);

    std::optional<std::vector<ExternalID>> List;
};

// One account and the profile found for it. An account can appear in several entries, of which the
// game keeps the newest.
struct LookupExternalIDsOutputList {
    static void Describe(engine::Describer<LookupExternalIDsOutputList>& type);

    std::optional<ExternalID> Id;
    std::optional<rest::Profile> Profile;
};

struct LookupExternalIDsOutput {
    static void Describe(engine::Describer<LookupExternalIDsOutput>& type);

    std::optional<std::vector<LookupExternalIDsOutputList>> List;
};

struct MarkActiveExternalIDInput {
    static void Describe(engine::Describer<MarkActiveExternalIDInput>& type);

    std::optional<std::vector<ExternalIDWithAuth>> Ids;
};

// Csid is the save count that the device knows; the answer says in CsidMatched whether it still
// holds.
struct CompareViaExternalIDInput {
    static void Describe(engine::Describer<CompareViaExternalIDInput>& type);

    std::optional<std::vector<ExternalID>> Ids;
    std::optional<int32_t> Csid;
};

struct CompareViaExternalIDOutput {
    static void Describe(engine::Describer<CompareViaExternalIDOutput>& type);

    // Unset and empty differ: unset says nothing about the accounts, an empty list says that none
    // matched.
    std::optional<std::vector<ExternalID>> MatchedIds;
    std::optional<bool> Success;
    std::optional<bool> CsidMatched;
};

struct GeneralOutputInfo {
    static void Describe(engine::Describer<GeneralOutputInfo>& type);

    std::optional<int64_t> ServerTime;
};

// The time is wrapped in two optionals, so both Info and ServerTime have to be checked before use.
struct GeneralOutput {
    static void Describe(engine::Describer<GeneralOutput>& type);

    std::optional<GeneralOutputInfo> Info;
};

struct GenericError {
    static void Describe(engine::Describer<GenericError>& type);

    std::optional<std::string> Message;
    std::optional<int32_t> Code;
};

} // namespace game::rest
