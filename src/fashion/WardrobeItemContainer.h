// One thing in the wardrobe's grid: its picture, why it is locked, or what it costs.
#pragma once
#include "engine/core/Component.h"

namespace engine {
class Image;
class Text;
} // namespace engine

namespace game {

class UIVisibilityEvent;
class WardrobeItemState;

class WardrobeItemContainer final : public engine::Component {
public:
    static void Describe(engine::Describer<WardrobeItemContainer>& type);

    void Setup(WardrobeItemState& state);
    void Resetup();
    // Back to the pool.
    void Release();
    WardrobeItemState* GetState() const { return m_state; }

    void InitDailyDeal();
    void HidePurchaseUI();
    // The player's tap: wears it, tries it on, or tells why not.
    void TapItem();
    void SetSelected(bool isSelected);
    bool IsBuyable() const;
    bool IsNew() const;
    // The player has looked at it for a while.
    void DisableNewNotification();

private:
    void ShowLock();
    void ShowPrice();
    void SetupNewIcon();
    void MarkAsSeen();
    // True when the item is locked, and a popup says why.
    bool ExplainLock() const;

    engine::Ref<engine::SceneObject> m_lockedPanel;
    engine::Ref<engine::Image> m_genericLock;
    engine::Ref<engine::SceneObject> m_newIcon;
    engine::Ref<engine::Text> m_unlockLevelText;
    engine::Ref<engine::Image> m_selected;
    engine::Ref<engine::SceneObject> m_wornMark;
    engine::Ref<engine::SceneObject> m_pricePanel;
    engine::Ref<engine::Text> m_priceText;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::Image> m_frame;
    engine::Ref<engine::SceneObject> m_discountTag;
    engine::Ref<engine::Text> m_priceTags;
    engine::Ref<UIVisibilityEvent> m_uiVisibilityEvent; // calls DisableNewNotification

    WardrobeItemState* m_state = nullptr; // the controller's, which clears it
};

} // namespace game
