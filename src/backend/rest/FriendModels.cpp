/*
 * Ties the members of the friend structs to their JSON names, for requests and answers alike.
 * GetFriendsBody goes out with external IDs and the last known states; GetFriendsSuccess comes
 * back with the mapping of those IDs and the new states. ModelText walks these tables, so a new
 * member needs a Field call here as well as its declaration.
 */
#include "backend/rest/FriendModels.h"

#include "engine/core/Describe.h"

namespace game::rest {

void FriendLastState::Describe(engine::Describer<FriendLastState>& type) {
    type.Field<&FriendLastState::Ostrelid>("ostrelid").Field<&FriendLastState::Token>("token");
}

void GetFriendsBody::Describe(engine::Describer<GetFriendsBody>& type) {
    type.Field<&GetFriendsBody::Externalids>("externalids")
        .Field<&GetFriendsBody::LastState>("lastState")
        .Field<&GetFriendsBody::Kv>("kv");
}

// "externalid" is a nested object and "ostrelids" a list, so one external ID can map to several of
// them.
void FriendExternalIDMappingEntry::Describe(engine::Describer<FriendExternalIDMappingEntry>& type) {
    type.Field<&FriendExternalIDMappingEntry::Externalid>("externalid")
        .Field<&FriendExternalIDMappingEntry::Retry>("retry")
        .Field<&FriendExternalIDMappingEntry::Ostrelids>("ostrelids");
}

void FriendDiaryStatus::Describe(engine::Describer<FriendDiaryStatus>& type) {
    type.Field<&FriendDiaryStatus::Chapter>("chapter").Field<&FriendDiaryStatus::Day>("day").Field<&FriendDiaryStatus::Task>(
        "task");
}

// "diary" and "levelScores" are read as nested records, but "kv" as text: a JSON object in its
// place makes ReadModel throw.
void FriendNewState::Describe(engine::Describer<FriendNewState>& type) {
    type.Field<&FriendNewState::Ostrelid>("ostrelid")
        .Field<&FriendNewState::Token>("token")
        .Field<&FriendNewState::KvChanged>("kvChanged")
        .Field<&FriendNewState::Kv>("kv")
        .Field<&FriendNewState::Diary>("diary")
        .Field<&FriendNewState::LevelScores>("levelScores");
}

void GetFriendsSuccess::Describe(engine::Describer<GetFriendsSuccess>& type) {
    type.Field<&GetFriendsSuccess::Mapping>("mapping").Field<&GetFriendsSuccess::State>("state");
}

void GetFriendLevelScoreSuccess::Describe(engine::Describer<GetFriendLevelScoreSuccess>& type) {
    type.Field<&GetFriendLevelScoreSuccess::Score>("score");
}

} // namespace game::rest
