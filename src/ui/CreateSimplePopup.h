// A simple popup written into a scene; the action CreatePopup opens it.
#pragma once
#include "engine/data/DesignerEvent.h"
#include "ui/SimplePopupCreator.h"

namespace game {

// Holds what the popup needs, and must outlive the clicks and the closing it is bound to.
class CreateSimplePopup final : public engine::Component {
public:
    static void Describe(engine::Describer<CreateSimplePopup>& type);

    struct Button {
        std::string name; // a term or a text
        // Handed on to the popup; the click event is raised by WhenButtonClicked and does not
        // depend on it here.
        bool closeOnClick = true;
        engine::DesignerEvent<> onClick;

        static void Describe(engine::Describer<Button>& type);
    };
    void CreatePopup();
    // Null until CreatePopup has run.
    SimplePopup* GetPopup() const { return m_simplePopup.Get(); }

private:
    // The index was fixed when the popup was created and is not checked, so m_buttonParameters
    // must not shrink or change its order while that popup is open.
    void WhenButtonClicked(Popup& /*popup*/, int index) { m_buttonParameters[size_t(index)].onClick.Raise(); }
    void WhenClosed() { m_onCloseEvent.Raise(); }

    std::optional<int> m_priority; // none: above all others
    SimplePopupCreator::PopupType m_type = SimplePopupCreator::PopupType::Original;
    std::string m_title;
    std::string m_text;
    engine::Asset<engine::Sprite> m_image;
    TextWithTimer::TimerType m_timerType = TextWithTimer::TimerType::None;
    std::vector<Button> m_buttonParameters;
    engine::DesignerEvent<> m_onCloseEvent;
    StringVariableContextDictionary m_variables;
    bool m_needsDimmer = true;
    bool m_hasCloseButton = true;
    bool m_needsCurrencyDisplay = false;
    int m_hasImageAmount = 0;
    engine::Ref<SimplePopup> m_simplePopup;
};

} // namespace game
