/*
 * Plays the reveals of single rewards from a box: currency, outfits and the banner for duplicates.
 * The flow given to Setup supplies the waits that a tap can shorten, so Setup must come before the
 * show and hide routines. For currency and the banner, m_finished links the animator to the
 * routine that waits for it to vanish. Each reveal switches its own object off at the end.
 */
#include "rewards/gacha/GachaReveals.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ParticleSystem.h"
#include "engine/core/Clock.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "rewards/gacha/GachaCoinSwarm.h"
#include "rewards/gacha/GachaFlow.h"
#include "services/AudioHandler.h"
#include "ui/PopupManager.h"

namespace game {

namespace {

constexpr double kLongestVanishing = 5; // an animation without its last event must not hold up the game

} // namespace

void GachaItemCurrency::Describe(engine::Describer<GachaItemCurrency>& type) {
    type.Base<Component>()
        .Field<&GachaItemCurrency::m_bannerObject>("m_bannerObject")
        .Field<&GachaItemCurrency::m_countObject>("m_countObject")
        .Field<&GachaItemCurrency::m_duration>("m_duration")
        .Field<&GachaItemCurrency::m_duplicateDuration>("m_duplicateDuration")
        .Field<&GachaItemCurrency::m_vanishDuration>("m_vanishDuration")
        .Field<&GachaItemCurrency::m_animator>("m_animator")
        .Action("AnimationFinished", &GachaItemCurrency::AnimationFinished);
}

// The flow is kept by pointer and used without a check, so it must outlive the reveal. The swarm
// may be null.
void GachaItemCurrency::Setup(GachaFlow& flow, int count, bool fromDuplicate, engine::Vector3 source, GachaCoinSwarm* swarm) {
    m_flow = &flow;
    m_count = count;
    m_fromDuplicate = fromDuplicate;
    m_source = source;
    m_swarm = swarm;
}

// Ends the wait in Vanish, which then switches off the whole object.
void GachaItemCurrency::AnimationFinished() {
    m_finished = true;
    GeneralHelpers::EnableObject(m_countObject.Get(), false);
    GeneralHelpers::Enable(m_bannerObject.Get(), false);
}

void GachaItemCurrency::FlyCoins() const {
    constexpr int kLargestSwarm = 14;
    if (PopupManager* const popups = PopupManager::Instance())
        popups->FlyCurrency(CurrencyType::Coins, m_count, m_source);
    // The flying currency gets the full amount, the swarm at most 14 coins: a count of 500 passes
    // 500 to the popups and 14 here.
    if (m_swarm)
        m_swarm->StartCoins(std::min(m_count, kLargestSwarm), m_fromDuplicate, false);
}

void GachaItemCurrency::DoubleReward() {
    if (m_fromDuplicate || !GetObject().IsActiveInHierarchy())
        return;
    // The coins of the first showing have flown already, so the same count flies once more and the
    // text shows the sum, 100 for a count of 50. m_count itself stays as it was.
    FlyCoins();
    if (m_countObject)
        m_countObject->SetText(CreateAmountText(m_count * 2));
}

engine::Routine GachaItemCurrency::Box_Show() {
    m_finished = false;
    FlyCoins();
    if (m_countObject)
        m_countObject->SetText(CreateAmountText(m_count));
    // A duplicate shows neither amount nor banner of its own.
    GeneralHelpers::EnableObject(m_countObject.Get(), !m_fromDuplicate);
    GeneralHelpers::Enable(m_bannerObject.Get(), !m_fromDuplicate);
    GetObject().SetActive(true);
    co_yield m_flow->WaitForSecondsOrTap(m_fromDuplicate ? m_duplicateDuration : m_duration);
    // The swarm may go only after the wait, so that it stays as long as the amount is on show.
    if (m_swarm)
        m_swarm->AllowVanish();
}

// The next reveal waits for that, but not if the player doesn't.
engine::Routine GachaItemCurrency::Box_Hide() {
    // Run as a routine of its own, so that Box_Hide can end early for a hurried player while the
    // object still finishes vanishing and switches itself off.
    const engine::RoutineHandle vanishing = StartRoutine(Vanish());
    while (vanishing.IsRunning() && !m_flow->IsHurried())
        co_yield engine::NextFrame();
}

engine::Routine GachaItemCurrency::Vanish() {
    // Reset before the trigger, as the animation reports its end through the same flag. Without an
    // animator there is nothing to wait for beyond the fixed duration.
    m_finished = !m_animator;
    if (m_animator)
        m_animator->SetTrigger("vanish");
    // Taken before the fixed wait, so the limit covers both: with a vanish duration of 1 second,
    // at most about 4 more are spent waiting for the animation.
    const double start = engine::Clock::GetGameTime();
    co_yield engine::Seconds(m_vanishDuration);
    while (!m_finished && engine::Clock::GetGameTime() < start + kLongestVanishing)
        co_yield engine::NextFrame();
    GetObject().SetActive(false);
}

void GachaItemOutfit::Describe(engine::Describer<GachaItemOutfit>& type) {
    type.Base<Component>()
        .Field<&GachaItemOutfit::m_duration>("m_duration")
        .Field<&GachaItemOutfit::m_audioDelay>("m_audioDelay")
        .Field<&GachaItemOutfit::m_hideDuration>("m_hideDuration")
        .Field<&GachaItemOutfit::m_animator>("m_animator")
        .Field<&GachaItemOutfit::m_particles>("m_particles");
}

void GachaItemOutfit::Setup(GachaFlow& flow, std::string outfit) {
    m_flow = &flow;
    m_outfit = std::move(outfit);
}

void GachaItemOutfit::Box_PreShow() {
    m_flow->Configure3DOutfit(m_outfit);
}

engine::Routine GachaItemOutfit::Box_Show() {
    co_yield m_flow->Enable3DOutfit(m_outfit);
    GetObject().SetActive(true);
    if (m_particles)
        m_particles->Play();
    // This part can't be cut short by a tap, so the sound is always reached. The delay is then
    // taken off the rest: 3 seconds with a delay of 0.5 leave 2.5 that a tap can end.
    co_yield engine::Seconds(m_audioDelay);
    AudioHandler::Play("ui_BRX_gacha_prize_slam");
    co_yield m_flow->WaitForSecondsOrTap(m_duration - m_audioDelay);
}

engine::Routine GachaItemOutfit::Box_Hide() {
    if (m_animator)
        m_animator->SetTrigger("exit");
    if (m_particles)
        m_particles->Stop();
    // Leaves time for the exit animation; the outfit model goes last, after this object.
    co_yield engine::Seconds(m_hideDuration);
    GetObject().SetActive(false);
    m_flow->Hide3DOutfit();
}

void GachaDuplicateBanner::Describe(engine::Describer<GachaDuplicateBanner>& type) {
    type.Base<Component>()
        .Field<&GachaDuplicateBanner::m_animator>("m_animator")
        .Field<&GachaDuplicateBanner::m_holdTime>("m_holdTime")
        .Action("AnimationFinished", &GachaDuplicateBanner::AnimationFinished);
}

void GachaDuplicateBanner::WhenEnabled() {
    StartRoutine(ShowAndLeave());
}

engine::Routine GachaDuplicateBanner::ShowAndLeave() {
    // Without an animator the banner leaves right after its hold time. With one, the wait below
    // ends only when m_finished is set, so the vanishing animation has to report its end.
    m_finished = !m_animator;
    co_yield engine::Seconds(m_holdTime);
    if (m_animator)
        m_animator->SetTrigger("vanish");
    while (!m_finished)
        co_yield engine::NextFrame();
    GetObject().SetActive(false);
}

} // namespace game
