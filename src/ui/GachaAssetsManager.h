// How each prize box looks: "gacha2.json" gives its kind and the tag that tells what it mostly holds, the scene brings the art.
#pragma once
#include "engine/display/Sprite.h"
#include "framework/Singleton.h"

#include <map>
#include <optional>
#include <string>

namespace engine {
class Model;
class Texture;
} // namespace engine

namespace game {

class MeshManager;
class TextureManager;

// The art of one kind of box.
struct GachaAsset {
    static void Describe(engine::Describer<GachaAsset>& type);

    engine::Asset<engine::Sprite> m_image;
    engine::Asset<engine::Sprite> m_alternativeImage; // for a reward that is mostly coins
    engine::Asset<engine::Sprite> m_miniChestImage;
    std::string m_mesh; // as the archives of the catalogue name it
    std::string m_texture;
    engine::Colour m_colour{1, 1, 1, 1};
};

// Every answer has a default: an unknown box looks like the default one.
class GachaAssetsManager final : public SceneSingleton<GachaAssetsManager> {
public:
    enum class BoxType : int32_t { Common, Rare, Legendary, Mystery };
    enum class TagType : int32_t { Random, Accessory, Shoes, Hair, Makeup, Outfit, Booster, Life, Coin };

    static void Describe(engine::Describer<GachaAssetsManager>& type);

    BoxType GetDefaultBoxType() const { return m_defaultBoxType; }
    BoxType GetBoxType(std::string_view gachaId) const { return FindBoxType(gachaId).value_or(m_defaultBoxType); }
    // None for a box without a kind of its own.
    std::optional<BoxType> FindBoxType(std::string_view gachaId) const;
    TagType GetGachaTagType(std::string_view gachaId) const;
    BoxType GetTagTier(std::string_view gachaId) const;

    const GachaAsset* GetGachaAsset(BoxType type) const;
    engine::Asset<engine::Sprite> GetImage(BoxType type) const;
    engine::Colour GetGachaColor(BoxType type) const;
    // The box as a model, out of the catalogue's archives. None for a kind that is only a picture.
    engine::Asset<engine::Model> GetMesh(BoxType type, const MeshManager& meshes) const;
    engine::Asset<engine::Texture> GetTexture(BoxType type, const TextureManager& textures) const;
    engine::Asset<engine::Sprite> GetTagTypeIcon(TagType type) const;
    // All zero for a tier without one.
    engine::Colour GetTagTierColour(BoxType tier) const;
    // Of the tag's icon and string: in the colour of the tier, except for pictures that have colours of their own.
    engine::Colour GetTagColour(std::string_view gachaId) const;

private:
    // The field with that index of the box's text, "Rare;Shoes;Legendary". None for a box that the file doesn't name, or when
    // there are not that many.
    std::optional<std::string_view> FindField(std::string_view gachaId, int index) const;

    std::map<BoxType, GachaAsset> m_boxAssets;
    std::map<TagType, engine::Asset<engine::Sprite>> m_tagAssets;
    std::map<BoxType, engine::Colour> m_tagTierAssets;
    BoxType m_defaultBoxType = BoxType::Common;

    struct Gacha2 {
        static void Describe(engine::Describer<Gacha2>& type);
        std::map<std::string, std::string, std::less<>> GachaArtMapping;
    };
    mutable std::optional<Gacha2> m_gacha2; // read at first use: before, a newer file may arrive
};

} // namespace game

template <>
struct engine::EnumerationNames<game::GachaAssetsManager::BoxType> {
    static constexpr EnumerationValue values[] = {{"Common", 0}, {"Rare", 1}, {"Legendary", 2}, {"Mystery", 3}};
};
template <>
struct engine::EnumerationNames<game::GachaAssetsManager::TagType> {
    static constexpr EnumerationValue values[] = {{"Random", 0}, {"Accessory", 1}, {"Shoes", 2}, {"Hair", 3}, {"Makeup", 4},
                                                  {"Outfit", 5}, {"Booster", 6},   {"Life", 7},  {"Coin", 8}};
};
