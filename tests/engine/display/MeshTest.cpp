/*
 * Builds small scenes of coloured squares, lets SceneRenderer draw them into a hidden window and
 * checks single pixels and draw counts. Show places a square, LookAt puts a camera in front of a
 * place, and Draw runs whole frames and returns the last picture. The other tests load scenes from
 * text or models from the content folder, and cover references to model parts, reading ahead,
 * broken files, ray casts and contact shadows. Pixels can be worked out by hand, since the camera
 * shows 4 metres on 64 pixels, 16 to the metre.
 */
#include "engine/display/Mesh.h"

#include "engine/EngineTypes.h"
#include "engine/core/Transform.h"
#include "engine/data/Clone.h"
#include "engine/data/Files.h"
#include "engine/display/Camera.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/MeshRays.h"
#include "engine/display/Model.h"
#include "engine/display/ModelsAhead.h"
#include "engine/display/RenderQuality.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/SceneRenderer.h"
#include "engine/display/SkinnedMeshRenderer.h"
#include "engine/display/Window.h"
#include "support/SceneText.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

namespace {

using engine::Asset;
using engine::Camera;
using engine::Colour;
using engine::Material;
using engine::Mesh;
using engine::SceneObject;
using engine::Vector3;

// A square of two metres that faces +z.
std::shared_ptr<Mesh> MakeSquare(const Colour& colour) {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-1, -1, 0}, {1, -1, 0}, {1, 1, 0}, {-1, 1, 0}};
    mesh->normals.assign(4, {0, 0, 1});
    mesh->colours.assign(4, colour);
    // Both triangles run counter-clockwise as seen from +z, which makes that the front side. The
    // ray test depends on it.
    mesh->parts = {{0, 1, 2, 0, 2, 3}};
    // The arrays are plain fields, so the mesh has to be told that they were filled.
    mesh->MarkChanged();
    return mesh;
}

// Each call makes a new object and a new material, so squares never share a material unless a test
// sets one. The scene owns the object; the reference is good until the object is destroyed.
template <class Renderer = engine::MeshRenderer>
Renderer& Show(std::shared_ptr<Mesh> mesh, Vector3 place) {
    SceneObject& object = SceneObject::Create("Square");
    object.GetTransform().SetPosition(place);
    auto& renderer = object.AddComponent<Renderer>();
    renderer.SetMesh(Asset<Mesh>(std::move(mesh)));
    renderer.SetMaterials({Asset<Material>(std::make_shared<Material>("Unlit"))});
    return renderer;
}

Camera& LookAt(Vector3 place) {
    SceneObject& object = SceneObject::Create("Camera");
    object.GetTransform().SetPosition(place + Vector3(0, 0, 5));
    // The camera stands 5 metres away on the +z side and is turned around to face the front of the
    // square. A square at the given place covers pixels 16 to 48 both ways.
    object.GetTransform().SetLocalAngles({0, 180, 0});
    auto& camera = object.AddComponent<Camera>();
    camera.isOrthographic = true;
    camera.orthographicHeight = 4;
    return camera;
}

class MeshTest : public test::Game {
protected:
    static constexpr int kSize = 64;

    MeshTest() {
        engine::RegisterModels();
        engine::AddFrameStep(engine::FrameStep::Draw, &engine::SceneRenderer::DrawCameras);
        EXPECT_TRUE(engine::Window::Open({.width = kSize, .height = kSize, .isHidden = true}));
    }
    ~MeshTest() override {
        // Objects go while the window is still open, because they may hold things that live on the
        // graphics card.
        engine::DestroyEverything();
        engine::Window::Close();
    }
    // Only the last frame is returned. Earlier ones give uploads and other first-time work a
    // chance to finish before counters are read.
    engine::Picture Draw(int frames = 1) {
        for (int i = 0; i < frames; ++i) {
            RunFrames();
            engine::Window::Show();
        }
        return engine::Window::TakePicture();
    }
    static int GetRed(const engine::Picture& picture, int x, int y) { return picture.At(x, y)[0]; }
    static int GetBlue(const engine::Picture& picture, int x, int y) { return picture.At(x, y)[2]; }
};

