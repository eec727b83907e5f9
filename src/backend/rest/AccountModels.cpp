/*
 * Ties the members of the account models to their names in the backend's JSON. A struct's Describe
 * lists pairs of member and name, and a model inside another is described by its own. The names
 * follow no single style: underscores, camel case and plain lower case stand side by side, at
 * times in one object, so a name can't be derived from the member and has to be copied exactly.
 * ServerReplies.cpp reads many of the same names straight from the tree, so a change often
 * concerns both places.
 */
#include "backend/rest/AccountModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

void VerificationParams::Describe(engine::Describer<VerificationParams>& type) {
    type.Field<&VerificationParams::Hash>("hash")
        .Field<&VerificationParams::KeyType>("key_type")
        .Field<&VerificationParams::PublicKey>("public_key");
}

// ReadSessionToken finds this by the path player_token, session_token, without the model.
void ClientTokenInfo::Describe(engine::Describer<ClientTokenInfo>& type) {
    type.Field<&ClientTokenInfo::SessionToken>("session_token");
}

void ExternalID::Describe(engine::Describer<ExternalID>& type) {
    type.Field<&ExternalID::Type>("type").Field<&ExternalID::Id>("id");
}

// This type doesn't inherit from ExternalID, so type and id are named again; a change to one has
// to be made in the other.
void ExternalIDWithAuth::Describe(engine::Describer<ExternalIDWithAuth>& type) {
    type.Field<&ExternalIDWithAuth::Type>("type").Field<&ExternalIDWithAuth::Id>("id").Field<&ExternalIDWithAuth::Auth>("auth");
}

// ReadProfile looks up these three names by hand.
void Profile::Describe(engine::Describer<Profile>& type) {
    type.Field<&Profile::Id>("id").Field<&Profile::Kv>("kv").Field<&Profile::IapCount>("iapCount");
}

// clientid is one word here, unlike token_params next to it.
void CreateProfileInput::Describe(engine::Describer<CreateProfileInput>& type) {
    type.Field<&CreateProfileInput::Kv>("kv")
        .Field<&CreateProfileInput::TokenParams>("token_params")
        .Field<&CreateProfileInput::Clientid>("clientid");
}

void CreateProfileOutput::Describe(engine::Describer<CreateProfileOutput>& type) {
    type.Field<&CreateProfileOutput::Profile>("profile").Field<&CreateProfileOutput::PlayerToken>("player_token");
}

void ProfileOutput::Describe(engine::Describer<ProfileOutput>& type) {
    type.Field<&ProfileOutput::Profile>("profile").Field<&ProfileOutput::Csid>("csid");
}

// Here list holds plain texts, while the list of LookupExternalIDsInput holds objects with type
// and id.
void GetProfilesInput::Describe(engine::Describer<GetProfilesInput>& type) {
    type.Field<&GetProfilesInput::List>("list").Field<&GetProfilesInput::Kv>("kv");
}

void GetProfilesOutput::Describe(engine::Describer<GetProfilesOutput>& type) {
    type.Field<&GetProfilesOutput::Profiles>("profiles");
}

// Several styles meet in this object, as setKV and get_csid show.
void UpdateProfileInput::Describe(engine::Describer<UpdateProfileInput>& type) {
    type.Field<&UpdateProfileInput::Kv>("kv")
        .Field<&UpdateProfileInput::SetKV>("setKV")
        .Field<&UpdateProfileInput::GetCsid>("get_csid")
        .Field<&UpdateProfileInput::Tcv>("tcv");
}

void SetExternalIDsInput::Describe(engine::Describer<SetExternalIDsInput>& type) {
    type.Field<&SetExternalIDsInput::Add>("add").Field<&SetExternalIDsInput::Remove>("remove");
}

// Both names are those of SetExternalIDsInput; what differs is that an added account carries auth.
void SetExternalIDsV2Input::Describe(engine::Describer<SetExternalIDsV2Input>& type) {
    type.Field<&SetExternalIDsV2Input::Add>("add").Field<&SetExternalIDsV2Input::Remove>("remove");
}

void ExternalIDsResponse::Describe(engine::Describer<ExternalIDsResponse>& type) {
    type.Field<&ExternalIDsResponse::ExternalIDs>("externalIDs");
}

// Adds the accounts to the message and code that GenericError has as well.
void ExternalIDConflict::Describe(engine::Describer<ExternalIDConflict>& type) {
    type.Field<&ExternalIDConflict::Message>("message")
        .Field<&ExternalIDConflict::Code>("code")
        .Field<&ExternalIDConflict::ExternalIDs>("externalIDs");
}

// levelscores has no capital, unlike danceSteps.
void GetInventoryOutput::Describe(engine::Describer<GetInventoryOutput>& type) {
    type.Field<&GetInventoryOutput::Items>("items")
        .Field<&GetInventoryOutput::Chests>("chests")
        .Field<&GetInventoryOutput::DanceSteps>("danceSteps")
        .Field<&GetInventoryOutput::Dances>("dances")
        .Field<&GetInventoryOutput::Scenery>("scenery")
        .Field<&GetInventoryOutput::Levelscores>("levelscores");
}

