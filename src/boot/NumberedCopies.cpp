/*
 * On creation, puts up to m_count copies beneath its own object and numbers them from 1.
 */
#include "boot/NumberedCopies.h"

#include "engine/text/Text.h"

namespace game {

void NumberedCopies::Describe(engine::Describer<NumberedCopies>& type) {
    type.Base<Component>().Field<&NumberedCopies::m_templates>("m_templates").Field<&NumberedCopies::m_count>("m_count");
}

void NumberedCopies::WhenCreated() {
    for (size_t i = 0; i < size_t(m_count) && !m_templates.empty(); ++i) {
        // With three templates, i = 4 takes the second one and its text shows 5. An empty slot
        // makes no copy but still uses up its number.
        const engine::Asset<engine::Template>& each = m_templates[i % m_templates.size()];
        if (!each)
            continue;
        const engine::SceneObject& copy = each->Instantiate(&GetObject());
        if (auto* number = copy.GetComponentInChildren<engine::Text>())
            number->SetText(std::to_string(i + 1));
    }
}

} // namespace game
