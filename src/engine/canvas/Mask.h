// Hides what lies below its object where it reaches beyond.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

namespace engine {

class Mask final : public Component {
public:
    enum class Shape : uint8_t {
        Rectangle, // that of the object
        Round,     // the same with round corners: an ellipse unless "corner" says how large they are
        Picture,   // where the object's graphic is opaque: costs three draw calls, the others none
    };
    static void Describe(Describer<Mask>& type);

    Shape GetShape() const { return m_shape; }
    // Whether the object's own graphic is seen.
    bool ShowsPicture() const { return m_showsPicture; }

    // The rectangle outside which nothing shows, those of the masks further up included; in the space of the root canvas.
    const Rect& GetArea() const { return m_area; }
    // The bounds of the round one outside which nothing shows either, empty for none, and the size of its corners.
    const Rect& GetRound() const { return m_round; }
    Vector2 GetCorner() const { return m_roundCorner; }

private:
    friend class Canvas;
    void MarkChanged();
    void SetOuter(const Mask* outer) { m_outer = outer; }
    void RefreshArea(const RectTransform& canvas);

    Shape m_shape = Shape::Rectangle;
    bool m_showsPicture = true;
    float m_corner = 0;
    const Mask* m_outer = nullptr;
    Rect m_area;
    Rect m_round;
    Vector2 m_roundCorner{0, 0};
};

template <>
struct EnumerationNames<Mask::Shape> {
    static constexpr EnumerationValue values[] = {{"Rectangle", 0}, {"Round", 1}, {"Picture", 2}};
};

} // namespace engine
