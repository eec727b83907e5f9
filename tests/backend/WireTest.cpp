// The exact form of what travels: others rely on it.
#include "TestBackend.h"
#include "backend/NetUtil.h"
#include "backend/OstrelID.h"
#include "backend/ReplyNode.h"
#include "backend/ServerReplies.h"
#include "backend/rest/ModelText.h"

#include <gmock/gmock.h>
#include <numeric>

using testing::ElementsAre;

namespace game {

namespace {

// Compares fixed texts in both directions, so a change that still reads its own output, but no
// longer the IDs already in use, is noticed.
TEST(OstrelID, TextAndBack) {
    OstrelID ones{.Client = true, .Prod = true};
    // With each bit set, a bit that gets lost on the way there or back changes the text.
    ones.ID.fill(255);
    const struct {
        OstrelID id;
        const char* text;
    } cases[] = {
        {{.Client = true, .Prod = true}, "52222-22222-22222-22222"},
        {{.Client = true, .ID = {1}}, "7C222-22222-22222-22222"},
        {ones, "9XRRW-K7P63-TQ9H3-942BX"},
    };
    for (const auto& [id, text] : cases) {
        EXPECT_EQ(id.Encode(), text);
        EXPECT_EQ(OstrelID::Decode(text), id);
    }
    // Decode takes the exact form or nothing. Refused are an empty text, one character too few,
    // missing dashes, an A, a small b although the capital is valid, and a dash where a character
    // belongs.
    for (const char* text : {"", "52222-22222-22222-2222", "52222222222222222222222", "5222A-22222-22222-22222",
                             "52222-22222-22222-2222b", "-5222-22222-22222-22222"})
        EXPECT_EQ(OstrelID::Decode(text), std::nullopt) << text;
    EXPECT_EQ(OstrelID::Decode(OstrelID::Generate("prod").Encode())->Prod, true);
}

// Members without a value are written as null and not left out, and the order is fixed, so the
// whole text can be compared.
TEST(Models, WriteEveryMemberInOrder) {
    EXPECT_EQ(
        rest::WriteModel(rest::LoginV1Input()),
        R"({"setExternalIDs":null,"csid":null,"setInventory":null,"updateProfile":null,"compareIDs":null,"inventorySummary":null})");
    engine::Json kv = engine::Json::Object();
    kv.Set("name", "Ines");
    EXPECT_EQ(rest::WriteModel(rest::UpdateProfileInput{kv, true, false, 1}),
              R"({"kv":{"name":"Ines"},"setKV":true,"get_csid":false,"tcv":1})");
    // An empty list is a value: it is written as [] while a list that isn't set would be null.
    EXPECT_EQ(rest::WriteModel(rest::TournamentScoreEvent{1, std::vector<rest::TournamentScoreMultiplier>()}),
              R"({"baseScore":1,"multipliers":[]})");
}

TEST(Models, ReadWhatFitsAndRefuseTheRest) {
    const auto read = [](const char* text) { return rest::ReadModel<rest::GetBundleVersionsOutput>(std::string(text)); };
    // Names fit whatever their case, so VERSIONS fills Versions. The unknown member is passed
    // over, and a null leaves the member without a value.
    const auto model = read(R"({"new":1,"VERSIONS":[{"BundleName":"Economy","Version":null}],"forceUpdate":false})");
    EXPECT_EQ(model.Versions->at(0).BundleName, "Economy");
    EXPECT_EQ(model.Versions->at(0).Version, std::nullopt);
    EXPECT_EQ(model.ForceUpdate, false);
    // In order: no JSON, a list instead of an object, an object instead of a list, a number
    // instead of a model, and a text instead of a bool. A wrong type throws rather than leaving
    // the member empty.
    for (const char* text : {"", "[]", "{\"versions\":{}}", "{\"versions\":[1]}", "{\"forceUpdate\":\"yes\"}"})
        EXPECT_THROW(read(text), std::runtime_error) << text;
}

// These texts show that a value is there without showing what it is: a proof becomes (secret), a
// key (bytes), key-value pairs (values) and a list (list).
TEST(Models, TellTheirMembersButNoSecrets) {
    EXPECT_EQ(rest::ToString(rest::ExternalID()), "class ExternalID {\n  Type: \n  Id: \n}\n");
    EXPECT_EQ(rest::ToString(rest::ExternalIDWithAuth{"test", "42", "proof"}),
              "class ExternalIDWithAuth {\n  Type: test\n  Id: 42\n  Auth: (secret)\n}\n");
    EXPECT_EQ(rest::ToString(rest::VerificationParams{"SHA1", "RSA", "MIGf"}),
              "class VerificationParams {\n  Hash: SHA1\n  KeyType: RSA\n  PublicKey: (bytes)\n}\n");
    rest::LoginV1Input login;
    login.Csid = 7;
    login.UpdateProfile = rest::UpdateProfileInput{engine::Json::Object(), true, false, 1};
    // Set but empty, so it appears as (list), whereas SetInventory, which isn't set, leaves
    // nothing after its colon.
    login.CompareIDs.emplace();
    EXPECT_EQ(
        rest::ToString(login),
        "class LoginV1Input {\n  SetExternalIDs: \n  Csid: 7\n  SetInventory: \n  UpdateProfile: class UpdateProfileInput {\n"
        "  Kv: (values)\n  SetKV: True\n  GetCsid: False\n  Tcv: 1\n}\n\n  CompareIDs: (list)\n  InventorySummary: \n}\n");
    // Unlike WriteModel this breaks lines and indents them, but a missing value is null here too.
    EXPECT_EQ(rest::ToJson(rest::ExternalID{"test", {}}), "{\n  \"type\": \"test\",\n  \"id\": null\n}");
}

// The time is a text of year, month, day, hour, minute and second, followed by four more digits
// that count as well: further down, 0001 at the end is newer than 0000.
TEST(StoredProfile, KnowsWhenItWasMade) {
    BrixoOstrelUserProfile profile;
    EXPECT_FALSE(profile.GetKeyValueStore().contains("utc"));
    const BrixoOstrelUserProfile::KeyValueStore store{{"name", "Ines"}, {"pprof", "save"}, {"utc", "202602291159590001"}};
    profile.SetKeyValueStore(store);
    // The 29th of February 2026 can't be read, so the profile counts as made now instead of being
    // refused.
    EXPECT_NEAR(double((engine::GetUtcNow() - *profile.m_versionUtcTimestamp).count()), 0, 1e9) << "there is no such day";
    for (const char* const time : {"202602281159590001", "200001010000000000"}) {
        profile.SetKeyValueStore({{"name", "Ines"}, {"pprof", "save"}, {"utc", time}});
        // A readable time comes back digit for digit, including the last four, so storing a
        // profile doesn't change its age.
        EXPECT_EQ(profile.GetKeyValueStore().at("utc"), time);
    }
    LookupProfilesByExternalIDsOutput found;
    // Type and ID together name an account, so facebook_id 7 stays apart from test 7. Of the three
    // profiles for test 7 the newest dated one remains, and the undated one doesn't displace it.
    ASSERT_TRUE(found.TryParseInFromJSON(R"({"list": [
        {"id": {"type": "test", "id": "7"}, "profile": {"id": "old", "kv": {"utc": "202601010000000000"}}},
        {"id": {"type": "test", "id": "7"}, "profile": {"id": "new", "kv": {"utc": "202601010000000001"}}},
        {"id": {"type": "test", "id": "7"}, "profile": {"id": "undated"}},
        {"id": {"type": "facebook_id", "id": "7"}, "profile": {"id": "other"}}]})"));
    ASSERT_EQ(found.GetNumProfiles(), 2u);
    // The account comes second here although the answer names it first: the list doesn't keep the
    // answer's order.
    EXPECT_EQ(found.GetDataList().at(1).m_ostrelProfile.m_ostrelUserId, "new");
    EXPECT_FALSE(found.TryParseInFromJSON(R"({"list": [)"));
    EXPECT_EQ(found.GetNumProfiles(), 0u) << "of an earlier answer";
}

// Converts where a sensible value exists, gives an empty one where a member is missing, and throws
// where the path leads through something that can't have members.
TEST(ReplyNode, ReadsLeniently) {
    engine::Json json;
    std::string error;
    ASSERT_TRUE(engine::Json::Parse(
        R"({"n":3599.9,"t":"1500","big":1e300,"no":null,"yes":"TRUE","off":"False","o":{"a":1},"l":[1,2]})", json, error));
    const ReplyNode reply(&json);
    // The fraction is cut off, not rounded: 3599.9 gives 3599.
    EXPECT_EQ(reply["n"].GetInt64(), 3599);
    EXPECT_EQ(reply["t"].GetInt32(), 1500);
    // Too large for the type, so it ends at the limit instead of overflowing.
    EXPECT_EQ(reply["big"].GetInt32(), INT32_MAX);
    EXPECT_EQ(reply["o"].GetInt32(), 0);
    // As plain text a null reads as the word null. Whoever must tell it from a real text needs
    // GetOptionalText.
    EXPECT_EQ(reply["no"].GetText(), "null");
    EXPECT_EQ(reply["no"].GetOptionalText(), std::nullopt);
    EXPECT_EQ(reply["missing"]["too"].GetText(), "");
    // The word counts in any case, here TRUE, and a number counts as true when it isn't 0.
    EXPECT_TRUE(reply["yes"].GetBool() && reply["n"].GetBool());
    EXPECT_FALSE(reply["off"].GetBool() || reply["no"].GetBool() || reply["o"].GetBool());
    EXPECT_EQ(reply["l"].GetItems().size(), 2u);
    // Below a null an optional text is merely absent, but a number throws. A missing member, as in
    // the line with "too", is milder and gives an empty text.
    EXPECT_EQ(reply["no"]["x"].GetOptionalText(), std::nullopt);
    EXPECT_THROW(reply["no"]["x"].GetInt32(), std::runtime_error);
    // Throws on the way, before a value is even asked for.
    EXPECT_THROW(reply["t"]["x"]["y"], std::runtime_error);
}

// The second argument isn't part of the answer: it is passed through into DanceStarRankID. The
// score arrives as text and is still read as a number.
TEST(TournamentReply, NeedsAStatus) {
    GetTournamentStatusOutput result;
    ASSERT_TRUE(result.TryParseInFromJSON(
        R"({"status":"Entered","timeRemaining":3599.9,"players":[{"profileid":"ABCDE","score":"1500"}]})", "rookie"));
    EXPECT_EQ(result.m_leaderboard->Status, LeaderboardStatus::Entered);
    EXPECT_EQ(result.m_leaderboard->TimeRemaining, 3599);
    EXPECT_EQ(result.m_leaderboard->DanceStarRankID, "rookie");
    EXPECT_EQ(result.m_leaderboard->Players->at(0).Score, 1500);
    // Times far beyond the range must not wrap round. The end stays after the moment of the
    // answer, and the end of the cooldown before it.
    ASSERT_TRUE(result.TryParseInFromJSON(R"({"status":"Entered","timeRemaining":1e300,"cooldownTime":-1e300})", ""));
    EXPECT_GT(result.m_leaderboard->EndTime(), result.m_leaderboard->Timestamp.GetUtc());
    EXPECT_LT(result.m_leaderboard->CooldownEndTime(), result.m_leaderboard->Timestamp.GetUtc());
    // A status is required and its case matters, so "entered" is refused. A reward that is no
    // object spoils the whole answer.
    for (const char* text : {"", "{}", R"({"status":"entered"})", R"({"status":"Entered","reward":7})"}) {
        EXPECT_FALSE(result.TryParseInFromJSON(text, "")) << text;
        // A failed reading also removes the leaderboard of the answer before, so nobody goes on
        // with old data.
        EXPECT_EQ(result.m_leaderboard, nullptr) << text;
    }
}

// The parameters are sorted by name and not escaped, so both sides get the same text whatever
// order the address has. The last line is the SHA-1 of the body, here that of an empty one.
TEST(Signing, CoversMethodPathQueryAndBody) {
    EXPECT_EQ(
        rest::GetTextToSign("GET", "/tournaments/v1/profile/A/", {{"timezoneOffset", "-120"}, {"bundleVersion", "1 2"}}, ""),
        "GET\n/tournaments/v1/profile/A/\nbundleVersion=1 2&timezoneOffset=-120\n\n\nda39a3ee5e6b4b0d3255bfef95601890afd80709");
    // The plain form would be +/8= here. The form for addresses has - and _ instead and no
    // padding.
    EXPECT_EQ(rest::EncodeBase64Url("\xFB\xFF"), "-_8");
    // Blanks, line breaks, angle brackets and letters outside ASCII disappear, and what surrounds
    // them closes up: "1 2" becomes 12.
    EXPECT_EQ(rest::RemoveIllegal("https://a.b/c?d=1 2\n<é>"), "https://a.b/c?d=12");
    const rest::KeyPair keys = rest::KeyPair::Generate();
    const std::string signature = rest::Sign("text", keys.PrivateKey);
    // These are raw bytes. They need EncodeBase64Url before they can stand in a header.
    EXPECT_EQ(signature.size(), 128u);
    EXPECT_TRUE(rest::IsSignedBy("text", signature, keys.PublicKey));
    // One changed letter is enough, and so is another player's key. A text that is no key gives
    // false as well instead of throwing.
    EXPECT_FALSE(rest::IsSignedBy("texT", signature, keys.PublicKey));
    EXPECT_FALSE(rest::IsSignedBy("text", signature, rest::KeyPair::Generate().PublicKey));
    EXPECT_FALSE(rest::IsSignedBy("text", signature, "no key"));
}

// Takes the place of the network for as long as it lives. It answers at once on the sender's
// thread, so the request can be looked at as soon as the call returns, and it remembers just the
// latest one.
struct Recorder final : engine::HttpTransport {
    Recorder() { engine::SetHttpTransport(this); }
    ~Recorder() override { engine::SetHttpTransport(nullptr); }
    void Send(std::shared_ptr<engine::HttpOperation> operation) override {
        request = operation->GetRequest();
        // An empty object, which the models can read because a missing member is no error.
        operation->Finish({.status = status, .body = "{}"});
    }
    std::string GetHeader(std::string_view name) const {
        const auto found = std::ranges::find(request.headers, name, &engine::HttpHeader::name);
        // A word instead of an exception, so a test can compare a header that must be absent like
        // any other. The name has to match exactly, case included.
        return found == request.headers.end() ? "none" : found->value;
    }
    engine::HttpRequest request;
    int status = 200;
};

// What leaves the device, and what the signature in it covers.
TEST(ApiClient, SendsAndSignsEachKindOfRequest) {
    Recorder sent;
    // The escaped blank in the base address shows the difference: the address keeps %20, while the
    // signed text has a real blank in "/api v1/".
    rest::ApiClient client("https://host/api%20v1/");
    rest::DefaultApi api(client);
    const rest::KeyPair keys = rest::KeyPair::Generate();
    // Belongs to player A alone. Calls on behalf of somebody else find no key and go out unsigned.
    client.Authenticator.AddSigningInfo({"player A", "token", keys.PrivateKey, keys.PublicKey});
    client.AddDefaultHeader("User-Agent", "brixo-quibs/1.2.3 (Android)");
    const std::string nothing = "da39a3ee5e6b4b0d3255bfef95601890afd80709";

    // The address is what gets sent after the base, with its parameters in the order of the call.
    // The signed text has them sorted and unescaped, so danceStarRankID comes before
    // timezoneOffset there. A parameter without a value appears in neither. The friend "../B?" is
    // sent as ..%2FB%3F, so a name can't change the path or begin a query.
    const struct {
        std::function<void()> call;
        const char* address;
        std::string isSigned;
    } cases[] = {
        {[&] { api.GetTournamentStatus("A", "player A", "1 2", {}, -120, "a&b"); },
         "GET tournaments/v1/profile/A/?bundleVersion=1%202&timezoneOffset=-120&danceStarRankID=a%26b",
         "GET\n/api v1/tournaments/v1/profile/A/\nbundleVersion=1 2&danceStarRankID=a&b&timezoneOffset=-120\n\n\n" + nothing},
        {[&] { api.GetInventory("A", "player A", true); }, "GET inv/v1/A/?getScores=True",
         "GET\n/api v1/inv/v1/A/\ngetScores=True\n\n\n" + nothing},
        {[&] { api.GetFriendLevelScore("player A", "../B?", "Chapter 1/2"); },
         "GET friends/v1/..%2FB%3F/levelscore/Chapter%201%2F2",
         "GET\n/api v1/friends/v1/../B?/levelscore/Chapter 1/2\n\n\n\n" + nothing},
        {[&] { api.DiaryRefreshDay("A", "player A", {}); }, "POST diary/v1/refreshday/A/",
         "POST\n/api v1/diary/v1/refreshday/A/\n\n\n\n" + nothing},
        {[&] { api.GetBundleVersionsV2("player A", {std::vector<std::string>{"é"}}); }, "POST updates/v2/getversions",
         "POST\n/api v1/updates/v2/getversions\n\n\n\nbac8e9238ed771ef76f45602c36e42a9c55b0407"},
    };
    for (const auto& [call, address, isSigned] : cases) {
        SCOPED_TRACE(address);
        call();
        const engine::HttpRequest& request = sent.request;
        const std::string method = request.method + " ";
        EXPECT_EQ(method + request.url, std::string(address).insert(method.size(), "https://host/api%20v1/"));
        EXPECT_EQ(sent.GetHeader("User-Agent"), "brixo-quibs/1.2.3 (Android)");
        // Without a body there is no content to describe. The diary call shows that this holds for
        // a POST too.
        EXPECT_EQ(sent.GetHeader("Content-Type"), request.body.empty() ? "none" : "application/json");
        EXPECT_EQ(sent.GetHeader("X-OnBehalfOf"), "none");
        const std::string authorisation = sent.GetHeader("QVAuthorisation");
        // This variable shares its name with the namespace. Before :: the compiler looks for
        // namespaces and types, so rest::EncodeBase64Url still works.
        const std::string rest = ", SignedHeaders=, Key=" + rest::EncodeBase64Url(keys.PublicKey) + ", Token=token";
        const std::string begin = "QV-AUTH2 Signature=";
        ASSERT_TRUE(authorisation.starts_with(begin) && authorisation.ends_with(rest)) << authorisation;
        // The keys are new in each run, so the signature can't be compared with a fixed text. It
        // is cut out from between the known beginning and end and checked with the public key.
        const std::string signature = authorisation.substr(begin.size(), authorisation.size() - begin.size() - rest.size());
        // If it can't be decoded, an empty signature is checked, which ends in a failed
        // expectation and not in an exception.
        EXPECT_TRUE(rest::IsSignedBy(isSigned, rest::DecodeBase64Url(signature).value_or(""), keys.PublicKey));
    }
    // Without a key the player is merely named in a header.
    api.GetProfile("A", "player B"); // whose key is not here
    EXPECT_EQ(sent.GetHeader("X-OnBehalfOf"), "player B");
    EXPECT_EQ(sent.GetHeader("QVAuthorisation"), "none");
    sent.status = 404;
    // A refusal arrives as an exception that carries the status and the answer's body, so callers
    // can still read what the server said.
    try {
        api.GetProfile("A", "player A");
        FAIL();
    } catch (const rest::ApiException& refusal) {
        EXPECT_EQ(refusal.ErrorCode, 404);
        EXPECT_EQ(refusal.ErrorContent, "{}");
    }
}

TEST(ApiClient, SendsForms) {
    Recorder sent;
    rest::ApiClient client("https://host/");
    // A blank becomes %20 and not +, and the & inside a value is escaped, or it would begin
    // another field. The fields keep their order.
    client.CallApi({.method = "POST", .path = "/", .form = {{"name", "Ines & Bo"}, {"day", "3"}}});
    EXPECT_EQ(sent.GetHeader("Content-Type"), "application/x-www-form-urlencoded");
    EXPECT_EQ(sent.request.body, "name=Ines%20%26%20Bo&day=3");

    // A file may hold what would end its part, and have a name that would end its line
    client.CallApi(
        {.method = "POST",
         .path = "/",
         .form = {{"day", "3"}},
         .files = {{.name = "log", .content = "--brixo-form--", .fileName = "a\"\r\nb", .contentType = "text/plain"}}});
    // The content holds the usual boundary, so the client lengthens it by -x until nothing in the
    // file can be taken for the end of a part.
    EXPECT_EQ(sent.GetHeader("Content-Type"), "multipart/form-data; boundary=brixo-form-x");
    // The quote and the line break in the file name are escaped as %22%0D%0A, so they can't end
    // the name or begin another header. The content itself travels unchanged.
    EXPECT_EQ(sent.request.body, "--brixo-form-x\r\nContent-Disposition: form-data; name=\"day\"\r\n\r\n3\r\n"
                                 "--brixo-form-x\r\nContent-Disposition: form-data; name=\"log\"; filename=\"a%22%0D%0Ab\"\r\n"
                                 "Content-Type: text/plain\r\n\r\n--brixo-form--\r\n--brixo-form-x--\r\n");
    // Reads the file from the disk, with a path relative to the working directory, and keeps the
    // last part of the path as its name. A missing file throws instead of being sent empty.
    const rest::FileParameter file = rest::ParameterToFile("mark", "content/scenes/Boot.json");
    EXPECT_EQ(file.fileName, "Boot.json");
    EXPECT_FALSE(file.content.empty());
    EXPECT_THROW(rest::ParameterToFile("mark", "content/none"), std::runtime_error);
}

TEST(ApiClient, WritesValuesAndKeys) {
    // 3,600,050 milliseconds are one hour and 50 milliseconds, hence 01:00:00 and .0500000: the
    // fraction has seven digits.
    const engine::TimePoint time = std::chrono::sys_days(std::chrono::year(2026) / 3 / 5) + std::chrono::milliseconds(3'600'050);
    EXPECT_EQ(rest::ParameterToString(time), "2026-03-05T01:00:00.0500000Z");
    EXPECT_EQ(rest::ParameterToString(std::vector<std::string>{"a", "b"}), "a,b");
    // A literal would sooner turn into a bool than into a std::string, so this checks that it
    // isn't written as True.
    EXPECT_EQ(rest::ParameterToString("text"), "text");
    EXPECT_EQ(rest::ParameterToString(true), "True");
    rest::ApiClient client("https://host/");
    client.SetApiKey("maps", "1234", "Bearer");
    client.SetApiKey("mail", "5678");
    // The prefix is set before the key with a blank between them. A key without a prefix stands
    // alone, and an unknown name gives an empty text.
    EXPECT_EQ(client.GetApiKeyWithPrefix("maps"), "Bearer 1234");
    EXPECT_EQ(client.GetApiKeyWithPrefix("mail"), "5678");
    EXPECT_EQ(client.GetApiKeyWithPrefix("other"), "");
}

// The patience belongs to the client and is given to each request as its longest silence: 7 at
// first, and 60 for what is sent after BePatient.
TEST(ApiClient, IsPatientOnceTheGameNoLongerWaits) {
    struct Silence final : engine::HttpTransport {
        void Send(std::shared_ptr<engine::HttpOperation> operation) override {
            patience.push_back(operation->GetRequest().longestSilence);
            operation->Finish({.error = "nothing came"});
        }
        std::vector<double> patience;
    } silence;
    engine::SetHttpTransport(&silence);
    rest::ApiClient client("https://host/");
    client.CallApi({.method = "GET", .path = "/"});
    client.CallApi({.method = "GET", .path = "/"});
    client.BePatient();
    client.CallApi({.method = "GET", .path = "/"});
    EXPECT_THAT(silence.patience, ElementsAre(7, 7, 60));
    // Must happen before silence goes out of scope, because the engine keeps just its address.
    engine::SetHttpTransport(nullptr);
}

TEST(RetryPauses, GrowUntilTheTimeIsOver) {
    std::vector<int64_t> pauses;
    std::chrono::milliseconds elapsed{0};
    // Next gets the time that has passed and returns the next pause, or nothing once that pause
    // would lead beyond the limit.
    for (RetryPauses next{std::chrono::seconds(10)}; const auto pause = next.Next(elapsed); elapsed += *pause)
        pauses.push_back(pause->count());
    // Each pause is half as long again as the last, cut to whole milliseconds: 45 gives 67, and 67
    // gives 100. The twelve add up to 7606. The next would be 3829 and end at 11435, beyond the
    // 10000 allowed, so it isn't given.
    EXPECT_THAT(pauses, ElementsAre(30, 45, 67, 100, 150, 225, 337, 505, 757, 1135, 1702, 2553));
}

TEST(RetryPauses, CountTheTimeOfTheAttemptsToo) {
    // Counts the first attempt before any pause. Each further round adds the pause and the time of
    // the attempt that follows it.
    const auto countAttempts = [](std::chrono::milliseconds each, std::chrono::seconds longest = std::chrono::seconds(100)) {
        int count = 1;
        std::chrono::milliseconds elapsed = each;
        for (RetryPauses next{std::chrono::seconds(10), longest}; const auto pause = next.Next(elapsed); elapsed += *pause + each)
            ++count;
        return count;
    };
    EXPECT_EQ(countAttempts(std::chrono::milliseconds(0)), 13);
    // After eight attempts and seven pauses, 8954 milliseconds have passed. A pause of 505 still
    // ends at 9459, so there is a ninth attempt, and after it the time is over. Attempts of 4000
    // end at 4000, 8030 and 12075, which makes three.
    EXPECT_EQ(countAttempts(std::chrono::milliseconds(1000)), 9);
    EXPECT_EQ(countAttempts(std::chrono::milliseconds(4000)), 3);
    EXPECT_EQ(countAttempts(std::chrono::milliseconds(7000)), 2);
    // One attempt of 7 seconds is longer than the 5 given here, so there is no second one although
    // the 10 seconds aren't used up.
    EXPECT_EQ(countAttempts(std::chrono::milliseconds(7000), std::chrono::seconds(5)), 1) << "it hangs";
}

TEST(NetUtil, WaitsLongerEachTime) {
    double pause = 0;
    std::vector<double> pauses;
    for (int i = 0; i < 9; ++i)
        pauses.push_back(pause = NetUtil::GetBackOffTimeForDiary(pause));
    pauses.resize(3);
    EXPECT_THAT(pauses, ElementsAre(1, 2.5, 4.75));
    // The pause stops growing at 30. Nine rounds are enough to get there.
    EXPECT_EQ(pause, 30);
}

TEST(OstrelRequestOutcome, SaysWhetherToTryAgain) {
    // Codes from 600 on are the game's own and lie outside those of HTTP. A lost connection, a 503
    // and an unreadable answer may go better next time, whereas a 404 or a missing profile stays
    // as it is. A code without a name shows its number twice.
    const struct {
        int code;
        bool isRetried;
        const char* text;
    } cases[] = {{0, true, "0 (NetworkError)"},
                 {200, false, "200 (OK)"},
                 {404, false, "404 (NotFound)"},
                 {503, true, "503 (503)"},
                 {600, true, "600 (UnspecifiedError)"},
                 {601, false, "601 (ProfileNotFound)"},
                 {602, true, "602 (ResponseParseFailure)"},
                 {603, false, "603 (FakeNoInternet)"}};
    for (const auto& [code, isRetried, text] : cases) {
        OstrelRequestOutcome outcome;
        outcome.Set(code);
        EXPECT_EQ(outcome.IsRetryError(), isRetried) << code;
        EXPECT_EQ(outcome.GetErrorCodeInfoStr(), text);
    }
    // With false even a lost connection is no reason for another attempt.
    EXPECT_FALSE(OstrelRequestOutcome(RequestErrorCode::NetworkError).IsRetryError(false));
}

class Calls : public test::Backend {};

TEST_F(Calls, ADealThatWasBoughtStaysForTheDay) {
    StartGame();
    Gain("coins", 400);
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const auto offers = std::make_shared<GetShopOffersOutput>();
    // Doesn't just read: each call asks the server again and replaces the content of offers, which
    // hasClothes and the loops below look at.
    const auto getIDs = [&] {
        Run(manager->GetShopOffers("v", offers));
        std::vector<std::string> ids;
        for (const auto& offer : offers->m_response.Offers.value())
            ids.push_back(offer.OfferInstanceID.value());
        return ids;
    };
    const auto hasClothes = [&] {
        return std::ranges::any_of(offers->m_response.Offers.value(),
                                   [](const auto& offer) { return offer.Items->at(0).Type == "CatalogueItem"; });
    };
    std::vector<std::string> before = getIDs();
    // A day without clothes has nothing to buy for this test. The IDs are fetched again on each
    // day, so before belongs to the day on which the purchase happens.
    for (int day = 0; day < 20 && !hasClothes(); ++day) { // some have only boosters
        time.MoveOn(24 * 60 * 60);
        before = getIDs();
    }
    int bought = 0;
    for (const auto& offer : offers->m_response.Offers.value()) {
        if (offer.Items->at(0).Type != "CatalogueItem")
            continue;
        Transaction purchase(TransactionType::ShopItem, TransactionEnvironment::Shop);
        purchase.shopOfferInstanceID = *offer.OfferInstanceID;
        // Nothing gained and 100 paid. The 400 coins from the beginning are enough for four
        // purchases.
        purchase.items.emplace_back("coins", 0, 100);
        purchase.items.emplace_back(*offer.Items->at(0).Id, 1);
        bought += Profile().Inventory.ApplyTransaction(purchase);
    }
    // Without a purchase the comparison at the end would prove nothing.
    EXPECT_GT(bought, 0);
    // The server has to know of the purchase before it is asked for the offers again.
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    EXPECT_EQ(getIDs(), before);
}

TEST_F(Calls, AClockThatWasAheadTakesNoGiftAway) {
    StartGame();
    manager->InitialiseAnalytics();
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const engine::TimePoint today = time.utc;
    const auto box = std::make_shared<OpenGachaOutput>();
    OpenGachaParams gift;
    gift.Gacha = "hatbox_free";
    gift.ShopOfferInstanceID = "freeGiftBox1Offer";
    // Counted from the same day and not from each other: first the clock is a month ahead, then it
    // is right again, then a day has passed. A gift taken in the supposed future must not block
    // those of the real days.
    for (const int day : {30, 0, 1}) {
        SCOPED_TRACE(day);
        time.utc = today + std::chrono::days(day);
        Run(manager->OpenGacha("v", gift, box));
        ASSERT_TRUE(box->m_requestOutcome.IsSuccess()) << box->m_requestOutcome.GetMessage();
        // Applied and uploaded before the second attempt, so the server knows that today's gift
        // has arrived.
        EXPECT_TRUE(Profile().Inventory.ApplyTransaction(
            *Transaction::FromBackend(*box->m_response.Transaction, TransactionEnvironment::Shop)));
        ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        Run(manager->OpenGacha("v", gift, box));
        EXPECT_EQ(box->m_requestOutcome.GetErrorCode(), 403) << "one a day";
    }
}

TEST_F(Calls, WhatTheWheelHasGivenIsBetterTheNextTime) {
    StartGame();
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const auto spin = std::make_shared<OpenGachaOutput>();
    for (int i = 0; i < 2; ++i) // the first time the player leaves before the wheel has stopped
        Run(manager->SpinGacha("v", "daily_wheel", "Free", "daily_wheel_1", 0, 0, {}, spin));
    const auto prize = Transaction::FromBackend(*spin->m_response.Transaction, TransactionEnvironment::DailyGiftFree);
    EXPECT_TRUE(Profile().Inventory.ApplyTransaction(*prize));
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const auto offers = std::make_shared<GetShopOffersOutput>();
    Run(manager->GetShopOffers("v", offers));
    const auto& all = offers->m_response.Offers.value();
    const auto wheel = std::ranges::find(all, "daily_wheel_1", [](const auto& offer) { return *offer.OfferInstanceID; });
    ASSERT_TRUE(wheel != all.end() && wheel->SpinnerUpgrades);
    // The upgrade belongs to the segment that won. A sum of 1 over all segments shows that the
    // abandoned spin hasn't counted.
    EXPECT_EQ(wheel->SpinnerUpgrades->at(size_t(prize->spinnerSegment)), 1);
    EXPECT_EQ(std::accumulate(wheel->SpinnerUpgrades->begin(), wheel->SpinnerUpgrades->end(), 0), 1);
}

TEST_F(Calls, FeaturesAskAndTheServerAnswers) {
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 400);
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // Holds the player's ID, despite its name.
    const std::string path = Profile().OstrelID;
    // Forgets the requests of the start, so the list at the end begins with the shop.
    line.TakePaths();

