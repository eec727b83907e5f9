// What the player chose in the diary's scenery.
#pragma once
#include "saves/IXmlUtilSerialisable.h"

#include <map>
#include <string>
#include <string_view>

namespace game {

// All choices by id.
class PlayerSavedChoices final : public IXmlUtilSerialisable {
public:
    std::map<std::string, std::string, std::less<>> Choices;

    // Empty for an unknown id.
    std::string_view GetChoice(std::string_view id) const;
    void SetChoice(std::string_view id, std::string_view value);

    void SerialiseXml(XmlWriterNode node) const override;
    void DeserialiseXml(XmlReaderNode node) override;
};

// One choice that a transaction brings.
struct PlayerScenery {
    std::string id;  // the scenery's
    std::string val; // the chosen variant

    static void Describe(engine::Describer<PlayerScenery>& type);
};

} // namespace game
