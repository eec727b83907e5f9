/*
 * A single routine, Run, speaks for the couple: it takes the next line of the coming task, or of a
 * random banter script once the task's lines are used up, shows it in the speech bubble and waits
 * before the next. Two line counters keep the place in each talk, and a line that is interrupted
 * is counted back so that it is heard again. CheckForNewTaskNarrative raises a flag that cuts the
 * waits short, and Run lowers it before it looks for a line. The progress tracker has to exist
 * before the routine begins. Apart from this, a popup asks for the player's name and passes it to
 * the profile and the bubble.
 */
#include "diary/DiaryNarrative.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/core/Random.h"
#include "engine/text/Letters.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/MiscUtil.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"
#include "ui/NameEntryPopup.h"
#include "ui/PopupManager.h"
#include "ui/TutorialServices.h"

#include <algorithm>

namespace game {

namespace {

constexpr float kPauseAtStart = 1;
// Waits are cut up so that a new task or a busy menu is noticed within about this time. A wait of
// 0.25 goes by as 0.1, 0.1 and 0.05.
constexpr float kSlice = 0.1f; // in which pauses go by

} // namespace

void DiaryNarrative::Describe(engine::Describer<DiaryNarrative>& type) {
    type.Base<Component>()
        .Field<&DiaryNarrative::m_timeToShowSpeechBubble>("m_timeToShowSpeechBubble")
        .Field<&DiaryNarrative::m_timeBetweenNarrativeLines>("m_timeBetweenNarrativeLines")
        .Field<&DiaryNarrative::m_timeBetweenBanterMin>("m_timeBetweenBanterMin")
        .Field<&DiaryNarrative::m_timeBetweenBanterMax>("m_timeBetweenBanterMax")
        .Field<&DiaryNarrative::m_minDelayAfterCantShow>("m_minDelayAfterCantShow")
        .Field<&DiaryNarrative::m_speechBubble>("m_speechBubble")
        .Field<&DiaryNarrative::m_nameEntryPopup>("m_nameEntryPopup");
}

// Without a progress tracker nothing begins here, and BeginNarrative has to be called once there
// is one.
void DiaryNarrative::WhenStarted() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (m_speechBubble && profile && !profile->Name.empty())
        m_speechBubble->SetPlayerNameForSpeech(profile->Name);
    if (DiaryManager::ProgressTracker())
        BeginNarrative();
}

// Calling it again while the routine runs changes nothing. After StopNarrative it starts from the
// first line, because Run resets the state.
void DiaryNarrative::BeginNarrative() {
    if (!m_narrative.IsRunning() && IsActiveAndEnabled())
        m_narrative = StartRoutine(Run());
}

void DiaryNarrative::StopNarrative(bool isBeingDestroyed) {
    m_narrative.Stop();
    // On destruction the bubble is left alone, as it may be going away with the same scene.
    if (!isBeingDestroyed && m_speechBubble)
        m_speechBubble->Hide();
}

void DiaryNarrative::SkipTeletype() {
    if (m_speechBubble)
        m_speechBubble->SkipTeletype();
}

void DiaryNarrative::CheckForNewTaskNarrative() {
    const auto next = DiaryManager::ProgressTracker()->GetNextTaskConfig();
    // The flag is only added to, so a second call can't take back news that Run has not picked up
    // yet. Tasks are compared by UID, so another config object for the same task is no news.
    m_newNarrativeAvail |= next && !next->Narrative.m_lines.empty() && (!m_task || next->UID != m_task->UID);
}

bool DiaryNarrative::IsOKToContinueNarrative() const {
    const MenuController* const menu = MenuController::Instance();
    const SceneController* const scenes = SceneController::Instance();
    const CharacterCameraController* const camera = CharacterCameraController::Instance();
    if (camera && camera->IsMovingByItself())
        return false; // the bubble would hang where nobody stands
    // All of these must hold at once. An environment that was asked for by anyone but the diary,
    // for instance for a replay, also keeps the couple quiet.
    return MenuController::IsFree() && menu->GetCurrentScreen() == MenuController::SCREEN_HOME &&
           !menu->IsWardrobeAnimationInProgress() && WardrobeCurtainManager::IsOpeningOrDisabled() &&
           !TutorialServices::Get().IsRunning() && scenes &&
           scenes->CurrentRequestor() == SceneController::EnvironmentRequestor::Diary;
}

