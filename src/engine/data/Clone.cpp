/*
 * Copies a scene object with its components and what lies below it. MakeParts builds the whole
 * tree and notes each original with its copy; Run sorts these pairs, and CopyComponent then takes
 * over the described fields, where Repoint turns references to originals into references to their
 * copies. The copy stays inactive meanwhile, so its components aren't created or enabled before
 * they are filled. Clone switches it on at the end if the original was on; CloneInactive leaves
 * that to the caller.
 */
#include "engine/data/Clone.h"

#include "engine/core/Scene.h"
#include "engine/core/Transform.h"
#include "engine/data/SceneReader.h"

#include <algorithm>

namespace engine {

namespace {

// Makes all objects of the copy first and fills them then, so that references among them find the copies.
class Cloner {
public:
    void Run(SceneObject& original, SceneObject& copy) {
        m_root = &copy;
        MakeParts(original, copy);
        // Repoint does a binary search, so the pairs must be sorted by now and none may be added
        // later.
        std::sort(m_copies.begin(), m_copies.end());
        // Components are filled one by one: AfterLoad of an early one can meet copies that exist
        // but aren't filled yet.
        for (size_t i = 0; i < m_components.size(); ++i)
            CopyComponent(*m_components[i].first, *m_components[i].second);
    }

private:
    void MakeParts(SceneObject& original, SceneObject& copy) {
        m_copies.emplace_back(&original, &copy);
        copy.SetTag(original.GetTag());
        copy.SetLayer(original.GetLayer());
        copy.GetTransform().CopyPlace(original.GetTransform());
        m_copies.emplace_back(&original.GetTransform(), &copy.GetTransform());
        // The first component is passed over: the copy already has its transform, which was placed
        // and paired above.
        for (Component* component : original.GetComponents().subspan(1)) {
            if (!component->Exists())
                continue;
            Component& made = copy.AddComponent(component->GetType());
            m_copies.emplace_back(component, &made);
            m_components.emplace_back(component, &made);
        }
        for (SceneObject* child : original.GetChildren()) {
            // Without the test for m_root, a copy placed below its original would be copied into
            // itself without end.
            if (!child->Exists() || child == m_root) // the copy may lie below its original
                continue;
            SceneObject& made = SceneObject::CreateInactive(child->GetName(), &copy, child->FindRect());
            MakeParts(*child, made);
            // The switch can be set before the fields are filled, because the root of the copy is
            // still inactive.
            made.SetActive(child->IsActiveSelf());
        }
    }

    void CopyComponent(Component& original, Component& copy) {
        const Type& type = original.GetType();
        type.BeforeStore(&original);
        type.VisitFields([&](const Field& field) { CopyField(field, original, copy); });
        CopySceneLinks(original, copy);
        type.AfterLoad(&copy);
        type.AfterChange(&copy);
    }

    void CopyField(const Field& field, Component& original, Component& copy) {
        const ValueType& type = *field.type;
        if (field.address) {
            if (!type.assign)
                return; // what can't be copied starts anew
            type.assign(field.address(&copy), field.address(&original));
            return RepointValue(field.address(&copy), type);
        }
        const ValueMemory value(type);
        field.get(&original, value.Get());
        // Has to come before set: afterwards this value is only a temporary, and changing it
        // wouldn't reach the copy.
        RepointValue(value.Get(), type);
        field.set(&copy, value.Get());
    }

    void Repoint(Ref<Object>& reference) const {
        Object* target = reference.Get();
        // Pairs compare by original first and a null copy sorts ahead, so this lands on the pair
        // of target if there is one. A target outside the copied tree isn't found, and its
        // reference stays as it was.
        const auto found = std::lower_bound(m_copies.begin(), m_copies.end(), std::pair<Object*, Object*>(target, nullptr));
        if (target && found != m_copies.end() && found->first == target)
            reference = found->second;
    }

    void RepointValue(void* value, const ValueType& type) {
        if (type.visitReferences)
            return type.visitReferences(
                value, this, [](void* self, Ref<Object>& reference) { static_cast<const Cloner*>(self)->Repoint(reference); });
        switch (type.kind) {
        case Kind::Reference:
            return Repoint(*static_cast<Ref<Object>*>(value));
        case Kind::Record:
            return type.record().VisitFields([&](const Field& field) {
                if (field.address)
                    RepointValue(field.address(value), *field.type);
            });
        case Kind::List:
        case Kind::Pointer:
            if (CanRefer(type.element()))
                for (size_t i = 0, count = type.count(value); i < count; ++i)
                    RepointValue(type.at(value, i), type.element());
            return;
        case Kind::Map: {
            if (!CanRefer(type.element()))
                return;
            struct Context {
                Cloner* self;
                const ValueType& element;
            } context{this, type.element()};
            // Only the mapped values are re-pointed; keys stay as they were copied.
            return type.visit(value, &context, [](void* data, const void*, void* mapped) {
                const auto& [self, element] = *static_cast<Context*>(data);
                self->RepointValue(mapped, element);
            });
        }
        default:
            return;
        }
    }

    // Relies on the order of Kind: Record and those after it can hold references, apart from
    // Asset. This spares a walk through, say, a long list of integers.
    static bool CanRefer(const ValueType& type) { return type.kind >= Kind::Record && type.kind != Kind::Asset; }

    const SceneObject* m_root = nullptr;
    std::vector<std::pair<Object*, Object*>> m_copies; // by original
    std::vector<std::pair<Component*, Component*>> m_components;
};

SceneObject& Fill(SceneObject& original, SceneObject& copy) {
    Cloner().Run(original, copy);
    return copy;
}

} // namespace

SceneObject& CloneInactive(SceneObject& original, SceneObject* parent) {
    return Fill(original, SceneObject::CreateInactive(original.GetName(), parent, original.FindRect()));
}

SceneObject& CloneInactive(SceneObject& original, Scene& scene) {
    return Fill(original, SceneObject::CreateInactive(original.GetName(), scene, original.FindRect()));
}

SceneObject& Clone(SceneObject& original, SceneObject* parent) {
    const bool active = original.IsActiveSelf();
    SceneObject& copy = CloneInactive(original, parent);
    // Comes last, because switching on can set off the created and enabled calls, which should
    // find a filled copy.
    copy.SetActive(active);
    return copy;
}

} // namespace engine
