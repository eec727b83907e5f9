/*
 * Places and turns the camera that shows the characters, and sets its viewport for each screen
 * mode. Some moves are driven from outside: a Setup method stores start and end, then LerpCamera
 * is called with a percentage. Others run by themselves in EachLateFrame, one kind in world space
 * on m_camMoveLerp and one in local space on m_camLocalLerp; a value below 1 means that the move
 * is under way. Both the driven and the local moves share m_startPos and m_endPos, so setting up
 * one replaces the other's path. Driven moves stop the running ones first, so that the two don't
 * fight over the transform.
 */
#include "fashion/CharacterCameraController.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Transform.h"
#include "engine/display/Camera.h"
#include "engine/display/Screen.h"
#include "fashion/OffsetVanishingPoint.h"
#include "fashion/WardrobeController.h"
#include "services/SceneController.h"

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

namespace game {

using engine::Vector3;

namespace {

constexpr float kTallScreen = 1.9f; // height for a width of 1
// These three are indices into m_camPosPerScreen, so they depend on the order of that list in the
// data.
constexpr int kTournamentScreen = 1;
constexpr int kPlayScreen = 2;
constexpr int kWardrobeScreen = 3;
constexpr float kSamePlace = 1e-5f;
// Compared with the dot product of two unit quaternions, which is 1 for equal turns. This limit
// lets through a difference of about 0.16 degrees.
constexpr float kSameTurn = 0.999999f;

// A quaternion and its negative are the same turn, so the sign is flipped when needed to take the
// short way round. The mix of two unit quaternions is shorter than 1, hence the normalising, and
// glm::lerp expects a part from 0 to 1.
engine::Quaternion Blend(const engine::Quaternion& from, const engine::Quaternion& to, float part) {
    return glm::normalize(glm::lerp(from, glm::dot(from, to) < 0 ? -to : to, engine::Clamp01(part)));
}

} // namespace

void CharacterCameraController::WhenCreated() {
    if (!RegisterInstance())
        return;
    m_cam = GetComponent<engine::Camera>();
}

// On 1080 by 2340 the limit is 1080 * 1.9 = 2052, so Match3 becomes the tall variant; on 1080 by
// 1920 it stays. Other modes pass through unchanged.
ScreenMode CharacterCameraController::CheckForHighRatioMatch3(ScreenMode mode) {
    const engine::Vector2 size = engine::Screen::GetSize();
    return mode == ScreenMode::Match3 && size.y > size.x * kTallScreen ? ScreenMode::Match3HighRatioScreen : mode;
}

// Callers treat null as a reason to leave the camera as it is. The log names the mode that was
// asked for, not the tall variant that was looked up.
const CharacterCameraProperties* CharacterCameraController::FindProperties(ScreenMode mode) const {
    const auto found = m_cameraViewports.find(CheckForHighRatioMatch3(mode));
    if (found != m_cameraViewports.end())
        return &found->second;
    engine::LogErrorOnce("The character camera has no view for screen mode " + std::to_string(int(mode)));
    return nullptr;
}

// Asking for the current mode does nothing, not even after the screen size has changed. A mode
// without a view is not stored either, so a later call tries again.
void CharacterCameraController::SetScreenMode(ScreenMode mode) {
    const CharacterCameraProperties* const properties = mode == m_screenMode ? nullptr : FindProperties(mode);
    if (!properties)
        return;
    m_screenMode = mode;
    if (m_cam)
        m_cam->SetViewport(properties->m_rect);
    if (m_cameraExtraDist)
        m_cameraExtraDist->SetLocalPosition(properties->m_extraDist);
    GetTransform().SetLocalAngles({0, 180, 0});
}

// Shows a state between two modes without changing m_screenMode; SetScreenMode still has to be
// called to settle on one. Both views must exist, or nothing moves.
void CharacterCameraController::LerpCameraViewport(ScreenMode from, ScreenMode to, float lerp) {
    const CharacterCameraProperties* const a = FindProperties(from);
    const CharacterCameraProperties* const b = FindProperties(to);
    if (!a || !b)
        return;
    const engine::Rect& one = a->m_rect;
    const engine::Rect& other = b->m_rect;
    if (m_cam)
        m_cam->SetViewport({engine::Lerp(one.x, other.x, lerp), engine::Lerp(one.y, other.y, lerp),
                            engine::Lerp(one.width, other.width, lerp), engine::Lerp(one.height, other.height, lerp)});
    if (m_cameraExtraDist)
        m_cameraExtraDist->SetLocalPosition(engine::Lerp(a->m_extraDist, b->m_extraDist, lerp));
    OffsetVanishingPoint::SetVanishingPoint(GetTransform(), engine::Lerp(a->m_centreOffset, b->m_centreOffset, lerp));
}

// Repeating the current screen must not overwrite the previous one: after 1, 3, 3 the previous
// screen is still 1.
void CharacterCameraController::SetCurrentScreen(int screen) {
    if (screen != m_currentScreen)
        m_previousScreen = std::exchange(m_currentScreen, screen);
}

// An unknown screen gives the place where the camera is now, so a move to it goes nowhere instead
// of jumping.
Vector3 CharacterCameraController::GetScreenPosition(int screen) const {
    const bool isKnown = screen >= 0 && size_t(screen) < m_camPosPerScreen.size();
    return isKnown ? m_camPosPerScreen[size_t(screen)] : GetTransform().GetLocalPosition();
}

// Needs SetupLerpPositions first, for m_startPos. From x = 0 to x = 4, half way gives 2 with
// direction 1 and -2 with direction -1. Exactly 1 sets the target itself, so the direction no
// longer matters at the end.
void CharacterCameraController::SetCameraPositionMenu(int nextScreen, float percentage, float scrollDirection) {
    const Vector3 target = GetScreenPosition(nextScreen);
    StopMoving();
    GetTransform().SetLocalPosition(percentage == 1 ? target : m_startPos + (target - m_startPos) * percentage * scrollDirection);
}

void CharacterCameraController::SetupLerpPositions(int screen) {
    m_startPos = GetTransform().GetLocalPosition();
    m_startRot = GetTransform().GetLocalRotation();
    m_endPos = GetScreenPosition(screen);
}

// A kind without a place of its own uses the entry for None; if that is missing too, the earlier
// path stays. Without a wardrobe the female place is taken.
void CharacterCameraController::SetupWardrobeLerpPositions(ItemType itemType) {
    auto found = m_wardrobeCameraPositions.find(itemType);
    if (found == m_wardrobeCameraPositions.end())
        found = m_wardrobeCameraPositions.find(ItemType::None);
    if (found == m_wardrobeCameraPositions.end())
        return;
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    const bool isFemale = !wardrobe || wardrobe->GetIfFemaleCustomization();
    m_startPos = GetTransform().GetLocalPosition();
    m_endPos = isFemale ? found->second.m_femalePosition : found->second.m_malePosition;
    // Also becomes the wardrobe's screen position, so that later moves to that screen end at the
    // kind now in view.
    if (m_camPosPerScreen.size() > kWardrobeScreen)
        m_camPosPerScreen[kWardrobeScreen] = m_endPos;
}

// Points into the dictionary, so it is good only as long as the entry stays there.
const Vector3* CharacterCameraController::FindPosition(CameraPositionType type) const {
    const auto found = m_positionDictionary.find(type);
    return found == m_positionDictionary.end() ? nullptr : &found->second;
}

const Vector3* CharacterCameraController::FindRecommendationPosition(int environment) const {
    switch (environment) {
    case 0: // the story
        return FindPosition(CameraPositionType::CampaignDressRecommendation);
    case 1:
        return FindPosition(CameraPositionType::TournamentDressRecommendation);
    case 2: // a level played again
        return FindPosition(CameraPositionType::ReplayDressRecommendation);
    default:
        return nullptr;
    }
}

void CharacterCameraController::SetupLerpForDressRecommendation(int environment) {
    const Vector3* const position = FindRecommendationPosition(environment);
    if (!position)
        return;
    m_startPos = GetTransform().GetLocalPosition();
    m_endPos = *position;
}

// Runs the way in backwards and relies on m_startPos still being where that way began. Any other
// setup in between changes where the camera returns to, and a second call in a row would leave
// both ends at the recommended place.
void CharacterCameraController::SetupLerpOutOfDressRecommendation(int environment) {
    const Vector3* const position = FindRecommendationPosition(environment);
    if (!position)
        return;
    m_endPos = m_startPos;
    m_startPos = *position;
}

void CharacterCameraController::SetupLerpForMaleFocus() {
    const Vector3* const position = FindPosition(CameraPositionType::MaleFocus);
    if (!position)
        return;
    m_startPos = GetTransform().GetLocalPosition();
    m_endPos = *position;
}

// 1 is the resting value of both timers, so EachLateFrame leaves the transform alone afterwards.
void CharacterCameraController::StopMoving() {
    m_camMoveLerp = m_camLocalLerp = 1;
    m_isAway = false;
}

// The turn uses m_startRot, which not every Setup method refreshes, and ends at m_endRot.
void CharacterCameraController::LerpCamera(float percentage) {
    LerpCamera(m_startPos, m_endPos, percentage);
    GetTransform().SetLocalRotation(Blend(m_startRot, m_endRot, percentage));
}

void CharacterCameraController::LerpCamera(const Vector3& start, const Vector3& end, float percentage) {
    StopMoving();
    GetTransform().SetLocalPosition(engine::Lerp(start, end, percentage));
}

// Starts from wherever the camera is now, so it may interrupt another local move without a jump.
// While a world move is running, this one waits for it to finish.
void CharacterCameraController::StartLocalLerp(const Vector3& end) {
    m_startPos = GetTransform().GetLocalPosition();
    m_endPos = end;
    m_camLocalLerp = 0;
}

void CharacterCameraController::SetupLerpForDialogueFocus() {
    if (const Vector3* const position = FindPosition(CameraPositionType::DialogueFocus))
        StartLocalLerp(*position);
}

void CharacterCameraController::SetupLerpForTournamentWinner() {
    m_startRot = GetTransform().GetLocalRotation();
    StartLocalLerp(GetScreenPosition(kPlayScreen));
}

void CharacterCameraController::SetupLerpForTournamentBoard() {
    m_startRot = GetTransform().GetLocalRotation();
    StartLocalLerp(GetScreenPosition(kTournamentScreen));
}

CharacterCameraController::CamPos CharacterCameraController::GetWorldPose() const {
    return {GetTransform().GetPosition(), GetTransform().GetRotation()};
}

// What holds the camera may move.
CharacterCameraController::CamPos CharacterCameraController::GetWorldPose(const CamPos& local) const {
    const engine::SceneObject* const holder = GetObject().GetParent();
    if (!holder)
        return local;
    const engine::Transform& transform = holder->GetTransform();
    // The holder's turn comes first in the product: quaternions don't commute, and the other order
    // would turn the camera about the wrong axes.
    return {transform.TransformPoint(local.pos), transform.GetRotation() * local.rot};
}

// Clears both flags, so a caller that wants them must set them afterwards, as MoveCamera does.
void CharacterCameraController::StartMove(const CamPos& goal) {
    m_lerpStart = GetWorldPose();
    m_lerpEnd = goal;
    m_goesBack = m_isAway = false;
    m_camMoveLerp = 0;
}

// Prefers the place for the kind of clothing and falls back to the recommendation place of the
// environment. None skips the wardrobe places on purpose, even if they have an entry for it. With
// neither, the camera stays.
void CharacterCameraController::LookCloser(int environment, ItemType type) {
    const auto place = m_wardrobeCameraPositions.find(type);
    const bool isKnown = type != ItemType::None && place != m_wardrobeCameraPositions.end();
    if (const Vector3* const position = isKnown ? &place->second.m_femalePosition : FindRecommendationPosition(environment))
        StartMove(GetWorldPose({*position, m_endRot}));
}

// A null target means going back to the remembered pose; before any move there is none, so nothing
// happens.
void CharacterCameraController::MoveCamera(const engine::Transform* target) {
    if (!target && !m_nullPos)
        return;
    const CamPos goal = target ? CamPos{target->GetPosition(), target->GetRotation()} : GetWorldPose(*m_nullPos);
    // Compares with the goal of the last move, so calling this again and again with the same
    // target does not restart the timer.
    if (glm::distance(goal.pos, m_lerpEnd.pos) < kSamePlace && glm::dot(goal.rot, m_lerpEnd.rot) > kSameTurn)
        return;
    // Remembered once, in local space, before the first move away. Later targets don't replace it,
    // so going from one target to another still leads back to the first pose.
    if (!m_nullPos)
        m_nullPos = CamPos{GetTransform().GetLocalPosition(), GetTransform().GetLocalRotation()};
    StartMove(goal);
    m_goesBack = !target;
    m_isAway = true;
}

// Each timer adds up frame times from 0, so a move ends when they reach 1. The world move comes
// first, and the local one gets its turn only when that is done.
void CharacterCameraController::EachLateFrame() {
    engine::Transform& transform = GetTransform();
    if (m_camMoveLerp < 1) {
        m_camMoveLerp += engine::Clock::GetDeltaTime();
        // The holder may move during the way back, so the goal is worked out anew in each frame.
        if (m_goesBack)
            m_lerpEnd = GetWorldPose(*m_nullPos);
        transform.SetPosition(engine::Lerp(m_lerpStart.pos, m_lerpEnd.pos, m_camMoveLerp));
        // The last step can overshoot, such as 0.99 + 0.02 = 1.01, and slerp would turn past the
        // goal without the clamp.
        transform.SetRotation(glm::slerp(m_lerpStart.rot, m_lerpEnd.rot, engine::Clamp01(m_camMoveLerp)));
        if (m_goesBack && m_camMoveLerp >= 1)
            m_isAway = false;
    } else if (m_camLocalLerp < 1) {
        m_camLocalLerp += engine::Clock::GetDeltaTime();
        transform.SetLocalPosition(engine::Lerp(m_startPos, m_endPos, m_camLocalLerp));
        transform.SetLocalRotation(Blend(m_startRot, m_endRot, m_camLocalLerp));
    }
}

void CharacterCameraController::MoveCamera(const Vector3& offset) {
    if (!m_currentEnvironmentBounds)
        SetupCameraBounds();
    if (!m_currentEnvironmentBounds)
        m_currentEnvironmentBounds = CameraBounds{.Environment = "EnvironmentNotFound"};
    const CameraBounds& bounds = *m_currentEnvironmentBounds;
    const Vector3 wanted = GetTransform().GetLocalPosition() + offset;
    // Limits each axis by itself: with x from -2 to 2, a camera at 1.5 that is moved by 1 stops at
    // 2, while y and z still move freely within their own limits.
    GetTransform().SetLocalPosition(glm::min(glm::max(wanted, bounds.Min), bounds.Max));
    // Has to follow the move, since the direction to the character depends on the new place.
    if (m_lookAtCharacter)
        GetTransform().LookAt(m_characterCameraLookAt);
}

void CharacterCameraController::ResetCameraPosition() {
    GetTransform().SetLocalPosition({0, 0, 0});
}

// An empty environment name leaves the current bounds as they are, while a name that is not in the
// list clears them. The first entry with exactly the same name wins.
void CharacterCameraController::SetupCameraBounds() {
    const SceneController* const scenes = SceneController::Instance();
    const std::string environment = scenes ? scenes->CurrentEnvironment() : std::string();
    if (environment.empty())
        return;
    const auto found = std::find_if(m_cameraBounds.begin(), m_cameraBounds.end(),
                                    [&](const CameraBounds& bounds) { return bounds.Environment == environment; });
    m_currentEnvironmentBounds = found == m_cameraBounds.end() ? std::nullopt : std::optional(*found);
}

void CharacterCameraController::SetTournamentSpotLight(bool on) {
    if (m_tournamentSpotLight)
        m_tournamentSpotLight->SetActive(on);
}

void CharacterFocusPositions::Describe(engine::Describer<CharacterFocusPositions>& type) {
    type.Field<&CharacterFocusPositions::m_femalePosition>("m_femalePosition")
        .Field<&CharacterFocusPositions::m_malePosition>("m_malePosition");
}
void CharacterCameraProperties::Describe(engine::Describer<CharacterCameraProperties>& type) {
    type.Field<&CharacterCameraProperties::m_rect>("m_rect")
        .Field<&CharacterCameraProperties::m_centreOffset>("m_centreOffset")
        .Field<&CharacterCameraProperties::m_extraDist>("m_extraDist");
}
void CameraBounds::Describe(engine::Describer<CameraBounds>& type) {
    type.Field<&CameraBounds::Environment>("Environment").Field<&CameraBounds::Max>("Max").Field<&CameraBounds::Min>("Min");
}
// Besides the fields, registers one method under a name, so that string has to stay even if the
// method is renamed.
void CharacterCameraController::Describe(engine::Describer<CharacterCameraController>& type) {
    type.Base<Component>()
        .Field<&CharacterCameraController::m_camPosPerScreen>("m_camPosPerScreen")
        .Field<&CharacterCameraController::m_wardrobeCameraPositions>("m_wardrobeCameraPositions")
        .Field<&CharacterCameraController::m_cameraViewports>("m_cameraViewports")
        .Field<&CharacterCameraController::m_cameraExtraDist>("m_cameraExtraDist")
        .Field<&CharacterCameraController::m_cameraBounds>("m_cameraBounds")
        .Field<&CharacterCameraController::m_positionDictionary>("m_positionDictionary")
        .Field<&CharacterCameraController::m_lookAtCharacter>("m_lookAtCharacter")
        .Field<&CharacterCameraController::m_characterCameraLookAt>("m_characterCameraLookAt")
        .Field<&CharacterCameraController::m_tournamentSpotLight>("m_tournamentSpotLight")
        .Action("SetupLerpForDialogueFocus", &CharacterCameraController::SetupLerpForDialogueFocus);
}

} // namespace game
