/*
 * Finds or makes the object that carries the singletons.
 */
#include "framework/Singleton.h"

#include "engine/core/Scene.h"

namespace game::detail {

engine::SceneObject& GetSingletonRoot() {
    constexpr std::string_view name = "__SingletonRoot";
    // Looked up by name, so later calls get the same object.
    if (engine::SceneObject* root = engine::FindObjectByName(name))
        return *root;
    engine::SceneObject& root = engine::SceneObject::Create(std::string(name));
    engine::KeepAcrossScenes(root);
    return root;
}

} // namespace game::detail
