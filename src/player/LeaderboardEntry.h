// One player's line on a leaderboard: of a tournament, of friends' scores.
#pragma once
#include "engine/data/Json.h"
#include "framework/KvPair.h"
#include "player/CharacterCostume.h"
#include "player/DanceType.h"

#include <optional>

namespace game {

struct LeaderboardEntry {
    std::string Name;     // empty until it is known
    int32_t Position = 0; // in the list, from 0
    std::string OstrelID;
    int64_t Score = 0;
    game::DanceType DanceType = game::DanceType::Any;
    std::optional<CharacterCostume> FemaleCharacterCostume{std::in_place};

    // How the player danced and was dressed, as it goes with a score to the backend.
    engine::Json MetadataDictionary() const;
    // The same as pairs of names and JSON texts.
    std::vector<KvPair> MetadataPairs() const;
    // Members of other names are ignored, and so is a value that is no object.
    void SetMetadataFromJSON(const engine::Json& metadata);
    void SetMetadata(std::string_view name, const engine::Json& value);

    static engine::Json CostumeDictionary(const std::optional<CharacterCostume>& costume);
    static CharacterCostume ParseCharacterCostume(const engine::Json& json);
};

} // namespace game
