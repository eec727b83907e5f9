#include "framework/TimeUtil.h"
#include "shop/RecommendationCondition.h"
#include "support/TestGame.h"

using game::RecommendationConditionBase;

namespace {

class RecommendationTest : public test::Game {
protected:
    void SetTime(std::chrono::year_month_day day, std::chrono::minutes minutes) {
        time.utc = std::chrono::sys_days(day) + minutes;
    }
    static int64_t Now() { return game::TimeUtil::GetUnixTimestampNow(); }
    static std::unique_ptr<RecommendationConditionBase> Make(std::string kind, bool isDaily, int cooldown,
                                                             std::string first = {}) {
        game::InGameRecommendationData::RecommendationData data;
        data.RecommendationType = std::move(kind);
        data.CooldownWithinDay = isDaily;
        data.CooldownInSeconds = cooldown;
        data.ExtraParams1 = std::move(first);
        return RecommendationConditionBase::Create(data);
    }
};

TEST_F(RecommendationTest, OffersRest) {
    using namespace std::chrono;
    const auto deal = Make("Upsell", false, 60), daily = Make("Upsell", true, 0);
    SetTime(2024y / 3 / 31, 23h + 59min);
    const int64_t shown = Now();
    EXPECT_TRUE(deal->CheckConditions(0));
    EXPECT_FALSE(deal->CheckConditions(shown));
    EXPECT_FALSE(daily->CheckConditions(shown));
    SetTime(2024y / 4 / 1, 1min);
    EXPECT_TRUE(deal->CheckConditions(shown));
    EXPECT_TRUE(daily->CheckConditions(shown)) << "the next day, though a smaller one";
    SetTime(2024y / 3 / 9, 0min);
    EXPECT_TRUE(deal->CheckConditions(shown)) << "the clock was ahead";
    EXPECT_FALSE(daily->CheckConditions(shown));
}

TEST_F(RecommendationTest, ParametersThatMakeNoSenseOfferNothing) {
    EXPECT_TRUE(Make("FreeCoins", false, 0, "20")->CheckConditions(0));
    EXPECT_FALSE(Make("FreeCoins", false, 0, "many")->CheckConditions(0));
    EXPECT_FALSE(Make("ExtraLife", false, 0, "3")->CheckConditions(0)) << "there are no lives here";
    EXPECT_FALSE(Make("ImproveDance", false, 0));
    EXPECT_FALSE(Make("Nonsense", false, 0));
}

} // namespace