    const auto offers = std::make_shared<GetShopOffersOutput>();
    Run(manager->GetShopOffers("v", offers));
    EXPECT_TRUE(offers->m_requestOutcome.IsSuccess()) << offers->m_requestOutcome.GetMessage();
    EXPECT_EQ(offers->m_ostrelID, Profile().OstrelID);
    EXPECT_FALSE(offers->m_response.Offers->empty());

    const auto box = std::make_shared<OpenGachaOutput>();
    OpenGachaParams gift;
    gift.Gacha = "hatbox_free";
    gift.Source = "Free";
    gift.ShopOfferInstanceID = "freeGiftBox1Offer";
    Run(manager->OpenGacha("v", gift, box));
    // The 25 coins are what OneBox puts into a box.
    EXPECT_EQ(box->m_response.Transaction->Items->at(0).Gained, 25);
    EXPECT_TRUE(Profile().Inventory.ApplyTransaction(
        *Transaction::FromBackend(*box->m_response.Transaction, TransactionEnvironment::Shop)));
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    Run(manager->OpenGacha("v", gift, box));
    EXPECT_EQ(box->m_requestOutcome.GetErrorCode(), 403) << "one gift a day";
    // Without the offer this is no gift but a purchase for 1000 coins, and the player has 400 and
    // the 25 from the box.
    gift.ShopOfferInstanceID.clear();
    gift.Coins = 1000;
    Run(manager->OpenGacha("v", gift, box));
    EXPECT_EQ(box->m_requestOutcome.GetErrorCode(), 403) << "nobody pays with coins that he hasn't got";

