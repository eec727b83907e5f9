/*
 * Turns JSON text into a live scene or a template; text that can't be parsed fails the calling
 * test.
 */
#include "support/SceneText.h"

#include "engine/data/SceneReader.h"

#include <gtest/gtest.h>

namespace test {

engine::Scene& LoadSceneText(std::string_view text, std::string name) {
    engine::Json json;
    std::string error;
    EXPECT_TRUE(engine::Json::Parse(text, json, error)) << error;
    engine::Scene& scene = engine::Scene::Create(name);
    engine::SceneReader(name, scene).ReadObjects(json);
    // Links wait until all objects are read, as one may point to another further down, and are set
    // before anything is activated.
    engine::FillSceneLinks(scene);
    engine::Scene::SetActive(scene);
    scene.Activate();
    return scene;
}

engine::Asset<engine::Template> MakeTemplate(std::string name, std::string text) {
    auto made = std::make_shared<engine::Template>(name, name, std::move(text));
    return engine::Asset<engine::Template>(std::move(made), name);
}

} // namespace test
