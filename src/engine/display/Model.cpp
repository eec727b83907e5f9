#include "engine/display/Model.h"

#include "engine/core/Transform.h"
#include "engine/data/Files.h"
#include "engine/display/SkinnedMeshRenderer.h"

#include <algorithm>

namespace engine {

namespace {

std::shared_ptr<void> LoadModel(std::string_view name) {
    const auto bytes = ReadFile(Folders::GetContent() / (std::string(name) + ".glb"));
    return bytes ? std::shared_ptr<Model>(ReadModel(*bytes, name)) : nullptr;
}

// "characters/woman/dress": the mesh "dress" of the model "characters/woman".
std::shared_ptr<void> LoadMesh(std::string_view name) {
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

void Model::Build(SceneObject& parent) const {
    std::vector<SceneObject*> objects;
    for (const Node& node : nodes) {
        SceneObject& above = node.parent >= 0 ? *objects[size_t(node.parent)] : parent;
        SceneObject& object = SceneObject::Create(node.name, &above);
        object.SetLayer(parent.GetLayer());
        object.GetTransform().SetLocalPosition(node.position);
        object.GetTransform().SetLocalRotation(node.rotation);
        object.GetTransform().SetLocalScale(node.scale);
        objects.push_back(&object);
    }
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
}

void ModelObject::Describe(Describer<ModelObject>& type) {
    type.Base<Component>().Field<&ModelObject::model>("model");
}

void ModelObject::WhenCreated() {
    if (model)
        model->Build(GetObject());
}

void RegisterModels() {
    SetAssetLoader<Model>(&LoadModel);
    SetAssetLoader<Mesh>(&LoadMesh);
}

} // namespace engine
