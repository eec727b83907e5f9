/*
 * Keeps the choices in a map and saves each as a "choice" element with the attributes "id" and
 * "val".
 */
#include "player/SavedChoices.h"

#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

namespace game {

// The result points into the map, so it must not be kept beyond a change of that choice. A choice
// saved as empty looks the same as an unknown id.
std::string_view PlayerSavedChoices::GetChoice(std::string_view id) const {
    const auto found = Choices.find(id);
    return found == Choices.end() ? std::string_view() : found->second;
}

void PlayerSavedChoices::SetChoice(std::string_view id, std::string_view value) {
    Choices.insert_or_assign(std::string(id), value);
}

void PlayerSavedChoices::SerialiseXml(XmlWriterNode node) const {
    for (const auto& [id, value] : Choices) {
        const XmlWriterNode choice = node.AddChild("choice");
        choice.AddAttribute("id", id);
        choice.AddAttribute("val", value);
    }
}

// Replaces all present choices. Elements without an id are skipped, and a repeated id keeps its
// last value.
void PlayerSavedChoices::DeserialiseXml(XmlReaderNode node) {
    Choices.clear();
    for (const XmlReaderNode choice : node)
        if (choice.HasAttribute("id"))
            SetChoice(choice.GetAttributeString("id"), choice.GetAttributeString("val"));
}

void PlayerScenery::Describe(engine::Describer<PlayerScenery>& type) {
    type.Field<&PlayerScenery::id>("id").Field<&PlayerScenery::val>("val");
}

} // namespace game
