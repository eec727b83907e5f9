// Costumes that code puts together, and those that the designers have named.
#pragma once
#include "fashion/RendererCostume.h"
#include "player/CharacterCostume.h"

#include <map>
#include <string>

namespace game {

class CatalogueManager;

// Callers know it as CharacterCustomisation::CharacterCostume. Nothing empties a slot: another item takes its place.
class Costume {
public:
    Costume() : m_costume(std::make_shared<BasicRendererCostume>()) {}
    // A copy has items of its own.
    Costume(const Costume& other) : m_costume(std::make_shared<BasicRendererCostume>(*other.m_costume)) {}
    Costume& operator=(const Costume&) = delete;

    // Puts the item into its slot. What has no slot is ignored.
    void Equip(const CatalogueItem* item) { m_costume->SetRendererItem(CostumeSlotUtil::SlotForItem(item), item); }

    const CatalogueItem* GetOutfitItem(CostumeSlot slot) const { return m_costume->GetRendererItem(slot); }
    const CatalogueItem* GetCostumeItem(ItemType type, ItemSubType subType) const {
        return GetOutfitItem(CostumeSlotUtil::SlotForItem(type, subType));
    }
    std::string ItemID(CostumeSlot slot) const; // empty for an empty slot
    // Whether it has an item with that id on.
    bool IsEquiped(const CatalogueItem* item) const;

    // Not a copy: who shows it follows what is put on later.
    const std::shared_ptr<BasicRendererCostume>& GetRendererCostume() const { return m_costume; }
    CharacterCostume ToPlayerProfileCostume() const;

private:
    std::shared_ptr<BasicRendererCostume> m_costume;
};

// A costume of the designers, by the ids of its items.
class CharacterCostumeDefault {
public:
    static void Describe(engine::Describer<CharacterCostumeDefault>& type);

    // Made by the first who asks and shared by all.
    const std::shared_ptr<Costume>& GetCostume(const CatalogueManager& catalogue);

    std::string m_earrings;
    std::string m_hair;
    std::string m_hairColour;
    std::string m_masksGlasses;
    CharacterHead m_head;
    std::string m_neck;
    std::string m_outfit;
    std::string m_shoes;
    std::string m_wrist;
    CharacterMakeup m_makeup;

private:
    std::shared_ptr<Costume> m_defaultCostume;
};

// A designers' table: content/data/DefaultCostumes.json. Characters are known in it by their ids.
struct DefaultCostumes {
    static void Describe(engine::Describer<DefaultCostumes>& type) { type.Field<&DefaultCostumes::m_costumes>("m_costumes"); }

    std::map<std::string, CharacterCostumeDefault, std::less<>> m_costumes;
};

} // namespace game
