/*
 * Picks the one offer that pops up once a level is over, and carries it out. LevelEnded and
 * TournamentEnded only set flags; the two TryShow methods run later, use up their flag and go
 * through the candidates until one is due and can be shown. The time of that goes into the
 * player's profile, where the next check reads it for the cooldown. What follows a tap on a popup
 * runs through callbacks, which carry the amount or the bonus along.
 */
#include "shop/InGameRecommendationManager.h"

#include "backend/NetUtil.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/core/Random.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "match3/play/LifeManager.h"
#include "match3/play/ObjectiveScoringInterface.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanel.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

using engine::Bind;

namespace {

// One of the offers of that kind that can be bought now, or none. For real money nobody is asked unless he wants to be.
std::shared_ptr<ShopOfferInstance> PickOffer(ShopOfferType type) {
    const ShopManager* const shop = ShopManager::Instance();
    ShopOffers offers = shop ? shop->GetOffers() : ShopOffers();
    // GetOffers' result is held in a local list, so offers can be struck out here. A positive
    // unlockLevel rules an offer out even if its state says it is available.
    std::erase_if(offers, [&](const auto& offer) {
        const ShopOfferPanel::OfferState state = ShopOfferPanel::GetOfferState(*offer, {});
        return offer->ClientInfo.OfferType != type || offer->PurchaseType() == ShopPurchaseType::IAP || !state.isAvailable ||
               state.unlockLevel > 0;
    });
    // The upper end must be exclusive: with three offers the index may be 0, 1 or 2.
    return offers.empty() ? nullptr : offers[size_t(engine::RandomRange(0, int(offers.size())))];
}

// A parameter counts only if its flag is set. Text that is no number becomes 0, or 1 for the
// multiplier, which are the values OfferTournamentEntry leaves out of its text.
Match3Bonus ReadBonus(const InGameRecommendationData::TournamentRecommendationData& data) {
    Match3Bonus bonus;
    if (data.ExtraMoves)
        bonus.ExtraMoves = int32_t(ParseLong(data.ExtraParams3).value_or(0));
    if (data.ScoreMultiplier)
        bonus.ScoreMultiplier = ParseFloat(data.ExtraParams4).value_or(1);
    if (data.RandomBoosters)
        bonus.RandomBoosters = int32_t(ParseLong(data.ExtraParams5).value_or(0));
    return bonus;
}

} // namespace

void InGameRecommendationManager::Describe(engine::Describer<InGameRecommendationManager>& type) {
    type.Base<Component>()
        .Field<&InGameRecommendationManager::m_data>("m_data")
        .Field<&InGameRecommendationManager::m_coinSprite>("m_coinSprite")
        .Field<&InGameRecommendationManager::m_freeTournamentEntry>("m_freeTournamentEntry")
        .Action("TryShowAfterTournamentRecommendation", &InGameRecommendationManager::TryShowAfterTournamentRecommendation)
        .Action("ShowOffer", &InGameRecommendationManager::ShowOffer);
}

void InGameRecommendationManager::WhenCreated() {
    // An instance that can't register gets no handlers and no candidates.
    if (!RegisterInstance())
        return;
    ObjectiveScoringInterface::OnObjectiveScoringResults.Add(Bind<&InGameRecommendationManager::LevelEnded>(this));
    PlayerManager::Instance()->AddOnLoadCallback(Bind<&InGameRecommendationManager::ForgetLevel>(this));
    if (m_data)
        for (const auto& data : m_data->m_recommendations)
            if (auto condition = RecommendationConditionBase::Create(data))
                m_recommendationsAfterCampaign.push_back(
                    {*FindEnum<RecommendationAfterCampaign>(data.RecommendationType), std::move(condition)});
}

void InGameRecommendationManager::WhenDestroyed() {
    ObjectiveScoringInterface::OnObjectiveScoringResults.Remove(Bind<&InGameRecommendationManager::LevelEnded>(this));
}

void InGameRecommendationManager::LevelEnded(const ObjectiveScoringResults&, bool isWon) {
    m_afterMatch3 = true;
    m_wonMatch3 = isWon;
}

