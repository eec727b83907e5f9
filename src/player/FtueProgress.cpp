/*
 * Saves and restores the player's place in the tutorials, with a named element for each value and
 * a list for the finished ones. Both methods must agree on these names.
 */
#include "player/FtueProgress.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

void FtueProgress::SerialiseXml(XmlWriterNode node) const {
    node.AddSaveDataValueInt("TutorialManagerDecision", TutorialManagerDecision);
    node.AddSaveDataValueString("CurrentTutorialId", CurrentTutorialId, false);
    node.AddSaveDataValueString("CurrentStepId", CurrentStepId, false);
    node.AddSaveDataValueString("EnteredTournamentBucketId", EnteredTournamentBucketId, false);
    node.AddList("CompletedTutorials", CompletedTutorials, [](XmlWriterNode entry, const std::string& tutorial) {
        entry.AddSaveDataValueString("tutorialId", tutorial, false);
    });
}

void FtueProgress::DeserialiseXml(XmlReaderNode node) {
    // The flag is written as 1 or 0, and a number above 0 reads as true: a 2 in the save becomes
    // true and goes out as 1 the next time.
    TutorialManagerDecision = node.GetFirstChild("TutorialManagerDecision").GetSaveDataValueInt() > 0;
    CurrentTutorialId = node.GetFirstChild("CurrentTutorialId").GetSaveDataValueString();
    CurrentStepId = node.GetFirstChild("CurrentStepId").GetSaveDataValueString();
    EnteredTournamentBucketId = node.GetFirstChild("EnteredTournamentBucketId").GetSaveDataValueString();
    node.GetFirstChild("CompletedTutorials").ReadList(CompletedTutorials, [](XmlReaderNode entry, std::string& tutorial) {
        tutorial = entry.FirstChild().GetSaveDataValueString();
        // True only when the entry's first child is "tutorialId", the one element that the writer
        // puts into an entry.
        return entry.FirstChild().GetName() == "tutorialId";
    });
}

} // namespace game
