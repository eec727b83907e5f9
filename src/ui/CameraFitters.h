// What fits cameras, and canvases in front of them, to the shape of the screen.
#pragma once
#include "engine/display/Camera.h"

namespace game {

class RenderTextureController;

// Beside a camera: a plane at that distance fills its view.
class CameraViewAdjust final : public engine::Component {
public:
    static void Describe(engine::Describer<CameraViewAdjust>& type);
    void EachLateFrame() override;

private:
    float m_minFieldOfView = 10;
    float m_maxFieldOfView = 170;
    float m_planeDistance = 1;
    float m_planeWidth = 1;
    float m_planeHeight = 1;
    bool m_dontShowOutsidePlane = false;
};

// Beside a camera that draws into a texture of another shape than what shows it.
class CameraAspectRatio final : public engine::Component {
public:
    enum class Mode { Fixed, Screen }; // Screen: times that of the screen
    static void Describe(engine::Describer<CameraAspectRatio>& type);
    void EachLateFrame() override;

private:
    float m_aspect = 1;
    Mode m_mode = Mode::Fixed;
};

// Beside a canvas in the world: as large as its camera sees there.
class CanvasScaleFromCamera final : public engine::Component {
public:
    static void Describe(engine::Describer<CanvasScaleFromCamera>& type);
    void EachLateFrame() override;

private:
    float m_planeDistance = 1;
    engine::Ref<engine::Camera> m_camera;
    float m_maxWidth = 10000;
    float m_maxHeight = 10000;
    engine::Ref<RenderTextureController> m_renderTextureController;
};

// Beside a camera: its picture stands still while something in front of it needs all the device's strength.
class CameraStopper final : public engine::Component {
public:
    static constexpr std::string_view RENDER_PAUSE_MESSAGE = "PAUSE_RENDERING_3D";
    static constexpr std::string_view RENDER_RESUME_MESSAGE = "RESUME_RENDERING_3D";

    static void Describe(engine::Describer<CameraStopper>& type) { type.Base<Component>(); }
    void WhenCreated() override;
    void WhenDestroyed() override;
    bool RenderPause() { return SetResting(true); }
    bool RenderResume() { return SetResting(false); }

private:
    bool SetResting(bool rests);
};

} // namespace game

template <>
struct engine::EnumerationNames<game::CameraAspectRatio::Mode> {
    static constexpr EnumerationValue values[] = {{"Fixed", 0}, {"Screen", 1}};
};
