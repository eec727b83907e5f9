/*
 * Shows points over a tile with labels that are used again. CreateFloatyScore takes a label from
 * the pool, finds a place for it and sets it up; the label's routine hides it after its lifetime
 * and hands it back through the delegate. A label is therefore either active or waiting in
 * m_floatyScorePool, and the search for a place relies on that.
 */
#include "match3/view/FloatyScorePool.h"

#include "engine/core/Transform.h"
#include "engine/text/Text.h"
#include "match3/rules/BoardProperties.h"
#include "match3/view/TileRenderer.h"

#include <glm/geometric.hpp>

namespace game {

void FloatyScoreLabel::Describe(engine::Describer<FloatyScoreLabel>& type) {
    type.Base<Component>()
        .Field<&FloatyScoreLabel::m_numberText>("m_numberText")
        .Field<&FloatyScoreLabel::m_lifetime>("m_lifetime");
}

void FloatyScoreLabel::Setup(int points, const TileRenderer& renderer, engine::Delegate<FloatyScoreLabel&> onComplete) {
    const TileProperties& kind = renderer.GetProperties();
    if (m_numberText) { // the tile waits for the end of this call
        m_numberText->SetText(std::to_string(points));
        // Kinds that come in several colours take the board's colour for this tile, the others a
        // colour fixed for the kind.
        m_numberText->SetColour(kind.HasProperty(TileProperty::Coloured)
                                    ? BoardProperties::BoardLifeParameters.GetTileColour(renderer.GetTileColour())
                                    : kind.m_floatyScoreColour);
    }
    GetObject().SetActive(true);
    StartRoutine(Run(std::move(onComplete)));
}

engine::Routine FloatyScoreLabel::Run(engine::Delegate<FloatyScoreLabel&> onComplete) {
    co_yield engine::Seconds(m_lifetime);
    // The label is hidden before it is handed back, because the pool expects inactive labels and
    // FindFreePlace counts active ones as taken.
    GetObject().SetActive(false);
    onComplete(*this);
}

void FloatyScorePool::Describe(engine::Describer<FloatyScorePool>& type) {
    type.Base<Component>()
        .Field<&FloatyScorePool::m_reference>("m_reference")
        .Field<&FloatyScorePool::m_inactiveParent>("m_inactiveParent")
        .Field<&FloatyScorePool::m_poolStartSize>("m_poolStartSize");
}

FloatyScoreLabel* FloatyScorePool::CreateFloatyScore(const TileRenderer& renderer, int points, engine::Vector3 position) {
    if (m_floatyScorePool.empty())
        MakeLabels();
    // Still empty means that the template or the parent is not set, so no points are shown.
    if (m_floatyScorePool.empty())
        return nullptr;
    FloatyScoreLabel* const label = m_floatyScorePool.back().Get();
    m_floatyScorePool.pop_back();
    // The place is sought before Setup activates the label, which would otherwise count as an
    // obstacle itself, at the spot of its last use.
    const engine::Vector3 place = FindFreePlace(position);
    label->Setup(points, renderer, engine::Bind<&FloatyScorePool::ReturnFloatyToPool>(this));
    label->GetTransform().SetLocalPosition(place);
    return label;
}

// New points stand above those that the same tile still shows.
engine::Vector3 FloatyScorePool::FindFreePlace(engine::Vector3 position) const {
    constexpr float kLineHeight = 72;
    // Labels are compared by local position, so the point is first brought into the space of their
    // parent.
    engine::Vector3 place = m_inactiveParent->GetTransform().InverseTransformPoint(position);
    const auto isTaken = [&](const engine::SceneObject* label) {
        return label->IsActiveSelf() && glm::distance(label->GetTransform().GetLocalPosition(), place) < kLineHeight / 2;
    };
    // Each step up tests all labels again. With active labels at heights 0 and 72, a new one meant
    // for 0 moves to 72 and then to 144.
    while (std::ranges::any_of(m_inactiveParent->GetChildren(), isTaken))
        place.y += kLineHeight;
    return place;
}

void FloatyScorePool::MakeLabels() {
    // This runs whenever the pool is empty, so it also grows the pool: with a size of 50, the 51st
    // label shown at once brings 50 more. A size of 0 still makes one label.
    for (int i = 0; m_reference && m_inactiveParent && i < std::max(m_poolStartSize, 1); ++i) {
        auto& label = m_reference->InstantiateAs<FloatyScoreLabel>(m_inactiveParent.Get());
        label.GetObject().SetActive(false);
        m_floatyScorePool.push_back(&label);
    }
}

} // namespace game
