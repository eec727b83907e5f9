// The buttons of the bar of boosters.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/DesignerEvent.h"
#include "match3/play/OffBoardBoosterInfo.h"

namespace engine {
class Button;
class Image;
class Text;
} // namespace engine

namespace game {

class OffBoardBoosterButton : public engine::Component {
public:
    static void Describe(engine::Describer<OffBoardBoosterButton>& type);

    OffBoardBoosterType BoosterType() const { return m_boosterType; }
    engine::Ref<engine::Button> GetButton() const { return m_button; }
    engine::Ref<engine::Image> GetImage() const { return m_image; }

    // How many the player has; a plus for none.
    void UpdateText(int64_t amount);
    void ShowText(bool show);
    void HideText() { ShowText(false); }
    // It waits for its target, or no longer does.
    void Selected(bool selected) { (selected ? m_selectedEvents : m_unselectedEvents).Raise(); }

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> m_counter; // around the number
    engine::Ref<engine::Text> m_text;
    engine::Ref<engine::SceneObject> m_add;
    engine::Ref<engine::Button> m_button;
    engine::DesignerEvent<> m_selectedEvents;
    engine::DesignerEvent<> m_unselectedEvents;
    OffBoardBoosterType m_boosterType = OffBoardBoosterType::None;
    int64_t m_amount = 0;
};

// Of what the outfit brings along. No level shows it.
class DressBoosterButton final : public OffBoardBoosterButton {
public:
    static void Describe(engine::Describer<DressBoosterButton>& type);

    static inline engine::Event<> OnDressBoosterFilling;
    static inline engine::Event<> OnDressBoosterFull;
};

} // namespace game
