/*
 * Checks the diary's settings against everything they refer to: texts, pictures, catalogue items,
 * scenery, dance steps and the list in chapters.json. CheckDiary goes through the chapters in
 * order; CheckChapter looks at what belongs to a chapter as a whole, and a DayCheck does all its
 * work for one day in its constructor. The number of levels before a day is carried from day to
 * day and across chapters, so the order of the list matters. Problems are logged and the check
 * goes on.
 */
#include "DiaryCheck.h"

#include "dance/DanceStepManager.h"
#include "dance/TimeOfDay.h"
#include "dance/UpgradableScenerySet.h"
#include "diary/DiaryChapterList.h"
#include "diary/DiaryChapterManager.h"
#include "diary/DiaryDayConfig.h"
#include "diary/DiaryLevelInfoManager.h"
#include "engine/core/Log.h"
#include "engine/data/Template.h"
#include "engine/data/Translations.h"
#include "engine/display/Sprite.h"
#include "fashion/CatalogueManager.h"
#include "framework/JSONBundle.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"

#include <algorithm>
#include <fmt/format.h>
#include <set>

using namespace game;

namespace {

// One day, with what it may speak of.
class DayCheck {
public:
    // levelsBefore counts the levels of all days listed earlier, those of former chapters
    // included. The listed day and the catalogue are held by reference and must outlive this
    // object.
    DayCheck(const DiaryChapterListChapter& chapter, const DiaryChapterListDay& listed, int levelsBefore,
             const CatalogueData& catalogue) :
        m_place(fmt::format("diary/{}/day_{}.json", chapter.ChapterID, listed.Day)),
        m_listed(listed), m_firstLevel(levelsBefore + 1), m_catalogue(catalogue), m_environment(chapter.EnvironmentScene) {
        const auto file = GetBundleFilePath("Economy", m_place);
        // The file must also name the chapter and day under which it is filed. If it doesn't, the
        // rest is skipped, as it would only report errors that follow from this one.
        if (!file || !m_day.LoadFromJSON(*file) || m_day.GetDiaryDayID() != DiaryDayID{chapter.ChapterID, listed.Day})
            Report("it is missing, or no such day");
        else
            CheckAll();
    }

private:
    void CheckAll() {
        CheckPage(m_day.DiaryEntry, m_day.Photo);
        if (!m_day.EndOfDayDiaryEntry.empty())
            CheckPage(m_day.EndOfDayDiaryEntry, m_day.EndOfDayPhoto);
        CheckText(m_day.TransitionTitle);
        CheckText(m_day.TransitionSubtitle);
        for (const DiaryTaskConfig& task : m_day.Tasks)
            CheckTask(task);
        // Last, because it compares the list with the levels and dance steps that CheckTask has
        // gathered.
        CheckList();
    }

    void Report(std::string_view problem) const { engine::LogError(fmt::format("Economy/{}: {}", m_place, problem)); }
    void CheckText(const std::string& term) const {
        if (!engine::Translations::Has(term))
            Report("there is no text " + term);
    }

    void CheckPage(const std::string& entry, const std::string& photo) const {
        CheckText(entry + "_P1");
        CheckText(entry + "_CAPTION");
        if (!engine::Asset<engine::Sprite>(photo))
            Report("there is no picture " + photo);
    }

    void CheckTask(const DiaryTaskConfig& task) {
        // Looking up the UID must lead back to this very task. Where two share a UID, the lookup
        // finds one of them and the other is reported.
        if (task.UID.empty() || m_day.GetTask(task.UID) != &task)
            Report("two tasks are called \"" + task.UID + '"');
        if (!IsStarTask(task) || task.Cost <= 0)
            Report(task.UID + " can't be paid with stars");
        if (!FindEnum<TimeOfDay>(task.TimeOfDay))
            Report(task.UID + " is at no time of day");
        // One star stands for one level, so the costs add up to the length of the day: tasks of 2
        // and 3 stars make 5 levels.
        m_levels += task.Cost;
        for (const DiaryNarrativeLine& line : task.Narrative.m_lines)
            CheckText(line.m_text);
        for (const DiaryReward& reward : task.Rewards)
            if (!CanBeGiven(reward))
                Report(fmt::format("{} can't give {} \"{}\"", task.UID, reward.Type, reward.ItemID));
        // Several pieces of scenery in one task are alternatives that the player picks from, so
        // each needs a picture. A single one needs none.
        const bool isChoice = std::ranges::count(task.Rewards, "Scenery", &DiaryReward::Type) > 1;
        for (const DiaryReward& reward : task.Rewards)
            if (const UpgradableSceneryItem* const scenery = isChoice ? FindScenery(reward) : nullptr)
                if (!scenery->m_thumbnail)
                    Report(task.UID + " offers " + reward.ItemID + ", which has no picture");
    }

