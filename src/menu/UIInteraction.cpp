/*
 * Reports the use of a control as one "uiInteraction" analytics event, with its enums written as
 * names. SendInteraction takes the values set on the component and hands them to the static
 * SendEvent, which other code can call without a component. A location left Unknown is looked up
 * from the menu's current screen.
 */
#include "menu/UIInteraction.h"

#include "framework/ParseEnum.h"
#include "menu/MenuController.h"
#include "services/AnalyticsManager.h"

namespace game {

void UIInteraction::Describe(engine::Describer<UIInteraction>& type) {
    type.Base<Component>()
        .Field<&UIInteraction::m_action>("m_action")
        .Field<&UIInteraction::m_location>("m_location")
        .Field<&UIInteraction::m_name>("m_name")
        .Field<&UIInteraction::m_type>("m_type")
        .Action("SendInteraction", &UIInteraction::SendInteraction);
}

void UIInteraction::SendInteraction() {
    // The object's name is taken at the first send and then kept, so renaming the object later
    // does not change what is reported.
    if (m_name.empty())
        m_name = GetName();
    SendEvent(m_action, m_location, m_name, m_type);
}

void UIInteraction::SendEvent(UIAction action, UILocation location, const std::string& name, UIType type) {
    // It can remain Unknown, when there is no menu or its screen has no match, and the event is
    // still sent.
    if (location == UILocation::Unknown)
        location = TryGetMenuScreen();
    AnalyticsManager::SendEvent(AnalyticEvent("uiInteraction")
                                    .Add("UIAction", GetEnumName(action))
                                    .Add("UILocation", GetEnumName(location))
                                    .Add("UIName", name)
                                    .Add("UIType", GetEnumName(type)));
}

UIInteraction::UILocation UIInteraction::GetMenuScreen(int screen) {
    switch (screen) {
    case MenuController::SCREEN_SOCIAL:
        return UILocation::Troupe;
    case MenuController::SCREEN_TOURNAMENTS:
        return UILocation::Tournament;
    case MenuController::SCREEN_HOME:
        return UILocation::Home;
    case MenuController::SCREEN_WARDROBE:
        return UILocation::Wardrobe;
    case MenuController::SCREEN_SHOP:
        return UILocation::Shop;
    // SplashScreen, Diary and Match3 have no menu screen here, so they must be given as the
    // location by the component or the caller.
    default:
        return UILocation::Unknown;
    }
}

UIInteraction::UILocation UIInteraction::TryGetMenuScreen() {
    const MenuController* const menu = MenuController::Instance();
    return menu ? GetMenuScreen(menu->GetCurrentScreen()) : UILocation::Unknown;
}

} // namespace game
