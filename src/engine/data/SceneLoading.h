// Scene files that come and go while the game runs. A routine can wait for each of these operations.
#pragma once
#include "engine/core/Routine.h"
#include "engine/data/Template.h"

#include <string_view>

namespace engine {

class Scene;

enum class LoadMode {
    Additive,
    Single, // every other scene is unloaded just before this one is activated
};

// Its progress stays at 0.9 while nothing but the activation is left.
class SceneLoad : public AsyncOperation {
public:
    // Activation is allowed unless this says otherwise.
    virtual void AllowActivation(bool allowed) = 0;
    // The scene, also before its activation; none when it could not be read.
    virtual Scene* GetScene() const = 0;
    // What its objects were copied from. Whoever holds these saves the next scene of that kind most of its work.
    virtual std::vector<Asset<Template>> TakeTemplates() = 0;
};

// Reads content/scenes/NAME.json. The objects are made in the next frame and come to life in the one after it, or when they may.
std::shared_ptr<SceneLoad> LoadScene(std::string_view name, LoadMode mode = LoadMode::Additive);
// Destroys the scene at the beginning of the next frame.
std::shared_ptr<const AsyncOperation> UnloadScene(Scene& scene);

} // namespace engine
