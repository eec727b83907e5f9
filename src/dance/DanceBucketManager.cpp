/*
 * Builds the buckets of a level from the settings of its dance, feeds them with the pieces that
 * leave the board and fires the full ones on request. Initialise has to come first: it joins the
 * tile events, makes a bucket for each step in the settings, then locks and decorates them by the
 * step definitions and picks at most one to reveal. A piece is reported twice, as a tile for the
 * board count and as a renderer for the display count. A bucket's index is its place in
 * m_danceBuckets.
 */
#include "dance/DanceBucketManager.h"

#include "dance/AnimControlMain.h"
#include "dance/BucketUsedBanner.h"
#include "dance/DanceBucketRenderer.h"
#include "dance/DanceBucketTooltip.h"
#include "dance/DanceBucketUnlock.h"
#include "dance/DanceStepManager.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "match3/play/BoardManager.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/view/TileRenderer.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

namespace game {

using engine::Bind;

void DanceBucketManager::Describe(engine::Describer<DanceBucketManager>& type) {
    type.Base<LevelBuckets>()
        .Field<&DanceBucketManager::m_referenceRenderer>("m_referenceRenderer")
        .Field<&DanceBucketManager::m_referenceUnlock>("m_referenceUnlock")
        .Field<&DanceBucketManager::m_referenceUsedBanner>("m_referenceUsedBanner")
        .Field<&DanceBucketManager::m_referenceTooltip>("m_referenceTooltip")
        .Field<&DanceBucketManager::m_bucketParent>("m_bucketParent")
        .Field<&DanceBucketManager::m_unlockParent>("m_unlockParent")
        .Field<&DanceBucketManager::m_tooltipParent>("m_tooltipParent")
        .Field<&DanceBucketManager::m_tileFlyer>("m_tileFlyer")
        .Field<&DanceBucketManager::m_boardManager>("m_boardManager")
        .Field<&DanceBucketManager::m_boosterInfo>("m_boosterInfo");
}

void DanceBucketManager::WhenDestroyed() {
    // Initialise joins the events, so a manager that never ran it has nothing to leave.
    if (m_initialised)
        Listen(false);
}

// Joining and leaving share one list, so an event added here is also left when the manager is
// destroyed.
void DanceBucketManager::Listen(bool on) {
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(Tile::TileRemoved, Bind<&DanceBucketManager::TileRemoved>(this));
    join(TileRenderer::TileRemoved, Bind<&DanceBucketManager::TileRendererRemoved>(this));
}

void DanceBucketManager::Initialise() {
    m_refusedPresses = 0;
    // A repeated call is a new attempt at the level: the buckets and listeners are kept, and
    // making them again would double both.
    if (m_initialised) {
        for (const auto& bucket : m_danceBuckets)
            bucket->Reset();
        return;
    }
    m_initialised = true;
    Listen(true);
    // The choice is cleared as it is taken, so it holds for one level and the next falls back to
    // the current dance and the player's own steps.
    const std::optional<Steps> chosen = std::exchange(NextSteps, std::nullopt);
    const DanceType dance = chosen ? chosen->dance : AnimControlMain::GetCurrentDance();
    const std::optional<int> learnt = chosen ? chosen->learnt : std::nullopt;
    const DanceBucketDanceSettings* const settings = Match3Settings::Instance().GetDanceBucketSettings(GetEnumName(dance));
    if (!settings)
        return;
    for (const DanceBucket::StepSettings& step : settings->m_stepSettings)
        MakeBucket(step);
    // With 3 learnt steps the buckets from index 3 on are locked. Without a choice all start open,
    // and SetupStep then locks those whose step isn't learnt.
    for (const auto& bucket : m_danceBuckets)
        bucket->Locked = learnt && bucket->Index() >= *learnt;
    std::vector<const DanceStepDefinition*> steps = DanceStepManager::Instance().GetSteps(dance);
    // Steps count from 1 and buckets from 0. With four buckets the steps 1 to 4 stay, which lets
    // SetupStep and ChooseBucketToUnlock use the number less one as an index without checking it.
    std::erase_if(steps, [this](const DanceStepDefinition* step) {
        return step->animationStepIndex < 1 || size_t(step->animationStepIndex) > m_danceBuckets.size();
    });
    for (const DanceStepDefinition* const step : steps)
        SetupStep(*step, learnt ? step->animationStepIndex <= *learnt : DanceStepManager::IsStepUnlocked(step->id));
    ChooseBucketToUnlock(steps);
}

void DanceBucketManager::MakeBucket(const DanceBucket::StepSettings& settings) {
    // Taken before the bucket is added, so it is the place that the bucket will have in the list.
    const int index = int(m_danceBuckets.size());
    const DressBoosterData* const booster = m_boosterInfo ? m_boosterInfo->GetDressBoosterData(settings.m_dressBooster) : nullptr;
    DanceBucketRenderer* renderer = nullptr;
    if (m_referenceRenderer) {
        const TileColour colour = ParseEnumWithDefault(settings.m_tileColour, TileColour::TileColour1);
        renderer = &m_referenceRenderer->InstantiateAs<DanceBucketRenderer>(m_bucketParent.Get());
        renderer->Setup(settings, colour, booster, index, m_tileFlyer.Get());
        if (m_referenceTooltip) {
            auto& tooltip = m_referenceTooltip->InstantiateAs<DanceBucketTooltip>(m_tooltipParent.Get());
            tooltip.Setup(colour, booster);
            renderer->SetTooltip(tooltip);
        }
    }
    // The bucket binds its own address to the renderer's event, so it is held by pointer and stays
    // put when the list grows. It also keeps a reference to the settings, which must not be a
    // temporary.
    m_danceBuckets.push_back(std::make_unique<DanceBucket>(index, settings, m_boardManager.Get(), booster, renderer));
}

void DanceBucketManager::SetupStep(const DanceStepDefinition& step, bool isLearnt) {
    DanceBucket& bucket = *m_danceBuckets[size_t(step.animationStepIndex) - 1];
    bucket.Locked = !isLearnt;
    // Without a renderer the lock above still holds; just the icon and the banner are left out.
    const auto renderer = bucket.Renderer();
    if (!renderer)
        return;
    renderer->SetDanceMoveSprite(engine::Asset<engine::Sprite>::Find(step.icon));
    if (bucket.Locked)
        renderer->Lock();
    if (!m_referenceUsedBanner)
        return;
    auto* const banner = &m_referenceUsedBanner->InstantiateAs<BucketUsedBanner>(m_unlockParent.Get());
    banner->Setup(step, bucket.TileColour());
    renderer->SetUsedBanner(*banner);
}

// One step a level: the others wait for later ones.
void DanceBucketManager::ChooseBucketToUnlock(const std::vector<const DanceStepDefinition*>& steps) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile || profile->PendingDanceBucketUnlocks.empty())
        return;
    // The entries of pending are views into this copy, so it has to live as long as they do and
    // stay unchanged while the profile gets its new text.
    const std::string allPending = profile->PendingDanceBucketUnlocks;
    std::vector<std::string_view> pending = Split(allPending);
    // The order of the steps decides, not that of the pending list: if the first and the second
    // step are both pending, the first is taken and the second stays in the profile.
    for (const DanceStepDefinition* const step : steps) {
        const auto entry = std::ranges::find(pending, step->id);
        if (entry == pending.end())
            continue;
        // The step is struck off and saved before ShowUnlock plays, so a level that is left early
        // doesn't bring it up again.
        pending.erase(entry);
        profile->PendingDanceBucketUnlocks = fmt::format("{}", fmt::join(pending, ","));
        PlayerManager::SavePlayerProfile();
        m_bucketToUnlock = step->animationStepIndex - 1;
        // Locks the display alone, for ShowUnlock to open it. The bucket's own Locked flag isn't
        // touched, so pieces can already fill it.
        if (const auto renderer = m_danceBuckets[size_t(m_bucketToUnlock)]->Renderer())
            renderer->Lock();
        return;
    }
}

