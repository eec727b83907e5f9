/*
 * Turns the bytes of a binary glTF file into a Model. ReadModelAhead lets tinygltf take the file
 * apart, and a Reader then copies materials, meshes, nodes, the first skin and the motions, in
 * this order, because later steps look up what earlier ones stored. Numbers of all kinds pass
 * through ReadNumbers as floats. A failed Check throws, which ReadModelAhead turns into a logged
 * error and no model. FindMaterials comes last and swaps described materials for the game's own
 * where it finds them.
 */
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/display/Model.h"
#include "engine/display/SceneShaders.h"

#define TINYGLTF_IMPLEMENTATION
#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#define TINYGLTF_NO_EXTERNAL_IMAGE
#define TINYGLTF_NO_INCLUDE_JSON
#define TINYGLTF_NO_FS
#include <fstream>
#include <nlohmann/json.hpp>
#include <tiny_gltf.h>

#include <cstring>
#include <stdexcept>

namespace engine {

namespace {

// Files come from downloads too, so nothing in them is taken for granted.
void Check(bool isGood, const char* problem) {
    if (!isGood)
        throw std::runtime_error(problem);
}

template <class T>
const T& At(const std::vector<T>& list, int index) {
    // An index of -1, which tinygltf uses for none, fails here too, so callers test for it first
    // where something may be left out.
    Check(index >= 0 && size_t(index) < list.size(), "it refers to something that it does not have");
    return list[size_t(index)];
}

float ToFloat(const uint8_t* data, int type, bool isNormalised) {
    // Normalised whole numbers are divided by the largest of their type: an unsigned byte of 255
    // gives 1. A signed byte of -128 would give about -1.008, so the result stops at -1.
    const auto read = [&]<class Number>(Number number) {
        // The number passed in only gives the type. Copying its bytes works at any address, while
        // reading through a cast pointer would need an aligned one.
        std::memcpy(&number, data, sizeof number);
        if constexpr (std::is_same_v<Number, float>)
            return number;
        else
            return isNormalised ? std::max(float(number) / float(std::numeric_limits<Number>::max()), -1.f) : float(number);
    };
    switch (type) {
    case TINYGLTF_COMPONENT_TYPE_BYTE:
        return read(int8_t());
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
        return read(uint8_t());
    case TINYGLTF_COMPONENT_TYPE_SHORT:
        return read(int16_t());
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
        return read(uint16_t());
    case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
        return read(uint32_t());
    case TINYGLTF_COMPONENT_TYPE_FLOAT:
        return read(float());
    default:
        throw std::runtime_error("it has numbers of an unknown kind");
    }
}

class Reader {
public:
    // Keeps only a reference to the file, which must outlive the Reader.
    Reader(const tinygltf::Model& file, std::string_view name) :
        m_file(file), m_folder(std::filesystem::path(name).parent_path()) {}

    std::unique_ptr<Model> Read() {
        for (const tinygltf::Material& material : m_file.materials)
            m_materials.push_back(ReadMaterial(material));
        for (const tinygltf::Mesh& mesh : m_file.meshes)
            m_model->shapes.push_back(ReadShape(mesh));
        ReadNodes();
        if (!m_file.skins.empty())
            ReadSkin(m_file.skins.front());
        for (const tinygltf::Animation& animation : m_file.animations)
            m_model->motions.push_back(ReadMotion(animation));
        // Comes after ReadSkin, which still adds poses and bone names to the meshes.
        for (const Model::Shape& shape : m_model->shapes)
            shape.mesh->MarkChanged();
        // This gives the model away, so a Reader can read only once.
        return std::move(m_model);
    }

private:
    // All numbers of an accessor, one item after the other.
    std::vector<float> ReadNumbers(int index, int perItem) const {
        const tinygltf::Accessor& accessor = At(m_file.accessors, index);
        Check(tinygltf::GetNumComponentsInType(uint32_t(accessor.type)) == perItem, "its numbers come in wrong groups");
        // The count comes from the file and decides how much memory is taken, so it needs a bound.
        // Vertex indices pass through floats too, and those hold every whole number up to 1 << 24
        // exactly.
        const size_t limit = 1 << 24;
        Check(accessor.count <= limit, "it is too large");
        std::vector<float> numbers(accessor.count * size_t(perItem));
        // Without a view the numbers stay zero, as glTF wants it, and sparse changes then go on
        // top of the zeros.
        if (accessor.bufferView >= 0)
            ReadView(accessor.bufferView, accessor.byteOffset, accessor.componentType, accessor.normalized, perItem, numbers);
        if (!accessor.sparse.isSparse)
            return numbers;
        const auto [places, values] = ReadSparse(accessor, perItem);
        for (size_t i = 0; i < places.size(); ++i) {
            // Places count items, not single numbers: with three numbers per item, place 5
            // overwrites numbers 15 to 17.
            Check(places[i] < accessor.count, "a change lies outside");
            std::copy_n(&values[i * size_t(perItem)], perItem, &numbers[places[i] * size_t(perItem)]);
        }
        return numbers;
    }

