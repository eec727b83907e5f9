/*
 * Runs the start-up as one routine, DoIt, which waits for its steps in turn: backend, cloud,
 * segment, content. Callbacks from the cloud and from analytics only set flags, which the waiting
 * loops look at again and again. All steps share one clock, m_begin, so time spent in an early
 * step leaves less patience for the later ones. SyncWithCloud must come before FindSegment and
 * UpdateContent, since both read its m_connectionTimingOut. Meanwhile ShowConnectProgress moves
 * the loading bar beside them.
 */
#include "boot/BootScript.h"

#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "boot/NewPlayer.h"
#include "engine/core/Clock.h"
#include "engine/data/BuildFacts.h"
#include "fashion/CatalogueHandler.h"
#include "framework/BundleFiles.h"
#include "match3/levels/BoardGeneratorData.h"
#include "menu/CloudSyncApplier.h"
#include "player/PlayerManager.h"
#include "services/AnalyticsManager.h"
#include "services/AssetBundleManager.h"
#include "services/BootMetrics.h"
#include "services/DeviceID.h"
#include "services/content/BrixoOstrelBundle.h"
#include "services/content/GameUpdaterBoot.h"
#include "ui/LoadingScreenInfo.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;
using engine::Clock;

void BootScript::Describe(engine::Describer<BootScript>& type) {
    type.Base<Component>().Field<&BootScript::m_sceneController>("m_sceneController");
}

void BootScript::WhenStarted() {
    StartRoutine(DoIt());
}

engine::Routine BootScript::DoIt() {
    m_busy = true;
    // Set before the first step, because HasWaitedLongEnough counts from here.
    m_begin = Clock::GetRealTime();
    SetStage("Early init");
    DeviceID::Fetch();
    LoadingProgress::Get().SetProgressText("<INITIAL_LOADING_STAGE>");
    const engine::RoutineHandle progress = StartRoutine(ShowConnectProgress());
    co_yield ConnectBackend();
    co_yield SyncWithCloud();
    co_yield FindSegment();
    // Must stop before the "Game updater" stage. That one restarts m_fStartTime without opening a
    // new part, and the bar would fall back to 2/3.
    progress.Stop();
    co_yield UpdateContent();
    InitialiseProfileIfNew();
    if (LoadingScreenInfo* const info = LoadingScreenInfo::Instance())
        info->ShowLoadingBarPhrases();
    if (m_sceneController)
        m_sceneController->Enable();
    m_busy = false;
    BootMetrics::Instance().SendAnalytic();
    SetStage("");
}

// HasWaitedLongEnough doesn't end this wait: the steps after it need the backend and a profile.
// The time still counts towards the 14 seconds.
engine::Routine BootScript::ConnectBackend() {
    SetStage("Ostrel manager", 1);
    while (!CloudBackend::Get().IsInitialised() || !PlayerManager::CurrentProfile())
        co_yield engine::NextFrame();
}

engine::Routine BootScript::SyncWithCloud() {
    SetStage("Cloud sync", 10);
    BootMetrics::Instance().StartTimer(EBootMetricTimer::CloudSync);
    PlayerManager& players = *PlayerManager::Instance();
    // Added before the sync starts, so that a load which ends at once isn't missed.
    players.OnCloudLoadingCompleted.Add(Bind<&BootScript::OnFirstLoadCompleted>(this));
    players.CloudSync(true);
    const auto isWaiting = [&] {
        // After a login by hand the first load isn't enough: the wait lasts while a cloud save is
        // running or pending, but ends when the network goes.
        return ManualFacebookLogin ? CloudBackend::Get().IsConnectedToNetwork() && players.IsCloudSaveInProgressOrPending()
                                   : !m_firstLoadCompleted;
    };
    while (isWaiting() && !HasWaitedLongEnough()) // what comes later is the menu's
        co_yield engine::NextFrame();
    players.OnCloudLoadingCompleted.Remove(Bind<&BootScript::OnFirstLoadCompleted>(this));
    const CloudSyncResult result = CloudBackend::Get().GetLastCloudSyncResult();
    const bool hasFailed = result.m_result == ECloudSyncResult::Failed;
    // A failure that may not be retried doesn't count as a timeout by itself; running out of
    // patience does, whatever the result.
    m_connectionTimingOut = (hasFailed && result.m_mayRetry) || HasWaitedLongEnough();
    if (hasFailed && ManualFacebookLogin)
        CloudSyncApplier::OfferToTryAgain(); // whoever has danced here before expects more than a new beginning
    ManualFacebookLogin = false;
    BootMetrics::Instance().StopTimer(EBootMetricTimer::CloudSync);
}

bool BootScript::HasWaitedLongEnough() const {
    constexpr double kPatience = 14;
    return Clock::GetRealTime() - m_begin > kPatience;
}

