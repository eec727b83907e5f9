/*
 * Keeps the player's place in two calendars, the regular weeks and the festivals, and loads the
 * week that this place points to. The TryGet methods go on with the week whose id is in the
 * profile, or pick and save a new one, and leave it in a cache. SaveProgress relies on that cache,
 * so it has to follow a successful TryGet for the same calendar. Both calendars share PastWeekIDs,
 * where the week finished last stands last.
 */
#include "rewards/daily/DailyRewardsDataHandler.h"

#include "fashion/CatalogueHandler.h"
#include "framework/JSONBundle.h"
#include "framework/TimeUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>

namespace game {

using std::chrono::days;
using std::chrono::floor;

namespace {

// FindFile returns an empty name for an id that has left the list, so such a week reads like a
// missing file.
template <class Week>
std::optional<Week> ReadWeek(const std::string& fileName) {
    Week week;
    if (fileName.empty() || !JSONBundle("Economy", "dailyRewards/" + fileName).LoadBundle(week))
        return {};
    return week;
}

template <class Location>
std::string FindFile(const std::vector<Location>& locations, std::string_view weekId) {
    const auto found = std::ranges::find(locations, weekId, &RewardsFileLocation::WeekId);
    return found == locations.end() ? std::string() : found->FileName;
}

std::vector<SeasonalRewardsFileLocation> ReadSeasonalLocations() {
    SeasonalRewardsLocation location;
    JSONBundle("Economy", "dailyRewards/allSeasonalRewards.json").LoadBundle(location);
    return std::move(location.m_seasonalWeeklyRewardIds);
}

// The midnight at which that day begins.
std::chrono::year_month_day ToDate(const CustomDate& date) {
    return std::chrono::year(date.Year) / date.Month / date.Day;
}

// Keeps an id once and the latest week last, as PickRewardsForWeek expects. The id must not be a
// reference into the same list, since erase would disturb it before it is appended.
void MoveToEnd(std::vector<std::string>& ids, const std::string& id) {
    std::erase(ids, id);
    ids.push_back(id);
}

} // namespace

DailyRewardsProgress* DailyRewardsDataHandler::FindProgress() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? &profile->DailyRewardProgress : nullptr;
}
DailyRewardsDataHandler::Progress& DailyRewardsDataHandler::GetRewardsData(bool isSeasonal) {
    DailyRewardsProgress& progress = *FindProgress();
    return isSeasonal ? progress.SeasonalRewardsData : progress.DailyRewardsData;
}
const RewardsForWeek* DailyRewardsDataHandler::GetCachedRewardsForWeek(bool isSeasonal) const {
    if (isSeasonal)
        return GetSeasonalWeek();
    return m_cachedDailyForWeek ? &*m_cachedDailyForWeek : nullptr;
}

bool DailyRewardsDataHandler::IsDayDue(Progress& progress) {
    if (progress.LastOpenTime == 0) {
        // Zero means that no day was counted yet. The first present thus comes on the day after
        // the first look, not at once.
        progress.LastOpenTime = TimeUtil::GetUnixTimestampNow();
        return false;
    }
    return TimeUtil::IsNewDay(progress.LastOpenTime);
}

// Tries again while the list is empty. Once filled it isn't changed, so the pointers that
// PickRewardsForWeek returns into it stay valid.
const std::vector<RewardsFileLocation>& DailyRewardsDataHandler::GetAllDailyRewardsLocations() {
    DailyRewardsLocation location;
    if (m_locations.empty() && JSONBundle("Economy", "dailyRewards/allDailyRewards.json").LoadBundle(location))
        m_locations = std::move(location.m_weeklyRewardIds);
    return m_locations;
}