    struct Sparse {
        std::vector<uint32_t> places;
        std::vector<float> values;
    };
    Sparse ReadSparse(const tinygltf::Accessor& accessor, int perItem) const {
        const auto& sparse = accessor.sparse;
        Check(sparse.count >= 0 && size_t(sparse.count) <= accessor.count, "it has more changes than items");
        std::vector<float> places(size_t(sparse.count));
        Sparse read;
        read.values.resize(size_t(sparse.count * perItem));
        ReadView(sparse.indices.bufferView, size_t(sparse.indices.byteOffset), sparse.indices.componentType, false, 1, places);
        ReadView(sparse.values.bufferView, size_t(sparse.values.byteOffset), accessor.componentType, accessor.normalized, perItem,
                 read.values);
        read.places.assign(places.begin(), places.end());
        return read;
    }

    void ReadView(int index, size_t offset, int type, bool isNormalised, int perItem, std::vector<float>& numbers) const {
        // Nothing to fill, and items - 1 below would wrap round at zero.
        if (numbers.empty())
            return;
        const tinygltf::BufferView& view = At(m_file.bufferViews, index);
        const std::vector<uint8_t>& bytes = At(m_file.buffers, view.buffer).data;
        const int size = tinygltf::GetComponentSizeInBytes(uint32_t(type));
        Check(size > 0, "it has numbers of an unknown kind");
        const size_t itemSize = size_t(size * perItem);
        // A stride of 0 means that items follow each other without gaps. Otherwise it is the
        // distance between the starts of two items, as when positions and normals lie mixed.
        const size_t stride = view.byteStride ? view.byteStride : itemSize;
        const size_t items = numbers.size() / size_t(perItem);
        // Each offset is compared before it is subtracted, so the differences can't wrap, and the
        // stride is bounded before it multiplies. The last item needs no full stride: three items
        // of 12 bytes, 32 apart, take 2 * 32 + 12 = 76 bytes.
        Check(view.byteOffset <= bytes.size() && view.byteLength <= bytes.size() - view.byteOffset && offset <= view.byteLength &&
                  stride <= bytes.size() && (items - 1) * stride + itemSize <= view.byteLength - offset,
              "its data is cut off");
        const uint8_t* item = &bytes[view.byteOffset + offset];
        float* to = numbers.data();
        for (size_t i = 0; i < items; ++i, item += stride)
            for (int j = 0; j < perItem; ++j)
                *to++ = ToFloat(item + j * size, type, isNormalised);
    }

    template <class Vector>
    std::vector<Vector> ReadVectors(int index) const {
        // The vector types are taken to be nothing but floats in a row, so their size gives the
        // numbers per item and a whole list can be copied at once.
        constexpr int kLength = sizeof(Vector) / sizeof(float);
        const std::vector<float> numbers = ReadNumbers(index, kLength);
        std::vector<Vector> vectors(numbers.size() / size_t(kLength));
        if (!vectors.empty())
            std::memcpy(static_cast<void*>(vectors.data()), numbers.data(), numbers.size() * sizeof(float));
        return vectors;
    }

    // As the file says. Model::FindMaterials looks for the game's own.
    Asset<Material> ReadMaterial(const tinygltf::Material& from) const {
        const int texture = from.pbrMetallicRoughness.baseColorTexture.index;
        const int image = texture < 0 ? -1 : At(m_file.textures, texture).source;
        const std::shared_ptr<Material> material = MakeMaterial(from);
        // Only the path is kept here; FindMaterials makes the texture later. Paths count from the
        // folder of the model, so "gold.png" of "characters/woman" is looked for in "characters".
        if (image >= 0)
            m_model->pictures[material->name] = (m_folder / At(m_file.images, image).uri).lexically_normal().string();
        return Asset<Material>(material);
    }

