// What characters wear and what the wardrobe shows, as "Catalogue.json" lists it. Play never changes it; an item is owned when
// the inventory counts it under its id.
#pragma once
#include "fashion/AsyncMaterial.h"
#include "fashion/CatalogueTypes.h"
#include "fashion/MakeupPatch.h"
#include "fashion/MeshProperties.h"
#include "player/CurrencyType.h"
#include "player/DanceType.h"
#include "services/MeshManager.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class CatalogueItem {
public:
    enum class Tier : int32_t { Common, Rare, Legendary };
    static void Describe(engine::Describer<CatalogueItem>& type);
    virtual ~CatalogueItem() = default;

    // The term of its name.
    const std::string& NameTerm() const { return m_name.empty() ? m_itemID : m_name; }
    // For texts: "<TERM>", or "!!!TERM!!!" when it is not translated.
    std::string NameTag() const;
    // Empty for an item without one.
    std::string DescriptionTag() const;

    // Whether it has all of them.
    bool MatchesTags(std::span<const std::string> tags) const;
    // A chapter type is a style of dance in the diary. Without one, and for an item that names none, everything suits.
    bool SuitableForChapterType(std::string_view chapterType) const;
    bool HasChapterTypeRestriction() const { return !m_chapterTypeTags.empty(); }

    // Its kind within its kind, or its ItemType.
    virtual ItemSubType GetSubType() const { return m_itemType; }
    // What is worn, for things with a model, and a second part of it. The material of a sub-mesh is none beyond the item's list.
    using MeshLoader = std::shared_ptr<AsyncAssetLoader<engine::Model>>;
    using MaterialLoader = std::shared_ptr<AsyncMaterial>;
    virtual MaterialLoader GetMaterial(const MaterialManager&, const TextureManager&, int32_t) const { return nullptr; }
    virtual MeshLoader GetMeshAsync(const MeshManager&) const { return nullptr; }
    virtual MaterialLoader GetMaterialSecondary(const MaterialManager&, const TextureManager&, int32_t) const { return nullptr; }
    virtual MeshLoader GetMeshSecondaryAsync(const MeshManager&) const { return nullptr; }
    // None for what is no accessory.
    virtual std::optional<GachaAccessoryType> GetGachaAccessoryType() const;

    std::string m_itemID;
    bool m_hidden = false; // offered only once it is owned
    int32_t m_wardrobePriority = 0;
    std::string m_name;
    bool m_femaleItem = true;
    ItemType m_itemType = ItemType::None;
    DanceType m_danceType = DanceType::Any;
    CurrencyType m_currency = CurrencyType::Coins; // Gacha: only from prize boxes
    int32_t m_cost = 0;
    bool m_unlockedByDefault = false;
    bool m_hideDescription = false;
    std::string m_thumbnailOverride;
    Tier m_tier = Tier::Common;
    std::vector<std::string> m_tags;
    std::vector<std::string> m_chapterTypeTags;
};

class CatalogueItemHead final : public CatalogueItem {
public:
    static void Describe(engine::Describer<CatalogueItemHead>& type);
    ItemSubType GetSubType() const override { return m_subType; }

    HeadType m_subType = HeadType::Face;
    std::vector<float> m_blendShapes;
    engine::Colour m_colour{0, 0, 0, 0};
    std::string m_meshA;
    std::string m_meshB;
};

class CatalogueItemHairColour final : public CatalogueItem {
public:
    static void Describe(engine::Describer<CatalogueItemHairColour>& type);

    MeshProperties m_meshProperties;
};

class CatalogueItemMakeup final : public CatalogueItem {
public:
    static void Describe(engine::Describer<CatalogueItemMakeup>& type);
    ItemSubType GetSubType() const override { return m_subType; }
    std::optional<GachaAccessoryType> GetGachaAccessoryType() const override;

    MakeupType m_subType = MakeupType::Face;
    std::vector<MakeupPatch> m_makeUpPatch;
};

// What has a mesh, or two.
class CatalogueItemMesh : public CatalogueItem {
public:
    static void Describe(engine::Describer<CatalogueItemMesh>& type);
    MaterialLoader GetMaterial(const MaterialManager& materials, const TextureManager& textures, int32_t index) const override;
    MeshLoader GetMeshAsync(const MeshManager& meshes) const override;
    MaterialLoader GetMaterialSecondary(const MaterialManager& materials, const TextureManager& textures,
                                        int32_t index) const override;
    MeshLoader GetMeshSecondaryAsync(const MeshManager& meshes) const override;

    MeshProperties m_meshProperties;
    std::vector<std::string> m_materials; // one for each sub-mesh
    MeshProperties m_meshPropertiesSecondary;
    std::vector<std::string> m_materialsSecondary;
};

class CatalogueItemOutfit final : public CatalogueItemMesh {
public:
    static void Describe(engine::Describer<CatalogueItemOutfit>& type);
    ItemSubType GetSubType() const override { return m_subType; }
    // No outfit brings a booster yet.
    std::string GetBooster(int /*level*/) const { return {}; }

    OutfitType m_subType = OutfitType::Training;
    std::vector<MakeupPatch> m_makeUpPatch;
    bool m_thirdColourIsSkin = false;
    std::string m_partnerOutfit; // what the partner wears with it; empty: his own
    std::string m_shoes;         // the shoes that belong to it; empty: those that are chosen
    std::vector<std::string> m_dressBoosters;
};

// Kinds that older catalogues wrote with a mesh name and one material.
class CatalogueItemOldBasicMesh : public CatalogueItemMesh {
public:
    static void Describe(engine::Describer<CatalogueItemOldBasicMesh>& type);

private:
    void Convert();
    std::string m_meshName;
    std::string m_material;
};
class CatalogueItemEarrings final : public CatalogueItemOldBasicMesh {
public:
    static void Describe(engine::Describer<CatalogueItemEarrings>& type);
};
class CatalogueItemMasksGlasses final : public CatalogueItemOldBasicMesh {
public:
    static void Describe(engine::Describer<CatalogueItemMasksGlasses>& type);
};
class CatalogueItemNeck final : public CatalogueItemOldBasicMesh {
public:
    static void Describe(engine::Describer<CatalogueItemNeck>& type);
};
class CatalogueItemWrist final : public CatalogueItemOldBasicMesh {
public:
    static void Describe(engine::Describer<CatalogueItemWrist>& type);
};

// Kinds that older catalogues wrote with a mesh name and several materials.
class CatalogueItemOldBasicMesh2 : public CatalogueItemMesh {
public:
    static void Describe(engine::Describer<CatalogueItemOldBasicMesh2>& type);

private:
    void Convert();
    std::string m_meshName;
    std::vector<std::string> m_material;
};
class CatalogueItemHair final : public CatalogueItemOldBasicMesh2 {
public:
    static void Describe(engine::Describer<CatalogueItemHair>& type);
    ItemSubType GetSubType() const override { return m_subType; }

    HairType m_subType = HairType::TiedBack;
    std::string m_meshType; // which variant of a hair colour it takes
};
class CatalogueItemShoes final : public CatalogueItemOldBasicMesh2 {
public:
    static void Describe(engine::Describer<CatalogueItemShoes>& type);
    ItemSubType GetSubType() const override { return m_subType; }

    ShoeType m_subType = ShoeType::Heels;
    float m_heelHeight = 0;
    std::vector<MakeupPatch> m_makeUpPatch;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::CatalogueItem::Tier> {
    static constexpr EnumerationValue values[] = {{"Common", 0}, {"Rare", 1}, {"Legendary", 2}};
};
