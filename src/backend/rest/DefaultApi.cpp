/*
 * Offers the endpoints of the backend as blocking methods. Each one starts a temporary Operation
 * with a name for error texts, an HTTP method and a path template, fills in its parts through
 * chained calls, and ends with Send, which passes the collected ApiRequest to ApiClient::CallApi.
 * An answer with a status below 400 comes back as plain text or as a model read from it; other
 * outcomes leave as an ApiException. A required part that is empty throws while the chain is being
 * built, before anything is sent. The methods share no state but the client.
 */
#include "backend/rest/DefaultApi.h"

#include "backend/rest/ModelText.h"
#include "engine/net/Url.h"

#include <fmt/format.h>

namespace game::rest {

namespace {

// Puts a request together. Its parts are checked in the order in which they are given: the first one missing is told.
class Operation {
public:
    // The client is held by reference and the name as a bare pointer, so both must outlive the
    // Operation; the methods below pass a member and literals. The path is copied, because Path
    // rewrites it.
    Operation(ApiClient& client, const char* name, const char* method, const char* path) :
        m_client(client), m_name(name), m_request{.method = method, .path = path} {}

    // Puts the encoded value in place of its placeholder: with "42" for "profileid",
    // "/diary/v1/{profileid}/" becomes "/diary/v1/42/". The parameter must be spelled as in the
    // template; otherwise find gives npos and replace throws std::out_of_range.
    Operation& Path(std::string_view parameter, const std::string& value) {
        Require(parameter, value);
        // Doubled braces stand for literal ones in fmt, so "profileid" gives "{profileid}".
        const std::string placeholder = fmt::format("{{{}}}", parameter);
        m_request.path.replace(m_request.path.find(placeholder), placeholder.size(), engine::EncodeUrlPart(value));
        return *this;
    }
    // ApiClient takes an empty identity to mean that nobody signs. The check here keeps an
    // endpoint that needs one from being called without it by mistake.
    Operation& OnBehalfOf(const std::string& who) {
        Require("xOnBehalfOf", who);
        m_request.onBehalfOf = who;
        return *this;
    }
    // The value is stored unencoded: MakeUrl encodes it for the address, while the signature is
    // made from the plain one. There is no check for empty text, which is sent as "name=".
    template <class T>
    Operation& Query(const char* parameter, const T& value) {
        m_request.query.emplace_back(parameter, ParameterToString(value));
        return *this;
    }
    // Being more specialised, this overload is chosen for optionals. One without a value leaves
    // the parameter out of both address and signature, which differs from sending it empty.
    template <class T>
    Operation& Query(const char* parameter, const std::optional<T>& value) {
        return value ? Query(parameter, *value) : *this;
    }
    // An empty value is not refused here, and the header is added all the same.
    Operation& Header(const char* name, const std::string& value) {
        m_request.headers.push_back({name, value});
        return *this;
    }
    // The model becomes text at once, so the same bytes are later signed and sent.
    template <class Model>
    Operation& Body(const Model& model) {
        m_request.body = WriteModel(model);
        return *this;
    }
    // Without a model request.body stays unset: no JSON is sent, and the signature is made with an
    // empty text in its place.
    template <class Model>
    Operation& Body(const std::optional<Model>& model) {
        return model ? Body(*model) : *this;
    }

    std::string Send() const {
        engine::HttpResponse response = m_client.CallApi(m_request);
        // Status 0 means that no answer came, for example after Cancel, Close or a time-out.
        // Redirects count as success here: CallApi does not follow them, so a 302 gives back its
        // own body.
        if (response.status == 0 || response.status >= 400) {
            // Without a status the reason stands in error: a GetPing after Close throws with code
            // 0 and "Error calling GetPing: the game is closing".
            const std::string& content = response.status ? response.body : response.error;
            throw ApiException(response.status, fmt::format("Error calling {}: {}", m_name, content), content);
        }
        // A member of a local variable is not moved by itself on return, so without std::move the
        // whole body would be copied.
        return std::move(response.body);
    }
    // The inner Send() is the plain one, since Model can't be deduced from an empty argument list.
    // It throws for a failed call, so ReadModel sees only the bodies of successful ones.
    template <class Model>
    Model Send() const {
        return ReadModel<Model>(Send());
    }

private:
    // The code is 400, as if the backend had refused the request, though nothing was sent.
    // ErrorContent stays empty, as there is no answer to quote.
    void Require(std::string_view parameter, const std::string& value) const {
        if (value.empty())
            throw ApiException(400, fmt::format("Missing required parameter '{}' when calling {}", parameter, m_name));
    }

