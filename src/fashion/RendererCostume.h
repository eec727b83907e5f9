// What a character is to show in each slot, whoever decides it.
#pragma once
#include "fashion/CostumeSlot.h"

#include <array>
#include <functional>
#include <memory>

namespace game {

class IRendererCostumeSource {
public:
    virtual ~IRendererCostumeSource() = default;
    // None for an empty slot and for Noof.
    virtual const CatalogueItem* GetRendererItem(CostumeSlot slot) const = 0;
};

// Simply one item for each slot.
class BasicRendererCostume final : public IRendererCostumeSource {
public:
    BasicRendererCostume() = default;
    // What the other one shows now. Its later changes don't reach this one.
    explicit BasicRendererCostume(const IRendererCostumeSource& source);

    const CatalogueItem* GetRendererItem(CostumeSlot slot) const override;
    void SetRendererItem(CostumeSlot slot, const CatalogueItem* item);

private:
    std::array<const CatalogueItem*, kCostumeSlots> m_items{};
};

// Lets an outfit decide the shoes that go with it, and the partner's outfit decide this one.
class SmartRendererCostume final : public IRendererCostumeSource {
public:
    explicit SmartRendererCostume(std::shared_ptr<const IRendererCostumeSource> source,
                                  std::shared_ptr<const IRendererCostumeSource> partner = nullptr) :
        m_source(std::move(source)), m_partner(std::move(partner)) {}

    const CatalogueItem* GetRendererItem(CostumeSlot slot) const override;
    const IRendererCostumeSource* GetSource() const { return m_source.get(); }

private:
    const CatalogueItem* GetOutfit() const;

    std::shared_ptr<const IRendererCostumeSource> m_source;
    std::shared_ptr<const IRendererCostumeSource> m_partner;
};

// Asks anew each time what to follow.
class DeferredRendererCostume final : public IRendererCostumeSource {
public:
    using Func = std::function<std::shared_ptr<const IRendererCostumeSource>()>;
    explicit DeferredRendererCostume(Func func) : m_func(std::move(func)) {}

    const CatalogueItem* GetRendererItem(CostumeSlot slot) const override;

private:
    Func m_func;
};

} // namespace game
