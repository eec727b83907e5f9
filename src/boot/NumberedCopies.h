// Fills its object with copies of templates, for scenes that show how much the engine carries.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

namespace game {

// The templates take turns. The first text of each copy shows its number.
class NumberedCopies final : public engine::Component {
public:
    static void Describe(engine::Describer<NumberedCopies>& type);
    void WhenCreated() override;

private:
    std::vector<engine::Asset<engine::Template>> m_templates;
    int m_count = 0;
};

} // namespace game
