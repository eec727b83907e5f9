// Texts that people write, in the player's language.
#pragma once
#include "engine/core/Component.h"
#include "framework/Service.h"

#include <string>

namespace engine {
class Text;
}

namespace game {

// Who can translate. By itself the game can't: texts stay as they were written.
class MachineTranslator : public Service<MachineTranslator> {
public:
    // Languages by code; "auto" finds out. An empty answer when there is no translation.
    virtual engine::Routine Translate(std::string text, std::string from, std::string to, std::string& answer);
};

class AutoTranslator final : public engine::Component {
public:
    static void Describe(engine::Describer<AutoTranslator>& type);

    // The label goes on showing its text until the answer comes.
    engine::Routine AutoTranslate();

private:
    engine::Ref<engine::Text> m_text;
};

} // namespace game