    std::shared_ptr<Material> MakeMaterial(const tinygltf::Material& from) const {
        const auto& surface = from.pbrMetallicRoughness;
        auto material = std::make_shared<Material>(from.extensions.count("KHR_materials_unlit") ? "Unlit" : "Scenery");
        material->name = (m_folder / from.name).generic_string();
        const std::vector<double>& colour = surface.baseColorFactor;
        if (colour.size() == 4)
            material->SetColour("_BaseColor", {float(colour[0]), float(colour[1]), float(colour[2]), float(colour[3])});
        material->SetFloat("_Roughness", float(surface.roughnessFactor));
        material->SetFloat("_Metallic", float(surface.metallicFactor));
        material->isTwoSided = from.doubleSided;
        material->blend = from.alphaMode == "BLEND" ? Material::Blend::Cover : Material::Blend::Opaque;
        return material;
    }

    // The parts of a mesh share its lists of vertices.
    Model::Shape ReadShape(const tinygltf::Mesh& from) const {
        Model::Shape shape{from.name, std::make_shared<Mesh>(), {}};
        Mesh& mesh = *shape.mesh;
        for (const tinygltf::Primitive& primitive : from.primitives) {
            Check(primitive.mode == TINYGLTF_MODE_TRIANGLES || primitive.mode == -1, "it has lines or points");
            // The vertices of this part begin here in the shared lists. The file counts indices
            // from 0 in each part, so after a part of 4 vertices index 2 becomes 6.
            const size_t first = mesh.positions.size();
            ReadVertices(primitive, mesh);
            ReadBlendShapes(from, primitive, uint32_t(first), mesh);
            std::vector<uint32_t>& triangles = mesh.parts.emplace_back();
            if (primitive.indices >= 0)
                for (const float index : ReadNumbers(primitive.indices, 1))
                    triangles.push_back(uint32_t(first) + uint32_t(index));
            else
                for (size_t i = first; i < mesh.positions.size(); ++i)
                    triangles.push_back(uint32_t(i));
            // Each part adds exactly one material, a plain one if need be, which keeps materials
            // and parts in step.
            shape.materials.push_back(primitive.material >= 0 ? At(m_materials, primitive.material)
                                                              : Asset<Material>(MakeMaterial({})));
        }
        return shape;
    }

    template <class T>
    static void Append(std::vector<T>& list, const std::vector<T>& more, size_t before, size_t after, const T& missing) {
        // An attribute that no part has had so far stays an empty list.
        if (list.empty() && more.empty())
            return;
        // Fills up for earlier parts that lacked the attribute. If 4 vertices had no normals and
        // the next 3 have them, before is 4 and after is 7: four times the missing value, then the
        // three. The last resize also cuts off what goes beyond the positions.
        list.resize(before, missing);
        list.insert(list.end(), more.begin(), more.end());
        list.resize(after, missing);
    }