    const auto spin = std::make_shared<OpenGachaOutput>();
    Run(manager->SpinGacha("v", "daily_wheel", "Free", "daily_wheel_1", 0, 0, {}, spin));
    EXPECT_TRUE(spin->m_response.Transaction && spin->m_response.Transaction->SpinnerSegment);

    const auto versions = std::make_shared<GetBundleVersionsOutput>();
    Run(manager->GetBundleVersions({"Economy", "Missing", ".."}, versions));
    // A bundle that doesn't exist is left out without spoiling the others, and ".." isn't followed
    // out of the folder.
    ASSERT_EQ(versions->m_versions.size(), 1u);
    const auto manifest = std::make_shared<GetBundleManifestOutput>();
    Run(manager->GetBundleManifest("Economy", versions->m_versions["Economy"], manifest));
    EXPECT_FALSE(manifest->m_manifest.Files->empty());

    const auto profiles = std::make_shared<BrixoOstrelManager::Profiles>();
    Run(manager->GetProfiles({path, "nobody"}, {"name"}, profiles));
    // The unknown ID is passed over and the player's own is found.
    EXPECT_EQ(profiles->size(), 1u);
    // One request for each call, in the order of the calls. The refused boxes appear once each, so
    // a 403 isn't tried again. The login in between is the Sync.
    EXPECT_THAT(line.TakePaths(),
                ElementsAre("POST /shop/v2/offers", "POST /gacha/v1/open", "POST /login/v1/", "POST /gacha/v1/open",
                            "POST /gacha/v1/open", "POST /gacha/v1/spin", "POST /updates/v2/getversions",
                            testing::StartsWith("GET /updates/v1/bundle/Economy/"), "POST /profiles/v1/get"));
}

