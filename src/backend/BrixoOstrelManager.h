// The game's line to its backend. All calls are routines that end by themselves, whatever happens; they never throw and never
// wait on the main thread. How a call went is in the result that it was given. Without a server each ends at once.
#pragma once
#include "backend/CallResults.h"
#include "framework/Singleton.h"
#include "player/CloudBackend.h"

namespace game {

class BrixoOstrelManager final : public Singleton<BrixoOstrelManager> {
public:
    static void Describe(engine::Describer<BrixoOstrelManager>& type);

    bool IsInitialised() const { return m_isInitialised; }
    // While the profile is on its way to or from the server.
    bool IsCloudLoadingOrSaving() const { return CloudBackend::Get().IsCloudLoadingOrSaving(); }

    // "2.0.0", with "-" and a tag for builds that have one.
    std::string GetAppVersionString() const;
    std::string GetAppVersionDisplayString() const { return GetAppVersionString(); }
    // For once the tag of the build is known.
    void RefreshUserAgent() {}
    // Gives a new player an id, with which analytics then begins.
    void InitialiseAnalytics() {}

    // Whether the backend lacks transactions of the player's.
    static bool IsTransactionFlushNeeded();
    struct FlushTransactionLogResult {
        bool Success = false;     // the backend has them all
        bool FlushedSome = false; // this call brought some there
    };
    // Uploads them. For before the server is asked for something that depends on what the player has.
    engine::Routine FlushToServer(std::shared_ptr<FlushTransactionLogResult> result);

    // Calls for features. The version is that of the bundle "Economy": GetCurrentBundleVersion("Economy").
    engine::Routine GetShopOffers(std::string bundleVersion, std::shared_ptr<GetShopOffersOutput> result);
    engine::Routine OpenGacha(std::string bundleVersion, OpenGachaParams params, std::shared_ptr<OpenGachaOutput> result);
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
    engine::Routine TournamentSkipWait(rest::TournamentSkipWaitInput input, std::shared_ptr<OstrelRequestOutcome> result);
    engine::Routine GetTournamentDefinition(std::string definitionID, std::shared_ptr<GetTournamentDefinitionOutput> result);
    std::string TournamentDanceStarRankID() const;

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

private:
    engine::Routine Refuse(OstrelRequestOutcome* outcome, std::shared_ptr<const void> result);

    bool m_isInitialised = true;
};

} // namespace game
