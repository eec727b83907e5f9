// After a level, back in the menu, one offer may show itself.
#pragma once
#include "framework/Singleton.h"
#include "player/RecommendationsShownTime.h"
#include "shop/RecommendationCondition.h"
#include "shop/TournamentEntryOffer.h"

namespace game {

struct ObjectiveScoringResults;
class Popup;

// It outlives the level and the menu.
class InGameRecommendationManager final : public SceneSingleton<InGameRecommendationManager> {
public:
    static void Describe(engine::Describer<InGameRecommendationManager>& type);
    void WhenCreated() override;
    void WhenDestroyed() override;

    // Each shows one offer at most, and none unless such a level has ended since the last time.
    void TryShowAfterCampaignRecommendation();
    void TryShowAfterTournamentRecommendation();
    void TournamentEnded() { m_afterTournament = true; } // a level of it
    // For developers: one of the kinds after levels, whatever speaks against it.
    void ShowOffer(std::string kind);
    // More coins for the diamonds of one of the shop's packs. False when there is no such pack.
    bool ShowOneOffCoinOfferPopup(const OneOffCoinCondition& condition);

private:
    void LevelEnded(const ObjectiveScoringResults& results, bool isWon);
    void ForgetLevel() { m_afterMatch3 = false; } // it was another player's
    bool HasJustBeenRewarded(int completedLevels) const;
    bool Show(RecommendationAfterCampaign kind, const RecommendationConditionBase& condition);
    bool ShowRandomDeal();
    bool OfferFreeCoins(int amount);
    void WatchAd(Popup& popup, int amount);
    void GiveCoins(int amount);
    bool OfferTournamentEntry(const Match3Bonus& bonus);
    void EnterTournament(Popup& popup, const Match3Bonus& bonus);

    engine::Asset<InGameRecommendationData> m_data;
    engine::Asset<engine::Sprite> m_coinSprite;
    engine::Asset<engine::Sprite> m_freeTournamentEntry;
    struct Candidate {
        RecommendationAfterCampaign kind;
        std::unique_ptr<RecommendationConditionBase> condition;
    };
    std::vector<Candidate> m_recommendationsAfterCampaign; // the first one that suits is shown
    bool m_wonMatch3 = false;
    bool m_afterMatch3 = false;
    bool m_afterTournament = false;
};

} // namespace game
