/*
 * Answers the questions the backend client asks of the game by passing each one to the manager
 * that knows. ConnectBackendServices registers a single ForBackend, and from then on the client
 * reaches the game through the BackendServices interface. ForBackend keeps no state: managers are
 * looked up at the moment of each call, since they may not exist yet or any more. Where one is
 * missing, the answer is an empty value or false, or the request is dropped.
 */
#include "boot/ConnectBackend.h"

#include "backend/BackendServices.h"
#include "boot/BootScript.h"
#include "dance/DanceProgressManager.h"
#include "menu/CloudSyncApplier.h"
#include "services/AnalyticsManager.h"
#include "services/AppVersionInfo.h"
#include "services/SceneController.h"
#include "services/TermsAndConditions.h"
#include "services/friends/FacebookManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tutorials/FtueManager.h"

#include <algorithm>

namespace game {

namespace {

class ForBackend final : public BackendServices {
    std::optional<ExternalIDStructure> GetSocialAccount() override {
        const FacebookManager* const account = FacebookManager::Instance();
        // A login without a user id counts as no account, so an ExternalIDStructure never goes out
        // with an empty id.
        if (!account || !account->IsLoggedIn() || account->UserId().empty())
            return {};
        return ExternalIDStructure(EExternalIDType::FACEBOOK, account->UserId(), account->AccessToken());
    }
    engine::Routine BringScore() override {
        if (TournamentUIManager* const cups = TournamentUIManager::Instance())
            co_yield cups->BringScore();
    }
    bool IsChoiceAwaited() override { return CloudSyncApplier::Instance() && CloudSyncApplier::Instance()->IsAwaited(); }
    engine::Routine HideMenu() override {
        if (SceneController* const scenes = SceneController::Instance())
            co_yield scenes->StartLoading();
    }
    void OpenMenu() override {
        if (SceneController* const scenes = SceneController::Instance())
            scenes->LoadScene("Menu");
    }
    bool ShowCloudSyncResult(const std::shared_ptr<CloudSyncOutcome>& result) override {
        // While the boot script is busy the && stops early: CloudSyncComplete isn't called and the
        // caller gets false.
        return !BootScriptStatic::IsBusy() && CloudSyncApplier::CloudSyncComplete(result);
    }
    void KeepForMenu(const std::shared_ptr<CloudSyncOutcome>& result) override { CloudSyncApplier::KeepForMenu(result); }

    // Whoever hasn't played a tournament yet begins among beginners.
    std::string GetTournamentDanceStarConfig() override {
        const DanceProgressManager* const progress = DanceProgressManager::Instance();
        const FtueManager* const tutorials = FtueManager::Instance();
        if (!progress)
            return {};
        const RankSettings::Rank* rank = progress->GetCurrentRank();
        // No FtueManager counts as not having completed the tournament tutorial. A player of a
        // higher rank who hasn't completed it gets the Rookie config; afterwards the current
        // rank's config applies. If the settings hold no Rookie rank, the pointer becomes null and
        // the text stays empty.
        if (!tutorials || !tutorials->HasCompletedTournamentFTUE()) {
            const std::vector<RankSettings::Rank>& ranks = progress->GetRankSettings().m_ranks;
            const auto rookie = std::ranges::find(ranks, RankSettings::RankType::Rookie, &RankSettings::Rank::RankType);
            rank = rookie == ranks.end() ? nullptr : &*rookie;
        }
        return rank ? rank->TournamentDanceStarConfig : std::string();
    }

    std::string GetAppVersionTag() override { return AppVersionInfo::Get().GetAppVersionTag(); }
    bool HasAgreedToTerms() override { return TermsAndConditions::HasAgreedToTermsAndConditions(); }
    void BeginAnalytics(const std::string& ostrelID) override {
        if (AnalyticsManager* const analytics = AnalyticsManager::Instance())
            analytics->Begin(ostrelID);
    }
    void ReportNewPlayer() override {
        if (AnalyticsManager* const analytics = AnalyticsManager::Instance())
            analytics->SendNewPlayerEvent();
    }
};

} // namespace

void ConnectBackendServices() {
    // Static because Set receives only its address, which must stay valid after this function
    // returns.
    static ForBackend forBackend;
    BackendServices::Set(&forBackend);
}

} // namespace game
