/*
 * Puts the marks of a tutorial step on the screen, such as finger, arrow, frame, dimmers, hints
 * and message, blocks input around them, and takes it all back afterwards. Most marks go through
 * Lay, which notes their place relative to what they point at, so that FollowScreen can find it
 * again when the screen changes. Finger, arrow and circle dimmer also store the focus that the
 * message keeps away from, so they belong before ShowMessage. Tiles are found through the static
 * coordinates of MatchInput and the board, so SetTileCoords and SetBoardManager come before the
 * calls that point at them. CleanUp ends a step.
 */
#include "tutorials/FtueHelper.h"

#include "dance/Match3Monitor.h"
#include "diary/DiaryRewardUtils.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Clock.h"
#include "engine/data/Clone.h"
#include "engine/display/Material.h"
#include "engine/display/Screen.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/rules/MatchHint.h"
#include "menu/MenuController.h"
#include "services/SceneController.h"
#include "tutorials/AdaptiveContentMessenger.h"
#include "tutorials/FtueManager.h"
#include "tutorials/FtuePointer.h"
#include "tutorials/FtueScoringInterface.h"
#include "ui/Dimmer.h"
#include "ui/DimmerZoomIn.h"
#include "ui/HardwareBackButton.h"
#include "ui/I2Tags.h"
#include "ui/PopupManager.h"

#include <algorithm>
#include <cstdlib>

