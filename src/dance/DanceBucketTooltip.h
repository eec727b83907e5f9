// What a dance step will do to the board, told while the player holds its bucket down.
#pragma once
#include "engine/canvas/InputTarget.h"
#include "engine/core/Event.h"
#include "match3/rules/TileColour.h"

#include <optional>

namespace engine {
class Animator;
class Image;
class RectTransform;
class Text;
} // namespace engine

namespace game {

struct DressBoosterData;

class DanceBucketTooltip final : public engine::Component {
public:
    static void Describe(engine::Describer<DanceBucketTooltip>& type);

    void Setup(TileColour colour, const DressBoosterData* booster);
    // How many pieces the bucket takes.
    void SetFullValue(int size);
    // Over the bucket; the words stay on the screen.
    void Open(const engine::Transform& bucket);
    void Close();

private:
    engine::Routine Leave();

    engine::Ref<engine::RectTransform> m_body;
    engine::Ref<engine::Image> m_tileImage;
    engine::Ref<engine::Image> m_arrowImage;
    engine::Ref<engine::Image> m_resultImage;
    engine::Ref<engine::Text> m_resultText;
    engine::Ref<engine::Text> m_counterText;
    engine::Ref<engine::Animator> m_animator;
    bool m_wantOpen = false;
};

// The part of a bucket that is held down.
class DanceBucketTooltipButton final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<DanceBucketTooltipButton>& type);
    void WhenDisabled() override { Close(); }
    void WhenPointerDown(engine::PointerEvent& event) override;
    void WhenPointerUp(engine::PointerEvent& event) override;
    void WhenPointerLeft(engine::PointerEvent& event) override { WhenPointerUp(event); }

    engine::Event<> OnOpen;
    engine::Event<> OnClose;

private:
    void Close();

    std::optional<int> m_pointer; // that holds it
};

} // namespace game
