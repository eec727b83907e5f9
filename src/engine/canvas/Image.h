// Pictures of the UI.
#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/display/Sprite.h"

namespace engine {

// Shows a sprite, or a plain rectangle when it has none. A sprite that does not exist shows as a mark.
class Image final : public Graphic {
public:
    enum class Mode : uint8_t {
        Automatic, // one of the others, as the sprite was made for
        Simple,    // the whole picture is stretched
        Sliced,    // its corners keep their size, edges and middle are stretched
        Tiled,     // its corners keep their size, edges and middle are repeated a whole number of times
    };
    enum class Tiling : uint8_t { Both, Horizontal, Vertical }; // the other direction is stretched
    enum class Fill : uint8_t { None, Horizontal, Vertical, Radial };
    // Where a filling begins.
    enum class Origin : uint8_t { Bottom, Right, Top, Left };
    static void Describe(Describer<Image>& type);

    const Asset<Sprite>& GetSprite() const { return m_sprite; }
    void SetSprite(Asset<Sprite> sprite);
    void SetMode(Mode mode) { Set(m_mode, mode); }
    // How much of it shows, 0 to 1. Only for images with a filling.
    float GetFillAmount() const { return m_fillAmount; }
    void SetFillAmount(float amount) { Set(m_fillAmount, Clamp01(amount)); }
    Fill GetFill() const { return m_fill; }
    void SetFill(Fill fill, Origin origin, bool clockwise = true);

    Vector2 GetPreferredSize(float widthLimit) override;

protected:
    void Build(CanvasMesh& mesh) override;

private:
    template <class T>
    void Set(T& member, T value) {
        if (member == value)
            return;
        member = value;
        MarkChanged();
    }
    const Sprite* FindShown() const;
    Rect GetPlace() const;
    void BuildGrid(CanvasMesh& mesh) const;
    void BuildRadial(CanvasMesh& mesh) const;

    Asset<Sprite> m_sprite;
    Mode m_mode = Mode::Automatic;
    Tiling m_tiling = Tiling::Both;
    float m_sliceScale = 1; // of the corners and tiles
    Fill m_fill = Fill::None;
    Origin m_fillOrigin = Origin::Left;
    bool m_fillClockwise = true;
    float m_fillAmount = 1;
    bool m_keepsAspect = false;
};

// Shows a texture, or the part of it that the rectangle gives: camera pictures, downloads.
class RawImage final : public Graphic {
public:
    static void Describe(Describer<RawImage>& type);

    const Asset<Texture>& GetTexture() const { return m_texture; }
    void SetTexture(Asset<Texture> texture);
    const Rect& GetUv() const { return m_uv; }
    void SetUv(const Rect& uv);

    Vector2 GetPreferredSize(float widthLimit) override;

protected:
    void Build(CanvasMesh& mesh) override;

private:
    Asset<Texture> m_texture;
    Rect m_uv{0, 0, 1, 1};
};

// Takes pointers and shows nothing.
class PointerArea final : public Graphic {
public:
    static void Describe(Describer<PointerArea>& type) { type.Base<Graphic>(); }
};

template <>
struct EnumerationNames<Image::Mode> {
    static constexpr EnumerationValue values[] = {{"Automatic", 0}, {"Simple", 1}, {"Sliced", 2}, {"Tiled", 3}};
};
template <>
struct EnumerationNames<Image::Tiling> {
    static constexpr EnumerationValue values[] = {{"Both", 0}, {"Horizontal", 1}, {"Vertical", 2}};
};
template <>
struct EnumerationNames<Image::Fill> {
    static constexpr EnumerationValue values[] = {{"None", 0}, {"Horizontal", 1}, {"Vertical", 2}, {"Radial", 3}};
};
template <>
struct EnumerationNames<Image::Origin> {
    static constexpr EnumerationValue values[] = {{"Bottom", 0}, {"Right", 1}, {"Top", 2}, {"Left", 3}};
};

} // namespace engine
