/*
 * Reads the files of the economy and logs each prize, reward or offer that could not be handed
 * out. CheckPresents makes one temporary object, whose constructor runs the checks one after the
 * other. The boxes are loaded first, because wheels, calendars, challenges and shop all look them
 * up. Each check notes the file it is working on in m_place, which Report puts in front of its
 * message. The sets of weeks and challenges live across several checks, so that a name used twice
 * is found wherever it stands.
 */
#include "PresentsCheck.h"

#include "diary/DiaryDayConfig.h"
#include "engine/core/Log.h"
#include "engine/data/Translations.h"
#include "fashion/CatalogueManager.h"
#include "framework/JSONBundle.h"
#include "framework/ParseEnum.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "player/PlayerProfile.h"
#include "rewards/challenges/ChallengeStatistics.h"
#include "rewards/challenges/ChallengesPanel.h"
#include "rewards/daily/RewardCalendar.h"
#include "rewards/gacha/GachaBoxes.h"
#include "rewards/wheel/GachaSpinnerDefinition.h"
#include "shop/IAPCatalogue.h"
#include "shop/OfflineShop.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>

using namespace game;

namespace {

class PresentsCheck {
public:
    // The catalogue is a member with an initializer and so is ready before this body begins; the
    // boxes have to be loaded before the first wheel.
    PresentsCheck() {
        JSONBundle("Economy", "gacha.json").LoadBundle(m_boxes);
        CheckWheel("daily_wheel");
        // Besides the daily wheel, those that are sold in a product are checked. A wheel in two
        // products is checked twice, but main.cpp prints the same message only once.
        for (const IAPCatalogue::IAP& product : IAPCatalogue::Instance().IAPs)
            for (const IAPCatalogue::Item& item : product.Items)
                if (item.Type == "GachaSpinner")
                    CheckWheel(item.ID);
        CheckCalendar();
        CheckFestivals();
        CheckChallenges();
        CheckShop();
    }

private:
    // Relies on m_place: a check has to set it before it reports anything, or the message would
    // name the file of the check before.
    void Report(std::string_view problem) const { engine::LogError(fmt::format("Economy/{}: {}", m_place, problem)); }
    void CheckText(const std::string& term) const {
        if (!engine::Translations::Has(term))
            Report("there is no text " + term);
    }

    bool IsThing(const std::string& id) const {
        // What can be given without being a booster or a piece of the catalogue.
        constexpr std::string_view kOthers[] = {"coins", "diamonds", "tickets", "lives", "infinite_lives"};
        return std::ranges::find(kOthers, id) != std::end(kOthers) || OffBoardBoosterInfo::Instance().GetInfo(id) ||
               m_catalogue.Find(id);
    }

    void CheckWheel(const std::string& id) {
        m_place = "gachaspinners/" + id + ".json";
        // A wheel is loaded and spun by way of a shop offer, so one is made up with the wheel as
        // its only item.
        ShopOfferInstance offer;
        offer.Items.push_back({.Type = "GachaSpinner", .ID = id, .Tags = {}});
        const auto wheel = GachaSpinnerDefinition::Load(offer);
        Transaction prize(TransactionType::GachaSpinner, TransactionEnvironment::Unknown);
        // A wheel that did not load must not be asked for its segments, so this leaves at once.
        // The prize is dropped when the function ends.
        if (!wheel || !wheel->Spin(offer, prize))
            return Report("it can't be spun");
        // A segment holds either a box, which is looked up among the boxes, or a single thing.
        for (const GachaSpinnerSegment& segment : wheel->Segments)
            if (segment.IsBox() ? !m_boxes.Find(segment.GachaBox) : !IsThing(segment.GetItem()))
                Report("nobody can win " + segment.GetItem() + segment.GachaBox);
    }

    // Each type has its own rule for amount and attribute; a type without a case here can't be
    // given.
    bool CanBeGiven(const SingleDailyReward& reward) const {
        switch (reward.Type) {
        case DailyRewardType::HardCurrency:
        case DailyRewardType::SoftCurrency:
            return reward.RewardAmount > 0;
        // The attribute must be the name of a booster, and that booster must also have its
        // information. The name is tested first, since an empty result must not be dereferenced.
        case DailyRewardType::Booster:
            return reward.RewardAmount > 0 && FindEnum<OffBoardBoosterType>(reward.Attrib) &&
                   OffBoardBoosterInfo::Instance().GetInfo(*FindEnum<OffBoardBoosterType>(reward.Attrib));
        // Clothes come one at a time, so an amount of 2 is reported as well.
        case DailyRewardType::WardrobeItem:
            return reward.RewardAmount == 1 && m_catalogue.Find(reward.Attrib);
        case DailyRewardType::Gacha:
            return m_boxes.Find(reward.Attrib);
        default:
            return false;
        }
    }

