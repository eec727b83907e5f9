// What calls to the backend bring. The caller makes one, hands it over and reads it when the call has ended:
//
//     const auto result = std::make_shared<GetShopOffersOutput>();
//     co_yield BrixoOstrelManager::Instance()->GetShopOffers(version, result);
//     if (result->m_requestOutcome.IsSuccess())
//         ShowOffers(result->m_response);
#pragma once
#include "backend/Leaderboard.h"
#include "backend/OpenGachaParams.h"
#include "backend/OstrelRequestOutcome.h"
#include "backend/rest/ContentModels.h"
#include "backend/rest/DiaryModels.h"
#include "backend/rest/FriendModels.h"
#include "backend/rest/ShopModels.h"

#include <map>

namespace game {

struct CallResult {
    OstrelRequestOutcome m_requestOutcome;
};

struct GetTournamentStatusOutput : CallResult {
    static constexpr std::string_view FailureReason_TournamentFinished = "TournamentFinished";

    // False when the answer can't be read.
    bool TryParseInFromJSON(const std::string& reply, const std::string& danceStarRankID);

    std::shared_ptr<Leaderboard> m_leaderboard; // none when the answer can't be read
    std::string FailureReason;                  // not empty: the request was refused
};

struct GetTournamentDefinitionOutput : CallResult {
    rest::GetTournamentDefinitionOutput m_output;
};

struct GetShopOffersOutput : CallResult {
    rest::GetShopOffersSuccessV2 m_response;
    std::string m_ostrelID; // whose offers they are
};

struct OpenGachaOutput : CallResult {
    rest::OpenGachaSuccess m_response;
};

struct GetFriendsOutput : CallResult {
    rest::GetFriendsSuccess m_response;
};

struct GetFriendLevelScoreOutput : CallResult {
    rest::GetFriendLevelScoreSuccess m_response;
};

struct GetBundleVersionsOutput : CallResult {
    std::map<std::string, std::string> m_versions; // by bundle
    bool m_forceUpdate = false;                    // the game itself is too old
};

struct GetBundleManifestOutput : CallResult {
    rest::BundleManifest m_manifest;
};

struct DiaryFinishDayOutput : CallResult {
    rest::DiaryFinishDayOutput m_response;
};

struct DiaryGetHistoryOutput : CallResult {
    rest::DiaryHistoryOutput m_response;
};

struct DiaryRefreshDayOutput : CallResult {
    rest::DiaryRefreshDayOutput m_response;
};

} // namespace game
