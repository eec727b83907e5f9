/*
 * Lists the fields of a player's record for the engine's describer and derives two views from it:
 * the inventory as the game reads it, and the sum of stars. PlayerStore reads and writes whole
 * players as JSON, so the descriptions decide what outlasts a restart. The nested types describe
 * themselves in the same way.
 */
#include "Player.h"

namespace server {

// The hash is what Authenticate compares with HashAsHex of the token in a request; the token
// itself has no field here.
void Key::Describe(engine::Describer<Key>& type) {
    type.Field<&Key::publicKey>("publicKey").Field<&Key::tokenHash>("tokenHash");
}

void TournamentState::Describe(engine::Describer<TournamentState>& type) {
    type.Field<&TournamentState::definition>("definition")
        .Field<&TournamentState::begin>("begin")
        .Field<&TournamentState::score>("score")
        .Field<&TournamentState::metadata>("metadata")
        .Field<&TournamentState::levelIndex>("levelIndex")
        .Field<&TournamentState::lastLevel>("lastLevel")
        .Field<&TournamentState::cooldownsSkipped>("cooldownsSkipped")
        .Field<&TournamentState::isTutorial>("isTutorial")
        .Field<&TournamentState::isRewardClaimed>("isRewardClaimed")
        .Field<&TournamentState::prize>("prize");
}

void WheelSpin::Describe(engine::Describer<WheelSpin>& type) {
    type.Field<&WheelSpin::transaction>("transaction").Field<&WheelSpin::wheel>("wheel").Field<&WheelSpin::segment>("segment");
}

// A new member needs an entry here to be stored with the rest. The text is the name it is stored
// under, so it should stay the same when a member is renamed.
void Player::Describe(engine::Describer<Player>& type) {
    type.Field<&Player::id>("id")
        .Field<&Player::keys>("keys")
        .Field<&Player::kv>("kv")
        .Field<&Player::csid>("csid")
        .Field<&Player::continued>("continued")
        .Field<&Player::news>("news")
        .Field<&Player::lastSaver>("lastSaver")
        .Field<&Player::lastSave>("lastSave")
        .Field<&Player::accounts>("accounts")
        .Field<&Player::choices>("choices")
        .Field<&Player::items>("items")
        .Field<&Player::scenery>("scenery")
        .Field<&Player::levelScores>("levelScores")
        .Field<&Player::transactions>("transactions")
        .Field<&Player::iapCount>("iapCount")
        .Field<&Player::purchases>("purchases")
        .Field<&Player::lastSpin>("lastSpin")
        .Field<&Player::wheels>("wheels")
        .Field<&Player::diaryDay>("diaryDay")
        .Field<&Player::tournament>("tournament")
        .Field<&Player::scores>("scores");
}

rest::GetInventoryOutput Player::GetInventory(bool withScores) const {
    rest::GetInventoryOutput result;
    // Created even if the player has nothing, so that an empty inventory is an empty list and not
    // an absent one. Levelscores does stay absent unless asked for.
    result.Items.emplace();
    for (const auto& [itemId, item] : items)
        result.Items->push_back(item);
    result.Scenery.emplace();
    // The map holds just the choice, so the id comes from its key. Items carry their own id.
    for (const auto& [sceneryId, choice] : scenery)
        result.Scenery->push_back({sceneryId, choice});
    if (!withScores)
        return result;
    result.Levelscores.emplace();
    for (const auto& [level, score] : levelScores)
        result.Levelscores->push_back(score);
    return result;
}

// Each level counts once with its best stars, since UseTransaction keeps the maximum. Levels with
// 3, 2 and no stars give 5.
int32_t Player::GetLevelStars() const {
    int32_t stars = 0;
    for (const auto& [level, score] : levelScores)
        stars += score.Stars.value_or(0);
    return stars;
}

} // namespace server
