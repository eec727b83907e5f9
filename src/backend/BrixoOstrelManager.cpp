#include "backend/BrixoOstrelManager.h"

#include "backend/BackendServices.h"
#include "engine/data/BuildFacts.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

using engine::Routine;

void BrixoOstrelManager::Describe(engine::Describer<BrixoOstrelManager>& type) {
    type.Base<engine::Component>();
}

std::string BrixoOstrelManager::GetAppVersionString() const {
    return std::string(engine::BuildFacts::GetVersion());
}

bool BrixoOstrelManager::IsTransactionFlushNeeded() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile && profile->Inventory.TransactionLogLength() > 0;
}

std::string BrixoOstrelManager::TournamentDanceStarRankID() const {
    return BackendServices::Get().GetTournamentDanceStarConfig();
}

Routine BrixoOstrelManager::Refuse(OstrelRequestOutcome* outcome, std::shared_ptr<const void>) {
    outcome->Set(RequestErrorCode::FakeNoInternet, "there is no server");
    co_return;
}

Routine BrixoOstrelManager::FlushToServer(std::shared_ptr<FlushTransactionLogResult> result) {
    result->Success = !IsTransactionFlushNeeded();
    co_return;
}

Routine BrixoOstrelManager::GetShopOffers(std::string, std::shared_ptr<GetShopOffersOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::OpenGacha(std::string, OpenGachaParams, std::shared_ptr<OpenGachaOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::SpinGacha(std::string, std::string, std::string, std::string, int32_t, int32_t, std::vector<int32_t>,
                                      std::shared_ptr<OpenGachaOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::GetTournamentStatus(std::string, std::shared_ptr<GetTournamentStatusOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::JoinTournament(std::string, std::string, LeaderboardEntry, bool, rest::TournamentScoreEvent,
                                           std::shared_ptr<GetTournamentStatusOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::PostTournamentScore(std::string, std::string, std::string, int32_t, LeaderboardEntry,
                                                rest::TournamentScoreEvent, std::shared_ptr<GetTournamentStatusOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::LeaveTournament(std::string, std::shared_ptr<GetTournamentStatusOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::GetTournamentReward(std::string, std::shared_ptr<GetTournamentStatusOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::TournamentSkipWait(rest::TournamentSkipWaitInput, std::shared_ptr<OstrelRequestOutcome> result) {
    return Refuse(result.get(), result);
}
Routine BrixoOstrelManager::GetTournamentDefinition(std::string, std::shared_ptr<GetTournamentDefinitionOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::GetFriends(rest::GetFriendsBody, std::shared_ptr<GetFriendsOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::GetFriendLevelScore(std::string, std::string, std::shared_ptr<GetFriendLevelScoreOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::GetProfiles(std::vector<std::string>, std::vector<std::string>, std::shared_ptr<Profiles>) {
    co_return;
}
Routine BrixoOstrelManager::GetBundleVersions(std::vector<std::string>, std::shared_ptr<GetBundleVersionsOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::GetBundleManifest(std::string, std::string, std::shared_ptr<GetBundleManifestOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::DiaryFinishDay(rest::DiaryFinishDayInput, std::shared_ptr<DiaryFinishDayOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::DiaryGetHistory(std::string, std::shared_ptr<DiaryGetHistoryOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}
Routine BrixoOstrelManager::DiaryRefreshDay(rest::DiaryRefreshDayInput, std::shared_ptr<DiaryRefreshDayOutput> result) {
    return Refuse(&result->m_requestOutcome, result);
}

} // namespace game