TEST_F(Calls, ATournamentFromItsFirstLevelToItsReward) {
    StartGame();
    manager->InitialiseAnalytics();
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const auto reply = std::make_shared<GetTournamentStatusOutput>();
    Run(manager->GetTournamentStatus("v", reply));
    ASSERT_TRUE(reply->m_leaderboard) << reply->m_requestOutcome.GetMessage();
    EXPECT_EQ(reply->m_leaderboard->Status, LeaderboardStatus::Available);
    ASSERT_TRUE(reply->m_leaderboard->Definition);
    const std::string tournament = reply->m_leaderboard->TournamentID;
    const int32_t duration = reply->m_leaderboard->Definition->Duration;

    LeaderboardEntry score;
    score.Score = 1'000'000;
    // Joining twice must leave the player in the same tournament with the same score.
    for (int i = 0; i < 2; ++i) // here and below, the second time as if the answer had got lost
        Run(manager->JoinTournament("v", tournament, score, false, {}, reply));
    EXPECT_EQ(reply->FailureReason, "");
    EXPECT_EQ(reply->m_leaderboard->Status, LeaderboardStatus::Entered);
    EXPECT_EQ(reply->m_leaderboard->Players->at(0).OstrelID, Profile().OstrelID);
    EXPECT_GT(reply->m_leaderboard->CooldownTime, 0);

    const auto outcome = std::make_shared<OstrelRequestOutcome>();
    Run(manager->TournamentSkipWait({"Purchase", {}, {}}, outcome));
    EXPECT_TRUE(outcome->IsSuccess());
    // Comes instead of the server's answer, so the server doesn't see the second skip. That is why
    // one skipped cooldown is expected further down.
    line.stranger = engine::HttpResponse{.status = 204};
    Run(manager->TournamentSkipWait({"Purchase", {}, {}}, outcome));
    EXPECT_TRUE(outcome->IsSuccess()) << "an empty answer is one";
    line.stranger.reset();
    const std::string bucket = reply->m_leaderboard->BucketID;
    for (int i = 0; i < 2; ++i)
        Run(manager->PostTournamentScore("v", tournament, bucket, 1, score, {}, reply));
    // One million from joining and one from the level. The level was posted twice under the number
    // 1, so a repeated post that counted would make it three.
    EXPECT_EQ(reply->m_leaderboard->Players->at(0).Score, 2'000'000);
    EXPECT_EQ(reply->m_leaderboard->CooldownsSkipped, 1);

    // The time is over now, so a new level is refused with a reason that the game can recognise.
    time.MoveOn(duration);
    Run(manager->PostTournamentScore("v", tournament, bucket, 2, score, {}, reply));
    EXPECT_EQ(reply->FailureReason, GetTournamentStatusOutput::FailureReason_TournamentFinished);
    Run(manager->GetTournamentReward("v", reply));
    EXPECT_EQ(reply->m_leaderboard->Status, LeaderboardStatus::Finished);
    EXPECT_EQ(reply->m_leaderboard->Reward->Type, "TournamentCompleteReward");
    // The second reward is asked from a new server on the same folder, with boxes that now hold
    // 30. It is still 25, so the reward was fixed and stored when it was first given.
    boxes.coins = 30; // whoever opened another one
    server.emplace(settings);
    Run(manager->GetTournamentReward("v", reply));
    EXPECT_EQ(reply->m_leaderboard->Reward->Items->at(0).Gained, 25);
    // Leaving clears the way: the player can enter a tournament again.
    Run(manager->LeaveTournament("v", reply));
    EXPECT_EQ(reply->m_leaderboard->Status, LeaderboardStatus::Available);
}

