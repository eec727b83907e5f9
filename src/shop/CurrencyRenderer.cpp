#include "shop/CurrencyRenderer.h"

#include "engine/core/RectTransform.h"

namespace game {

void CurrencyRenderer::Describe(engine::Describer<CurrencyRenderer>& type) {
    type.Base<Component>()
        .Field<&CurrencyRenderer::m_currencyType>("m_currencyType")
        .Field<&CurrencyRenderer::m_flyerTarget>("m_flyerTarget");
}

CurrencyRenderer* CurrencyRenderer::GetRenderer(CurrencyType) {
    return nullptr;
}
engine::RectTransform* CurrencyRenderer::GetFlyerTarget(CurrencyType, bool) {
    return nullptr;
}
void CurrencyRenderer::HoldAtCurrent(CurrencyType, bool) {}
bool CurrencyRenderer::HeldAtCurrent(CurrencyType) {
    return false;
}
void CurrencyRenderer::SetPeakValue(CurrencyType, int32_t) {}
void CurrencyRenderer::SetVisible(bool) {}

} // namespace game
