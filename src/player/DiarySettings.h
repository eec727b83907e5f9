// The player's place in the diary.
#pragma once
#include "saves/IXmlUtilSerialisable.h"

#include <map>
#include <string>
#include <vector>

namespace game {

struct DiaryRewardXML {
    static void Describe(engine::Describer<DiaryRewardXML>& type);

    std::string Type;
    std::string ItemID;
    int32_t Quantity = 0;
};

struct DiaryTaskProgressXML {
    static void Describe(engine::Describer<DiaryTaskProgressXML>& type);

    std::string UID;
    bool Complete = false;
    std::vector<DiaryRewardXML> Rewards; // what the player got for it
};

struct DiarySettings final : IXmlUtilSerialisable {
    static void Describe(engine::Describer<DiarySettings>& type);
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    std::string TransitionShownChapter; // the day whose opening was shown last
    int32_t TransitionShownDay = 0;
    std::string BundleVersion; // of the content that the tasks were last matched to
    std::string ChapterID;     // empty before the first day
    int32_t DayNumber = 0;
    bool EndOfDiary = false;
    std::string NextTaskID;                                       // empty when the day's tasks are done
    std::vector<DiaryTaskProgressXML> Tasks;                      // of the current day, in its order
    std::map<std::string, std::string, std::less<>> DisplayDates; // "2-5" is day 5 of chapter 2; it began on "2024,7,4", in UTC
};

} // namespace game