TEST_F(Calls, TournamentsTakeTurnsOnlyOnceOneIsOver) {
    constexpr int kHours = 6;
    StartGame();
    manager->InitialiseAnalytics();
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    std::set<std::string> definitions;
    Leaderboard before;
    // Five weeks in steps of six hours are 140 questions. The step is also the tolerance below,
    // because a tournament may end anywhere between two of them.
    for (int hours = 0; hours < 5 * 7 * 24; hours += kHours) {
        const auto reply = std::make_shared<GetTournamentStatusOutput>();
        Run(manager->GetTournamentStatus("v", reply));
        const Leaderboard& cup = *reply->m_leaderboard;
        // Another ID is allowed if the tournament before had no more than one step left. In the
        // first round there was none before, and its empty leaderboard passes as well.
        EXPECT_TRUE(cup.TournamentID == before.TournamentID || before.TimeRemaining <= kHours * 60 * 60) << hours << " hours";
        definitions.insert(cup.DefinitionID);
        before = cup;
        time.MoveOn(kHours * 60 * 60);
    }
    // Within the five weeks both definitions must have had their turn, and no third one.
    EXPECT_EQ(definitions.size(), 2u);
}

TEST_F(Calls, DevelopersMayBeAheadOfTime) {
    StartGame();
    manager->InitialiseAnalytics();
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // Static, so it outlives the game and this test. It is reset at the end, or later tests would
    // send it too.
    BrixoOstrelManager::DevTimeOffsetNullable = 3600;
    Run(manager->GetShopOffers("v", std::make_shared<GetShopOffersOutput>()));
    EXPECT_THAT(line.requests.back().body, testing::HasSubstr(R"("devTimeOffset":3600)"));
    // Leaves the tournament's request as the first in the record. A POST carries the offset in its
    // body, a GET in its address.
    line.requests.clear();
    Run(manager->GetTournamentStatus("v", std::make_shared<GetTournamentStatusOutput>()));
    EXPECT_THAT(line.TakePaths().front(), testing::HasSubstr("devTimeOffset=3600&timezoneOffset="));
    BrixoOstrelManager::DevTimeOffsetNullable.reset();
}

