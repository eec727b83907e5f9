// Changes the clothes of characters: everything at once, however many requests there were, and behind the curtain if so wished.
#pragma once
#include "engine/core/Component.h"

#include <functional>

namespace game {

class CharacterCustomisation;

// What is to happen in the frame in which everybody is ready.
using DeferredActions = std::vector<std::function<void()>>;

class CharacterCostumeSwapper final : public engine::Component {
public:
    static void Describe(engine::Describer<CharacterCostumeSwapper>& type);

    // Swaps may begin. The first ones wait until everything else of the first scene is there.
    static inline bool Started = false;

    // Behind the curtain nobody strikes a pose.
    void SwapWholeOutfit(bool curtain, const std::vector<CharacterCustomisation*>& characters);
    // The heroine plays the animation when all is done; an empty one leaves the one that was asked for before.
    void SwapWithAnim(std::string_view animation, const std::vector<CharacterCustomisation*>& characters);
    bool IsSwapping() const { return !m_pendingChange.empty() || m_coroutineActive; }
    // Whether any of the loaded scenes is busy with clothes.
    static bool IsAnySwapping();

private:
    using Characters = std::vector<engine::Ref<CharacterCustomisation>>;
    void AddCharacters(const std::vector<CharacterCustomisation*>& characters);
    void StartSwapCoroutine();
    engine::Routine SwapCoroutine();
    static engine::Routine SwapWholeOutfitCoroutine(Characters batch);

    bool m_coroutineActive = false;
    std::string m_pendingAnim;
    bool m_pendingCurtain = false;
    Characters m_pendingChange; // each at most once
};

} // namespace game
