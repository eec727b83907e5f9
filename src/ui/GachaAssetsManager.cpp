/*
 * Answers how a prize box looks, in two steps. FindField cuts one field out of the box's text in
 * "gacha2.json", and the getters that take a gachaId turn it into a kind, a tag or a tier. The
 * getters that take a type look up the art for it in the maps filled through Describe.
 * GetTagColour joins both steps.
 */
#include "ui/GachaAssetsManager.h"

#include "framework/JSONBundle.h"
#include "framework/ParseEnum.h"
#include "services/MeshManager.h"
#include "services/TextureManager.h"

namespace game {

namespace {

// Returns a copy, so the default may be a temporary and the result doesn't depend on the map
// afterwards.
template <class Map, class Key>
typename Map::mapped_type FindOr(const Map& map, const Key& key, typename Map::mapped_type otherwise) {
    const auto found = map.find(key);
    return found == map.end() ? otherwise : found->second;
}

} // namespace

void GachaAsset::Describe(engine::Describer<GachaAsset>& type) {
    type.Field<&GachaAsset::m_image>("m_image")
        .Field<&GachaAsset::m_alternativeImage>("m_alternativeImage")
        .Field<&GachaAsset::m_miniChestImage>("m_miniChestImage")
        .Field<&GachaAsset::m_mesh>("m_mesh")
        .Field<&GachaAsset::m_texture>("m_texture")
        .Field<&GachaAsset::m_colour>("m_colour");
}

void GachaAssetsManager::Gacha2::Describe(engine::Describer<Gacha2>& type) {
    type.Field<&Gacha2::GachaArtMapping>("GachaArtMapping");
}

void GachaAssetsManager::Describe(engine::Describer<GachaAssetsManager>& type) {
    type.Base<Component>()
        .Field<&GachaAssetsManager::m_boxAssets>("m_boxAssets")
        .Field<&GachaAssetsManager::m_tagAssets>("m_tagAssets")
        .Field<&GachaAssetsManager::m_tagTierAssets>("m_tagTierAssets")
        .Field<&GachaAssetsManager::m_defaultBoxType>("m_defaultBoxType");
}

std::optional<std::string_view> GachaAssetsManager::FindField(std::string_view gachaId, int index) const {
    // The emplace comes before the loading, so the file is read once: if nothing comes of it, the
    // mapping stays empty and later calls don't try again.
    if (!m_gacha2)
        JSONBundle("Economy", "gacha2.json").LoadBundle(m_gacha2.emplace());
    const auto found = m_gacha2->GachaArtMapping.find(gachaId);
    if (found == m_gacha2->GachaArtMapping.end() || found->second.empty())
        return {};
    // For "Rare;Shoes;Legendary" and index 1, one turn of the loop cuts off "Rare;", and what
    // stands before the next semicolon is "Shoes". The last field has no semicolon after it; find
    // then gives npos, and substr takes all the rest. The result points into m_gacha2 and is valid
    // only as long as that text is.
    std::string_view rest = found->second;
    for (; index > 0; --index) {
        const size_t end = rest.find(';');
        // Fewer fields than asked for give none, while a field that is there but has nothing in
        // it, as the second in "Rare;", gives an empty view.
        if (end == std::string_view::npos)
            return {};
        rest.remove_prefix(end + 1);
    }
    return rest.substr(0, rest.find(';'));
}

std::optional<GachaAssetsManager::BoxType> GachaAssetsManager::FindBoxType(std::string_view gachaId) const {
    const auto field = FindField(gachaId, 0);
    // An empty first field counts as no kind, so GetBoxType falls back to the default for it too.
    if (!field || field->empty())
        return {};
    return ParseEnum<BoxType>(*field);
}
GachaAssetsManager::TagType GachaAssetsManager::GetGachaTagType(std::string_view gachaId) const {
    const auto field = FindField(gachaId, 1);
    return field ? ParseEnum<TagType>(*field) : TagType::Random;
}
GachaAssetsManager::BoxType GachaAssetsManager::GetTagTier(std::string_view gachaId) const {
    const auto field = FindField(gachaId, 2);
    return field ? ParseEnum<BoxType>(*field) : m_defaultBoxType;
}

// The pointer leads into m_boxAssets, which keeps ownership. It is null for a kind without art,
// and the getters below then give their own defaults.
const GachaAsset* GachaAssetsManager::GetGachaAsset(BoxType type) const {
    const auto found = m_boxAssets.find(type);
    return found == m_boxAssets.end() ? nullptr : &found->second;
}
engine::Asset<engine::Sprite> GachaAssetsManager::GetImage(BoxType type) const {
    const GachaAsset* const asset = GetGachaAsset(type);
    return asset ? asset->m_image : nullptr;
}
engine::Colour GachaAssetsManager::GetGachaColor(BoxType type) const {
    const GachaAsset* const asset = GetGachaAsset(type);
    return asset ? asset->m_colour : engine::Colour(1, 1, 1, 1);
}
engine::Asset<engine::Model> GachaAssetsManager::GetMesh(BoxType type, const MeshManager& meshes) const {
    const GachaAsset* const asset = GetGachaAsset(type);
    // A kind without a mesh name ends here, and the MeshManager isn't asked for an empty name.
    return asset && !asset->m_mesh.empty() ? meshes.GetMesh(asset->m_mesh) : nullptr;
}
engine::Asset<engine::Texture> GachaAssetsManager::GetTexture(BoxType type, const TextureManager& textures) const {
    const GachaAsset* const asset = GetGachaAsset(type);
    return asset && !asset->m_texture.empty() ? textures.GetTexture(asset->m_texture) : nullptr;
}
engine::Asset<engine::Sprite> GachaAssetsManager::GetTagTypeIcon(TagType type) const {
    return FindOr(m_tagAssets, type, {});
}
engine::Colour GachaAssetsManager::GetTagTierColour(BoxType tier) const {
    return FindOr(m_tagTierAssets, tier, engine::Colour(0, 0, 0, 0));
}
engine::Colour GachaAssetsManager::GetTagColour(std::string_view gachaId) const {
    const TagType tag = GetGachaTagType(gachaId);
    // White leaves a picture's own colours as they are when it is multiplied in.
    if (tag == TagType::Life || tag == TagType::Coin)
        return {1, 1, 1, 1};
    const BoxType box = GetBoxType(gachaId);
    // A box with "Mystery;Random;Legendary" gets the colour of Legendary, from its third field.
    // One with "Rare;Shoes;Legendary" gets that of Rare, as the third field isn't read there.
    return GetTagTierColour(box == BoxType::Mystery && tag == TagType::Random ? GetTagTier(gachaId) : box);
}

} // namespace game
