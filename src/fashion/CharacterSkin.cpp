/*
 * Bakes skin colour, eye colour and makeup into a single texture. The setters only note what is
 * wanted and mark it dirty; BakeTextures then works over many frames, copying the head's picture
 * strip by strip into m_basePixels, tinting it and laying the makeup patches on top. Show moves
 * the finished pixels into the texture that the materials of head and body use, at once or as a
 * deferred action. Setup has to succeed once before that, as it finds the picture to start from
 * and makes the texture to show. A small helper component saves the result as a PNG.
 */
#include "fashion/CharacterSkin.h"

#include "engine/canvas/Input.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/display/Picture.h"
#include "engine/display/SkinnedMeshRenderer.h"
#include "fashion/CatalogueHandler.h"

#include <array>

namespace game {

using engine::Colour;

namespace {

constexpr Colour kWhite{1, 1, 1, 1};
// Rows tinted in one frame. A picture of 100 rows is done in strips that begin at 0, 32, 64 and
// 96, the last with four rows.
constexpr int kRowsAtATime = 32;

// Clamped first, as a value above 1 would wrap around in a byte. 0.5 becomes 127.5 and is rounded
// to 128.
uint8_t ToByte(float value) {
    return uint8_t(std::lround(engine::Clamp01(value) * 255));
}

// What each value of a channel becomes when it is multiplied.
using TintTable = std::array<uint8_t, 256>;
// With a factor of 0.5, entry 200 holds 100. The rounding is done 256 times per channel and not
// once for each pixel.
TintTable MakeTintTable(float factor) {
    TintTable table;
    for (size_t i = 0; i < table.size(); ++i)
        table[i] = ToByte(float(i) / 255 * factor);
    return table;
}
// One table each for red, green and blue. The fourth byte of a pixel isn't touched.
struct Tint {
    explicit Tint(const Colour& colour) : tables{MakeTintTable(colour.r), MakeTintTable(colour.g), MakeTintTable(colour.b)} {}
    void Apply(uint8_t* pixel) const {
        for (size_t i = 0; i < 3; ++i)
            pixel[i] = tables[i][pixel[i]];
    }
    TintTable tables[3];
};

// The colours that a patch lays, with as much of the skin's tint as they let through.
struct PatchColours {
    // There is room for three colours, one for each mask channel; a fourth or later one overwrites
    // the third. An influence of 0 multiplies the colour by the whole skin tint, 1 leaves the
    // colour as it is.
    PatchColours(const MakeupPatch& patch, const Colour& skin) : usesMasks(patch.m_rgb) {
        for (size_t i = 0; i < patch.m_colourStrengths.size(); ++i) {
            const MakeupPatch::ColourTint& tint = patch.m_colourStrengths[i];
            colours[std::min<size_t>(i, 2)] = tint.m_colour * engine::Lerp(skin, kWhite, tint.m_tintInfluence);
            count = std::min<size_t>(i, 2) + 1;
        }
    }
    // Without masks the picture is simply multiplied by the first colour, so there must be one:
    // ApplyPatches skips patches that have none. With masks, red, green and blue tell how much of
    // each colour goes in, divided by 3: a red of 1 alone with a colour channel of 0.9 gives 0.3.
    // The alpha of the sum stays 0 and ApplyPatch doesn't read it.
    Colour Mix(const Colour& read) const {
        if (!usesMasks)
            return read * colours[0];
        const float masks[3] = {read.r, read.g, read.b};
        Colour sum{0, 0, 0, 0};
        for (size_t i = 0; i < count; ++i)
            for (float Colour::*channel : {&Colour::r, &Colour::g, &Colour::b})
                sum.*channel += colours[i].*channel * masks[i] / 3;
        return sum;
    }

