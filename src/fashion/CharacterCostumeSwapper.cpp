/*
 * Gathers requests to dress characters and works through them in one coroutine, hosted by
 * OffNodeCoroutine. The public calls only fill the pending members and start that coroutine if it
 * is idle. Each round takes the whole list, dresses everybody in it and then looks for what has
 * come in meanwhile; the curtain opens once the list is empty, and the animation comes last.
 */
#include "fashion/CharacterCostumeSwapper.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeCurtainManager.h"
#include "framework/CoroutineUtils.h"
#include "services/AssetBundleManager.h"

#include <algorithm>

namespace game {

namespace {

constexpr int kMillisecondsPerFrame = 10;

// A broken outfit must not leave the curtain closed: what goes wrong ends the batch and nothing else.
bool AdvanceBatch(const engine::Routine& batch) {
    // False means finished or failed alike, so SwapCoroutine goes on to open the curtain and clear
    // m_coroutineActive. An exception that got through would leave that flag set, and no later
    // request could start a routine.
    try {
        return batch.Advance();
    } catch (...) {
        engine::LogCurrentException("Change of clothes");
        return false;
    }
}

} // namespace

void CharacterCostumeSwapper::Describe(engine::Describer<CharacterCostumeSwapper>& type) {
    type.Base<Component>();
}

void CharacterCostumeSwapper::SwapWholeOutfit(bool curtain, const std::vector<CharacterCustomisation*>& characters) {
    if (curtain) {
        m_pendingCurtain = true;
        m_pendingAnim.clear();
    }
    AddCharacters(characters);
    StartSwapCoroutine();
}

void CharacterCostumeSwapper::SwapWithAnim(std::string_view animation, const std::vector<CharacterCustomisation*>& characters) {
    if (!animation.empty())
        m_pendingAnim = animation;
    AddCharacters(characters);
    StartSwapCoroutine();
}

void CharacterCostumeSwapper::AddCharacters(const std::vector<CharacterCustomisation*>& characters) {
    for (CharacterCustomisation* const character : characters)
        if (std::find(m_pendingChange.begin(), m_pendingChange.end(), character) == m_pendingChange.end())
            m_pendingChange.emplace_back(character);
}

bool CharacterCostumeSwapper::IsAnySwapping() {
    const auto swappers = engine::FindComponentsOfType(engine::TypeOf<CharacterCostumeSwapper>());
    return std::any_of(swappers.begin(), swappers.end(), [](const engine::Component* swapper) {
        return static_cast<const CharacterCostumeSwapper*>(swapper)->IsSwapping();
    });
}

// On a host that no change of screens switches off.
void CharacterCostumeSwapper::StartSwapCoroutine() {
    // While a routine runs, its loop picks up what was just added. Without a host the requests
    // stay pending until a later call finds one.
    OffNodeCoroutine* const host = m_coroutineActive ? nullptr : OffNodeCoroutine::Instance();
    if (!host)
        return;
    m_coroutineActive = true;
    host->StartRoutine(SwapCoroutine());
}

engine::Routine CharacterCostumeSwapper::SwapCoroutine() {
    do // the frame that asks has other things to do
        co_yield engine::NextFrame();
    while (!Started || !AssetBundleManager::Initialised());
    bool isCurtainDown = false;
    while (Exists() && (!m_pendingChange.empty() || m_pendingCurtain)) {
        if (m_pendingCurtain && !isCurtainDown) {
            isCurtainDown = true;
            co_yield WardrobeCurtainManager::EnableCurtain(false);
        }
        // The list is emptied before the work starts, so a request made during the batch, even for
        // the same character, is kept for the next round.
        const engine::Routine batch =
            CoroutineUtils::Regulate(SwapWholeOutfitCoroutine(std::exchange(m_pendingChange, {})), kMillisecondsPerFrame);
        while (AdvanceBatch(batch))
            co_yield batch.GetCurrent();
        // If C is asked for while A and B are being dressed, the curtain stays down for a second
        // round with C. The flag is cleared before the curtain opens, so that a curtain request
        // made during the opening still counts.
        if (isCurtainDown && m_pendingChange.empty()) {
            m_pendingCurtain = false;
            isCurtainDown = false;
            co_yield WardrobeCurtainManager::DisableCurtain(true);
        }
    }
    if (isCurtainDown) // the characters are gone
        co_yield WardrobeCurtainManager::DisableCurtain(false);
    m_coroutineActive = false;
    CharacterCustomisation* const heroine = m_pendingAnim.empty() ? nullptr : CharacterCustomisation::InstanceFemale();
    if (heroine)
        heroine->TriggerAnim(m_pendingAnim);
    m_pendingAnim.clear();
}

// The deferred actions wait until the whole group is done, so that everybody changes together. The
// batch is taken by value because the coroutine outlives the call that made it.
engine::Routine CharacterCostumeSwapper::SwapWholeOutfitCoroutine(Characters batch) {
    const auto deferred = std::make_shared<DeferredActions>();
    std::vector<engine::Routine> routines;
    for (const auto& character : batch)
        if (character)
            character->SwapWholeOutfit(routines, deferred);
    co_yield CoroutineUtils::Group(std::move(routines));
    for (const std::function<void()>& action : *deferred)
        action();
}

} // namespace game