// It runs on while it may not be heard, and ends at once when there is something new to say.
engine::Routine DiaryNarrative::WaitForSeconds(float seconds) {
    while (seconds > 0 && !m_newNarrativeAvail) {
        if (IsOKToContinueNarrative()) {
            const float slice = std::min(seconds, kSlice);
            co_yield engine::Seconds(double(slice));
            seconds -= slice;
        } else {
            co_yield engine::NextFrame();
            // An interruption lifts a short remainder to the minimum: with 0.3 seconds left and a
            // minimum of 1, a full second passes after the menu is free again. A longer remainder
            // stays as it is.
            seconds = std::max(seconds, m_minDelayAfterCantShow);
        }
    }
}

engine::Routine DiaryNarrative::Run() {
    Reset();
    co_yield WaitForSeconds(kPauseAtStart);
    for (;;) {
        while (!IsOKToContinueNarrative())
            co_yield engine::NextFrame();
        // Lowered right before the task is looked up, so a flag raised from here on belongs to
        // something this round has not seen, and it ends the waits below.
        m_newNarrativeAvail = false;
        // Points to the counter of the talk that the line comes from, so the code below can count
        // forwards or back without knowing which it is.
        size_t* told = &m_narrativeLineIndex;
        const DiaryNarrativeLine* line = GetTaskLine();
        if (line) {
            m_banterScript.m_lines.clear(); // they have something better to talk about
        } else {
            told = &m_banterLineIndex;
            if (!GetBanterLine()) {
                // The long pause stands before a new script only; lines within a script follow
                // each other after m_timeBetweenNarrativeLines.
                co_yield WaitForSeconds(engine::RandomRange(m_timeBetweenBanterMin, m_timeBetweenBanterMax));
                // If the chapter has no banter, the old script is dropped as well. Otherwise an
                // unfinished script of an earlier chapter would go on if that chapter came back.
                if (!StartNextBanter())
                    m_banterScript.m_lines.clear();
            }
            // When a task has turned up during the pause, the fresh script stays silent and the
            // next round begins with the task.
            line = m_newNarrativeAvail ? nullptr : GetBanterLine();
        }
        if (line) {
            // Counted before it is shown, so a line that the bubble refuses is passed over instead
            // of being tried for ever.
            ++*told;
            const bool isShown = ShowLine(*line);
            while (isShown && m_speechBubble->Visible()) {
                co_yield engine::NextFrame();
                if (IsOKToContinueNarrative())
                    continue;
                // Hiding it also ends the loop, since the bubble is no longer visible. For the
                // first line the counter went from 0 to 1 and now returns to 0; being unsigned, it
                // must not go below that.
                m_speechBubble->Hide();
                *told -= *told > 0; // it is told again later
            }
        }
        co_yield WaitForSeconds(m_timeBetweenNarrativeLines);
        // With the flag up both waits may end without yielding, so a round without a line still
        // gives up one frame.
        if (!line)
            co_yield engine::NextFrame();
    }
}

// Whoever comes back to the menu hears again what the task is about.
void DiaryNarrative::Reset() {
    m_newNarrativeAvail = false;
    m_task = nullptr;
    m_narrativeLineIndex = 0;
    // An empty chapter ID makes StartNextBanter treat the chapter as new, which also sets its
    // script and line counters back.
    m_banterChapterID.clear();
    m_banterScript.m_lines.clear();
    m_banterPrevRandomIndex = -1;
}

const DiaryNarrativeLine* DiaryNarrative::GetTaskLine() {
    const auto next = DiaryManager::ProgressTracker()->GetNextTaskConfig();
    if (!next)
        return nullptr;
    // Only another task starts from the first line. The same one goes on where it was, and once
    // its lines are through it keeps returning none, which lets the banter in.
    if (!m_task || m_task->UID != next->UID)
        m_narrativeLineIndex = 0;
    m_task = next;
    const std::vector<DiaryNarrativeLine>& lines = m_task->Narrative.m_lines;
    return m_narrativeLineIndex < lines.size() ? &lines[m_narrativeLineIndex] : nullptr;
}

