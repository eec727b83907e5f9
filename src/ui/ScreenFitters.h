// Fit parts of the UI to screens of other shapes, beyond what anchors do.
#pragma once
#include "engine/canvas/LayoutGroups.h"
#include "engine/core/RectTransform.h"
#include "framework/Singleton.h"

#include <vector>

namespace game {

// The screen as it was when the game began, in pixels.
class DeviceScreenHandler final : public SceneSingleton<DeviceScreenHandler> {
public:
    static void Describe(engine::Describer<DeviceScreenHandler>& type) { type.Base<Component>(); }
    void WhenCreated() override;

    const engine::Rect& GetSafeArea() const { return m_safeArea; }
    const engine::Rect& GetScreenSize() const { return m_screenSize; }

private:
    engine::Rect m_safeArea;
    engine::Rect m_screenSize;
};

// Like the engine's SafeArea, once, with children that reach out over the margins all the same, such as backgrounds.
class SafeAreaScaler final : public engine::Component {
public:
    static void Describe(engine::Describer<SafeAreaScaler>& type);
    void WhenStarted() override { ApplySafeArea(); }
    void ApplySafeArea();

private:
    std::vector<engine::Ref<engine::RectTransform>> m_objectsToReverse;
};

// Moves a rectangle on certain devices, and tells analytics of screens with a notch.
class UIDeviceHandler final : public engine::Component {
public:
    enum class DeviceModel { Unknown, iMac, iPhoneX, OnePlus6 };
    struct RectPositions {
        float m_left = 0, m_right = 0, m_top = 0, m_bottom = 0, m_posX = 0, m_posY = 0, m_width = 0, m_height = 0;
        static void Describe(engine::Describer<RectPositions>& type);
    };
    struct GenericDeviceOverride {
        std::vector<DeviceModel> deviceModel;
        RectPositions offset;
        static void Describe(engine::Describer<GenericDeviceOverride>& type);
    };
    static void Describe(engine::Describer<UIDeviceHandler>& type);
    void WhenStarted() override;

    static DeviceModel GetDeviceModel();
    // The first override for this device.
    void HandleOffset();
    void SafeAreaAnalytic() const;

private:
    std::vector<GenericDeviceOverride> m_genericDeviceOverrides;
    bool m_layoutApplied = false;
};

// Sizes its rectangle once, as soon as what it depends on has a size.
class UIScaler final : public engine::Component {
public:
    enum class ScaleMode { None, ScaleWidthToHight, ScaleHeightToWidth, ScaleGridToHeight, ScaleGridToWidth };
    static void Describe(engine::Describer<UIScaler>& type);
    void EachLateFrame() override;

private:
    bool ScaleUI();

    ScaleMode m_scaleMode = ScaleMode::None;
    float m_scale = 1;
    bool m_setPreferredWidthToParent = false;
    bool m_setPreferredHeightToParent = false;
    bool m_sizeSet = false;
};

// Scales its rectangle, whose size stays, to that of its parent.
class UIScaleToParent final : public engine::Component {
public:
    static void Describe(engine::Describer<UIScaleToParent>& type);
    void EachLateFrame() override;

private:
    bool m_max = false; // by the larger factor in both directions
};

// A part of the parent's width, but never more than so much.
class TransformWidthLimiter final : public engine::Component {
public:
    static void Describe(engine::Describer<TransformWidthLimiter>& type);
    void EachLateFrame() override;

private:
    float m_widthFraction = 0.75f;
    float m_maxWidth = 1000;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::UIDeviceHandler::DeviceModel> {
    static constexpr EnumerationValue values[] = {{"Unknown", 0}, {"iMac", 1}, {"iPhoneX", 2}, {"OnePlus6", 3}};
};
template <>
struct engine::EnumerationNames<game::UIScaler::ScaleMode> {
    static constexpr EnumerationValue values[] = {
        {"None", 0}, {"ScaleWidthToHight", 1}, {"ScaleHeightToWidth", 2}, {"ScaleGridToHeight", 3}, {"ScaleGridToWidth", 4}};
};
