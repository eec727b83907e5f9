// Reads models on other threads, so that the scene which is made of them comes sooner.
#pragma once
#include "engine/core/Component.h"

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

    // What has come of that file, once; its materials are still to be found. None when nobody has begun to read it.
    static std::unique_ptr<Model> Take(std::string_view name);

private:
    std::vector<std::string> m_models; // as assets name them: "characters/woman"
};

} // namespace engine
