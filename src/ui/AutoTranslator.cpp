/*
 * Replaces the text of a label by its translation, if the translator service gives one.
 */
#include "ui/AutoTranslator.h"

#include "engine/data/Translations.h"
#include "engine/text/Text.h"

namespace game {

engine::Routine MachineTranslator::Translate(std::string /*text*/, std::string /*from*/, std::string /*to*/,
                                             std::string& /*answer*/) {
    // Leaving the answer untouched keeps it empty, which AutoTranslate takes as no translation.
    co_return;
}

void AutoTranslator::Describe(engine::Describer<AutoTranslator>& type) {
    type.Base<Component>().Field<&AutoTranslator::m_text>("m_text").Action("AutoTranslate", &AutoTranslator::AutoTranslate);
}

engine::Routine AutoTranslator::AutoTranslate() {
    if (!m_text)
        co_return;
    // Lives in the routine itself, so the translator's reference to it stays good during the wait.
    std::string answer;
    co_yield MachineTranslator::Get().Translate(m_text->GetText(), "auto", engine::Translations::GetLanguage().code, answer);
    // The label is tested again because it may have gone while the answer was awaited.
    if (!answer.empty() && m_text)
        m_text->SetText(answer);
}

} // namespace game
