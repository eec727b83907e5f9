// Makes the menu's strip as wide as its screens are together, on a screen of any shape.
#pragma once
#include "engine/core/Component.h"

namespace game {

class MenuScaler final : public engine::Component {
public:
    static void Describe(engine::Describer<MenuScaler>& type);
    void WhenCreated() override;
    void WhenStarted() override { Scale(); }
    void WhenDestroyed() override;

private:
    void Scale();
    void ScreenChanged();

    int m_screenCount = 5;
    engine::Ref<engine::RectTransform> m_rect; // its own unless set
};

} // namespace game
