/*
 * Keeps the text of a template and makes its hidden original from it at the first need. The
 * original lies in the scene of templates, and Instantiate copies it. Templates within it are held
 * as parts, so they stay loaded as long as this one.
 */
#include "engine/data/Template.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "engine/data/Files.h"
#include "engine/data/SceneNeeds.h"
#include "engine/data/SceneReader.h"

namespace engine {

Template::Template(std::string name, std::string file, std::string text) :
    m_name(std::move(name)), m_file(std::move(file)), m_text(std::move(text)) {}

std::shared_ptr<void> Template::Load(std::string_view name) {
    const std::filesystem::path file = Folders::GetContent() / "templates" / (std::string(name) + ".json");
    std::optional<std::string> text = ReadFile(file);
    return text ? std::make_shared<Template>(std::string(name), file.string(), std::move(*text)) : nullptr;
}

Template::~Template() {
    DestroyNow(m_original.Get());
}

SceneObject* Template::GetOriginal() {
    if (m_isReading)
        return nullptr;
    if (!m_original)
        ReadOriginal();
    return m_original.Get();
}

void Template::ReadOriginal() {
    // A text that was already parsed ahead saves parsing m_text here.
    std::optional<Json> parsed = OfferedTemplates::Take(m_name);
    Json json;
    std::string error;
    SceneReader reader(m_file, Scene::GetTemplates());
    if (parsed)
        json = std::move(*parsed);
    else if (!Json::Parse(m_text, json, error))
        reader.Report(json, error);
    // A damaged file still gives an empty object, so that Instantiate has something to copy.
    if (!json.IsObject())
        json = Json::Object();
    if (!json.Find("name"))
        json.Set("name", m_name);
    // Placing itself, directly or through another template, leads back to GetOriginal, which gives
    // none while this is set and so ends the circle.
    m_isReading = true;
    m_original = reader.ReadObjects(json);
    m_parts = reader.TakeTemplates();
    m_isReading = false;
}

SceneObject& Template::Instantiate(SceneObject* parent) {
    return Clone(*GetOriginal(), parent);
}

SceneObject& Template::Instantiate(Vector3 position, Quaternion rotation, SceneObject* parent) {
    SceneObject& original = *GetOriginal();
    SceneObject& copy = CloneInactive(original, parent);
    copy.GetTransform().SetPosition(position);
    copy.GetTransform().SetRotation(rotation);
    // Only after the place is set, so that the copy comes to life where it belongs.
    copy.SetActive(original.IsActiveSelf());
    return copy;
}

} // namespace engine
