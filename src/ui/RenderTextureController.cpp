/*
 * Runs a camera that draws into a texture by a list of requests, each with an id and a number of
 * pictures. Adding and removing requests goes through SetCameraState, which switches the camera
 * and passes the state on to the slave. EachLateFrame counts the requests down as new pictures
 * appear and stops the camera after the last one. A deliberate release is marked in m_discarded,
 * so that it isn't taken for a loss.
 */
#include "ui/RenderTextureController.h"

#include "engine/display/Screen.h"

#include <algorithm>

namespace game {

namespace {
constexpr const char* kOwnID = "RenderTextureController";
} // namespace

void RenderTextureController::Describe(engine::Describer<RenderTextureController>& type) {
    type.Base<Component>()
        .Field<&RenderTextureController::m_camera>("m_camera")
        .Field<&RenderTextureController::m_initialFramesToRender>("m_initialFramesToRender")
        .Field<&RenderTextureController::m_slave>("m_slave")
        .Field<&RenderTextureController::m_slaveID>("m_slaveID")
        .Field<&RenderTextureController::m_discardOnDisable>("m_discardOnDisable")
        .Field<&RenderTextureController::m_discardOnDestroy>("m_discardOnDestroy")
        .Field<&RenderTextureController::m_discardDepth>("m_discardDepth")
        .Field<&RenderTextureController::m_widthScale>("m_widthScale")
        .Field<&RenderTextureController::m_heightScale>("m_heightScale")
        .Action("UpdateTexture", &RenderTextureController::UpdateTexture)
        .Action("ClearAllRequests", &RenderTextureController::ClearAllRequests);
}

engine::RenderTexture* RenderTextureController::GetTexture() const {
    return m_camera ? dynamic_cast<engine::RenderTexture*>(m_camera->GetTarget().Get()) : nullptr;
}

void RenderTextureController::WhenEnabled() {
    engine::RenderTexture* const texture = GetTexture();
    if (!texture)
        return SetEnabled(false);
    const engine::Vector2 screen = engine::Screen::GetSize();
    // Cut down to whole pixels: 1125 at a scale of 0.5 gives 562.
    const int width = int(screen.x * m_widthScale), height = int(screen.y * m_heightScale);
    if (texture->GetWidth() != width || texture->GetHeight() != height)
        texture->SetSize(width, height);
    m_lastFrame = texture->GetUpdateCount();
    // Requests can outlive a disable when m_discardOnDisable is off, so the camera follows the
    // list.
    SetCameraState(!m_requests.empty());
    // A count of 0 would mean a request without an end, so only a positive one starts by itself.
    if (m_initialFramesToRender > 0)
        UpdateTexture();
}

void RenderTextureController::WhenDisabled() {
    if (!m_discardOnDisable)
        return;
    // Cleared first, because stopping the camera may still work on the texture that Release then
    // gives up.
    ClearAllRequests();
    Release();
}

void RenderTextureController::WhenDestroyed() {
    if (m_discardOnDestroy)
        Release();
}

void RenderTextureController::Release() {
    if (engine::RenderTexture* const texture = GetTexture())
        texture->Release();
    m_discarded = true;
}

void RenderTextureController::RequestForFrames(const std::string& id, int frames) {
    SetCameraState(true);
    // Counts aren't added up: 5 after 2 leaves 5, and 0 turns a counted request into a lasting
    // one.
    const auto request = std::ranges::find(m_requests, id, &EnableRequest::ID);
    if (request != m_requests.end())
        request->Frames = frames;
    else
        m_requests.push_back({id, frames});
}

void RenderTextureController::RemoveRequest(const std::string& id) {
    const auto request = std::ranges::find(m_requests, id, &EnableRequest::ID);
    if (request != m_requests.end())
        m_requests.erase(request);
    SetCameraState(!m_requests.empty());
}

void RenderTextureController::ClearAllRequests() {
    m_requests.clear();
    SetCameraState(false);
}

void RenderTextureController::UpdateTexture() {
    RequestForFrames(kOwnID, m_initialFramesToRender);
}

void RenderTextureController::SetCameraState(bool isOn) {
    constexpr int kFramesAfterwards = 2;
    if (m_camera)
        m_camera->SetEnabled(isOn);
    // While this camera runs, the slave holds a lasting request. On stopping, the same id is
    // changed to two more pictures, so the slave's request ends by itself.
    if (m_slave)
        m_slave->RequestForFrames(m_slaveID, isOn ? 0 : kFramesAfterwards);
    if (isOn)
        m_discarded = false;
    else if (engine::RenderTexture* const texture = m_discardDepth ? GetTexture() : nullptr)
        texture->KeepOnlyPicture();
}

void RenderTextureController::EachLateFrame() {
    constexpr int kFramesAfterLoss = 2;
    const engine::RenderTexture* const texture = GetTexture();
    if (!texture)
        return;
    if (!texture->IsCreated() && !m_discarded && m_requests.empty()) // the device took it away
        RequestForFrames(kOwnID, kFramesAfterLoss);
    // A frame in which the texture got no new picture doesn't count against the requests.
    if (m_requests.empty() || std::exchange(m_lastFrame, texture->GetUpdateCount()) == texture->GetUpdateCount())
        return;
    // A request for 2 goes to 1, then with the next picture to 0, and is erased; one that already
    // holds 0 is passed over and lasts.
    std::erase_if(m_requests, [](EnableRequest& request) { return request.Frames > 0 && --request.Frames == 0; });
    if (m_requests.empty())
        SetCameraState(false);
}

engine::Asset<engine::Texture> RenderTextureController::Snapshot() {
    engine::RenderTexture* const texture = GetTexture();
    if (!texture)
        return nullptr;
    const auto copy = std::make_shared<engine::Texture>(texture->GetWidth(), texture->GetHeight());
    copy->GetPixels() = texture->TakePicture().pixels;
    return engine::Asset<engine::Texture>(copy);
}

} // namespace game