// What they were saying in another chapter is over.
const DiaryNarrativeLine* DiaryNarrative::GetBanterLine() {
    if (m_banterChapterID != DiaryManager::ProgressTracker()->ChapterManager().ChapterID())
        return nullptr;
    return m_banterLineIndex < m_banterScript.m_lines.size() ? &m_banterScript.m_lines[m_banterLineIndex] : nullptr;
}

// The chapter's scripts in a random order; a new order does not begin with the one that was told last.
bool DiaryNarrative::StartNextBanter() {
    const DiaryChapterManager& chapter = DiaryManager::ProgressTracker()->ChapterManager();
    const int count = chapter.Config() ? int(chapter.Config()->m_randomBanter.size()) : 0;
    if (count == 0)
        return false;
    const bool isSameChapter = m_banterChapterID == chapter.ChapterID();
    m_banterChapterID = chapter.ChapterID();
    // The script index moves on only within the same chapter, because the first condition cuts off
    // the second. With three scripts it goes 0, 1, 2, and at 3 a new order is drawn.
    if (!isSameChapter || ++m_banterScriptIndex >= m_banterRandomIndices.size()) {
        m_banterScriptIndex = 0;
        MiscUtil::InitRandomIndices(m_banterRandomIndices, count);
        // If script 1 was told last and the new order is 1, 2, 0, the ends are swapped to 0, 2, 1.
        // A single script has nothing to swap with and is repeated.
        if (isSameChapter && count > 1 && m_banterRandomIndices.front() == m_banterPrevRandomIndex)
            std::swap(m_banterRandomIndices.front(), m_banterRandomIndices.back());
    }
    m_banterPrevRandomIndex = m_banterRandomIndices[m_banterScriptIndex];
    // A copy of its own, so Run can clear the lines without touching the chapter's config.
    m_banterScript = chapter.Config()->m_randomBanter[size_t(m_banterPrevRandomIndex)];
    m_banterLineIndex = 0;
    return true;
}

bool DiaryNarrative::ShowLine(const DiaryNarrativeLine& line) {
    // When the bubble is absent or refuses the line, neither of the two moves. Otherwise m_partner
    // decides who talks: set, he does and she listens.
    if (!m_speechBubble || !m_speechBubble->ShowSpeechBubble(line.m_partner, line.m_text, m_timeToShowSpeechBubble))
        return false;
    if (CharacterCustomisation* const him = CharacterCustomisation::InstanceMale())
        him->TriggerAnim(line.m_partner ? "talk" : "listen");
    if (CharacterCustomisation* const her = CharacterCustomisation::InstanceFemale())
        her->TriggerAnim(line.m_partner ? "listen" : "talk");
    return true;
}

NameEntryPopup* DiaryNarrative::OpenNameEntryPopup(engine::Delegate<> onSuccess) {
    PopupManager* const popups = PopupManager::Instance();
    // The callback is dropped uncalled when no popup can be opened, so callers should look at the
    // result.
    if (!popups || !m_nameEntryPopup)
        return nullptr;
    m_nameEntered = std::move(onSuccess);
    m_openNameEntryPopup = &m_nameEntryPopup->InstantiateAs<NameEntryPopup>(popups->GetPopupsContainer());
    // Connected before the popup is switched on, so no entry can come in without a receiver.
    m_openNameEntryPopup->SetSuccess(engine::Bind<&DiaryNarrative::NameEntered>(this));
    m_openNameEntryPopup->GetObject().SetActive(true);
    return m_openNameEntryPopup.Get();
}

void DiaryNarrative::NameEntered(const std::string& typed) {
    const std::string name = engine::TrimSpaces(typed);
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // A name of nothing but spaces leaves the popup open for another try.
    if (name.empty() || !profile)
        return;
    if (m_openNameEntryPopup)
        m_openNameEntryPopup->Close();
    profile->Name = name;
    PlayerManager::SavePlayerProfile();
    PlayerManager::Instance()->CloudSync(false);
    if (m_speechBubble)
        m_speechBubble->SetPlayerNameForSpeech(name);
    // The member is emptied before the call, so the callback may open the popup again and set a
    // new one without losing it. It comes last, when the name is already in the profile and the
    // bubble.
    std::exchange(m_nameEntered, {})();
}

} // namespace game
