// Fitters size their own object's rectangle.
#pragma once
#include "engine/canvas/Layout.h"

namespace engine {

// As large as what the object shows and holds. What a view scrolls may fill it as well.
class ContentSizeFitter final : public LayoutRule {
public:
    enum class Mode : uint8_t { Unconstrained, MinimumSize, PreferredSize, AtLeastParent };
    static void Describe(Describer<ContentSizeFitter>& type);
    void FitItself(Axis axis) override;

private:
    Mode m_horizontal = Mode::Unconstrained;
    Mode m_vertical = Mode::Unconstrained;
};

// Keeps the proportion of width to height.
class AspectRatioFitter final : public LayoutRule {
public:
    enum class Mode : uint8_t {
        WidthControlsHeight,
        HeightControlsWidth,
        FitInParent,    // as large as the parent has room for
        EnvelopeParent, // as small as covers the parent
    };
    static void Describe(Describer<AspectRatioFitter>& type);
    void FitItself(Axis axis) override;

private:
    Mode m_mode = Mode::WidthControlsHeight;
    float m_ratio = 1;
};

template <>
struct EnumerationNames<ContentSizeFitter::Mode> {
    static constexpr EnumerationValue values[] = {{"Unconstrained", 0}, {"MinimumSize", 1}, {"PreferredSize", 2}, {"AtLeastParent", 3}};
};
template <>
struct EnumerationNames<AspectRatioFitter::Mode> {
    static constexpr EnumerationValue values[] = {
        {"WidthControlsHeight", 0}, {"HeightControlsWidth", 1}, {"FitInParent", 2}, {"EnvelopeParent", 3}};
};

} // namespace engine