    void ReadVertices(const tinygltf::Primitive& primitive, Mesh& mesh) const {
        const auto find = [&](const char* name) {
            const auto found = primitive.attributes.find(name);
            return found == primitive.attributes.end() ? -1 : found->second;
        };
        const auto read = [&]<class T>(const char* name, std::vector<T>) {
            const int index = find(name);
            return index < 0 ? std::vector<T>() : ReadVectors<T>(index);
        };
        const size_t before = mesh.positions.size();
        // Without positions find gives -1 and ReadVectors throws, while the other attributes may
        // be left out.
        const std::vector<Vector3> positions = ReadVectors<Vector3>(find("POSITION"));
        mesh.positions.insert(mesh.positions.end(), positions.begin(), positions.end());
        const size_t after = mesh.positions.size();
        Append(mesh.normals, read("NORMAL", std::vector<Vector3>()), before, after, Vector3(0, 0, 1));
        Append(mesh.tangents, read("TANGENT", std::vector<Vector4>()), before, after, Vector4(1, 0, 0, 1));
        Append(mesh.uvs[0], read("TEXCOORD_0", std::vector<Vector2>()), before, after, Vector2(0, 0));
        Append(mesh.uvs[1], read("TEXCOORD_1", std::vector<Vector2>()), before, after, Vector2(0, 0));
        // Starts at before, so the vertices of earlier parts aren't turned over a second time.
        for (std::vector<Vector2>* uvs : {&mesh.uvs[0], &mesh.uvs[1]})
            for (size_t i = before; i < uvs->size(); ++i)
                (*uvs)[i].y = 1 - (*uvs)[i].y; // our pictures begin at the bottom
        Append(mesh.colours, ReadColours(find("COLOR_0")), before, after, Colour());

        const std::vector<Vector4> bones = read("JOINTS_0", std::vector<Vector4>());
        const std::vector<Vector4> weights = read("WEIGHTS_0", std::vector<Vector4>());
        std::vector<Mesh::BoneWeights> both(std::min(bones.size(), weights.size()));
        for (size_t i = 0; i < both.size(); ++i)
            for (int j = 0; j < 4; ++j) {
                // Turning a float outside the range of uint8_t into one is undefined, hence the
                // clamp. Whether the skin has such a bone is checked in ReadSkin.
                both[i].bones[size_t(j)] = uint8_t(std::clamp(bones[i][j], 0.f, 255.f));
                both[i].weights[size_t(j)] = weights[i][j];
            }
        // Vertices without weights get bone 0 with a weight of 1, so that their weights still add
        // up to 1.
        Append(mesh.weights, both, before, after, Mesh::BoneWeights{{}, {1, 0, 0, 0}});
    }

    std::vector<Colour> ReadColours(int index) const {
        if (index < 0)
            return {};
        // Colours come with or without alpha. All but groups of four are read as groups of three,
        // and ReadNumbers throws if they are neither.
        if (At(m_file.accessors, index).type == TINYGLTF_TYPE_VEC4)
            return ReadVectors<Colour>(index);
        std::vector<Colour> colours;
        for (const Vector3& colour : ReadVectors<Vector3>(index))
            colours.push_back({colour.x, colour.y, colour.z});
        return colours;
    }

    void ReadBlendShapes(const tinygltf::Mesh& from, const tinygltf::Primitive& primitive, uint32_t first, Mesh& mesh) const {
        const std::vector<std::string> names = ReadTargetNames(from);
        for (size_t i = 0; i < primitive.targets.size(); ++i) {
            // Parts share a blend shape through its position in the list, so the entry is made
            // even when this part has no moves for it.
            if (mesh.blendShapes.size() <= i)
                mesh.blendShapes.push_back({i < names.size() ? names[i] : "", {}, {}, {}});
            Mesh::BlendShape& shape = mesh.blendShapes[i];
            const auto positions = primitive.targets[i].find("POSITION");
            if (positions == primitive.targets[i].end())
                continue;
            const std::vector<Vector3> moves = ReadVectors<Vector3>(positions->second);
            const auto found = primitive.targets[i].find("NORMAL");
            const std::vector<Vector3> turns =
                found == primitive.targets[i].end() ? std::vector<Vector3>() : ReadVectors<Vector3>(found->second);
            Check(moves.size() <= mesh.positions.size() - first, "a blend shape has more vertices than its mesh");
            for (size_t vertex = 0; vertex < moves.size(); ++vertex) {
                // Only vertices that move are stored, under their index in the whole mesh: in a
                // part that begins at 100 where just vertex 3 moves, the list gets 103.
                if (moves[vertex] == Vector3(0, 0, 0))
                    continue;
                shape.vertices.push_back(first + uint32_t(vertex));
                shape.positions.push_back(moves[vertex]);
                if (!turns.empty())
                    shape.normals.push_back(vertex < turns.size() ? turns[vertex] : Vector3(0, 0, 0));
            }
        }
    }

    // Parents first, whatever the order in the file.
    void ReadNodes() {
        // Nodes that the scene doesn't reach keep the -1, by which ReadSkin notices a bone without
        // an object.
        m_places.assign(m_file.nodes.size(), -1);
        const int scene = std::max(m_file.defaultScene, 0);
        if (!m_file.scenes.empty())
            for (const int node : At(m_file.scenes, scene).nodes)
                ReadNode(node, -1);
    }

