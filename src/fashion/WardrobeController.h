// The wardrobe: one screen of the menu, where the player looks through everything there is to wear, tries it on and buys it.
//
// Each kind of item has a slot, heads and makeup one for each sub-type. A slot knows what is selected, what the player really
// wears, and what is tried on but not paid.
//
// The controller is there as long as the menu; its screen, which is much more, only while the player looks at it.
#pragma once
#include "engine/data/Template.h"
#include "fashion/TierSettings.h"
#include "fashion/WardrobeItemState.h"
#include "framework/InstantMessageSystem.h"
#include "framework/ObjectPooler.h"
#include "framework/Singleton.h"
#include "player/PurchaseResult.h"
#include "player/TransactionEnvironment.h"

#include <set>

namespace engine {
class Button;
class ScrollView;
class Text;
} // namespace engine

namespace game {

class CatalogueItemInfoDisplay;
class CharacterCustomisation;
class Costume;
class Popup;
class WardrobeItemContainer;

// Has the wardrobe show the outfits of a dance, with their tabs.
struct WardrobeTypeMessageParameters final : InstantMessageSystem::Parameters {
    static constexpr std::string_view m_messageName = "SET_WARDROBE_TYPE";
    WardrobeTypeMessageParameters(ItemType type, ItemSubType subType) : m_type(type), m_subType(subType) {}

