// Objects that are made again and again: buttons, rows, popups. See SceneReader.h for their files.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Maths.h"
#include "engine/core/SceneObject.h"

#include <string>
#include <vector>

namespace engine {

// Held as Asset<Template>("GoldButton"), the file content/templates/GoldButton.json. The file is read at the first use.
class Template {
public:
    Template() = default; // an empty object
    Template(std::string name, std::string file, std::string text);
    ~Template();
    Template(const Template&) = delete;
    Template& operator=(const Template&) = delete;

    // A copy below the parent, or at the top of the active scene; created and enabled before the call returns, unless the
    // template is inactive.
    SceneObject& Instantiate(SceneObject* parent = nullptr);
    // The same at a place in the world.
    SceneObject& Instantiate(Vector3 position, Quaternion rotation, SceneObject* parent = nullptr);

    // The same for who needs a component of the copy: one without it, as its file is damaged, gets one.
    template <class T>
    T& InstantiateAs(SceneObject* parent = nullptr) {
        SceneObject& copy = Instantiate(parent);
        T* const component = copy.GetComponent<T>();
        return component ? *component : copy.AddComponent<T>();
    }

    // The hidden object that is copied. None while it is being read: a template can't contain itself.
    SceneObject* GetOriginal();

    // The asset loader.
    static std::shared_ptr<void> Load(std::string_view name);

private:
    void ReadOriginal();

    std::string m_name;
    std::string m_file;
    std::string m_text = "{}";
    std::vector<Asset<Template>> m_parts;
    Ref<SceneObject> m_original;
    bool m_isReading = false;
};

} // namespace engine
