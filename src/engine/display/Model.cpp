/*
 * Loads models and single meshes by name and turns a model into a tree of scene objects. LoadMesh
 * goes through the asset of the whole model and hands out the mesh that its shape holds. A
 * ModelObject waits with a name in m_whenShown; ReadAhead may start reading it early, and
 * MakeShown turns it into a model, whose objects SetModel builds and later destroys.
 */
#include "engine/display/Model.h"

#include "engine/core/Transform.h"
#include "engine/data/Files.h"
#include "engine/data/SceneNeeds.h"
#include "engine/display/ModelsAhead.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <algorithm>

namespace engine {

namespace {

std::shared_ptr<void> LoadModel(std::string_view name) {
    if (std::shared_ptr<Model> model = ModelsAhead::Take(name)) {
        // A model read ahead still has the materials that its file describes; ReadModel below
        // replaces them itself.
        model->FindMaterials();
        return model;
    }
    const auto bytes = ReadFile(Folders::GetContent() / (std::string(name) + ".glb"));
    return bytes ? std::shared_ptr<Model>(ReadModel(*bytes, name)) : nullptr;
}

// "characters/woman/dress": the mesh "dress" of the model "characters/woman".
std::shared_ptr<void> LoadMesh(std::string_view name) {
    // Names of models hold slashes too, so only the last one parts the model from the mesh.
    const size_t slash = name.rfind('/');
    if (slash == std::string_view::npos)
        return nullptr;
    const Asset<Model> model(name.substr(0, slash));
    if (!model)
        return nullptr;
    const auto found = std::find_if(model->shapes.begin(), model->shapes.end(),
                                    [&](const Model::Shape& shape) { return shape.name == name.substr(slash + 1); });
    return found == model->shapes.end() ? nullptr : found->mesh;
}

} // namespace

std::vector<Ref<SceneObject>> Model::Build(SceneObject& parent) const {
    std::vector<SceneObject*> objects;
    std::vector<Ref<SceneObject>> top;
    for (const Node& node : nodes) {
        // Parents come before their children in the list, so the object above has been made by
        // now.
        SceneObject& above = node.parent >= 0 ? *objects[size_t(node.parent)] : parent;
        SceneObject& object = SceneObject::Create(node.name, &above);
        object.SetLayer(parent.GetLayer());
        object.GetTransform().SetLocalPosition(node.position);
        object.GetTransform().SetLocalRotation(node.rotation);
        object.GetTransform().SetLocalScale(node.scale);
        objects.push_back(&object);
        if (node.parent < 0)
            top.emplace_back(&object);
    }
    // A skinned mesh may stand before its bones in the tree, so bones and renderers wait until
    // every object is made.
    std::vector<Ref<SceneObject>> boneObjects;
    for (const int bone : bones)
        boneObjects.emplace_back(objects[size_t(bone)]);
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (nodes[i].shape < 0)
            continue;
        const Shape& shape = shapes[size_t(nodes[i].shape)];
        MeshRenderer* renderer = nullptr;
        if (nodes[i].followsBones) {
            auto& skinned = objects[i]->AddComponent<SkinnedMeshRenderer>();
            skinned.SetBones(boneObjects);
            renderer = &skinned;
        } else {
            renderer = &objects[i]->AddComponent<MeshRenderer>();
        }
        renderer->SetMesh(Asset<Mesh>(shape.mesh));
        renderer->SetMaterials(shape.materials);
    }
    return top;
}

void ModelObject::Describe(Describer<ModelObject>& type) {
    // Copies bring the objects along, so they take over the members behind the property.
    type.Base<Component>()
        .Field<&ModelObject::m_model>("m_model", Marks::NotInData)
        .Field<&ModelObject::m_parts>("m_parts", Marks::NotInData)
        .Field<&ModelObject::m_whenShown>("whenShown")
        .Property<&ModelObject::GetModel, &ModelObject::SetModel>("model")
        .MakesObjects();
}

void ModelObject::SetModel(Asset<Model> model) {
    // Setting the same model again keeps its objects and whatever was changed on them.
    if (model == m_model)
        return;
    // The list is emptied before the first object goes, so m_parts holds none that is being
    // destroyed.
    for (const Ref<SceneObject>& part : std::exchange(m_parts, {}))
        DestroyNow(part.Get());
    m_model = std::move(model);
    if (m_model)
        m_parts = m_model->Build(GetObject());
}

void ModelObject::ReadAhead() {
    if (!m_whenShown.empty() && !m_ahead)
        m_ahead = ModelsAhead::Begin(m_whenShown);
}

void ModelObject::MakeShown() {
    // Taking the name out makes this happen once: a later call leaves the model alone, even if
    // another was set since.
    if (!m_whenShown.empty())
        SetModel(Asset<Model>(std::exchange(m_whenShown, {})));
    m_ahead = nullptr;
}

void RegisterModels() {
    SetAssetLoader<Model>(&LoadModel);
    SetAssetLoader<Mesh>(&LoadMesh);
    SetModelReader(&ModelsAhead::Begin);
}

} // namespace engine
