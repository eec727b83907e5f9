// A camera that draws into a texture costs only while somebody wants new pictures.
#pragma once
#include "engine/display/Camera.h"
#include "engine/display/RenderTexture.h"

#include <string>
#include <vector>

namespace game {

class RenderTextureController final : public engine::Component {
public:
    static void Describe(engine::Describer<RenderTextureController>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;
    void EachLateFrame() override;

    engine::Camera* Camera() const { return m_camera.Get(); }
    // So many pictures; a later request of the same id takes the place of the first.
    void RequestForFrames(const std::string& id, int frames);
    // Until the request is taken back.
    void AddRequest(const std::string& id) { RequestForFrames(id, 0); }
    void RemoveRequest(const std::string& id);
    void ClearAllRequests();
    void UpdateTexture();
    // A copy of what the texture shows, as a texture of its own.
    engine::Asset<engine::Texture> Snapshot();

private:
    struct EnableRequest {
        std::string ID;
        int Frames; // 0: until it is removed
    };
    void SetCameraState(bool isOn);
    void Release();

    engine::Ref<engine::Camera> m_camera;
    int m_initialFramesToRender = 2;
    engine::Ref<RenderTextureController> m_slave; // draws while this one does
    std::string m_slaveID;
    bool m_discardOnDisable = false;
    bool m_discardOnDestroy = true;
    bool m_discardDepth = true; // whenever the camera stops
    float m_widthScale = 1;     // of the screen
    float m_heightScale = 1;

    engine::RenderTexture* GetTexture() const;
    uint32_t m_lastFrame = 0; // the texture's count of pictures when it was seen last
    std::vector<EnableRequest> m_requests;
    bool m_discarded = false; // on purpose
};

} // namespace game
