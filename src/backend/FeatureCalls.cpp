/*
 * Builds the requests for shop, gacha, tournaments, friends, other players' profiles, bundles and
 * diary, and puts the answers into the caller's result. The requests are lambdas that run later on
 * the worker, so they hold copies of the arguments and share the result by pointer. RunForPlayer
 * and RunCallForPlayer serve calls that may be given up when the player has waited too long; Run
 * serves those that go on to their end. Calls that tell how a tournament stands meet in
 * RunTournamentCall, which also reads the answer and adds the definition. The outcome has to be
 * checked before the rest of a result is used.
 */
#include "backend/BackendServices.h"
#include "backend/BrixoOstrelManager.h"
#include "backend/ServerReplies.h"
#include "backend/TournamentDefinitionCache.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

using engine::Routine;
using rest::DefaultApi;

namespace {

// For optional fields of a request: an empty text becomes a field that isn't set, not one that is
// set to nothing.
std::optional<std::string> UnlessEmpty(std::string text) {
    return text.empty() ? std::nullopt : std::optional(std::move(text));
}

// Called on the caller's side, before the worker gets the request, so repeated attempts send the
// same offsets. The offset is asked for the present moment, as summer time can change it; 7200
// seconds become 120 minutes.
TimeOffsets GetTimeOffsets() {
    return {int32_t(engine::GetTimeSource().GetLocalOffset(engine::GetUtcNow()).count() / 60),
            BrixoOstrelManager::DevTimeOffsetNullable};
}

// A template, so that it fits whatever request has these two fields. Without an offset for
// developers the second one is left unset.
template <class Body>
void SetTime(Body& body, const TimeOffsets& time) {
    body.TimezoneOffset = time.timezone;
    body.DevTimeOffset = time.dev;
}

} // namespace

