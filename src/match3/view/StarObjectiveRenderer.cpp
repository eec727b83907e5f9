/*
 * Builds one row of goals with its stars. The first star is m_star itself and further ones are
 * clones of it, so showing, hiding and colouring go over both. Enabling the row paints the stars
 * in the incomplete colour, and Achieved changes them to the complete one.
 */
#include "match3/view/StarObjectiveRenderer.h"

#include "engine/canvas/Image.h"
#include "engine/data/Clone.h"
#include "match3/view/ObjectiveRenderer.h"

namespace game {

void StarObjectiveRenderer::Describe(engine::Describer<StarObjectiveRenderer>& type) {
    type.Base<Component>()
        .Field<&StarObjectiveRenderer::m_star>("m_star")
        .Field<&StarObjectiveRenderer::m_objectivesPanel>("m_objectivesPanel")
        .Field<&StarObjectiveRenderer::m_referenceObjectiveRenderer>("m_referenceObjectiveRenderer")
        .Field<&StarObjectiveRenderer::m_incompleteStarColour>("m_incompleteStarColour")
        .Field<&StarObjectiveRenderer::m_completeStarColour>("m_completeStarColour")
        .Field<&StarObjectiveRenderer::m_completeEvent>("m_completeEvent");
}

ObjectiveRenderer& StarObjectiveRenderer::AddObjective() {
    // Without a panel the goals are placed directly under this object.
    engine::SceneObject* const parent = m_objectivesPanel ? m_objectivesPanel.Get() : &GetObject();
    return m_referenceObjectiveRenderer->InstantiateAs<ObjectiveRenderer>(parent);
}

void StarObjectiveRenderer::SetNoofStars(int count) {
    if (!m_star)
        return;
    // The original counts as one: 3 stars need 2 clones, while 0 or 1 need none. A repeated call
    // destroys or adds only the difference.
    const size_t clones = size_t(std::max(count, 1) - 1);
    for (; m_starClones.size() > clones; m_starClones.pop_back())
        engine::Destroy(&m_starClones.back()->GetObject());
    while (m_starClones.size() < clones)
        m_starClones.push_back(&engine::Clone(*m_star, m_star->GetObject().GetParent()));
}

void StarObjectiveRenderer::ShowStarImage(bool show) {
    if (m_star)
        m_star->GetObject().SetActive(show);
    // Reaches only clones that exist by now, so the number of stars is set first.
    for (const auto& star : m_starClones)
        star->GetObject().SetActive(show);
}

void StarObjectiveRenderer::SetStarColour(const engine::Colour& colour) {
    if (m_star)
        m_star->SetColour(colour);
    for (const auto& star : m_starClones)
        star->SetColour(colour);
}

void StarObjectiveRenderer::Achieved() {
    SetStarColour(m_completeStarColour);
    m_completeEvent.Raise();
}

} // namespace game
