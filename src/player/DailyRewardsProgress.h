// How far the player is in the calendars of daily rewards.
#pragma once
#include "saves/IXmlUtilSerialisable.h"

#include <array>
#include <string>
#include <vector>

namespace game {

struct DailyRewardsProgress final : IXmlUtilSerialisable {
    struct RewardsProgressData : IXmlUtilSerialisable {
        static void Describe(engine::Describer<RewardsProgressData>& type);
        void SerialiseXml(XmlWriterNode node) const override;
        void DeserialiseXml(XmlReaderNode node) override;

        std::string WeekId;                                  // empty between two weeks
        int32_t WeekOffset = 0;                              // weeks that have ended
        int32_t DayOffset = 0;                               // the next day to claim
        int64_t LastOpenTime = 0;                            // Unix seconds of the last claim
        std::array<std::string, 7> CurrentWeekOpenedRewards; // the item of each day, empty for none
    };
    struct SeasonalRewardsProgressData final : RewardsProgressData {
        static void Describe(engine::Describer<SeasonalRewardsProgressData>& type);
        void SerialiseXml(XmlWriterNode node) const override;
        void DeserialiseXml(XmlReaderNode node) override;

        std::vector<int32_t> DaysClaimedGifts; // of advent weeks
    };

    static void Describe(engine::Describer<DailyRewardsProgress>& type);
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    RewardsProgressData DailyRewardsData;
    SeasonalRewardsProgressData SeasonalRewardsData;
    std::vector<std::string> PastWeekIDs; // completed weeks of both, each once, the latest last
};

} // namespace game
