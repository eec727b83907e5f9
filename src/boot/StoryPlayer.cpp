/*
 * Plays the game for input scripts by tapping what leads on. FindLesson and FindAnswer look at the
 * present screen and return the place or button to tap; the steps tap it, wait until the next one
 * has rested for a while, and hand levels to LevelPlayer. PlayOn starts with one tap and stops at
 * the next place to tap, PlayToLesson repeats that until a tutorial shows a message, and GoToMenu
 * taps on until the menu is free. When these get stuck they throw instead of waiting for ever.
 */
#include "boot/StoryPlayer.h"

#include "boot/LevelPlayer.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryPlacement.h"
#include "diary/DiaryTransitionScreen.h"
#include "engine/canvas/InputScript.h"
#include "engine/core/Clock.h"
#include "fashion/recommendation/DressRecommendationPopup.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/play/Match3Results.h"
#include "match3/play/OutOfMovesPopup.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaController.h"
#include "services/SceneController.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/NameEntryPopup.h"
#include "ui/PopupManager.h"

#include <stdexcept>

namespace game {

namespace {

constexpr double kPatience = 90;   // a new record in a cup is counted for a minute
constexpr int kDearestMoves = 240; // coins; who has less gives up
constexpr double kMoment = 1.2;    // that something rests on the screen
constexpr double kDance = 2.5;     // before its picture
constexpr double kSilence = 4.5;   // until nobody will say anything
constexpr int kMostTaps = 40;      // from a level to the menu

// What leads on before what there is to look at; what only closes comes last.
int GetRank(const engine::Button& button) {
    const std::string_view name = button.GetObject().GetName();
    return name == "Continue" || name == "Confirm" ? 0 : name == "Close" || name == "End" ? 2 : 1;
}

engine::Button* FindButton(const engine::SceneObject& object, bool closes = false) {
    // The sign turns the ranking round. Normally the lowest rank wins; with closes set, "Close"
    // counts as -2 and beats "Continue" at 0. Of equals the first one found stays, because the
    // comparison is strict.
    const int wanted = closes ? -1 : 1;
    engine::Button* best = nullptr;
    for (engine::Button* const button : object.GetComponentsInChildren<engine::Button>())
        if (button->IsActiveAndEnabled() && button->CanBeUsed() && (!best || wanted * GetRank(*button) < wanted * GetRank(*best)))
            best = button;
    return best;
}

engine::Button* FindAnswerTo(Popup& popup) {
    if (const auto* const diary = popup.GetObject().GetComponentInChildren<DiaryPlacement>())
        return FindButton(diary->GetObject());
    if (const auto* const outfit = dynamic_cast<DressRecommendationPopup*>(&popup))
        return outfit->GetPlayButton();
    // Looking for the answer also fills in an empty name here, and then goes on to the search
    // below for the button. Text that is already there is left alone.
    if (const auto* const name = dynamic_cast<NameEntryPopup*>(&popup))
        if (engine::InputField* const field = name->GetInputField(); field && field->GetText().empty())
            field->SetText("Ada "); // phones add a space to a word that they know
    // With 239 coins the search prefers a button that closes; with 240 it is the usual one.
    if (dynamic_cast<OutOfMovesPopup*>(&popup) && PlayerManager::CurrentProfile()->Inventory.Get("coins").Count() < kDearestMoves)
        return FindButton(popup.GetObject(), true);
    return FindButton(popup.GetObject());
}

bool IsDancing() {
    const DiaryManager* const diary = DiaryManager::Instance();
    return diary && diary->IsInChoreographyFlow();
}

// That, or the button that answers.
const engine::RectTransform* FindPlaceToTap() {
    if (const engine::RectTransform* const place = StoryPlayer::FindLesson())
        return place;
    if (const engine::Button* const answer = StoryPlayer::FindAnswer())
        return &answer->GetRect();
    const MenuController* const menu = MenuController::Instance();
    // Reached when neither a lesson nor an answer was found: on another screen of the menu with a
    // level ready to play, the tab leads back home.
    const bool isElsewhere = menu && menu->GetCurrentScreen() != MenuController::SCREEN_HOME &&
                             DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel);
    const engine::SceneObject* const tabs = isElsewhere ? engine::FindObjectByName("BottomBar") : nullptr;
    const engine::SceneObject* const home = tabs ? tabs->FindChild("Buttons/Play") : nullptr;
    return home ? home->FindRect() : nullptr;
}

engine::Routine Tap(const engine::RectTransform& place) {
    return engine::InputScript::Tap(engine::Vector2(place.TransformPoint(engine::Vector3(place.GetRect().Centre(), 0))));
}

engine::Routine PlayOn() {
    if (const engine::RectTransform* const answer = FindPlaceToTap())
        co_yield Tap(*answer);
    // Taken after the tap, so that a dance already under way by then isn't mistaken for something
    // new to stop at.
    const bool hasDanced = IsDancing();
    const engine::RectTransform* awaited = nullptr;
    double rests = 0;
    for (engine::ScriptPatience patience(kPatience); !patience.IsOver();) {
        co_yield engine::NextFrame();
        if (LevelPlayer::IsLevelWaiting()) {
            co_yield LevelPlayer::Play();
            // A level can use up far more than the patience allowed, so the wait starts afresh
            // after it.
            patience.Renew();
        }
        const engine::RectTransform* const answer = FindPlaceToTap();
        const bool isDancing = !answer && IsDancing() && !hasDanced;
        // Time adds up only while the same answer stays, and any change sets it back to 0. During
        // a dance both answer and awaited are null, so they match and the time runs.
        rests = (answer || isDancing) && answer == awaited ? rests + double(engine::Clock::GetDeltaTime()) : 0;
        awaited = answer;
        const DiaryNarrative* const talk = DiaryNarrative::Instance();
        // With a level ready, somebody may still begin to speak, unless a text is already showing
        // in full. Then the longer silence has to pass before the answer is taken as final.
        const bool mayTalk = answer && DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel) &&
                             !(talk && talk->IsShowingNarrative() && !talk->IsTeletyping());
        // Ends with the new place found but not tapped, so a script can look at the screen first;
        // the next PlayOn begins by tapping it.
        if (rests > (isDancing ? kDance : mayTalk ? kSilence : kMoment))
            co_return;
    }
    throw std::runtime_error("the story does not go on");
}

