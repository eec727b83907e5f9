/*
 * Tests loading and unloading scenes over several frames, from small files in a folder of their
 * own. A test asks for a load, runs frames and looks at the states in between: a loading scene is
 * already listed, but its objects can't be found until it is live. The numbers of frames matter,
 * since activation, replacement and unloading happen in a frame and not in the call that asks for
 * them.
 */
#include "engine/data/SceneLoading.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Files.h"
#include "engine/data/SceneNeeds.h"
#include "support/TestGame.h"

#include <filesystem>
#include <gmock/gmock.h>

using engine::LoadMode;
using engine::Scene;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class SceneLoading : public test::Game {
protected:
    // The mistake in Broken is on its second line, which the last test looks for in the log.
    SceneLoading() {
        engine::Folders::SetContent(m_content);
        engine::WriteFile(m_content / "scenes/Control.json", R"([{"name": "Always"}])");
        engine::WriteFile(m_content / "scenes/Menu.json", R"([{"name": "Hub"}, {"name": "Off", "active": false}])");
        engine::WriteFile(m_content / "scenes/Broken.json", "[\n{]");
    }
    // The tests of one process share this path, so it is removed to keep files of one test, such
    // as its template, out of the next.
    ~SceneLoading() override {
        engine::Folders::SetContent("content");
        std::filesystem::remove_all(m_content);
    }
    static std::vector<std::string> GetScenes() {
        std::vector<std::string> names;
        for (const Scene* scene : Scene::GetAll())
            names.push_back(scene->GetName() + (scene->IsLive() ? "" : " (loading)"));
        return names;
    }

    std::filesystem::path m_content = std::filesystem::temp_directory_path() / ("scenes" + std::to_string(getpid()));
};

TEST_F(SceneLoading, ASceneComesToLifeWhenItIsAllowedTo) {
    engine::LoadScene("Control");
    const auto menu = engine::LoadScene("Menu");
    menu->AllowActivation(false);
    EXPECT_EQ(menu->GetProgress(), 0);
    // How many frames pass before the first progress is not fixed, so the loop waits for it, and
    // patience ends the wait if none comes.
    for (test::Patience patience; patience && menu->GetProgress() == 0;)
        RunFrames();
    // However many frames follow, a load that is held back stays at 0.9. The rest comes with
    // activation.
    RunFrames(5);
    EXPECT_THAT(GetScenes(), ElementsAre("Control", "Menu (loading)"));
    EXPECT_FLOAT_EQ(menu->GetProgress(), 0.9f);
    EXPECT_FALSE(menu->IsDone());
    EXPECT_EQ(engine::FindObjectByName("Hub"), nullptr);
    EXPECT_TRUE(engine::FindObjectByName("Always"));

    menu->AllowActivation(true);
    RunFrames(1);
    EXPECT_TRUE(menu->IsDone());
    EXPECT_EQ(menu->GetProgress(), 1);
    EXPECT_EQ(&engine::FindObjectByName("Hub")->GetScene(), menu->GetScene());

    const auto unload = engine::UnloadScene(*Scene::Find("Control"));
    // The call only asks for the unloading, the next frame carries it out.
    EXPECT_FALSE(unload->IsDone());
    RunFrames(1);
    EXPECT_TRUE(unload->IsDone());
    EXPECT_THAT(GetScenes(), ElementsAre("Menu"));
}

TEST_F(SceneLoading, ASingleSceneTakesThePlaceOfAllOthers) {
    engine::LoadScene("Control");
    engine::LoadScene("Menu");
    RunFrames(2);
    // The object comes from Control, which the single load removes, and has to outlive it.
    engine::KeepAcrossScenes(*engine::FindObjectByName("Always"));
    const auto again = engine::LoadScene("Menu", LoadMode::Single);
    RunFrames(1);
    // The old scenes stay live while the new one loads, so for a while two are called Menu. Both
    // old ones are gone once the new one is live.
    EXPECT_THAT(GetScenes(), ElementsAre("Control", "Menu", "Menu (loading)"));
    RunFrames(1);
    EXPECT_THAT(GetScenes(), ElementsAre("Menu"));
    EXPECT_EQ(&Scene::GetActive(), again->GetScene());
    EXPECT_TRUE(engine::FindObjectByName("Always"));
}

TEST_F(SceneLoading, KnowsTheModelsThatWillBeSeenAtOnce) {
    // The template contains itself and a model that is named only for later. The search has to end
    // all the same, list "shelf" once, leave out "later" and pass over the template that does not
    // exist.
    engine::WriteFile(
        m_content / "templates/Shelf.json",
        R"({"ModelObject": {"model": "shelf"}, "children": [{"ModelObject": {"whenShown": "later"}}, {"template": "Shelf"}]})");
    engine::Json scene;
    std::string error;
    ASSERT_TRUE(engine::Json::Parse(R"([{"children": [{"template": "Shelf"}, {"template": "Missing"}]}])", scene, error));
    EXPECT_THAT(engine::SceneNeeds(scene).models, ElementsAre("shelf"));
}

TEST_F(SceneLoading, WhatCantBeReadEndsTheLoadAndNothingElse) {
    const auto broken = engine::LoadScene("Broken");
    const auto missing = engine::LoadScene("Missing");
    RunFrames(2);
    EXPECT_TRUE(broken->IsDone());
    EXPECT_TRUE(missing->IsDone());
    EXPECT_EQ(missing->GetScene(), nullptr);
    EXPECT_THAT(GetScenes(), ElementsAre());
    // Text that can't be parsed gives two messages, one with the place of the mistake and one for
    // the load. A file that is not there gives only the second kind.
    EXPECT_THAT(TakeLog(), ElementsAre(HasSubstr("Broken.json:2: "), "error: The scene \"Broken\" can't be read",
                                       "error: The scene \"Missing\" can't be read"));
}

} // namespace
