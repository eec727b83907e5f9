// What a prize box holds, before it is bought or won.
#pragma once
#include "engine/data/Template.h"
#include "shop/GachaSummaryItem.h"
#include "shop/OfferPopup.h"
#include "shop/ShopOfferInstance.h"
#include "ui/CurrencyDisplay.h"
#include "ui/GachaAssetsManager.h"

#include <vector>

namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

namespace game {

class GachaBoxDisplay;

// One line of what it holds.
class GachaPopupContent final : public engine::Component {
public:
    static void Describe(engine::Describer<GachaPopupContent>& type);

    // With a plus where the amount comes on top of others.
    void Setup(GachaItemType type, CatalogueItem::Tier tier, GachaAssetsManager::BoxType boxType, GachaSummaryItem::Range range,
               bool usePlus);

private:
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::Image> m_background;
};

class GachaPopup final : public OfferPopup {
public:
    static void Describe(engine::Describer<GachaPopup>& type);

    void Setup(const ShopOfferInstance& offer, const PurchaseCallback& whenDone) override;
    void SetupPreview(std::string_view title, const std::vector<GachaSummaryItem>& lines, std::string_view gachaID) override;
    void SetTournamentStyle() override;
    void OnPurchase();
    engine::Button* GetBuyButton() const; // none before it is set up

private:
    void ShowButton(const CurrencyDisplay::Values& words, bool isFree);
    void ShowContents(std::vector<GachaSummaryItem> lines, std::string_view gachaID);
    void SetupItems(std::vector<GachaSummaryItem> lines, GachaAssetsManager::BoxType boxType);

    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::SceneObject> m_reductionImage;
    engine::Ref<engine::Text> m_reductionText;
    engine::Ref<CurrencyDisplay> m_price;    // on the button that spends something
    engine::Ref<CurrencyDisplay> m_free;     // on the one that takes its place when nothing is spent
    engine::Ref<engine::Text> m_contentText; // above what is certain
    engine::Ref<engine::Text> m_potential;   // above what is possible
    engine::Ref<engine::Image> m_splitter;
    engine::Asset<engine::Sprite> m_tournamentSplitter;
    engine::Colour m_tournamentTextColour;
    engine::Ref<engine::SceneObject> m_guaranteedItemsContainer;
    engine::Ref<engine::SceneObject> m_potentialItemsContainer;
    engine::Asset<engine::Template> m_referenceContent;
    engine::Ref<GachaBoxDisplay> m_gachaBoxImage;
    engine::Ref<engine::Image> m_gachaBackground;
    engine::Ref<engine::Image> m_headerImage;

    std::optional<ShopOfferInstance> m_offer; // none for a preview
    engine::Ref<CurrencyDisplay> m_label;     // the one of the two that is shown
};

} // namespace game