TEST_F(Calls, AccountsLeadToTheirProfiles) {
    StartGame();
    manager->InitialiseAnalytics();
    const std::string id = Profile().OstrelID;
    EXPECT_TRUE(manager->AttemptToCreateAOstrelID());
    // While the first attempt is under way another one is refused, and the record below shows that
    // a single profile was asked for.
    EXPECT_FALSE(manager->AttemptToCreateAOstrelID()) << "one after the other";
    RunUntil([&] { return !manager->IsCloudLoadingOrSaving(); });
    EXPECT_EQ(line.TakePaths(), std::vector<std::string>{"POST /profiles/v1/"});

    const std::vector<ExternalIDStructure> accounts{{EExternalIDType::TEST, "mine", "proof"},
                                                    {EExternalIDType::TEST, "hers", "proof"}};
    const auto linked = std::make_shared<OstrelRequestOutcome>();
    // Just the first account is linked. The search for both therefore finds one profile, and the
    // unknown account is no error.
    Run(manager->SetExternalIDs(accounts[0], linked));
    EXPECT_TRUE(linked->IsSuccess()) << linked->GetMessage();
    const auto found = std::make_shared<LookupProfilesByExternalIDsOutput>();
    Run(manager->LookupExternalIDs(accounts, found));
    ASSERT_EQ(found->GetNumProfiles(), 1u) << found->m_requestOutcome.GetMessage();
    EXPECT_EQ(found->GetDataList()[0].m_ostrelProfile.m_ostrelUserId, id);
    const auto compared = std::make_shared<CompareViaExternalIDOutput>();
    Run(manager->CompareViaExternalID(accounts, 0, compared));
    // The phone is compared with its own profile, so the two must agree.
    EXPECT_TRUE(compared->m_success && compared->m_csidMatched);
    ASSERT_TRUE(compared->m_better && compared->m_better->size() == 1);
    EXPECT_EQ(compared->m_better->at(0).m_ID, "mine");
    ASSERT_NE(Sync(), ECloudSyncResult::Failed) << "the game itself goes there later";
}

