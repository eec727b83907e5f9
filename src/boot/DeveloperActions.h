// What the developers' menu can do to the player and the game.
#pragma once
#include "engine/core/Component.h"
#include "engine/data/Template.h"

#include <string>

namespace game {

class DeveloperActions final : public engine::Component {
public:
    static void Describe(engine::Describer<DeveloperActions>& type);

    void Give(std::string itemAndCount); // "coins 1000"; a negative number takes
    void WinLevels(float count);         // with three stars each; the story stays where it is
    void ForgetTerms();                  // they are asked for at the next start
    void SkipTutorials();
    void ShowNextPresent();            // of the calendar
    void ShowPopup(std::string popup); // the template of that name, in place of the one before; none: only takes that away
    void ToggleNetwork();              // nothing arrives any more, or everything does again

    // Any level at once: the pools come one after the other, the switch "ForceRecipe" says which of the pool's levels.
    void ChooseNextPool();
    void PlayForcedLevel();

    // Nothing of this is kept.
    void ShowPlace(std::string environment);       // "BG02"; an empty text goes back to the story's
    void ShowScenery(std::string taskAndChoice);   // "Curtain/Coral", with the whole event
    void LookAtScenery(std::string taskAndChoice); // at once; nothing is in the way, and the camera stays
    void ShowNextScenery(std::string task);
    void ShowTimeOfDay(std::string time);  // "Night"; an empty text gives it back to the story
    void ShowWeather(std::string weather); // "Rain"
    void ShowDance(std::string style);     // "Tango"
    // In a level.
    void FillBuckets();
    // In a level: "Step 1" to 5, "HalfStep 1" to 5, "Victory", "Bow 0" to 3 after it, "Result 0" to 3, "LastMove", "Idle".
    // Anywhere: "Choreography", that of the style.
    void ShowMove(std::string moveAndNumber);
    void ToggleDanceKeys(); // 1 to 5 dance those steps, I is the entrance
    void TakePicture();     // of the couple, four times as large as the screen, into the player's folder
    void ToggleFlight();    // through the place, with CamMovement

private:
    void MoveCameraBack();

    engine::Asset<engine::Template> m_flyingCamera;
    engine::Ref<engine::SceneObject> m_flight;
    engine::Ref<engine::SceneObject> m_popup;
    size_t m_pool = 0; // 0: none
};

} // namespace game
