#include "engine/display/SceneRenderer.h"

#include "engine/core/Transform.h"
#include "engine/display/Camera.h"
#include "engine/display/GpuTimer.h"
#include "engine/display/GraphicsDevice.h"
#include "engine/display/Lighting.h"
#include "engine/display/MergedMeshes.h"
#include "engine/display/MeshRenderer.h"
#include "engine/display/RenderQuality.h"
#include "engine/display/RenderTexture.h"
#include "engine/display/SceneShaders.h"
#include "engine/display/Screen.h"
#include "engine/display/Window.h"

#include <GLES3/gl3.h>
#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/ext/matrix_transform.hpp>
#include <glm/geometric.hpp>
#include <span>
#include <tuple>
#include <vector>

namespace engine {

namespace {

constexpr Colour kBlack{0, 0, 0, 1};

// What one draw call takes.
struct Entry {
    std::span<const Asset<Material>> materials; // that its vertices choose from; all say the same about how it is drawn
    MeshRenderer* renderer;                     // none for merged ones
    const MergedMeshes::Group* group;
    size_t part;
    float distance;
    const Material& GetMaterial() const { return *materials.front(); }
};

struct State {
    MergedMeshes merged;
    std::vector<Entry> entries;
    std::vector<Vector4> boneRows;
    std::vector<Vector4> obstacleRows;
    std::vector<Vector4> surfaceRows;
    std::vector<Camera*> cameras;
    void (*drawCanvases)(const Camera&, const Matrix4&) = nullptr;
    void (*findCovers)(std::vector<Rect>&) = nullptr;
    std::vector<Rect> covers;
    RenderTexture world{1, 1}; // has smooth edges, which the window has not, and on many screens fewer pixels
    Rect worldArea;            // of the screen, that it was drawn for
    bool worldIsDrawn = false;
    bool screenIsClear = false; // in the frame that is drawn
    bool isResting = false;     // no camera on the screen draws anew: what they saw last is kept
    bool isKept = false;
    Vector2 screenSize{0, 0};
};
State& TheState() {
    static auto* state = new State;
    return *state;
}

Vector4 ToVector(const Colour& colour, float factor = 1) {
    return {colour.r * factor, colour.g * factor, colour.b * factor, colour.a};
}

RenderTexture* GetRenderTexture(const Camera& camera) {
    return dynamic_cast<RenderTexture*>(camera.GetTarget().Get());
}

bool ShowsLayer(const Camera& camera, int layer) {
    return camera.layers >> layer & 1;
}

void CollectEntries(const Camera& camera, std::vector<Entry>& entries) {
    entries.clear();
    const Vector3 eye = camera.GetTransform().GetPosition();
    for (const auto& group : TheState().merged.GetGroups())
        if (ShowsLayer(camera, group->look.layer))
            entries.push_back({group->materials, nullptr, group.get(), 0, glm::distance(group->middle, eye)});
    for (MeshRenderer* renderer : MeshRenderer::GetVisible()) {
        if (MergedMeshes::Has(*renderer) || !renderer->GetMesh() || !ShowsLayer(camera, renderer->GetObject().GetLayer()))
            continue;
        const float distance = glm::distance(renderer->GetTransform().GetPosition(), eye);
        const size_t count = std::min(renderer->GetMaterials().size(), renderer->GetMesh()->parts.size());
        for (size_t part = 0; part < count; ++part)
            if (const Asset<Material>& material = renderer->GetMaterials()[part]; material && !MergedMeshes::IsFaded(*material))
                entries.push_back({{&material, 1}, renderer, nullptr, part, distance});
    }
    // Solid things first, from front to back; then what lets others shine through, in its order and from back to front.
    const auto keyOf = [](const Entry& entry) {
        const Material& material = entry.GetMaterial();
        const bool isSolid = material.blend == Material::Blend::Opaque;
        return std::tuple(!isSolid, material.order, isSolid ? entry.distance : -entry.distance, &material);
    };
    std::sort(entries.begin(), entries.end(), [&](const Entry& a, const Entry& b) { return keyOf(a) < keyOf(b); });
}

void SetLight(const Shader& shader) {
    const Lighting& lighting = Lighting::Get();
    const DirectionalLight* light = DirectionalLight::FindActive();
    static const Vector3 kUsualDirection = glm::normalize(Vector3(-0.45f, 0.75f, 0.75f)); // from the upper left
    shader.Set(Uniform::KeyDirection, Vector4(light ? -light->GetTransform().GetForward() : kUsualDirection, 0));
    shader.Set(Uniform::KeyColour, light ? ToVector(light->colour, light->intensity) : Vector4(0.8f, 0.74f, 0.68f, 1));
    shader.Set(Uniform::Sky, ToVector(lighting.sky));
    shader.Set(Uniform::Horizon, ToVector(lighting.horizon));
    shader.Set(Uniform::Ground, ToVector(lighting.ground));
    shader.Set(Uniform::FogColour,
               ToVector({lighting.fogColour.r, lighting.fogColour.g, lighting.fogColour.b, lighting.hasFog ? 1.f : 0.f}));
    const float length = std::max(lighting.fogEnd - lighting.fogStart, 0.001f);
    shader.Set(Uniform::FogRange, Vector4(lighting.fogStart, 1 / length, 0, 0));
}

// As the shader wants a surface: see there.
void AddSurfaceRows(const Material& material, std::vector<Vector4>& rows) {
    const Asset<Texture>& texture = material.GetTexture("_MainTex");
    const float alphaMeans = !texture ? 0.f : texture->hasOpacity ? 1.f : -1.f;
    const bool isWater = material.shader == "Water";
    rows.push_back(ToVector(material.GetColour(isWater ? "_DepthGradientShallow" : "_BaseColor")));
    rows.emplace_back(material.GetFloat("_Roughness", 0.7f), material.GetFloat("_Metallic"), material.GetFloat("_Gloss", 1),
                      alphaMeans);
    if (isWater)
        rows.push_back(ToVector(material.GetColour("_DepthGradientDeep")));
    else
        rows.push_back(material.HasKeyword("_EMISSION") ? ToVector(material.GetColour("_EmissionColor")) : Vector4(0));
}

void SetMaterials(const Shader& shader, std::span<const Asset<Material>> materials) {
    std::vector<Vector4>& rows = TheState().surfaceRows;
    rows.clear();
    for (const Asset<Material>& material : materials)
        AddSurfaceRows(*material, rows);
    shader.Set(Uniform::Surfaces, rows);
    const Material& first = *materials.front();
    GraphicsDevice::BindTexture(0, first.GetTexture("_MainTex").Get());
    const bool isSolid = first.blend == Material::Blend::Opaque;
    GraphicsDevice::SetState({.blend = first.blend, .usesDepth = true, .writesDepth = isSolid, .isTwoSided = first.isTwoSided});
}

void DrawEntries(const std::vector<Entry>& entries, const Camera& camera) {
    const Vector3 eye = camera.GetTransform().GetPosition();
    const Matrix4 view = camera.GetProjection() * camera.GetView();
    std::vector<Vector4>& bones = TheState().boneRows;
    std::vector<Vector4>& obstacles = TheState().obstacleRows;
    const Shader* lastShader = nullptr;
    for (const Entry& entry : entries) {
        bones.clear();
        if (entry.group)
            MergedMeshes::AddBoneRows(*entry.group, eye, bones);
        else
            entry.renderer->AddBoneRows(eye, bones);
        const bool isSkinned = entry.group ? entry.group->look.isSkinned : bones.size() > 3;
        Shader& shader = FindSceneShader(entry.GetMaterial().shader, isSkinned);
        if (&shader != lastShader) {
            if (!shader.Use())
                continue;
            shader.Set(Uniform::Matrix, view);
            SetLight(shader);
            lastShader = &shader;
        }
        SetMaterials(shader, entry.materials);
        shader.Set(Uniform::Bones, std::span<const Vector4>(bones).first(std::min<size_t>(bones.size(), kMostBones * 3)));
        if (isSkinned) {
            obstacles.clear();
            if (entry.renderer)
                entry.renderer->AddObstacleRows(eye, obstacles);
            if (obstacles.empty())
                obstacles.emplace_back(0); // nothing is in its way
            shader.Set(Uniform::Obstacles, obstacles);
        }
        (entry.group ? entry.group->buffers : entry.renderer->GetBuffers()).Draw(entry.part);
    }
}

} // namespace

void SceneRenderer::SetCanvasDrawer(void (*draw)(const Camera& camera, const Matrix4& view)) {
    TheState().drawCanvases = draw;
}
void SceneRenderer::SetCoverFinder(void (*find)(std::vector<Rect>& covers)) {
    TheState().findCovers = find;
}

namespace {

// Cards that draw tile by tile begin with an empty screen then, and need not fetch what it showed before.
void BeginScreen() {
    GraphicsDevice::SetTarget(nullptr);
    if (!std::exchange(TheState().screenIsClear, true))
        GraphicsDevice::Clear(&kBlack, true);
}

RenderTexture& GetWorldTarget(float scale) {
    State& state = TheState();
    const Vector2 size = Screen::GetSize() * scale;
    const int width = int(std::lround(size.x)), height = int(std::lround(size.y));
    if (state.world.GetWidth() != width || state.world.GetHeight() != height)
        state.world.SetSize(width, height);
    if (!std::exchange(state.worldIsDrawn, true)) {
        GraphicsDevice::SetTarget(&state.world);
        GraphicsDevice::Clear(&kBlack, true);
        state.worldArea = {};
    }
    return state.world;
}

// Draws nothing behind what hides the lower end of the area, until the next viewport is set, and nothing of the world behind
// other covers, until the depth is cleared. Gives what is left of the area.
Rect LeaveOut(const Rect& area, const std::vector<Rect>& covers, float scale) {
    constexpr float kSeam = 4; // pixels that a coarser picture may show beside a cover
    const auto limit = [&](float left, float bottom, float right, float top) {
        const auto x = GLint(std::ceil(std::max(left, area.x) * scale)), y = GLint(std::ceil(std::max(bottom, area.y) * scale));
        const auto width = GLsizei(std::min(right, area.Right()) * scale) - x,
                   height = GLsizei(std::min(top, area.Top()) * scale) - y;
        glScissor(x, y, std::max(width, 0), std::max(height, 0));
    };
    GraphicsDevice::SetState({.writesDepth = true});
    glClearDepthf(0);
    float low = area.y;
    for (const Rect& cover : covers) {
        limit(cover.x + kSeam, cover.y + kSeam, cover.Right() - kSeam, cover.Top() - kSeam);
        glClear(GL_DEPTH_BUFFER_BIT);
        if (cover.x < area.x + 1 && cover.Right() > area.Right() - 1 && cover.y < low + 1)
            low = std::max(low, cover.Top() - kSeam);
    }
    glClearDepthf(1);
    limit(area.x, low, area.Right(), area.Top());
    return {area.x, low, area.width, std::max(area.Top() - low, 0.f)};
}

Rect Unite(const Rect& one, const Rect& other) {
    if (one.width <= 0 || one.height <= 0)
        return other;
    const float x = std::min(one.x, other.x), y = std::min(one.y, other.y);
    return {x, y, std::max(one.Right(), other.Right()) - x, std::max(one.Top(), other.Top()) - y};
}

// What follows goes to the same target.
void DrawCamera(const Camera& camera) {
    RenderTexture* target = GetRenderTexture(camera);
    if (!GraphicsDevice::IsOpen() && target)
        target->Begin();
    // Textures are kept and shown later, so they are drawn in frames without a picture too.
    if (!GraphicsDevice::IsOpen() || (!target && !Window::IsDrawing()))
        return;
    // A hidden screen is smooth itself, and its pictures have time. Layers are counted where they are seen.
    const bool isDirect = Window::IsHidden() || GraphicsDevice::IsCountingLayers();
    const float scale = target || isDirect ? 1 : RenderQuality::GetRenderScale();
    if (!target && (!isDirect || TheState().isResting))
        target = &GetWorldTarget(scale);
    target ? GraphicsDevice::SetTarget(target) : BeginScreen();
    Rect area = camera.GetPixelRect();
    GraphicsDevice::SetViewport({area.x * scale, area.y * scale, area.width * scale, area.height * scale});
    if (camera.clear != Camera::Clear::Nothing)
        GraphicsDevice::Clear(camera.clear == Camera::Clear::Colour ? &camera.clearColour : nullptr, true);
    State& state = TheState();
    // A picture that is kept may be seen whole later.
    if (!GetRenderTexture(camera) && !state.isResting && state.findCovers) {
        state.findCovers(state.covers);
        area = LeaveOut(area, state.covers, scale);
    }
    if (target == &state.world)
        state.worldArea = Unite(state.worldArea, area);
    CollectEntries(camera, state.entries);
    DrawEntries(state.entries, camera);
    if (state.drawCanvases) {
        const Matrix4 toEye = glm::translate(Matrix4(1), -camera.GetTransform().GetPosition());
        state.drawCanvases(camera, camera.GetProjection() * camera.GetView() * toEye);
    }
}

bool IsOnScreen(const Camera* camera) {
    return !camera->GetTarget();
}

// Nothing that was drawn on the screen before can be seen any more.
bool HidesOthers(const Camera* camera) {
    const Rect& area = camera->GetViewport();
    return IsOnScreen(camera) && camera->clear == Camera::Clear::Colour && area.x <= 0 && area.y <= 0 && area.Right() >= 1 &&
           area.Top() >= 1;
}

// In the order in which they draw: what they draw into textures may be seen on the screen.
void CollectCameras(std::vector<Camera*>& cameras) {
    cameras.clear();
    for (Object* object : TypeOf<Camera>().GetInstances())
        if (auto* camera = static_cast<Camera*>(object); camera->Exists() && camera->IsActiveAndEnabled())
            cameras.push_back(camera);
    const auto keyOf = [](const Camera* camera) { return std::tuple(IsOnScreen(camera), camera->depth, camera->GetId().slot); };
    std::sort(cameras.begin(), cameras.end(), [&](const Camera* a, const Camera* b) { return keyOf(a) < keyOf(b); });
}

// Puts the world below the UI that is drawn next.
void ShowWorld() {
    State& state = TheState();
    const bool isShown = std::exchange(state.worldIsDrawn, false) || (state.isKept && Window::IsDrawing());
    state.isKept = state.isResting && isShown;
    if (Window::IsDrawing())
        BeginScreen();
    else if (GraphicsDevice::IsOpen())
        GraphicsDevice::SetTarget(nullptr);
    if (!isShown)
        return state.world.Release();
    const Rect& seen = state.worldArea; // a quarter of the screen in levels
    glScissor(GLint(seen.x), GLint(seen.y), GLsizei(std::ceil(seen.width)) + 1, GLsizei(std::ceil(seen.height)) + 1);
    GraphicsDevice::DrawOver(state.world);
    GraphicsDevice::SetTarget(nullptr); // the whole of it
    if (state.isKept)
        state.world.KeepOnlyPicture();
}

} // namespace

void SceneRenderer::Draw(const Camera& camera) {
    DrawCamera(camera);
    if (!GraphicsDevice::IsOpen())
        return;
    GraphicsDevice::SetTarget(nullptr);
    if (RenderTexture* const still = GetRenderTexture(camera))
        still->KeepOnlyPicture();
}

void SceneRenderer::DrawCameras() {
    State& state = TheState();
    state.screenIsClear = false;
    if (Window::IsDrawing() && !Window::IsHidden())
        GpuTimer::Begin();
    std::vector<Camera*>& cameras = state.cameras;
    CollectCameras(cameras);
    auto first = std::ranges::find_if(cameras, &IsOnScreen); // those on the screen are the last ones
    if (GraphicsDevice::IsOpen())
        state.merged.Refresh(MeshRenderer::GetVisible(),
                             first == cameras.end() ? Vector3(0, 0, 0) : (*first)->GetTransform().GetPosition());
    if (const auto front = std::find_if(cameras.rbegin(), cameras.rend(), &HidesOthers); front != cameras.rend())
        first = cameras.erase(first, std::prev(front.base()));
    state.isResting = first != cameras.end() && std::all_of(first, cameras.end(), std::mem_fn(&Camera::rests));
    state.isKept &= state.isResting && state.screenSize == Screen::GetSize();
    state.screenSize = Screen::GetSize();
    for (const Camera* camera : cameras)
        if (!state.isKept || !IsOnScreen(camera))
            DrawCamera(*camera);
    ShowWorld();
}

} // namespace engine
