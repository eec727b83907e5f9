/*
 * Shows what a prize box holds, either for a shop offer that can be bought or as a preview that
 * can just be closed. Both ways choose one of two buttons and then pass the summary lines to
 * ShowContents, which colours the popup by box type and has SetupItems create one entry per
 * guaranteed or potential amount. The stored offer tells the two cases apart afterwards:
 * OnPurchase closes the popup when there is none.
 */
#include "rewards/gacha/GachaPopup.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "fashion/TierSettings.h"
#include "framework/GeneralHelpers.h"
#include "framework/MakeTerm.h"
#include "framework/ParseEnum.h"
#include "rewards/gacha/GachaBoxDisplay.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferUtils.h"
#include "ui/I2Tags.h"

#include <algorithm>

namespace game {

using BoxType = GachaAssetsManager::BoxType;

namespace {

// Generic makeup borrows the wording of face makeup; the other types use their own name. The
// prefix tells a range from a single amount.
std::string GetTerm(GachaItemType type, bool isRange) {
    return MakeTerm(isRange ? "GACHA_N_M_" : "GACHA_N_", type == GachaItemType::GenericMakeup ? "FaceMakeup" : GetEnumName(type));
}

std::string GetRarity(BoxType type) {
    // The number of the box type is taken as a tier, so this suits just the box types that have a
    // matching tier. ShowContents has dealt with mystery boxes before it asks.
    return TierSettings::Get(CatalogueItem::Tier(int(type))).Name;
}

} // namespace

void GachaPopupContent::Describe(engine::Describer<GachaPopupContent>& type) {
    type.Base<Component>().Field<&GachaPopupContent::m_text>("m_text").Field<&GachaPopupContent::m_background>("m_background");
}

void GachaPopupContent::Setup(GachaItemType type, CatalogueItem::Tier tier, BoxType boxType, GachaSummaryItem::Range range,
                              bool usePlus) {
    // Coins and boosters take the colour of the box, everything else that of its own tier.
    const bool hasTier = type != GachaItemType::Coins && type != GachaItemType::Boosters;
    if (const GachaAssetsManager* const art = GachaAssetsManager::Instance(); art && m_background)
        m_background->SetColour(art->GetGachaColor(hasTier ? BoxType(int(tier)) : boxType));
    if (!m_text)
        return;
    const bool isRange = range.min != range.max;
    // A range of 2 to 2 with usePlus reads "+2", while 1 to 3 gives MIN "1" and MAX "3" and never
    // a plus. NUM and MIN hold the same text, so either term finds its variable.
    const std::string amount = (usePlus && !isRange ? "+" : "") + std::to_string(range.min);
    const auto variables = std::make_shared<StringVariableContextDictionary>();
    *variables = {{"NUM", amount}, {"MIN", amount}, {"MAX", std::to_string(range.max)}, {"TIER", TierSettings::Get(tier).Name}};
    I2Tags::Of(*m_text).SetVariables(variables);
    m_text->SetText(GetTerm(type, isRange));
}

void GachaPopup::Describe(engine::Describer<GachaPopup>& type) {
    type.Base<OfferPopup>()
        .Field<&GachaPopup::m_title>("m_title")
        .Field<&GachaPopup::m_reductionImage>("m_reductionImage")
        .Field<&GachaPopup::m_reductionText>("m_reductionText")
        .Field<&GachaPopup::m_price>("m_price")
        .Field<&GachaPopup::m_free>("m_free")
        .Field<&GachaPopup::m_contentText>("m_contentText")
        .Field<&GachaPopup::m_potential>("m_potential")
        .Field<&GachaPopup::m_splitter>("m_splitter")
        .Field<&GachaPopup::m_tournamentSplitter>("m_tournamentSplitter")
        .Field<&GachaPopup::m_tournamentTextColour>("m_tournamentTextColour")
        .Field<&GachaPopup::m_guaranteedItemsContainer>("m_guaranteedItemsContainer")
        .Field<&GachaPopup::m_potentialItemsContainer>("m_potentialItemsContainer")
        .Field<&GachaPopup::m_referenceContent>("m_referenceContent")
        .Field<&GachaPopup::m_gachaBoxImage>("m_gachaBoxImage")
        .Field<&GachaPopup::m_gachaBackground>("m_gachaBackground")
        .Field<&GachaPopup::m_headerImage>("m_headerImage")
        .Action("SetTournamentStyle", &GachaPopup::SetTournamentStyle)
        .Action("OnPurchase", &GachaPopup::OnPurchase);
}

void GachaPopup::Setup(const ShopOfferInstance& offer, const PurchaseCallback& /*whenDone*/) {
    m_offer = offer;
    const ShopOfferUtils::Price price = ShopOfferUtils::CalculateCost(offer);
    // The button depends on whether the offer itself is free, not on the discount, which has its
    // own image and text below.
    ShowButton(price.values, offer.GetCost().IsFree());
    GeneralHelpers::Enable(m_reductionImage.Get(), price.discount > 0);
    if (m_reductionText && price.discount > 0) {
        I2Tags::Of(*m_reductionText).SetVariable("PERCENT", int64_t(price.discount));
        m_reductionText->SetText("<SHOP_DISCOUNT>");
    }
    if (m_title)
        m_title->SetText("<" + offer.ClientInfo.Name + ">");
    // The first item of the offer names the box. An offer without items leaves the name empty, and
    // OnPurchase then merely closes the popup.
    const std::string gachaID = offer.Items.empty() ? std::string() : offer.Items.front().ID;
    std::vector<GachaSummaryItem> lines;
    // Lines that FromBackend can't turn into an item are dropped. If none remain, the summary
    // comes from the offline boxes instead.
    for (const rest::GachaSummaryItem& line : offer.GachaSummary)
        if (const auto item = GachaSummaryItem::FromBackend(line))
            lines.push_back(*item);
    if (GachaOfflineManager* const boxes = lines.empty() ? GachaOfflineManager::Instance() : nullptr)
        lines = boxes->GetSummary(gachaID, true); // the shop's own file says nothing about them
    ShowContents(std::move(lines), gachaID);
}

void GachaPopup::SetupPreview(std::string_view title, const std::vector<GachaSummaryItem>& lines, std::string_view gachaID) {
    // Forgetting an earlier offer matters: otherwise the OK button would still buy it.
    m_offer.reset();
    GeneralHelpers::Enable(m_reductionImage.Get(), false);
    // Passed as free so that the button without a price carries the OK label.
    ShowButton({.m_newCurrency = CurrencyType::Real, .m_newValue = "<OK_BUTTON>", .m_origValue = {}}, true);
    if (m_title)
        m_title->SetText(title);
    ShowContents(lines, gachaID);
}

void GachaPopup::ShowButton(const CurrencyDisplay::Values& words, bool isFree) {
    // The choice is kept because GetBuyButton must return the button that is visible.
    m_label = isFree ? m_free : m_price;
    for (const engine::Ref<CurrencyDisplay>& label : {m_price, m_free})
        if (engine::Button* const button = label ? label->Button() : nullptr)
            button->GetObject().SetActive(label == m_label);
    if (m_label)
        m_label->Config(words);
}

void GachaPopup::ShowContents(std::vector<GachaSummaryItem> lines, std::string_view gachaID) {
    if (m_gachaBoxImage)
        m_gachaBoxImage->Setup(gachaID);
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    // Without the assets manager the box counts as common, and the images keep the colours they
    // have.
    const BoxType boxType = art ? art->GetBoxType(gachaID) : BoxType::Common;
    for (const auto& image : {m_gachaBackground, m_headerImage})
        if (art && image)
            image->SetColour(art->GetGachaColor(boxType));
    if (boxType == BoxType::Mystery) {
        lines.clear();
        // A mystery box doesn't reveal its lines. The empty list hides both containers, their
        // headings and the splitter, so the content text has to be enabled again after this call,
        // not before.
        SetupItems({}, boxType);
        GeneralHelpers::EnableObject(m_contentText.Get(), true);
        if (m_contentText)
            m_contentText->SetText("<GACHA_MYSTERY_BOX_CONTENT>");
        return;
    }
    if (m_contentText) {
        I2Tags::Of(*m_contentText).SetVariable("RARITY", GetRarity(boxType));
        m_contentText->SetText("<GACHA_GUARANTEED_CONTENT>");
    }
    // This may hide the heading just written: it stays visible only if some line is guaranteed.
    SetupItems(std::move(lines), boxType);
}

void GachaPopup::SetupItems(std::vector<GachaSummaryItem> lines, BoxType boxType) {
    // The negated tier puts the highest tier first, as -2 sorts before 0; within a tier the type
    // decides.
    std::ranges::sort(lines, {}, [](const GachaSummaryItem& line) { return std::pair(-int(line.Tier), line.Type); });
    bool hasGuaranteed = false;
    bool hasPotential = false;
    const auto add = [&](const engine::Ref<engine::SceneObject>& container, const GachaSummaryItem& line, bool isGuaranteed) {
        // A container that isn't assigned simply gets no entries.
        const auto* const content = container ? &m_referenceContent->Instantiate(container.Get()) : nullptr;
        if (content)
            content->GetComponent<GachaPopupContent>()->Setup(line.Type, line.Tier, boxType, line.GetRange(isGuaranteed),
                                                              !isGuaranteed && hasGuaranteed);
    };
    for (const GachaSummaryItem& line : lines) {
        // One line can appear in both containers. Its guaranteed part goes first and sets
        // hasGuaranteed, so a single potential amount of the same line gets its plus.
        if (line.GuaranteedMax > 0) {
            hasGuaranteed = true;
            add(m_guaranteedItemsContainer, line, true);
        }
        if (line.PotentialMax > 0) {
            hasPotential = true;
            add(m_potentialItemsContainer, line, false);
        }
    }
    GeneralHelpers::EnableObject(m_contentText.Get(), hasGuaranteed);
    GeneralHelpers::Enable(m_guaranteedItemsContainer.Get(), hasGuaranteed);
    GeneralHelpers::EnableObject(m_potential.Get(), hasPotential);
    GeneralHelpers::Enable(m_potentialItemsContainer.Get(), hasPotential);
    // The splitter separates two groups, so it needs both of them.
    GeneralHelpers::EnableObject(m_splitter.Get(), hasGuaranteed && hasPotential);
}

// Changes the look alone; which of these parts are visible remains the work of SetupItems.
void GachaPopup::SetTournamentStyle() {
    if (m_splitter)
        m_splitter->SetSprite(m_tournamentSplitter);
    for (const auto& heading : {m_contentText, m_potential})
        if (heading)
            heading->SetColour(m_tournamentTextColour);
}

void GachaPopup::OnPurchase() {
    ShopManager* const shop = ShopManager::Instance();
    // A preview ends here, since it has no offer.
    if (!m_offer || m_offer->Items.empty() || !shop)
        return Close();
    const std::string& gachaID = m_offer->Items.front().ID;
    // A purchase is handed this popup and doesn't close it here, while a daily gift closes it at
    // once. The box name refers into m_offer, so the offer must stay in place during these calls.
    if (!m_offer->IsDailyGift())
        return shop->PurchaseGacha(m_offer->GetCost(), gachaID, m_offer->OfferInstanceID, this);
    shop->DailyGiftGacha(m_offer->VideoAd, gachaID, m_offer->OfferInstanceID);
    Close();
}

engine::Button* GachaPopup::GetBuyButton() const {
    return m_label ? m_label->Button() : nullptr;
}

} // namespace game