namespace game {

using engine::RectTransform;
using engine::SceneObject;
using engine::Vector2;
using engine::Vector3;

namespace {

// Handed to OverrideAlpha when the input blocker is to dim; without dimming it gets 0 and still
// blocks.
constexpr float kDimmedAlpha = 185;
constexpr int kRowsWithHintBelow = 3;

// How far from a button's middle the finger touches it, of its height and of its width: its picture and word can be seen.
constexpr float kReach = 0.44f;
constexpr float kReachAcross = 0.3f;

// An object that is missing or has no rect counts as on the screen, so an arrow without a
// "Picture" is never turned round. A corner exactly on the border counts as outside.
bool IsOnScreen(const SceneObject* object) {
    if (!object || !object->FindRect())
        return true;
    const Vector2 size = engine::Screen::GetSize();
    return std::ranges::all_of(object->FindRect()->GetWorldCorners(), [&size](Vector3 corner) {
        return corner.x > 0 && corner.y > 0 && corner.x < size.x && corner.y < size.y;
    });
}

// Where a line from the middle leaves it.
Vector3 FindEdge(const RectTransform& rect, Vector3 direction) {
    // Corner 2 less the middle gives half the width and half the height. The direction is
    // stretched until the first of the two is used up: with halves of 100 and 40 and a direction
    // of (-1, 0), the factors are 100 and 40000, so the edge lies 100 to the left.
    const Vector3 middle = GeneralHelpers::GetCenter(rect);
    const Vector3 reach = glm::abs(rect.GetWorldCorners()[2] - middle);
    // The lower bound keeps a direction straight along one axis from dividing by zero.
    const Vector3 size = glm::max(glm::abs(direction), Vector3(0.001f));
    return middle + direction * std::min(reach.x / size.x, reach.y / size.y);
}

// The hand comes from below, and from the middle to the buttons at the sides, whose words stand below them. Where it would leave
// the screen it comes from above, and to a wide button from beside it.
Vector2 FindSideForHand(Vector3 target, Vector2 size, float unit) {
    // The result is the side of the target on which the hand lies, as a unit vector. With a unit
    // of 1 the hand needs 190: a button 100 high with its middle at 200 is touched at 156, too low
    // for a hand from below, so it comes from above, or from the right if the button is more than
    // 200 wide and leaves room there.
    constexpr float kHand = 190;
    const float length = kHand * unit;
    const float right = engine::Screen::GetSize().x - length;
    if (target.y - size.y * kReach < length) {
        const bool fitsBeside = size.x > 2 * size.y && target.x + size.x * kReachAcross < right;
        return fitsBeside ? Vector2(1, 0) : Vector2(0, 1);
    }
    if (target.x < length)
        return {1, 0};
    return target.x > right ? Vector2(-1, 0) : Vector2(0, -1);
}

void ShowAt(SceneObject& object, Vector3 position) {
    object.GetTransform().SetPosition(position);
    object.SetActive(true);
}

// Takes the alpha from 1 down to 0, then destroys the picture. The reference is tested again after
// each frame because the picture may have gone with its parent in the meantime.
engine::Routine FadeAway(engine::Ref<engine::CanvasGroup> picture) {
    constexpr float kTime = 0.15f; // as the dimmer behind it
    for (float left = kTime; picture && left > 0; left -= engine::Clock::GetDeltaTime()) {
        picture->SetAlpha(left / kTime);
        co_yield engine::NextFrame();
    }
    if (picture)
        engine::Destroy(&picture->GetObject());
}

} // namespace

void FtueHelper::Describe(engine::Describer<FtueHelper>& type) {
    type.Base<Component>()
        .Field<&FtueHelper::m_buttonsRoot>("m_buttonsRoot")
        .Field<&FtueHelper::m_fingerPointerRoot>("m_fingerPointerRoot")
        .Field<&FtueHelper::m_circleDimmer>("m_circleDimmer")
        .Field<&FtueHelper::m_ftueContentRoot>("m_ftueContentRoot")
        .Field<&FtueHelper::m_inputBlocker>("m_inputBlocker")
        .Field<&FtueHelper::m_superBlocker>("m_superBlocker")
        .Field<&FtueHelper::m_tapToContinueText>("m_tapToContinueText")
        .Field<&FtueHelper::m_pointingArrow>("m_pointingArrow")
        .Field<&FtueHelper::m_hardwareBackButton>("m_hardwareBackButton")
        .Field<&FtueHelper::m_match3CircleDimmer>("m_match3CircleDimmer")
        .Field<&FtueHelper::m_match3DiagonalDimmer>("m_match3DiagonalDimmer")
        .Field<&FtueHelper::m_topHintText>("m_topHintText")
        .Field<&FtueHelper::m_bottomHintText>("m_bottomHintText")
        .Field<&FtueHelper::m_coverIgnoreMaterial>("m_coverIgnoreMaterial")
        .Field<&FtueHelper::m_settingsButton>("m_settingsButton")
        .Field<&FtueHelper::m_message>("m_message")
        .Field<&FtueHelper::m_messageText>("m_messageText")
        .Field<&FtueHelper::m_messagePlaces>("m_messagePlaces")
        .Field<&FtueHelper::m_placeInHub>("m_placeInHub")
        .Field<&FtueHelper::m_placeOnPlayButton>("m_placeOnPlayButton")
        .Field<&FtueHelper::m_frame>("m_frame")
        .Action("ShowDressPopup", &FtueHelper::ShowDressPopup)
        .Action("BackPressed", &FtueHelper::BackPressed);
}

// A helper that can't register as the instance stops here, before it reaches the manager or
// listens to anything.
void FtueHelper::WhenCreated() {
    if (!RegisterInstance())
        return;
    if (FtueManager* const manager = FtueManager::Instance())
        manager->SetFtueHelper(this);
    MatchHint::OnTapHintShown.Add(engine::Bind<&FtueHelper::ShowTapHint>(this));
    MatchHint::OnTapHintHidden.Add(engine::Bind<&FtueHelper::HideTapHint>(this));
    engine::Screen::OnChanged().Add(engine::Bind<&FtueHelper::ScreenChanged>(this));
}

// Takes off the same three bindings that WhenCreated adds; another one there needs its counterpart
// here, or the event would keep a binding to a destroyed object.
void FtueHelper::WhenDestroyed() {
    MatchHint::OnTapHintShown.Remove(engine::Bind<&FtueHelper::ShowTapHint>(this));
    MatchHint::OnTapHintHidden.Remove(engine::Bind<&FtueHelper::HideTapHint>(this));
    engine::Screen::OnChanged().Remove(engine::Bind<&FtueHelper::ScreenChanged>(this));
}

// The position is in world space and is kept as a point in the space of the rect it belongs to.
// Older marks of the same object are dropped first, so that FollowScreen has a single place for
// it, and marks of destroyed objects go with them.
void FtueHelper::Lay(SceneObject& mark, const RectTransform& on, Vector3 position) {
    std::erase_if(m_marks, [&mark](const Mark& each) { return !each.object || each.object == &mark; });
    m_marks.push_back({&mark, &on, on.InverseTransformPoint(position)});
    ShowAt(mark, position);
}

// Both anchors are put in the middle because the size delta is the size itself only when the
// anchors coincide; with stretched ones the parent's size would be added to it.
void FtueHelper::LieOnTop(RectTransform& copy, const RectTransform& original) {
    copy.GetObject().SetParent(m_buttonsRoot.Get());
    copy.SetAnchorMin({0.5f, 0.5f});
    copy.SetAnchorMax({0.5f, 0.5f});
    copy.SetSizeDelta(original.GetSize());
    Lay(copy.GetObject(), original, original.GetPosition());
    // Lay has just appended this mark, so the last one is the copy's. The flag makes FollowScreen
    // renew its size as well as its place.
    m_marks.back().isCopy = true;
}

void FtueHelper::ScreenChanged() {
    if (GetObject().IsActiveInHierarchy())
        StartRoutine(FollowScreen());
}

engine::Routine FtueHelper::FollowScreen() {
    co_yield engine::EndOfFrame(); // everything else has found its new place
    // Marks stay in the list after their object is hidden, and either end may have been destroyed
    // since, so both are tested.
    for (const Mark& mark : m_marks) {
        if (!mark.object || !mark.on)
            continue;
        if (mark.isCopy)
            mark.object->FindRect()->SetSizeDelta(mark.on->GetSize());
        mark.object->GetTransform().SetPosition(mark.on->TransformPoint(mark.place));
    }
    // A drag has two ends and lays no mark, so it is started anew from where the tiles are now.
    // This comes after the loop, which may have moved the finger to an older mark of its own.
    if (m_fingerPointerRoot && m_fingerPointerRoot->IsDragging())
        ShowDragPointer();
    if (m_framed.rect && m_frame && m_frame->GetObject().IsActiveSelf())
        ShowFrame(*m_framed.rect, m_framed.corner, m_framed.opposite);
    // Last, because a renewed drag has also renewed the focus that the height of the message can
    // depend on.
    if (IsShowingMessage())
        PlaceMessage();
}

// Between two tutorials the blocker stays if the step asked for it, but the wish holds for one
// call: the flag is cleared here, and the next clean-up removes the blocker. The end of the whole
// tutorial ignores it.
void FtueHelper::CleanUp(bool wholeFtue) {
    if (wholeFtue || !m_keepinputBlockerForNextFtue)
        EnableInputBlocker(false, false, false);
    m_keepinputBlockerForNextFtue = false;
    Hide(m_tapToContinueText.Get());
    Hide(m_circleDimmer ? &m_circleDimmer->GetObject() : nullptr);
    // Must come before PutBackObjects: the finger may be a child of a borrowed popup, which is
    // destroyed there, and the finger with it.
    HideFinger();
    HidePointingArrow();
    HideMessage();
    PutBackObjects();
    HideMatch3Dimmer();
    HideHints();
    Hide(m_frame ? &m_frame->GetObject() : nullptr);
    // Takes off just the action that OverrideButton added; whatever else listens to the button
    // stays. Buttons destroyed in the meantime are skipped.
    for (const OverridenButton& each : m_overriddenButtons)
        if (each.Button)
            each.Button->OnClick().Remove(each.ActionAdded);
    m_overriddenButtons.clear();
    if (m_changedOutfit)
        WearOwnOutfits();
    DiaryRewardUtils::EquipRewardsImmediately = true;
    // The limit holds for all boards: what is left of it would lock the levels to come.
    LimitMatch3Input(MatchInput::Match3InputLimit::None);
    SetTileCoords({}, {});
    if (wholeFtue)
        ReturnWardrobeToPreviousParent();
}

// The object itself is switched off at once and a copy of it fades, so the caller can move it or
// show it again without waiting. Null is allowed, and what can't be seen is switched off without a
// copy.
void FtueHelper::Hide(SceneObject* object) {
    if (!object)
        return;
    // The helper has to be active too, since the fading runs as its routine.
    const bool isSeen = object->IsActiveInHierarchy() && GetObject().IsActiveInHierarchy();
    if (isSeen && !SceneController::IsLoading()) { // nothing of it lies on a loading screen
        SceneObject& picture = engine::CloneInactive(*object, object->GetParent());
        picture.SetName("Fading");
        // The copy is to fade as it stands: a running animator or finger would go on moving it.
        for (engine::Animator* const animator : picture.GetComponentsInChildren<engine::Animator>(true))
            animator->SetEnabled(false);
        if (auto* const finger = picture.GetComponent<FtuePointer>())
            finger->SetEnabled(false);
        engine::CanvasGroup* const present = picture.GetComponent<engine::CanvasGroup>();
        engine::CanvasGroup& group = present ? *present : picture.AddComponent<engine::CanvasGroup>();
        // A copy that still took the pointer would catch taps meant for what lies beneath it.
        group.SetTakesPointer(false);
        picture.SetActive(true);
        StartRoutine(FadeAway(&group));
    }
    object->SetActive(false);
}

void FtueHelper::HideBlockers() {
    EnableInputBlocker(false, false, false);
    EnableSuperInputBlocker(false);
}

void FtueHelper::RestoreScreens() {
    EnableTabsOnWardrobe();
    EnableWardrobeHorizontalScroll(true);
}

// Sets the finger off the middle towards the hand's side. A button 100 high in world units,
// touched from below, gets it 44 under its middle; one 200 wide, touched from the right, gets it
// 60 beside it.
void FtueHelper::ShowFingerOnRect(RectTransform& rect, bool reparent) {
    if (!m_fingerPointerRoot)
        return;
    SceneObject& finger = m_fingerPointerRoot->GetObject();
    m_focus = GeneralHelpers::GetCenter(rect);
    // The world size, with the vertical scale used for both directions.
    const Vector2 size = Vector2(rect.GetRect().width, rect.GetRect().height) * std::abs(rect.GetWorldScale().y);
    const Vector2 side = FindSideForHand(m_focus, size, std::abs(finger.GetTransform().GetWorldScale().y));
    // Unturned, the hand comes from below: above needs 180 degrees, the right 90 and the left -90.
    finger.GetTransform().SetLocalAngles({0, 0, side.y > 0 ? 180 : side.x * 90});
    Lay(finger, rect, m_focus + Vector3(side * size * Vector2(kReachAcross, kReach), 0));
    if (reparent)
        finger.SetParent(&rect.GetObject());
}

void FtueHelper::HideFinger() {
    if (!m_fingerPointerRoot)
        return;
    // The parent is set back before hiding, because Hide puts the fading copy beside the object:
    // under a button or popup it could vanish with it.
    SceneObject& finger = m_fingerPointerRoot->GetObject();
    if (m_ftueContentRoot && finger.GetParent() != m_ftueContentRoot)
        finger.SetParent(m_ftueContentRoot.Get());
    Hide(&finger);
}

// The focus is the middle of the way, so the message keeps clear of both ends. The angle is reset
// because an earlier ShowFingerOnRect may have turned the hand.
void FtueHelper::DragFinger(Vector3 start, Vector3 end) {
    if (!m_fingerPointerRoot)
        return;
    m_focus = (start + end) * 0.5f;
    m_fingerPointerRoot->GetTransform().SetLocalAngles({0, 0, 0});
    m_fingerPointerRoot->Drag(start, end);
    m_fingerPointerRoot->GetObject().SetActive(true);
}

void FtueHelper::ShowPointingArrow(RectTransform& rect, float rotation, bool flip) {
    if (!m_pointingArrow)
        return;
    engine::Transform& arrow = m_pointingArrow->GetTransform();
    // Scale and angle are set first, since the direction is read from the arrow as it then stands:
    // its local left, in world space. Unturned and not mirrored, it lands on the left edge of the
    // rect; mirrored, on the right.
    const auto turn = [&](float degrees, bool isMirrored) {
        arrow.SetLocalScale({isMirrored ? -1 : 1, 1, 1});
        arrow.SetLocalAngles({0, 0, degrees});
        const Vector3 from = arrow.TransformPoint({-1, 0, 0}) - arrow.GetPosition();
        Lay(*m_pointingArrow, rect, FindEdge(rect, from));
    };
    m_focus = GeneralHelpers::GetCenter(rect);
    turn(rotation, flip);
    // Checked once the arrow is in place. Negating the angle and the mirroring gives the same
    // height on the opposite side: at 30 degrees the direction (-0.87, -0.5) becomes (0.87, -0.5).
    // The second place is not checked again.
    if (!IsOnScreen(m_pointingArrow->FindChild("Picture")))
        turn(-rotation, !flip); // from the other side
}

// Shows nothing; it only moves the focus, which counts the next time the message is placed.
void FtueHelper::LookAt(const RectTransform& rect) {
    m_focus = GeneralHelpers::GetCenter(rect);
}

void FtueHelper::HidePointingArrow() {
    Hide(m_pointingArrow.Get());
}

void FtueHelper::ShowCircleDimmer(RectTransform& rect) {
    if (!m_circleDimmer)
        return;
    m_focus = GeneralHelpers::GetCenter(rect);
    Lay(m_circleDimmer->GetObject(), rect, m_focus);
    m_circleDimmer->ShowDimmer(true);
}

// Of its middle. Clear of the panel of a popup, of the couple in the hub, or of what the step is about.
float FtueHelper::FindHeightForMessage() const {
    constexpr float kAbovePanel = 335; // with its ribbon, or a button between the two
    // Turns lengths of the message's parent into world units: at a scale of 0.5 the distance above
    // the panel is 167.5.
    const float unit = std::abs(m_message->GetParent()->GetTransform().GetWorldScale().y);
    // The popup goes first because it covers the rest. One without a "Panel" falls through to the
    // places below.
    const Popup* const popup = PopupManager::GetActivePopup();
    if (const SceneObject* const panel = popup ? popup->GetObject().FindChild("Panel") : nullptr)
        return panel->FindRect()->GetWorldCorners()[1].y + kAbovePanel * unit;
    const MenuController* const menu = MenuController::Instance();
    if (m_placeInHub && menu && menu->GetCurrentScreen() == MenuController::SCREEN_HOME)
        return m_placeInHub->GetPosition().y;
    return FindHeightFarFrom(m_focus.y, m_message->GetTransform().GetPosition().y);
}

// Of the places above and below the board.
float FtueHelper::FindHeightFarFrom(float height, float otherwise) const {
    // With places at heights 300 and 1500 and something at 500, the distances are 200 and 1000, so
    // 1500 is chosen. Without any places the caller's fallback is returned.
    const auto getDistance = [height](const engine::Ref<RectTransform>& place) {
        return std::abs(place->GetPosition().y - height);
    };
    const auto farthest = std::ranges::max_element(m_messagePlaces, {}, getDistance);
    return farthest == m_messagePlaces.end() ? otherwise : (*farthest)->GetPosition().y;
}

// The prompt to tap stands where the message doesn't; in the menu on the button that can't be pressed now.
void FtueHelper::PlaceMessage() {
    // Changes the height alone; the sideways place stays as laid out.
    const auto moveTo = [](SceneObject& object, float height) {
        Vector3 place = object.GetTransform().GetPosition();
        place.y = height;
        object.GetTransform().SetPosition(place);
    };
    const float height = FindHeightForMessage();
    moveTo(*m_message, height);
    if (m_tapToContinueText && m_placeOnPlayButton) {
        const float onButton = m_placeOnPlayButton->GetPosition().y;
        // Outside the menu the prompt gets the place farthest from the message: with the message
        // at 1500 and places at 300 and 1500, it goes to 300.
        moveTo(*m_tapToContinueText, MenuController::Instance() ? onButton : FindHeightFarFrom(height, onButton));
    }
}

// Leaves the message active, which BackPressed takes as the sign that back skips the tutorial.
void FtueHelper::ShowMessage(const std::string& term, const StringVariableContextDictionary& variables) {
    if (!m_message || !m_messageText)
        return;
    HideHints(); // they say the same
    PlaceMessage();
    for (const auto& [name, value] : variables)
        I2Tags::Of(*m_messageText).SetVariable(name, value);
    m_messageText->SetText("<" + term + ">");
    m_message->SetActive(true);
}

void FtueHelper::HideMessage() {
    Hide(m_message.Get());
}

void FtueHelper::ShowFrame(const RectTransform& rect, Vector2 corner, Vector2 opposite) {
    constexpr float kMargin = 36; // what the frame's picture has around its line
    if (!m_frame)
        return;
    // The corners are points in the space of the rect. They are brought into that of the frame's
    // parent, where the size delta counts; a span of 200 by 100 there gives a frame of 236 by 136.
    // The absolute values let any two opposite corners serve.
    const engine::Transform& parent = m_frame->GetObject().GetParent()->GetTransform();
    const Vector3 from = rect.TransformPoint({corner, 0}), to = rect.TransformPoint({opposite, 0});
    const Vector3 size = parent.InverseTransformPoint(to) - parent.InverseTransformPoint(from);
    m_frame->SetSizeDelta({std::abs(size.x) + kMargin, std::abs(size.y) + kMargin});
    ShowAt(m_frame->GetObject(), (from + to) * 0.5f);
    // Kept for FollowScreen, which calls this again with the same corners once the rect has moved.
    m_framed = {&rect, corner, opposite};
}

// While a message stands, back skips the current tutorial; otherwise the press is handed on to
// whatever else answers it.
void FtueHelper::BackPressed() {
    FtueManager* const manager = FtueManager::Instance();
    if (manager && m_message && m_message->IsActiveSelf())
        return manager->SkipCurrentTutorial(true);
    HardwareBackButtonManager* const backKey = HardwareBackButtonManager::Instance();
    if (!backKey || !m_hardwareBackButton)
        return;
    if (!PopupManager::GetActivePopup())
        HideFinger(); // what comes now would lie under it
    // Switched off for the length of the call, so that the back action goes past this handler
    // instead of returning to it.
    m_hardwareBackButton->SetEnabled(false);
    backKey->TriggerBackAction();
    m_hardwareBackButton->SetEnabled(true);
}

void FtueHelper::EnableInputBlocker(bool enable, bool dim, bool ignoreRaycast, engine::Delegate<> callback) {
    if (!m_inputBlocker)
        return;
    // Noted now, because the callback is moved away below and can't be asked afterwards.
    const bool wantsTap = bool(callback);
    if (wantsTap) {
        // A new event replaces the former one, so a tap runs the latest callback and not those of
        // earlier steps too.
        auto event = std::make_shared<engine::DesignerEvent<>>();
        event->Add(std::move(callback));
        m_inputBlocker->GetComponent<engine::Button>()->SetClickEvent(std::move(event));
    }
    if (m_tapToContinueText)
        m_tapToContinueText->SetActive(enable && dim && wantsTap);
    if (enable) // else it fades from how dark it is
        m_inputBlocker->OverrideAlpha(true, dim ? kDimmedAlpha : 0);
    m_inputBlocker->Fade({.blockerActive = enable, .hidden = !enable, .tapOutsideCloses = enable && wantsTap}, false);
    // With ignoreRaycast the blocker can darken the screen and still let touches through to what
    // is under it.
    if (enable)
        m_inputBlocker->GetComponent<engine::Graphic>()->SetTakesPointer(!ignoreRaycast);
}

void FtueHelper::EnableSuperInputBlocker(bool enable) {
    if (m_superBlocker)
        m_superBlocker->SetActive(enable);
}

void FtueHelper::ReparentToFtueCanvas(SceneObject& object, bool isPopup) {
    // Once the limit is reached, further objects stay where they are, without any notice to the
    // caller.
    if (m_reparentedObjects.size() >= m_reparentingLimit)
        return;
    // Parent and index have to be read before the move, which changes both.
    m_reparentedObjects.push_back({object.GetParent(), &object, object.GetSiblingIndex(), isPopup});
    object.SetParent(m_buttonsRoot.Get(), false);
}

void FtueHelper::PutBackObjects() {
    for (const ReparentedObject& each : m_reparentedObjects) {
        SceneObject* const object = each.ObjectToReparent.Get();
        if (!object)
            continue;
        // Popups are not returned but destroyed, and so is an object whose former parent is gone
        // or never was.
        if (each.IsPopup || !each.PreviousParent) {
            engine::Destroy(object);
            continue;
        }
        object->SetParent(each.PreviousParent.Get(), false);
        // The index counts among the children of the parent, so the parent has to be set first.
        object->SetSiblingIndex(each.PreviousSiblingIndex);
    }
    m_reparentedObjects.clear();
}

// The action runs in addition to what the button already does. It is remembered so that CleanUp
// can take it off.
void FtueHelper::OverrideButton(engine::Button& button, const engine::Delegate<>& action) {
    button.OnClick().Add(action);
    m_overriddenButtons.push_back({&button, action});
}

// Where the player is expected to tap, the most definite sign first: the prompt, then the finger,
// then a usable button among the raised objects, then any visible one of them. Null means that
// nothing is awaited.
const RectTransform* FtueHelper::GetAwaitedPlace() const {
    if (IsAskingForTap())
        return m_tapToContinueText->FindRect();
    const SceneObject* const finger = m_fingerPointerRoot ? &m_fingerPointerRoot->GetObject() : nullptr;
    if (finger && finger->IsActiveInHierarchy())
        return finger->FindRect();
    if (!m_buttonsRoot)
        return nullptr;
    for (const engine::Button* const button : m_buttonsRoot->GetComponentsInChildren<engine::Button>())
        if (button->IsActiveAndEnabled() && button->CanBeUsed())
            return &button->GetRect();
    for (const SceneObject* const tab : m_buttonsRoot->GetChildren())
        if (tab->IsActiveInHierarchy())
            return tab->FindRect();
    return nullptr;
}

void FtueHelper::SetBoardManager(BoardManager* level) {
    m_boardManager = level;
}

BoardManager* FtueHelper::GetBoardManager() const {
    return m_boardManager.Get();
}

void FtueHelper::LimitMatch3Input(MatchInput::Match3InputLimit limit) {
    MatchInput::m_inputLimit = limit;
}

void FtueHelper::SetTileCoords(TileCoord first, TileCoord second) {
    MatchInput::m_startCoordinate = first;
    // Without a valid second tile the first stands for both, so a dimmer between the two lies on
    // that one tile.
    MatchInput::m_endCoordinate = second.IsValid() ? second : first;
}

// Linked tiles share the view of their master, so that one is looked up. Null comes back without a
// board, tile or view, and callers then show nothing.
RectTransform* FtueHelper::FindTile(TileCoord cell) const {
    Tile* const tile = m_boardManager ? m_boardManager->GetTile(cell.X, cell.Y) : nullptr;
    const BoardView* const view = tile ? m_boardManager->GetBoardView().Get() : nullptr;
    return view ? view->GetRectOf(tile->GetMasterOfLinkedTiles()) : nullptr;
}

void FtueHelper::ShowMatch3Dimmer(bool isDiagonal) {
    const RectTransform* const start = FindTile(MatchInput::m_startCoordinate);
    const RectTransform* const end = FindTile(MatchInput::m_endCoordinate);
    SceneObject* const dimmer = (isDiagonal ? m_match3DiagonalDimmer : m_match3CircleDimmer).Get();
    if (!start || !end || !dimmer)
        return;
    if (!isDiagonal)
        HideHints();
    // Centred between the two tiles but tied to the first, whose space carries the offset when the
    // screen changes.
    Lay(*dimmer, *start, (GeneralHelpers::GetCenter(*start) + GeneralHelpers::GetCenter(*end)) * 0.5f);
}

void FtueHelper::ShowMatch3Dimmer(int x, int y) {
    const RectTransform* const tile = FindTile({x, y});
    if (tile && m_match3CircleDimmer)
        Lay(*m_match3CircleDimmer, *tile, GeneralHelpers::GetCenter(*tile));
}

void FtueHelper::HideMatch3Dimmer() {
    Hide(m_match3CircleDimmer.Get());
    Hide(m_match3DiagonalDimmer.Get());
}

void FtueHelper::ShowDragPointer() {
    const RectTransform* const start = FindTile(MatchInput::m_startCoordinate);
    const RectTransform* const end = FindTile(MatchInput::m_endCoordinate);
    if (!start || !end)
        return;
    // A tile 100 high in world units is touched 44 below its middle, at both ends of the drag.
    const Vector3 edge(0, -kReach * start->GetRect().height * std::abs(start->GetWorldScale().y), 0); // the pieces can be seen
    DragFinger(GeneralHelpers::GetCenter(*start) + edge, GeneralHelpers::GetCenter(*end) + edge);
    ShowHint(SWAP_TERM);
}

void FtueHelper::ShowDoubleTap() {
    if (RectTransform* const tile = FindTile(MatchInput::m_startCoordinate))
        ShowDoubleTap(*tile);
}

void FtueHelper::ShowDoubleTap(RectTransform& tile) {
    if (!m_fingerPointerRoot)
        return;
    m_fingerPointerRoot->DoubleTap(GeneralHelpers::GetCenter(tile));
    // The finger is not made a child of the tile, so it doesn't depend on how long the tile lives.
    ShowFingerOnRect(tile, false);
    ShowHint(DOUBLE_TAP_TERM);
}

void FtueHelper::ShowTapHint(Tile& tile) {
    // During a tutorial the finger belongs to its steps, so the game's own hint must not move it.
    if (FtueManager::IsRunning())
        return;
    // No step has set the board in this case, and without it FindTile would return null.
    SetBoardManager(AdaptiveContentMessenger::CachedBoardManager.Get());
    if (RectTransform* const view = FindTile({tile.X(), tile.Y()}))
        ShowDoubleTap(*view);
}

void FtueHelper::HideTapHint() {
    HideFinger();
    HideHints();
}

// The finger comes from below, so for all but the upper rows the words stand above it.
void FtueHelper::ShowHint(std::string_view term) {
    HideHints();
    // Rows are counted by distance from zero, whatever the sign: with Y at 2 or -2 the lower text
    // is used, with 3 or -3 the upper.
    const bool isBelow = std::abs(MatchInput::m_startCoordinate.Y) < kRowsWithHintBelow;
    engine::Text* const text = (isBelow ? m_bottomHintText : m_topHintText).Get();
    if (!text)
        return;
    text->SetText(term);
    text->GetObject().GetParent()->SetActive(true); // the plate that it stands on
}

void FtueHelper::HideHints() {
    for (const engine::Ref<engine::Text>& text : {m_topHintText, m_bottomHintText})
        if (text)
            Hide(text->GetObject().GetParent());
}

void FtueHelper::OverrideScoringInterface(FtueScoringInterface& scoring) {
    if (!m_boardManager)
        return;
    // The board gets the scoring already initialised; without a board it is left untouched.
    scoring.Initialise();
    m_boardManager->OverrideScoringInterface(scoring);
}

void FtueHelper::SetExtraMovesToFinalDance(int moves) {
    if (auto* const monitor = engine::FindComponentOfType<Match3Monitor>())
        monitor->SetExtraMovesToFinalDance(moves);
}

// Being in the match-3 state is not enough: the panel of objectives must also have finished its
// animation. Without a monitor in the scene the answer is no, so this can be asked at any time
// while waiting.
bool FtueHelper::CheckIfBoardLoaded() {
    const auto* const monitor = engine::FindComponentOfType<Match3Monitor>();
    return monitor && monitor->GetLerpState() == Match3Monitor::LerpState::Match3 && monitor->ObjectivePanelAnimationCompleted();
}

} // namespace game
