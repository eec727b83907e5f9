// Small functions for objects that scenes may have left out: none is ignored.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Maths.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {
class RectTransform;
class Text;
} // namespace engine

namespace game {

struct GeneralHelpers {
    // Switches the component itself.
    static void Enable(engine::Component* component, bool on) {
        if (component)
            component->SetEnabled(on);
    }
    static void Enable(engine::SceneObject* object, bool on) {
        if (object)
            object->SetActive(on);
    }
    // Switches the component's object.
    static void EnableObject(engine::Component* component, bool on) {
        if (component)
            component->GetObject().SetActive(on);
    }
    // Each of a list.
    template <class List>
        requires requires(const List& list) { list.begin(); }
    static void Enable(const List& list, bool on) {
        for (const auto& each : list)
            Enable(each.Get(), on);
    }
    // The object's own switch, whatever is above it.
    static bool IsEnabled(const engine::SceneObject* object) { return object && object->IsActiveSelf(); }
    static bool IsEnabled(const engine::Component* component) { return component && component->IsEnabled(); }
    // For one of these that may be missing.
    template <class ObjectOrComponent>
    static void ToggleEnable(ObjectOrComponent* what) {
        Enable(what, !IsEnabled(what));
    }
    // The rectangle of an object of the UI; none for others.
    static engine::RectTransform* GetTransform(const engine::SceneObject* object) {
        return object ? object->FindRect() : nullptr;
    }
    // Its middle in the world, wherever the pivot is.
    static engine::Vector3 GetCenter(const engine::RectTransform& rect);
    // A label is seen only with words; without them it keeps its old ones, unseen.
    static void SetAndEnableText(engine::Text* label, std::string_view words);

    // As counters show it: 99999, 100K, 1.25M, 3.00B; the point is that of the player's language.
    static std::string FormatNumber(int64_t number);
    // A score, its digits grouped as the player's language does: 1,234,567.
    static std::string FormatWithGroups(int64_t number);
    // 125 tenths are "12.5%".
    static std::string FormatPercent(int tenths);
};

} // namespace game
