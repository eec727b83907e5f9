// The game's line to its backend. All calls are routines that end by themselves, whatever happens; they never throw and never
// wait on the main thread. How a call went is in the result that it was given. Without a server each ends at once.
#pragma once
#include "backend/CallResults.h"
#include "backend/ExternalIDStructure.h"
#include "backend/Patience.h"
#include "backend/ServerCall.h"
#include "framework/Singleton.h"
#include "player/CloudBackend.h"

namespace game {

class PlayerProfile;
struct CloudSyncOutcome;
class TournamentDefinitionCache;
struct CompareViaExternalIDOutput;
struct LookupProfilesByExternalIDsOutput;

// For whom a request is made. Empty until the backend knows the player.
struct Identity {
    std::string OstrelID;
    std::string OnBehalfOf; // the name of the key that signs
};
// What the backend has to know of the player's clock.
struct TimeOffsets {
    int32_t timezone; // in minutes
    std::optional<int32_t> dev;
};
class BrixoOstrelManager final : public Singleton<BrixoOstrelManager>, public CloudBackend {
public:
    static void Describe(engine::Describer<BrixoOstrelManager>& type);
    BrixoOstrelManager();
    ~BrixoOstrelManager() override;

    // Soon after the player's profile is loaded, whatever the server says.
    bool IsInitialised() const override { return m_isInitialised; }
    bool IsConnectedToNetwork() const override;

    // "2.0.0", with "-" and a tag for builds that have one.
    std::string GetAppVersionString() const;
    std::string GetAppVersionDisplayString() const { return GetAppVersionString(); }
    // For once the tag of the build is known.
    void RefreshUserAgent();
    // The start of the game waits for the backend no longer: it may take its time for answers.
    void OnStartIsOver() {
        m_connection->Client.BePatient();
        m_connection->IsAtStart = false;
    }
    // Gives a new player an id, with which analytics then begins.
    void InitialiseAnalytics();

    // For jobs of one's own: they run one after another with the calls to the backend.
    void ScheduleNewJob(std::shared_ptr<Job> job) { m_requestThread.AddJob(std::move(job)); }
    bool HasJobs() { return !m_requestThread.WaitUntilIdle({}); }
    engine::Routine RunBasicJob(std::shared_ptr<Job> job);
    // The callback comes once the job is done.
    void RunJobWithCallbackOnMainThread(std::shared_ptr<Job> job, engine::Delegate<> callback);
    // For jobs: waits until the main thread has run it. False when the game closes before.
    bool RunOnMainThread(std::function<void()> action) { return m_connection->RunOnMainThread(std::move(action)); }

    // Whether the backend lacks transactions of the player's.
    static bool IsTransactionFlushNeeded();
    struct FlushTransactionLogResult {
        bool Success = false; // the backend has them all, but for tasks that a newer save makes void
    };
    // Uploads them. For before the server is asked for something that depends on what the player has. It goes on by itself when
    // the player has waited long enough.
    engine::Routine FlushToServer(std::shared_ptr<FlushTransactionLogResult> result, Patience patience = {});

    // For developers: the backend shall plan offers, boxes and cups as if it were so many seconds later. The stand-in doesn't.
    static inline std::optional<int32_t> DevTimeOffsetNullable;

    // Calls for features. The version is that of the bundle "Economy": GetCurrentBundleVersion("Economy").
    engine::Routine GetShopOffers(std::string bundleVersion, std::shared_ptr<GetShopOffersOutput> result);
    engine::Routine OpenGacha(std::string bundleVersion, OpenGachaParams params, std::shared_ptr<OpenGachaOutput> result,
                              Patience patience = {});
    engine::Routine SpinGacha(std::string bundleVersion, std::string gacha, std::string source, std::string shopOfferInstanceID,
                              int32_t coins, int32_t diamonds, std::vector<int32_t> upgrades,
                              std::shared_ptr<OpenGachaOutput> result);

    // The result also has the tournament's definition, if it could be had.
    engine::Routine GetTournamentStatus(std::string bundleVersion, std::shared_ptr<GetTournamentStatusOutput> result);
    engine::Routine JoinTournament(std::string bundleVersion, std::string tournamentID, LeaderboardEntry score, bool isTutorial,
                                   rest::TournamentScoreEvent scoreEvent, std::shared_ptr<GetTournamentStatusOutput> result);
    engine::Routine PostTournamentScore(std::string bundleVersion, std::string tournamentID, std::string bucketID,
                                        int32_t levelIndex, LeaderboardEntry score, rest::TournamentScoreEvent scoreEvent,
                                        std::shared_ptr<GetTournamentStatusOutput> result);
    engine::Routine LeaveTournament(std::string bundleVersion, std::shared_ptr<GetTournamentStatusOutput> result);
    engine::Routine GetTournamentReward(std::string bundleVersion, std::shared_ptr<GetTournamentStatusOutput> result);
    // The input says how: "Purchase" or "BlueShell".
    engine::Routine TournamentSkipWait(rest::TournamentSkipWaitInput input, std::shared_ptr<OstrelRequestOutcome> result,
                                       Patience patience = {});
    engine::Routine GetTournamentDefinition(std::string definitionID, std::shared_ptr<GetTournamentDefinitionOutput> result);
    std::string TournamentDanceStarRankID() const;

