// How far the player is in the tutorials.
#pragma once
#include "saves/IXmlUtilSerialisable.h"

#include <string>
#include <vector>

namespace game {

struct FtueProgress final : IXmlUtilSerialisable {
    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;

    std::string CurrentTutorialId; // the one to go on with after a restart; empty for none
    std::string CurrentStepId;
    std::vector<std::string> CompletedTutorials;
    bool TutorialManagerDecision = false;  // kept as it was read
    std::string EnteredTournamentBucketId; // of the tutorial's tournament
};

} // namespace game