void InGameRecommendationManager::TryShowAfterCampaignRecommendation() {
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!m_data || !progress || !profile || !NetUtil::IsConnectedToNetwork())
        return;
    const int completedLevels = progress->CompletedLevels();
    // The level to come is compared: with m_levelToShow 10, eight completed levels give 9 and stop
    // here, nine give 10 and go on. The flag is cleared only once this test is passed, so until
    // then a return leaves it set for a later call. After that the chance is spent, even if
    // nothing is shown.
    if (completedLevels + 1 < m_data->m_levelToShow || !std::exchange(m_afterMatch3, false))
        return;
    if (HasJustBeenRewarded(completedLevels))
        return;
    for (const Candidate& candidate : m_recommendationsAfterCampaign) {
        std::map<RecommendationAfterCampaign, int64_t>& shown = profile->RecommendationsShownTime.m_startTimes;
        const auto last = shown.find(candidate.kind);
        // A kind never shown counts as shown at time 0. Show comes second because it opens the
        // popup; if it fails, the next candidate gets its turn and no time is noted for this one.
        if (!candidate.condition->CheckConditions(last == shown.end() ? 0 : last->second) ||
            !Show(candidate.kind, *candidate.condition))
            continue;
        shown[candidate.kind] = TimeUtil::GetUnixTimestampNow();
        // Saved at once, so that the cooldown also holds after a restart.
        return PlayerManager::SavePlayerProfile();
    }
}

// Skips CheckConditions and notes no time, so the cooldowns stay as they were. It doesn't stop at
// the first match: several entries of one kind are all tried.
void InGameRecommendationManager::ShowOffer(std::string kind) {
    for (const Candidate& candidate : m_recommendationsAfterCampaign)
        if (GetEnumName(candidate.kind) == kind)
            Show(candidate.kind, *candidate.condition);
}

// The rewards of the level are shown then.
bool InGameRecommendationManager::HasJustBeenRewarded(int completedLevels) const {
    const DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance();
    const auto level = levels ? levels->GetLevelInfo(completedLevels) : nullptr;
    return m_wonMatch3 && level && !level->Rewards.empty();
}

// The casts rely on kind and condition coming from the same entry, as they do in a Candidate; a
// mismatched pair would be read as the wrong type. The result tells the caller whether to note the
// time or to try the next candidate.
bool InGameRecommendationManager::Show(RecommendationAfterCampaign kind, const RecommendationConditionBase& condition) {
    constexpr TransactionEnvironment kEnvironment = TransactionEnvironment::PostMatch3;
    LifeManager* const lives = LifeManager::Instance();
    switch (kind) {
    case RecommendationAfterCampaign::ExtraLife:
        return lives->TryPurchaseLivesWithAd(kEnvironment);
    case RecommendationAfterCampaign::InfiniteLives: {
        const auto& offer = static_cast<const InfiniteLivesCondition&>(condition);
        return lives->TryShowInfiniteLivesPopup(offer.GetCost(), offer.GetDuration(), kEnvironment);
    }
    case RecommendationAfterCampaign::RapidLifeRecharge:
        return lives->TryShowRapidRechargePopup(static_cast<const RapidRechargeCondition&>(condition).GetDuration(),
                                                kEnvironment);
    case RecommendationAfterCampaign::Upsell:
        return ShowRandomDeal();
    case RecommendationAfterCampaign::FreeCoins:
        return OfferFreeCoins(static_cast<const CurrencyRecommendation&>(condition).GetAmountGained());
    default:
        return false;
    }
}

bool InGameRecommendationManager::ShowRandomDeal() {
    const std::shared_ptr<ShopOfferInstance> deal = PickOffer(ShopOfferType::DailyDeal);
    // A deal is found only if there is a ShopManager, so it needs no check here. True means that a
    // deal was found, whatever the player then does with it.
    if (deal)
        ShopManager::Instance()->PurchaseOffer(deal);
    return deal != nullptr;
}

bool InGameRecommendationManager::OfferFreeCoins(int amount) {
    // Asked before the popup is built, so that nobody is promised coins for an advert that isn't
    // there. False lets the next candidate try.
    if (!AdvertManager::IsAdvertReady(AdPlacementType::FreeCoins))
        return false;
    SimplePopupCreator offer;
    offer.SetupPopupForType("<FREE_ITEM>", "<WATCH_FOR_SOME_ITEM>", m_coinSprite,
                            SimplePopupCreator::PopupType::AmountUnderImage);
    offer.SetVariables({{"ITEM", {"SHOP_COINS", true}}});
    offer.HasImageAmount = amount;
    offer.AddButtons({{"<WATCH_AD_BUTTON>", true, Bind<&InGameRecommendationManager::WatchAd>(this, amount)}});
    return offer.CreatePopup();
}

// The coins hang on the reward callback and not on the tap: the amount shown in the popup is
// passed on to GiveCoins.
void InGameRecommendationManager::WatchAd(Popup&, int amount) {
    AdvertManager::ShowReward(AdPlacementType::FreeCoins, Bind<&InGameRecommendationManager::GiveCoins>(this, amount),
                              Bind<&ShopManager::TellNoAdvert>());
}

void InGameRecommendationManager::GiveCoins(int amount) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    Transaction transaction(TransactionType::RecommendFreeCurrency, TransactionEnvironment::PostMatch3);
    transaction.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, amount);
    // The order matters: the transaction is applied first and announced only if that worked.
    // Without a ShopManager the coins are still given, just not announced.
    if (profile && profile->Inventory.ApplyTransaction(transaction) && ShopManager::Instance())
        ShopManager::Instance()->TransactionNotifier(transaction);
}