    bool usesMasks;
    size_t count = 0;
    Colour colours[3];
};

} // namespace

// Dirty even if the colour is the same as before; only SetPatches compares.
void CharacterSkin::ChangeSkinColour(const Colour& colour) {
    m_skinTintColour = colour;
    m_dirty = true;
}

void CharacterSkin::ChangeEyeColour(const Colour& colour) {
    m_eyeTintColour = colour;
    m_dirty = true;
}

// Whatever isn't for the lips counts as face makeup. Only the address of the item's list is kept,
// so the item must live as long as it is worn here.
void CharacterSkin::ChangeMakeup(const CatalogueItemMakeup& makeup) {
    (makeup.m_subType == MakeupType::Lips ? m_lipMakeUpPatch : m_faceMakeUpPatch) = &makeup.m_makeUpPatch;
    m_dirty = true;
}

// Lists are compared by address, not by content. No list and an empty one count as the same, so
// going from one to the other asks for no bake. A mark that is already set stays.
void CharacterSkin::SetPatches(Patches& mine, const std::vector<MakeupPatch>& patches) {
    const bool wasEmpty = !mine || mine->empty();
    m_dirty |= mine != &patches && !(wasEmpty && patches.empty());
    mine = &patches;
}

// The head's own picture would have to be read again, as its pixels are gone to the graphics card: the archive does it meanwhile.
engine::Routine CharacterSkin::Setup() {
    // Without a name for the picture, or without a handler, the archive is passed over and the
    // head's material has to provide the picture.
    if (const CatalogueHandler* const handler = m_headPicture.empty() ? nullptr : CatalogueHandler::Instance()) {
        const auto loader = handler->GetCatalogueManager().m_textureManager.GetTextureAsync(m_headPicture);
        co_yield engine::Wait(loader);
        m_headTexture = loader->GetAsset();
    }
    // Asked only if the archive gave nothing.
    engine::Material* const head = m_headTexture || !m_headRenderer ? nullptr : m_headRenderer->GetOwnMaterial(0);
    if (head)
        m_headTexture = head->GetTexture(m_headTextureName);
    // Needs pixels that can still be read, not just a texture. Clearing m_headTexture is how
    // BakeTextures learns of the failure; m_dirty is still set then, and the next bake tries Setup
    // again.
    if (!m_headTexture || m_headTexture->GetPixels().empty()) {
        m_headTexture = nullptr;
        engine::LogErrorOnce(GetPath() + ": the head has no picture to paint on");
        co_return;
    }
    using engine::Texture;
    const Texture::PixelReader nothing; // Show brings its pixels
    auto painted = std::make_shared<Texture>(m_headTexture->GetWidth(), m_headTexture->GetHeight(), nothing);
    painted->hasOpacity = false; // its alpha says where it glitters
    m_headTexture2D = engine::Asset<engine::Texture>(std::move(painted));
}

// Setup runs only until it has found a picture; later bakes start from the same one. If there is
// none, the bake ends without changing what is shown.
engine::Routine CharacterSkin::BakeTextures(std::shared_ptr<DeferredActions> deferred) {
    if (!m_headTexture)
        co_yield Setup();
    if (!m_headTexture)
        co_return;
    co_yield engine::NextFrame();
    // Cleared before any colour is read: a change made while the bake is still running marks it
    // dirty again, and so isn't lost.
    m_dirty = false;
    m_basePixels = {};
    // PaintBase appends strip after strip; the room for all of them is taken here once.
    m_basePixels.reserve(m_headTexture->GetPixels().size());
    for (int y = 0; y < m_headTexture->GetHeight(); y += kRowsAtATime) {
        co_yield engine::NextFrame();
        PaintBase(y, std::min(y + kRowsAtATime, m_headTexture->GetHeight()));
    }
    co_yield engine::NextFrame();
    // Later lists are painted over earlier ones, so the outfit's makeup lies on top. The four
    // pointers are copied as the loop begins: a list set after that waits for the next bake.
    for (const Patches patches : {m_faceMakeUpPatch, m_lipMakeUpPatch, m_shoesMakeUpPatch, m_outfitMakeUpPatch})
        if (patches)
            co_yield ApplyPatches(patches);
    if (!deferred)
        co_return Show();
    // The pixels wait in m_basePixels until the action runs. The character may be gone by then,
    // hence the Ref that is checked and not a bare this.
    deferred->push_back([self = engine::Ref<CharacterSkin>(this)] {
        if (self)
            self->Show();
    });
}

// Strips must come in order and without gaps from row 0, as the rows are appended but the first
// pixel is found by its row: row 32 of a picture 1024 wide starts at byte 131072, which is right
// only if 32 rows are there already.
void CharacterSkin::PaintBase(int firstRow, int endRow) {
    const Tint skin(m_skinTintColour);
    const Tint eyes(m_eyeTintColour);
    const int width = m_headTexture->GetWidth();
    const auto rows = m_headTexture->GetPixels().begin();
    m_basePixels.insert(m_basePixels.end(), rows + ptrdiff_t(firstRow) * width * 4, rows + ptrdiff_t(endRow) * width * 4);
    uint8_t* pixel = &m_basePixels[size_t(firstRow * width) * 4];
    for (int y = firstRow; y < endRow; ++y)
        for (int x = 0; x < width; ++x, pixel += 4) {
            // Skin is left untinted only where both limits are passed. With limits of 800 and 600,
            // the pixel (900, 500) is tinted and (900, 700) is not. The iris is tested separately,
            // so a pixel that is in both areas takes both tints, one after the other.
            if (x <= m_nonSkinAreaX || y <= m_nonSkinAreaY)
                skin.Apply(pixel);
            if (m_iris.Contains(x, y))
                eyes.Apply(pixel);
            pixel[3] = 0; // glitters nowhere
        }
}

// Loads and paints one patch at a time, with a frame between them. Without a handler the list is
// left out and the bake goes on.
engine::Routine CharacterSkin::ApplyPatches(Patches patches) {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    if (!handler)
        co_return;
    for (const MakeupPatch& patch : *patches) {
        if (patch.m_texture.empty())
            continue;
        const auto loader = handler->GetCatalogueManager().m_textureManager.GetTextureAsync(patch.m_texture);
        co_yield engine::Wait(loader);
        const engine::Asset<engine::Texture> picture = loader->GetAsset();
        // A patch with masks passes even without colours, since Mix then sums nothing and gives
        // black. One that fails is logged and the rest are still painted.
        if (!picture || (!patch.m_rgb && patch.m_colourStrengths.empty())) {
            engine::LogErrorOnce("Makeup can't be painted: \"" + patch.m_texture + "\" has no picture or no colour");
            continue;
        }
        ApplyPatch(patch, *picture);
        co_yield engine::NextFrame();
    }
}

// What reaches beyond the picture is left out.
void CharacterSkin::ApplyPatch(const MakeupPatch& patch, const engine::Texture& picture) {
    const PatchColours colours(patch, m_skinTintColour);
    const int width = m_headTexture->GetWidth();
    const int height = m_headTexture->GetHeight();
    // The loops run in the patch's own pixels. On a head 1024 wide, a patch at 1000 is painted for
    // x from 0 to 23, and one at -10 starts with x at 10.
    const int right = std::min(picture.GetWidth(), width - patch.m_x);
    const int top = std::min(picture.GetHeight(), height - patch.m_y);
    for (int y = std::max(0, -patch.m_y); y < top; ++y)
        for (int x = std::max(0, -patch.m_x); x < right; ++x) {
            // Only the reading is mirrored; the place on the head stays the same.
            const Colour read = picture.GetPixel(patch.m_flipH ? picture.GetWidth() - 1 - x : x, y);
            uint8_t* const pixel = &m_basePixels[size_t((y + patch.m_y) * width + x + patch.m_x) * 4];
            // With a threshold of 0.25, an alpha above 0.75 glitters. This is written before clear
            // pixels are skipped, so a patch decides the glitter of its whole rectangle and
            // replaces that of patches below.
            pixel[3] = read.a > 1 - patch.m_glitterThreshold ? 255 : 0;
            if (read.a <= 0)
                continue;
            const Colour below{float(pixel[0]) / 255, float(pixel[1]) / 255, float(pixel[2]) / 255};
            // The patch's alpha and strength multiply: 0.5 and 0.8 move the skin 0.4 of the way to
            // the mixed colour.
            const Colour mixed = engine::Lerp(below, colours.Mix(read), read.a * patch.m_strength);
            pixel[0] = ToByte(mixed.r);
            pixel[1] = ToByte(mixed.g);
            pixel[2] = ToByte(mixed.b);
        }
}

// Moves the pixels out and leaves m_basePixels empty, so each call needs a bake before it. A
// missing renderer or material is passed over, and the other one still gets the picture.
void CharacterSkin::Show() {
    m_headTexture2D->GetPixels() = std::exchange(m_basePixels, {});
    m_headTexture2D->MarkChanged();
    const auto show = [&](const engine::Ref<engine::SkinnedMeshRenderer>& renderer, const std::string& name) {
        engine::Material* const material = renderer ? renderer->GetOwnMaterial(0) : nullptr;
        if (!material)
            return;
        material->SetTexture(name, m_headTexture2D);
        material->SetColour("_BaseColor", Colour()); // the picture has all colours now
    };
    show(m_headRenderer, m_headTextureName);
    show(m_bodyRenderer, m_bodyTextureName);
}

void SaveSkinTexture::EachFrame() {
    if (engine::Input::WasKeyPressed(engine::KeyOf('B')))
        Save();
}

// Does nothing before the first Setup has made the texture. The path is put right before the file
// name, so a folder needs its slash at the end.
void SaveSkinTexture::Save() {
    const engine::Texture* const skin = m_characterSkin ? m_characterSkin->GetFaceTexture().Get() : nullptr;
    if (!skin)
        return;
    engine::Picture picture(skin->GetWidth(), skin->GetHeight());
    picture.pixels = skin->GetPixels();
    engine::WriteFile(m_savePath + "bakedFaceTexture.png", engine::WritePng(picture));
}

void CharacterSkin::EyeControl::Describe(engine::Describer<EyeControl>& type) {
    type.Field<&EyeControl::m_xStart>("m_xStart")
        .Field<&EyeControl::m_xEnd>("m_xEnd")
        .Field<&EyeControl::m_yStart>("m_yStart")
        .Field<&EyeControl::m_yEnd>("m_yEnd");
}

// Only what describes the model is registered. Colours and makeup come through the setters.
void CharacterSkin::Describe(engine::Describer<CharacterSkin>& type) {
    type.Base<Component>()
        .Field<&CharacterSkin::m_headRenderer>("m_headRenderer")
        .Field<&CharacterSkin::m_headTextureName>("m_headTextureName")
        .Field<&CharacterSkin::m_headPicture>("m_headPicture")
        .Field<&CharacterSkin::m_bodyRenderer>("m_bodyRenderer")
        .Field<&CharacterSkin::m_bodyTextureName>("m_bodyTextureName")
        .Field<&CharacterSkin::m_nonSkinAreaX>("m_nonSkinAreaX")
        .Field<&CharacterSkin::m_nonSkinAreaY>("m_nonSkinAreaY")
        .Field<&CharacterSkin::m_iris>("m_iris");
}

void SaveSkinTexture::Describe(engine::Describer<SaveSkinTexture>& type) {
    type.Base<Component>()
        .Field<&SaveSkinTexture::m_characterSkin>("m_characterSkin")
        .Field<&SaveSkinTexture::m_savePath>("m_savePath")
        .Action("Save", &SaveSkinTexture::Save);
}

} // namespace game