TEST_F(Calls, TheWorkerAsksTheMainThread) {
    // Runs on a worker and hands a piece of work to the main thread. The ID is noted inside that
    // piece, so it tells where the work was really done. wasAnswered stays false if it wasn't
    // done.
    struct Question final : Job {
        explicit Question(BrixoOstrelManager& asked) : manager(asked) {}
        void DoJob() override {
            wasAnswered = manager.RunOnMainThread([this] { thread = std::this_thread::get_id(); });
        }
        void JobException(const std::exception&) override {}
        BrixoOstrelManager& manager;
        std::thread::id thread;
        bool wasAnswered = false;
    };
    StartGame();
    const auto question = std::make_shared<Question>(*manager);
    Run(manager->RunBasicJob(question));
    EXPECT_TRUE(question->wasAnswered);
    // The test's thread runs the frames, so to the game it is the main thread.
    EXPECT_EQ(question->thread, std::this_thread::get_id());
    const auto late = std::make_shared<Question>(*manager);
    // No frame follows, so the main thread can't answer. Ending the game has to release a worker
    // that waits, or DestroyEverything wouldn't return.
    manager->ScheduleNewJob(late);
    engine::DestroyEverything();
    EXPECT_FALSE(late->wasAnswered) << "nobody waits for a game that has ended";
}

TEST_F(Calls, SpoiltAnswersEndEveryCallAndTakeNothing) {
    failOnErrors = false;
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 400);
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    const std::string id = Profile().OstrelID;
    const auto cup = std::make_shared<GetTournamentStatusOutput>();
    Run(manager->GetTournamentStatus("v", cup));
    // Taken from a whole answer, before the spoiling begins, so that joining asks for a real
    // tournament.
    const std::string tournament = cup->m_leaderboard->TournamentID;
    OpenGachaParams box;
    box.Gacha = "hatbox_free";
    line.SpoilAnswers();
    // Forty rounds of 14 calls see 560 answers damaged in different places. Run fails if a call
    // doesn't come to its end.
    for (int round = 0; round < 40; ++round) {
        Run(manager->GetShopOffers("v", std::make_shared<GetShopOffersOutput>()));
        Run(manager->OpenGacha("v", box, std::make_shared<OpenGachaOutput>()));
        Run(manager->SpinGacha("v", "daily_wheel", "Free", "", 0, 0, {}, std::make_shared<OpenGachaOutput>()));
        Run(manager->GetTournamentStatus("v", cup));
        Run(manager->JoinTournament("v", tournament, {}, false, {}, cup));
        Run(manager->GetTournamentReward("v", cup));
        Run(manager->GetFriends({}, std::make_shared<GetFriendsOutput>()));
        Run(manager->GetFriendLevelScore(id, "1", std::make_shared<GetFriendLevelScoreOutput>()));
        Run(manager->GetProfiles({id}, {"name"}, std::make_shared<BrixoOstrelManager::Profiles>()));
        Run(manager->GetBundleVersions({"Economy"}, std::make_shared<GetBundleVersionsOutput>()));
        Run(manager->GetBundleManifest("Economy", "v", std::make_shared<GetBundleManifestOutput>()));
        Run(manager->DiaryFinishDay({}, std::make_shared<DiaryFinishDayOutput>()));
        Run(manager->DiaryGetHistory("1", std::make_shared<DiaryGetHistoryOutput>()));
        Run(manager->DiaryRefreshDay({}, std::make_shared<DiaryRefreshDayOutput>()));
    }
    // No answer was applied here, so a change would mean that a call had touched the inventory by
    // itself.
    EXPECT_EQ(Count("coins"), 400);
    EXPECT_EQ(Profile().OstrelID, id);
}

// A phone that leaves its Wi-Fi: one request is never answered, all others are at once.
class HangingLine : public Calls {
protected:
    HangingLine() {
        StartGame();
        manager->InitialiseAnalytics();
        EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        // Comes after the Sync, so there is something that the server doesn't know yet. The test
        // with the upload needs that.
        Gain("coins", 10);
        line.TakePaths();
    }
    // Only prepares the call. It starts when the routine is given to Run.
    engine::Routine OpenBox() {
        OpenGachaParams gift;
        gift.Gacha = "hatbox_free";
        gift.Source = "Free";
        return manager->OpenGacha("v", gift, box);
    }
    // Empties the record through TakePaths, so a second question would answer 0.
    int CountSentBoxes() { return int(std::ranges::count(line.TakePaths(), "POST /gacha/v1/open")); }

