// The wardrobe: one screen of the menu, where the player looks through everything there is to wear, tries it on and buys it.
#pragma once
#include "fashion/TierSettings.h"
#include "framework/Singleton.h"
#include "player/PurchaseResult.h"
#include "player/TransactionEnvironment.h"

namespace engine {
class ScrollView;
} // namespace engine

namespace game {

class WardrobeItemContainer;

class WardrobeController final : public SceneSingleton<WardrobeController> {
public:
    static void Describe(engine::Describer<WardrobeController>& type);

    // Tutorials show only what the player has.
    bool ShouldHideNotOwnedItems = false;

    // How rare things look.
    static engine::Colour GetTierColour(CatalogueItem::Tier tier) { return TierSettings::Get(tier).Colour; }
    static const std::string& GetTierName(CatalogueItem::Tier tier) { return TierSettings::Get(tier).Name; }
    static const engine::Asset<engine::Sprite>& GetTierFrame(CatalogueItem::Tier tier) { return TierSettings::Get(tier).Frame; }

    // Whether the heroine is being dressed, or else her partner.
    bool GetIfFemaleCustomization() const { return m_isFemaleCustomization; }
    // The cells that are in use.
    const std::vector<engine::Ref<WardrobeItemContainer>>& GetContainers() const { return m_visibleWardrobeItems; }
    WardrobeItemContainer* GetVisibleContainerById(std::string_view itemId) const;
    engine::ScrollView* ScrollRect() const;
    engine::SceneObject* GetItemsContainer() const { return m_container.Get(); }
    engine::SceneObject* GetContainer() const;

    // The player comes in.
    void WardrobeSeen();
    // The player leaves. True when there are things tried on and not paid for: a popup then says so.
    bool BuyPendingItems();
    // Asks whether to buy an item, wherever the player is. The callback comes once, whatever the answer.
    void ShowItemPurchasePopup(const CatalogueItem& item, TransactionEnvironment environment, PurchaseCallback callback);
    // The player wears something that did not come through the wardrobe.
    void UpdateWardrobeWithNewItem(const CatalogueItem& item);
    void EnableGenderItems();

private:
    engine::Ref<engine::SceneObject> m_container;
    std::vector<engine::Ref<WardrobeItemContainer>> m_visibleWardrobeItems;
    bool m_isFemaleCustomization = true;
};

} // namespace game
