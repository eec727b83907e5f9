/*
 * Carries a finished level from its last move to the menu: an offer of more moves, the handover of
 * the score, a dance, the count on screen and the way back. ShowResults must come first, as it
 * stores the level that the later steps read. Callbacks lead from the offer to the dance and from
 * the dance to ShowScore, whose routine then awaits the rest in order. The score that is sent
 * comes from the objectives through MakeScore, while m_score is a separate tally for the eye.
 * Flyers and the routines that wait for them share m_inTheAir.
 */
#include "tournaments/TournamentMatch3Results.h"

#include "dance/AnimControlDanceSequence.h"
#include "dance/AnimControlMain.h"
#include "dance/DanceStepManager.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/RectTransform.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "framework/MiscUtil.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelOffers.h"
#include "match3/view/FlyerManager.h"
#include "match3/view/Match3ScoreBarRenderer.h"
#include "match3/view/ObjectiveRenderer.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "services/PlayAudio.h"
#include "services/SceneController.h"
#include "shop/InGameRecommendationManager.h"
#include "shop/ShopManager.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/level/TournamentObjectiveSetRenderer.h"
#include "tournaments/level/TournamentScoringInterface.h"
#include "ui/GeneralInputBlocker.h"
#include "ui/HardwareBackButton.h"
#include "ui/Popup.h"
#include "ui/PopupManager.h"
#include "ui/TutorialServices.h"

#include <algorithm>
#include <cmath>

