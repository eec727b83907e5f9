// Step content for all scenes: waits for what the game is doing, lets the couple talk, and takes over the buttons of popups.
#pragma once
#include "tutorials/AdaptiveContentBase.h"

#include <string>
#include <utility>
#include <vector>

namespace engine {
class Text;
} // namespace engine

namespace game {

// What the texts of a step may name: see GameAdaptiveContent.
enum class FtueVariableType : int32_t { ObjectiveGemColour, BucketColour, ObjectivesRemaining, ObjectiveImage };

class FtueAdaptiveContent : public AdaptiveContentBase {
public:
    static void Describe(engine::Describer<FtueAdaptiveContent>& type);

    // Pointers
    virtual void AttachFingerPointer();
    // A sentence beside what the step is about. Without a term it is the step's own.
    virtual void ShowMessage(std::string term);

    // The popup on top. The step ends with its button; without one the tutorial does.
    void AddStateChangeToCurrentPopupButton(int buttonIndex);
    void GetCurrentPopupButton(int buttonIndex);
    void AddStateChangeToPopupConfirm();
    void DisableClosingOnCurrentPopup();
    // For who has learnt it elsewhere.
    void FinishStateIfCompleted(std::string tutorial);
    void WaitForPopupToClose() { m_waitingForPopupToClose = true; }
    void SkipStateIfNoPopup();

    // Without the story the step is over at once.
    void ShowEnterNamePopup();
    void StopNarrative();
    void StartNarrative();
    virtual void ShowFemaleSpeechBubble(std::string text);
    virtual void ShowMaleSpeechBubble(std::string text);
    void HideSpeechBubble();
    void PlayTalkAnimation(bool maleFemale);
    void EnableTextSkipInputBlocker(bool enable);
    void FinishStateOnDiaryTap(bool skip);
    void WaitForDiaryToResolve() { m_waitForDiaryToResolve = true; }

    void EnableForceNotDance(bool enable);
    void WaitForDanceEnd() { m_waitForDanceEnd = true; }
    void WearOutfit();
    void HideNotOwnedItems(bool hide);
    void EnableInGameElements(bool enable);
    void EnableHints(bool enable);

    void WaitUntilLoadingDone() { m_waitUntilLoadingDone = true; }
    void WaitForLoadingStart() { m_waitUntilLoadingStart = true; }
    void SendAnalyticOnButtonPress(engine::Ref<engine::Button> button);
    void IncrementTextValueByOne(engine::Ref<engine::Text> text);
    void SkipTutorial(bool save) { SkipFtue(save); }

protected:
    using Variables = std::vector<std::pair<std::string, std::string>>;

    void Initialize() override;
    bool WaitForProcessBetweenActions() override;
    void CleanUpOnExit() override;
    void ResetImages() override;
    // Runs when the step is over, on an object that stays.
    virtual engine::Routine ResetImagesAfterDelay(LitImages images);

    void ShowSpeechBubble(bool isPartner, const std::string& text, const Variables& variables);
    // The button is what the step asks for. None skips the tutorial.
    bool TakeButton(engine::Button* button, bool saveIfMissing);
    // From now on a click does nothing but what is given here, until the step is over.
    void ReplaceClickEvent(engine::Button& button, const engine::Delegate<>& action);

    std::vector<FtueVariableType> m_variables;
    bool m_fingerPointerAttached = false;

private:
    static bool IsDiaryBusy();
    static bool IsDancing();
    void SkipText();
    void DiaryTapped(bool skipped);
    void AnalyticButtonPressed();
    engine::Routine WaitUntilButtonAppears(engine::Ref<engine::SceneObject> button);

    std::shared_ptr<engine::DesignerEvent<>> m_oldButtonEvent; // that was replaced
    bool m_waitingForPopupToClose = false;
    bool m_waitingUntilButtonAppears = false;
    bool m_waitUntilLoadingDone = false;
    bool m_waitUntilLoadingStart = false;
    bool m_waitForDanceEnd = false;
    bool m_waitForDiaryToResolve = false;
    bool m_waitForDiarySkip = false;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::FtueVariableType> {
    static constexpr EnumerationValue values[] = {
        {"ObjectiveGemColour", 0}, {"BucketColour", 1}, {"ObjectivesRemaining", 2}, {"ObjectiveImage", 3}};
};