// Plays on until the menu teaches something.
engine::Routine PlayToLesson() {
    constexpr int kSteps = 60;
    const auto isTaught = [] {
        const FtueManager* const tutorials = FtueManager::Instance();
        const FtueHelper* const helper = tutorials ? tutorials->GetHelper() : nullptr;
        return !LevelPlayer::IsLevelWaiting() && helper && helper->IsShowingMessage();
    };
    // The check comes before each round, so nothing is tapped if a lesson is already showing.
    for (int step = 0; step < kSteps && !isTaught(); ++step)
        co_yield PlayOn();
    if (!isTaught())
        throw std::runtime_error("there is nothing to learn");
}

// Whichever screen of the menu is open.
bool IsMenuWaiting(const engine::Button* answer) {
    // A button beneath "PlayButton" counts as waiting, too. FindAnswer offers it when a level is
    // ready, and GoToMenu has to stop there instead of pressing it.
    return MenuController::IsFree() && (!answer || answer->GetObject().GetParent()->GetName() == "PlayButton");
}

engine::Routine GoToMenu() {
    const engine::Button* awaited = nullptr;
    double rests = 0;
    int taps = 0;
    // Each tap renews the patience, so screens that keep coming back could go on without end; the
    // limit on taps stops them. A played level sets the count back to 0.
    for (engine::ScriptPatience patience(kPatience); !patience.IsOver() && taps < kMostTaps;) {
        co_yield engine::NextFrame();
        if (LevelPlayer::IsLevelWaiting()) {
            co_yield LevelPlayer::Play();
            taps = 0;
            patience.Renew();
            continue;
        }
        if (StoryPlayer::FindLesson()) {
            co_yield engine::Seconds(kMoment);
            // Looked up again, because the lesson may have moved or gone during the pause.
            if (const engine::RectTransform* const lesson = StoryPlayer::FindLesson())
                co_yield Tap(*lesson);
            ++taps;
            rests = 0;
            patience.Renew();
            continue;
        }
        const engine::Button* const answer = StoryPlayer::FindAnswer();
        const bool isWaiting = IsMenuWaiting(answer);
        rests = (answer || isWaiting) && answer == awaited ? rests + double(engine::Clock::GetDeltaTime()) : 0;
        awaited = answer;
        // While a tutorial runs, the screen must rest for 4.5 s instead of 1.2 s before anything
        // is decided, as more may be said.
        if (rests <= (FtueManager::IsRunning() ? kSilence : kMoment))
            continue;
        if (isWaiting)
            co_return;
        // There is an answer by now: time adds up only with an answer or a waiting menu, and the
        // waiting menu has just returned.
        co_yield Tap(answer->GetRect());
        ++taps;
        rests = 0;
        patience.Renew();
    }
    // An open popup is named by its path, to show which one held things up.
    const Popup* const open = PopupManager::GetActivePopup();
    throw std::runtime_error(open ? open->GetObject().GetPath() + " does not close" : "the menu does not wait for the player");
}

