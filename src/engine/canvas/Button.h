// A button: calls whoever is interested when it is clicked.
#pragma once
#include "engine/canvas/Control.h"
#include "engine/data/DesignerEvent.h"

namespace engine {

class Button final : public Control {
public:
    static void Describe(Describer<Button>& type);
    Button() : m_onClick(std::make_shared<DesignerEvent<>>()) {}

    DesignerEvent<>& OnClick() { return *m_onClick; }
    // The event itself may be kept, shared with another button and put back.
    const std::shared_ptr<DesignerEvent<>>& GetClickEvent() const { return m_onClick; }
    void SetClickEvent(std::shared_ptr<DesignerEvent<>> event);
    // As if the player had clicked it.
    void Click();

    void WhenClicked(PointerEvent&) override { Click(); }

private:
    void KeepAnEvent() { SetClickEvent(std::move(m_onClick)); } // data may say null

    std::shared_ptr<DesignerEvent<>> m_onClick; // never none
};

} // namespace engine
