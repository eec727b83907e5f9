// A piece of the scenery that the story changes: it has variants, and the player's choice of them is kept.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/canvas/Image.h"
#include "engine/data/DesignerEvent.h"
#include "engine/display/Material.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {
class MeshRenderer;
}

namespace game {

// How a variant grows and shrinks: factors of its own size over a part of the time.
struct SceneryUpgradeAnimSettings {
    static void Describe(engine::Describer<SceneryUpgradeAnimSettings>& type);

    bool CanScaleIn() const { return m_scaleInXZ.HasKeys() && m_scaleInY.HasKeys() && m_scaleInTime > 0; }
    bool CanScaleOut() const { return m_scaleOutXZ.HasKeys() && m_scaleOutY.HasKeys() && m_scaleOutTime > 0; }

    float m_scaleInTime = 0;
    engine::AnimationCurve m_scaleInXZ;
    engine::AnimationCurve m_scaleInY;
    float m_scaleOutTime = 0;
    engine::AnimationCurve m_scaleOutXZ;
    engine::AnimationCurve m_scaleOutY;
};

struct UpgradableSceneryItem {
    static void Describe(engine::Describer<UpgradableSceneryItem>& type);

    struct MaterialSwap {
        static void Describe(engine::Describer<MaterialSwap>& type);

        engine::Ref<engine::MeshRenderer> m_object;
        std::vector<engine::Asset<engine::Material>> m_replacementMaterials;
    };
    const SceneryUpgradeAnimSettings* AnimSettings(bool quick) const {
        return (quick ? m_quickAnimSettings : m_animSettings).Get();
    }

    // Has its model read beside the game: it may soon be seen.
    void ReadAhead() const;

    std::string m_taskChoiceID;
    engine::Ref<engine::SceneObject> m_objectInScene; // several variants may share one
    engine::Asset<engine::Sprite> m_thumbnail;
    std::vector<MaterialSwap> m_materialSwaps;
    engine::Vector3 m_baseScale{1, 1, 1};
    engine::Asset<SceneryUpgradeAnimSettings> m_animSettings;
    engine::Asset<SceneryUpgradeAnimSettings> m_quickAnimSettings; // of previews
    engine::DesignerEvent<> m_whenNew;                             // once the player has got it and sees it
};

class UpgradableScenerySet final : public engine::Component {
public:
    static void Describe(engine::Describer<UpgradableScenerySet>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void WhenDisabled() override;
    void WhenDestroyed() override;

    static constexpr std::string_view ScenerySwapCompleteMessage = "SCENERY_SWAP_COMPLETE";

    // Changes the set of that task to a variant: with an event for the eye, or quickly as a preview. Exactly one of the calls
    // follows; onFailure when there is no such set or variant, or when another change or the end of the scene came first.
    static void SwitchToItem(std::string_view taskID, std::string_view choiceID, bool quick, engine::Delegate<> onSuccess,
                             engine::Delegate<> onFailure);
    static void SaveChoice(std::string_view taskID, std::string_view choiceID);
    // Of the loaded scenes; none when there is no such.
    static UpgradableScenerySet* GetSet(std::string_view taskID);

    const std::string& TaskId() const { return m_taskID; }
    const UpgradableSceneryItem* GetItem(std::string_view choiceID) const;
    const std::vector<UpgradableSceneryItem>& GetItems() const { return m_items; }
    std::string_view CurrentChoice() const;
    // The choice of players who have made none.
    std::string_view Default() const;
    // Brings the camera to where its changes are seen from: after so many seconds, for the dancers may have to make room first.
    float LookAt();
    // The dancers leave the stage while this set is offered.
    bool MovesCharactersOut() const { return m_moveCharactersOut; }

private:
    struct Switch {
        engine::Delegate<> onSuccess;
        engine::Delegate<> onFailure;
        bool quick = false;
    };
    void ReadAhead();
    void ProfileLoaded();
    void ShowSavedItem();
    int FindSavedItem() const;
    int FindItem(std::string_view choiceID) const;
    const UpgradableSceneryItem* CurrentItem() const;
    bool SwitchTo(std::string_view choiceID, Switch request);
    engine::Routine RunSwitch(bool quick, int previous);
    engine::Routine ScaleOthersOut(bool quick);
    engine::Routine ScaleOut(int item, bool quick, float total);
    engine::Routine ScaleIn(int item, bool quick);
    void MoveCamera();
    void BeginEffect(int previous);
    bool EnableCurrentItem();
    // A change that another one, or the end of the scene, cuts short leaves nothing half done.
    void AbandonSwitch();

    std::string m_taskID;
    int m_currentItem = 0;
    engine::Ref<engine::SceneObject> m_coverObject; // lies over a change
    float m_preSwapSeconds = 1;
    float m_postSwapSeconds = 1;
    engine::Ref<engine::Transform> m_cameraPosition; // where the change is seen from
    bool m_moveCharactersOut = false;
    std::vector<UpgradableSceneryItem> m_items;
    int m_defaultItem = 0;
    std::optional<Switch> m_switch; // the one that is running
    bool m_isOutdated = true;       // what the player has chosen isn't shown yet
};

} // namespace game
