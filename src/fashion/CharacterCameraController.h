// The one camera that shows the dressed characters, in the menu and above the board: where it stands for each screen, and how it
// gets there.
#pragma once
#include "engine/core/Maths.h"
#include "framework/Singleton.h"
#include "player/ItemType.h"

#include <map>
#include <optional>
#include <vector>

namespace engine {
class Camera;
} // namespace engine

namespace game {

enum class ScreenMode : int32_t { Default, Menu, Match3, Match3FullScreen, Match3HighRatioScreen };
enum class CameraPositionType : int32_t {
    CampaignDressRecommendation,
    MaleFocus,
    TournamentDressRecommendation,
    DialogueFocus,
    ReplayDressRecommendation // beside the table of who danced the level
};

// Where the camera stands to look at a part of the one or the other.
struct CharacterFocusPositions {
    static void Describe(engine::Describer<CharacterFocusPositions>& type);

    engine::Vector3 m_femalePosition{0, 0, 0};
    engine::Vector3 m_malePosition{0, 0, 0};
};

struct CharacterCameraProperties {
    static void Describe(engine::Describer<CharacterCameraProperties>& type);

    engine::Rect m_rect{0, 0, 1, 1}; // of the screen, in fractions
    engine::Vector2 m_centreOffset{0, 0};
    engine::Vector3 m_extraDist{0, 0, 0};
};

// How far the camera may be dragged in one place.
struct CameraBounds {
    static void Describe(engine::Describer<CameraBounds>& type);

    std::string Environment;
    engine::Vector3 Max{0, 0, 0};
    engine::Vector3 Min{0, 0, 0};
};

// Places are relative to the camera's parent object, unless something else is said.
class CharacterCameraController final : public SceneSingleton<CharacterCameraController> {
public:
    static void Describe(engine::Describer<CharacterCameraController>& type);
    void WhenCreated() override;
    void EachLateFrame() override;

    ScreenMode GetScreenMode() const { return m_screenMode; }
    void SetScreenMode(ScreenMode mode);
    // Between two modes, without changing the one that is set.
    void LerpCameraViewport(ScreenMode from, ScreenMode to, float lerp);
    // Very tall screens show a level otherwise.
    static ScreenMode CheckForHighRatioMatch3(ScreenMode mode);

    // Screens are numbered as in MenuScreenType.
    void SetCurrentScreen(int screen);
    // While the player swipes; a percentage of 1 is there.
    void SetCameraPositionMenu(int nextScreen, float percentage, float scrollDirection);

    // They prepare a way that LerpCamera then goes.
    void SetupLerpPositions(int screen);
    void SetupWardrobeLerpPositions(ItemType itemType);
    void SetupLerpForDressRecommendation(int environment); // as in DressRecommendation::RecommendationEnvironment
    void SetupLerpOutOfDressRecommendation(int environment);
    void SetupLerpForMaleFocus();
    void LerpCamera(float percentage);
    void LerpCamera(const engine::Vector3& start, const engine::Vector3& end, float percentage);

    // These go by themselves, in a second.
    void SetupLerpForDialogueFocus();
    void SetupLerpForTournamentWinner();
    void SetupLerpForTournamentBoard();
    // To where that object is, or back to where the camera was before the first such move.
    void MoveCamera(const engine::Transform* target);
    // In the choice of clothes before a level: to what such things are worn on; None: back to all of her.
    void LookCloser(int environment, ItemType type);
    bool IsMovingByItself() const { return m_camMoveLerp < 1 || m_camLocalLerp < 1; }
    // From when it sets out for such an object until it is back.
    bool IsAway() const { return m_isAway; }

    // Drags it, within the bounds of the place.
    void MoveCamera(const engine::Vector3& offset);
    void ResetCameraPosition();
    // After the place has changed.
    void SetupCameraBounds();
    void SetTournamentSpotLight(bool on);

private:
    struct CamPos {
        engine::Vector3 pos{0, 0, 0};
        engine::Quaternion rot{1, 0, 0, 0};
    };
    const CharacterCameraProperties* FindProperties(ScreenMode mode) const;
    const engine::Vector3* FindPosition(CameraPositionType type) const;
    const engine::Vector3* FindRecommendationPosition(int environment) const;
    engine::Vector3 GetScreenPosition(int screen) const;
    void StartLocalLerp(const engine::Vector3& end);
    void StopMoving();
    CamPos GetWorldPose() const;
    CamPos GetWorldPose(const CamPos& local) const;
    void StartMove(const CamPos& goal);

    std::vector<engine::Vector3> m_camPosPerScreen;
    std::map<ItemType, CharacterFocusPositions> m_wardrobeCameraPositions; // None: for all others
    std::map<ScreenMode, CharacterCameraProperties> m_cameraViewports;
    engine::Ref<engine::Transform> m_cameraExtraDist;
    std::vector<CameraBounds> m_cameraBounds;
    std::map<CameraPositionType, engine::Vector3> m_positionDictionary;
    bool m_lookAtCharacter = false;
    engine::Vector3 m_characterCameraLookAt{0, 0.43f, 0};
    engine::Ref<engine::SceneObject> m_tournamentSpotLight;

    ScreenMode m_screenMode = ScreenMode::Default;
    engine::Ref<engine::Camera> m_cam;
    engine::Vector3 m_startPos{0, 0, 0};
    engine::Vector3 m_endPos{0, 0, 0};
    engine::Quaternion m_startRot{0, 0, 1, 0};
    engine::Quaternion m_endRot{0, 0, 1, 0}; // turned by 180 degrees: towards the dancers
    int m_currentScreen = 0;
    int m_previousScreen = 0;
    std::optional<CameraBounds> m_currentEnvironmentBounds;

    std::optional<CamPos> m_nullPos; // before the first move to an object; below its parent
    bool m_goesBack = false;
    bool m_isAway = false;
    CamPos m_lerpStart; // in the world
    CamPos m_lerpEnd;
    float m_camMoveLerp = 1; // below 1 it is on its way
    float m_camLocalLerp = 1;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::ScreenMode> {
    static constexpr EnumerationValue values[] = {
        {"Default", 0}, {"Menu", 1}, {"Match3", 2}, {"Match3FullScreen", 3}, {"Match3HighRatioScreen", 4}};
};
template <>
struct engine::EnumerationNames<game::CameraPositionType> {
    static constexpr EnumerationValue values[] = {{"CampaignDressRecommendation", 0},
                                                  {"MaleFocus", 1},
                                                  {"TournamentDressRecommendation", 2},
                                                  {"DialogueFocus", 3},
                                                  {"ReplayDressRecommendation", 4}};
};
