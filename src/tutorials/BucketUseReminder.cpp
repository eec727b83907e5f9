/*
 * Counts the moves made while a dance bucket stands full and, when it stays unused for long
 * enough, shows a message with the unlocked buckets lit. Messages set and clear the filled flag,
 * and CountMove decides after each move whether Remind may run. Real uses and reminders share one
 * time stamp, so either of them starts the waiting time again. CloseReminder takes everything
 * down, whether a tap, a new menu or the end of the component calls it.
 */
#include "tutorials/BucketUseReminder.h"

#include "dance/DanceBucketManager.h"
#include "dance/DanceBucketRenderer.h"
#include "framework/TimeUtil.h"
#include "match3/play/BoardManager.h"
#include "menu/MenuController.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"

#include <utility>

namespace game {

using engine::Bind;

namespace {

// The gap has to be longer than this: after exactly 600 seconds CountMove still returns.
constexpr int64_t MIN_TIME_BETWEEN_BUCKET_USAGE = 600; // seconds

int64_t GetNow() {
    return TimeUtil::ToUnixTimestamp(TimeUtil::LocalTime());
}

} // namespace

void BucketUseReminder::Describe(engine::Describer<BucketUseReminder>& type) {
    type.Base<Component>().Field<&BucketUseReminder::m_minMovesMadeBeforeReminder>("m_minMovesMadeBeforeReminder");
}

void BucketUseReminder::WhenCreated() {
    // Creation counts as a use, so no reminder comes in the first ten minutes.
    m_lastBucketUseTime = GetNow();
    Listen(true);
    InstantMessageSystem::AddListener(DanceBucket::BUCKET_FILLED_MESSAGE, Bind<&BucketUseReminder::BucketFilled>(this));
    InstantMessageSystem::AddListener(DanceBucket::BUCKET_ACTIVATION_MESSAGE, Bind<&BucketUseReminder::BucketUsed>(this));
}
void BucketUseReminder::WhenDestroyed() {
    Listen(false);
    InstantMessageSystem::RemoveListener(DanceBucket::BUCKET_FILLED_MESSAGE, Bind<&BucketUseReminder::BucketFilled>(this));
    InstantMessageSystem::RemoveListener(DanceBucket::BUCKET_ACTIVATION_MESSAGE, Bind<&BucketUseReminder::BucketUsed>(this));
    // The blocker's tap calls this component, so it must not outlast it.
    CloseReminder();
}
void BucketUseReminder::Listen(bool on) {
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(BoardManager::OnMoveMade, Bind<&BucketUseReminder::MoveMade>(this));
    join(BoardManager::OnLevelStart, Bind<&BucketUseReminder::LevelStarted>(this));
    join(MenuController::OnInstantiated(), Bind<&BucketUseReminder::CloseReminder>(this));
}

bool BucketUseReminder::BucketFilled(const InstantMessageSystem::Parameters* /*parameters*/) {
    m_bucketFilled = true;
    return true;
}
bool BucketUseReminder::BucketUsed(const InstantMessageSystem::Parameters* /*parameters*/) {
    m_lastBucketUseTime = GetNow();
    LevelStarted();
    return true;
}
void BucketUseReminder::LevelStarted() {
    m_movesDoneSinceLastBucketFill = 0;
    m_bucketFilled = false;
}

// What the move fills counts.
void BucketUseReminder::MoveMade() {
    CallLater(0.2, Bind<&BucketUseReminder::CountMove>(this));
}
void BucketUseReminder::CountMove() {
    // The order of the tests matters: moves count only while a bucket is full, and they go on
    // counting while a tutorial or the waiting time holds the reminder back. With a minimum of 3,
    // the first two moves stop at the count, the third may remind, and if it is held back the
    // fourth tries again.
    if (!m_bucketFilled || ++m_movesDoneSinceLastBucketFill < m_minMovesMadeBeforeReminder || FtueManager::IsRunning() ||
        GetNow() - m_lastBucketUseTime <= MIN_TIME_BETWEEN_BUCKET_USAGE)
        return;
    Remind();
}

void BucketUseReminder::Remind() {
    FtueHelper* const helper = FtueHelper::Instance();
    const auto* const buckets = engine::FindComponentOfType<DanceBucketManager>();
    // Returning here keeps the count, so the next move tries again.
    if (!helper || !buckets || !buckets->CanUseBucket())
        return;
    m_lastBucketUseTime = GetNow();
    // The filled flag stays set, so the reminder can return after as many moves again, once the
    // waiting time is over too.
    m_movesDoneSinceLastBucketFill = 0;
    m_isShown = true;
    LightBuckets(true);
    helper->EnableInputBlocker(true, true, false, Bind<&BucketUseReminder::CloseReminder>(this));
    helper->ShowMessage("TUTORIAL_DANCE_BUCKET_REMINDER", {});
}
void BucketUseReminder::CloseReminder() {
    FtueHelper* const helper = FtueHelper::Instance();
    // The flag is cleared even without a helper. While no reminder is shown nothing below runs, so
    // a new menu can't take away a message or blocker that belongs to a tutorial.
    if (!std::exchange(m_isShown, false) || !helper)
        return;
    helper->EnableInputBlocker(false, false, false);
    helper->HideMessage();
    LightBuckets(false);
}

void BucketUseReminder::LightBuckets(bool on) const {
    const auto* const buckets = engine::FindComponentOfType<DanceBucketManager>();
    FtueHelper* const helper = FtueHelper::Instance();
    if (!buckets || !helper)
        return;
    for (const auto& bucket : buckets->GetDanceBuckets())
        if (const auto renderer = bucket->Renderer(); renderer && !bucket->Locked)
            renderer->ShowThroughCover(on ? helper->GetCoverIgnoreMaterial() : nullptr);
}

} // namespace game