TEST_F(MeshTest, NearerThingsHideOthersWhereverTheWorldIs) {
    // Floats are about 0.00024 apart at 2500, so places this far out show whether precision is
    // lost on the way to the screen.
    const Vector3 place(2500, 2500, 0);
    Show(MakeSquare({1, 0, 0}), place);
    // One metre to the right and one behind, this square covers pixels 32 to 64. Both lie at x =
    // 40, where the nearer red must win, and only blue lies at x = 56.
    Show(MakeSquare({0, 0, 1}), place + Vector3(1, 0, -1));
    LookAt(place);
    const engine::Picture picture = Draw();
    EXPECT_EQ(GetRed(picture, 40, 32), 255);
    EXPECT_EQ(GetBlue(picture, 40, 32), 0);
    EXPECT_EQ(GetBlue(picture, 56, 32), 255);
    EXPECT_EQ(GetRed(picture, 8, 32), 0);
}

TEST_F(MeshTest, ThingsThatAreDrawnInTheSameWayShareACall) {
    // At x = -3 it ends at the left edge of the view, out of sight until it is moved.
    engine::MeshRenderer& first = Show(MakeSquare({1, 1, 1}), {-3, 0, 0});
    for (int i = 0; i < 5; ++i) // each has a material of its own
        Show(MakeSquare({1, 1, 1}), {i, 0, 0});
    LookAt({0, 0, 0});
    Draw(2);
    // The copied Asset still refers to the renderer's own material, so the square turns red
    // without a call to SetMaterials.
    Asset<Material>(first.GetMaterials()[0])->SetColour("_BaseColor", {1, 0, 0, 1});
    // Now it covers y from 0.5 to 2.5 metres, pixel 40 and up, so only this square is at row 62.
    first.GetTransform().SetPosition({0, 1.5f, 1});
    engine::Picture picture = Draw();
    EXPECT_EQ(GetRed(picture, 32, 62), 255);
    EXPECT_EQ(GetBlue(picture, 32, 62), 0);
    EXPECT_EQ(GetBlue(picture, 32, 32), 255);
    EXPECT_EQ(engine::GraphicsDevice::GetCounters().drawCalls, 1);
    EXPECT_EQ(engine::GraphicsDevice::GetCounters().uploads, 0) << "moving costs nothing";

    first.SetEnabled(false);
    EXPECT_EQ(GetRed(Draw(), 32, 62), 0);
    Show(MakeSquare({1, 1, 1}), {0, 0, -1}).SetMaterials({Asset<Material>(std::make_shared<Material>("Scenery"))});
    Draw();
    EXPECT_EQ(engine::GraphicsDevice::GetCounters().drawCalls, 2) << "another shader";
}

TEST_F(MeshTest, WhatHasFadedAwayIsNotDrawn) {
    Material& stars = *Show(MakeSquare({1, 0, 0}), {0, 0, 0}).GetOwnMaterial(0);
    stars.blend = Material::Blend::Light;
    LookAt({0, 0, 0});
    for (const float strength : {1.f, 0.f, 0.5f}) {
        stars.SetColour("_BaseColor", {1, 1, 1, strength});
        Draw(15);
        // The comparison is 1 or 0: one call while the strength is above zero, none at all at
        // zero.
        EXPECT_EQ(engine::GraphicsDevice::GetCounters().drawCalls, strength > 0) << strength;
    }
}

TEST_F(MeshTest, WhileCamerasRestTheirLastPictureStays) {
    engine::MeshRenderer& square = Show(MakeSquare({1, 0, 0}), {0, 0, 0});
    Camera& camera = LookAt({0, 0, 0});
    Draw();
    camera.rests = true;
    // This frame gives the resting camera a picture to keep before the square moves out of view.
    Draw();
    square.GetTransform().SetPosition({10, 0, 0});
    EXPECT_EQ(GetRed(Draw(), 32, 32), 255);
    EXPECT_EQ(engine::GraphicsDevice::GetCounters().drawCalls, 1) << "only the picture itself";
    camera.rests = false;
    // The camera draws again once it is awake, and the square 10 metres away is gone.
    EXPECT_EQ(GetRed(Draw(), 32, 32), 0);
}