// setExternalIDs takes the V2 object, so accounts added at login carry auth, while compareIDs
// takes accounts without it.
void LoginV1Input::Describe(engine::Describer<LoginV1Input>& type) {
    type.Field<&LoginV1Input::SetExternalIDs>("setExternalIDs")
        .Field<&LoginV1Input::Csid>("csid")
        .Field<&LoginV1Input::SetInventory>("setInventory")
        .Field<&LoginV1Input::UpdateProfile>("updateProfile")
        .Field<&LoginV1Input::CompareIDs>("compareIDs")
        .Field<&LoginV1Input::InventorySummary>("inventorySummary");
}

// ReadOtherProfile goes through this model for everything but the profile, which it reads from the
// tree into the game's own type. It demands levelStars although the member is optional.
void LoginV1OtherProfile::Describe(engine::Describer<LoginV1OtherProfile>& type) {
    type.Field<&LoginV1OtherProfile::ExternalIDs>("externalIDs")
        .Field<&LoginV1OtherProfile::Profile>("profile")
        .Field<&LoginV1OtherProfile::InventoryItems>("inventoryItems")
        .Field<&LoginV1OtherProfile::LevelStars>("levelStars")
        .Field<&LoginV1OtherProfile::Timestamp>("timestamp");
}

void LoginV1CompareOutput::Describe(engine::Describer<LoginV1CompareOutput>& type) {
    type.Field<&LoginV1CompareOutput::Success>("success").Field<&LoginV1CompareOutput::OtherProfiles>("otherProfiles");
}

// csid_matched alone has an underscore here; the other five names are camel case.
void LoginV1Output::Describe(engine::Describer<LoginV1Output>& type) {
    type.Field<&LoginV1Output::CsidMatched>("csid_matched")
        .Field<&LoginV1Output::InventoryError>("inventoryError")
        .Field<&LoginV1Output::GetError>("getError")
        .Field<&LoginV1Output::InventoryOutput>("inventoryOutput")
        .Field<&LoginV1Output::ProfileOutput>("profileOutput")
        .Field<&LoginV1Output::CompareOutput>("compareOutput");
}

void LoginViaExternalIDInput::Describe(engine::Describer<LoginViaExternalIDInput>& type) {
    type.Field<&LoginViaExternalIDInput::Ids>("ids").Field<&LoginViaExternalIDInput::TokenParams>("token_params");
}

// profileid is the one addition to the names of LoginViaExternalIDInput; ids stays, but its
// entries carry auth.
void LoginViaExternalIDV2Input::Describe(engine::Describer<LoginViaExternalIDV2Input>& type) {
    type.Field<&LoginViaExternalIDV2Input::Ids>("ids")
        .Field<&LoginViaExternalIDV2Input::TokenParams>("token_params")
        .Field<&LoginViaExternalIDV2Input::Profileid>("profileid");
}

// When unknown_user is true, the parser in ServerReplies.cpp stops before it gets to the profile,
// the token and csid.
void LoginViaExternalIDOutput::Describe(engine::Describer<LoginViaExternalIDOutput>& type) {
    type.Field<&LoginViaExternalIDOutput::MatchedIds>("matched_ids")
        .Field<&LoginViaExternalIDOutput::Profile>("profile")
        .Field<&LoginViaExternalIDOutput::PlayerToken>("player_token")
        .Field<&LoginViaExternalIDOutput::UnknownUser>("unknown_user")
        .Field<&LoginViaExternalIDOutput::Csid>("csid");
}

void LookupExternalIDsInput::Describe(engine::Describer<LookupExternalIDsInput>& type) {
    type.Field<&LookupExternalIDsInput::List>("list");
}

// id is an object, so the account's own id lies at id, id in the answer.
void LookupExternalIDsOutputList::Describe(engine::Describer<LookupExternalIDsOutputList>& type) {
    type.Field<&LookupExternalIDsOutputList::Id>("id").Field<&LookupExternalIDsOutputList::Profile>("profile");
}

void LookupExternalIDsOutput::Describe(engine::Describer<LookupExternalIDsOutput>& type) {
    type.Field<&LookupExternalIDsOutput::List>("list");
}

// ids carries auth here, but not in CompareViaExternalIDInput.
void MarkActiveExternalIDInput::Describe(engine::Describer<MarkActiveExternalIDInput>& type) {
    type.Field<&MarkActiveExternalIDInput::Ids>("ids");
}

void CompareViaExternalIDInput::Describe(engine::Describer<CompareViaExternalIDInput>& type) {
    type.Field<&CompareViaExternalIDInput::Ids>("ids").Field<&CompareViaExternalIDInput::Csid>("csid");
}

// matched_ids is also a name in the answer to a login by external account, with the same type of
// list.
void CompareViaExternalIDOutput::Describe(engine::Describer<CompareViaExternalIDOutput>& type) {
    type.Field<&CompareViaExternalIDOutput::MatchedIds>("matched_ids")
        .Field<&CompareViaExternalIDOutput::Success>("success")
        .Field<&CompareViaExternalIDOutput::CsidMatched>("csid_matched");
}

// serverTime lies inside info, so it is reached through GeneralOutput in two steps.
void GeneralOutputInfo::Describe(engine::Describer<GeneralOutputInfo>& type) {
    type.Field<&GeneralOutputInfo::ServerTime>("serverTime");
}

void GeneralOutput::Describe(engine::Describer<GeneralOutput>& type) {
    type.Field<&GeneralOutput::Info>("info");
}

void GenericError::Describe(engine::Describer<GenericError>& type) {
    type.Field<&GenericError::Message>("message").Field<&GenericError::Code>("code");
}

} // namespace game::rest
