// Scenes and templates as text. docs/scenes.md is the page for authors of screens; in short:
//
//     {"name": "Title", "active": false, "rect": {"anchor": "top", "position": [0, -40], "size": [600, 120]},
//      "Image": {"sprite": "panel"}, "Text": {"text": "<PLAY>"},
//      "children": [{"template": "GoldButton", "name": "Play", "at": {"Label": {"Text": {"text": "<PLAY>"}}}}]}
//
// Members with a capital initial are components, the others belong to the object. A scene file holds a list of such objects, a
// template file one. All objects are made first, then their members are read, then everything is activated together.
#pragma once
#include "engine/data/JsonFields.h"
#include "engine/data/Template.h"

#include <set>

namespace engine {

class Component;
class Scene;
class SceneObject;

// Reads objects into a scene that is not live yet. What does not fit is reported with file and line, and the rest goes on.
class SceneReader final : public JsonReader {
public:
    SceneReader(std::string file, Scene& scene) : JsonReader(std::move(file), Unknown::Reported), m_scene(scene) {}

    // One object or a list of them. Gives the first.
    SceneObject* ReadObjects(const Json& json);
    // The templates that were placed: they stay loaded as long as somebody holds these.
    std::vector<Asset<Template>> TakeTemplates() { return std::move(m_templates); }

    bool ReadReference(const Json& json, Ref<Object>& reference, const Type& type) override;

private:
    friend void FillSceneLinks(const Scene& scene);
    struct Unread {
        Component* component;
        const Json* members;
    };

    SceneObject* MakeObject(const Json& json, SceneObject* parent);
    SceneObject& MakeEmpty(const Json& json, SceneObject* parent);
    SceneObject* PlaceTemplate(const Json& name, SceneObject* parent);
    bool IsObject(const Json& json); // or reports it
    template <class Value>
    void SetIfRead(const Json& json, SceneObject& object, void (SceneObject::*set)(Value)) {
        if (Value value{}; Read(json, value))
            (object.*set)(std::move(value));
    }
    void ReadMembers(const Json& json, SceneObject& object);
    void ReadOwnMember(std::string_view name, const Json& json, SceneObject& object);
    void ReadPlace(const Json& json, SceneObject& object, bool asRect);
    void ReadComponents(std::string_view name, const Json& json, SceneObject& object);
    void ReadOverrides(const Json& json, SceneObject& object);
    bool ReadField(const Json& json, void* object, const Field& field) override;

    SceneObject* FindObject(const Json& where, std::string_view path);
    SceneObject* FindOnly(const Json& where, std::span<SceneObject* const> among, std::string_view name);

    // Its objects are being made: the templates that it places can't look into it yet.
    inline static const Scene* ms_unfinished = nullptr;

    Scene& m_scene;
    std::vector<Unread> m_unread;
    std::vector<Asset<Template>> m_templates;
    Component* m_component = nullptr;    // whose members are being read
    SceneObject* m_object = nullptr;     // where paths start
    std::set<std::string> m_otherScenes; // that its paths lead into
};

// References into another scene are none until that scene is loaded, and are filled whenever it is.
void FillSceneLinks(const Scene& scene);
void CopySceneLinks(const Component& from, Component& to);
// Names the references into scenes that are not loaded: for a check that has loaded them all.
void ReportLostSceneLinks();

} // namespace engine