    ApiClient& m_client;
    const char* m_name;
    ApiRequest m_request;
};

} // namespace

// Body checks nothing, so its place before OnBehalfOf does not change which missing part is told.
CompareViaExternalIDOutput DefaultApi::CompareViaExternalID(const CompareViaExternalIDInput& body,
                                                            const std::string& xOnBehalfOf) {
    return Operation(m_client, "CompareViaExternalID", "POST", "/externalid/v1/compare")
        .Body(body)
        .OnBehalfOf(xOnBehalfOf)
        .Send<CompareViaExternalIDOutput>();
}

// The answer is handed over as plain text; reading it is up to the caller.
std::string DefaultApi::CreateProfile(const CreateProfileInput& body, const std::string& xOnBehalfOf) {
    return Operation(m_client, "CreateProfile", "POST", "/profiles/v1/").Body(body).OnBehalfOf(xOnBehalfOf).Send();
}

// With both strings empty the exception names profileid, whose check comes first. The slash at the
// end of the path belongs to the address and is signed with it.
DiaryFinishDayOutput DefaultApi::DiaryFinishDay(const std::string& profileid, const std::string& xOnBehalfOf,
                                                const DiaryFinishDayInput& body) {
    return Operation(m_client, "DiaryFinishDay", "POST", "/diary/v1/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Body(body)
        .Send<DiaryFinishDayOutput>();
}

// Here the fixed segment stands before the profile: "42" gives "/diary/v1/history/42", without a
// slash at the end.
DiaryHistoryOutput DefaultApi::DiaryGetHistory(const std::string& profileid, const std::string& xOnBehalfOf, const Body2& body) {
    return Operation(m_client, "DiaryGetHistory", "POST", "/diary/v1/history/{profileid}")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Body(body)
        .Send<DiaryHistoryOutput>();
}

// The one endpoint here whose model may be absent; the request is then still a POST, but has no
// JSON.
DiaryRefreshDayOutput DefaultApi::DiaryRefreshDay(const std::string& profileid, const std::string& xOnBehalfOf,
                                                  const std::optional<DiaryRefreshDayInput>& body) {
    return Operation(m_client, "DiaryRefreshDay", "POST", "/diary/v1/refreshday/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Body(body)
        .Send<DiaryRefreshDayOutput>();
}

// No identity is given, so the request carries neither a signature nor X-OnBehalfOf. Versions "7"
// and "3" give "/economycheck/v1?bundleVersion=7&appVersion=3"; both parameters are sent even when
// they are empty.
std::string DefaultApi::Economycheck(const std::string& bundleVersion, const std::string& appVersion) {
    return Operation(m_client, "Economycheck", "GET", "/economycheck/v1")
        .Query("bundleVersion", bundleVersion)
        .Query("appVersion", appVersion)
        .Send();
}

// The two placeholders are filled one after the other: "main" and "7" give
// "/updates/v1/bundle/main/7". An empty version is refused, so this can't turn into the address
// that GetBundleVersion uses.
BundleManifest DefaultApi::GetBundleManifest(const std::string& bundleName, const std::string& version,
                                             const std::string& xOnBehalfOf) {
    return Operation(m_client, "GetBundleManifest", "GET", "/updates/v1/bundle/{bundleName}/{version}")
        .Path("bundleName", bundleName)
        .Path("version", version)
        .OnBehalfOf(xOnBehalfOf)
        .Send<BundleManifest>();
}

BundleAndVersion DefaultApi::GetBundleVersion(const std::string& bundleName, const std::string& xOnBehalfOf) {
    return Operation(m_client, "GetBundleVersion", "GET", "/updates/v1/bundle/{bundleName}")
        .Path("bundleName", bundleName)
        .OnBehalfOf(xOnBehalfOf)
        .Send<BundleAndVersion>();
}

// The answer is read as a bare list, without an object around it.
std::vector<BundleAndVersion> DefaultApi::GetBundleVersions(const std::string& xOnBehalfOf, const Body& body) {
    return Operation(m_client, "GetBundleVersions", "POST", "/updates/v1/getversions")
        .OnBehalfOf(xOnBehalfOf)
        .Body(body)
        .Send<std::vector<BundleAndVersion>>();
}

// Unlike the first version, the answer is an object that holds the list next to the forceUpdate
// flag, so the two can't share a result type.
GetBundleVersionsOutput DefaultApi::GetBundleVersionsV2(const std::string& xOnBehalfOf, const Body1& body) {
    return Operation(m_client, "GetBundleVersionsV2", "POST", "/updates/v2/getversions")
        .OnBehalfOf(xOnBehalfOf)
        .Body(body)
        .Send<GetBundleVersionsOutput>();
}

// SetExternalIDs uses the same address with POST. The HTTP method tells them apart and is part of
// the signed text.
ExternalIDsResponse DefaultApi::GetExternalIDs(const std::string& profileid, const std::string& xOnBehalfOf) {
    return Operation(m_client, "GetExternalIDs", "GET", "/externalid/v1/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Send<ExternalIDsResponse>();
}

// The identity is checked before the path here, so xOnBehalfOf is the first to be told when
// several parts are missing.
GetFriendLevelScoreSuccess DefaultApi::GetFriendLevelScore(const std::string& xOnBehalfOf, const std::string& friendid,
                                                           const std::string& levelid) {
    return Operation(m_client, "GetFriendLevelScore", "GET", "/friends/v1/{friendid}/levelscore/{levelid}")
        .OnBehalfOf(xOnBehalfOf)
        .Path("friendid", friendid)
        .Path("levelid", levelid)
        .Send<GetFriendLevelScoreSuccess>();
}

GetFriendsSuccess DefaultApi::GetFriends(const std::string& xOnBehalfOf, const GetFriendsBody& body) {
    return Operation(m_client, "GetFriends", "POST", "/friends/v1").OnBehalfOf(xOnBehalfOf).Body(body).Send<GetFriendsSuccess>();
}

// The catalogue value travels as a header and not in the address. Nobody signs this request.
GeneralOutput DefaultApi::GetGeneral(const std::string& catver) {
    return Operation(m_client, "GetGeneral", "GET", "/general/v1/").Header("catver", catver).Send<GeneralOutput>();
}

// The flag has three states: true adds "?getScores=True", false adds "?getScores=False", and no
// value adds nothing, which leaves the choice to the backend.
GetInventoryOutput DefaultApi::GetInventory(const std::string& profileid, const std::string& xOnBehalfOf,
                                            std::optional<bool> getScores) {
    return Operation(m_client, "GetInventory", "GET", "/inv/v1/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Query("getScores", getScores)
        .Send<GetInventoryOutput>();
}

std::string DefaultApi::GetPing() {
    return Operation(m_client, "GetPing", "GET", "/").Send();
}

std::string DefaultApi::GetProfile(const std::string& profileid, const std::string& xOnBehalfOf) {
    return Operation(m_client, "GetProfile", "GET", "/profiles/v1/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

// "get" is a fixed segment and has no slash after it, whereas UpdateProfile posts to
// "/profiles/v1/{profileid}/".
std::string DefaultApi::GetProfiles(const std::string& xOnBehalfOf, const GetProfilesInput& body) {
    return Operation(m_client, "GetProfiles", "POST", "/profiles/v1/get").OnBehalfOf(xOnBehalfOf).Body(body).Send();
}

GetShopOffersSuccessV2 DefaultApi::GetShopOffersV2(const std::string& xOnBehalfOf, const GetShopOffersBodyV2& body) {
    return Operation(m_client, "GetShopOffersV2", "POST", "/shop/v2/offers")
        .OnBehalfOf(xOnBehalfOf)
        .Body(body)
        .Send<GetShopOffersSuccessV2>();
}

GetTournamentDefinitionOutput DefaultApi::GetTournamentDefinition(const std::string& tournamentDefinitionID,
                                                                  const std::string& xOnBehalfOf) {
    return Operation(m_client, "GetTournamentDefinition", "GET", "/tournaments/v1/definition/{tournamentDefinitionID}")
        .Path("tournamentDefinitionID", tournamentDefinitionID)
        .OnBehalfOf(xOnBehalfOf)
        .Send<GetTournamentDefinitionOutput>();
}

// Only bundleVersion is sent in each case. With "7", a timezoneOffset of 60 and no other options
// the query is "?bundleVersion=7&timezoneOffset=60"; an offset of 0 is a value and is sent as "0".
std::string DefaultApi::GetTournamentReward(const std::string& profileid, const std::string& xOnBehalfOf,
                                            const std::string& bundleVersion, std::optional<int32_t> devTimeOffset,
                                            std::optional<int32_t> timezoneOffset,
                                            const std::optional<std::string>& danceStarRankID) {
    return Operation(m_client, "GetTournamentReward", "GET", "/tournaments/v1/profile/{profileid}/reward")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Query("bundleVersion", bundleVersion)
        .Query("devTimeOffset", devTimeOffset)
        .Query("timezoneOffset", timezoneOffset)
        .Query("danceStarRankID", danceStarRankID)
        .Send();
}

// Four operations share this address and differ by HTTP method: GET asks for the status, PUT
// joins, DELETE leaves and POST hands in a score. A wrong method would thus reach another
// operation instead of failing as an unknown address.
std::string DefaultApi::GetTournamentStatus(const std::string& profileid, const std::string& xOnBehalfOf,
                                            const std::string& bundleVersion, std::optional<int32_t> devTimeOffset,
                                            std::optional<int32_t> timezoneOffset,
                                            const std::optional<std::string>& danceStarRankID) {
    return Operation(m_client, "GetTournamentStatus", "GET", "/tournaments/v1/profile/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Query("bundleVersion", bundleVersion)
        .Query("devTimeOffset", devTimeOffset)
        .Query("timezoneOffset", timezoneOffset)
        .Query("danceStarRankID", danceStarRankID)
        .Send();
}

// The model is written before the profile is checked, but an empty profileid still throws before
// anything is sent.
std::string DefaultApi::JoinTournament(const JoinTournamentInput& body, const std::string& profileid,
                                       const std::string& xOnBehalfOf) {
    return Operation(m_client, "JoinTournament", "PUT", "/tournaments/v1/profile/{profileid}/")
        .Body(body)
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

// The details go in the query, as in GetTournamentStatus, and not in a JSON body as for joining.
std::string DefaultApi::LeaveTournament(const std::string& profileid, const std::string& xOnBehalfOf,
                                        const std::string& bundleVersion, std::optional<int32_t> devTimeOffset,
                                        std::optional<int32_t> timezoneOffset,
                                        const std::optional<std::string>& danceStarRankID) {
    return Operation(m_client, "LeaveTournament", "DELETE", "/tournaments/v1/profile/{profileid}/")
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Query("bundleVersion", bundleVersion)
        .Query("devTimeOffset", devTimeOffset)
        .Query("timezoneOffset", timezoneOffset)
        .Query("danceStarRankID", danceStarRankID)
        .Send();
}

// The answer is not kept here: the caller gets the text, and later calls sign with what
// Authenticator holds by then.
std::string DefaultApi::Login(const std::string& xOnBehalfOf, const LoginV1Input& body) {
    return Operation(m_client, "Login", "POST", "/login/v1/").OnBehalfOf(xOnBehalfOf).Body(body).Send();
}

std::string DefaultApi::LoginViaExternalID(const LoginViaExternalIDInput& body, const std::string& xOnBehalfOf) {
    return Operation(m_client, "LoginViaExternalID", "POST", "/externalid/v1/login").Body(body).OnBehalfOf(xOnBehalfOf).Send();
}

// Differs from the first version in path and input model; the answer is plain text in both.
std::string DefaultApi::LoginViaExternalIDV2(const LoginViaExternalIDV2Input& body, const std::string& xOnBehalfOf) {
    return Operation(m_client, "LoginViaExternalIDV2", "POST", "/externalid/v2/login").Body(body).OnBehalfOf(xOnBehalfOf).Send();
}

std::string DefaultApi::LookupExternalIDs(const LookupExternalIDsInput& body, const std::string& xOnBehalfOf) {
    return Operation(m_client, "LookupExternalIDs", "POST", "/externalid/v1/lookup").Body(body).OnBehalfOf(xOnBehalfOf).Send();
}

// The path belongs to v2, although the method has no V2 in its name.
std::string DefaultApi::MarkActiveExternalID(const std::string& profileid, const MarkActiveExternalIDInput& body,
                                             const std::string& xOnBehalfOf) {
    return Operation(m_client, "MarkActiveExternalID", "POST", "/externalid/v2/{profileid}/activate")
        .Path("profileid", profileid)
        .Body(body)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

// SpinGacha takes and returns the same models, so only the last segment of the path tells the two
// apart.
OpenGachaSuccess DefaultApi::OpenGacha(const std::string& xOnBehalfOf, const OpenGachaBody& body) {
    return Operation(m_client, "OpenGacha", "POST", "/gacha/v1/open").OnBehalfOf(xOnBehalfOf).Body(body).Send<OpenGachaSuccess>();
}

std::string DefaultApi::PostTournamentScore(const PostTournamentScoreInput& body, const std::string& profileid,
                                            const std::string& xOnBehalfOf) {
    return Operation(m_client, "PostTournamentScore", "POST", "/tournaments/v1/profile/{profileid}/")
        .Body(body)
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

ExternalIDsResponse DefaultApi::SetExternalIDs(const std::string& profileid, const SetExternalIDsInput& body,
                                               const std::string& xOnBehalfOf) {
    return Operation(m_client, "SetExternalIDs", "POST", "/externalid/v1/{profileid}/")
        .Path("profileid", profileid)
        .Body(body)
        .OnBehalfOf(xOnBehalfOf)
        .Send<ExternalIDsResponse>();
}

// The input has a model of its own, but the answer is read as the same ExternalIDsResponse as in
// the first version.
ExternalIDsResponse DefaultApi::SetExternalIDsV2(const std::string& profileid, const SetExternalIDsV2Input& body,
                                                 const std::string& xOnBehalfOf) {
    return Operation(m_client, "SetExternalIDsV2", "POST", "/externalid/v2/{profileid}/")
        .Path("profileid", profileid)
        .Body(body)
        .OnBehalfOf(xOnBehalfOf)
        .Send<ExternalIDsResponse>();
}

// Posts to the address that GetInventory reads, but returns plain text and not a model.
std::string DefaultApi::SetInventory(const SetInventoryInput& body, const std::string& profileid,
                                     const std::string& xOnBehalfOf) {
    return Operation(m_client, "SetInventory", "POST", "/inv/v1/{profileid}/")
        .Body(body)
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

OpenGachaSuccess DefaultApi::SpinGacha(const std::string& xOnBehalfOf, const OpenGachaBody& body) {
    return Operation(m_client, "SpinGacha", "POST", "/gacha/v1/spin").OnBehalfOf(xOnBehalfOf).Body(body).Send<OpenGachaSuccess>();
}

// The extra segment "skipwait" keeps this POST apart from the one of PostTournamentScore.
std::string DefaultApi::TournamentSkipWait(const TournamentSkipWaitInput& body, const std::string& profileid,
                                           const std::string& xOnBehalfOf) {
    return Operation(m_client, "TournamentSkipWait", "POST", "/tournaments/v1/profile/{profileid}/skipwait")
        .Body(body)
        .Path("profileid", profileid)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

// Path comes first, so an empty profileid throws before the model is written.
std::string DefaultApi::UpdateProfile(const std::string& profileid, const UpdateProfileInput& body,
                                      const std::string& xOnBehalfOf) {
    return Operation(m_client, "UpdateProfile", "POST", "/profiles/v1/{profileid}/")
        .Path("profileid", profileid)
        .Body(body)
        .OnBehalfOf(xOnBehalfOf)
        .Send();
}

// The path names a CSV file, so the text goes back as it is and not through ReadModel. As with
// Economycheck, nobody signs.
std::string DefaultApi::WardrobeReport(const std::string& bundleVersion, const std::string& appVersion) {
    return Operation(m_client, "WardrobeReport", "GET", "/economycheck/v1/wardrobe.csv")
        .Query("bundleVersion", bundleVersion)
        .Query("appVersion", appVersion)
        .Send();
}

} // namespace game::rest