    // None where the chapter is told, or no scenery.
    const UpgradableSceneryItem* FindScenery(const DiaryReward& reward) const {
        // The id has two parts, the task of a scenery set and the item in it, as in task/item. Any
        // other number of parts finds nothing.
        const std::vector<std::string_view> parts = Split(reward.ItemID, '/');
        const engine::SceneObject* const place = m_environment ? m_environment->GetOriginal() : nullptr;
        if (!place || parts.size() != 2)
            return nullptr;
        for (const UpgradableScenerySet* const set : place->GetComponentsInChildren<UpgradableScenerySet>(true))
            if (set->TaskId() == parts[0])
                return set->GetItem(parts[1]);
        return nullptr;
    }

    // An unknown type becomes Noof and ends in the default, so a misspelt type is reported like a
    // reward that doesn't exist.
    bool CanBeGiven(const DiaryReward& reward) {
        switch (FindEnum<EDiaryRewardType>(reward.Type).value_or(EDiaryRewardType::Noof)) {
        case EDiaryRewardType::CUnlock:
            return m_catalogue.Find(reward.ItemID);
        case EDiaryRewardType::Cosmetic:
            return m_catalogue.Find(reward.ItemID) && reward.Quantity == 1;
        case EDiaryRewardType::Scenery:
            return FindScenery(reward);
        case EDiaryRewardType::Dance:
            // Noted even if the step has no definition: CheckTask reports that, and CheckList
            // doesn't complain about the same step again.
            m_danceSteps.insert(reward.ItemID);
            return DanceStepManager::Instance().GetDefinition(reward.ItemID);
        case EDiaryRewardType::Currency:
            return (reward.ItemID == "Coins" || reward.ItemID == "Diamonds") && reward.Quantity > 0;
        default:
            return false;
        }
    }

    // What chapters.json says of the day beforehand.
    void CheckList() const {
        if (m_listed.Levels != m_levels)
            Report(fmt::format("its tasks cost {} stars, chapters.json lists {} levels", m_levels, m_listed.Levels));
        // Equal names are not enough, since both files could have the same misspelling.
        if (m_listed.DanceType != m_day.DanceType || !FindEnum<DanceType>(m_day.DanceType))
            Report("chapters.json lists another dance");
        for (const DiaryLevelUnlock& unlock : m_listed.LevelUnlocks)
            if (!m_catalogue.Find(unlock.Item) || !IsLevelOfDay(unlock))
                Report("chapters.json unlocks " + unlock.Item + " here");
        for (const DiaryLevelUnlock& step : m_listed.LevelDanceSteps)
            if (!m_danceSteps.contains(step.Item) || !IsLevelOfDay(step))
                Report("chapters.json lists the step " + step.Item + ", which no task gives");
    }
    // The first level belongs to the day, the one after the last doesn't: with 12 levels before
    // and 5 stars to pay, 13 to 17 fit. A day without levels accepts none.
    bool IsLevelOfDay(const DiaryLevelUnlock& unlock) const {
        return unlock.Level >= m_firstLevel && unlock.Level < m_firstLevel + m_levels;
    }

    std::string m_place;
    const DiaryChapterListDay& m_listed;
    int m_firstLevel;
    const CatalogueData& m_catalogue;
    engine::Asset<engine::Template> m_environment;
    DiaryDayConfig m_day;
    int m_levels = 0;
    std::set<std::string> m_danceSteps;
};

void CheckChapter(const std::string& id) {
    const std::string place = "Economy/diary/" + id + "/chapter.json: ";
    DiaryChapterManager chapter;
    chapter.LoadChapterConfig(id);
    // Everything below reads the configuration, so there is nothing more to check without it.
    if (!chapter.Config())
        return engine::LogError(place + "it is missing");
    for (const DiaryNarrativeScript& script : chapter.Config()->m_randomBanter)
        for (const DiaryNarrativeLine& line : script.m_lines)
            if (!engine::Translations::Has(line.m_text))
                engine::LogError(place + "there is no text " + line.m_text);
    for (const DiaryPolaroid& photo : chapter.Config()->m_loadscreenPolaroids)
        if (!engine::Translations::Has(photo.Text) || !engine::Asset<engine::Sprite>(photo.Image))
            engine::LogError(place + "the photo " + photo.Image + " lacks its text or its picture");
    if (!DiaryLevelInfoManager::GetStoryPool(id))
        engine::LogError(place + "the chapter has no levels");
}

} // namespace

void CheckDiary() {
    const CatalogueData catalogue = CatalogueManager::LoadAllItems();
    DiaryChapterList list;
    if (!JSONBundle("Economy", "diary/chapters.json").LoadBundle(list))
        engine::LogError("Economy/diary/chapters.json: it is missing");
    int levels = 0;
    for (const DiaryChapterListChapter& chapter : list.Chapters) {
        CheckChapter(chapter.ChapterID);
        for (const DiaryChapterListDay& day : chapter.Days) {
            // The object is dropped at once; its constructor has done the checking.
            DayCheck(chapter, day, levels, catalogue);
            // The listed number counts, not the sum of the task costs. A day whose tasks disagree
            // with the list is reported itself, but doesn't shift the levels of the days after it.
            levels += day.Levels;
        }
    }
}
