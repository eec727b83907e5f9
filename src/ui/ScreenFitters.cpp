/*
 * Adapts UI rectangles to the size, shape and safe area of the screen. DeviceScreenHandler records
 * the screen and its safe area when it is created, and SafeAreaScaler reads them from its
 * instance, so the handler must exist before the scaler starts. UIDeviceHandler shifts its
 * rectangle by the override for the device and then reports a reduced safe area. The other three
 * work in late frames: UIScaler until it has succeeded once, UIScaleToParent and
 * TransformWidthLimiter in each one, so that these two follow a parent that changes its size.
 */
#include "ui/ScreenFitters.h"

#include "engine/data/BuildFacts.h"
#include "engine/display/Screen.h"
#include "framework/MiscUtil.h"
#include "services/AnalyticsManager.h"

#include <algorithm>
#include <fmt/format.h>
#include <numeric>

namespace game {

using engine::Axis;
using engine::Json;
using engine::Rect;
using engine::RectTransform;
using engine::Vector2;

namespace {

// Null without a parent or when the parent has no rectangle; the callers then skip what they would
// take from it.
RectTransform* FindParentRect(const engine::Component& component) {
    const engine::SceneObject* const parent = component.GetObject().GetParent();
    return parent ? parent->FindRect() : nullptr;
}

Json ToJson(Vector2 value) {
    Json json = Json::Object();
    json.Set("x", value.x);
    json.Set("y", value.y);
    return json;
}

} // namespace

void DeviceScreenHandler::WhenCreated() {
    if (!RegisterInstance())
        return;
    const Vector2 size = engine::Screen::GetSize();
    m_screenSize = {0, 0, size.x, size.y};
    m_safeArea = engine::Screen::GetSafeArea();
    // A safe area that is larger than the screen in either direction makes no sense, so the whole
    // screen is used in its place.
    if (m_safeArea.width > size.x || m_safeArea.height > size.y)
        m_safeArea = m_screenSize;
}

void SafeAreaScaler::Describe(engine::Describer<SafeAreaScaler>& type) {
    type.Base<Component>().NeedsRect().Field<&SafeAreaScaler::m_objectsToReverse>("m_objectsToReverse");
}

// Turns the safe area into anchors, as fractions of the screen: with a height of 2000 and a safe
// area from 100 to 1900, they go to 0.05 and 0.95. The own anchors are set outright, but the
// listed rectangles are shifted from where they are, so a second call would push them out further.
void SafeAreaScaler::ApplySafeArea() {
    constexpr float kBeyond = 1.1f;
    const DeviceScreenHandler* const device = DeviceScreenHandler::Instance();
    if (!device)
        return;
    const Rect& safe = device->GetSafeArea();
    const Vector2 screen(device->GetScreenSize().width, device->GetScreenSize().height);
    const Vector2 low = Vector2(safe.x, safe.y) / screen, high = Vector2(safe.Right(), safe.Top()) / screen;
    GetRect().SetAnchorMin(low);
    GetRect().SetAnchorMax(high);
    for (const engine::Ref<RectTransform>& rect : m_objectsToReverse) {
        if (!rect)
            continue;
        // With margins of 0.05 at the bottom and the top, anchors of 0 and 1 become -0.055 and
        // 1.055.
        rect->SetAnchorMin(rect->GetAnchorMin() - low * kBeyond);
        rect->SetAnchorMax(rect->GetAnchorMax() + (Vector2(1, 1) - high) * kBeyond);
    }
}

void UIDeviceHandler::RectPositions::Describe(engine::Describer<RectPositions>& type) {
    type.Field<&RectPositions::m_left>("m_left")
        .Field<&RectPositions::m_right>("m_right")
        .Field<&RectPositions::m_top>("m_top")
        .Field<&RectPositions::m_bottom>("m_bottom")
        .Field<&RectPositions::m_posX>("m_posX")
        .Field<&RectPositions::m_posY>("m_posY")
        .Field<&RectPositions::m_width>("m_width")
        .Field<&RectPositions::m_height>("m_height");
}

void UIDeviceHandler::GenericDeviceOverride::Describe(engine::Describer<GenericDeviceOverride>& type) {
    type.Field<&GenericDeviceOverride::deviceModel>("deviceModel").Field<&GenericDeviceOverride::offset>("offset");
}

void UIDeviceHandler::Describe(engine::Describer<UIDeviceHandler>& type) {
    type.Base<Component>().NeedsRect().Field<&UIDeviceHandler::m_genericDeviceOverrides>("m_genericDeviceOverrides");
}

void UIDeviceHandler::WhenStarted() {
    // Comes first, because the report includes m_layoutApplied, which is set here.
    HandleOffset();
    SafeAreaAnalytic();
}

UIDeviceHandler::DeviceModel UIDeviceHandler::GetDeviceModel() {
    const std::string model = engine::BuildFacts::GetDeviceModel();
    // A tall, narrow screen counts as iPhoneX whatever the model is called.
    if (MiscUtil::IsTallNarrowScreen() || model == "iPhone X")
        return DeviceModel::iPhoneX;
    return model == "iMac14,2" ? DeviceModel::iMac : DeviceModel::Unknown;
}

void UIDeviceHandler::HandleOffset() {
    const DeviceModel model = GetDeviceModel();
    // The order of the overrides matters when a model is listed in more than one. Without a match
    // the rectangle stays as it is.
    const auto found = std::ranges::find_if(m_genericDeviceOverrides, [&](const GenericDeviceOverride& each) {
        return std::ranges::find(each.deviceModel, model) != each.deviceModel.end();
    });
    if (found == m_genericDeviceOverrides.end())
        return;
    const RectPositions& by = found->offset;
    RectTransform& rect = GetRect();
    rect.SetAnchoredPosition(rect.GetAnchoredPosition() + Vector2(by.m_posX, by.m_posY));
    rect.SetSizeDelta(rect.GetSizeDelta() + Vector2(by.m_width, by.m_height));
    // Positive values pull the edges inwards: 20 on the left and 20 on the right take 40 off the
    // width. Each step reads the rectangle afresh and so adds to what the steps before it have
    // left.
    rect.SetOffsetMin(rect.GetOffsetMin() + Vector2(by.m_left, by.m_bottom));
    rect.SetOffsetMax(rect.GetOffsetMax() - Vector2(by.m_right, by.m_top));
    m_layoutApplied = true;
}

void UIDeviceHandler::SafeAreaAnalytic() const {
    const Vector2 screen = engine::Screen::GetSize();
    const Rect safe = engine::Screen::GetSafeArea();
    // Only the sizes are compared; when the safe area fills the screen, there is nothing to
    // report.
    if (Vector2(safe.width, safe.height) == screen)
        return;
    // Reduces the ratio to its smallest numbers: 1125 and 2436 share the divisor 3, which gives
    // 375x812. The lower limit of 1 avoids a division by zero when both sizes are 0.
    const int width = int(screen.x), height = int(screen.y), divisor = std::max(std::gcd(width, height), 1);
    AnalyticsManager::SendEvent(AnalyticEvent("safeAreaViolation")
                                    .Add("screenResolution", ToJson(screen))
                                    .Add("safeAreaResolution", ToJson({safe.width, safe.height}))
                                    .Add("safeAreaPosition", ToJson({safe.x, safe.y}))
                                    .Add("aspectRatio", fmt::format("{}x{}", width / divisor, height / divisor))
                                    .Add("deviceModel", engine::BuildFacts::GetDeviceModel())
                                    .Add("safeAreaMismatch", true)
                                    .Add("safeAreaHandled", m_layoutApplied));
}

void UIScaler::Describe(engine::Describer<UIScaler>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Field<&UIScaler::m_scaleMode>("m_scaleMode")
        .Field<&UIScaler::m_scale>("m_scale")
        .Field<&UIScaler::m_setPreferredWidthToParent>("m_setPreferredWidthToParent")
        .Field<&UIScaler::m_setPreferredHeightToParent>("m_setPreferredHeightToParent");
}

void UIScaler::EachLateFrame() {
    if (m_sizeSet || !ScaleUI())
        return;
    // Set before the layout element and the parent are looked for, so the preferred size gets a
    // single chance, in the frame in which the scaling succeeds.
    m_sizeSet = true;
    auto* const layout = GetComponent<engine::LayoutElement>();
    const RectTransform* const parent = FindParentRect(*this);
    if (!layout || !parent)
        return;
    layout->SetPreferred({m_setPreferredWidthToParent ? parent->GetWidth() : layout->GetPreferred().x,
                          m_setPreferredHeightToParent ? parent->GetHeight() : layout->GetPreferred().y});
}

bool UIScaler::ScaleUI() {
    const bool byHeight = m_scaleMode == ScaleMode::ScaleWidthToHight || m_scaleMode == ScaleMode::ScaleGridToHeight;
    const float size = byHeight ? GetRect().GetHeight() : GetRect().GetWidth();
    if (m_scaleMode == ScaleMode::None || size <= 0)
        return false;
    // The grid modes don't use m_scale but divide the side: a width of 900 and a constraint count
    // of 3 give cells of 300. A count below 1 is taken as 1.
    if (m_scaleMode == ScaleMode::ScaleWidthToHight)
        GetRect().SetSizeDelta({size * m_scale, size});
    else if (m_scaleMode == ScaleMode::ScaleHeightToWidth)
        GetRect().SetSizeDelta({size, size * m_scale});
    else if (auto* const grid = GetComponent<engine::GridGroup>())
        grid->SetCellSize(Vector2(size / float(std::max(grid->GetConstraintCount(), 1))));
    else
        return false;
    return true;
}

void UIScaleToParent::Describe(engine::Describer<UIScaleToParent>& type) {
    type.Base<Component>().NeedsRect().Field<&UIScaleToParent::m_max>("m_max");
}

void UIScaleToParent::EachLateFrame() {
    constexpr float kSmallest = 10;
    const RectTransform* const parent = FindParentRect(*this);
    const Vector2 own = GetRect().GetSize();
    // Sizes under 10 are left for a later frame, which also keeps the division below from a size
    // of 0.
    if (!parent || std::min({own.x, own.y, parent->GetWidth(), parent->GetHeight()}) < kSmallest)
        return;
    // A size of 200 by 100 in a parent of 400 by 300 gives the factors 2 and 3. With m_max both
    // directions use 3, which keeps the proportions; otherwise each uses its own, and the content
    // is stretched.
    const Vector2 scale = parent->GetSize() / own;
    const float larger = std::max(scale.x, scale.y);
    GetRect().SetLocalScale(m_max ? engine::Vector3(larger, larger, 1) : engine::Vector3(scale, 1));
}

void TransformWidthLimiter::Describe(engine::Describer<TransformWidthLimiter>& type) {
    type.Base<Component>()
        .NeedsRect()
        .Field<&TransformWidthLimiter::m_widthFraction>("m_widthFraction")
        .Field<&TransformWidthLimiter::m_maxWidth>("m_maxWidth");
}

void TransformWidthLimiter::EachLateFrame() {
    // With the default values a parent 1200 wide gives 900, while one of 2000 would give 1500 and
    // is held at 1000.
    if (const RectTransform* const parent = FindParentRect(*this))
        GetRect().SetSize(Axis::Horizontal, std::min(m_maxWidth, parent->GetWidth() * m_widthFraction));
}

} // namespace game
