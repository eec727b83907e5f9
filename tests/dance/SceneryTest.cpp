#include "dance/DanceTypes.h"
#include "dance/UpgradableScenerySet.h"
#include "engine/EngineTypes.h"
#include "engine/animation/ParticleRenderer.h"
#include "engine/core/Transform.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

#include <glm/geometric.hpp>

using engine::Vector3;

namespace {

using Scenery = test::Game;

// Small plates, two metres from each other.
TEST_F(Scenery, SparksLieOnTheOldPieceAndThenOnTheNewOne) {
    engine::RegisterEngineTypes();
    game::RegisterDanceTypes();
    test::LoadSceneText(R"([
        {"name": "Eye", "transform": {"position": [0, 0, 5], "rotation": [0, 180, 0]}, "Camera": {}},
        {"name": "Place", "transform": {}, "EnvironmentEffectSpawner": {"m_effect": "SceneryEffect"}, "children": [
            {"name": "Lamp", "UpgradableScenerySet": {"m_taskID": "Lamp", "m_items": [
                {"m_taskChoiceID": "Old", "m_objectInScene": "Old"}, {"m_taskChoiceID": "New", "m_objectInScene": "New"}]}, "children": [
                {"name": "Old", "transform": {"position": [-1, 0, 0]}, "MeshRenderer": {}},
                {"name": "New", "active": false, "transform": {"position": [1, 0, 0]}, "MeshRenderer": {}}]}]}])");
    const auto plate = std::make_shared<engine::Mesh>();
    plate->positions = {{-0.1f, -0.1f, 0}, {0.1f, -0.1f, 0}, {0, 0.1f, 0}};
    plate->parts = {{0, 1, 2}};
    plate->MarkChanged();
    for (const char* name : {"Old", "New"})
        engine::FindObjectByName("Lamp")->FindChild(name)->GetComponent<engine::MeshRenderer>()->SetMesh(engine::Asset(plate));
    RunFrames();
    game::UpgradableScenerySet::SwitchToItem("Lamp", "New", false, {}, {});
    const auto expectSparksNear = [](Vector3 place) {
        int sparks = 0;
        for (auto* const renderer :
             engine::FindObjectByName("SceneryEffect")->GetComponentsInChildren<engine::ParticleRenderer>())
            for (const Vector3& corner : renderer->GetMesh()->positions) {
                EXPECT_LT(glm::distance(corner, place), 0.9f);
                ++sparks;
            }
        EXPECT_GT(sparks, 4);
    };
    RunSeconds(0.9);
    expectSparksNear({-1, 0, 0});
    RunSeconds(1.5);
    expectSparksNear({1, 0, 0});
    RunSeconds(3);
    EXPECT_EQ(game::UpgradableScenerySet::GetSet("Lamp")->CurrentChoice(), "New");
}

} // namespace
