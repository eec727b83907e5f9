// What happens in the game that tutorials begin with.
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelStory.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/rules/BoardProperties.h"
#include "menu/MenuController.h"
#include "tutorials/FtueManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

void FtueManager::Listen(bool on) {
    if (on == m_isListening)
        return;
    m_isListening = on;
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(MenuController::OnInstantiated(), Bind<&FtueManager::OnMenuSceneLoaded>(this));
    join(BoardManager::OnLevelStart, Bind<&FtueManager::TriggerPlayMatch3>(this));
    join(BoardManager::OnLevelEnd, Bind<&FtueManager::OnLevelEnd>(this));
    join(Match3MovesCounter::OnLowMovesRemaining, Bind<&FtueManager::TriggerLowMovesFtue>(this));
}

// The menu enters its first screen right after this.
void FtueManager::OnMenuSceneLoaded() {
    for (const MenuController::ScreenController& screen : MenuController::Instance()->GetScreenEvents())
        const_cast<MenuController::ScreenController&>(screen).EnterEvent.Add(
            Bind<&FtueManager::TriggerScreenEnter>(this, screen.ScreenType));
    OnLevelEnd();
}

void FtueManager::TriggerScreenEnter(MenuScreenType screen) {
    const std::string name = GetEnumName(screen);
    TryStartFirst([&name](const TutorialData& tutorial) {
        return tutorial.Trigger == TutorialTrigger::MenuSceneEnter && tutorial.Paramater == name;
    });
}

// A tutorial made for this very level comes before those that wait for any level from some number on.
void FtueManager::TriggerPlayMatch3() {
    if (BoardProperties::Match3Mode == TransactionEnvironment::Tournament) {
        const bool isAboutLevels = m_currentTutorial && (m_currentTutorial->Trigger == TutorialTrigger::Match3Tutorial ||
                                                         m_currentTutorial->Trigger == TutorialTrigger::DressTutorial);
        if (isAboutLevels)
            ResetFtue();
        return;
    }
    const DiaryLevelInfo* const level = BoardManager::Generator ? BoardManager::Generator->DiaryLevel() : nullptr;
    if (!LevelStory::Current || !level)
        return;
    const auto isForThisLevel = [level](const TutorialData& tutorial) {
        return tutorial.Trigger == TutorialTrigger::Match3Tutorial && !tutorial.Dynamic &&
               tutorial.Paramater == level->LevelIDForScoring;
    };
    const auto isForLaterLevels = [level](const TutorialData& tutorial) {
        const std::optional<int> before = ParseInt(tutorial.Paramater);
        return tutorial.Trigger == TutorialTrigger::Match3Tutorial && tutorial.Dynamic && before &&
               *before < level->DisplayedLevelNumber;
    };
    if (!TryStartFirst(isForThisLevel))
        TryStartFirst(isForLaterLevels);
}

void FtueManager::OnLevelEnd() {
    if (m_currentTutorial && m_currentTutorial->ShouldSkipOnLevelEnd())
        SkipCurrentTutorial(false);
}

bool FtueManager::TryStartFreeTournamentEntryFtue() {
    return TryStartFirst(
        [](const TutorialData& tutorial) { return tutorial.Trigger == TutorialTrigger::TournamentLeaderboardFreeEntry; });
}

void FtueManager::TriggerReminder(TutorialTrigger trigger) {
    const TransactionEnvironment mode = BoardProperties::Match3Mode;
    if (m_currentTutorial || (mode != TransactionEnvironment::Match3 && mode != TransactionEnvironment::ReplayMatch3))
        return;
    TryStartFirst([trigger](const TutorialData& tutorial) { return tutorial.Trigger == trigger; });
}

} // namespace game
