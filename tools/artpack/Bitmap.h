// Drawing with pictures: what the packer does to them before they go to an atlas.
#pragma once
#include "engine/core/Maths.h"
#include "engine/display/Picture.h"

#include <array>
#include <functional>
#include <vector>

// Pixels whose colours are multiplied by alpha, 0..1. Row 0 is the bottom row, places count from the lower left corner.
class Bitmap {
public:
    Bitmap() = default;
    Bitmap(int width, int height) : m_width(width), m_height(height), m_pixels(size_t(width) * size_t(height)) {}
    explicit Bitmap(const engine::Picture& picture);
    engine::Picture ToPicture() const;

    int GetWidth() const { return m_width; }
    int GetHeight() const { return m_height; }
    engine::Vector2 GetSize() const { return {m_width, m_height}; }
    engine::Vector4& At(int x, int y) { return m_pixels[size_t(y) * size_t(m_width) + size_t(x)]; }
    const engine::Vector4& At(int x, int y) const { return m_pixels[size_t(y) * size_t(m_width) + size_t(x)]; }

    struct Bounds {
        int left, bottom, right, top;
    };
    // What is not transparent; empty for an empty picture.
    Bounds GetVisible() const;
    // The rectangles that nothing is seen through and that no larger one of this kind contains.
    void VisitSolid(const std::function<void(const Bounds&)>& visit) const;
    // How many pixels lie between each corner of the area and what is seen, across and up together: those of the lower left
    // corner first, then on around by the upper left one.
    std::array<int, 4> GetEmptyCorners(const Bounds& area) const;
    Bitmap Cut(const Bounds& bounds) const;
    // Turned to the left by that many right angles, exactly.
    Bitmap TurnQuarters(int count) const;

    // Brightness, saturation and hue in percent, 100 changes nothing; 200 turns the hue half around.
    void Modulate(const engine::Vector3& percent);
    void Multiply(const engine::Colour& colour);
    // Lays the picture over this one with its middle there.
    void Draw(const Bitmap& picture, engine::Vector2 middle, float scale = 1, float degrees = 0);
    // The same shape in one colour, moved and blurred.
    Bitmap MakeShadow(const engine::Colour& colour, float blur) const;
    // The same shape in one colour, grown by that much on all sides.
    Bitmap MakeRim(const engine::Colour& colour, float width) const;

private:
    engine::Vector4 Sample(engine::Vector2 place) const;

    int m_width = 0;
    int m_height = 0;
    std::vector<engine::Vector4> m_pixels;
};