    // Serves both kinds of week, which need only have WeekId and DailyRewards. On return m_place
    // still names this week, and the callers rely on that for their own reports.
    template <class Week>
    Week ReadWeek(const RewardsFileLocation& location) {
        m_place = "dailyRewards/" + location.FileName;
        Week week;
        // The names are compared only if the file could be loaded. The check goes on after a
        // failure, with whatever days the week then has.
        if (!JSONBundle("Economy", m_place).LoadBundle(week) || week.WeekId != location.WeekId)
            Report("it is missing, or another week");
        // The set is shared by calendar and festivals, so a name used in both is found too.
        if (!m_weeks.insert(location.WeekId).second)
            Report("two weeks have its name");
        for (const DailyRewards& day : week.DailyRewards) {
            const bool hasBox =
                std::ranges::find(day.Rewards, DailyRewardType::Gacha, &SingleDailyReward::Type) != day.Rewards.end();
            // A box has to be the only reward of its day: a box and coins make two rewards and are
            // reported. The number of the day comes from its place in the vector, the third being
            // 2 + 1 = 3, so day must stay a reference.
            if (day.Rewards.empty() || (hasBox && day.Rewards.size() > 1))
                Report(fmt::format("day {} has nothing, or more than its box", &day - week.DailyRewards.data() + 1));
            for (const SingleDailyReward& reward : day.Rewards)
                if (!CanBeGiven(reward))
                    Report(fmt::format("day {} can't give {} \"{}\"", &day - week.DailyRewards.data() + 1,
                                       GetEnumName(reward.Type), reward.Attrib));
        }
        return week;
    }

    void CheckCalendar() {
        DailyRewardsLocation all;
        JSONBundle("Economy", "dailyRewards/allDailyRewards.json").LoadBundle(all);
        for (const RewardsFileLocation& location : all.m_weeklyRewardIds)
            if (ReadWeek<RewardsForWeek>(location).DailyRewards.size() != 7)
                Report("a week has seven days");
    }

    void CheckFestivals() {
        SeasonalRewardsLocation all;
        JSONBundle("Economy", "dailyRewards/allSeasonalRewards.json").LoadBundle(all);
        // A festival may last any number of days, but at least one.
        for (const SeasonalRewardsFileLocation& location : all.m_seasonalWeeklyRewardIds)
            if (ReadWeek<SeasonalRewardsForWeek>(location).DailyRewards.empty())
                Report("it has no days");
    }

    void CheckRewards(const std::string& uid, const std::vector<DiaryReward>& rewards) const {
        if (rewards.empty())
            Report(uid + " gives nothing");
        for (const DiaryReward& reward : rewards) {
            // Empty if the text names no known type. An empty value equals none of the types
            // below, so such a reward is reported.
            const auto type = FindEnum<EDiaryRewardType>(reward.Type);
            const bool isAmount = type == EDiaryRewardType::Currency || type == EDiaryRewardType::Trophy;
            // Amounts must be above zero. Of the rest, Gacha passes by its type alone,
            // OfflineGacha must name a box that exists, and everything else is reported.
            if (isAmount
                    ? reward.Quantity <= 0
                    : type != EDiaryRewardType::Gacha && (type != EDiaryRewardType::OfflineGacha || !m_boxes.Find(reward.ItemID)))
                Report(fmt::format("{} can't give {} \"{}\"", uid, reward.Type, reward.ItemID));
        }
    }

    // Used for daily challenges and achievements alike. The caller decides whether something is
    // counted, because only daily challenges may also count by themselves.
    void CheckChallenge(const Challenge& challenge, bool isCounted) {
        if (!m_challenges.insert(challenge.UID).second)
            Report("two challenges are called " + challenge.UID);
        if (!FindEnum<EDiaryTaskType>(challenge.Type) || !isCounted)
            Report(challenge.UID + " asks for nothing that is counted");
        CheckText(challenge.Title);
        CheckText(challenge.Description);
    }

    // Asks with an empty profile, because only the existence of a statistic matters and not its
    // value.
    static bool IsCounted(const Challenge& challenge) {
        return GetChallengeStatistic(challenge, PlayerProfile(), OwnedItems()).has_value();
    }

