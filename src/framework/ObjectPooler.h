// Copies of one template that are used again instead of being destroyed: the cells of a list.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <algorithm>
#include <vector>

namespace game {

// T is a component at the top of the template.
template <class T>
class ObjectPooler {
public:
    ObjectPooler(engine::Asset<engine::Template> objectTemplate, engine::SceneObject& objectsParent) :
        m_objectTemplate(std::move(objectTemplate)), m_objectsParent(&objectsParent) {}

    // An active copy below the parent. Free ones are taken in the order in which they stand there.
    T* GetObject() {
        if (m_freeObjects.empty())
            m_freeObjects.push_back(&m_objectTemplate->template InstantiateAs<T>(m_objectsParent.Get()));
        const engine::Ref<T> object = m_freeObjects.front();
        m_freeObjects.erase(m_freeObjects.begin());
        m_activeObjects.push_back(object);
        object->GetObject().SetActive(true);
        return object.Get();
    }

    // Switches it off and keeps it. One that is not in use is ignored.
    void FreeObject(T* object) {
        const auto active = std::find(m_activeObjects.begin(), m_activeObjects.end(), object);
        if (!object || active == m_activeObjects.end())
            return;
        m_activeObjects.erase(active);
        object->GetObject().SetActive(false);
        const auto isBehind = [](size_t index, const engine::Ref<T>& other) {
            return other->GetObject().GetSiblingIndex() > index;
        };
        m_freeObjects.insert(
            std::upper_bound(m_freeObjects.begin(), m_freeObjects.end(), object->GetObject().GetSiblingIndex(), isBehind),
            object);
    }

private:
    std::vector<engine::Ref<T>> m_freeObjects;
    std::vector<engine::Ref<T>> m_activeObjects;
    engine::Asset<engine::Template> m_objectTemplate;
    engine::Ref<engine::SceneObject> m_objectsParent;
};

} // namespace game
