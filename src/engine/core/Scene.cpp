/*
 * Keeps the one shared list of scenes and decides which of them takes new objects. Create adds to
 * the list, while the persistent and the template scene are made on first request and stay out of
 * it, so GetAll and Find don't see them. A scene from Create isn't live until Activate, and Unload
 * empties it and clears it from the shared state before handing it to World.
 */
#include "engine/core/Scene.h"

#include "engine/core/SceneObject.h"
#include "engine/core/World.h"

#include <algorithm>

namespace engine {

namespace {
struct State {
    std::vector<Scene*> scenes;
    Scene* active = nullptr;
    Scene* persistent = nullptr;
    Scene* templates = nullptr;
};
State& TheState() {
    static auto* state = new State;
    return *state;
}
} // namespace

Scene& Scene::Create(std::string name) {
    auto* scene = new Scene(std::move(name));
    TheState().scenes.push_back(scene);
    return *scene;
}

Scene& Scene::GetActive() {
    State& state = TheState();
    if (state.active)
        return *state.active;
    // Searched from the back, so the live scene created last wins; with none, a live "Start" is
    // made.
    const auto latest =
        std::find_if(state.scenes.rbegin(), state.scenes.rend(), [](const Scene* scene) { return scene->m_isLive; });
    if (latest != state.scenes.rend())
        return *(state.active = *latest);
    state.active = &Create("Start");
    state.active->m_isLive = true;
    return *state.active;
}

void Scene::SetActive(Scene& scene) {
    TheState().active = &scene;
}

Scene& Scene::GetPersistent() {
    State& state = TheState();
    if (!state.persistent) {
        state.persistent = new Scene("Persistent");
        state.persistent->m_isLive = true;
    }
    return *state.persistent;
}

Scene& Scene::GetTemplates() {
    State& state = TheState();
    if (!state.templates)
        state.templates = new Scene("Templates");
    return *state.templates;
}

std::span<Scene* const> Scene::GetAll() {
    return TheState().scenes;
}

Scene* Scene::Find(std::string_view name) {
    const std::vector<Scene*>& scenes = TheState().scenes;
    const auto found = std::find_if(scenes.rbegin(), scenes.rend(), [&](const Scene* scene) { return scene->m_name == name; });
    return found == scenes.rend() ? nullptr : *found;
}

void Scene::Activate() {
    m_isLive = true;
    // A copy, as calls made during the refresh may change m_roots.
    World::RefreshActivity(std::vector(m_roots));
}

void Scene::Unload() {
    if (!Exists())
        return;
    // The loop counts on each call taking its object out of m_roots, so the front is read anew.
    while (!m_roots.empty())
        World::DestroyAtOnce(*m_roots.front());
    State& state = TheState();
    std::erase(state.scenes, this);
    // With this cleared, the next GetActive picks another live scene or makes one.
    if (state.active == this)
        state.active = nullptr;
    if (state.persistent == this)
        state.persistent = nullptr;
    if (state.templates == this)
        state.templates = nullptr;
    ForgetReferences();
    World::FreeLater(*this);
}

void KeepAcrossScenes(SceneObject& object) {
    SceneObject* root = &object;
    while (root->GetParent())
        root = root->GetParent();
    // MoveToScene takes only objects without a parent, so the whole tree moves from its root.
    root->MoveToScene(Scene::GetPersistent());
}

} // namespace engine
