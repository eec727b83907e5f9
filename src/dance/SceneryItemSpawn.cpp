/*
 * SpawnScenery starts the sparks, hides the item and resets a timer; EachFrame runs the timer
 * through the delay and then scales the item by two curves until the duration is over.
 */
#include "dance/SceneryItemSpawn.h"

#include "engine/canvas/Input.h"
#include "engine/core/Clock.h"
#include "engine/core/Transform.h"
#include "framework/GeneralHelpers.h"

namespace game {

void SceneryItemSpawn::Describe(engine::Describer<SceneryItemSpawn>& type) {
    type.Base<Component>()
        .Field<&SceneryItemSpawn::m_sceneryItem>("m_sceneryItem")
        .Field<&SceneryItemSpawn::m_particleSystem>("m_particleSystem")
        .Field<&SceneryItemSpawn::m_spawnDuration>("m_spawnDuration")
        .Field<&SceneryItemSpawn::m_spawnDelay>("m_spawnDelay")
        .Field<&SceneryItemSpawn::m_spawnAnimScaleY>("m_spawnAnimScaleY")
        .Field<&SceneryItemSpawn::m_spawnAnimScaleXZ>("m_spawnAnimScaleXZ")
        .Action("SpawnScenery", &SceneryItemSpawn::SpawnScenery);
}

void SceneryItemSpawn::WhenStarted() {
    GeneralHelpers::Enable(m_particleSystem.Get(), false);
    GeneralHelpers::EnableObject(m_sceneryItem.Get(), false);
}

void SceneryItemSpawn::SpawnScenery() {
    m_timer = 0;
    m_isSpawning = true;
    // Off and on again, so that sparks still running from an earlier call begin anew.
    GeneralHelpers::Enable(m_particleSystem.Get(), false);
    GeneralHelpers::Enable(m_particleSystem.Get(), true);
    GeneralHelpers::EnableObject(m_sceneryItem.Get(), false);
}

void SceneryItemSpawn::EachFrame() {
    if (engine::Input::WasKeyPressed(engine::KeyOf('N')))
        SpawnScenery();
    if (!m_isSpawning)
        return;
    m_timer += engine::Clock::GetDeltaTime();
    // Worked out before the item is scaled, so the frame that passes the end still sets a last
    // scale. With a delay of 0.5 and a duration of 1, a timer of 1.52 gives a progress of 1.02.
    m_isSpawning = m_timer <= m_spawnDelay + m_spawnDuration;
    if (m_timer <= m_spawnDelay || !m_sceneryItem)
        return;
    // A duration of 0 would divide by zero; it counts as finished.
    const float progress = m_spawnDuration > 0 ? (m_timer - m_spawnDelay) / m_spawnDuration : 1;
    const float width = m_spawnAnimScaleXZ.Evaluate(progress, 1);
    m_sceneryItem->SetLocalScale({width, m_spawnAnimScaleY.Evaluate(progress, 1), width});
    // Shown after it has its scale, or it would flash up at its old size.
    m_sceneryItem->GetObject().SetActive(true);
}

} // namespace game
