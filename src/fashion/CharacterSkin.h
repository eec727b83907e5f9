// Paints a character's skin: its colour, the eyes and the makeup, into one picture that head and body share.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"
#include "engine/display/Texture.h"
#include "fashion/CharacterCostumeSwapper.h"

namespace engine {
class SkinnedMeshRenderer;
} // namespace engine

namespace game {

class CatalogueItemMakeup;
struct MakeupPatch;

class CharacterSkin final : public engine::Component {
public:
    // Pixels of the picture, without the borders themselves.
    struct EyeControl {
        static void Describe(engine::Describer<EyeControl>& type);
        bool Contains(int x, int y) const { return x > m_xStart && x < m_xEnd && y > m_yStart && y < m_yEnd; }

        int32_t m_xStart = 0;
        int32_t m_xEnd = 0;
        int32_t m_yStart = 0;
        int32_t m_yEnd = 0;
    };
    static void Describe(engine::Describer<CharacterSkin>& type);

    // Whether anything has changed since the last bake.
    bool Dirty() const { return m_dirty; }
    void ChangeSkinColour(const engine::Colour& colour);
    void ChangeEyeColour(const engine::Colour& colour);
    void ChangeMakeup(const CatalogueItemMakeup& makeup);
    // Lists of the catalogue. The same list again changes nothing.
    void SetOutfitMakeUpPatch(const std::vector<MakeupPatch>& patches) { SetPatches(m_outfitMakeUpPatch, patches); }
    void SetShoesMakeUpPatch(const std::vector<MakeupPatch>& patches) { SetPatches(m_shoesMakeUpPatch, patches); }

    // The character shows the result once the deferred actions run, or else at the end.
    engine::Routine BakeTextures(std::shared_ptr<DeferredActions> deferred);
    const engine::Asset<engine::Texture>& GetFaceTexture() const { return m_headTexture2D; }

private:
    using Patches = const std::vector<MakeupPatch>*;
    void SetPatches(Patches& mine, const std::vector<MakeupPatch>& patches);
    engine::Routine Setup();
    void PaintBase(int firstRow, int endRow);
    engine::Routine ApplyPatches(Patches patches);
    void ApplyPatch(const MakeupPatch& patch, const engine::Texture& picture);
    void Show();

    engine::Ref<engine::SkinnedMeshRenderer> m_headRenderer;
    std::string m_headTextureName = "_MainTex";
    std::string m_headPicture; // in the archive of pictures: the skin without any colour
    engine::Ref<engine::SkinnedMeshRenderer> m_bodyRenderer;
    std::string m_bodyTextureName = "_MainTex";
    engine::Colour m_skinTintColour;
    engine::Colour m_eyeTintColour;
    Patches m_faceMakeUpPatch = nullptr;
    Patches m_lipMakeUpPatch = nullptr;
    Patches m_outfitMakeUpPatch = nullptr;
    Patches m_shoesMakeUpPatch = nullptr;
    int32_t m_nonSkinAreaX = 0; // what lies beyond both is no skin
    int32_t m_nonSkinAreaY = 0;
    EyeControl m_iris;

    engine::Asset<engine::Texture> m_headTexture;   // as it was drawn
    engine::Asset<engine::Texture> m_headTexture2D; // as it is shown
    std::vector<uint8_t> m_basePixels;              // while baking; then those of the time before
    bool m_dirty = true;
};

// For developers: the key B writes the painted skin to a file.
class SaveSkinTexture final : public engine::Component {
public:
    static void Describe(engine::Describer<SaveSkinTexture>& type);
    void EachFrame() override;
    void Save();

private:
    engine::Ref<CharacterSkin> m_characterSkin;
    std::string m_savePath;
};

} // namespace game
