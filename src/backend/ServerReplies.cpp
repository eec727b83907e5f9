/*
 * Turns the texts of backend answers into the output structs that callers look at. A
 * TryParseInFromJSON hands its text and a lambda to ReadReply, which parses the text, lends the
 * tree to the lambda as a ReplyNode and turns an exception into false. The lambda fills the
 * members in turn, with small readers for profiles, tokens and leaderboards. An output can be
 * parsed into again, so each method has to settle what becomes of the values of an earlier answer.
 */
#include "backend/ServerReplies.h"

#include "backend/ReplyNode.h"
#include "backend/rest/ModelText.h"
#include "framework/TimeUtil.h"

#include <algorithm>

namespace game {

namespace {

// Missing texts become empty ones, so the result is a profile even when the node holds nothing. To
// know whether there was one, look at the id.
BrixoOstrelUserProfile ReadProfile(const ReplyNode& node) {
    const engine::Json* const json = node.GetJson();
    BrixoOstrelUserProfile profile;
    profile.m_ostrelUserId = node["id"].GetOptionalText().value_or("");
    profile.IAPCount = node["iapCount"].GetInt32();
    BrixoOstrelUserProfile::KeyValueStore store;
    if (json && (*json)["kv"].IsObject())
        for (const auto& [name, value] : (*json)["kv"].GetMembers())
            store[name] = ReplyNode(&value).GetOptionalText().value_or("");
    profile.SetKeyValueStore(store);
    return profile;
}

std::string ReadSessionToken(const ReplyNode& reply) {
    return reply["player_token"]["session_token"].GetOptionalText().value_or("");
}

// Runs the reader on the text's tree. False when it can't be read.
template <class Reader>
bool ReadReply(const std::string& text, Reader&& read) {
    if (text.empty())
        return false;
    try {
        const engine::Json json = rest::ParseReply(text);
        // The node points into json, which dies at the end of this block, so a reader has to copy
        // what it keeps. It runs inside the try so that what it throws itself, such as an unknown
        // status, also ends as false.
        read(ReplyNode(&json));
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

// The same for an answer that brings something: what came with an earlier one doesn't outlast an answer that can't be read.
template <class Brought, class Reader>
bool ReadReply(const std::string& text, Brought& brought, Reader&& read) {
    const bool isReadable = ReadReply(text, read);
    // Empty text keeps what is there, while broken text drops it, including a list that the reader
    // had half filled. For an optional the empty braces mean no value, not a default profile.
    if (!isReadable && !text.empty())
        brought = {};
    return isReadable;
}

template <class Model>
std::optional<Model> ReadTyped(const ReplyNode& node) {
    // A missing member and a JSON null both give none. An exception from ReadModel isn't caught
    // here and fails the whole answer.
    const engine::Json* const json = node.GetJson();
    return json && !json->IsNull() ? std::optional(rest::ReadModel<Model>(*json)) : std::nullopt;
}

LoginV1Output::CompareProfile ReadOtherProfile(const ReplyNode& node) {
    const auto model = ReadTyped<rest::LoginV1OtherProfile>(node);
    LoginV1Output::CompareProfile other;
    // Stricter than the other readers: value() throws when the node is missing or null, and again
    // below when levelStars is missing, which fails the whole login answer. This line has to come
    // first, because the later uses of model don't check it.
    other.ExternalIDs = model.value().ExternalIDs.value_or(std::vector<rest::ExternalID>());
    other.Profile = ReadProfile(node["profile"]);
    other.Inventory = model->InventoryItems.value_or(std::vector<rest::InventoryItem>());
    other.LevelStars = model->LevelStars.value();
    // A time of 0 counts as no time, so it doesn't show up as 1970.
    if (model->Timestamp.value_or(0) != 0)
        other.Timestamp = TimeUtil::UnixTimeStampToDateTime(*model->Timestamp);
    return other;
}

// Compares exactly, upper and lower case included. The exception for an unknown name travels
// through ReadLeaderboard to ReadReply, so no leaderboard with a made-up status comes out.
LeaderboardStatus ReadStatus(const std::string& name) {
    for (const auto& each : engine::EnumerationNames<LeaderboardStatus>::values)
        if (each.name == name)
            return LeaderboardStatus(each.value);
    throw std::runtime_error("a tournament has an unknown status");
}

std::vector<LeaderboardEntry> ReadPlayers(const ReplyNode& node) {
    std::vector<LeaderboardEntry> players;
    for (const ReplyNode& player : node.GetItems()) {
        LeaderboardEntry& entry = players.emplace_back();
        entry.OstrelID = player["profileid"].GetText();
        entry.Score = player["score"].GetInt64();
        if (const engine::Json* const metadata = player["metadata"].GetJson())
            entry.SetMetadataFromJSON(*metadata);
    }
    return players;
}

// Short enough to count from any date.
int64_t ReadSeconds(const ReplyNode& node) {
    // This is 3162240000 seconds, more than a signed 32-bit number holds, so the last factor is a
    // 64-bit one. Up to there the product is 52704000 and fits an int.
    constexpr int64_t kCentury = 100 * 366 * 24 * 60 * 60LL;
    return std::clamp(node.GetInt64(), -kCentury, kCentury);
}

Leaderboard ReadLeaderboard(const ReplyNode& reply) {
    Leaderboard result;
    result.Status = ReadStatus(reply["status"].GetText());
    result.TimeRemaining = ReadSeconds(reply["timeRemaining"]);
    result.TournamentID = reply["tournamentid"].GetText();
    result.BucketID = reply["bucketid"].GetText();
    result.ObjectivesSeed = reply["objectivesSeed"].GetInt32();
    result.CooldownTime = ReadSeconds(reply["cooldownTime"]);
    result.CooldownsSkipped = reply["cooldownsSkipped"].GetInt32();
    result.DefinitionID = reply["definitionID"].GetText();
    result.LevelIndex = reply["levelIndex"].GetInt32();
    result.RewardClaimed = reply["rewardClaimed"].GetBool();
    result.ServerDebug = reply["debug"].GetText();
    result.AnalyticsRating = float(reply["analyticsRating"].GetNumber());
    result.AnalyticsNewRating = float(reply["analyticsNewRating"].GetNumber());
    result.FTUE = reply["ftue"].GetBool();
    result.Reward = ReadTyped<rest::InventoryTransactionInput>(reply["reward"]);
    const ReplyNode players = reply["players"];
    if (players.GetJson() && players.GetJson()->IsList())
        result.Players = ReadPlayers(players);
    return result;
}

} // namespace

bool GetProfileOutput::TryParseInFromJSON(const std::string& text) {
    return ReadReply(text, m_ostrelUserProfile, [&](const ReplyNode& reply) {
        m_ostrelUserProfile = ReadProfile(reply["profile"]);
        m_cloudSaveID = reply["csid"].GetInt32();
    });
}

bool CreateProfileOutput::TryParseInFromJSON(const std::string& text) {
    return ReadReply(text, m_ostrelUserProfile, [&](const ReplyNode& reply) {
        m_sessionToken = ReadSessionToken(reply);
        m_ostrelUserProfile = ReadProfile(reply["profile"]);
    });
}

bool LoginViaExternalIDOutput::TryParseInFromJSON(const std::string& text) {
    return ReadReply(text, m_ostrelUserProfile, [&](const ReplyNode& reply) {
        const engine::Json* const unknown = reply["unknown_user"].GetJson();
        m_unknownUser = unknown && unknown->GetBool(); // a text "true" doesn't count
        // The answer still counts as read, and token, profile and save count keep their earlier
        // values. Check m_unknownUser before using any of them.
        if (m_unknownUser)
            return;
        m_sessionToken = ReadSessionToken(reply);
        m_ostrelUserProfile = ReadProfile(reply["profile"]);
        m_cloudSaveID = reply["csid"].GetInt32();
    });
}

bool GetProfilesOutput::TryParseInFromJSON(const std::string& text) {
    return ReadReply(text, m_ostrelUserProfiles, [&](const ReplyNode& reply) {
        // Without this a second answer would be appended to the first.
        m_ostrelUserProfiles.clear();
        for (const ReplyNode& profile : reply["profiles"].GetItems())
            m_ostrelUserProfiles.push_back(ReadProfile(profile));
    });
}

bool LookupProfilesByExternalIDsOutput::TryParseInFromJSON(const std::string& text) {
    return ReadReply(text, m_retrievedDataByExternalID, [&](const ReplyNode& reply) {
        // The map isn't cleared, so the answers to several requests add up until ClearData.
        for (const ReplyNode& each : reply["list"].GetItems()) {
            const ExternalIDStructure account(each["id"]["type"].GetOptionalText().value_or(""),
                                              each["id"]["id"].GetOptionalText().value_or(""));
            const LookupExternalIDPair found{account, ReadProfile(each["profile"])};
            const auto [known, isNew] = m_retrievedDataByExternalID.try_emplace(account.ToString(), found);
            // try_emplace leaves an existing entry alone and known points at it. With timestamps
            // 10, 30 and 20 for one account, 30 replaces 10 and 20 is dropped; of equal ones the
            // first stays.
            if (!isNew && found.m_ostrelProfile.m_versionUtcTimestamp > known->second.m_ostrelProfile.m_versionUtcTimestamp)
                known->second = found;
        }
    });
}

std::vector<LookupExternalIDPair> LookupProfilesByExternalIDsOutput::GetDataList() const {
    std::vector<LookupExternalIDPair> list;
    for (const auto& [account, found] : m_retrievedDataByExternalID)
        list.push_back(found);
    return list;
}

bool LoginV1Output::TryParseInFromJSON(const std::string& text) {
    return ReadReply(text, [&](const ReplyNode& reply) {
        m_csidMatched = reply["csid_matched"].GetBool();
        m_inventoryError = reply["inventoryError"].GetBool();
        m_getError = reply["getError"].GetBool();
        m_inventory = ReadTyped<rest::GetInventoryOutput>(reply["inventoryOutput"]);
        const ReplyNode stored = reply["profileOutput"];
        if (stored.GetJson() && stored.GetJson()->IsObject()) {
            m_profile = ReadProfile(stored["profile"]);
            m_newCSID = stored["csid"].GetInt32();
        }
        // Cleared before the return below, so an answer without a comparison doesn't keep the
        // other profiles of an earlier one.
        m_otherProfiles.clear();
        const ReplyNode compared = reply["compareOutput"];
        if (!compared.GetOptionalText()) // an answer without a comparison may say null
            return;
        m_compareSuccess = compared["success"].GetBool();
        for (const ReplyNode& other : compared["otherProfiles"].GetItems())
            m_otherProfiles.push_back(ReadOtherProfile(other));
    });
}

bool GetTournamentStatusOutput::TryParseInFromJSON(const std::string& text, const std::string& danceStarRankID) {
    // Reset before parsing, so that even empty text leaves no leaderboard behind.
    m_leaderboard = nullptr;
    FailureReason.clear();
    return ReadReply(text, [&](const ReplyNode& reply) {
        auto leaderboard = std::make_shared<Leaderboard>(ReadLeaderboard(reply));
        leaderboard->DanceStarRankID = danceStarRankID;
        FailureReason = reply["failureReason"].GetText();
        // Handed over last, after everything that can throw: m_leaderboard is either null or
        // completely read.
        m_leaderboard = std::move(leaderboard);
    });
}

} // namespace game