TEST_F(MeshTest, NothingIsDrawnWhereTheScreenIsCovered) {
    // The cover spans pixels 24 to 48 both ways. The square is still seen at (20, 36) beside it
    // and left out at (36, 36) beneath it.
    engine::SceneRenderer::SetCoverFinder([](std::vector<engine::Rect>& covers) { covers = {{24, 24, 24, 24}}; });
    Show(MakeSquare({1, 0, 0}), {0, 0, 0});
    LookAt({0, 0, 0});
    const engine::Picture picture = Draw();
    // The finder belongs to SceneRenderer, not to this test, so it has to be removed before the
    // next one. The last picture shows that the hole closes again.
    engine::SceneRenderer::SetCoverFinder(nullptr);
    EXPECT_EQ(GetRed(picture, 20, 36), 255);
    EXPECT_EQ(GetRed(picture, 36, 36), 0);
    EXPECT_EQ(GetRed(Draw(), 36, 36), 255);
}

TEST_F(MeshTest, BonesAndBlendShapesMoveVertices) {
    std::shared_ptr<Mesh> mesh = MakeSquare({1, 0, 0});
    mesh->bindPoses = {engine::Matrix4(1), engine::Matrix4(1)};
    // All four vertices hang wholly on bone 1. Bone 0 is the renderer's own object and moves
    // nothing.
    mesh->weights.assign(4, {{1, 0, 0, 0}, {1, 0, 0, 0}});
    // Vertices 1 and 2, the right side, go one metre to the left, so the right edge moves from
    // pixel 48 to 32.
    mesh->blendShapes = {{"narrow", {1, 2}, {{-1, 0, 0}, {-1, 0, 0}}, {}}};
    auto& renderer = Show<engine::SkinnedMeshRenderer>(mesh, {0, 0, 0});
    SceneObject& bone = SceneObject::Create("Bone");
    renderer.SetBones({&renderer.GetObject(), &bone});
    // One metre up, the square covers rows 32 to 64: row 8 is empty and row 56 is red.
    bone.GetTransform().SetPosition({0, 1, 0});
    LookAt({0, 0, 0});
    engine::Picture picture = Draw();
    EXPECT_EQ(GetRed(picture, 32, 8), 0);
    EXPECT_EQ(GetRed(picture, 40, 56), 255);

    renderer.SetBlendWeight(size_t(renderer.FindBlendShape("narrow")), 1);
    picture = Draw();
    EXPECT_EQ(GetRed(picture, 40, 56), 0);
    EXPECT_EQ(GetRed(picture, 24, 56), 255);
    // Vertex 2 starts at (1, 1, 0); the blend shape takes it to (0, 1, 0) and the bone to (0, 2,
    // 0).
    EXPECT_EQ(renderer.BakeMesh().positions[2], Vector3(0, 2, 0));
}

TEST_F(MeshTest, CamerasDrawIntoTexturesAndConvertPlaces) {
    Show(MakeSquare({1, 1, 1}), {0, 0, 0});
    Camera& camera = LookAt({0, 0, 0});
    const auto texture = std::make_shared<engine::RenderTexture>(32, 16);
    camera.SetTarget(Asset<engine::Texture>(std::static_pointer_cast<engine::Texture>(texture)));
    // A clear ground lets alpha tell the square from what is empty. At 4 pixels to the metre the
    // square covers columns 12 to 20.
    camera.clearColour = {0, 0, 0, 0};
    EXPECT_FALSE(texture->IsCreated());
    Draw();
    EXPECT_TRUE(texture->IsCreated());
    const engine::Picture picture = texture->TakePicture();
    EXPECT_EQ(picture.At(16, 8)[3], 255);
    EXPECT_EQ(picture.At(2, 8)[3], 0);

    camera.isOrthographic = false;
    // The right half of 32 x 16 has its middle at (24, 8). The place lies a little right of it and
    // below, and 5 - 1 = 4 metres from the camera.
    camera.SetViewport({0.5f, 0, 0.5f, 1});
    const Vector3 place(0.3f, -0.2f, 1);
    const Vector3 screen = camera.WorldToScreen(place);
    EXPECT_GT(screen.x, 24); // x grows to the right
    EXPECT_LT(screen.y, 8);
    EXPECT_FLOAT_EQ(screen.z, 4);
    EXPECT_NEAR(glm::distance(camera.ScreenToWorld(screen), place), 0, 1e-4f);
    // At z = 9 the point is behind the camera, which a negative depth tells.
    EXPECT_LT(camera.WorldToScreen({0, 0, 9}).z, 0);
}

