/*
 * Writes the player's place in both reward calendars to the save and reads it back. Plain fields
 * go through the descriptions, while the opened rewards, gift days and past weeks are written by
 * hand, so each of these needs the same element name in both directions.
 */
#include "player/DailyRewardsProgress.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <fmt/ranges.h>

namespace game {

void DailyRewardsProgress::RewardsProgressData::Describe(engine::Describer<RewardsProgressData>& type) {
    type.Field<&RewardsProgressData::WeekId>("WeekId")
        .Field<&RewardsProgressData::WeekOffset>("WeekOffset")
        .Field<&RewardsProgressData::DayOffset>("DayOffset")
        .Field<&RewardsProgressData::LastOpenTime>("LastOpenTime");
}

void DailyRewardsProgress::RewardsProgressData::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataFromObjectMembers(*this);
    // Empty days keep their place: an item "a" on the third day alone gives ";;a;;;;". An id must
    // not contain a semicolon, since reading would split it in two.
    node.AddSaveDataValueString("CurrentWeekOpenedRewards", fmt::format("{}", fmt::join(CurrentWeekOpenedRewards, ";")), false);
}

void DailyRewardsProgress::RewardsProgressData::DeserialiseXml(XmlReaderNode node) {
    node.SetObjectMembersFromSaveData(*this);
    const std::string rewards = node.GetFirstChild("CurrentWeekOpenedRewards").GetSaveDataValueString();
    size_t start = 0;
    for (std::string& reward : CurrentWeekOpenedRewards) {
        // Without a further semicolon the find gives npos, which is cut to the length, so the last
        // id takes the rest.
        const size_t end = std::min(rewards.find(';', start), rewards.size());
        reward = rewards.substr(start, end - start);
        // Never passes the end, where substr would throw. "a;b" fills two days, then start stays
        // at 3 and the other five become empty.
        start = std::min(end + 1, rewards.size());
    }
}

void DailyRewardsProgress::SeasonalRewardsProgressData::Describe(engine::Describer<SeasonalRewardsProgressData>& type) {
    // The gift days are missing here because the two methods below handle them.
    type.Base<RewardsProgressData>();
}

void DailyRewardsProgress::SeasonalRewardsProgressData::SerialiseXml(XmlWriterNode node) const {
    // The override replaces the base's method, so the common part has to be called for.
    RewardsProgressData::SerialiseXml(node);
    node.AddIntList("DaysWithGifts", DaysClaimedGifts, "dayOffset");
}

void DailyRewardsProgress::SeasonalRewardsProgressData::DeserialiseXml(XmlReaderNode node) {
    RewardsProgressData::DeserialiseXml(node);
    node.GetFirstChild("DaysWithGifts").ReadIntList(DaysClaimedGifts, "dayOffset");
}

void DailyRewardsProgress::Describe(engine::Describer<DailyRewardsProgress>& type) {
    type.Field<&DailyRewardsProgress::DailyRewardsData>("DailyRewardsData")
        .Field<&DailyRewardsProgress::SeasonalRewardsData>("SeasonalRewardsData");
}

void DailyRewardsProgress::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataFromObjectMembers(*this);
    node.AddList("PastWeekIDs", PastWeekIDs,
                 [](XmlWriterNode entry, const std::string& week) { entry.AddAttribute("value", week); });
}

void DailyRewardsProgress::DeserialiseXml(XmlReaderNode node) {
    node.SetObjectMembersFromSaveData(*this);
    node.GetFirstChild("PastWeekIDs").ReadList(PastWeekIDs, [](XmlReaderNode entry, std::string& week) {
        week = entry.GetAttributeString("value");
        return true;
    });
}

} // namespace game