namespace game {

using engine::Bind;
using engine::NextFrame;
using engine::Routine;
using engine::Seconds;

namespace {

constexpr SoundId kFlySound = "ui_BRX_tournament_score_fly";
// Played and stopped under the same id, so PiecesArrive can end the loop it began.
constexpr SoundId kLoopSound = "ui_BRX_tournament_score_loop";
constexpr SoundId kLandSound = "ui_BRX_tournament_score_end";
constexpr float kLoopFade = 0.05f; // seconds

// Longer with each factor that was reached.
int GetDanceSteps(int factorIndex) {
    // With no factor reached the index is below 0: -1 gives 1 step, 0 gives 3 and 2 gives 7.
    return 2 * factorIndex + 3;
}

} // namespace

void TournamentMatch3Results::Describe(engine::Describer<TournamentMatch3Results>& type) {
    using Self = TournamentMatch3Results;
    type.Base<Component>()
        .Field<&Self::m_popup>("m_popup")
        .Field<&Self::m_scoreText>("m_scoreText")
        .Field<&Self::m_scoreScalePulser>("m_scoreScalePulser")
        .Field<&Self::m_objectiveFlyer>("m_objectiveFlyer")
        .Field<&Self::m_multiplierFlyer>("m_multiplierFlyer")
        .Field<&Self::m_choreographyAudio>("m_choreographyAudio")
        .Field<&Self::m_backKey>("m_backKey")
        .Field<&Self::m_partsOfPlay>("m_partsOfPlay")
        .Field<&Self::m_counters>("m_counters")
        .Field<&Self::m_scoreBarPlace>("m_scoreBarPlace")
        .Field<&Self::m_amountPerFlyer>("m_amountPerFlyer")
        .Field<&Self::m_delayPerFlyer>("m_delayPerFlyer");
}

// The level may be left in the middle of all this.
void TournamentMatch3Results::WhenDestroyed() {
    // Undoes what ShowChoreography set up. Otherwise input would stay blocked after the level, and
    // the messages would still call an object that is gone.
    GeneralInputBlocker::Enable(false);
    InstantMessageSystem::RemoveListener(GeneralInputBlocker::TAPPED, Bind<&TournamentMatch3Results::InputBlockerTapped>(this));
    if (const auto* const dancers = engine::FindComponentOfType<AnimControlDanceSequence>())
        InstantMessageSystem::RemoveListener(AnimControlDanceSequence::GetFinishedInstantMessageKey(dancers->GetID()),
                                             Bind<&TournamentMatch3Results::OnFinishedChoreography>(this));
}

// ---- More moves?

void TournamentMatch3Results::ShowResults(Level level) {
    m_level = std::move(level);
    // Saved before the offer appears, so the score survives if the game ends while the player is
    // deciding.
    KeepScore();
    if (!m_level.offers)
        return FinishMatch();
    m_level.objectives->MoveInFrontOfDimmer(true);
    // The level goes on from whichever callback comes: bought moves return to play, a refusal
    // leads to FinishMatch.
    m_level.offers->OfferTournamentMoves(
        *m_level.extraMoves, {m_level.objectives->GetScore(true), m_level.leaderboard->TournamentID},
        Bind<&TournamentMatch3Results::MoreMovesBought>(this), Bind<&TournamentMatch3Results::CancelledMovePurchase>(this));
}

void TournamentMatch3Results::MoreMovesBought(PurchaseResult result) {
    m_level.objectives->MoveInFrontOfDimmer(false);
    m_level.objectives->ShowAllCollected();
    m_level.movesBought(result);
    // Replaces what ShowResults saved, whose Spending and Refundable date from before the
    // purchase. It has to follow movesBought for that reason.
    KeepScore(); // with what they have cost
}

void TournamentMatch3Results::CancelledMovePurchase() {
    m_level.objectives->MoveInFrontOfDimmer(false);
    FinishMatch();
}

// ---- The score goes, the dancers stay

void TournamentMatch3Results::FinishMatch() {
    OnFinishedTournament.Raise();
    if (InGameRecommendationManager* const offers = InGameRecommendationManager::Instance())
        offers->TournamentEnded();
    // From here the steps run to the menu by themselves, so the back key must not cut in.
    GeneralHelpers::Enable(m_backKey.Get(), false);
    // MakeScore reads the costume from the profile, hence the test. The score is handed over
    // before the dance begins, so the length of the show doesn't hold it up.
    if (PlayerManager::CurrentProfile())
        ScoreSubmission::Begin(MakeScore());
    ShowChoreography();
}

// The phone may end the game from now on: then the cup's page sends it.
void TournamentMatch3Results::KeepScore() const {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    // Overwrites the score kept before, so after bought moves there is still one score for this
    // level and not two.
    profile->TournamentCache.Score = MakeScore();
    if (m_level.leaderboard->Definition)
        profile->TournamentCache.LevelReward = m_level.leaderboard->Definition->Match3Reward;
    PlayerManager::SavePlayerProfile();
}

// Takes a snapshot of the level and changes nothing. It needs a current profile, which both
// callers check first.
TournamentScore TournamentMatch3Results::MakeScore() const {
    const TournamentObjectiveSetRenderer& objectives = *m_level.objectives;
    const Leaderboard& cup = *m_level.leaderboard;
    TournamentScore score;
    score.TournamentID = cup.TournamentID;
    score.BucketID = cup.BucketID;
    score.LevelIndex = cup.LevelIndex;
    score.IsTutorial = TutorialServices::Get().ShouldEnterFtueTournament();
    // True gives the score with the factor, false the one without it; both are sent.
    score.Score = objectives.GetScore(true);
    score.BaseScore = objectives.GetScore(false);
    // Each threshold is paired with the factor at the same index, so Multipliers must be at least
    // as long as Thresholds. Without factors the list stays empty.
    if (const auto& factors = objectives.GetMultipliers())
        for (size_t i = 0; i < factors->Thresholds.size(); ++i)
            score.Multipliers.push_back({factors->Thresholds[i], factors->Multipliers[i]});
    score.DanceType = m_level.dance;
    score.FemaleCharacterCostume = PlayerManager::CurrentProfile()->FemaleCharacterCostume;
    score.Spending = *m_level.analytics;
    // These are the items GiveRefund hands back if the score is lost. Without a shop the list is
    // empty and nothing is refunded.
    if (const ShopManager* const shop = ShopManager::Instance())
        score.Refundable = shop->GetRefundable();
    return score;
}

void TournamentMatch3Results::ShowChoreography() {
    InstantMessageSystem::SendMessage("FADEOUT_ALL_UI");
    InstantMessageSystem::SendMessage("BOARD_LERPOUT");
    GeneralInputBlocker::Enable(true);
    InstantMessageSystem::AddListener(GeneralInputBlocker::TAPPED, Bind<&TournamentMatch3Results::InputBlockerTapped>(this));
    auto* const dancers = engine::FindComponentOfType<AnimControlDanceSequence>();
    // Without dancers no finished message could come, so the next step is called directly.
    if (!dancers) {
        OnFinishedChoreography();
        return;
    }
    Choreography& dance = GenerateProceduralChoreography(GetDanceSteps(m_level.objectives->GetMultiplierIndex()), *dancers);
    // Remembered so that OnFinishedChoreography can destroy it; the dancers are given a pointer to
    // it and need it until then.
    m_choreography = &dance;
    // Listening starts before the dance does, so even a sequence that ends at once is heard.
    InstantMessageSystem::AddListener(AnimControlDanceSequence::GetFinishedInstantMessageKey(dancers->GetID()),
                                      Bind<&TournamentMatch3Results::OnFinishedChoreography>(this));
    if (m_choreographyAudio)
        m_choreographyAudio->PlayAudioRequest();
    // A dance that didn't begin can't report its end, and the results would hang here without this
    // call.
    if (!dancers->BeginDanceSequence(&dance))
        OnFinishedChoreography();
}

// Every step that the player has learnt comes once before any comes again.
Choreography& TournamentMatch3Results::GenerateProceduralChoreography(int steps, const AnimControlDanceSequence& dancers) {
    // A list of its own: dropping locked steps and shuffling below leave the manager's list as it
    // was.
    std::vector<const DanceStepDefinition*> learnt = DanceStepManager::Instance().GetSteps(m_level.dance);
    std::erase_if(learnt, [](const DanceStepDefinition* step) { return !DanceStepManager::IsStepUnlocked(step->id); });
    Choreography& dance = GetObject().AddComponent<Choreography>();
    AddChoreography(dance, dancers.EndOfDayChoreographyIntro().Get());
    // With no step learnt the loop is skipped, which also avoids a division by zero in the
    // remainder. The dance is then just intro and outro.
    for (int i = 0; i < steps && !learnt.empty(); ++i) {
        const size_t place = size_t(i) % learnt.size();
        // A new round gets a new order. With 3 learnt steps and 7 to dance, place runs 0 1 2 0 1 2
        // 0 and the list is shuffled at i = 0, 3 and 6. The last step of one round may still open
        // the next.
        if (place == 0)
            MiscUtil::Shuffle(learnt);
        Choreography::ChoreographyStage& stage = dance.m_sequence.emplace_back();
        stage.m_type = Choreography::DanceMoveType::Static;
        stage.m_index = learnt[place]->animationStepIndex;
    }
    AddChoreography(dance, dancers.EndOfDayChoreographyOutro().Get());
    return dance;
}

void TournamentMatch3Results::AddChoreography(Choreography& to, const Choreography* from) {
    // The stages are copied, so the dancers' own intro and outro stay unchanged. A null source
    // adds nothing.
    if (from)
        to.m_sequence.insert(to.m_sequence.end(), from->m_sequence.begin(), from->m_sequence.end());
}

// A tap just asks the dancers to skip; going on to the score is left to OnFinishedChoreography.
bool TournamentMatch3Results::InputBlockerTapped() {
    if (auto* const dancers = engine::FindComponentOfType<AnimControlDanceSequence>())
        dancers->SkipSequence();
    return true;
}

// Reached by the dancers' message, or directly when there was no dance. The listener is removed
// first, so a second message can't start ShowScore again.
bool TournamentMatch3Results::OnFinishedChoreography() {
    if (const auto* const dancers = engine::FindComponentOfType<AnimControlDanceSequence>())
        InstantMessageSystem::RemoveListener(AnimControlDanceSequence::GetFinishedInstantMessageKey(dancers->GetID()),
                                             Bind<&TournamentMatch3Results::OnFinishedChoreography>(this));
    if (m_choreography)
        engine::Destroy(static_cast<engine::Component*>(m_choreography.Get()));
    StartRoutine(ShowScore());
    return true;
}

// ---- The score

// The couple keeps the screen, as after a level of the story.
Routine TournamentMatch3Results::ShowScore() {
    constexpr double kWayBack = 1.55; // of the dancers, in the dark
    co_yield Seconds(kWayBack);
    InstantMessageSystem::SendMessage("FADEIN_ALL_UI");
    // Taps are blocked until the dancers are back in place, because a tap before this still means
    // skip.
    GeneralInputBlocker::Enable(false);
    InstantMessageSystem::RemoveListener(GeneralInputBlocker::TAPPED, Bind<&TournamentMatch3Results::InputBlockerTapped>(this));
    if (AnimControlMain* const dancers = AnimControlMain::Instance()) {
        dancers->SetCharactersToMatch3();
        dancers->GetCameraRig().JumpTo(dancers->GetCameraRig().GetIdleView());
        // Brings the index into 1 to 3: -1 and 0 both give 1, 1 gives 2, and 2 or more gives 3. No
        // factor and the first factor therefore share a sequence.
        dancers->PlayResultsSequence(std::clamp(m_level.objectives->GetMultiplierIndex() + 1, 1, 3));
        dancers->EnableConfetti(true);
    }
    co_yield Seconds(0.4);
    // The count starts from zero before the popup is shown, and zero doesn't pulse.
    SetScore(0);
    ShowCollected();
    GeneralHelpers::EnableObject(m_popup.Get(), true);
    co_yield NextFrame();
    co_yield ResultsCoroutine();
    co_yield ReallyReturnToFrontend();
}

// It left with the board, and is counted now.
void TournamentMatch3Results::ShowCollected() {
    GeneralHelpers::Enable(m_partsOfPlay, false);
    if (m_counters)
        m_counters->SetAlpha(1);
    const engine::Ref<Match3ScoreBarRenderer> factors = m_level.objectives->GetScoreBarRenderer();
    if (!factors || !m_scoreBarPlace)
        return;
    // The bar with the factors moves into the popup, since FlyFactor lets its marker take off from
    // there. Its position is set after the move because it is relative to the new parent: a place
    // 100 high puts it at y = 50.
    factors->GetObject().SetParent(&m_scoreBarPlace->GetObject(), false);
    factors->GetRect().SetAnchoredPosition({0, m_scoreBarPlace->GetHeight() / 2});
}

void TournamentMatch3Results::SetScore(int64_t score) {
    // PiecesArrive and Multiply build on this value, so it must hold the exact total and not just
    // the text.
    m_score = score;
    if (m_scoreText)
        m_scoreText->SetText(GeneralHelpers::FormatWithGroups(score));
    if (m_scoreScalePulser && score > 0)
        m_scoreScalePulser->SetTrigger("Pulse");
}

Routine TournamentMatch3Results::ResultsCoroutine() {
    // The order matters: pieces are added first, then the factor and the bonus multiply the full
    // sum. Objectives with nothing collected are skipped, so they cost no waiting time.
    for (TournamentObjective& objective : m_level.objectives->GetObjectives())
        if (objective.m_renderValue > 0)
            co_yield FlyPieces(objective);
    InstantMessageSystem::SendMessage("OBJECTIVES_FADEOUT"); // their plate is empty
    co_yield Seconds(0.5);
    if (const int factor = m_level.objectives->GetMultiplierIndex(); factor >= 0)
        co_yield FlyFactor(factor);
    // Without a generator the bonus is 1, which changes nothing and is passed over without sound
    // or pause.
    const float bonus = BoardManager::Generator ? BoardManager::Generator->Bonus.ScoreMultiplier : 1;
    if (bonus != 1) {
        Multiply(bonus, "ui_BRX_tournament_bonus_end");
        co_yield Seconds(1);
    }
    AudioHandler::Play("ui_BRX_tournament_final_score");
    co_yield Seconds(1);
}

Routine TournamentMatch3Results::FlyPieces(TournamentObjective& objective) {
    m_soundLoops = false;
    while (objective.m_renderValue > 0) {
        // At least 1 per flyer, or an amount of 0 would never empty the counter. With 25 pieces
        // and 10 per flyer the batches are 10, 10 and 5.
        const int batch = std::min(objective.m_renderValue, std::max(m_amountPerFlyer, 1));
        objective.m_renderValue -= batch;
        if (objective.Renderer)
            objective.Renderer->SetCounter(objective.m_renderValue, false);
        AudioHandler::Play(kFlySound);
        // Counted before take-off, as PiecesArrive takes one off again, also when it is called
        // directly without a flyer.
        ++m_inTheAir;
        // Widened to 64 bits before multiplying, so a large batch with many points can't overflow
        // an int.
        const auto arrives = Bind<&TournamentMatch3Results::PiecesArrive>(this, int64_t(batch) * objective.Objective.m_points);
        if (m_objectiveFlyer && objective.Renderer)
            m_objectiveFlyer->FlyObject(objective.Renderer->GetPictureRect(), m_scoreText->GetRect(), arrives);
        else
            PiecesArrive(int64_t(batch) * objective.Objective.m_points);
        co_yield Seconds(double(m_delayPerFlyer));
    }
    if (objective.Renderer)
        objective.Renderer->EnableImage(false);
    // The last flyers must land before the next objective resets the loop flag, or before
    // FlyFactor sets the count to 1.
    while (m_inTheAir > 0)
        co_yield NextFrame();
    co_yield Seconds(0.5);
}

void TournamentMatch3Results::PiecesArrive(int64_t points) {
    --m_inTheAir;
    SetScore(m_score + points);
    if (m_inTheAir > 0) {
        // The loop starts with the first arrival that leaves others in the air. With three flying,
        // the first starts it, the second finds it playing, and the third stops it and plays the
        // landing sound.
        if (!std::exchange(m_soundLoops, true))
            AudioHandler::Play(kLoopSound);
        return;
    }
    if (AudioHandler* const sounds = AudioHandler::Instance(); sounds && std::exchange(m_soundLoops, false))
        sounds->StopAudio(kLoopSound, kLoopFade);
    AudioHandler::Play(kLandSound);
}

Routine TournamentMatch3Results::FlyFactor(int index) {
    AudioHandler::Play("ui_BRX_tournament_multiplier_fly");
    engine::SceneObject* const marker = m_level.objectives->GetScoreBarRenderer()->GetStarObject(index);
    // A single flyer, so the count is set and not raised; FactorArrives sets it back to 0.
    m_inTheAir = 1;
    if (m_multiplierFlyer && marker) {
        engine::SceneObject* const copy = m_multiplierFlyer->FlyObjectAtSpeed(
            *marker->FindRect(), m_scoreText->GetRect(), 1, Bind<&TournamentMatch3Results::FactorArrives>(this));
        const engine::Text* const factor = marker->GetComponentInChildren<engine::Text>(true);
        // The copy takes over the marker's text, so the factor that flies reads the same as the
        // one on the bar.
        if (engine::Text* const text = copy ? copy->GetComponentInChildren<engine::Text>(true) : nullptr; text && factor)
            text->SetText(factor->GetText());
        // Hidden once its copy is on the way, so the marker itself seems to leave the bar.
        marker->SetActive(false);
    } else {
        FactorArrives();
    }
    // Passed at once when FactorArrives was called directly, since the count is 0 already.
    while (m_inTheAir > 0)
        co_yield NextFrame();
    co_yield Seconds(1);
}

void TournamentMatch3Results::FactorArrives() {
    m_inTheAir = 0;
    Multiply(m_level.objectives->GetMultiplier(), "ui_BRX_tournament_multiplier_end");
}

// Halves go to the even number, as in the score that was sent.
void TournamentMatch3Results::Multiply(float factor, std::string_view sound) {
    // Worked out in double, since a float loses whole numbers above 16,777,216. At a factor of
    // 1.5, a score of 25 gives 37.5 and so 38, while 15 gives 22.5 and so 22.
    SetScore(std::llrint(double(m_score) * double(factor)));
    AudioHandler::Play(sound);
}

// ---- Back

Routine TournamentMatch3Results::ReallyReturnToFrontend() {
    ScoreSubmission::ShowSpinner();
    TournamentScoringInterface::PrepareMenu();
    SceneController* const scenes = SceneController::Instance();
    if (!scenes)
        co_return;
    scenes->LoadScene("Menu");
    // Waits until the loading screen has finished appearing, so the confetti stops and the popup
    // closes behind it and not in plain view.
    while (scenes->LoadingState() == SceneController::State::LoadScreenAppear)
        co_yield NextFrame();
    if (AnimControlMain* const dancers = AnimControlMain::Instance())
        dancers->EnableConfetti(false);
    if (m_popup)
        m_popup->Close();
}

} // namespace game
