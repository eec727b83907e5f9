/*
 * Saves each map as an element of its own, in which every entry is a child named after the
 * enumeration value with the time as its text.
 */
#include "player/RecommendationsShownTime.h"

#include "framework/NumberText.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

namespace {

template <class Kind>
void Write(XmlWriterNode node, const std::map<Kind, int64_t>& times) {
    for (const auto& [kind, time] : times)
        node.AddSaveDataValueString(GetEnumName(kind), std::to_string(time), false);
}

// A time that isn't a number is skipped, so one bad entry doesn't cost the others. The map isn't
// cleared first: entries without a child remain, and of two children with the same name the last
// one counts.
template <class Kind>
void Read(XmlReaderNode node, std::map<Kind, int64_t>& times) {
    for (const XmlReaderNode child : node)
        if (const std::optional<int64_t> time = ParseLong(child.GetSaveDataValueString()))
            times[ParseEnum<Kind>(child.GetName())] = *time;
}

} // namespace

void RecommendationsShownTime::SerialiseXml(XmlWriterNode node) const {
    Write(node.AddChild("RecommendationAfterCampaign"), m_startTimes);
    Write(node.AddChild("RecommendationAfterTournament"), m_tournamentStartTimes);
}

void RecommendationsShownTime::DeserialiseXml(XmlReaderNode node) {
    Read(node.GetFirstChild("RecommendationAfterCampaign"), m_startTimes);
    Read(node.GetFirstChild("RecommendationAfterTournament"), m_tournamentStartTimes);
}

} // namespace game
