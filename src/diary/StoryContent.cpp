/*
 * Turns the days reached so far into a list of posts and works out the likes of each. SetupStories
 * goes from the latest day back to the first and gives each day that has a configuration to a
 * StoryDisplay, which writes the date, likes, text and photo. It runs whenever the list is enabled
 * and, while it is active, when a day is updated or fame changes. The displays are kept in
 * m_storyDisplays and filled anew each time, so new ones are made only when the list grows.
 */
#include "diary/StoryContent.h"

#include "diary/DiaryFeatures.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/data/Translations.h"
#include "fashion/CatalogueHandler.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "framework/TimeUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/DateToText.h"
#include "ui/I2Tags.h"

#include <algorithm>

namespace game {

namespace {

constexpr float kPopularity[] = {2.3f, 2.9f, 3.1f, 3.7f, 4.1f, 4.3f}; // by day; it stays at the last

// "July 4th, 2024" in English; other languages have an order of their own.
std::string GetDateText(const std::string& displayDate) {
    const auto date = TimeUtil::FromShortDateString(displayDate);
    // A date that can't be read gives an empty text in any language.
    if (!date || !engine::Translations::GetLanguage().code.starts_with("en"))
        return date ? DateToText::GetLongDate(*date) : std::string();
    const int day = int(unsigned(date->day()));
    return DateToText::GetMonth(*date) + " " + std::to_string(day) + GetDaySuffix(day) + ", " + std::to_string(int(date->year()));
}

} // namespace

void StoryDisplay::Describe(engine::Describer<StoryDisplay>& type) {
    type.Base<Component>()
        .Field<&StoryDisplay::m_dateText>("m_dateText")
        .Field<&StoryDisplay::m_photo>("m_photo")
        .Field<&StoryDisplay::m_likesText>("m_likesText")
        .Field<&StoryDisplay::m_descriptionText>("m_descriptionText");
}

// Adds up what the player has done, adds 0.7 for each owned item, and multiplies by the day's
// popularity and a constant. With 10 items, 3 days played and nothing else, the sum is 7 + 3 = 10:
// position 0 gives 10 * 2.3 * 3.14159, cut to 72, and position 5 or later gives 135. Without a
// profile there are no likes.
int64_t StoryDisplay::CountLikes(int position) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return 0;
    const ChallengesData& play = profile->ChallengesData;
    const float fame = float(play.TotalScoreInTournaments) * 0.02f +
                       float(2 * (play.TournamentFinishedTop3 + play.TournamentsWon)) +
                       float(play.TournamentHighestWinStreak) * 4 + float(play.TournamentFinishedTop3HighestStreak) * 3 +
                       float(play.DaysPlayed) + float(play.DaysPlayedInRow) * 1.3f + float(play.DailyChallengesCompleted) +
                       float(play.TotalScoreInLevels) * 0.001f;
    const int owned = DiaryFeatures::Get().GetNumberOfAllOwnedItems();
    // The clamp keeps the index inside the table: the sixth day and those after it share 4.3.
    const float popularity = kPopularity[std::clamp(position, 0, int(std::size(kPopularity)) - 1)];
    return int64_t((owned * 0.7 + double(fame)) * double(popularity) * 3.1415927410125732);
}

void StoryDisplay::Setup(const DiaryDayConfig& day, const std::string& displayDate, int position) {
    if (m_dateText)
        m_dateText->SetText(GetDateText(displayDate));
    if (m_likesText) {
        I2Tags::Of(*m_likesText).SetVariable("COUNT", GeneralHelpers::FormatNumber(CountLikes(position)));
        m_likesText->SetText("<LIKES_TEXT>");
    }
    if (m_descriptionText)
        m_descriptionText->SetText("<" + day.DiaryEntry + ">");
    if (const CatalogueHandler* const catalogue = CatalogueHandler::Instance(); catalogue && m_photo)
        m_photo->SetSprite(catalogue->GetCatalogueManager().m_thumbnailManager.GetThumbnail(day.Photo));
}

void StoryContent::Describe(engine::Describer<StoryContent>& type) {
    type.Base<Component>()
        .Field<&StoryContent::m_danceStoryDisplayRef>("m_danceStoryDisplayRef")
        .Field<&StoryContent::m_container>("m_container")
        .Field<&StoryContent::m_scrollRect>("m_scrollRect");
}

void StoryContent::WhenStarted() {
    // Listening lasts from start to destruction, not just while enabled. Calls that come while the
    // list is inactive are dropped in OnDayUpdated, which loses nothing because enabling builds
    // the list again.
    InstantMessageSystem::AddListener(DiaryProgressTracker::DAY_UPDATED, engine::Bind<&StoryContent::OnDayUpdated>(this));
    DiaryFeatures::FameChanged.Add(engine::Bind<&StoryContent::OnFameChanged>(this));
}

void StoryContent::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(DiaryProgressTracker::DAY_UPDATED, engine::Bind<&StoryContent::OnDayUpdated>(this));
    DiaryFeatures::FameChanged.Remove(engine::Bind<&StoryContent::OnFameChanged>(this));
}

bool StoryContent::OnDayUpdated() {
    if (IsActiveAndEnabled())
        SetupStories();
    return false;
}

void StoryContent::SetupStories() {
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    if (!progress || !progress->Initialised() || !m_danceStoryDisplayRef || !m_container)
        return;
    const std::vector<DiaryDayID>& days = DiaryManager::UnlockInfo()->GetDayList();
    const auto latest = std::ranges::find(days, progress->LatestDayID());
    size_t count = 0;
    // A latest day that is not in the list gives -1, and the loop does not run. Otherwise, the
    // latest at index 3 gives the positions 3, 2, 1, 0.
    for (int position = latest == days.end() ? -1 : int(latest - days.begin()); position >= 0; --position) {
        const DiaryDayID& id = days[size_t(position)];
        const auto day = progress->GetDiaryDayConfig(id);
        // A skipped day does not move count, so the displays stay without gaps: if position 2 has
        // no configuration, the first three displays get 3, 1 and 0.
        if (!day)
            continue;
        // count goes up by one per post and so never passes the size; one new display is enough
        // here.
        if (count == m_storyDisplays.size())
            m_storyDisplays.push_back(&m_danceStoryDisplayRef->InstantiateAs<StoryDisplay>(m_container.Get()));
        m_storyDisplays[count]->Setup(*day, progress->GetDisplayDate(id), position);
        m_storyDisplays[count++]->GetObject().SetActive(true);
    }
    if (m_scrollRect)
        m_scrollRect->SetVerticalPosition(1);
}

} // namespace game
