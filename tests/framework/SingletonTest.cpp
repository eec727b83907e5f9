/*
 * Checks two kinds of single components. A Singleton is created by the first call of Instance, on
 * a root object that all share and that outlives scenes. A SceneSingleton is not created by
 * asking: it has to be added to an object, and the first one stays in charge until it is
 * destroyed.
 */
#include "framework/Singleton.h"
#include "engine/core/Scene.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::SceneObject;

namespace {

class Keeper final : public game::Singleton<Keeper> {
public:
    static void Describe(engine::Describer<Keeper>& type) { type.Base<Component>(); }
};
class Other final : public game::Singleton<Other> {
public:
    static void Describe(engine::Describer<Other>& type) { type.Base<Component>(); }
};
class Manager : public game::SceneSingleton<Manager> {
public:
    static void Describe(engine::Describer<Manager>& type) { type.Base<Component>(); }
};

class Singletons : public test::Game {};

TEST_F(Singletons, AreMadeOnDemandAndOutliveScenes) {
    Keeper* keeper = Keeper::Instance();
    ASSERT_TRUE(keeper);
    EXPECT_EQ(keeper->GetName(), "__SingletonRoot");
    engine::Scene::GetActive().Unload();
    EXPECT_EQ(Keeper::Instance(), keeper);
    EXPECT_EQ(&Other::Instance()->GetObject(), &keeper->GetObject());

    engine::Application::Quit();
    // After Quit an existing instance is still returned, but once it is destroyed Instance gives
    // null and makes no new one.
    EXPECT_EQ(Keeper::Instance(), keeper);
    engine::DestroyNow(&keeper->GetObject());
    EXPECT_EQ(Keeper::Instance(), nullptr);
}

TEST_F(Singletons, OfScenesKeepTheFirst) {
    EXPECT_EQ(Manager::Instance(), nullptr);
    auto& first = SceneObject::Create("a").AddComponent<Manager>();
    // A Ref turns null when its component is destroyed, so it can tell that the second one was
    // removed within the frames run below.
    const engine::Ref<Manager> second = &SceneObject::Create("b").AddComponent<Manager>();
    RunFrames();
    EXPECT_FALSE(second);
    EXPECT_EQ(Manager::Instance(), &first);
    // No frame runs after this, so Instance must stop returning the first at once.
    engine::Destroy(&first.GetObject());
    EXPECT_EQ(Manager::Instance(), nullptr);
    auto& third = SceneObject::Create("c").AddComponent<Manager>();
    EXPECT_EQ(Manager::Instance(), &third);
}

} // namespace
