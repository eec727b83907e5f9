/*
 * Decides whether an offer may be recommended after a level. Create picks a condition class by the
 * RecommendationType text and lets it read its limits from the ExtraParams texts; CheckConditions
 * is then asked with the time of the last showing. The classes about lives build on one another:
 * each calls the method of its parent first and adds one demand, so a change to LifeCondition also
 * affects rapid recharge and infinite lives.
 */
#include "shop/RecommendationCondition.h"

#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "framework/TimeUtil.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "player/RecommendationsShownTime.h"

namespace game {

using Data = InGameRecommendationData::RecommendationData;

namespace {

// Text that isn't a number counts as 0. The checks for lives, duration, cost and gained amount
// take 0 as "not set", so a parameter left out keeps such an offer from being shown.
int32_t ToNumber(const std::string& text) {
    return int32_t(ParseLong(text).value_or(0));
}

} // namespace

void Data::Describe(engine::Describer<RecommendationData>& type) {
    type.Field<&Data::RecommendationType>("RecommendationType")
        .Field<&Data::CooldownWithinDay>("CooldownWithinDay")
        .Field<&Data::CooldownInSeconds>("CooldownInSeconds")
        .Field<&Data::ExtraParams1>("ExtraParams1")
        .Field<&Data::ExtraParams2>("ExtraParams2")
        .Field<&Data::ExtraParams3>("ExtraParams3")
        .Field<&Data::ExtraParams4>("ExtraParams4")
        .Field<&Data::ExtraParams5>("ExtraParams5");
}
void InGameRecommendationData::TournamentRecommendationData::Describe(engine::Describer<TournamentRecommendationData>& type) {
    type.Base<RecommendationData>()
        .Field<&TournamentRecommendationData::ExtraMoves>("ExtraMoves")
        .Field<&TournamentRecommendationData::ScoreMultiplier>("ScoreMultiplier")
        .Field<&TournamentRecommendationData::RandomBoosters>("RandomBoosters");
}
void InGameRecommendationData::Describe(engine::Describer<InGameRecommendationData>& type) {
    type.Field<&InGameRecommendationData::m_recommendations>("m_recommendations")
        .Field<&InGameRecommendationData::m_tournamentRecommendations>("m_tournamentRecommendations")
        .Field<&InGameRecommendationData::m_levelToShow>("m_levelToShow");
}

// Returns null, with a warning, for text that names no known type and also for types without a
// condition of their own here, so callers have to check. Upsell uses the base class, which demands
// nothing but the cooldown.
std::unique_ptr<RecommendationConditionBase> RecommendationConditionBase::Create(const Data& data) {
    std::unique_ptr<RecommendationConditionBase> condition;
    switch (FindEnum<RecommendationAfterCampaign>(data.RecommendationType).value_or(RecommendationAfterCampaign::None)) {
    case RecommendationAfterCampaign::ExtraLife:
        condition = std::make_unique<LifeCondition>();
        break;
    case RecommendationAfterCampaign::Upsell:
        condition = std::make_unique<RecommendationConditionBase>();
        break;
    case RecommendationAfterCampaign::InfiniteLives:
        condition = std::make_unique<InfiniteLivesCondition>();
        break;
    case RecommendationAfterCampaign::RapidLifeRecharge:
        condition = std::make_unique<RapidRechargeCondition>();
        break;
    case RecommendationAfterCampaign::FreeCoins:
        condition = std::make_unique<CurrencyRecommendation>();
        break;
    default:
        engine::LogWarning("There is no offer \"" + data.RecommendationType + "\" after levels");
        return nullptr;
    }
    // Called through the base pointer but runs the override of the chosen class. It has to happen
    // before the condition is handed out, as the checks depend on these values.
    condition->SetupParameters(data);
    return condition;
}

void RecommendationConditionBase::SetupParameters(const Data& data) {
    m_cooldownTime = data.CooldownInSeconds;
    m_cooldownWithinDay = data.CooldownWithinDay;
}

// Two ways to wait: a new UTC day, in which case the seconds are ignored, or a number of seconds
// that must be exceeded. With a cooldown of 3600 an offer shown 3600 seconds ago is still held
// back, and after 3601 it may return.
bool RecommendationConditionBase::CheckConditions(int64_t lastShown) const {
    if (m_cooldownWithinDay)
        return TimeUtil::IsNewUtcDay(lastShown);
    // The distance counts in both directions: a stamp 10000 seconds in the future passes a
    // cooldown of 3600 instead of blocking the offer until the clock catches up.
    return std::abs(TimeUtil::GetUnixTimestampNow() - lastShown) > m_cooldownTime; // the clock may have been ahead
}

void LifeCondition::SetupParameters(const Data& data) {
    RecommendationConditionBase::SetupParameters(data);
    // The same limit sits in a different parameter depending on the life system, so data for this
    // offer must fill the one that matches the setting.
    m_minLifeRequired = ToNumber(Match3Settings::Instance().UseLifeSystem ? data.ExtraParams4 : data.ExtraParams1);
}
bool LifeCondition::CheckConditions(int64_t lastShown) const {
    const LifeManager* const manager = LifeManager::Instance();
    const int lives = manager ? manager->GetCurrentLives() : 0;
    // With a limit of 2 and a maximum of 5, a player with 2 lives gets the offer and one with 3
    // doesn't. The last comparison matters when the limit reaches the maximum: a player with all 5
    // lives needs no more. Without a manager the 0 lives are never judged, as the result is false
    // at once.
    return manager && RecommendationConditionBase::CheckConditions(lastShown) && m_minLifeRequired != 0 &&
           lives <= m_minLifeRequired && lives < Match3Settings::Instance().StartMaxLives;
}

void RapidRechargeCondition::SetupParameters(const Data& data) {
    LifeCondition::SetupParameters(data);
    m_duration = ToNumber(data.ExtraParams2);
}
// The duration only has to be set; its length plays no part in the decision.
bool RapidRechargeCondition::CheckConditions(int64_t lastShown) const {
    return LifeCondition::CheckConditions(lastShown) && m_duration != 0;
}

void InfiniteLivesCondition::SetupParameters(const Data& data) {
    RapidRechargeCondition::SetupParameters(data);
    m_cost = ToNumber(data.ExtraParams3);
}
// Needs all three values at once: a limit of lives, a duration and a cost. If one of them is 0 the
// offer isn't shown, however few lives are left.
bool InfiniteLivesCondition::CheckConditions(int64_t lastShown) const {
    return RapidRechargeCondition::CheckConditions(lastShown) && m_cost != 0;
}

void CurrencyRecommendation::SetupParameters(const Data& data) {
    RecommendationConditionBase::SetupParameters(data);
    m_amountGained = ToNumber(data.ExtraParams1);
}
// Doesn't look at lives at all: once the cooldown is over, any gained amount other than 0 is
// enough.
bool CurrencyRecommendation::CheckConditions(int64_t lastShown) const {
    return RecommendationConditionBase::CheckConditions(lastShown) && m_amountGained != 0;
}

void OneOffCoinCondition::SetupParameters(const Data& data) {
    RecommendationConditionBase::SetupParameters(data);
    m_coinsSpentInInterval = ToNumber(data.ExtraParams1);
    m_spendingInterval = ToNumber(data.ExtraParams2);
    m_extraCoinsPercent = ToNumber(data.ExtraParams3);
}
bool OneOffCoinCondition::CheckConditions(int64_t lastShown) const {
    return RecommendationConditionBase::CheckConditions(lastShown) && m_coinsSpentInInterval <= 0;
}

} // namespace game
