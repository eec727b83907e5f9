#include "boot/PlayerEyes.h"

#include "boot/BootScript.h"
#include "boot/LevelPlayer.h"
#include "boot/StoryPlayer.h"
#include "diary/DiaryManager.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Input.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Scene.h"
#include "engine/display/Screen.h"
#include "engine/text/Text.h"
#include "menu/MenuController.h"
#include "services/SceneController.h"
#include "services/SceneServices.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/Dimmer.h"
#include "ui/PopupManager.h"

#include <set>

namespace test {

using engine::PointerKind;
using engine::Vector2;

namespace {

constexpr float kFaintest = 0.25f; // of what is noticed

bool IsSeen(const engine::SceneObject& object) {
    constexpr float kSmallest = 0.1f;
    float alpha = 1, scale = 1;
    for (const engine::SceneObject* each = &object; each; each = each->GetParent()) {
        if (const auto* const group = each->GetComponent<engine::CanvasGroup>())
            alpha *= group->GetAlpha();
        scale *= each->GetTransform().GetLocalScale().x;
    }
    return alpha > kFaintest && std::abs(scale) > kSmallest;
}

bool TakesTaps(const engine::InputTarget& target) {
    if (!target.IsActiveAndEnabled())
        return false;
    if (const auto* const control = dynamic_cast<const engine::Control*>(&target); control && !control->CanBeUsed())
        return false;
    return target.Takes(PointerKind::Click) || (target.Takes(PointerKind::Down) && !target.Takes(PointerKind::Drag));
}

Vector2 GetMiddle(const engine::RectTransform& rect) {
    return Vector2(rect.TransformPoint(engine::Vector3(rect.GetRect().Centre(), 0)));
}

bool IsWithinReach(const engine::SceneObject& object, Vector2 place) {
    const Vector2 screen = engine::Screen::GetSize();
    if (place.x < 0 || place.y < 0 || place.x > screen.x || place.y > screen.y)
        return false;
    const std::vector<engine::PointerHit>& hits = engine::Input::FindUnder(place);
    return !hits.empty() && hits.front().object->IsBelow(object);
}

// What takes a tap in the middle of the screen.
std::string FindFront() {
    const auto& hits = engine::Input::FindUnder(engine::Screen::GetSize() / 2.f);
    return hits.empty() ? "nothing" : hits.front().object->GetPath();
}

std::string GetWords(const engine::SceneObject& object) {
    std::string words;
    for (const engine::Text* const text : object.GetComponentsInChildren<engine::Text>())
        words += " \"" + text->GetText() + "\"";
    return words;
}
} // namespace

std::vector<SeenControl> PlayerEyes::FindControls() {
    std::vector<SeenControl> found;
    std::set<const engine::SceneObject*> known; // some take taps with two components
    for (engine::Component* const component : engine::FindComponentsOfType(engine::TypeOf<engine::InputTarget>())) {
        const engine::SceneObject& object = component->GetObject();
        const engine::RectTransform* const rect = object.FindRect();
        if (!rect || !TakesTaps(*static_cast<engine::InputTarget*>(component)) || !IsSeen(object))
            continue;
        const Vector2 place = GetMiddle(*rect);
        if (object.GetName() != "InputBlocker" && IsWithinReach(object, place) && known.insert(&object).second)
            found.push_back({object.GetPath(), place});
    }
    return found;
}

std::optional<Vector2> PlayerEyes::FindLesson() {
    const engine::RectTransform* const place = game::StoryPlayer::FindLesson();
    if (!place)
        return {};
    const game::FtueHelper& lesson = *game::FtueManager::Instance()->GetHelper();
    const engine::SceneObject* const lifted = lesson.GetButtonRoot();
    const bool wantsMove = game::LevelPlayer::IsLevelWaiting() && !lesson.IsAskingForTap() &&
                           !(lifted && lifted->GetComponentInChildren<engine::Control>());
    return wantsMove ? std::nullopt : std::optional(GetMiddle(*place));
}

std::string PlayerEyes::FindDarkness() {
    if (std::string front = FindFront(); front.starts_with("/LoadingScreens/"))
        return front;
    if (game::PopupManager::IsAnyOpen() || game::FtueManager::IsRunning())
        return {};
    const game::SceneController* const scenes = game::SceneController::Instance();
    if (scenes && scenes->FadeAlpha() > kFaintest)
        return "the curtain between scenes";
    for (engine::Component* const dimmer : engine::FindComponentsOfType(engine::TypeOf<game::Dimmer>())) {
        const auto* const image = dimmer->GetComponent<engine::Image>();
        if (image && image->IsActiveAndEnabled() && image->GetColour().a > kFaintest && IsSeen(dimmer->GetObject()))
            return dimmer->GetPath();
    }
    return {};
}

std::string PlayerEyes::Describe() {
    std::string text = "scenes:";
    for (const engine::Scene* const scene : engine::Scene::GetAll())
        text += " " + scene->GetName();
    if (const game::SceneController* const scenes = game::SceneController::Instance())
        text += ", loading: " + std::to_string(int(scenes->LoadingState()));
    if (game::SceneServices& services = game::SceneServices::Get(); services.IsBooting() || services.IsLoadingDance())
        text += services.IsBooting() ? ", starting up: " + game::BootScriptStatic::GetStage() : ", learning a dance";
    if (const game::MenuController* const menu = game::MenuController::Instance())
        text += ", the menu's page: " + std::to_string(menu->GetCurrentScreen());
    if (game::DiaryManager::ms_sm)
        text += ", the diary's state: " + std::to_string(int(game::DiaryManager::ms_sm->GetCurrentState()));
    if (const game::PopupManager* const popups = game::PopupManager::Instance())
        for (size_t i = 0; i < popups->GetPopupsCount(); ++i)
            text += ", popup " + popups->GetPopup(i)->GetPath() + GetWords(popups->GetPopup(i)->GetObject());
    return text + ", in front: " + FindFront();
}

} // namespace test