void InGameRecommendationManager::TryShowAfterTournamentRecommendation() {
    constexpr auto kKind = RecommendationAfterTournament::TournamentBlueShell;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The flag is cleared before anything else is looked at, so here a missing profile or missing
    // data uses up the chance too.
    if (!std::exchange(m_afterTournament, false) || !m_data || !profile)
        return;
    std::map<RecommendationAfterTournament, int64_t>& shown = profile->RecommendationsShownTime.m_tournamentStartTimes;
    const auto last = shown.find(kKind);
    std::vector<const InGameRecommendationData::TournamentRecommendationData*> candidates;
    for (const auto& data : m_data->m_tournamentRecommendations)
        if (data.RecommendationType == "TournamentBlueShell")
            candidates.insert(candidates.begin() + engine::RandomRange(0, int(candidates.size()) + 1), &data);
    for (const auto* const data : candidates) {
        // All entries share the one time kept under kKind, so showing one of them starts the
        // cooldown for the others as well.
        if (!TournamentEntryOffer::Get().IsDue(*data, last == shown.end() ? 0 : last->second) ||
            !OfferTournamentEntry(ReadBonus(*data)))
            continue;
        shown[kKind] = TimeUtil::GetUnixTimestampNow();
        return PlayerManager::SavePlayerProfile();
    }
}

bool InGameRecommendationManager::OfferTournamentEntry(const Match3Bonus& bonus) {
    if (!AdvertManager::IsAdvertReady(AdPlacementType::TournamentCooldownSkip))
        return false;
    std::string text = "<FREE_TOURNAMENT_ENTRY>";
    // Only a bonus that changes something gets its line: a multiplier of 1 or a count of 0 adds
    // none. The variables below are set in any case.
    if (bonus.ScoreMultiplier > 1)
        text += "\n+ <MULTIPLY_NEXT_SCORE>";
    if (bonus.RandomBoosters > 0)
        text += "\n+ <RANDOM_BOOSTERS>";
    if (bonus.ExtraMoves > 0)
        text += "\n+ <EXTRA_MOVES_BONUS>";
    SimplePopupCreator offer;
    offer.SetupPopup("<AMAZING_OFFER>", text, m_freeTournamentEntry);
    // The format drops needless zeros: 2.0 reads "2" and 1.5 reads "1.5".
    offer.SetVariables({{"MULTIPLY_AMOUNT", {fmt::format("{:g}", bonus.ScoreMultiplier)}},
                        {"BOOSTERS_AMOUNT", {int64_t(bonus.RandomBoosters)}},
                        {"EXTRA_MOVES_AMOUNT", {int64_t(bonus.ExtraMoves)}}});
    offer.AddButtons({{"<ENTER>", true, Bind<&InGameRecommendationManager::EnterTournament>(this, bonus)}});
    return offer.CreatePopup();
}

void InGameRecommendationManager::EnterTournament(Popup&, const Match3Bonus& bonus) {
    TournamentEntryOffer::Get().EnterForAdvert(bonus);
}

bool InGameRecommendationManager::ShowOneOffCoinOfferPopup(const OneOffCoinCondition& condition) {
    const std::shared_ptr<ShopOfferInstance> offer = PickOffer(ShopOfferType::Coins);
    // Only the first item is looked at. It must be coins and the price must be in diamonds, since
    // both go into the new purchase below.
    if (!offer || offer->Items.empty() || offer->Items[0].ID != PlayerProfile::ms_SoftCurrencyID ||
        offer->GetCost().Diamonds <= 0)
        return false;
    // With 25 percent extra, a pack of 1000 becomes (0.25 + 1) * 1000 = 1250 coins. Fractions are
    // cut off: 150 would give 187.5 and so 187. The price stays that of the plain pack.
    const int coins = int((float(condition.GetExtraCoinsPercent()) / 100 + 1) * float(offer->Items[0].Quantity));
    // A found offer implies a ShopManager. The time in the ID tells apart purchases of the same
    // offer made in different seconds.
    SimplePopup* const popup = ShopManager::Instance()->PurchaseCoins(
        coins, offer->GetCost().Diamonds, TransactionEnvironment::InGameRecommendation,
        "InGameRecommendation:" + offer->OfferID + std::to_string(TimeUtil::GetUnixTimestampNow()), "");
    if (!popup)
        return false;
    popup->SetTitle("<AMAZING_OFFER>");
    popup->SetAmount(coins);
    popup->SetDiscount(condition.GetExtraCoinsPercent());
    return true;
}

} // namespace game