// Walks from the week finished longest ago to the latest. With weeks A, B, C, D and past A, B: A's
// follower B is past, B's follower C isn't, so C is next. With the past C, D, A, B no follower is
// free and C comes again. Without a known past week the first one is taken.
const RewardsFileLocation* DailyRewardsDataHandler::PickRewardsForWeek(const std::vector<std::string>& pastWeekIDs) {
    const std::vector<RewardsFileLocation>& weeks = GetAllDailyRewardsLocations();
    if (weeks.empty())
        return nullptr;
    const RewardsFileLocation* oldest = nullptr;
    for (const std::string& past : pastWeekIDs) {
        const auto found = std::ranges::find(weeks, past, &RewardsFileLocation::WeekId);
        if (found == weeks.end())
            continue;
        if (!oldest)
            oldest = &*found;
        const RewardsFileLocation& next = weeks[size_t(found - weeks.begin() + 1) % weeks.size()];
        if (std::ranges::find(pastWeekIDs, next.WeekId) == pastWeekIDs.end())
            return &next;
    }
    return oldest ? oldest : &weeks.front();
}

// WeekOffset and LastOpenTime stay as they are: weeks go on being counted, and a new week doesn't
// make a day due.
void DailyRewardsDataHandler::SaveNewWeek(Progress& progress, const std::string& weekId) {
    progress.CurrentWeekOpenedRewards = {};
    progress.WeekId = weekId;
    progress.DayOffset = 0;
    PlayerManager::SavePlayerProfile();
}

bool DailyRewardsDataHandler::TryGetRewardsForWeek() {
    const std::string& weekId = GetRewardsData(false).WeekId;
    if (!weekId.empty()) {
        if (auto week = ReadWeek<RewardsForWeek>(FindFile(GetAllDailyRewardsLocations(), weekId))) {
            m_cachedDailyForWeek = std::move(week);
            return true;
        }
    }
    return StartRewardsForWeek();
}

bool DailyRewardsDataHandler::StartRewardsForWeek() {
    const RewardsFileLocation* const next = PickRewardsForWeek(FindProgress()->PastWeekIDs);
    auto week = next ? ReadWeek<RewardsForWeek>(next->FileName) : std::nullopt;
    if (!week)
        return false;
    // Cache and profile change after the file was read, so a failure leaves the player's place as
    // it was.
    m_cachedDailyForWeek = std::move(week);
    SaveNewWeek(GetRewardsData(false), next->WeekId);
    return true;
}

bool DailyRewardsDataHandler::TryGetRewardsForSeasonalWeek() {
    const std::string weekId = GetRewardsData(true).WeekId;
    // The dates aren't asked here: a festival week once begun goes on past its EndDate. An advent
    // whose days have run out falls through to the search for another festival.
    if (!weekId.empty()) {
        if (auto week = ReadWeek<SeasonalRewardsForWeek>(FindFile(ReadSeasonalLocations(), weekId))) {
            m_cachedSeasonalForWeek = std::move(week);
            if (UpdateOutOfAdvent(*m_cachedSeasonalForWeek))
                return true;
        }
    }
    return StartRewardsForSeasonalWeek();
}

bool DailyRewardsDataHandler::StartRewardsForSeasonalWeek() {
    const std::chrono::year_month_day today(floor<days>(TimeUtil::LocalTime()));
    const std::vector<std::string>& past = FindProgress()->PastWeekIDs;
    for (const SeasonalRewardsFileLocation& location : ReadSeasonalLocations()) {
        // StartDate counts and EndDate doesn't: with the 1st and the 25th, the last day to begin
        // is the 24th.
        if (std::ranges::find(past, location.WeekId) != past.end() || today < ToDate(location.StartDate) ||
            today >= ToDate(location.EndDate))
            continue;
        auto week = ReadWeek<SeasonalRewardsForWeek>(location.FileName);
        if (!week)
            continue;
        m_cachedSeasonalForWeek = std::move(week);
        // Has to come before UpdateOutOfAdvent, because it sets DayOffset to 0 and that call then
        // moves it on to today.
        SaveNewWeek(GetRewardsData(true), location.WeekId);
        if (UpdateOutOfAdvent(*m_cachedSeasonalForWeek))
            return true;
    }
    return false;
}

