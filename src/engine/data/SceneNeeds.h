// What a scene is made of besides its own text: other threads read it before its objects are made.
#pragma once
#include "engine/core/Routine.h"
#include "engine/data/Json.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace engine {

// Any thread may look for it.
struct SceneNeeds {
    SceneNeeds() = default;
    explicit SceneNeeds(const Json& scene) { Collect(scene); }

    std::set<std::string> models;          // the names of models and meshes
    std::map<std::string, Json> templates; // the text of each, also of those within others

private:
    void Collect(const Json& json);
    void AddTemplate(const std::string& name);
};

// Whoever reads a template finds its text here for as long as this exists.
class OfferedTemplates {
public:
    explicit OfferedTemplates(std::map<std::string, Json>& templates);
    ~OfferedTemplates();
    OfferedTemplates(const OfferedTemplates&) = delete;
    OfferedTemplates& operator=(const OfferedTemplates&) = delete;

    static std::optional<Json> Take(const std::string& name);
};

// Begins to read the model behind such a name. None when there is nothing to read.
using ModelReader = std::shared_ptr<const AsyncOperation> (*)(std::string_view name);
void SetModelReader(ModelReader reader);
std::shared_ptr<const AsyncOperation> BeginToReadModel(std::string_view name);

} // namespace engine
