/*
 * Takes the player from the menu into a diary level, from the Play button or from a tap on a pearl
 * that stands for a level. The button first checks that the diary's data is there, then leaves the
 * next step to the state machine of DiaryManager. TriggerMatch3 prepares a board for a level and
 * opens the choice of an outfit, and StartLevel runs when that choice is made. Between the two the
 * prepared board waits in g_generator, which StartLevel empties. A replayed level also brings back
 * the surroundings and the dance of its day.
 */
#include "diary/DiaryPlayButton.h"

#include "backend/NetUtil.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryLevelPearl.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/core/Log.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "framework/ParseEnum.h"
#include "match3/levels/RecipePool.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "services/AudioHandler.h"
#include "services/SceneController.h"
#include "ui/SimplePopupCreator.h"

namespace game {

namespace {

// Gives the generator the level that was chosen, however often it asks.
class RecipeGeneratorImpl final : public BoardGenerator::RecipeGenerator {
public:
    explicit RecipeGeneratorImpl(std::shared_ptr<const DiaryLevelInfo> level) {
        m_recipe.m_boardIndexTotal = m_recipe.m_boardIndexWithinPool = level->LevelInChapter;
        m_recipe.m_recipePool = DiaryLevelInfoManager::GetStoryPool(level->ChapterAndDay.ChapterID);
        // The pool may be shorter than the chapter, so its index wraps: level index 12 in a pool
        // of 5 recipes gives 2, while the total stays 12. A missing or empty pool is left out, as
        // there is nothing to divide by.
        if (m_recipe.m_recipePool && !m_recipe.m_recipePool->m_recipes.empty())
            m_recipe.m_boardIndexWithinPool %= int(m_recipe.m_recipePool->m_recipes.size());
        // Moved last, because the lines above still read from the level.
        m_recipe.m_diaryLevel = std::move(level);
    }
    BoardGenerator::GeneratorRecipe Recipe() override { return m_recipe; }

private:
    BoardGenerator::GeneratorRecipe m_recipe;
};

// The level whose outfit is being chosen.
std::shared_ptr<BoardGenerator> g_generator;

bool IsNextLevel(const DiaryLevelInfo& level) {
    // With 7 levels completed, only the one numbered 8 is the next; anything else counts as a
    // replay.
    return level.DisplayedLevelNumber == DiaryManager::ProgressTracker()->CompletedLevels() + 1;
}

void ResetCamera() {
    if (CharacterCameraController* const camera = CharacterCameraController::Instance())
        camera->ResetCameraPosition();
}

// A level that is played again has the place and the dance of its day.
void PrepareSurroundings(const DiaryLevelInfo& level) {
    std::string environment;
    // Cleared for each level, so the dance of an earlier replay does not carry over to the next
    // new level.
    LevelBuckets::NextSteps.reset();
    if (!IsNextLevel(level)) {
        const DiaryUnlockInfo& unlocks = *DiaryManager::UnlockInfo();
        if (const DiaryChapterListChapter* const chapter = unlocks.GetChapter(level.ChapterAndDay.ChapterID))
            environment = chapter->EnvironmentScene;
        const DiaryChapterListDay* const day = unlocks.GetDay(level.ChapterAndDay);
        // A day that is unknown, or whose dance is Any, sets no steps.
        if (const DanceType dance = day ? ParseEnum<DanceType>(day->DanceType) : DanceType::Any; dance != DanceType::Any)
            LevelBuckets::NextSteps = LevelBuckets::Steps{dance, {}};
    }
    if (SceneController* const scenes = SceneController::Instance())
        scenes->ChangeEnvironment(environment, SceneController::EnvironmentRequestor::TournamentOrReplay);
}

void StartLevel(const Match3Bonus& bonus) {
    // Taking it out leaves the global empty, so a second confirmation finds no generator and
    // starts nothing.
    const std::shared_ptr<BoardGenerator> generator = std::move(g_generator);
    // This is the second setup of the same generator, now with the bonus from the outfit. If it
    // fails, the menu stays as it is and no message is sent.
    if (!generator || !generator->CompleteSetup(bonus))
        return;
    const DiaryLevelInfo level = *generator->DiaryLevel();
    // Handed over before the game scene is loaded, so the board is already in place for it.
    BoardManager::Generator = generator;
    DiaryManager::ms_sm->OnMessage(DiaryManager::START_MATCH3);
    PrepareSurroundings(level);
    if (SceneController* const scenes = SceneController::Instance())
        scenes->LoadScene("Game");
}

// As for the Play button: no level begins while a reward is on its way, and what the menu has to say doesn't hold one up.
bool MayPlayAgain() {
    using enum DiaryManager::EDiaryManagerState;
    // More than a question: waiting popups of the menu are given up by moving the state on. In any
    // other state than these two the answer is no and nothing changes.
    if (DiaryManager::IsInState(SpamPlayerWithPopups))
        DiaryManager::ms_sm->SetState(int(ReadyToPlayLevel));
    return DiaryManager::IsInState(ReadyToPlayLevel);
}

void ShowNoConnectionPopup(std::string_view message) {
    SimplePopupCreator popup;
    popup.SetupPopup("<DIARY_BUTTON_POPUP_TITLE>", std::string(message));
    popup.CreatePopup();
}

} // namespace

void DiaryPlayButton::Describe(engine::Describer<DiaryPlayButton>& type) {
    type.Base<Component>()
        .Field<&DiaryPlayButton::m_uiButtonNoInternet>("m_uiButtonNoInternet")
        .Action("OnButtonPressed", &DiaryPlayButton::OnButtonPressed);
}

void DiaryPlayButton::WhenCreated() {
    InstantMessageSystem::AddListener(DiaryLevelPearl::DIARY_PEARL_CLICKED, engine::Bind<&DiaryPlayButton::PearlClicked>(this));
}

void DiaryPlayButton::WhenDestroyed() {
    // Has to name the same method and object as in WhenCreated, or the message would still reach a
    // button that is gone.
    InstantMessageSystem::RemoveListener(DiaryLevelPearl::DIARY_PEARL_CLICKED,
                                         engine::Bind<&DiaryPlayButton::PearlClicked>(this));
}

void DiaryPlayButton::EachFrame() {
    // Asked anew in each frame, so the button follows the connection and the loading of the diary
    // without being told.
    if (m_uiButtonNoInternet)
        m_uiButtonNoInternet->SetButtonInternetState(CanShowDiary(), false);
}

EButtonNoInternet DiaryPlayButton::CanShowDiary() {
    if (!DiaryManager::Instance())
        return EButtonNoInternet::NoInternet;
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    // Being ready needs the data of the latest day as well as an initialised tracker; the network
    // is not asked then, so a loaded diary can be played offline.
    if (progress && progress->Initialised() && progress->LatestDayData())
        return EButtonNoInternet::Default;
    // Without a tracker it counts as connecting, whatever the network says. With one that is not
    // ready, the network decides between connecting and no internet.
    return !progress || NetUtil::IsConnectedToNetwork() ? EButtonNoInternet::Connecting : EButtonNoInternet::NoInternet;
}

void DiaryPlayButton::OnButtonPressed() {
    AudioHandler::Play("ui_BRX_button_forward");
    const EButtonNoInternet readiness = CanShowDiary();
    if (readiness != EButtonNoInternet::Default)
        return ShowNoConnectionPopup(readiness == EButtonNoInternet::Connecting ? "<DIARY_CONNECTING_MESSAGE>"
                                                                                : "<DIARY_NO_CONNECTION_MESSAGE>");
    // The check above has made sure that there is a tracker. At the end of the diary there is no
    // level left, so the button opens the diary itself.
    if (DiaryManager::ProgressTracker()->EndOfDiary())
        return DiaryManager::Instance()->EnableDiary(true);
    ResetCamera();
    DiaryManager::ms_sm->OnMessage(DiaryManager::PLAY_BUTTON_PRESSED);
}

bool DiaryPlayButton::PearlClicked(const InstantMessageSystem::Parameters* parameters) {
    const auto* const click = dynamic_cast<const DiaryLevelPearl::ClickParameter*>(parameters);
    // The kind of message is tested first, because MayPlayAgain can change the state and must not
    // do so for a foreign one.
    if (!click || !MayPlayAgain())
        return false;
    AudioHandler::Play("ui_BRX_button_forward");
    ResetCamera();
    TriggerMatch3(click->Level);
    return true;
}

void DiaryPlayButton::TriggerMatch3(std::shared_ptr<const DiaryLevelInfo> level) {
    DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance();
    // No level stands for the next one: after 7 completed levels, level 8 is looked up.
    if (!level && levels) {
        levels->ResetToNextLevel();
        level = levels->GetLevelInfo(DiaryManager::ProgressTracker()->CompletedLevels() + 1);
    }
    if (!level)
        return engine::LogError("The diary has no level to play");
    auto generator = std::make_shared<BoardGenerator>();
    generator->SetRecipeGenerator(std::make_shared<RecipeGeneratorImpl>(level));
    // A first setup without a bonus, so the choice of an outfit already has a finished board to go
    // by. If it fails, that choice is not opened.
    if (!generator->CompleteSetup())
        return;
    // Stored before the recommendation opens, since StartLevel does nothing without it.
    g_generator = generator;
    const DiaryChapterListChapter* const chapter = DiaryManager::UnlockInfo()->GetChapter(level->ChapterAndDay.ChapterID);
    const auto environment = IsNextLevel(*level) ? RecommendationEnvironment::Campaign : RecommendationEnvironment::Replay;
    if (DressRecommendation* const recommendation = DressRecommendation::Instance())
        recommendation->Open(generator, chapter ? chapter->ChapterType : std::string(), level, environment,
                             engine::Bind<&StartLevel>());
    else
        StartLevel({});
}

} // namespace game