// Days that the player missed are gone. False once all are.
bool DailyRewardsDataHandler::UpdateOutOfAdvent(const SeasonalRewardsForWeek& week) {
    if (!week.IsAdvent)
        return true;
    const auto start = std::chrono::local_days(ToDate(week.StartDate));
    // Whole days since local midnight of the first day: with a start on the 1st, the 4th at 10:00
    // gives 3, the index of the fourth present.
    const int64_t passed = std::chrono::duration_cast<days>(TimeUtil::LocalTime() - start).count();
    Progress& progress = GetRewardsData(true);
    if (passed >= int64_t(week.DailyRewards.size())) {
        progress.WeekId.clear();
        ++progress.WeekOffset;
        progress.DayOffset = 0;
        PlayerManager::SavePlayerProfile();
        return false;
    }
    // Moves forward and not back: a player who has taken today's present is already at passed + 1.
    if (progress.DayOffset < passed) {
        progress.DayOffset = int32_t(passed);
        PlayerManager::SavePlayerProfile();
    }
    return true;
}

void DailyRewardsDataHandler::SaveProgress(bool isSeasonal, int64_t shownTime) {
    const RewardsForWeek* const week = GetCachedRewardsForWeek(isSeasonal);
    DailyRewardsProgress* const all = FindProgress();
    if (!week || !all)
        return;
    Progress& progress = GetRewardsData(isSeasonal);
    // Noted before DayOffset goes up, as it is the day just taken. An advent needs the list
    // because days may be skipped.
    if (isSeasonal && m_cachedSeasonalForWeek->IsAdvent)
        all->SeasonalRewardsData.DaysClaimedGifts.push_back(progress.DayOffset);
    ++progress.DayOffset;
    progress.LastOpenTime = shownTime;
    // After the last of 7 days DayOffset goes from 6 to 7. The id joins the past before it is
    // cleared, and the empty id makes the next TryGet look for a new week.
    if (progress.DayOffset >= int32_t(week->DailyRewards.size())) {
        MoveToEnd(all->PastWeekIDs, progress.WeekId);
        progress.WeekId.clear();
        ++progress.WeekOffset;
        progress.DayOffset = 0;
    }
    PlayerManager::SavePlayerProfile();
}

// The player's week and those after it, each once.
std::vector<const RewardsFileLocation*> DailyRewardsDataHandler::FutureRewardWeekOrder() {
    const std::vector<RewardsFileLocation>& weeks = GetAllDailyRewardsLocations();
    std::vector<std::string> past = FindProgress()->PastWeekIDs;
    std::vector<const RewardsFileLocation*> order;
    if (weeks.empty())
        return order;
    const auto current = std::ranges::find(weeks, GetRewardsData(false).WeekId, &RewardsFileLocation::WeekId);
    const RewardsFileLocation* week = current == weeks.end() ? PickRewardsForWeek(past) : &*current;
    // Plays the choice forward on a copy of the past, so the profile stays untouched. With weeks
    // A, B, C, past A and current B the order becomes B, C, A; then B is picked again, which ends
    // the loop.
    while (std::ranges::find(order, week) == order.end()) {
        order.push_back(week);
        MoveToEnd(past, week->WeekId);
        week = PickRewardsForWeek(past);
    }
    return order;
}

std::set<std::string, std::less<>> DailyRewardsDataHandler::DetermineFutureRewards() {
    std::set<std::string, std::less<>> items;
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (!profile || !catalogue)
        return items;
    std::set<ItemType> kinds;
    for (const RewardsFileLocation* const location : FutureRewardWeekOrder()) {
        const auto week = ReadWeek<RewardsForWeek>(location->FileName);
        for (const DailyRewards& day : week ? week->DailyRewards : std::vector<DailyRewards>())
            for (const SingleDailyReward& reward : day.Rewards) {
                const CatalogueItem* const item = reward.Type == DailyRewardType::WardrobeItem
                                                      ? catalogue->GetCatalogueManager().m_catalogueData.Find(reward.Attrib)
                                                      : nullptr;
                // Ownership is asked before the kind is marked, so a thing that the player has
                // doesn't use up its kind.
                if (item && !profile->CheckIfOwnItem(reward.Attrib) && kinds.insert(item->m_itemType).second)
                    items.insert(reward.Attrib);
            }
    }
    return items;
}

} // namespace game