Routine BrixoOstrelManager::GetShopOffers(std::string bundleVersion, std::shared_ptr<GetShopOffersOutput> result) {
    return RunForPlayer(result, [=, who = m_identity, time = GetTimeOffsets()](DefaultApi& api) {
        result->m_response = api.GetShopOffersV2(who.OnBehalfOf, {bundleVersion, time.timezone, time.dev});
        // The copy of the identity that also signed the request, not m_identity, which may be
        // another player's by the time the answer is here.
        result->m_ostrelID = who.OstrelID;
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::OpenGacha(std::string bundleVersion, OpenGachaParams params, std::shared_ptr<OpenGachaOutput> result,
                                      Patience patience) {
    rest::OpenGachaBody body;
    body.BundleVersion = std::move(bundleVersion);
    body.Gacha = params.Gacha;
    body.Source = params.Source;
    // A box comes from an offer, from a daily reward or from neither, so both ids may be missing.
    body.OfferInstanceID = UnlessEmpty(params.ShopOfferInstanceID);
    body.DailyRewardID = UnlessEmpty(params.DailyRewardID);
    body.Coins = params.Coins;
    SetTime(body, GetTimeOffsets());
    const auto open = [=, who = m_identity](DefaultApi& api) {
        result->m_response = api.OpenGacha(who.OnBehalfOf, body);
        return RequestErrorCode::OK;
    };
    return RunForPlayer(result, open, patience);
}

// Shares body and result type with OpenGacha. It sends diamonds and upgrades besides the coins,
// but no id of a daily reward, and has the default patience.
Routine BrixoOstrelManager::SpinGacha(std::string bundleVersion, std::string gacha, std::string source,
                                      std::string shopOfferInstanceID, int32_t coins, int32_t diamonds,
                                      std::vector<int32_t> upgrades, std::shared_ptr<OpenGachaOutput> result) {
    rest::OpenGachaBody body;
    body.BundleVersion = std::move(bundleVersion);
    body.Gacha = std::move(gacha);
    body.Source = std::move(source);
    body.OfferInstanceID = UnlessEmpty(std::move(shopOfferInstanceID));
    body.Coins = coins;
    body.Diamonds = diamonds;
    body.SpinnerUpgrades = std::move(upgrades);
    SetTime(body, GetTimeOffsets());
    return RunForPlayer(result, [=, who = m_identity](DefaultApi& api) {
        result->m_response = api.SpinGacha(who.OnBehalfOf, body);
        return RequestErrorCode::OK;
    });
}

std::string BrixoOstrelManager::TournamentDanceStarRankID() const {
    return BackendServices::Get().GetTournamentDanceStarConfig();
}

// Works in two steps: first the call itself, then the tournament's definition for the leaderboard
// that came back. The outcome in the result is that of the first step alone, so a success doesn't
// promise a definition.
Routine BrixoOstrelManager::RunTournamentCall(std::shared_ptr<GetTournamentStatusOutput> result, TournamentCall call,
                                              std::optional<Patience> patience) {
    // Read once, so that the request and the reading of its answer use the same rank even if the
    // configuration changes in between.
    const std::string rank = TournamentDanceStarRankID();
    ServerCallJob::Call ask = [=, who = m_identity, time = GetTimeOffsets()](DefaultApi& api) {
        // An answer that arrives but can't be read ends as a failure, which the check below relies
        // on.
        const bool isReadable = result->TryParseInFromJSON(call(api, who, time, rank), rank);
        return isReadable ? RequestErrorCode::OK : RequestErrorCode::ResponseParseFailure;
    };
    // Only one of the two branches runs, so the routine is moved once. Without a patience the call
    // isn't cut short.
    co_yield patience ? RunForPlayer(result, std::move(ask), *patience) : Run(result, std::move(ask));
    // The order matters: after a failure there may be no leaderboard to look into. An empty id
    // means that there is no definition to load.
    if (!result->m_requestOutcome.IsSuccess() || result->m_leaderboard->DefinitionID.empty())
        co_return;
    const auto definition = std::make_shared<TournamentDefinitionCache::Entry>();
    // The id goes to the cache, which fills the entry while this routine waits. The entry is
    // shared, so it lives as long as either side needs it.
    co_yield m_tournamentDefinitionCache->Load(*this, result->m_leaderboard->DefinitionID, definition);
    result->m_leaderboard->Definition = definition->definition;
    result->m_leaderboard->GachaSummary = definition->gachas;
}

Routine BrixoOstrelManager::GetTournamentStatus(std::string bundleVersion, std::shared_ptr<GetTournamentStatusOutput> result) {
    const TournamentCall ask = [=](DefaultApi& api, const Identity& who, const TimeOffsets& time, const std::string& rank) {
        // The offset for developers stands before the time zone here, as for reward and leaving;
        // GetShopOffers has them the other way round.
        return api.GetTournamentStatus(who.OstrelID, who.OnBehalfOf, bundleVersion, time.dev, time.timezone, rank);
    };
    return RunTournamentCall(result, ask);
}

Routine BrixoOstrelManager::GetTournamentReward(std::string bundleVersion, std::shared_ptr<GetTournamentStatusOutput> result) {
    // The answer is read like that of GetTournamentStatus, so the leaderboard in the result is
    // replaced as well.
    return RunTournamentCall(result, [=](DefaultApi& api, const Identity& who, const TimeOffsets& time, const std::string& rank) {
        return api.GetTournamentReward(who.OstrelID, who.OnBehalfOf, bundleVersion, time.dev, time.timezone, rank);
    });
}

Routine BrixoOstrelManager::LeaveTournament(std::string bundleVersion, std::shared_ptr<GetTournamentStatusOutput> result) {
    // When the answer names no definition, the routine ends after the call and the leaderboard
    // stays without one.
    return RunTournamentCall(result, [=](DefaultApi& api, const Identity& who, const TimeOffsets& time, const std::string& rank) {
        return api.LeaveTournament(who.OstrelID, who.OnBehalfOf, bundleVersion, time.dev, time.timezone, rank);
    });
}

Routine BrixoOstrelManager::JoinTournament(std::string bundleVersion, std::string tournamentID, LeaderboardEntry score,
                                           bool isTutorial, rest::TournamentScoreEvent scoreEvent,
                                           std::shared_ptr<GetTournamentStatusOutput> result) {
    // The body is built inside the lambda because time and rank are handed in by
    // RunTournamentCall. It is made anew for a repeated attempt, with the same values.
    const TournamentCall send = [=](DefaultApi& api, const Identity& who, const TimeOffsets& time, const std::string& rank) {
        rest::JoinTournamentInput body;
        body.BundleVersion = bundleVersion;
        body.Tournamentid = tournamentID;
        body.Score = score.Score;
        body.ScoreEvent = scoreEvent;
        body.Ftue = isTutorial;
        body.Metadata = score.MetadataDictionary();
        SetTime(body, time);
        body.DanceStarRankID = rank;
        return api.JoinTournament(body, who.OstrelID, who.OnBehalfOf);
    };
    // No patience: giving up would lose the server's answer although the score may already have
    // arrived there.
    return RunTournamentCall(result, send, std::nullopt);
}

Routine BrixoOstrelManager::PostTournamentScore(std::string bundleVersion, std::string tournamentID, std::string bucketID,
                                                int32_t levelIndex, LeaderboardEntry score, rest::TournamentScoreEvent scoreEvent,
                                                std::shared_ptr<GetTournamentStatusOutput> result) {
    // Unlike joining, this names the bucket and the level that the score belongs to, and has no
    // mark for the tutorial.
    const TournamentCall send = [=](DefaultApi& api, const Identity& who, const TimeOffsets& time, const std::string& rank) {
        rest::PostTournamentScoreInput body;
        body.BundleVersion = bundleVersion;
        body.Tournamentid = tournamentID;
        body.Bucketid = bucketID;
        body.Score = score.Score;
        body.ScoreEvent = scoreEvent;
        body.Metadata = score.MetadataDictionary();
        body.LevelIndex = levelIndex;
        SetTime(body, time);
        body.DanceStarRankID = rank;
        return api.PostTournamentScore(body, who.OstrelID, who.OnBehalfOf);
    };
    // Waits for the end of the call for the same reason as JoinTournament.
    return RunTournamentCall(result, send, std::nullopt);
}

Routine BrixoOstrelManager::TournamentSkipWait(rest::TournamentSkipWaitInput input, std::shared_ptr<OstrelRequestOutcome> result,
                                               Patience patience) {
    // Replaces whatever offsets the caller had put in. The input is a copy, so his own stays as it
    // was.
    SetTime(input, GetTimeOffsets());
    const auto skip = [=, who = m_identity](DefaultApi& api) {
        api.TournamentSkipWait(input, who.OstrelID, who.OnBehalfOf);
        return RequestErrorCode::OK;
    };
    // The result is a bare outcome here, not a CallResult, so the call goes round the template
    // RunForPlayer.
    return RunCallForPlayer(result, skip, patience);
}

Routine BrixoOstrelManager::GetTournamentDefinition(std::string definitionID,
                                                    std::shared_ptr<GetTournamentDefinitionOutput> result) {
    return Run(result, [=, who = m_identity](DefaultApi& api) {
        result->m_output = api.GetTournamentDefinition(definitionID, who.OnBehalfOf);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::GetFriends(rest::GetFriendsBody input, std::shared_ptr<GetFriendsOutput> result) {
    return RunForPlayer(result, [=, who = m_identity](DefaultApi& api) {
        result->m_response = api.GetFriends(who.OnBehalfOf, input);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::GetFriendLevelScore(std::string friendOstrelID, std::string levelID,
                                                std::shared_ptr<GetFriendLevelScoreOutput> result) {
    return RunForPlayer(result, [=, who = m_identity](DefaultApi& api) {
        result->m_response = api.GetFriendLevelScore(who.OnBehalfOf, friendOstrelID, levelID);
        return RequestErrorCode::OK;
    });
}

// Adds to the caller's map and leaves other entries alone. A profile that is there already is
// changed in place, unless a newly loaded save takes its position.
Routine BrixoOstrelManager::GetProfiles(std::vector<std::string> ostrelIDs, std::vector<std::string> members,
                                        std::shared_ptr<Profiles> result) {
    // The map has no place for an outcome, so the call gets a result of its own. After a failure
    // the map is just as before.
    const auto reply = std::make_shared<GetProfilesOutput>();
    co_yield Run(reply, [=, who = m_identity](DefaultApi& api) {
        const bool isReadable = reply->TryParseInFromJSON(api.GetProfiles(who.OnBehalfOf, {ostrelIDs, members}));
        return isReadable ? RequestErrorCode::OK : RequestErrorCode::ResponseParseFailure;
    });
    if (!reply->m_requestOutcome.IsSuccess())
        co_return;
    for (const BrixoOstrelUserProfile& found : reply->m_ostrelUserProfiles) {
        // Makes an empty entry for a new id. The reference outlasts the wait below because a
        // std::map doesn't move its entries when others are added; until that wait is over, the
        // entry can be null.
        std::shared_ptr<PlayerProfile>& profile = (*result)[found.m_ostrelUserId];
        // When only "name" was asked for, there is no save to load, and a new id gets a fresh
        // profile with id, name and IAPCount.
        if (!found.PlayerProfileData.empty()) {
            const auto load = PlayerManager::Instance()->GetDataSaver().LoadPlayerProfileFromBase64Data(found.PlayerProfileData);
            co_yield engine::Wait(load);
            // A save that can't be loaded keeps the profile from before, if there was one.
            profile = load->GetProfile() ? load->GetProfile() : profile;
        }
        if (!profile)
            profile = std::make_shared<PlayerProfile>();
        // Set after the loading, so that the backend's values win over those inside the save.
        profile->OstrelID = found.m_ostrelUserId;
        profile->Name = found.PlayerName;
        profile->IAPCount = found.IAPCount;
    }
}

Routine BrixoOstrelManager::GetBundleVersions(std::vector<std::string> bundleNames,
                                              std::shared_ptr<GetBundleVersionsOutput> result) {
    return Run(result, [=](DefaultApi& api) {
        // Signed with the key of the game, not of a player, so it works before the backend knows
        // him. GetBundleManifest does the same.
        const rest::GetBundleVersionsOutput reply = api.GetBundleVersionsV2(rest::kAppToken, {bundleNames});
        // A reply without the list throws here and so doesn't reach OK, while a missing name or
        // version becomes an empty text. If a bundle comes twice, the last version counts.
        for (const rest::BundleAndVersion& bundle : reply.Versions.value())
            result->m_versions[bundle.BundleName.value_or("")] = bundle.Version.value_or("");
        result->m_forceUpdate = reply.ForceUpdate.value_or(false);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::GetBundleManifest(std::string bundleName, std::string bundleVersion,
                                              std::shared_ptr<GetBundleManifestOutput> result) {
    return Run(result, [=](DefaultApi& api) {
        result->m_manifest = api.GetBundleManifest(bundleName, bundleVersion, rest::kAppToken);
        return RequestErrorCode::OK;
    });
}

// The three diary calls name the player by id as well as by key, so they take both from the
// identity at the time of the call. They go on to their end, however long the player waits.
Routine BrixoOstrelManager::DiaryFinishDay(rest::DiaryFinishDayInput input, std::shared_ptr<DiaryFinishDayOutput> result) {
    return Run(result, [=, who = m_identity](DefaultApi& api) {
        result->m_response = api.DiaryFinishDay(who.OstrelID, who.OnBehalfOf, input);
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::DiaryGetHistory(std::string dbEvalKey, std::shared_ptr<DiaryGetHistoryOutput> result) {
    return Run(result, [=, who = m_identity](DefaultApi& api) {
        // The braces make the key the only field given in the request's body.
        result->m_response = api.DiaryGetHistory(who.OstrelID, who.OnBehalfOf, {dbEvalKey});
        return RequestErrorCode::OK;
    });
}

Routine BrixoOstrelManager::DiaryRefreshDay(rest::DiaryRefreshDayInput input, std::shared_ptr<DiaryRefreshDayOutput> result) {
    return Run(result, [=, who = m_identity](DefaultApi& api) {
        result->m_response = api.DiaryRefreshDay(who.OstrelID, who.OnBehalfOf, input);
        return RequestErrorCode::OK;
    });
}

} // namespace game
