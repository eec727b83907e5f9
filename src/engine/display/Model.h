// What a model file holds: a tree of objects with meshes, bones and motions.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "engine/display/BoneMotion.h"
#include "engine/display/Material.h"
#include "engine/display/Mesh.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class SceneObject;

// Assets of this type are the glTF files content/NAME.glb. Their meshes are assets too: "characters/woman/dress_waltz".
// The material "gold" of that file is content/materials/characters/gold.json, where that exists.
class Model {
public:
    struct Shape {
        std::string name;
        std::shared_ptr<Mesh> mesh;
        std::vector<Asset<Material>> materials;
    };
    struct Node {
        std::string name;
        int parent = -1; // an earlier node
        Vector3 position{0, 0, 0};
        Quaternion rotation{1, 0, 0, 0};
        Vector3 scale{1, 1, 1};
        int shape = -1;
        bool followsBones = false;
    };
    struct Motion {
        std::string name;
        std::shared_ptr<BoneMotion> motion;
    };

    std::vector<Node> nodes;
    std::vector<Shape> shapes;
    std::vector<int> bones; // their nodes, in the order of the meshes' bind poses
    std::vector<Motion> motions;
    std::map<std::string, std::string> pictures; // of materials, by the material's name

    // Puts the game's own materials in the place of those that the file describes.
    void FindMaterials();
    // Makes its objects below the parent. Gives those directly below it.
    std::vector<Ref<SceneObject>> Build(SceneObject& parent) const;
};

// None, and a line in the log, for what is no whole glTF file. Pictures are looked for beside the named file.
std::unique_ptr<Model> ReadModel(std::string_view bytes, std::string_view name);
// The part of it that any thread may do. FindMaterials is still to come, on the main one.
std::unique_ptr<Model> ReadModelAhead(std::string_view bytes, std::string_view name);

// Shows a model: its objects lie below this one, ready for whoever has read the scene. Another model takes their place.
class ModelObject final : public Component {
public:
    static void Describe(Describer<ModelObject>& type);
    void WhenCreated() override { MakeShown(); }

    const Asset<Model>& GetModel() const { return m_model; }
    void SetModel(Asset<Model> model);
    // Begins to read, on another thread, what will be made when the object is first seen.
    void ReadAhead();
    // Makes it now.
    void MakeShown();

private:
    std::string m_whenShown; // the model's name: most variants of scenery are never seen, and none of them is read in vain
    Asset<Model> m_model;
    std::vector<Ref<SceneObject>> m_parts; // directly below this one
    std::shared_ptr<const AsyncOperation> m_ahead;
};

// Makes assets of the types Model and Mesh known by name.
void RegisterModels();

} // namespace engine
