// Loaded scenes: the tops of the object trees. Reading scene files is the business of engine/data.
#pragma once
#include "engine/core/Object.h"

#include <span>
#include <string>
#include <vector>

namespace engine {

class SceneObject;

class Scene final : public Object {
public:
    // A new scene whose objects stay inactive until Activate.
    static Scene& Create(std::string name);
    // New objects without a parent go to the active scene. There is always one.
    static Scene& GetActive();
    static void SetActive(Scene& scene);
    // Where objects live that survive the change of scenes.
    static Scene& GetPersistent();
    // Where the originals of templates wait to be copied: never active, found by no search.
    static Scene& GetTemplates();
    // All scenes in the order of their creation, without the two above. Two may share a name for a while.
    static std::span<Scene* const> GetAll();
    static Scene* Find(std::string_view name); // the latest of that name

    const std::string& GetName() const { return m_name; }
    bool IsLive() const { return m_isLive; }
    // Creates and enables its objects; they start before the next frame.
    void Activate();
    // Destroys the scene and all its objects before the call returns.
    void Unload();
    std::span<SceneObject* const> GetRoots() const { return m_roots; }

private:
    friend class SceneObject;
    friend class World;
    explicit Scene(std::string name) : m_name(std::move(name)) {}

    std::string m_name;
    std::vector<SceneObject*> m_roots;
    bool m_isLive = false;
};

// Moves the object, and what is below it, to where it survives the change of scenes.
void KeepAcrossScenes(SceneObject& object);

} // namespace engine
