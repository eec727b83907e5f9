/*
 * Holds what catalogue items do beyond storing their data: they turn names into text tags, answer
 * filters by tag and chapter type, and sort themselves into prize box kinds. Mesh items pair a
 * mesh with a list of material names and create a material loader for one sub-mesh at a time. The
 * Describe functions tie members to their names in the catalogue. Two base classes also accept an
 * older layout with separate mesh and material fields, and their Convert, registered to run after
 * loading, moves those values into the common mesh fields, so the getters need to know only one
 * layout.
 */
#include "fashion/CatalogueItem.h"

#include "engine/data/Translations.h"

#include <algorithm>
#include <utility>

namespace game {

namespace {

// Asks for the translation at each call and keeps nothing, so the answer follows the texts that
// are loaded at that moment. A term that has none stays readable on screen between its exclamation
// marks.
std::string MakeTag(const std::string& term) {
    return engine::Translations::Has(term) ? "<" + term + ">" : "!!!" + term + "!!!";
}

// Compares whole strings exactly, so "tango" does not match "Tango". It walks the list from the
// front, which suits the short lists of an item.
bool Contains(const std::vector<std::string>& list, std::string_view text) {
    return std::find(list.begin(), list.end(), text) != list.end();
}

// What older catalogues wrote counts only where there is no named mesh.
void TakeOldMesh(CatalogueItemMesh& item, std::string meshName, std::vector<std::string> materials) {
    // The callers have already moved the old values out of their fields, so returning here drops
    // them for good. A new mesh name wins even if its material list is empty.
    if (!item.m_meshProperties.m_meshName.empty())
        return;
    // Replaces the whole list instead of adding to it, so that entry 0 still belongs to sub-mesh
    // 0.
    item.m_materials = std::move(materials);
    // Assigns a whole new MeshProperties, so whatever else the item had in there falls back to its
    // defaults. The material names live in the item's own list, and the one inside the properties
    // stays empty.
    item.m_meshProperties = {.m_meshName = std::move(meshName), .m_materials = {}};
}

// Makes a new loader at each call. With two names, index 0 and 1 give a loader, while 2 and -1
// give null, so callers must be ready for a sub-mesh without a material.
std::shared_ptr<AsyncMaterial> MakeMaterial(const MaterialManager& materials, const TextureManager& textures, int32_t index,
                                            const MeshProperties& properties, const std::vector<std::string>& names) {
    if (index < 0 || size_t(index) >= names.size())
        return nullptr;
    return std::make_shared<AsyncMaterialImpl>(materials, textures, index, properties, names[size_t(index)]);
}

} // namespace

std::string CatalogueItem::NameTag() const {
    return MakeTag(NameTerm());
}

// Appends "_DESC" to the same term that the name uses: "RedDress" is described by "RedDress_DESC".
// Only the flag gives an empty text; a missing translation still comes back as a visible tag.
std::string CatalogueItem::DescriptionTag() const {
    return m_hideDescription ? std::string() : MakeTag(NameTerm() + "_DESC");
}

// An empty request matches every item, because all_of is true for an empty range. Order and
// duplicates in the request make no difference.
bool CatalogueItem::MatchesTags(std::span<const std::string> tags) const {
    return std::all_of(tags.begin(), tags.end(), [&](const std::string& tag) { return Contains(m_tags, tag); });
}

// For an item that names "Tango" and "Salsa", "Tango" gives true and "Jive" gives false. An empty
// list on the item means no restriction, not that nothing fits.
bool CatalogueItem::SuitableForChapterType(std::string_view chapterType) const {
    return chapterType.empty() || m_chapterTypeTags.empty() || Contains(m_chapterTypeTags, chapterType);
}

// Goes by m_itemType alone. Makeup overrides this, since its prize kind depends on whether it is
// for lips or face, which the item type does not tell.
std::optional<GachaAccessoryType> CatalogueItem::GetGachaAccessoryType() const {
    switch (m_itemType) {
    case ItemType::Hair:
        return GachaAccessoryType::HairStyle;
    case ItemType::HairColour:
        return GachaAccessoryType::HairColour;
    case ItemType::Shoes:
        return GachaAccessoryType::Shoes;
    case ItemType::Earrings:
        return GachaAccessoryType::Earrings;
    case ItemType::MasksGlasses:
        return GachaAccessoryType::MasksGlasses;
    case ItemType::Neck:
        return GachaAccessoryType::Neck;
    case ItemType::Wrist:
        return GachaAccessoryType::Wrist;
    default:
        return std::nullopt;
    }
}

// The return after the switch catches a number that is neither of the two kinds, which an
// enumeration read from data can hold.
std::optional<GachaAccessoryType> CatalogueItemMakeup::GetGachaAccessoryType() const {
    switch (m_subType) {
    case MakeupType::Lips:
        return GachaAccessoryType::LipMakeup;
    case MakeupType::Face:
        return GachaAccessoryType::FaceMakeup;
    }
    return std::nullopt;
}

// Takes the names from m_materials, not from the list inside m_meshProperties, which is why
// TakeOldMesh fills the former.
CatalogueItem::MaterialLoader CatalogueItemMesh::GetMaterial(const MaterialManager& materials, const TextureManager& textures,
                                                             int32_t index) const {
    return MakeMaterial(materials, textures, index, m_meshProperties, m_materials);
}
// There is no check here as there is for materials: an empty mesh name goes to the manager as it
// is.
CatalogueItem::MeshLoader CatalogueItemMesh::GetMeshAsync(const MeshManager& meshes) const {
    return meshes.GetMeshAsync(m_meshProperties.m_meshName);
}
// The index counts in the second part's own list, so the same number can have a material in one
// part and none in the other.
CatalogueItem::MaterialLoader CatalogueItemMesh::GetMaterialSecondary(const MaterialManager& materials,
                                                                      const TextureManager& textures, int32_t index) const {
    return MakeMaterial(materials, textures, index, m_meshPropertiesSecondary, m_materialsSecondary);
}
CatalogueItem::MeshLoader CatalogueItemMesh::GetMeshSecondaryAsync(const MeshManager& meshes) const {
    return meshes.GetMeshAsync(m_meshPropertiesSecondary.m_meshName);
}

// The exchange leaves the old fields empty, so the values live in one place afterwards. The single
// material becomes a list of one, which gives sub-mesh 0 a material and no other.
void CatalogueItemOldBasicMesh::Convert() {
    TakeOldMesh(*this, std::exchange(m_meshName, {}), {std::exchange(m_material, {})});
}

// The list moves over whole and in order: old entry 1 becomes the material of sub-mesh 1.
void CatalogueItemOldBasicMesh2::Convert() {
    TakeOldMesh(*this, std::exchange(m_meshName, {}), std::exchange(m_material, {}));
}

// The quoted names must stay in step with the data, so a member that is renamed in code still
// needs its old string here.
void CatalogueItem::Describe(engine::Describer<CatalogueItem>& type) {
    type.Field<&CatalogueItem::m_itemID>("m_itemID")
        .Field<&CatalogueItem::m_hidden>("m_hidden")
        .Field<&CatalogueItem::m_wardrobePriority>("m_wardrobePriority")
        .Field<&CatalogueItem::m_name>("m_name")
        .Field<&CatalogueItem::m_femaleItem>("m_femaleItem")
        .Field<&CatalogueItem::m_itemType>("m_itemType")
        .Field<&CatalogueItem::m_danceType>("m_danceType")
        .Field<&CatalogueItem::m_currency>("m_currency")
        .Field<&CatalogueItem::m_cost>("m_cost")
        .Field<&CatalogueItem::m_unlockedByDefault>("m_unlockedByDefault")
        .Field<&CatalogueItem::m_hideDescription>("m_hideDescription")
        .Field<&CatalogueItem::m_thumbnailOverride>("m_thumbnailOverride")
        .Field<&CatalogueItem::m_tier>("m_tier")
        .Field<&CatalogueItem::m_tags>("m_tags")
        .Field<&CatalogueItem::m_chapterTypeTags>("m_chapterTypeTags");
}

void CatalogueItemHead::Describe(engine::Describer<CatalogueItemHead>& type) {
    type.Base<CatalogueItem>()
        .Field<&CatalogueItemHead::m_subType>("m_subType")
        .Field<&CatalogueItemHead::m_blendShapes>("m_blendShapes")
        .Field<&CatalogueItemHead::m_colour>("m_colour")
        .Field<&CatalogueItemHead::m_meshA>("m_meshA")
        .Field<&CatalogueItemHead::m_meshB>("m_meshB");
}

void CatalogueItemHairColour::Describe(engine::Describer<CatalogueItemHairColour>& type) {
    type.Base<CatalogueItem>().Field<&CatalogueItemHairColour::m_meshProperties>("m_meshProperties");
}

void CatalogueItemMakeup::Describe(engine::Describer<CatalogueItemMakeup>& type) {
    type.Base<CatalogueItem>()
        .Field<&CatalogueItemMakeup::m_subType>("m_subType")
        .Field<&CatalogueItemMakeup::m_makeUpPatch>("m_makeUpPatch");
}

void CatalogueItemMesh::Describe(engine::Describer<CatalogueItemMesh>& type) {
    type.Base<CatalogueItem>()
        .Field<&CatalogueItemMesh::m_meshProperties>("m_meshProperties")
        .Field<&CatalogueItemMesh::m_materials>("m_materials")
        .Field<&CatalogueItemMesh::m_meshPropertiesSecondary>("m_meshPropertiesSecondary")
        .Field<&CatalogueItemMesh::m_materialsSecondary>("m_materialsSecondary");
}

// Builds on the plain mesh item, so outfits have only the newer mesh fields and no conversion.
void CatalogueItemOutfit::Describe(engine::Describer<CatalogueItemOutfit>& type) {
    type.Base<CatalogueItemMesh>()
        .Field<&CatalogueItemOutfit::m_subType>("m_subType")
        .Field<&CatalogueItemOutfit::m_makeUpPatch>("m_makeUpPatch")
        .Field<&CatalogueItemOutfit::m_thirdColourIsSkin>("m_thirdColourIsSkin")
        .Field<&CatalogueItemOutfit::m_partnerOutfit>("m_partnerOutfit")
        .Field<&CatalogueItemOutfit::m_shoes>("m_shoes")
        .Field<&CatalogueItemOutfit::m_dressBoosters>("m_dressBoosters");
}

// Old and new fields are described side by side, so either layout can be read. Convert has to wait
// until loading is done, because it must see whether a new mesh name came in.
void CatalogueItemOldBasicMesh::Describe(engine::Describer<CatalogueItemOldBasicMesh>& type) {
    type.Base<CatalogueItemMesh>()
        .Field<&CatalogueItemOldBasicMesh::m_meshName>("m_meshName")
        .Field<&CatalogueItemOldBasicMesh::m_material>("m_material")
        .AfterLoad<&CatalogueItemOldBasicMesh::Convert>();
}
void CatalogueItemEarrings::Describe(engine::Describer<CatalogueItemEarrings>& type) {
    type.Base<CatalogueItemOldBasicMesh>();
}
void CatalogueItemMasksGlasses::Describe(engine::Describer<CatalogueItemMasksGlasses>& type) {
    type.Base<CatalogueItemOldBasicMesh>();
}
void CatalogueItemNeck::Describe(engine::Describer<CatalogueItemNeck>& type) {
    type.Base<CatalogueItemOldBasicMesh>();
}
void CatalogueItemWrist::Describe(engine::Describer<CatalogueItemWrist>& type) {
    type.Base<CatalogueItemOldBasicMesh>();
}

// Uses the same two field names as the single-material base, but here "m_material" is a list. The
// differing type is what keeps the two bases apart.
void CatalogueItemOldBasicMesh2::Describe(engine::Describer<CatalogueItemOldBasicMesh2>& type) {
    type.Base<CatalogueItemMesh>()
        .Field<&CatalogueItemOldBasicMesh2::m_meshName>("m_meshName")
        .Field<&CatalogueItemOldBasicMesh2::m_material>("m_material")
        .AfterLoad<&CatalogueItemOldBasicMesh2::Convert>();
}
void CatalogueItemHair::Describe(engine::Describer<CatalogueItemHair>& type) {
    type.Base<CatalogueItemOldBasicMesh2>()
        .Field<&CatalogueItemHair::m_subType>("m_subType")
        .Field<&CatalogueItemHair::m_meshType>("m_meshType");
}
void CatalogueItemShoes::Describe(engine::Describer<CatalogueItemShoes>& type) {
    type.Base<CatalogueItemOldBasicMesh2>()
        .Field<&CatalogueItemShoes::m_subType>("m_subType")
        .Field<&CatalogueItemShoes::m_heelHeight>("m_heelHeight")
        .Field<&CatalogueItemShoes::m_makeUpPatch>("m_makeUpPatch");
}

} // namespace game
