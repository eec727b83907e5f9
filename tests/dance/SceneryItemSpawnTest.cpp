/*
 * Checks the timing of a scenery spawn: the sparks show at once, the item appears after the delay
 * and then grows to its full scale. Time is driven by frames of 0.1 seconds, so the state can be
 * read between the steps.
 */
#include "dance/SceneryItemSpawn.h"
#include "engine/EngineTypes.h"
#include "engine/core/Transform.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

namespace {

using SceneryItemSpawn = test::Game;

TEST_F(SceneryItemSpawn, TheItemGrowsOnceTheSparksHaveBegun) {
    engine::RegisterEngineTypes();
    engine::RegisterTypes<game::SceneryItemSpawn>();
    test::LoadSceneText(
        R"([{"name": "Spawn", "transform": {}, "SceneryItemSpawn": {"m_sceneryItem": "Lamp", "m_particleSystem": "Sparks",
            "m_spawnDelay": 0.5, "m_spawnDuration": 1, "m_spawnAnimScaleY": [[0, 0], [1, 2]]},
        "children": [{"name": "Lamp", "transform": {}}, {"name": "Sparks", "transform": {}}]}])");
    engine::SceneObject& spawn = *engine::FindObjectByName("Spawn");
    const engine::SceneObject& lamp = *spawn.FindChild("Lamp");
    const engine::SceneObject& sparks = *spawn.FindChild("Sparks");
    RunFrames();
    EXPECT_FALSE(lamp.IsActiveSelf() || sparks.IsActiveSelf());

    spawn.GetComponent<game::SceneryItemSpawn>()->SpawnScenery();
    // 0.4 seconds in, still short of the 0.5 delay.
    RunFrames(4, 0.1);
    EXPECT_TRUE(sparks.IsActiveSelf());
    EXPECT_FALSE(lamp.IsActiveSelf());
    // One second in, half of the growth is done: x, without a curve of its own, is at 0.5, and y
    // is halfway to 2.
    RunFrames(6, 0.1);
    EXPECT_TRUE(lamp.IsActiveSelf());
    EXPECT_NEAR(lamp.GetTransform().GetLocalScale().x, 0.5f, 0.01f);
    EXPECT_NEAR(lamp.GetTransform().GetLocalScale().y, 1, 0.02f);
    // Two seconds in, past the end at 1.5.
    RunFrames(10, 0.1);
    EXPECT_NEAR(lamp.GetTransform().GetLocalScale().y, 2, 0.01f);
}

} // namespace
