// Reads models on other threads, so that the scene which is made of them comes sooner.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Routine.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Model;

// In a scene that is there before: begins with the files that it lists.
class ModelsAhead final : public Component {
public:
    static void Describe(Describer<ModelsAhead>& type);
    void WhenCreated() override;

    // Begins with the file behind the name of a model, or of one of its meshes. None when there is no such, or no need to. What
    // nobody takes is gone with the last handle.
    static std::shared_ptr<const AsyncOperation> Begin(std::string_view name);
    // What has come of that file, once; its materials are still to be found. None when nobody has begun to read it.
    static std::unique_ptr<Model> Take(std::string_view name);

private:
    std::vector<std::string> m_models; // as assets name them: "characters/woman"
};

} // namespace engine
