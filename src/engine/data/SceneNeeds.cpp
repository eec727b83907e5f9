/*
 * Walks the parsed text of a scene for the names of its models and the texts of its templates,
 * then lends those texts through one global pointer to whoever reads a template.
 */
#include "engine/data/SceneNeeds.h"

#include "engine/data/Files.h"

namespace engine {

namespace {
ModelReader g_modelReader = nullptr;
std::map<std::string, Json>* g_templates = nullptr;
} // namespace

void SceneNeeds::Collect(const Json& json) {
    for (const Json& item : json.GetItems())
        Collect(item);
    for (const auto& [name, value] : json.GetMembers())
        if (name == "template")
            AddTemplate(value.GetText());
        else if ((name == "model" || name == "mesh") && value.IsText())
            models.insert(value.GetText());
        else
            Collect(value);
}

// Whoever reads it later tells what is wrong with it.
void SceneNeeds::AddTemplate(const std::string& name) {
    Json json;
    std::string error;
    if (templates.count(name) ||
        !Json::Parse(ReadFile(Folders::GetContent() / "templates" / (name + ".json")).value_or(""), json, error))
        return;
    // Entered before its own parts are searched, so a template that contains itself ends at the
    // count above. References into a map stay valid while the recursion adds more.
    Collect(templates[name] = std::move(json));
}

OfferedTemplates::OfferedTemplates(std::map<std::string, Json>& templates) {
    g_templates = &templates;
}
OfferedTemplates::~OfferedTemplates() {
    g_templates = nullptr;
}

std::optional<Json> OfferedTemplates::Take(const std::string& name) {
    // The text leaves the map, so a second call for the same name gives none.
    const auto node = g_templates ? g_templates->extract(name) : std::map<std::string, Json>::node_type();
    return node ? std::optional(std::move(node.mapped())) : std::nullopt;
}

void SetModelReader(ModelReader reader) {
    g_modelReader = reader;
}
std::shared_ptr<const AsyncOperation> BeginToReadModel(std::string_view name) {
    return g_modelReader ? g_modelReader(name) : nullptr;
}

} // namespace engine