    void ReadNode(int index, int parent) {
        const tinygltf::Node& from = At(m_file.nodes, index);
        // A node met twice has two parents or lies below itself. Throwing here also ends the
        // recursion, which would otherwise go round in such a loop for ever.
        Check(m_places[size_t(index)] < 0, "an object has two places in its tree");
        // Taken before the children are read, as they make the list grow. A parent thus has a
        // lower number than its children, which Model::Build relies on.
        const int place = m_places[size_t(index)] = int(m_model->nodes.size());
        Model::Node node{.name = from.name, .parent = parent, .followsBones = from.skin >= 0 && from.mesh >= 0};
        if (from.translation.size() == 3)
            node.position = {from.translation[0], from.translation[1], from.translation[2]};
        // glTF writes x, y, z, w, but Quaternion takes w first.
        if (from.rotation.size() == 4)
            node.rotation =
                Quaternion(float(from.rotation[3]), float(from.rotation[0]), float(from.rotation[1]), float(from.rotation[2]));
        if (from.scale.size() == 3)
            node.scale = {from.scale[0], from.scale[1], from.scale[2]};
        if (from.mesh >= 0) {
            // Called just for its check. Shapes stand in the order of the file's meshes, so the
            // index holds for both.
            At(m_model->shapes, from.mesh);
            node.shape = from.mesh;
        }
        m_model->nodes.push_back(std::move(node));
        for (const int child : from.children)
            ReadNode(child, place);
    }

    void ReadSkin(const tinygltf::Skin& skin) {
        Check(skin.joints.size() <= kMostBones, "it has too many bones");
        for (const int joint : skin.joints) {
            const int place = At(m_places, joint);
            Check(place >= 0, "a bone is missing in its tree");
            m_model->bones.push_back(place);
        }
        std::vector<std::string> names;
        for (const int bone : m_model->bones)
            names.push_back(m_model->nodes[size_t(bone)].name);
        std::vector<Matrix4> poses(skin.joints.size(), Matrix4(1));
        if (skin.inverseBindMatrices >= 0)
            poses = ReadVectors<Matrix4>(skin.inverseBindMatrices);
        // Bones, names and poses are matched by their position, so their lists must be equally
        // long.
        Check(poses.size() == skin.joints.size(), "some bones have no pose at rest");
        for (const Model::Node& node : m_model->nodes) {
            if (!node.followsBones)
                continue;
            Mesh& mesh = *m_model->shapes[size_t(node.shape)].mesh;
            mesh.bindPoses = poses;
            mesh.boneNames = names;
            // The vertices were read before the skin, so only here can their bones be compared
            // with it.
            for (const Mesh::BoneWeights& weights : mesh.weights)
                for (const uint8_t bone : weights.bones)
                    Check(bone < poses.size(), "a vertex follows a bone that is missing");
        }
    }

    Model::Motion ReadMotion(const tinygltf::Animation& from) const {
        Model::Motion read{from.name, std::make_shared<BoneMotion>()};
        for (const tinygltf::AnimationChannel& channel : from.channels) {
            if (channel.target_path == "weights") {
                ReadBlendTracks(from, channel, *read.motion);
                continue;
            }
            const bool turns = channel.target_path == "rotation";
            if (!turns && channel.target_path != "translation" && channel.target_path != "scale")
                continue;
            const tinygltf::AnimationSampler& sampler = At(from.samplers, channel.sampler);
            const std::vector<float> times = ReadTimes(sampler.input);
            const std::vector<float> values = ReadNumbers(sampler.output, turns ? 4 : 3);
            // Rotations have four numbers per key, the others three: 10 keys need 40 or 30. Cubic
            // splines bring three values for each key and are therefore refused.
            Check(values.size() == times.size() * (turns ? 4 : 3), "a motion has more times than values");
            read.motion->AddTrack(At(m_file.nodes, channel.target_node).name,
                                  turns                                  ? BoneMotion::Part::Rotation
                                  : channel.target_path == "translation" ? BoneMotion::Part::Position
                                                                         : BoneMotion::Part::Scale,
                                  times, values);
        }
        return read;
    }

    std::vector<float> ReadTimes(int index) const {
        constexpr float kLongest = 3600;
        std::vector<float> times = ReadNumbers(index, 1);
        float last = 0;
        // The exchange gives the time before and stores this one. As last begins at 0, negative
        // times fail; equal neighbours pass, and NaN fails.
        for (const float time : times)
            Check(time >= std::exchange(last, time) && time <= kLongest, "its times are out of order");
        return times;
    }

