// What the game and the backend tell each other about the player's possessions, member by member as it travels. All members are
// optional: one that is absent travels as null, which differs from 0 and from an empty list.
#pragma once
#include "engine/core/Type.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace game::rest {

struct InventoryItem {
    static void Describe(engine::Describer<InventoryItem>& type);

    std::optional<std::string> Id;
    std::optional<int64_t> Gained;
    std::optional<int64_t> Purchased;
    std::optional<int64_t> Spent;
    std::optional<std::string> DiaryRewardType;
};

struct InventoryChest {
    static void Describe(engine::Describer<InventoryChest>& type);

    std::optional<std::string> Id;
    std::optional<std::string> Type;  // a GachaRarity
    std::optional<std::string> State; // a GachaState
    std::optional<int32_t> Slot;
    std::optional<int64_t> OpeningTime;
};

struct InventoryDance {
    static void Describe(engine::Describer<InventoryDance>& type);

    std::optional<std::string> Id;
    std::optional<int64_t> Xp;
};

struct InventoryDanceStep {
    static void Describe(engine::Describer<InventoryDanceStep>& type);

    std::optional<std::string> Id;
    std::optional<int64_t> Level;
};

struct InventoryScenery {
    static void Describe(engine::Describer<InventoryScenery>& type);

    std::optional<std::string> Id;
    std::optional<std::string> Val;
};

struct KvPair {
    static void Describe(engine::Describer<KvPair>& type);

    std::optional<std::string> Key;
    std::optional<std::string> Val;
};

struct LevelScore {
    static void Describe(engine::Describer<LevelScore>& type);

    std::optional<std::string> Level;
    std::optional<int32_t> Score;
    std::optional<int32_t> Stars;
    std::optional<std::vector<KvPair>> Meta;
};

struct InventoryTransactionInput {
    static void Describe(engine::Describer<InventoryTransactionInput>& type);

    std::optional<std::string> Type; // a TransactionType
    std::optional<std::string> Id;
    std::optional<std::string> ShopOfferInstanceID;
    std::optional<int64_t> Time;  // the backend's
    std::optional<int64_t> Ctime; // the device's
    std::optional<std::vector<InventoryItem>> Items;
    std::optional<std::vector<InventoryChest>> Chests;
    std::optional<std::vector<InventoryDanceStep>> DanceSteps;
    std::optional<std::vector<InventoryDance>> Dances;
    std::optional<std::vector<InventoryScenery>> Scenery;
    std::optional<std::string> DiaryTask;
    std::optional<std::string> TournamentID;
    std::optional<rest::LevelScore> LevelScore;
    std::optional<int32_t> SpinnerSegment;
    std::optional<std::vector<std::string>> ConvertedFrom;
};

struct BundleAndVersion {
    static void Describe(engine::Describer<BundleAndVersion>& type);

    std::optional<std::string> BundleName;
    std::optional<std::string> Version;
};

// A stretch of the transaction log on its way to the backend.
struct SetInventoryInput {
    static void Describe(engine::Describer<SetInventoryInput>& type);

    std::optional<std::vector<InventoryTransactionInput>> Log;
    std::optional<std::vector<InventoryItem>> Inventory; // all counters, when the log ends with this stretch
    std::optional<std::vector<InventoryChest>> Chests;
    std::optional<std::vector<InventoryDanceStep>> DanceSteps;
    std::optional<std::vector<InventoryDance>> Dances;
    std::optional<std::vector<InventoryScenery>> Scenery;
    std::optional<bool> More;
    std::optional<std::vector<BundleAndVersion>> BundleVersions;
    std::optional<std::string> AppVersion;
    std::optional<std::string> DiaryDate;
    std::optional<std::string> DiaryDay;
};

} // namespace game::rest
