// The day's challenges and the achievements: what they ask for, how far they are, and what they give.
#pragma once
#include "framework/Singleton.h"

namespace game {

class ChallengesManager final : public SceneSingleton<ChallengesManager> {
public:
    static void Describe(engine::Describer<ChallengesManager>& type);

    // Raised whenever the list or its progress may have changed.
    static inline engine::Event<> DailyChallengesChanged;
    static inline engine::Event<> AchievementsChanged;

    // False while the lists are being set up: nothing can be shown yet.
    bool IsInitialised() const { return m_initialised; }
    // Outfits count once for each style of dance that they suit.
    int GetNumberOfAllOwnedItems() const { return 0; }

private:
    bool m_initialised = false;
};

} // namespace game
