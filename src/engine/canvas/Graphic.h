// Base of everything that a canvas shows: images, texts, effects. An object has at most one.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/CanvasMesh.h"

#include <memory>

namespace engine {

class BatchItem;
class Material;

class Graphic : public Component {
public:
    Graphic();
    ~Graphic() override;
    static void Describe(Describer<Graphic>& type);

    const Colour& GetColour() const { return m_colour; }
    void SetColour(const Colour& colour);
    float GetAlpha() const { return m_colour.a; }
    void SetAlpha(float alpha) { SetColour(m_colour.WithAlpha(alpha)); }
    // A second colour on top, for the states of controls.
    const Colour& GetTint() const { return m_tint; }
    void SetTint(const Colour& tint) { m_tint = tint; }
    // None for the usual one.
    const Asset<Material>& GetMaterial() const { return m_material; }
    void SetMaterial(Asset<Material> material);
    // Whether pointers stop here; others reach what lies behind.
    bool TakesPointer() const { return m_takesPointer; }
    void SetTakesPointer(bool takes);

    // Its triangles, made again when something changed.
    const CanvasMesh& GetMesh();
    void MarkChanged() { m_isOld = true; }

    // The size it would like to have when it may be that wide; 0, 0 for no wish.
    virtual Vector2 GetPreferredSize(float /*widthLimit*/) { return {0, 0}; }
    // Whether a point of its own space is on it.
    virtual bool Contains(Vector2 point) const;

protected:
    // Adds the triangles that show it, in the space of its rectangle. Colours are its own; canvas groups are applied later.
    virtual void Build(CanvasMesh& /*mesh*/) {}

private:
    friend class CanvasRenderer;
    Colour m_colour;
    Colour m_tint;
    Asset<Material> m_material;
    bool m_takesPointer = true;
    bool m_isOld = true;
    Rect m_builtRect;
    CanvasMesh m_mesh;
    // Made when it is drawn, and when it masks others.
    std::unique_ptr<BatchItem> m_batchItem;
    std::unique_ptr<BatchItem> m_maskItem;
};

} // namespace engine