engine::Routine DanceBucketManager::ShowUnlock() {
    if (m_bucketToUnlock < 0)
        co_return;
    const auto renderer = m_danceBuckets[size_t(m_bucketToUnlock)]->Renderer();
    if (!renderer)
        co_return;
    if (m_referenceUnlock) {
        const engine::Ref<DanceBucketUnlock> unlock = &m_referenceUnlock->InstantiateAs<DanceBucketUnlock>(m_unlockParent.Get());
        unlock->Setup(*renderer);
        // Waits until the banner is gone, when the reference turns empty.
        while (unlock)
            co_yield engine::NextFrame();
    }
    // Checked again, as the renderer may have gone during the frames of waiting.
    if (renderer)
        renderer->Unlock();
}

// A later bucket of the same colour takes all.
DanceBucket* DanceBucketManager::FindFillingBucket(TileColour colour, bool scoring) const {
    if (!scoring || SuperQuibTime::HasBegun())
        return nullptr;
    // The search ends at the last bucket of the colour even when that is locked, so an earlier one
    // gets nothing either.
    for (size_t i = m_danceBuckets.size(); i-- > 0;)
        if (m_danceBuckets[i]->TileColour() == colour)
            return m_danceBuckets[i]->Locked ? nullptr : m_danceBuckets[i].get();
    return nullptr;
}