engine::Routine SkipTutorials() {
    if (FtueManager* const tutorials = FtueManager::Instance())
        tutorials->SkipWholeTutorial();
    co_return;
}

} // namespace

// The first match wins. An open popup or an active gacha ends the search even without a usable
// button, so nothing behind it gets tapped, whereas a booster choice without one lets the search
// go on. Null means that there is nothing to tap at the moment, as while a scene loads.
engine::Button* StoryPlayer::FindAnswer() {
    const SceneController* const scenes = SceneController::Instance();
    if (!scenes || scenes->CurrentlyLoading())
        return nullptr;
    if (Popup* const popup = PopupManager::GetActivePopup())
        return FindAnswerTo(*popup);
    const auto* const gacha = GachaController::Instance();
    if (gacha && gacha->IsActive())
        return FindButton(gacha->GetObject());
    if (const auto* const boosters = engine::FindComponentOfType<BoosterChoicePopup>())
        if (engine::Button* const choice = FindButton(boosters->GetObject()))
            return choice;
    const auto* const results = engine::FindComponentOfType<Match3Results>();
    // On the results only "Continue" or "Confirm" will do; with any other button the search goes
    // on.
    if (engine::Button* const button = results ? FindButton(results->GetObject()) : nullptr; button && GetRank(*button) == 0)
        return button;
    if (const auto* const title = engine::FindComponentOfType<DiaryTransitionScreen>(); title && title->IsShowingTransition())
        return FindButton(title->GetObject());
    if (!DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel))
        return nullptr;
    const engine::SceneObject* const play = engine::FindObjectByName("PlayButton");
    return play ? FindButton(*play) : nullptr;
}

// Null unless a tutorial is running, no scene is loading and the helper waits for a tap at some
// place.
const engine::RectTransform* StoryPlayer::FindLesson() {
    const FtueManager* const tutorials = FtueManager::IsRunning() ? FtueManager::Instance() : nullptr;
    const FtueHelper* const helper = tutorials && !SceneController::IsLoading() ? tutorials->GetHelper() : nullptr;
    return helper ? helper->GetAwaitedPlace() : nullptr;
}

void RegisterStoryPlayer() {
    engine::InputScript::AddStep("story", &PlayOn);
    engine::InputScript::AddStep("lesson", &PlayToLesson);
    engine::InputScript::AddStep("menu", &GoToMenu);
    engine::InputScript::AddStep("untaught", &SkipTutorials);
}

} // namespace game
