/*
 * Builds objects from parsed text in two passes. The first makes the objects, copies templates,
 * applies their overrides and adds components, but puts most components' members on a list; the
 * second reads these members, when paths can already find every object. Paths into other scenes
 * are also kept as links in a table that outlives the reader. FillSceneLinks reads such members
 * again when their scene is there, and CopySceneLinks hands them on to a copied component. The
 * parsed text must stay in place until ReadObjects returns, as the list points into it.
 */
#include "engine/data/SceneReader.h"

#include "engine/core/RectTransform.h"
#include "engine/core/Scene.h"
#include "engine/data/Clone.h"
#include "engine/data/ScenePlace.h"

#include <fmt/format.h>
#include <unordered_map>

namespace engine {

namespace {

bool IsComponentName(std::string_view name) {
    return !name.empty() && name[0] >= 'A' && name[0] <= 'Z';
}

// Named after its first component where the file gives no name.
std::string GetObjectName(const Json& json) {
    if (const Json* name = json.Find("name"))
        return name->GetText();
    // An object whose first component is "Image" is called "Image".
    for (const auto& [name, value] : json.GetMembers())
        if (IsComponentName(name))
            return name;
    return "Object";
}

// The component of exactly that type, counted from 0.
Component* FindNth(const SceneObject& object, const Type& type, size_t index) {
    // The index only counts down at components of the type, as the right side of && is skipped for
    // others. A derived type does not count.
    for (Component* component : object.GetComponents())
        if (&component->GetType() == &type && index-- == 0)
            return component;
    return nullptr;
}

// A member that points into another scene.
struct SceneLink {
    std::string scene;
    Ref<Component> component;
    const Field* field;
    std::shared_ptr<const Json> value; // may be long, and has many copies
    std::string file;
};
// By the id of the component that holds the member, so that CopySceneLinks finds all links of one
// component. The table is never destroyed and can still be used while the program ends.
std::unordered_multimap<ObjectId, SceneLink>& Links() {
    static auto* links = new std::unordered_multimap<ObjectId, SceneLink>;
    return *links;
}

// What a template or a model has brought lies on its layer too.
void SetLayerOfBranch(SceneObject& object, int layer) {
    object.SetLayer(layer);
    for (SceneObject* const child : object.GetChildren())
        SetLayerOfBranch(*child, layer);
}

} // namespace

SceneObject* SceneReader::ReadObjects(const Json& json) {
    SceneObject* first = nullptr;
    // A template is often read in the midst of a scene that places it. It leaves the mark on that
    // scene, so that its paths into it wait as links instead of being searched among half of the
    // objects.
    const Scene* outer = std::exchange(ms_unfinished, &m_scene == &Scene::GetTemplates() ? ms_unfinished : &m_scene);
    for (const Json& item : json.GetList()) {
        SceneObject* object = MakeObject(item, nullptr);
        first = first ? first : object;
    }
    ms_unfinished = outer;
    // The list is taken out of the member before the loop, so it is empty for another call. Only
    // now do the paths have all objects before them, also those further down in the file.
    for (const Unread& unread : std::exchange(m_unread, {})) {
        m_component = unread.component;
        m_object = &unread.component->GetObject();
        ReadFields(*unread.members, m_component, m_component->GetType());
    }
    return first;
}

bool SceneReader::IsObject(const Json& json) {
    if (!json.IsObject())
        Report(json, "an object stands in braces");
    return json.IsObject();
}

SceneObject* SceneReader::MakeObject(const Json& json, SceneObject* parent) {
    if (!IsObject(json))
        return nullptr;
    const Json* name = json.Find("template");
    // When the template can't be placed, an empty object takes its stead, so the other members and
    // the children are still read.
    SceneObject* object = name ? PlaceTemplate(*name, parent) : nullptr;
    if (!object)
        object = &MakeEmpty(json, parent);
    ReadMembers(json, *object);
    return object;
}

SceneObject& SceneReader::MakeEmpty(const Json& json, SceneObject* parent) {
    // Without either member, an object follows its parent: a rect below a rect, a plain transform
    // below a plain one. At the top it gets a rect.
    const bool withRect = json.Find("rect") || (!json.Find("transform") && (!parent || parent->FindRect()));
    SceneObject& object = parent ? SceneObject::CreateInactive(GetObjectName(json), parent, withRect)
                                 : SceneObject::CreateInactive(GetObjectName(json), m_scene, withRect);
    // Active unless the file says otherwise: "active": false is read after this.
    object.SetActive(true);
    return object;
}

SceneObject* SceneReader::PlaceTemplate(const Json& name, SceneObject* parent) {
    const auto asset = Asset<Template>::Find(name.GetText());
    if (!asset) {
        Report(name, fmt::format("there is no template \"{}\"", name.GetText()));
        return nullptr;
    }
    SceneObject* original = asset->GetOriginal();
    // GetOriginal gives none while that template is still being read, which means that the path of
    // templates has come back to it.
    if (!original) {
        Report(name, fmt::format("the template \"{}\" contains itself", name.GetText()));
        return nullptr;
    }
    // Held until TakeTemplates is called, so the template is not unloaded while its copies are
    // being made.
    m_templates.push_back(asset);
    SceneObject& object = parent ? CloneInactive(*original, parent) : CloneInactive(*original, m_scene);
    object.SetActive(original->IsActiveSelf());
    return &object;
}

void SceneReader::ReadMembers(const Json& json, SceneObject& object) {
    for (const auto& [name, value] : json.GetMembers()) {
        if (IsComponentName(name))
            ReadComponents(name, value, object);
        else
            ReadOwnMember(name, value, object);
    }
}

void SceneReader::ReadOwnMember(std::string_view name, const Json& json, SceneObject& object) {
    // MakeObject has dealt with it already; without this it would be reported as an unknown
    // member.
    if (name == "template")
        return;
    if (name == "name")
        return SetIfRead(json, object, &SceneObject::SetName);
    if (name == "tag")
        return SetIfRead(json, object, &SceneObject::SetTag);
    if (name == "active")
        return SetIfRead(json, object, &SceneObject::SetActive);
    if (name == "rect" || name == "transform")
        return ReadPlace(json, object, name == "rect");
    if (name == "at")
        return ReadOverrides(json, object);
    if (name == "children") {
        // These are added to the children that a template has brought.
        for (const Json& child : json.GetList())
            MakeObject(child, &object);
        return;
    }
    // Anything outside 0 to 31 falls through to the message below: 31 is set, 32 is reported.
    if (name == "layer" && json.GetInteger(-1) >= 0 && json.GetInteger() < 32)
        return SetLayerOfBranch(object, int(json.GetInteger()));
    Report(json, name == "layer" ? "a layer is a number from 0 to 31" : fmt::format("an object has no member \"{}\"", name));
}

void SceneReader::ReadPlace(const Json& json, SceneObject& object, bool asRect) {
    RectTransform* rect = object.FindRect();
    if (!json.IsText() && !json.IsObject())
        return Report(json, "a place stands in braces, or is the name of an anchor");
    // An object with a rect may use "transform" as well; the reverse is reported.
    if (!asRect)
        ReadTransform(*this, json, object.GetTransform());
    else if (rect)
        ReadRect(*this, json, *rect);
    else
        Report(json, fmt::format("\"{}\" has a transform, no rect", object.GetName()));
}

void SceneReader::ReadComponents(std::string_view name, const Json& json, SceneObject& object) {
    const Type* type = FindType(name);
    // A Transform is no component to add here: it is made together with its object and read by
    // ReadPlace.
    if (!type || type->IsAbstract() || !type->IsA(TypeOf<Component>()) || type->IsA(TypeOf<Transform>()))
        return Report(json, fmt::format("there is no component \"{}\"", name));
    if (type->NeedsRect() && !object.FindRect())
        return Report(json, fmt::format("{} needs an object with a rect", name));
    const std::span<const Json> several = json.GetList();
    for (size_t i = 0; i < several.size(); ++i) {
        // The first entry changes the first component of that type, and so on; entries beyond
        // those are added. If a template brings one Image and the file lists two, the first
        // changes it and the second is new.
        Component* const brought = FindNth(object, *type, i); // by a template
        Component& component = brought ? *brought : object.AddComponent(*type);
        // Read at once, so that the objects it makes are there when the paths of the second pass
        // look for them.
        if (type->MakesObjects())
            ReadFields(several[i], &component, *type);
        else
            m_unread.push_back({&component, &several[i]});
    }
}

void SceneReader::ReadOverrides(const Json& json, SceneObject& object) {
    for (const auto& [path, members] : json.GetMembers()) {
        // Set again for each path, as an "at" within the members moves it to the part.
        m_object = &object;
        SceneObject* part = IsObject(members) ? FindObject(members, path) : nullptr;
        if (part)
            ReadMembers(members, *part);
    }
}

bool SceneReader::ReadField(const Json& json, void* object, const Field& field) {
    // Names of other scenes found in here stay in m_otherScenes until the component's own member
    // is done, which then takes them all.
    if (object != m_component) // a record inside a member
        return JsonReader::ReadField(json, object, field);
    const bool good = JsonReader::ReadField(json, object, field);
    if (m_otherScenes.empty())
        return good;
    // The link keeps the text of the whole member, not of the one path, because filling reads the
    // member anew. The copy is needed as the parsed text may be gone by then.
    const auto value = std::make_shared<const Json>(json);
    for (const std::string& scene : std::exchange(m_otherScenes, {}))
        Links().emplace(m_component->GetId(), SceneLink{scene, m_component, &field, value, GetFile()});
    return good;
}

bool SceneReader::ReadReference(const Json& json, Ref<Object>& reference, const Type& type) {
    reference = nullptr;
    if (!json.IsText()) {
        Report(json, "a reference is a path in quotes, like \"Child/Label\"");
        return false;
    }
    SceneObject* object = FindObject(json, json.GetText());
    // A path into another scene that is not there yet is no error: the reference stays none and
    // ReadField makes a link.
    if (!object)
        return !m_otherScenes.empty();
    if (&type == &TypeOf<Object>() || &type == &TypeOf<SceneObject>()) {
        reference = object;
        return true;
    }
    reference = object->FindComponent(type);
    if (!reference)
        Report(json, fmt::format("\"{}\" has no {}", object->GetName(), type.GetName()));
    return bool(reference);
}

// None without a message when the path leads into a scene that is not loaded.
SceneObject* SceneReader::FindObject(const Json& where, std::string_view path) {
    const Scene* scene = &m_scene;
    if (const size_t colon = path.find(":/"); colon != std::string_view::npos) {
        const std::string_view name = path.substr(0, colon);
        // Keeps the slash: "Menu:/Panel/Title" leaves "/Panel/Title", which starts at the top of
        // Menu.
        path.remove_prefix(colon + 1);
        scene = name == m_scene.GetName() ? &m_scene : Scene::Find(name);
        // Noted even when that scene is loaded, so that the member is filled again whenever the
        // scene comes back.
        if (scene != &m_scene)
            m_otherScenes.emplace(name);
        if (!scene || scene == ms_unfinished || scene->GetRoots().empty())
            return nullptr;
    } else if (path.starts_with('/') && &m_scene == &Scene::GetTemplates()) {
        Report(where, "a template can't know the scene around it: use a path below the template, or Scene:/Path");
        return nullptr;
    }
    SceneObject* object = m_object;
    if (path.starts_with('/')) {
        path.remove_prefix(1);
        const size_t slash = path.find('/');
        object = FindOnly(where, scene->GetRoots(), path.substr(0, slash));
        // The slash after the name stays, and the loop skips the empty step it makes.
        // "/Panel/Title" finds Panel here and leaves "/Title".
        path.remove_prefix(slash == std::string_view::npos ? path.size() : slash);
    }
    // An empty path gives the starting object itself. FindOnly has already reported the step at
    // which the object becomes none.
    while (object && !path.empty()) {
        const size_t slash = path.find('/');
        const std::string_view step = path.substr(0, slash);
        path.remove_prefix(slash == std::string_view::npos ? path.size() : slash + 1);
        if (step.empty() || step == ".")
            continue;
        if (step != "..") {
            object = FindOnly(where, object->GetChildren(), step);
        } else if (!(object = object->GetParent())) {
            Report(where, "the path leads out of the objects");
        }
    }
    return object;
}

SceneObject* SceneReader::FindOnly(const Json& where, std::span<SceneObject* const> among, std::string_view name) {
    SceneObject* found = nullptr;
    for (SceneObject* object : among) {
        if (object->GetName() != name)
            continue;
        // Two of the same name are an error rather than a choice of the first, as the path would
        // depend on their order.
        if (found) {
            Report(where, fmt::format("there are several \"{}\" side by side", name));
            return nullptr;
        }
        found = object;
    }
    if (!found)
        Report(where, fmt::format("there is no object \"{}\"", name));
    return found;
}

void FillSceneLinks(const Scene& scene) {
    // Links of destroyed components are only dropped here.
    std::erase_if(Links(), [](const auto& link) { return !link.second.component; });
    std::vector<SceneLink> links; // reading may copy objects, which adds more
    for (const auto& [id, link] : Links())
        if (link.scene == scene.GetName())
            links.push_back(link);
    for (const SceneLink& link : links) {
        Component& component = *link.component;
        // The reader gets the component's own scene and object, so that paths without a scene name
        // mean the same as at the first reading.
        SceneReader reader(link.file, component.GetObject().GetScene());
        reader.m_object = &component.GetObject();
        // The base version is called by name, as the one of SceneReader would record links, and
        // this one stays in the table for the next time.
        reader.JsonReader::ReadField(*link.value, &component, *link.field);
        component.GetType().AfterChange(&component);
    }
}

void ReportLostSceneLinks() {
    for (const auto& [id, link] : Links())
        if (link.component && !Scene::Find(link.scene))
            JsonReader(link.file).Report(*link.value, fmt::format("there is no scene \"{}\"", link.scene));
}

void CopySceneLinks(const Component& from, Component& to) {
    if (Links().empty())
        return;
    std::vector<SceneLink> copies;
    // Copied out first: adding to the table may rehash it, which would make these iterators
    // invalid.
    for (auto [link, end] = Links().equal_range(from.GetId()); link != end; ++link)
        copies.push_back(link->second);
    for (SceneLink& link : copies) {
        link.component = &to;
        Links().emplace(to.GetId(), std::move(link));
    }
}

} // namespace engine