TEST_F(MeshTest, CamerasShareATextureWithSoftEdgesAndWithout) {
    Show(MakeSquare({1, 0, 0}), {0, 0, 0});
    Show(MakeSquare({0, 0, 1}), {100, 0, 0});
    const auto texture = std::make_shared<engine::RenderTexture>(32, 32);
    for (const float side : {0.f, 0.5f}) {
        // The left half sees the red square at 0 and the right half the blue one at 0.5 * 200 =
        // 100. Neither camera may wipe out the other's half.
        Camera& camera = LookAt({side * 200, 0, 0});
        camera.SetTarget(Asset<engine::Texture>(std::static_pointer_cast<engine::Texture>(texture)));
        camera.SetViewport({side, 0, 0.5f, 1});
        camera.depth = side;
    }
    const int usual = engine::RenderQuality::GetLevel();
    // The usual level comes last, so the loop leaves the quality as it found it.
    for (const int level : {0, usual}) {
        engine::RenderQuality::SetLevel(level);
        // Releasing the texture has it created again under the new level.
        texture->Release();
        Draw();
        const engine::Picture picture = texture->TakePicture();
        EXPECT_EQ(GetRed(picture, 8, 16), 255) << level;
        EXPECT_EQ(GetBlue(picture, 24, 16), 255) << level;
    }
}

TEST_F(MeshTest, RaysHitTheNearestFrontSide) {
    Mesh mesh = *MakeSquare({});
    // A copy is needed, since adding to the positions while walking through them would invalidate
    // the loop.
    const Mesh other = mesh;
    for (const Vector3& position : other.positions)
        mesh.positions.push_back(position - Vector3(0, 0, 1));
    mesh.parts.push_back({4, 5, 6, 4, 6, 7});
    mesh.MarkChanged();
    const engine::MeshRays rays(mesh);
    const auto hit = rays.Cast({0.5f, -0.25f, 3}, {0, 0, -1});
    ASSERT_TRUE(hit);
    EXPECT_FLOAT_EQ(hit->distance, 3);
    EXPECT_EQ(hit->triangle, 0);
    // Triangles are counted through all parts. The ray starts between the squares, so it meets the
    // first triangle of the second part, number 2.
    EXPECT_EQ(rays.Cast({0.5f, -0.25f, -0.5f}, {0, 0, -1})->triangle, 2);
    EXPECT_FALSE(rays.Cast({0.5f, -0.25f, -3}, {0, 0, 1}));       // from behind
    EXPECT_FALSE(rays.Cast({0.5f, -0.25f, 3}, {0, 0, -1}, 2.5f)); // too far
    EXPECT_FALSE(rays.Cast({1.5f, 0, 3}, {0, 0, -1}));

    // Vertex 4 belongs to both triangles of the rear square, so neither can be hit any more.
    mesh.positions[4].x = std::numeric_limits<float>::quiet_NaN();
    EXPECT_FALSE(engine::MeshRays(mesh).Cast({0.5f, -0.25f, -0.5f}, {0, 0, -1}));
}

struct Tailor final : engine::Component {
    static void Describe(engine::Describer<Tailor>& type) { type.Base<Component>().Field<&Tailor::hand>("hand"); }
    engine::Ref<SceneObject> hand;
};

TEST_F(MeshTest, ScenesNameThePartsOfModels) {
    engine::RegisterEngineTypes();
    engine::RegisterTypes<Tailor>();
    // The scene text has no object called "root". It comes with the model, so the reference can be
    // filled only once the model's parts exist.
    test::LoadSceneText(
        R"([{"name": "Woman", "transform": {}, "Tailor": {"hand": "root"}, "ModelObject": {"model": "characters/woman"}}])");
    SceneObject& woman = *engine::FindObjectByName("Woman");
    EXPECT_EQ(woman.GetComponent<Tailor>()->hand, woman.FindBelow("root"));

    SceneObject& twin = engine::Clone(woman);
    RunFrames();
    // The model's parts must not be made a second time for the clone, and its reference must lead
    // to its own root, not the first woman's.
    EXPECT_EQ(twin.GetChildren().size(), woman.GetChildren().size());
    EXPECT_EQ(twin.GetComponent<Tailor>()->hand, twin.FindBelow("root"));
    twin.GetComponent<engine::ModelObject>()->SetModel(Asset<engine::Model>("characters/man"));
    EXPECT_TRUE(twin.FindBelow("hand.L"));
    // The new model replaces the old parts, so the reference to one of them becomes empty.
    EXPECT_FALSE(twin.GetComponent<Tailor>()->hand);
}