    void CheckChallenges() {
        const engine::Asset<engine::Template> screen("ProgressScreen");
        // Its icons serve for the challenges of all four lists. Without this panel each daily
        // challenge is reported as having no picture.
        const auto* const today = screen->GetOriginal()->GetComponentInChildren<ChallengesPanel>(true); // the first of its lists
        m_place = "challenges/allChallenges.json";
        AllChallenges all;
        JSONBundle("Economy", m_place).LoadBundle(all);
        const DailyChallenges& daily = all.DailyChallenges;
        for (const auto* const pool : {&daily.Regular, &daily.Easy, &daily.Medium, &daily.Hard})
            for (const Challenge& challenge : *pool) {
                CheckChallenge(challenge, IsCounted(challenge) || CountsByItself(challenge));
                CheckRewards(challenge.UID, challenge.Rewards);
                if (!today || !GetPicture(challenge, today->GetIcons()))
                    Report(challenge.UID + " has no picture in content/templates/ProgressScreen.json");
            }
        // Has to stand between the two loops: m_challenges holds the daily challenges by now but
        // not yet the achievements, so the name of an achievement is not accepted here.
        for (const std::string& uid : daily.StarterChallengeIds)
            if (!m_challenges.contains(uid))
                Report("there is no challenge " + uid + " for the first day");
        for (const Achievement& achievement : all.Achievements) {
            CheckChallenge(achievement, IsCounted(achievement));
            // The tiers are compared by NumRequired: 10, 50, 20 is reported because of the last
            // one.
            if (achievement.ChallengeDefinitions.empty() ||
                !std::ranges::is_sorted(achievement.ChallengeDefinitions, {}, &ChallengeBase::NumRequired))
                Report(achievement.UID + " does not ask for more from tier to tier");
            for (const ChallengeBase& tier : achievement.ChallengeDefinitions)
                CheckRewards(achievement.UID, tier.Rewards);
        }
    }

    // A box has only to exist and a wheel passes by its type; everything else needs an amount
    // above zero and a known name.
    bool IsForSale(const ShopOfferItem& item) const {
        if (item.Type == "Gacha")
            return m_boxes.Find(item.ID);
        return item.Type == "GachaSpinner" || (item.Quantity > 0 && IsThing(item.ID));
    }

    // Only prices in real money are looked up; any other price passes.
    void CheckPrice(const std::string& offer, const ShopOfferCost& price) const {
        if (price.IsIAP() && !IAPCatalogue::Instance().Get(price.IAP))
            Report(fmt::format("{} costs \"{}\", which no store sells", offer, price.IAP));
    }

    void CheckShop() {
        m_place = "Shop.json";
        ShopFile shop;
        JSONBundle("Economy", m_place).LoadBundle(shop);
        // Both are gathered over all offers: names of instances must be unique in the whole shop,
        // and the rules further down look for tags from any offer.
        std::set<std::string> instances, tags;
        int deals = 0;
        for (const ShopOfferDefinition& offer : shop.offers) {
            // Adds one for each offer that is a daily deal, however many instances it has.
            deals += offer.DailyDeal;
            CheckText(offer.ClientInfo.Name);
            CheckPrice(offer.OfferID, offer.Cost);
            for (const ShopOfferItem& item : offer.Items)
                if (!IsForSale(item))
                    Report(fmt::format("{} can't give {} \"{}\"", offer.OfferID, item.Type, item.ID));
            for (const ShopOfferDefinition::Instance& instance : offer.Instances) {
                CheckPrice(instance.OfferInstanceID, instance.Cost);
                tags.insert(instance.Tags.begin(), instance.Tags.end());
                if (!instances.insert(instance.OfferInstanceID).second)
                    Report("two offers are called " + instance.OfferInstanceID);
                // The weight matters for daily deals only, so other offers may leave it at zero.
                if (offer.DailyDeal && instance.Weight <= 0)
                    Report(instance.OfferInstanceID + " never comes");
            }
        }
        // Comes after the loop over the offers, because it needs the final number of deals and the
        // complete tags. With 5 deals, a rule that wants 6 is reported.
        for (const ShopScheduleRule& rule : shop.schedule.Rules) {
            if (rule.ShopModifiers.NumDailyDeals > deals)
                Report("there are fewer deals than a day wants");
            // Slots count from zero: with 3 deals a day, 0 to 2 are valid.
            for (const int32_t slot : rule.Slots)
                if (slot < 0 || slot >= rule.ShopModifiers.NumDailyDeals)
                    Report(fmt::format("a day has no deal number {}", slot));
            // One known tag is enough for a restriction. An empty list of tags has none and is
            // reported, as is a minimum above the maximum.
            for (const ShopScheduleRule::TagRestriction& wanted : rule.Tags)
                if (wanted.Min > wanted.Max ||
                    std::ranges::none_of(wanted.Tags, [&](const auto& tag) { return tags.contains(tag); }))
                    Report("a rule wants deals that don't exist");
        }
    }

    const CatalogueData m_catalogue = CatalogueManager::LoadAllItems();
    GachaBoxes m_boxes;
    // The file being checked, relative to Economy.
    std::string m_place;
    std::set<std::string> m_weeks;
    std::set<std::string> m_challenges;
};

} // namespace

void CheckPresents() {
    PresentsCheck();
}
