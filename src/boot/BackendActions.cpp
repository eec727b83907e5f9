/*
 * Carries out the backend actions of the developers' menu and writes their answers to the log.
 * LookUpAccounts is a routine that waits for two requests in turn, while Ping hands a job to the
 * backend manager and hears of its end in TellPing. The job is shared through m_ping, which holds
 * the latest one only.
 */
#include "boot/BackendActions.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/OstrelSettings.h"
#include "backend/ServerReplies.h"
#include "engine/core/Log.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <fmt/format.h>

namespace game {

class BackendActions::PingJob final : public Job {
public:
    // Stays as it is when no status arrives, so the job has an answer in that case too.
    std::string Text = "The backend doesn't answer";

private:
    void DoJob() override {
        const auto start = *Stopwatch();
        const auto operation = engine::SendHttp({.url = OstrelSettings::Get().URL, .timeOut = 10});
        // Any status but 0 counts as an answer, even an HTTP error such as 404: this measures the
        // way there and back, not success.
        if (operation->Wait().status)
            Text = fmt::format("The backend answers after {} ms", (*Stopwatch() - start).count());
    }
    void JobException(const std::exception& exception) override { Text = exception.what(); }
};

void BackendActions::Describe(engine::Describer<BackendActions>& type) {
    type.Base<Component>()
        .Action("IntroducePlayer", &BackendActions::IntroducePlayer)
        .Action("LookUpAccounts", &BackendActions::LookUpAccounts)
        .Action("Ping", &BackendActions::Ping);
}

void BackendActions::IntroducePlayer() {
    if (!BrixoOstrelManager::Instance()->AttemptToCreateAOstrelID())
        engine::Log("The cloud is busy: try again");
}

engine::Routine BackendActions::LookUpAccounts() {
    BrixoOstrelManager& backend = *BrixoOstrelManager::Instance();
    const std::vector<ExternalIDStructure> accounts = BrixoOstrelManager::GetLocalExternalIDs();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (accounts.empty() || !profile) {
        engine::Log("The player has no account: log in with friends first");
        co_return;
    }
    // Shared, because the request fills it while this routine is suspended.
    const auto found = std::make_shared<LookupProfilesByExternalIDsOutput>();
    co_yield backend.LookupExternalIDs(accounts, found);
    for (const LookupExternalIDPair& each : found->GetDataList())
        engine::Log(fmt::format("{} belongs to {} ({})", each.m_externalID.ToString(), each.m_ostrelProfile.m_ostrelUserId,
                                each.m_ostrelProfile.PlayerName));
    const auto compared = std::make_shared<CompareViaExternalIDOutput>();
    co_yield backend.CompareViaExternalID(accounts, PlayerManager::CurrentProfile()->LastCloudSaveID, compared);
    // Success is tested first: m_csidMatched decides the text only after a comparison that worked.
    // Without a list, the count is 0.
    engine::Log(fmt::format("{} of them here; {}", compared->m_better ? compared->m_better->size() : 0,
                            !compared->m_success      ? compared->m_requestOutcome.GetErrorCodeInfoStr()
                            : compared->m_csidMatched ? "this phone has the newest save"
                                                      : "another phone has saved since"));
}

void BackendActions::Ping() {
    m_ping = std::make_shared<PingJob>();
    BrixoOstrelManager::Instance()->RunJobWithCallbackOnMainThread(m_ping, engine::Bind<&BackendActions::TellPing>(this));
}

// After a second Ping, m_ping is the newer job. The first callback then finds that one unfinished
// and stays silent, unless it is done by now.
void BackendActions::TellPing() {
    if (m_ping->IsDone()) // else somebody was impatient
        engine::Log(m_ping->Text);
}

} // namespace game
