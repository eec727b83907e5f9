#include "match3/play/OffBoardBoosterButton.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/Tile.h"

#include <algorithm>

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

void OffBoardBoosterButton::ShowText(bool show) {
    GeneralHelpers::Enable(m_counter.Get(), show && m_amount > 0);
    GeneralHelpers::Enable(m_add.Get(), show && m_amount <= 0);
}

void DressBoosterButton::Describe(engine::Describer<DressBoosterButton>& type) {
    type.Base<OffBoardBoosterButton>().Field<&DressBoosterButton::m_filling>("m_filling");
}
void DressBoosterButton::WhenCreated() {
    Tile::TileRemoved.Add(engine::Bind<&DressBoosterButton::TileRemoved>(this));
}
void DressBoosterButton::WhenDestroyed() {
    Tile::TileRemoved.Remove(engine::Bind<&DressBoosterButton::TileRemoved>(this));
}

void DressBoosterButton::SetBooster(const DressBoosterData* booster) {
    m_booster = booster && booster->m_chargeAmount > 0 ? booster : nullptr;
    GetObject().SetActive(m_booster);
    if (m_booster && GetImage())
        GetImage()->SetSprite(booster->m_icon);
    Empty();
}

void DressBoosterButton::TileRemoved(const Tile& tile, bool scoring) {
    if (!m_booster || IsFull() || !scoring || SuperQuibTime::HasBegun())
        return;
    const auto accepts = [](const auto& wanted, auto value) {
        return wanted.empty() || std::ranges::find(wanted, value) != wanted.end();
    };
    if (!accepts(m_booster->m_chargeRequirementColour, tile.Colour()) ||
        !accepts(m_booster->m_chargeRequirementType, tile.Type()))
        return;
    SetCharge(m_charge + tile.Value());
    OnDressBoosterFilling.Raise();
    if (IsFull())
        OnDressBoosterFull.Raise();
}

void DressBoosterButton::SetCharge(int charge) {
    m_charge = charge;
    if (m_filling)
        m_filling->SetFillAmount(IsFull() ? 1 : float(charge) / float(m_booster ? m_booster->m_chargeAmount : 1));
    if (GetButton())
        GetButton()->SetInteractable(IsFull());
}

} // namespace game
