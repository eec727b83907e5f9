// Tells the makers which parts of the UI are used.
#pragma once
#include "engine/core/Component.h"

#include <string>

namespace game {

// On a button whose taps count; scene data calls SendInteraction.
class UIInteraction final : public engine::Component {
public:
    enum class UIAction { Tap, Swipe };
    enum class UILocation { Unknown, SplashScreen, Home, Diary, Match3, Wardrobe, Shop, Tournament, Troupe };
    enum class UIType { Button, Dimmer, Swipeable };
    static void Describe(engine::Describer<UIInteraction>& type);

    void SendInteraction();
    // An unknown location is the menu's screen, if the menu is there.
    static void SendEvent(UIAction action, UILocation location, const std::string& name, UIType type);

    static UILocation GetMenuScreen(int screen);
    static UILocation TryGetMenuScreen();

private:
    UIAction m_action = UIAction::Tap;
    UILocation m_location = UILocation::Unknown;
    std::string m_name; // empty: the object's
    UIType m_type = UIType::Button;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::UIInteraction::UIAction> {
    static constexpr EnumerationValue values[] = {{"Tap", 0}, {"Swipe", 1}};
};
template <>
struct engine::EnumerationNames<game::UIInteraction::UILocation> {
    static constexpr EnumerationValue values[] = {{"Unknown", 0}, {"SplashScreen", 1}, {"Home", 2},
                                                  {"Diary", 3},   {"Match3", 4},       {"Wardrobe", 5},
                                                  {"Shop", 6},    {"Tournament", 7},   {"Troupe", 8}};
};
template <>
struct engine::EnumerationNames<game::UIInteraction::UIType> {
    static constexpr EnumerationValue values[] = {{"Button", 0}, {"Dimmer", 1}, {"Swipeable", 2}};
};