TEST_F(MeshTest, ModelsReadAheadAreTakenByWhoAsksFirst) {
    engine::RegisterEngineTypes();
    test::LoadSceneText(
        R"([{"name": "Boot", "transform": {}, "ModelsAhead": {"m_models": ["characters/woman", "characters/man"]}}])");
    const Asset<engine::Model> woman("characters/woman");
    ASSERT_TRUE(woman);
    EXPECT_EQ(woman->bones.size(), 46);
    EXPECT_FALSE(woman->shapes[0].materials.empty());
    // The Asset above already took the woman that was read ahead, so nothing is left for a second
    // taker. Nobody has asked for the man yet.
    EXPECT_FALSE(engine::ModelsAhead::Take("characters/woman"));
    EXPECT_TRUE(engine::ModelsAhead::Take("characters/man"));
    TakeLog();
    test::LoadSceneText(R"([{"name": "Boot", "transform": {}, "ModelsAhead": {"m_models": ["characters/ghost"]}}])");
    EXPECT_THAT(TakeLog(), testing::ElementsAre(testing::HasSubstr("ghost")));
}

// Every file that players download may arrive broken.
TEST_F(MeshTest, BrokenModelsAreRefused) {
    const auto file = engine::ReadFile(engine::Folders::GetContent() / "characters/woman.glb");
    ASSERT_TRUE(file);
    const auto whole = engine::ReadModel(*file, "characters/woman");
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->bones.size(), 46);
    EXPECT_THAT(whole->motions, testing::SizeIs(3));
    TakeLog();

    EXPECT_FALSE(engine::ReadModel("", "empty"));
    EXPECT_FALSE(engine::ReadModel(file->substr(0, file->size() / 2), "half"));
    const size_t textSize = 60000;
    for (size_t i = 0; i < 400; ++i) { // one wrong digit or letter somewhere in its table of contents
        std::string broken = *file;
        // In a GLB file the JSON starts after 12 bytes of file header and 8 of chunk header. 7919
        // shares no factor with 60000, so the 400 places all differ. The file must have at least
        // 60020 bytes.
        char& character = broken[20 + (i * 7919) % textSize];
        character = character >= '0' && character <= '9' ? '9' : 'x';
        // The result does not matter, as some changes leave a readable model. Reading just has to
        // come back.
        engine::ReadModel(broken, "wrong");
    }
    TakeLog();
}

TEST_F(MeshTest, ShadowsLieUnderBothFeetInOneMeshAndShrinkWhereAFootIsHigh) {
    engine::RegisterEngineTypes();
    // No object is named "Third", so the shadow has to manage with two of its three names.
    test::LoadSceneText(
        R"([{"name": "Dancer", "transform": {"position": [5, 1, 0]}, "ContactShadow": {"under": ["Left", "Right", "Third"]},
        "children": [{"name": "Left", "transform": {"position": [-1, 0, 0]}}, {"name": "Right", "transform": {"position": [1, 0.4, 0]}}]}])");
    RunFrames(2);
    const auto shadows = engine::FindObjectByName("Dancer")->GetComponentsInChildren<engine::SkinnedMeshRenderer>();
    ASSERT_EQ(shadows.size(), 1u);
    const Mesh::Bounds bounds = shadows.front()->BakeMesh().GetBounds();
    // Bounds are relative to the dancer, not the world. The shadow reaches 0.6 around the foot on
    // the ground and 0.3 around the one that is 0.4 higher.
    EXPECT_NEAR(bounds.low.x, -1 - 0.6f, 1e-3f);
    EXPECT_NEAR(bounds.high.x, 1 + 0.3f, 1e-3f);
    EXPECT_NEAR(bounds.high.y, 0, 0.01f);
}

} // namespace
