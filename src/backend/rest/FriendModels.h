// What friends have reached, on the way from the backend. All members are optional, as in InventoryModels.h.
#pragma once
#include "backend/rest/AccountModels.h"

namespace game::rest {

// Carries the question about friends and its answer. A FriendLastState pairs an ostrelid with a
// token, and a FriendNewState brings the same pair back with the details, so a caller can keep the
// newer token for its next GetFriendsBody. The mapping leads from external IDs to the ostrelids by
// which states are told apart.
struct FriendLastState {
    static void Describe(engine::Describer<FriendLastState>& type);

    std::optional<std::string> Ostrelid;
    std::optional<std::string> Token;
};

struct GetFriendsBody {
    static void Describe(engine::Describer<GetFriendsBody>& type);

    std::optional<std::vector<ExternalID>> Externalids;
    std::optional<std::vector<FriendLastState>> LastState;
    // A list of texts in the request, whereas FriendNewState::Kv is a single text.
    std::optional<std::vector<std::string>> Kv;
};

struct FriendExternalIDMappingEntry {
    static void Describe(engine::Describer<FriendExternalIDMappingEntry>& type);

    std::optional<ExternalID> Externalid;
    std::optional<bool> Retry; // to be asked again
    std::optional<std::vector<std::string>> Ostrelids;
};

struct FriendDiaryStatus {
    static void Describe(engine::Describer<FriendDiaryStatus>& type);

    std::optional<std::string> Chapter;
    std::optional<int32_t> Day;
    std::optional<std::string> Task;
};

struct FriendNewState {
    static void Describe(engine::Describer<FriendNewState>& type);

    std::optional<std::string> Ostrelid;
    std::optional<std::string> Token; // changes with the state
    // Three states: an empty optional means that the answer didn't say, which isn't the same as
    // false.
    std::optional<bool> KvChanged;
    std::optional<std::string> Kv;
    std::optional<FriendDiaryStatus> Diary;
    std::optional<std::vector<LevelScore>> LevelScores;
};

struct GetFriendsSuccess {
    static void Describe(engine::Describer<GetFriendsSuccess>& type);

    std::optional<std::vector<FriendExternalIDMappingEntry>> Mapping;
    std::optional<std::vector<FriendNewState>> State;
};

struct GetFriendLevelScoreSuccess {
    static void Describe(engine::Describer<GetFriendLevelScoreSuccess>& type);

    // Can be empty after a successful call, so test it before reading the score.
    std::optional<LevelScore> Score;
};

} // namespace game::rest
