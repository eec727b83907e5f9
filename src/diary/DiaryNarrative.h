// Lets the couple talk while the player idles in the menu: first of the task that comes next, then of this and that.
#pragma once
#include "diary/NarrativeSpeechBubble.h"
#include "engine/data/Template.h"
#include "framework/Singleton.h"
#include "player/DiaryTaskConfig.h"

#include <memory>

namespace game {

class NameEntryPopup;

class DiaryNarrative final : public SceneSingleton<DiaryNarrative> {
public:
    static void Describe(engine::Describer<DiaryNarrative>& type);

    void BeginNarrative();
    void StopNarrative(bool isBeingDestroyed = false);
    // Another task may be next: what there is to say about it comes before anything else.
    void CheckForNewTaskNarrative();

    // A line can be seen.
    bool IsShowingNarrative() const { return m_speechBubble && m_speechBubble->Visible(); }
    bool IsTeletyping() const { return m_speechBubble && m_speechBubble->IsTeletyping(); }
    void SkipTeletype();
    NarrativeSpeechBubble* SpeechBubble() const { return m_speechBubble.Get(); }

    // The menu is at rest, the couple stands on its first page, and no lesson runs.
    bool IsOKToContinueNarrative() const;

    // Asks for the player's name, and calls back once there is one.
    NameEntryPopup* OpenNameEntryPopup(engine::Delegate<> onSuccess = {});

    void WhenStarted() override;
    void WhenDestroyed() override { StopNarrative(true); }

private:
    engine::Routine Run();
    void Reset();
    engine::Routine WaitForSeconds(float seconds);
    // The next line of the task's talk, or none.
    const DiaryNarrativeLine* GetTaskLine();
    const DiaryNarrativeLine* GetBanterLine();
    bool StartNextBanter();
    bool ShowLine(const DiaryNarrativeLine& line);
    void NameEntered(const std::string& typed);

    float m_timeToShowSpeechBubble = 4;
    float m_timeBetweenNarrativeLines = 1;
    float m_timeBetweenBanterMin = 8;
    float m_timeBetweenBanterMax = 16;
    float m_minDelayAfterCantShow = 1;
    engine::Ref<NarrativeSpeechBubble> m_speechBubble;
    engine::Asset<engine::Template> m_nameEntryPopup;

    engine::Ref<NameEntryPopup> m_openNameEntryPopup;
    engine::Delegate<> m_nameEntered;

    engine::RoutineHandle m_narrative;
    bool m_newNarrativeAvail = false; // a task has something to say that it has not begun with
    std::shared_ptr<const DiaryTaskConfig> m_task;
    size_t m_narrativeLineIndex = 0;
    std::string m_banterChapterID;
    std::vector<int> m_banterRandomIndices;
    DiaryNarrativeScript m_banterScript; // without lines when none is told
    size_t m_banterScriptIndex = 0;
    size_t m_banterLineIndex = 0;
    int m_banterPrevRandomIndex = -1;
};

} // namespace game