    void WaitAsPlayersDo(engine::Routine call) {
        // Both limits matter: giving up too early would punish slow connections, and giving up too
        // late would leave the player before a dead screen.
        const double start = engine::Clock::GetRealTime();
        Run(std::move(call));
        const double waited = engine::Clock::GetRealTime() - start;
        EXPECT_GE(waited, 15) << "slow servers have their time";
        EXPECT_LT(waited, 20);
    }
    void ExpectAllGoesOn() {
        Run(OpenBox());
        EXPECT_TRUE(box->m_response.Transaction) << "the next one is answered at once";
        EXPECT_EQ(Sync(), ECloudSyncResult::Success_Saved);
        // The boxes' content isn't applied in these tests, so what remains is what the constructor
        // gave.
        EXPECT_EQ(Count("coins"), 10);
    }

    const std::shared_ptr<OpenGachaOutput> box = std::make_shared<OpenGachaOutput>();
};

TEST_F(HangingLine, GivesThePlayerHisScreenBack) {
    line.Hang("/gacha/v1/open");
    WaitAsPlayersDo(OpenBox());
    EXPECT_TRUE(box->m_requestOutcome.IsOutcome(RequestErrorCode::NetworkError));
    // The call has given up and its operation is done. The server still receives the request now,
    // which the count of 1 confirms.
    EXPECT_FALSE(line.GoOn());
    EXPECT_EQ(CountSentBoxes(), 1);
    // Gives a late answer the frames in which it could wrongly reach the box.
    RunFrames(10);
    EXPECT_FALSE(box->m_response.Transaction) << "nobody looks at it any longer";
    ExpectAllGoesOn();
}

TEST_F(HangingLine, MayHoldACallBackThatNobodyWaitsFor) {
    line.Hang("/updates/v2/getversions");
    const auto versions = std::make_shared<GetBundleVersionsOutput>();
    const engine::RoutineHandle other = manager->StartRoutine(manager->GetBundleVersions({"Economy"}, versions));
    // The other call must be stuck first, so that the box has to wait behind it.
    RunUntil([&] { return line.IsHanging(); });
    WaitAsPlayersDo(OpenBox());
    EXPECT_TRUE(box->m_requestOutcome.IsOutcome(RequestErrorCode::NetworkError));
    // The player has given up on the box, but this call is still waiting: the patience for one
    // doesn't cut the other short.
    EXPECT_TRUE(line.GoOn()) << "it has all its time";
    RunUntil([&] { return !other.IsRunning(); });
    EXPECT_TRUE(versions->m_requestOutcome.IsSuccess());
    // The box was still waiting for its turn when the player gave up. Sending it afterwards would
    // open it for nobody, so it must not appear even now that the way is free.
    EXPECT_EQ(CountSentBoxes(), 0) << "a box that nobody would get";
    ExpectAllGoesOn();
}

TEST_F(HangingLine, DoesNotBreakOffAnUploadThatThePlayerNoLongerWaitsFor) {
    line.Hang("/login/v1/");
    const auto upload = std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>();
    WaitAsPlayersDo(manager->FlushToServer(upload));
    // The result tells the waiting player that it has failed, though the upload is still under
    // way. Until the server answers, the coins count as not sent.
    EXPECT_FALSE(upload->Success);
    EXPECT_TRUE(BrixoOstrelManager::IsTransactionFlushNeeded());
    EXPECT_TRUE(line.GoOn());
    RunUntil([&] { return !manager->IsCloudLoadingOrSaving(); });
    // The late answer still counts, so the same transactions aren't sent a second time.
    EXPECT_FALSE(BrixoOstrelManager::IsTransactionFlushNeeded());
    ExpectAllGoesOn();
}

TEST_F(Calls, WithoutAnIdentityNothingIsSent) {
    // No Sync follows, so there is no player yet on whose behalf a request could go.
    StartGame();
    const auto offers = std::make_shared<GetShopOffersOutput>();
    Run(manager->GetShopOffers("v", offers));
    // The 400 comes from the client itself, as the empty record below shows. The server wasn't
    // asked.
    EXPECT_EQ(offers->m_requestOutcome.GetErrorCode(), 400);
    EXPECT_EQ(offers->m_requestOutcome.GetMessage(), "Missing required parameter 'xOnBehalfOf' when calling GetShopOffersV2");
    EXPECT_TRUE(line.requests.empty());
}

TEST_F(Calls, TheServerRefusesStrangers) {
    StartGame();
    manager->InitialiseAnalytics();
    Gain("coins", 4);
    ASSERT_EQ(Sync(), ECloudSyncResult::Success_Saved);
    // The last request of the Sync is the login. Its method, headers and body are used again
    // below.
    const engine::HttpRequest signedRequest = line.requests.back();
    const auto send = [&](const std::string& authorisation, const std::string& body) {
        return server->Handle({signedRequest.method, "/login/v1/", {}, authorisation, body}).status;
    };
    // Taken by position: the authorisation is the second header that the client adds. Another
    // header before it would move it.
    const std::string authorisation = signedRequest.headers.at(1).value;
    // The unchanged request is accepted, so the refusals that follow come from what was changed.
    EXPECT_EQ(send(authorisation, signedRequest.body), 200);
    // One blank more in the body changes its hash, and the signature no longer fits.
    EXPECT_EQ(send(authorisation, signedRequest.body + " "), 401);
    EXPECT_EQ(send(authorisation + "x", signedRequest.body), 401);
    EXPECT_EQ(send("", signedRequest.body), 401);
    // A signature covers the method and the path, so one for the login opens nothing else.
    EXPECT_EQ(server->Handle({"GET", "/inv/v1/other/", {}, authorisation, ""}).status, 401);
    // An unknown address is answered with 404 even without a signature.
    EXPECT_EQ(server->Handle({"GET", "/nothing", {}, "", ""}).status, 404);
}

TEST_F(Calls, AHangingServerDoesNotHoldTheGameBack) {
    struct Silence final : engine::HttpTransport {
        // Keeps the operation without finishing it, like a server that accepts a request and falls
        // silent.
        void Send(std::shared_ptr<engine::HttpOperation> operation) override { operations.push_back(std::move(operation)); }
        std::vector<std::shared_ptr<engine::HttpOperation>> operations;
    } silence;
    StartGame();
    // Set after the start, which still needs answers.
    engine::SetHttpTransport(&silence);
    EXPECT_TRUE(manager->CloudSync(false));
    // The request must have left before the game ends, or the test wouldn't meet a worker that
    // waits.
    RunUntil([&] { return !silence.operations.empty(); });
    // Has to return without an answer. It does so by finishing the open operation itself, which
    // the line below checks.
    engine::DestroyEverything();
    EXPECT_TRUE(silence.operations[0]->IsDone());
}

} // namespace

} // namespace game
