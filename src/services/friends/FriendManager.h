// Keeps what the backend knows of the player's friends up to date: their scores on each level, and where they are in the story.
#pragma once
#include "backend/ExternalIDStructure.h"
#include "backend/rest/FriendModels.h"
#include "framework/Singleton.h"
#include "player/FriendCache.h"

#include <map>
#include <vector>

namespace game {

class FriendManager final : public SceneSingleton<FriendManager> {
public:
    // Sent without parameters after news that changed something.
    static constexpr std::string_view FRIEND_CACHE_UPDATED = "FRIEND_CACHE_UPDATED";
    struct FriendScoreOnLevel {
        std::string Friend; // the id at the social network
        std::string OstrelID;
        SavedLevelScores::LevelScore Score;
    };

    static void Describe(engine::Describer<FriendManager>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

    // Those who have played the level. None without a manager.
    static std::vector<FriendScoreOnLevel> GetFriendScoresForLevel(std::string_view levelIDForScoring);
    // The id at the social network of who has that one at the backend; empty when it is unknown.
    std::string GetExternalId(std::string_view ostrelId) const;
    // While news are being fetched. Where the first question has failed, nobody needs to wait for the others.
    bool IsBusy() const { return m_busy && !m_hasTrouble; }

private:
    using Known = std::map<std::string, std::shared_ptr<const FriendCache::CachedFriend>, std::less<>>;

    bool UpdateFriends();
    bool StopUpdating();
    engine::Routine KeepUpdating();
    engine::Routine Synchronise(std::vector<ExternalIDStructure> friends);
    bool UseReply(const rest::GetFriendsSuccess& reply, std::vector<rest::ExternalID>& toAskAgain);
    static bool UpdateFriend(Known& known, const rest::FriendNewState& state);
    bool UseMapping(const rest::FriendExternalIDMappingEntry& entry);
    bool ForgetStrangers(const std::vector<ExternalIDStructure>& friends);

    std::vector<ExternalIDStructure> m_externalIDs;                    // the present friends
    bool m_knowsFriends = false;                                       // their list has arrived
    std::map<std::string, ExternalIDStructure, std::less<>> m_friends; // by their ids at the backend
    bool m_busy = false;
    bool m_hasTrouble = false;
    engine::RoutineHandle m_updating;
};

} // namespace game