    // One track holds all shapes of a mesh, key by key.
    void ReadBlendTracks(const tinygltf::Animation& from, const tinygltf::AnimationChannel& channel, BoneMotion& motion) const {
        const tinygltf::AnimationSampler& sampler = At(from.samplers, channel.sampler);
        const std::vector<std::string> names = ReadTargetNames(At(m_file.meshes, At(m_file.nodes, channel.target_node).mesh));
        const std::vector<float> times = ReadTimes(sampler.input);
        const std::vector<float> values = ReadNumbers(sampler.output, 1);
        // Each key needs one value per shape. A mesh that doesn't name its shapes counts as having
        // none, so any values for it fail here.
        Check(values.size() == times.size() * names.size(), "a face has more times than values");
        for (size_t shape = 0; shape < names.size(); ++shape) {
            std::vector<float> own;
            // Values lie key by key: with 2 shapes and 3 keys, shape 1 takes values 1, 3 and 5.
            for (size_t key = 0; key < times.size(); ++key)
                own.push_back(values[key * names.size() + shape]);
            motion.AddTrack(names[shape], BoneMotion::Part::BlendShape, times, own);
        }
    }

    static std::vector<std::string> ReadTargetNames(const tinygltf::Mesh& mesh) {
        std::vector<std::string> names;
        const tinygltf::Value& list = mesh.extras.Has("targetNames") ? mesh.extras.Get("targetNames") : tinygltf::Value();
        // The length is 0 for anything but an array. A name that is no text becomes an empty one
        // instead of being left out, so that those after it keep their places.
        for (size_t i = 0; i < list.ArrayLen(); ++i)
            names.push_back(list.Get(int(i)).IsString() ? list.Get(int(i)).Get<std::string>() : std::string());
        return names;
    }

    const tinygltf::Model& m_file;
    std::filesystem::path m_folder;
    std::unique_ptr<Model> m_model = std::make_unique<Model>();
    std::vector<Asset<Material>> m_materials;
    std::vector<int> m_places; // of the file's nodes in the model
};

} // namespace

void Model::FindMaterials() {
    std::map<const Material*, Asset<Material>> found;
    for (Shape& shape : shapes)
        for (Asset<Material>& material : shape.materials) {
            // Several parts may use one material. The map goes by the described one, so it is
            // replaced once and all its parts still share the result.
            Asset<Material>& own = found[material.Get()];
            if (own) {
                material = own;
                continue;
            }
            own = material;
            // Where the game has no such file, or the asset can't be had, the described material
            // stays.
            if (std::filesystem::exists(Folders::GetContent() / "materials" / (material->name + ".json")))
                if (const Asset<Material> shared(material->name); shared)
                    own = shared;
            const auto picture = pictures.find(material->name);
            if (picture != pictures.end() && !own->GetTexture("_MainTex")) { // a material's own picture counts more
                // The material may be an asset that others use too, so the picture goes into a
                // copy.
                auto pictured = std::make_shared<Material>(*own);
                pictured->SetTexture("_MainTex", Asset<Texture>(picture->second));
                own = Asset<Material>(std::move(pictured));
            }
            material = own;
        }
}

std::unique_ptr<Model> ReadModelAhead(std::string_view bytes, std::string_view name) {
    tinygltf::Model file;
    std::string problem;
    std::string warning;
    try {
        tinygltf::TinyGLTF loader;
        const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
        // Must come before the cast to unsigned below, which would cut off the size of larger
        // files.
        Check(bytes.size() < 1u << 30, "it is too large");
        if (loader.LoadBinaryFromMemory(&file, &problem, &warning, data, unsigned(bytes.size())))
            return Reader(file, name).Read();
    } catch (const std::exception& exception) {
        problem = exception.what();
    }
    LogErrorOnce("The model " + std::string(name) + " is broken: " + problem);
    return nullptr;
}

std::unique_ptr<Model> ReadModel(std::string_view bytes, std::string_view name) {
    std::unique_ptr<Model> model = ReadModelAhead(bytes, name);
    if (model)
        model->FindMaterials();
    return model;
}

} // namespace engine