    ItemType m_type; // of others it shows nothing
    ItemSubType m_subType;
};

class WardrobeController final : public SceneSingleton<WardrobeController> {
public:
    static constexpr std::string_view WARDROBE_ITEM_NEWICON_UPDATE = "WARDROBE_ITEM_NEWICON_UPDATE";
    static void Describe(engine::Describer<WardrobeController>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

    // Tutorials show only what the player has.
    bool ShouldHideNotOwnedItems = false;
    // A category is shown, or the wardrobe is entered.
    static inline engine::Event<ItemType, std::optional<ItemSubType>> OnWardrobeSeen;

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
    engine::SceneObject* GetContainer() const { return m_wardrobePanel.Get(); }

    // The player comes in.
    void WardrobeSeen();
    // The player leaves. True when there are things tried on and not paid for: a popup then says so.
    bool BuyPendingItems();
    // Asks whether to buy an item, wherever the player is. The callback comes once the shop has answered: not at all when the
    // player closes the question.
    void ShowItemPurchasePopup(const CatalogueItem& item, TransactionEnvironment environment, PurchaseCallback callback);
    // What it costs today.
    int GetCurrentCost(const CatalogueItem& item);
    // The player wears something that did not come through the wardrobe.
    void UpdateWardrobeWithNewItem(const CatalogueItem& item);
    void EnableGenderItems();
    void SwapCharacters();
    const CatalogueItem* GetSelectedItem(ItemType type, ItemSubType subType) const;
    bool CheckIfItemsPendingPurchase() const;
    // Everything that is tried on and has a price here, in one purchase. Without it the player wears their own again.
    void BuyItems();

    // Categories: everything of a kind, or a part of it.
    void EnableAll(ItemType type) { Show({{type, {}}}); }
    void EnableAllHair() { Show({{ItemType::Hair, {}}, {ItemType::HairColour, {}}}); }
    void EnableAllAccessories();
    void FilterOutfits(OutfitType subType) { Show({{ItemType::Outfit, subType}}); }
    void FilterShoes(ShoeType subType) { Show({{ItemType::Shoes, subType}}); }
    void FilterHead(HeadType subType) { Show({{ItemType::Head, subType}}); }
    void FilterMakeup(MakeupType subType) { Show({{ItemType::Makeup, subType}}); }
    void FilterHair(HairType subType) { Show({{ItemType::Hair, subType}}); }
    void FilterHairColour() { Show({{ItemType::HairColour, ItemType::HairColour}}); }
    void FilterAccessories(ItemType type) { Show({{type, type}}); }
    void FilterOutHairColour() { EnableAll(ItemType::Hair); }
    // Changes to what is shown now: nothing at all, a kind more or less, or all of a kind but a part of it.
    void HideAll() { Show({}); }
    void SetActiveSameTypeItems(bool active, ItemType type);
    void FilterOutItems(ItemType type, std::optional<ItemSubType> subType);
    void SetWardrobeTitle(std::string term);

    bool ShouldShowItemTypeNotification(ItemType type, std::optional<ItemSubType> subType) const;
    // Whether the catalogue has any for whom is being dressed.
    bool HasItems(ItemType type, std::optional<ItemSubType> subType) const;

    // For the cells: what a tap does, step by step.
    void MarkAsSelected(WardrobeItemState& state);
    void UpdatePendingItem(WardrobeItemState& state);
    void RemovePendingItem(const WardrobeItemState& state) { FindSlot(*state.m_item).pending = nullptr; }
    void UpdatePreviousItem(WardrobeItemState& state);
    void SetPurchasePanel(WardrobeItemState* state, bool showBuy);
    void HidePurchasePanel() { SetPurchasePanel(nullptr, false); }
    // The price as buttons show it.
    static void SetupPriceText(engine::Text& text, CurrencyType currency, std::string_view cost);
    void SwapItem(const CatalogueItem& item);
    void ShowInfoPopup();

private:
    using States = std::vector<std::unique_ptr<WardrobeItemState>>;
    struct Category { // a kind, a part of it, or all but that part
        ItemType type;
        std::optional<ItemSubType> subType;
        bool isLeftOut = false;
    };
    struct Slot {
        WardrobeItemState* selected = nullptr;
        WardrobeItemState* previous = nullptr;
        WardrobeItemState* pending = nullptr;

        void Mark(bool isSelected) const; // in the grid
    };
    static int32_t GetUniqueKeyForType(ItemType type, ItemSubType subType);
    Slot& FindSlot(const CatalogueItem& item) { return m_slots[GetUniqueKeyForType(item.m_itemType, item.GetSubType())]; }
    WardrobeItemState* FindWardrobeItemState(const CatalogueItem& item);
    template <class Visit>
    void VisitStates(Visit&& visit) const {
        for (const auto& [type, states] : m_wardrobeItems)
            for (const std::unique_ptr<WardrobeItemState>& state : states)
                visit(*state);
    }

    void SetupWardrobe();
    void MakeStates();
    void Resetup();
    bool ScheduleResetup();
    bool UnlocksChanged();
    bool OnWardrobeTypeMessage(const InstantMessageSystem::Parameters* parameters);
    bool UpdateWardrobeNotificationIcon();
    void SpawnVisibleItems();
    void SortItems(States& states) const;
    void ModifyWardrobeByCurrentType();
    void Show(std::vector<Category> categories);
    void FilterItems();
    bool IsInCategory(const WardrobeItemState& state, const Category& category) const;
    void UpdateWardrobeByShopOffers(const WardrobeShop::Deals& deals);

    CharacterCustomisation* GetCharacter() const;
    void EquipToCostumeAndSave(const std::vector<const CatalogueItem*>& items);
    void ShowPlayerCostume();
    void SetPreviousToWearing();
    void SwapIntoPrevious();
    void OnEquipPrevious(Popup& popup);
    void ShowInfoPopup(WardrobeItemState& state);
    void ShowPurchaseInfoPopup(WardrobeItemState& state, TransactionEnvironment environment, PurchaseCallback callback);
    void OnPurchaseItem(Popup& popup);
    void OnPurchased(PurchaseResult result);
    void MarkItemAsOwned(WardrobeItemState& state);
    void ShowOff(const std::vector<const CatalogueItem*>& items);
    static bool IsForSale(const WardrobeItemState& state);
    static CurrencyType GetCurrency(const WardrobeItemState& state);
    std::vector<WardrobeItemState*> FindItemsToBuy() const;
    void ShowBuyAll();
    void PurchaseFinishedCallback(PurchaseResult result);
    void MarkItemsAsOwned(const std::vector<WardrobeItemState*>& items);

    engine::Asset<engine::Template> m_wardrobeItem;
    engine::Ref<engine::SceneObject> m_container;
    engine::Ref<CatalogueItemInfoDisplay> m_itemInfo;
    engine::Ref<engine::SceneObject> m_purchasePanel;
    engine::Ref<engine::Button> m_buyButton;
    engine::Ref<engine::Button> m_howToGetButton; // in its place for what isn't sold
    engine::Ref<engine::Text> m_price;
    engine::Ref<engine::Text> m_purchaseText;
    engine::Ref<engine::Text> m_buyAllPrice; // on a button that is there when several things are tried on
    engine::Ref<engine::SceneObject> m_wardrobePanel;
    engine::Ref<engine::Text> m_categoryTitle;
    engine::Ref<engine::SceneObject> m_nothingHere; // in the place of an empty grid
    engine::Ref<engine::SceneObject> m_femaleMark;  // who is being dressed
    engine::Ref<engine::SceneObject> m_maleMark;

    std::map<ItemType, States> m_wardrobeItems;
    std::map<int32_t, Slot> m_slots;
    std::vector<engine::Ref<WardrobeItemContainer>> m_visibleWardrobeItems;
    std::optional<ObjectPooler<WardrobeItemContainer>> m_containersObjectPool;
    std::set<std::pair<ItemType, int32_t>> m_itemTypeNotification; // kinds and sub-types with something new

    std::vector<Category> m_categories{{ItemType::Outfit, {}}}; // that are shown; the first is what the camera looks at
    std::vector<std::string> m_noAccessories;                   // ways to wear nothing
    bool m_isFemaleCustomization = true;
    bool m_needsResetup = false;
    bool m_needsSpawn = false;                   // the grid waits until somebody looks
    std::shared_ptr<Costume> m_characterCostume; // what is tried on
    WardrobeItemState* m_currentItem = nullptr;  // that the panel shows
    WardrobeItemState* m_itemToPurchase = nullptr;
    std::vector<WardrobeItemState*> m_itemsToPurchase; // all at once
    PurchaseCallback m_onPurchaseCallback;
    TransactionEnvironment m_purchaseEnvironment = TransactionEnvironment::Wardrobe;
};

} // namespace game
