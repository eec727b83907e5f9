// What a step of a tutorial does: calls that a designer lists in the scene, with pauses between them. It lies below the
// controller of the scenes that it happens in, and is active while its step is. In a scene of its own it is active from the
// start.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/core/Asset.h"
#include "engine/core/Component.h"
#include "engine/data/DesignerEvent.h"

#include <string>
#include <vector>

namespace engine {
class Graphic;
class Material;
} // namespace engine

namespace game {

class FtueHelper;
class FtueManager;

class AdaptiveContentBase : public engine::Component {
public:
    struct ContentAction {
        static void Describe(engine::Describer<ContentAction>& type);

        float DelayBeforeEvent = 0; // seconds
        engine::DesignerEvent<> Event;
    };
    static void Describe(engine::Describer<AdaptiveContentBase>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // "Tutorial-STEP", for each step that it belongs to.
    const std::vector<std::string>& GetBindings() const { return bindingIds; }
    // For who checks them: whether a button of the scene ends the step, and the names of all listed calls.
    bool HasButton() const { return bool(m_buttonOverride); }
    std::vector<std::string_view> GetActions() const;
    const std::string& GetMessage() const { return m_message; }

    // The scene of the step begins: first the start events, then those of entering.
    void OnStart();
    // The step begins while its scene is there.
    void OnEnterState();
    void OnExitState();

    // The player has done what was asked, or a part of it. After the last part come the exit events, and then the next step.
    void FinishState();
    // The exit events still come.
    void SkipFtue(bool save);

    void EnableSuperInputBlocker(bool enable);
    void EnableSuperInputBlockerOnFinish() { m_blockOnFinish = true; }
    void EnableBlockingCanvas();
    void DisableBlockingCanvas();
    // Dark, until a tap finishes the step.
    void ShowSkippableInputBlocker();
    // Dark, and the game below can be played.
    void ShowCover();
    // Dark, and only what lies above it can be touched.
    void ShowBlockingCover();
    virtual void ShowFingerPointer();
    virtual void ShowCircleDimmer();
    void ShowFingerPointerOverObject(engine::Ref<engine::SceneObject> object);
    // Above the dimmer, until the step is over.
    void LightObject(engine::Ref<engine::SceneObject> object);
    void HideFingerPointer();

    // Copies of a button above the dimmer: one that does the same and finishes the step, one that only finishes it, and one that
    // only does the same. Without the button there is nothing to learn, and the tutorial is skipped.
    void MakeCopyButtonCopyTop(engine::Ref<engine::SceneObject> button);
    void MakeCopyButtonTopCompletelyOverriding(engine::Ref<engine::SceneObject> button);
    void MakeCopyButtonCopyWithoutOverriding(engine::Ref<engine::SceneObject> button);

protected:
    // A picture that lies above the dimmer although its canvas is below it, and how it looked before.
    struct LitImage {
        engine::Ref<engine::Graphic> image;
        engine::Asset<engine::Material> previous;
        void Reset() const;
    };
    using LitImages = std::vector<LitImage>;

    // Before the first of the listed calls.
    virtual void Initialize() {}
    // While true, the next of the listed calls waits.
    virtual bool WaitForProcessBetweenActions() { return false; }
    virtual void RunOnEnterEvents();
    // The step is left, however that came. Called again when the scene goes.
    virtual void CleanUpOnExit();
    virtual void ResetImages();
    void Light(engine::Graphic* image);
    // With everything below it that can be seen.
    void LightAll(engine::SceneObject* object);
    // Its click no longer ends the step.
    void ForgetButton();

    static FtueManager* GetManager();
    static FtueHelper* GetHelper();
    bool IsEnding() const { return m_isEnding; } // what was to be pressed isn't there, for example
    // None when the button can't be seen: the tutorial is then over.
    engine::Button* CreateButtonCopy(engine::SceneObject* button);

    int m_interactionsRequired = 1;
    engine::Ref<engine::Button> m_buttonOverride; // its click is what is asked for
    std::vector<std::string> bindingIds;
    std::string m_message;      // what the step says: a term
    bool m_ignoreDelay = false; // of the next call
    bool m_copy = false;        // the button is a copy that was made for this step
    LitImages m_imagesWithIgnoreMaterial;

private:
    enum class End { None, CompleteStep, Skip, SkipAsCompleted };
    engine::Routine RunAdaptiveContent();
    engine::Routine RunEvents(std::vector<ContentAction>* actions, End end);
    void EndOfEvents(End end);
    void RunExitEvents(End end);

    std::vector<ContentAction> m_onStartEvents;
    std::vector<ContentAction> m_onEnterEvents;
    std::vector<ContentAction> m_onExitEvents;
    bool m_blockOnFinish = false;
    bool m_isEnding = false; // the exit events run
};

} // namespace game
