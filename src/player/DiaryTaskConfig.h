// A task of the diary as the designers write it. Challenges are tasks too, and saves keep them.
#pragma once
#include "engine/core/Type.h"

#include <string>
#include <vector>

namespace game {

struct DiaryReward {
    static void Describe(engine::Describer<DiaryReward>& type);

    std::string Type;
    std::string ItemID;
    int32_t Quantity = 0;
    std::string Currency; // of the price for choosing this reward, if it has one
    int32_t Price = 0;
};

struct DiaryNarrativeLine {
    static void Describe(engine::Describer<DiaryNarrativeLine>& type);

    bool m_partner = false; // he speaks, not she
    std::string m_text;
};

struct DiaryNarrativeScript {
    static void Describe(engine::Describer<DiaryNarrativeScript>& type);

    std::vector<DiaryNarrativeLine> m_lines;
};

struct DiaryTaskConfig {
    static void Describe(engine::Describer<DiaryTaskConfig>& type);

    std::string UID;
    std::string Type;
    std::string Title;
    std::string Description;
    std::string ItemID;
    std::string Attrib;
    std::string ItemID2;
    std::string Attrib2;
    bool SuccessReqd = false;
    int64_t NumRequired = 0;
    std::string Currency; // "Stars" for what costs anything
    int32_t Cost = 0;
    std::string Weather;
    std::string TimeOfDay;
    std::vector<DiaryReward> Rewards;
    DiaryNarrativeScript Narrative;
};

} // namespace game
