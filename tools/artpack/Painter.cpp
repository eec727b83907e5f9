/*
 * Paints a sprite by stacking the layers of its recipe from the bottom up. Paint lines them up,
 * and AddLayer loads each one, turns and recolours it, draws it on a sheet as large as the result
 * and lays down shadow, rim and sheet in that order. Lengths in recipes become pixels when
 * multiplied by detail. The methods change no members, so several threads can paint with one
 * Painter.
 */
#include "Painter.h"

#include "engine/core/Log.h"
#include "engine/data/Files.h"

#include <array>
#include <cstdio>
#include <fmt/format.h>

namespace {

const engine::Colour kShadow = engine::Colour::FromRgb(0x041E28, 0.5f);
constexpr float kShadowDrop = 5;
constexpr float kShadowBlur = 3;
const engine::Colour kRim = engine::Colour::FromRgb(0xFFF3DF);

// Output counts only when the command ends with success; otherwise the result is empty, even if
// something was read.
std::string RunAndRead(const std::string& command) {
    std::string output;
    std::FILE* pipe = popen(command.c_str(), "r");
    if (!pipe)
        return output;
    std::array<char, 1 << 16> buffer;
    while (const size_t count = std::fread(buffer.data(), 1, buffer.size(), pipe))
        output.append(buffer.data(), count);
    return pclose(pipe) == 0 ? output : std::string();
}

} // namespace

Painter::Painter(const std::filesystem::path& project) :
    m_emoji(project / "node_modules/@lobehub/fluent-emoji-3d/assets"), m_art(project / "content/art") {}

// An emoji goes before a picture and a picture before a drawing. Load must choose in the same way,
// since errors and page keys rely on this path.
std::filesystem::path Painter::GetSource(const Layer& layer) const {
    if (!layer.emoji.empty())
        return m_emoji / (layer.emoji + ".webp");
    return layer.picture.empty() ? m_art / "svg" / (layer.drawing + ".svg") : m_art / layer.picture;
}

std::optional<Bitmap> Painter::LoadDrawing(const std::filesystem::path& file, float detail, float fit) const {
    // With fit, the drawing is rendered into a square of fit * detail pixels, 128 for 64 at detail
    // 2, and -a keeps its proportions. Otherwise detail enlarges its own size.
    const std::string size = fit ? fmt::format("-a -w {0} -h {0}", fit * detail) : fmt::format("-z {}", detail);
    const auto picture = engine::ReadPicture(RunAndRead(fmt::format("rsvg-convert {} '{}'", size, file.string())));
    return picture ? std::optional<Bitmap>(*picture) : std::nullopt;
}

// In the layer's own size, before it is turned.
std::optional<Bitmap> Painter::Load(const Layer& layer, float detail) const {
    if (layer.emoji.empty() && layer.picture.empty())
        return LoadDrawing(GetSource(layer), detail, layer.fit);
    const auto file = engine::ReadFile(GetSource(layer));
    const auto picture = file ? engine::ReadPicture(*file) : std::nullopt;
    if (!picture)
        return std::nullopt;
    const Bitmap whole(*picture);
    // An emoji loses its transparent rim, so that fit measures what is seen.
    return layer.emoji.empty() ? whole : whole.Cut(whole.GetVisible());
}

// A result without a size takes that of the layer.
bool Painter::AddLayer(const Layer& layer, float detail, Bitmap& result) const {
    std::optional<Bitmap> picture = Load(layer, detail);
    if (!picture)
        return false;
    // Takes out the nearest right angles, which TurnQuarters does exactly, and leaves at most 45
    // degrees either way to the filter: 100 becomes one quarter and 10 degrees.
    const int quarters = int(std::floor(layer.turn / 90 + 0.5f));
    *picture = picture->TurnQuarters(quarters);
    picture->Modulate(layer.modulate);
    if (!result.GetWidth())
        result = Bitmap(picture->GetWidth(), picture->GetHeight());

    const engine::Vector2 size = result.GetSize();
    const engine::Vector2 middle = size / 2.f;
    float scale = 1; // drawings come in the right size
    // fit is the length of the longer side: 40 at detail 2 scales a picture of 160 by 100 by 80 /
    // 160.
    if (!layer.emoji.empty() || !layer.picture.empty())
        scale =
            (layer.fit ? layer.fit * detail : std::min(size.x, size.y)) / std::max(picture->GetSize().x, picture->GetSize().y);
    // Being as large as the result, it leaves room for shadow and rim around the layer, and later
    // lands pixel on pixel.
    Bitmap sheet(result.GetWidth(), result.GetHeight());
    sheet.Draw(*picture, middle + layer.at * detail, scale, layer.turn - float(quarters) * 90);
    sheet.Multiply(layer.tint.WithAlpha(layer.alpha));
    // Made from the tinted sheet, so a faint layer casts a faint shadow. Rows count upwards, so
    // the drop is subtracted.
    if (layer.shadow)
        result.Draw(sheet.MakeShadow(kShadow, kShadowBlur * detail), middle - engine::Vector2(0, kShadowDrop * detail));
    if (layer.rim)
        result.Draw(sheet.MakeRim(kRim, layer.rim * detail), middle);
    result.Draw(sheet, middle);
    return true;
}

std::optional<Bitmap> Painter::Paint(const std::string& name, const SpriteRecipe& recipe) const {
    std::vector<Layer> layers = recipe.layers;
    // Copies only the Layer part of the recipe, as the bottom layer.
    if (!recipe.emoji.empty() || !recipe.drawing.empty() || !recipe.picture.empty())
        layers.insert(layers.begin(), recipe);
    Bitmap result(int(recipe.size.x * recipe.detail), int(recipe.size.y * recipe.detail));
    for (const Layer& layer : layers) {
        if (AddLayer(layer, recipe.detail, result))
            continue;
        engine::LogError(fmt::format("Sprite \"{}\": can't read {}", name, GetSource(layer).string()));
        return std::nullopt;
    }
    return result;
}
