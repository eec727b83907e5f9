/*
 * Turns the weights of a wheel's segments into percentages and lists them in a popup.
 * CalculateRows merges, converts and sorts; Setup makes a SpinnerOddsRow from the template for
 * each result. Setup only adds rows, so it belongs once to each popup. Open activates the object,
 * and CloseAnimation plays the animation, raises OnFullyClosed and deactivates it again.
 */
#include "rewards/wheel/SpinnerOddsPopup.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Button.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"

#include <algorithm>
#include <ranges>

namespace game {

void SpinnerOddsRow::Describe(engine::Describer<SpinnerOddsRow>& type) {
    type.Base<Component>()
        .Field<&SpinnerOddsRow::m_image>("m_image")
        .Field<&SpinnerOddsRow::m_oddsText>("m_oddsText")
        .Field<&SpinnerOddsRow::m_amountText>("m_amountText");
}

void SpinnerOddsRow::Setup(const engine::Asset<engine::Sprite>& sprite, const std::string& amount, int tenths) {
    if (m_image)
        m_image->SetSprite(sprite);
    if (m_amountText)
        m_amountText->SetText(amount);
    if (m_oddsText)
        m_oddsText->SetText(GeneralHelpers::FormatPercent(tenths));
}

void SpinnerOddsPopup::Describe(engine::Describer<SpinnerOddsPopup>& type) {
    type.Base<Component>()
        .Field<&SpinnerOddsPopup::m_animator>("m_animator")
        .Field<&SpinnerOddsPopup::m_okButton>("m_okButton")
        .Field<&SpinnerOddsPopup::m_closeButton>("m_closeButton")
        .Field<&SpinnerOddsPopup::m_rows>("m_rows")
        .Field<&SpinnerOddsPopup::m_referenceRow>("m_referenceRow")
        .Action("CloseAnimation", &SpinnerOddsPopup::CloseAnimation)
        .Action("Open", &SpinnerOddsPopup::Open);
}

std::vector<SpinnerOddsPopup::RowItem> SpinnerOddsPopup::CalculateRows(const ShopOfferInstance& offer,
                                                                       const GachaSpinnerDefinition& definition,
                                                                       const GachaSpinner& wheel) {
    std::vector<RowItem> rows;
    int total = 0;
    for (size_t i = 0; i < definition.Segments.size(); ++i) {
        const GachaSpinnerLevel& level = definition.GetLevel(offer, i);
        const auto sprite = wheel.GetRewardSprite(definition.Segments[i]);
        // Picture and amount must both match. Two segments of 50 coins with weights 10 and 30
        // become one row of 40, while 100 coins under the same picture get a row of their own.
        auto row = std::ranges::find_if(
            rows, [&](const RowItem& each) { return each.m_reward == sprite && each.m_amount == level.Amount; });
        // Inserting may move the rows in memory, so the iterator has to be replaced by the
        // returned one before it is used below.
        if (row == rows.end())
            row = rows.insert(row, {sprite, level.Amount, definition.Segments[i].DescribeAmount(level.Amount)});
        row->m_totalWeight += level.Weight;
        total += level.Weight;
    }
    // The conversion rounds down, and this collects what that loses: three weights of 1 give 333
    // each and leave 1.
    int rest = 1000;
    for (RowItem& row : rows) {
        row.tenths = total > 0 ? int(double(row.m_totalWeight) / total * 1000) : 0;
        rest -= row.tenths;
    }
    // Among equal chances the smaller amount comes first, so in the reversed list of Setup the
    // larger one stands higher.
    std::ranges::sort(rows, std::ranges::greater(), [](const RowItem& row) { return std::pair(row.tenths, -row.m_amount); });
    // The likeliest row takes the remainder, where it distorts least, so 333, 333, 333 becomes
    // 334, 333, 333. It is added after sorting and keeps the order. A total above zero also proves
    // that there is a first row.
    if (total > 0)
        rows.front().tenths += rest;
    return rows;
}

void SpinnerOddsPopup::Setup(const ShopOfferInstance& offer, const GachaSpinnerDefinition& definition,
                             const GachaSpinner& wheel) {
    for (const RowItem& row : std::views::reverse(CalculateRows(offer, definition, wheel))) // the rarest on top
        m_referenceRow->InstantiateAs<SpinnerOddsRow>(m_rows.Get()).Setup(row.m_reward, row.m_amountText, row.tenths);
}

void SpinnerOddsPopup::EnableButtons(bool enable) {
    for (const auto& button : {m_okButton, m_closeButton})
        if (button)
            button->SetInteractable(enable);
}

void SpinnerOddsPopup::Open() {
    GetObject().SetActive(true);
}
// CloseAnimation leaves the buttons disabled, so they have to be enabled whenever the popup is
// shown again.
void SpinnerOddsPopup::WhenEnabled() {
    EnableButtons(true);
}

engine::Routine SpinnerOddsPopup::CloseAnimation() {
    EnableButtons(false);
    if (m_animator)
        m_animator->SetTrigger("close");
    // Without an animator there is nothing to wait for and the popup closes at once. The name must
    // match the animation in the animator.
    while (m_animator && !m_animator->HasEnded("Popup_Close"))
        co_yield engine::NextFrame();
    OnFullyClosed.Raise();
    GetObject().SetActive(false);
}

} // namespace game
