// The fading ribbon behind something that flies through the UI.
#pragma once
#include "engine/animation/Gradient.h"
#include "engine/canvas/Graphic.h"

namespace engine {

class Sprite;

// Draws through the places where its object was.
class TrailGraphic : public Graphic {
public:
    static void Describe(Describer<TrailGraphic>& type);
    void WhenCreated() override;
    void WhenEnabled() override;
    void EachLateFrame() override;

    // Seconds until a point has faded.
    float GetPointLifetime() const { return m_lifetime; }
    void SetPointLifetime(float seconds) { m_lifetime = seconds; }
    // The colour of the whole ribbon; how it fades stays.
    void SetRibbonColour(const Colour& colour) { m_gradient.SetColour(colour); }
    // From now on it only fades. True when nothing is left of it: call it until then.
    bool Complete();

protected:
    struct Point {
        Vector2 place; // in the space of the mover's parent
        float age;
    };
    const std::vector<Point>& GetPoints() const { return m_points; } // the oldest first
    const Gradient& GetGradient() const { return m_gradient; }
    const Asset<Sprite>& GetSprite() const { return m_sprite; }
    float GetHalfWidth() const;
    // The late frame's first half: without building anything anew.
    void RecordPoints();
    // Whose way is drawn.
    virtual const Transform& GetMover() const { return GetTransform(); }
    void Build(CanvasMesh& mesh) override;

private:
    Vector2 GetPlace() const;

    Asset<Sprite> m_sprite;
    Gradient m_gradient{{{1, 1, 1, 1}, {1, 1, 1, 0}}}; // new to old
    float m_widthFraction = 1;                         // of the rectangle's width
    float m_minDistance = 5;                           // between two points
    int m_maxPoints = 20;
    float m_lifetime = 0.5f;
    std::vector<Point> m_points;
    bool m_isCompleting = false;
};

} // namespace engine
