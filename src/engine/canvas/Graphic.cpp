/*
 * Keeps a graphic's mesh and has it built again only when it is asked for after a change or with
 * another rectangle. The colour is part of the mesh, so setting it marks the mesh as old; material
 * and tint are not and leave it alone.
 */
#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/core/RectTransform.h"
#include "engine/display/Batcher.h"

namespace engine {

Graphic::Graphic() = default;
// Here rather than in the header, where BatchItem is only declared and unique_ptr could not delete
// it.
Graphic::~Graphic() = default;

void Graphic::Describe(Describer<Graphic>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Property<&Graphic::GetColour, &Graphic::SetColour>("colour")
        .Property<&Graphic::GetMaterial, &Graphic::SetMaterial>("material")
        .Property<&Graphic::TakesPointer, &Graphic::SetTakesPointer>("takesPointer")
        .Action("SetAlpha", &Graphic::SetAlpha);
}

void Graphic::SetColour(const Colour& colour) {
    if (m_colour == colour)
        return;
    m_colour = colour;
    MarkChanged();
}

void Graphic::SetMaterial(Asset<Material> material) {
    m_material = std::move(material);
}

void Graphic::SetTakesPointer(bool takes) {
    if (m_takesPointer == takes)
        return;
    m_takesPointer = takes;
    Canvas::MarkChanged();
}

const CanvasMesh& Graphic::GetMesh() {
    const Rect rect = GetRect().GetRect();
    if (m_isOld || !(m_builtRect == rect)) {
        // Cleared before Build, so that a change marked during it leads to another build.
        m_isOld = false;
        m_builtRect = rect;
        m_mesh.Clear();
        Build(m_mesh);
    }
    return m_mesh;
}

bool Graphic::Contains(Vector2 point) const {
    return GetRect().GetRect().Contains(point);
}

} // namespace engine
