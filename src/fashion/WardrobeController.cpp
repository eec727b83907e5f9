#include "fashion/WardrobeController.h"

#include "engine/canvas/ScrollView.h"
#include "fashion/WardrobeItemContainer.h"

namespace game {

void WardrobeController::Describe(engine::Describer<WardrobeController>& type) {
    type.Base<Component>().Field<&WardrobeController::m_container>("m_container");
}
void WardrobeItemContainer::Describe(engine::Describer<WardrobeItemContainer>& type) {
    type.Base<Component>();
}

WardrobeItemContainer* WardrobeController::GetVisibleContainerById(std::string_view) const {
    return nullptr;
}
engine::ScrollView* WardrobeController::ScrollRect() const {
    return m_container ? m_container->GetComponentInParent<engine::ScrollView>() : nullptr;
}
engine::SceneObject* WardrobeController::GetContainer() const {
    return m_container.Get();
}

void WardrobeController::WardrobeSeen() {}
bool WardrobeController::BuyPendingItems() {
    return false;
}
void WardrobeController::ShowItemPurchasePopup(const CatalogueItem&, TransactionEnvironment, PurchaseCallback callback) {
    callback(PurchaseResult::Cancelled);
}
void WardrobeController::UpdateWardrobeWithNewItem(const CatalogueItem&) {}
void WardrobeController::EnableGenderItems() {}

} // namespace game
