// Makes levels easier for players who struggle and harder for those who don't: colours that suit them come more often, and some
// of the new tiles are laid out as matches.
#pragma once
#include "engine/core/Component.h"
#include "framework/InstantMessageSystem.h"
#include "match3/rules/TileColour.h"

#include <optional>
#include <vector>

namespace game {

class ColourDistribution;
class SeededRandom;

class DynamicDifficulty final : public engine::Component {
public:
    static void Describe(engine::Describer<DynamicDifficulty>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // The colours of the outfit that was recommended for the level, and of the one that is worn.
    struct DressChoiceInstantMessageParameters final : InstantMessageSystem::Parameters {
        DressChoiceInstantMessageParameters(TileColour best, TileColour worn) : BestColour(best), WornColour(worn) {}
        TileColour BestColour;
        TileColour WornColour;
    };

    // Of the latest choice, which is made in the menu, before the level has a component of its own.
    static inline TileColour BestColour = TileColourNone;
    static inline TileColour WornColour = TileColourNone;

    // None: levels are as they were made.
    static inline engine::Ref<DynamicDifficulty> Instance;
    // Takes the place of what the player's results give, to repeat a level. The results then stay as they are.
    static inline std::optional<float> ReplayHandicap;

    // From -10, easier, to 10.
    float GetHandicap() const;
    // How many of the next new tiles are laid out as ready-made matches. The progress is the part of the moves that is made.
    int EvaluateAutoMatch(float gameProgress) const;
    // On the first move of a campaign level: how often each colour comes from now on.
    void ApplyToColourDistribution(ColourDistribution& colours, SeededRandom& random);
    // A campaign level has ended.
    void UpdateDifficulty(bool win);

private:
    bool OnDressRecommendationPurchase();
    bool OnDressRecommendationDifficulty(const InstantMessageSystem::Parameters* parameters);

    bool m_appliedToLevel = false; // only such levels count
};

} // namespace game