void DanceBucketManager::TileRemoved(Tile& tile, bool scoring) {
    // A tile without properties fills nothing.
    if (DanceBucket* const bucket = tile.Properties() ? FindFillingBucket(tile.Colour(), scoring) : nullptr)
        bucket->TileEvent(tile.Value());
}
void DanceBucketManager::TileRendererRemoved(TileRenderer& renderer, bool scoring) {
    if (DanceBucket* const bucket = FindFillingBucket(renderer.GetTileColour(), scoring))
        bucket->TileRendererEvent(renderer);
}

DanceBucket* DanceBucketManager::FullBucket() const {
    // Goes by the board count, so the bucket found may still have pieces in flight on the display.
    const auto bucket = std::ranges::find_if(m_danceBuckets, &DanceBucket::Full);
    return bucket == m_danceBuckets.end() ? nullptr : bucket->get();
}

bool DanceBucketManager::CanUseBucket() const {
    const auto moves = m_boardManager ? m_boardManager->GetMovesCounter() : nullptr;
    return FullBucket() && moves && !moves->IsOutOfMoves() && !SuperQuibTime::HasBegun();
}

// The display may lag behind or have lost a flight: the end of a level doesn't wait for it for ever.
void DanceBucketManager::DetonateFullBucket() {
    // Each call that leaves the bucket full counts as a refusal. After four in a row the fifth
    // call uses Use instead of a press.
    constexpr int kPatience = 4;
    DanceBucket* const bucket = FullBucket();
    if (!bucket)
        return;
    if (m_refusedPresses < kPatience)
        bucket->PlaybackButtonPressed();
    else
        bucket->Use();
    // Sizes are at least 1, so a bucket that has fired is no longer full and the count starts
    // again for the next one.
    m_refusedPresses = bucket->Full() ? m_refusedPresses + 1 : 0;
}

bool DanceBucketManager::UseBucket(int index) {
    // A negative index turns into a huge size_t and fails the range check too.
    if (size_t(index) >= m_danceBuckets.size() || !m_danceBuckets[size_t(index)]->Full())
        return false;
    m_danceBuckets[size_t(index)]->PlaybackButtonPressed();
    // A bucket that is still full didn't fire during the press, so the caller gets false.
    return !m_danceBuckets[size_t(index)]->Full();
}

} // namespace game