void BootScript::OnFirstLoadCompleted(ECloudSyncResult /*result*/) {
    m_firstLoadCompleted = true;
}

// Which version of the game's content this player tests, if any.
engine::Routine BootScript::FindSegment() {
    // 30 waits of 0.1 seconds make 3 seconds, the duration given to the stage below.
    constexpr int kMostWaits = 30;
    BootMetrics::Instance().StartTimer(EBootMetricTimer::Segment);
    AnalyticsManager* const analytics = AnalyticsManager::Instance();
    if (analytics)
        analytics->SegmentAppVerTagObtained.Add(Bind<&BootScript::OnSegmentAppVerTagObtained>(this));
    BrixoOstrelManager::Instance()->InitialiseAnalytics();
    SetStage("Segment", 3);
    const auto isWaiting = [&] {
        // Without analytics, or after a timeout in the cloud step, this is false at once and the
        // loop doesn't wait at all.
        return !m_connectionTimingOut && !m_checkedForSegmentAppVerTag && analytics &&
               analytics->IsCheckingSegmentForAppVerTag() && NetUtil::IsConnectedToNetwork();
    };
    for (int i = 0; i < kMostWaits && isWaiting(); ++i)
        co_yield engine::RealSeconds(0.1);
    if (m_obtainedSegmentAppVerTag)
        BrixoOstrelManager::Instance()->RefreshUserAgent();
    BootMetrics::Instance().StopTimer(EBootMetricTimer::Segment);
}

void BootScript::OnSegmentAppVerTagObtained(std::optional<std::string> tag) {
    m_checkedForSegmentAppVerTag = true;
    // Once a tag has come, a later call without one doesn't take it back.
    m_obtainedSegmentAppVerTag |= tag.has_value();
}

engine::Routine BootScript::UpdateContent() {
    SetStage("Game updater");
    if (GameUpdaterBoot* const updater = GameUpdaterBoot::Instance()) {
        updater->BeginBootTimeGameUpdate(m_connectionTimingOut);
        while (!updater->IsBootTimeGameUpdateComplete()) {
            // Running out of patience doesn't leave the loop. It only tells the updater to do
            // without the network, and the wait goes on until the update is complete.
            if (HasWaitedLongEnough())
                updater->StopWaitingForNetwork();
            co_yield engine::NextFrame();
        }
    }
    BrixoOstrelManager::Instance()->OnStartIsOver();
    // Done after the update, so that crash reports name the bundle versions in use from now on.
    for (const OstrelBundle& bundle : BrixoOstrelBundle::Bundles)
        engine::CrashFacts::Set(fmt::format("Bundle {}", bundle.BundleBaseName), GetCurrentBundleVersion(bundle.BundleBaseName));
    BoardGeneratorData::Load();
    CatalogueHandler::Instance(); // reads what there is to wear
    while (!AssetBundleManager::Initialised())
        co_yield engine::NextFrame();
}

void BootScript::SetStage(std::string stage, float duration) {
    m_fStartTime = Clock::GetRealTime();
    m_stage = std::move(stage);
    // A stage without a duration changes the name and the start time only; the bar's part stays
    // the same.
    if (duration == 0)
        return;
    m_connectStageEstimatedDuration = duration;
    ++m_connectStage;
}

// Each stage has reached 70 % of its part at its usual end and creeps on from there.
engine::Routine BootScript::ShowConnectProgress() {
    constexpr int kStages = 3;
    for (;;) {
        const float share = float(Clock::GetRealTime() - m_fStartTime) / m_connectStageEstimatedDuration;
        // Past its usual end a stage nears 1 but never reaches it: at twice the duration it has 1
        // - 0.15 = 0.85. Both formulas give 0.7 at a share of 1, so the bar doesn't jump. Half-way
        // through the second stage it shows (0.35 + 1) / 3 = 0.45.
        const float done = share <= 1 ? 0.7f * share : 1 - 0.3f / share;
        // Before the first stage the duration is still 0 and the share means nothing, so nothing
        // is shown.
        if (m_connectStage > 0)
            LoadingProgress::Get().SetProgress(ELoadingBarPhase::CloudSync, (done + float(m_connectStage) - 1) / kStages);
        co_yield engine::EndOfFrame();
    }
}

bool BootScriptStatic::IsBusy() {
    const BootScript* const boot = BootScript::Instance();
    return boot && boot->IsBusy();
}

std::string BootScriptStatic::GetStage() {
    const BootScript* const boot = BootScript::Instance();
    return boot ? boot->GetStage() : std::string();
}

// Looks for the BootScript anew each frame. In a scene without one it ends at once, and it also
// ends if the script goes away meanwhile.
engine::Routine BootScriptStatic::Wait() {
    while (IsBusy())
        co_yield engine::NextFrame();
}

} // namespace game
