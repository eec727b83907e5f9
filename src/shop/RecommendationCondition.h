// When an offer after a level suits the player.
#pragma once
#include "shop/InGameRecommendationData.h"

#include <cstdint>
#include <memory>

namespace game {

class RecommendationConditionBase {
public:
    virtual ~RecommendationConditionBase() = default;
    // A parameter that is no number counts as 0.
    virtual void SetupParameters(const InGameRecommendationData::RecommendationData& data);
    // For an offer that was last shown then, in Unix seconds; 0 for never.
    virtual bool CheckConditions(int64_t lastShown) const;

    // None for a kind of offer that is never shown.
    static std::unique_ptr<RecommendationConditionBase> Create(const InGameRecommendationData::RecommendationData& data);

private:
    int32_t m_cooldownTime = 0;
    bool m_cooldownWithinDay = false;
};

// Few lives are left: no more than the fourth parameter, or the first one when the game runs on energy.
class LifeCondition : public RecommendationConditionBase {
public:
    void SetupParameters(const InGameRecommendationData::RecommendationData& data) override;
    bool CheckConditions(int64_t lastShown) const override;

private:
    int32_t m_minLifeRequired = 0;
};

class RapidRechargeCondition : public LifeCondition {
public:
    void SetupParameters(const InGameRecommendationData::RecommendationData& data) override;
    bool CheckConditions(int64_t lastShown) const override;
    int32_t GetDuration() const { return m_duration; } // in seconds: the second parameter

private:
    int32_t m_duration = 0;
};

class InfiniteLivesCondition final : public RapidRechargeCondition {
public:
    void SetupParameters(const InGameRecommendationData::RecommendationData& data) override;
    bool CheckConditions(int64_t lastShown) const override;
    int32_t GetCost() const { return m_cost; } // in coins: the third parameter

private:
    int32_t m_cost = 0;
};

class CurrencyRecommendation final : public RecommendationConditionBase {
public:
    void SetupParameters(const InGameRecommendationData::RecommendationData& data) override;
    bool CheckConditions(int64_t lastShown) const override;
    int32_t GetAmountGained() const { return m_amountGained; } // the first parameter

private:
    int32_t m_amountGained = 0;
};

// For the offer of more coins for the same diamonds. The parameters: coins spent, in which time, and how many percent more.
class OneOffCoinCondition final : public RecommendationConditionBase {
public:
    void SetupParameters(const InGameRecommendationData::RecommendationData& data) override;
    bool CheckConditions(int64_t lastShown) const override;
    int32_t GetExtraCoinsPercent() const { return m_extraCoinsPercent; }

private:
    int32_t m_coinsSpentInInterval = 0;
    int32_t m_spendingInterval = 0;
    int32_t m_extraCoinsPercent = 0;
};

} // namespace game
