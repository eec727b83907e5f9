// Every operation of the backend as one blocking call. A failed one throws ApiException, an unreadable answer std::runtime_error.
// Answers that are read member by member come as text: see ServerReplies.h.
#pragma once
#include "backend/rest/ApiClient.h"
#include "backend/rest/ContentModels.h"
#include "backend/rest/DiaryModels.h"
#include "backend/rest/FriendModels.h"
#include "backend/rest/ShopModels.h"
#include "backend/rest/TournamentModels.h"

namespace game::rest {

// Gives each backend operation a typed call on top of one ApiClient, which belongs to the caller.
// Input goes in as models or plain strings. Answers come back either as models, or as text that
// the caller still has to read. The client reference is the only state here, so no call leaves a
// result behind for the next one, and whatever one answer gives for a later call must be passed on
// by the caller. Many parameters are neighbouring strings and their order differs between calls,
// so the compiler won't notice two that are swapped.
class DefaultApi {
public:
    // Keeps a reference and no copy, so the client has to outlive this object. Being explicit, it
    // stops an ApiClient from turning into a DefaultApi unasked.
    explicit DefaultApi(ApiClient& client) : m_client(client) {}

    // Here the body comes first and xOnBehalfOf last; DiaryGetHistory and GetFriends have them the
    // other way round.
    CompareViaExternalIDOutput CompareViaExternalID(const CompareViaExternalIDInput& body, const std::string& xOnBehalfOf);
    std::string CreateProfile(const CreateProfileInput& body, const std::string& xOnBehalfOf);
    DiaryFinishDayOutput DiaryFinishDay(const std::string& profileid, const std::string& xOnBehalfOf,
                                        const DiaryFinishDayInput& body);
    DiaryHistoryOutput DiaryGetHistory(const std::string& profileid, const std::string& xOnBehalfOf, const Body2& body);
    // The body as a whole is optional: std::nullopt is not the same argument as a
    // DiaryRefreshDayInput whose members are all empty.
    DiaryRefreshDayOutput DiaryRefreshDay(const std::string& profileid, const std::string& xOnBehalfOf,
                                          const std::optional<DiaryRefreshDayInput>& body);
    std::string Economycheck(const std::string& bundleVersion, const std::string& appVersion);
    BundleManifest GetBundleManifest(const std::string& bundleName, const std::string& version, const std::string& xOnBehalfOf);
    BundleAndVersion GetBundleVersion(const std::string& bundleName, const std::string& xOnBehalfOf);
    std::vector<BundleAndVersion> GetBundleVersions(const std::string& xOnBehalfOf, const Body& body);
    GetBundleVersionsOutput GetBundleVersionsV2(const std::string& xOnBehalfOf, const Body1& body);
    ExternalIDsResponse GetExternalIDs(const std::string& profileid, const std::string& xOnBehalfOf);
    // Three strings in a row, with xOnBehalfOf first and not last as in GetProfile.
    GetFriendLevelScoreSuccess GetFriendLevelScore(const std::string& xOnBehalfOf, const std::string& friendid,
                                                   const std::string& levelid);
    GetFriendsSuccess GetFriends(const std::string& xOnBehalfOf, const GetFriendsBody& body);
    // Takes no xOnBehalfOf, like Economycheck, GetPing and WardrobeReport.
    GeneralOutput GetGeneral(const std::string& catver);
    // getScores has three states: true, false and std::nullopt for not given. It has no default,
    // so the caller must choose one.
    GetInventoryOutput GetInventory(const std::string& profileid, const std::string& xOnBehalfOf, std::optional<bool> getScores);
    std::string GetPing();
    std::string GetProfile(const std::string& profileid, const std::string& xOnBehalfOf);
    std::string GetProfiles(const std::string& xOnBehalfOf, const GetProfilesInput& body);
    GetShopOffersSuccessV2 GetShopOffersV2(const std::string& xOnBehalfOf, const GetShopOffersBodyV2& body);
    GetTournamentDefinitionOutput GetTournamentDefinition(const std::string& tournamentDefinitionID,
                                                          const std::string& xOnBehalfOf);
    // Shares its parameter list with GetTournamentStatus and LeaveTournament. devTimeOffset stands
    // before timezoneOffset, and as both have the same type a swap still compiles;
    // GetShopOffersBodyV2 declares the two in the opposite order.
    std::string GetTournamentReward(const std::string& profileid, const std::string& xOnBehalfOf,
                                    const std::string& bundleVersion, std::optional<int32_t> devTimeOffset,
                                    std::optional<int32_t> timezoneOffset, const std::optional<std::string>& danceStarRankID);
    std::string GetTournamentStatus(const std::string& profileid, const std::string& xOnBehalfOf,
                                    const std::string& bundleVersion, std::optional<int32_t> devTimeOffset,
                                    std::optional<int32_t> timezoneOffset, const std::optional<std::string>& danceStarRankID);
    std::string JoinTournament(const JoinTournamentInput& body, const std::string& profileid, const std::string& xOnBehalfOf);
    std::string LeaveTournament(const std::string& profileid, const std::string& xOnBehalfOf, const std::string& bundleVersion,
                                std::optional<int32_t> devTimeOffset, std::optional<int32_t> timezoneOffset,
                                const std::optional<std::string>& danceStarRankID);
    std::string Login(const std::string& xOnBehalfOf, const LoginV1Input& body);
    std::string LoginViaExternalID(const LoginViaExternalIDInput& body, const std::string& xOnBehalfOf);
    std::string LoginViaExternalIDV2(const LoginViaExternalIDV2Input& body, const std::string& xOnBehalfOf);
    std::string LookupExternalIDs(const LookupExternalIDsInput& body, const std::string& xOnBehalfOf);
    std::string MarkActiveExternalID(const std::string& profileid, const MarkActiveExternalIDInput& body,
                                     const std::string& xOnBehalfOf);
    OpenGachaSuccess OpenGacha(const std::string& xOnBehalfOf, const OpenGachaBody& body);
    std::string PostTournamentScore(const PostTournamentScoreInput& body, const std::string& profileid,
                                    const std::string& xOnBehalfOf);
    // Answers with the same type as GetExternalIDs and SetExternalIDsV2, so one piece of code can
    // handle all three.
    ExternalIDsResponse SetExternalIDs(const std::string& profileid, const SetExternalIDsInput& body,
                                       const std::string& xOnBehalfOf);
    ExternalIDsResponse SetExternalIDsV2(const std::string& profileid, const SetExternalIDsV2Input& body,
                                         const std::string& xOnBehalfOf);
    std::string SetInventory(const SetInventoryInput& body, const std::string& profileid, const std::string& xOnBehalfOf);
    // Body and answer have the same types as in OpenGacha, so only the method's name keeps the two
    // apart at the place of the call.
    OpenGachaSuccess SpinGacha(const std::string& xOnBehalfOf, const OpenGachaBody& body);
    std::string TournamentSkipWait(const TournamentSkipWaitInput& body, const std::string& profileid,
                                   const std::string& xOnBehalfOf);
    std::string UpdateProfile(const std::string& profileid, const UpdateProfileInput& body, const std::string& xOnBehalfOf);
    std::string WardrobeReport(const std::string& bundleVersion, const std::string& appVersion);

private:
    // Being a reference, it lets copies of this class share one client and rules out assigning one
    // DefaultApi to another.
    ApiClient& m_client;
};

} // namespace game::rest