    // The player's accounts at other services. Through them the backend finds him on a new phone.
    static std::vector<ExternalIDStructure> GetLocalExternalIDs();
    engine::Routine SetExternalIDs(std::vector<ExternalIDStructure> accounts, std::shared_ptr<OstrelRequestOutcome> result);
    engine::Routine SetExternalIDs(const ExternalIDStructure& account, std::shared_ptr<OstrelRequestOutcome> result);
    // Of all profiles of these accounts, the player's is the one to go on with.
    engine::Routine MarkActiveExternalID(std::vector<ExternalIDStructure> accounts, std::shared_ptr<OstrelRequestOutcome> result);
    engine::Routine CompareViaExternalID(std::vector<ExternalIDStructure> accounts, int32_t cloudSaveID,
                                         std::shared_ptr<CompareViaExternalIDOutput> result);
    engine::Routine LookupExternalIDs(std::vector<ExternalIDStructure> accounts,
                                      std::shared_ptr<LookupProfilesByExternalIDsOutput> result);
    // Makes the player known to the backend, without sending his game. False while something else goes on with the cloud.
    bool AttemptToCreateAOstrelID();

    engine::Routine GetFriends(rest::GetFriendsBody input, std::shared_ptr<GetFriendsOutput> result);
    engine::Routine GetFriendLevelScore(std::string friendOstrelID, std::string levelID,
                                        std::shared_ptr<GetFriendLevelScoreOutput> result);
    using Profiles = std::map<std::string, std::shared_ptr<PlayerProfile>>;
    // Other players by their ids, with the wanted members only ("name"). A failure adds none.
    engine::Routine GetProfiles(std::vector<std::string> ostrelIDs, std::vector<std::string> members,
                                std::shared_ptr<Profiles> result);

    engine::Routine GetBundleVersions(std::vector<std::string> bundleNames, std::shared_ptr<GetBundleVersionsOutput> result);
    engine::Routine GetBundleManifest(std::string bundleName, std::string bundleVersion,
                                      std::shared_ptr<GetBundleManifestOutput> result);

    engine::Routine DiaryFinishDay(rest::DiaryFinishDayInput input, std::shared_ptr<DiaryFinishDayOutput> result);
    engine::Routine DiaryGetHistory(std::string dbEvalKey, std::shared_ptr<DiaryGetHistoryOutput> result);
    engine::Routine DiaryRefreshDay(rest::DiaryRefreshDayInput input, std::shared_ptr<DiaryRefreshDayOutput> result);

    // The player's profile and the backend's copy of it. PlayerManager decides when.
    bool ValidateProfile(PlayerProfile& profile) override;
    bool CloudSync(bool maySwitchProfile) override;
    bool IsCloudLoadingOrSaving() const override { return m_cloudLoadState != ECloudLoadSaveState::None; }
    game::CloudSyncResult GetLastCloudSyncResult() const override;
    // Makes the result of a sync that the menu has shown the player's game. The profile to use is one of the other ones, or empty
    // for the one that is here. Waits for other syncs and uploads, and keeps new ones away.
    engine::Routine ApplyCloudSync(std::shared_ptr<CloudSyncOutcome> result, std::string profileToUse);

    void WhenCreated() override;
    void WhenDestroyed() override;
    void EachFrame() override;

private:
    friend class BrixoOstrelCloudSave;
    enum class ECloudLoadSaveState { None, Syncing, EnsureHaveOstrelID };
    struct JobWaiter;

    engine::Routine Initialise();
    std::string GetUserAgent() const;
    void PingServer() const;
    static rest::SigningInfo CreateSigningInfo(const std::string& ostrelID, const std::string& token, const rest::KeyPair& keys);
    void SetPlayerToken(const std::string& ostrelID, rest::SigningInfo key);
    Identity GetIdentity() const { return m_identity; }
    // Takes the player's key from a profile, and puts it there.
    void InitSettingsFromPlayerProfile(PlayerProfile& profile);
    void StoreSettingsInPlayerProfile(PlayerProfile& profile) const;
    void CreateOfflineOstrelID(PlayerProfile& profile) const;

    // Runs a call on the worker, again and again while that may help, and waits for its end.
    engine::Routine RunCall(std::shared_ptr<OstrelRequestOutcome> outcome, ServerCallJob::Call call);
    template <class Result>
    engine::Routine Run(const std::shared_ptr<Result>& result, ServerCallJob::Call call) {
        return RunCall({result, &result->m_requestOutcome}, std::move(call));
    }
    // The same for what the player waits for: after a while it ends like a call without a network, also when it is another call
    // that hangs. The server's answer is lost then.
    engine::Routine RunCallForPlayer(std::shared_ptr<OstrelRequestOutcome> outcome, ServerCallJob::Call call, Patience patience);
    template <class Result>
    engine::Routine RunForPlayer(const std::shared_ptr<Result>& result, ServerCallJob::Call call, Patience patience = {}) {
        return RunCallForPlayer({result, &result->m_requestOutcome}, std::move(call), patience);
    }
    // Sends one of the calls that tell how the tournament stands.
    using TournamentCall =
        std::function<std::string(rest::DefaultApi&, const Identity&, const TimeOffsets&, const std::string& danceStarRankID)>;
    engine::Routine RunTournamentCall(std::shared_ptr<GetTournamentStatusOutput> result, TournamentCall call,
                                      std::optional<Patience> patience = Patience());

    engine::Routine EnsureHaveOstrelID();
    engine::Routine CloudSync_Coroutine(bool maySwitchProfile);
    // Without a menu the choice between several profiles waits for it.
    engine::Routine UseCloudSyncResult(std::shared_ptr<CloudSyncOutcome> result, bool hasMenu, std::string profileToUse);

    std::shared_ptr<BackendConnection> m_connection;
    JobThread m_requestThread{"OstrelManager"};
    std::shared_ptr<TournamentDefinitionCache> m_tournamentDefinitionCache;
    Identity m_identity;
    bool m_isInitialised = false;
    bool m_initialiseAnalytics = false;
    ECloudLoadSaveState m_cloudLoadState = ECloudLoadSaveState::None;
    std::shared_ptr<CloudSyncOutcome> m_lastCloudSyncResult;
};

} // namespace game
