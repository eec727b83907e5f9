/*
 * Shows a price with its currency, as a picture or as a glyph within the text, plus an older price
 * struck through when the two differ. Config first settles whether the old price counts and
 * whether one picture can stand for both amounts, then fills the widgets from those two answers.
 * The static look-ups share one table indexed by CurrencyType, and a blank entry there leaves the
 * bare amount.
 */
#include "ui/CurrencyDisplay.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"

namespace game {

namespace {

struct Currency {
    std::string_view sprite;
    std::string_view glyph;
    std::string_view id;
};
// The numbers of CurrencyType must stay within 0 to 5 and match the order of the rows, so blank
// rows have to keep their places.
const Currency& Get(CurrencyType type) {
    static constexpr Currency currencies[] = {
        {"coin", "<COIN_IMAGE>", "coins"}, {"diamond", "<DIAMOND_IMAGE>", "diamonds"}, {}, {}, {}, {"", "", "tickets"}};
    return currencies[size_t(type)];
}

} // namespace

void CurrencyDisplay::Describe(engine::Describer<CurrencyDisplay>& type) {
    type.Base<Component>()
        .Field<&CurrencyDisplay::m_image>("m_image")
        .Field<&CurrencyDisplay::m_newText>("m_newText")
        .Field<&CurrencyDisplay::m_originalText>("m_originalText")
        .Field<&CurrencyDisplay::m_strikethrough>("m_strikethrough");
}

void CurrencyDisplay::Config(const Values& values) {
    const bool sameCurrency = values.m_origCurrency == values.m_newCurrency;
    // Amounts are formatted strings, so they are tested for being different, not for being
    // smaller.
    const bool wasLowered = values.m_origValue && (*values.m_origValue != values.m_newValue || !sameCurrency);
    const engine::Asset<engine::Sprite> sprite = CurrencyImage(values.m_newCurrency);
    // One picture serves two amounts, so it is dropped when their currencies differ: for 100 coins
    // turned into 5 diamonds both texts carry their own glyph instead. Without an old value the
    // original currency is ignored.
    const bool hasPicture = m_image && sprite && (sameCurrency || !wasLowered);
    if (hasPicture)
        m_image->SetSprite(sprite);
    GeneralHelpers::EnableObject(m_image.Get(), hasPicture);
    GeneralHelpers::Enable(m_strikethrough.Get(), wasLowered);

    const auto write = [&](CurrencyType type, const std::string& value) {
        return hasPicture ? value : std::string(CurrencyGlyph(type)) + value;
    };
    GeneralHelpers::SetAndEnableText(m_newText.Get(), write(values.m_newCurrency, values.m_newValue));
    GeneralHelpers::SetAndEnableText(m_originalText.Get(), wasLowered ? write(values.m_origCurrency, *values.m_origValue) : "");
}

void CurrencyDisplay::Disable() {
    GeneralHelpers::EnableObject(m_image.Get(), false);
    GeneralHelpers::EnableObject(m_newText.Get(), false);
    GeneralHelpers::EnableObject(m_originalText.Get(), false);
    GeneralHelpers::Enable(m_strikethrough.Get(), false);
}

engine::Button* CurrencyDisplay::Button() const {
    return GetComponentInParent<engine::Button>();
}

engine::Asset<engine::Sprite> CurrencyDisplay::CurrencyImage(CurrencyType type) {
    const std::string_view sprite = Get(type).sprite;
    return sprite.empty() ? nullptr : engine::Asset<engine::Sprite>(sprite);
}

std::string_view CurrencyDisplay::CurrencyGlyph(CurrencyType type) {
    return Get(type).glyph;
}

std::string_view CurrencyDisplay::CurrencyID(CurrencyType type) {
    return Get(type).id;
}

} // namespace game
