/*
 * Turns the dance and costume of a leaderboard line into JSON metadata and takes them from it.
 * MetadataDictionary builds the object and MetadataPairs splits it into texts; SetMetadata takes
 * one member at a time, and SetMetadataFromJSON feeds it a whole object. VisitSlots holds the slot
 * names for both directions.
 */
#include "player/LeaderboardEntry.h"

#include "framework/ParseEnum.h"

namespace game {

using engine::Json;

namespace {

// Costume is const when writing and changeable when reading, so one list of names serves both. A
// new slot has to be added only here.
template <class Costume, class Visit>
void VisitSlots(Costume& costume, Visit visit) {
    visit("earrings", costume.Earrings);
    visit("hair", costume.Hair);
    visit("hairColour", costume.HairColour);
    visit("masksGlasses", costume.MasksGlasses);
    visit("neck", costume.Neck);
    visit("outfit", costume.Outfit);
    visit("shoes", costume.Shoes);
    visit("wrist", costume.Wrist);
    visit("makeup-face", costume.Makeup.m_face);
    visit("makeup-lips", costume.Makeup.m_lips);
    visit("head-face", costume.Head.m_face);
    visit("head-brows", costume.Head.m_brows);
    visit("head-nose", costume.Head.m_nose);
    visit("head-eyes", costume.Head.m_eyes);
    visit("head-skinColour", costume.Head.m_skinColour);
    visit("head-eyeColour", costume.Head.m_eyeColour);
}

// Text is taken as it is, because Write would put it in quotes; a number such as 5 becomes "5".
std::string GetAnyText(const Json& json) {
    return json.IsText() ? json.GetText() : json.Write();
}

} // namespace

// The dance is left out when it is Any, but the costume is there even without one, as null.
Json LeaderboardEntry::MetadataDictionary() const {
    Json metadata = Json::Object();
    if (DanceType != DanceType::Any)
        metadata.Set("danceType", GetEnumName(DanceType));
    metadata.Set("femaleCharacter", CostumeDictionary(FemaleCharacterCostume));
    return metadata;
}

std::vector<KvPair> LeaderboardEntry::MetadataPairs() const {
    std::vector<KvPair> pairs;
    const Json metadata = MetadataDictionary();
    // Each value is JSON text, so the dance name keeps its quotes here.
    for (const auto& [name, value] : metadata.GetMembers())
        pairs.push_back({name, value.Write()});
    return pairs;
}

// Names that are absent leave the entry's present values alone.
void LeaderboardEntry::SetMetadataFromJSON(const Json& metadata) {
    for (const auto& [name, value] : metadata.GetMembers())
        SetMetadata(name, value);
}

void LeaderboardEntry::SetMetadata(std::string_view name, const Json& value) {
    if (name == "danceType")
        DanceType = ParseEnumWithDefault(GetAnyText(value), DanceType::Any);
    else if (name == "femaleCharacter")
        FemaleCharacterCostume = ParseCharacterCostume(value);
}

// All sixteen slots appear in the object; an empty one is null rather than left out.
Json LeaderboardEntry::CostumeDictionary(const std::optional<CharacterCostume>& costume) {
    if (!costume)
        return nullptr;
    Json dictionary = Json::Object();
    VisitSlots(*costume,
               [&](std::string_view name, const std::string& item) { dictionary.Set(name, item.empty() ? Json() : Json(item)); });
    return dictionary;
}

CharacterCostume LeaderboardEntry::ParseCharacterCostume(const Json& json) {
    CharacterCostume costume;
    VisitSlots(costume, [&](std::string_view name, std::string& item) {
        if (const Json* value = json.Find(name))
            item = GetAnyText(*value);
    });
    return costume;
}

} // namespace game
