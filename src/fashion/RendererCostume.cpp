/*
 * Answers which catalogue item fills each slot of a costume, in three ways: from a stored copy,
 * from a source with outfit and shoes matched to others, or from whatever source a function gives
 * at that moment. The items are passed on as plain pointers, and null means that the slot is
 * empty.
 */
#include "fashion/RendererCostume.h"

#include "fashion/CatalogueHandler.h"

namespace game {

namespace {

// The item that an outfit names; none when it names none or the catalogue lacks it.
const CatalogueItem* FindNamed(const std::string& id, ItemType type) {
    const CatalogueHandler* const handler = id.empty() ? nullptr : CatalogueHandler::Instance();
    return handler ? handler->GetCatalogueManager().m_catalogueData.Find(id, type) : nullptr;
}

} // namespace

BasicRendererCostume::BasicRendererCostume(const IRendererCostumeSource& source) {
    // Taken once: later changes in the source don't show here.
    for (size_t slot = 0; slot < kCostumeSlots; ++slot)
        m_items[slot] = source.GetRendererItem(CostumeSlot(slot));
}

const CatalogueItem* BasicRendererCostume::GetRendererItem(CostumeSlot slot) const {
    return size_t(slot) < kCostumeSlots ? m_items[size_t(slot)] : nullptr;
}

void BasicRendererCostume::SetRendererItem(CostumeSlot slot, const CatalogueItem* item) {
    if (size_t(slot) < kCostumeSlots)
        m_items[size_t(slot)] = item;
}

const CatalogueItem* SmartRendererCostume::GetOutfit() const {
    // An outfit that the partner's outfit names comes before the source's own. The partner must
    // not ask this costume back for its outfit, or the calls would never end.
    const auto* const partner =
        m_partner ? dynamic_cast<const CatalogueItemOutfit*>(m_partner->GetRendererItem(CostumeSlot::Outfit)) : nullptr;
    const CatalogueItem* const matching = partner ? FindNamed(partner->m_partnerOutfit, ItemType::Outfit) : nullptr;
    return matching ? matching : m_source->GetRendererItem(CostumeSlot::Outfit);
}

const CatalogueItem* SmartRendererCostume::GetRendererItem(CostumeSlot slot) const {
    if (slot == CostumeSlot::Outfit)
        return GetOutfit();
    if (slot != CostumeSlot::Shoes)
        return m_source->GetRendererItem(slot);
    // Asks GetOutfit rather than the source, so the shoes fit the outfit really shown, even when
    // the partner decided it.
    const auto* const outfit = dynamic_cast<const CatalogueItemOutfit*>(GetOutfit());
    const CatalogueItem* const shoes = outfit ? FindNamed(outfit->m_shoes, ItemType::Shoes) : nullptr;
    return shoes ? shoes : m_source->GetRendererItem(slot);
}

const CatalogueItem* DeferredRendererCostume::GetRendererItem(CostumeSlot slot) const {
    // Asked anew each time, and the shared pointer keeps the source alive during the call.
    const std::shared_ptr<const IRendererCostumeSource> followed = m_func();
    return followed ? followed->GetRendererItem(slot) : nullptr;
}

} // namespace game
