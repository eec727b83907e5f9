// Lets the player choose between new pieces of scenery. A touch tries one out in its place, the button keeps it.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/data/Template.h"
#include "framework/InstantMessageSystem.h"
#include "player/SavedChoices.h"
#include "ui/Popup.h"

#include <optional>
#include <vector>

namespace engine {
class Button;
}

namespace game {

class AnimControlMain;
class SceneryUpgradePopup;

class SceneryUpgradeManager final : public engine::Component {
public:
    static void Describe(engine::Describer<SceneryUpgradeManager>& type);

    // Each choice is the task of a set with a variant of it. Exactly one of the calls follows: with the choice that was made and
    // saved, or when the player closed the popup without one.
    static void ShowUpgradePopup(const std::vector<PlayerScenery>& choices, engine::Delegate<const PlayerScenery&> onSuccess,
                                 engine::Delegate<> onFailure);

private:
    engine::Asset<engine::Template> m_popup;
};

class SceneryUpgradeChoiceButton final : public engine::Component {
public:
    static void Describe(engine::Describer<SceneryUpgradeChoiceButton>& type);

    void Setup(SceneryUpgradePopup& popup, const PlayerScenery& choice);
    void OnSelected();
    void ShowSelected(bool selected);
    const PlayerScenery& GetChoice() const { return m_choice; }

private:
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> m_highlight;
    engine::Ref<SceneryUpgradePopup> m_popup;
    PlayerScenery m_choice;
};

// Hides what would lie over the scenery while the popup is open, and lets the dancers make room for large pieces.
class SceneryDisableFrontEnd final : public engine::Component {
public:
    static void Describe(engine::Describer<SceneryDisableFrontEnd>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;

    static constexpr std::string_view START_KEY = "SceneryDisableFrontEndStart";
    static constexpr std::string_view END_KEY = "SceneryDisableFrontEndEnd";
    struct Params final : InstantMessageSystem::Parameters {
        bool MoveCharactersOffscreen = false;
    };

private:
    bool Hide(const InstantMessageSystem::Parameters* parameters);
    bool Show(const InstantMessageSystem::Parameters* parameters);

    std::vector<engine::Ref<engine::SceneObject>> m_disableObjects;
    engine::Ref<AnimControlMain> m_animControl;
};

class SceneryUpgradePopup final : public Popup {
public:
    static void Describe(engine::Describer<SceneryUpgradePopup>& type);
    void WhenDestroyed() override;

    void Setup(const std::vector<PlayerScenery>& choices, engine::Delegate<const PlayerScenery&> onSuccess,
               engine::Delegate<> onFailure);
    void OnItemSelected(const PlayerScenery& choice);
    void OnConfirmButton();
    void OnCloseButton();

    const std::vector<engine::Ref<SceneryUpgradeChoiceButton>>& GetChoices() const { return m_choices; }
    engine::Ref<engine::Button> GetConfirmButton() const { return m_confirmButton; }

private:
    void ShowConfirmButton();
    void PlayUpgrade();
    void UpgradeEnded();

    engine::Ref<engine::Button> m_confirmButton;
    engine::Ref<engine::SceneObject> m_choiceArea;
    engine::Asset<engine::Template> m_choiceTemplate;
    engine::Asset<engine::Template> m_narrowPadding; // between two choices
    engine::Asset<engine::Template> m_widePadding;   // after the last one

    std::vector<engine::Ref<SceneryUpgradeChoiceButton>> m_choices;
    engine::Delegate<const PlayerScenery&> m_onSuccess;
    engine::Delegate<> m_onFailure;
    std::optional<PlayerScenery> m_previewed;
    SceneryDisableFrontEnd::Params m_params; // at the end the sets may be gone
    bool m_succeeded = false;
};

} // namespace game
