/*
 * Writes the player's place in the diary to the save and reads it back. Single values go through
 * the descriptions; the display dates, the tasks and each task's rewards are containers, which
 * SerialiseXml and DeserialiseXml handle by hand. The two methods mirror each other, so an element
 * renamed in one must be renamed in the other.
 */
#include "player/DiarySettings.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

void DiaryRewardXML::Describe(engine::Describer<DiaryRewardXML>& type) {
    type.Field<&DiaryRewardXML::Type>("Type").Field<&DiaryRewardXML::ItemID>("ItemID").Field<&DiaryRewardXML::Quantity>(
        "Quantity");
}

// The rewards of a task are not described here; they are written and read with the task's entry
// below.
void DiaryTaskProgressXML::Describe(engine::Describer<DiaryTaskProgressXML>& type) {
    type.Field<&DiaryTaskProgressXML::UID>("UID").Field<&DiaryTaskProgressXML::Complete>("Complete");
}

void DiarySettings::Describe(engine::Describer<DiarySettings>& type) {
    type.Field<&DiarySettings::TransitionShownChapter>("TransitionShownChapter")
        .Field<&DiarySettings::TransitionShownDay>("TransitionShownDay")
        .Field<&DiarySettings::BundleVersion>("BundleVersion")
        .Field<&DiarySettings::ChapterID>("ChapterID")
        .Field<&DiarySettings::DayNumber>("DayNumber")
        .Field<&DiarySettings::EndOfDiary>("EndOfDiary")
        .Field<&DiarySettings::NextTaskID>("NextTaskID");
}

void DiarySettings::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataFromObjectMembers(*this);
    // Each date goes into a child "Date" of its entry, where reading looks for it.
    node.AddDictionaryStringKey("DisplayDates", DisplayDates, [](XmlWriterNode entry, const std::string& date) {
        entry.AddSaveDataValueString("Date", date, false);
    });
    node.AddList("Tasks", Tasks, [](XmlWriterNode entry, const DiaryTaskProgressXML& task) {
        entry.AddSaveDataFromObjectMembers(task);
        // Nested in the entry of its task, so the rewards of different tasks stay apart.
        entry.AddSimpleList("Rewards", task.Rewards);
    });
}

void DiarySettings::DeserialiseXml(XmlReaderNode node) {
    node.SetObjectMembersFromSaveData(*this);
    node.GetFirstChild("DisplayDates").ReadDictionaryStringKey(DisplayDates, [](XmlReaderNode entry, std::string& date) {
        date = entry.GetFirstChild("Date").GetSaveDataValueString();
        return true;
    });
    node.GetFirstChild("Tasks").ReadList(Tasks, [](XmlReaderNode entry, DiaryTaskProgressXML& task) {
        // Fills in the described fields only; the rewards need the next line.
        entry.SetObjectMembersFromSaveData(task);
        entry.GetFirstChild("Rewards").ReadSimpleList(task.Rewards);
        return true;
    });
}

} // namespace game
