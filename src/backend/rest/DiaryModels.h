// Days of the diary on the way to and from the backend. All members are optional, as in InventoryModels.h.
#pragma once
#include "player/InventoryModels.h"

namespace game::rest {

// Holds what the diary calls of DefaultApi send and receive, from a single reward up to a whole
// history. The same day, task and reward records serve in both directions, so a change to one of
// them alters requests as well as answers. Smaller records stand above those that hold them, since
// std::optional needs a complete type.
struct Body2 {
    static void Describe(engine::Describer<Body2>& type);

    std::optional<std::string> DbEvalKey;
};

struct DiaryReward {
    static void Describe(engine::Describer<DiaryReward>& type);

    std::optional<std::string> Type;
    std::optional<std::string> Itemid;
    std::optional<int32_t> Qty;
    std::optional<std::string> Currency;
    std::optional<int32_t> Price;
    // Text here, whereas DiaryRefreshDayOutput::Refund is a whole InventoryTransactionInput.
    std::optional<std::string> Transaction;
};

struct DiaryTaskProgress {
    static void Describe(engine::Describer<DiaryTaskProgress>& type);

    std::optional<std::string> Id;
    std::optional<int32_t> Progress;
    std::optional<std::string> Transaction;
    std::optional<bool> Complete;
    // Rewards of this one task; DiaryDayHistory has a separate list for the day.
    std::optional<std::vector<DiaryReward>> Rewards;
};

struct DiaryDayHistory {
    static void Describe(engine::Describer<DiaryDayHistory>& type);

    std::optional<std::string> DayDef;
    // Plain text whose form isn't checked when it is read.
    std::optional<std::string> Date;
    std::optional<int32_t> DisplaySeq;
    std::optional<std::vector<DiaryTaskProgress>> Progress;
    std::optional<std::vector<DiaryReward>> Rewards;
};

struct DiaryHistoryOutput {
    static void Describe(engine::Describer<DiaryHistoryOutput>& type);

    // Absent or null in the answer leaves this empty, while [] gives a vector without elements.
    // Test the optional before walking the list.
    std::optional<std::vector<DiaryDayHistory>> Days;
    std::optional<std::string> DbEvalKey;
};

struct DiaryFinishDayInput {
    static void Describe(engine::Describer<DiaryFinishDayInput>& type);

    std::optional<std::string> BundleVersion;
    std::optional<std::string> CurrentBundleVersion;
    std::optional<std::string> Chapter;
    // A number, unlike DayDef in DiaryDayHistory, which is text.
    std::optional<int32_t> Day;
    std::optional<std::string> Date;
    std::optional<std::vector<DiaryTaskProgress>> Progress;
    std::optional<std::vector<DiaryReward>> Rewards;
};

struct DiaryFinishDayOutput {
    static void Describe(engine::Describer<DiaryFinishDayOutput>& type);

    std::optional<DiaryDayHistory> NewDay;
};

struct DiaryRefreshDayInput {
    static void Describe(engine::Describer<DiaryRefreshDayInput>& type);

    std::optional<std::string> BundleVersion;
    std::optional<std::string> Date;
    std::optional<std::vector<DiaryTaskProgress>> Progress;
};

struct DiaryRefreshDayOutput {
    static void Describe(engine::Describer<DiaryRefreshDayOutput>& type);

    std::optional<DiaryDayHistory> Day;
    std::optional<InventoryTransactionInput> Refund;
};

} // namespace game::rest
