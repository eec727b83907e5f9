/*
 * Shows how many of a booster the player has, or an add sign for none, and raises designer events
 * when it is chosen or let go. UpdateText stores the amount and ShowText decides from it, so
 * hiding and showing again needs no new count.
 */
#include "match3/play/OffBoardBoosterButton.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"

namespace game {

void OffBoardBoosterButton::Describe(engine::Describer<OffBoardBoosterButton>& type) {
    type.Base<Component>()
        .Field<&OffBoardBoosterButton::m_image>("m_image")
        .Field<&OffBoardBoosterButton::m_counter>("m_counter")
        .Field<&OffBoardBoosterButton::m_text>("m_text")
        .Field<&OffBoardBoosterButton::m_add>("m_add")
        .Field<&OffBoardBoosterButton::m_button>("m_button")
        .Field<&OffBoardBoosterButton::m_selectedEvents>("m_selectedEvents")
        .Field<&OffBoardBoosterButton::m_unselectedEvents>("m_unselectedEvents")
        .Field<&OffBoardBoosterButton::m_boosterType>("m_boosterType");
}

void OffBoardBoosterButton::UpdateText(int64_t amount) {
    m_amount = amount;
    if (m_text)
        m_text->SetText(std::to_string(amount));
    ShowText(true);
}

// An amount of 3 turns m_counter on and m_add off, 0 does the reverse, and show = false turns both
// off whatever the amount.
void OffBoardBoosterButton::ShowText(bool show) {
    GeneralHelpers::Enable(m_counter.Get(), show && m_amount > 0);
    GeneralHelpers::Enable(m_add.Get(), show && m_amount <= 0);
}

void DressBoosterButton::Describe(engine::Describer<DressBoosterButton>& type) {
    type.Base<OffBoardBoosterButton>();
}

} // namespace game
