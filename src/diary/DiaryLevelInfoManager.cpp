/*
 * Turns the star tasks of a day into numbered levels and hands them to the string of pearls.
 * UpdatePearls chooses between the latest day and one the player looks at, GetLevelsForDay builds
 * or reuses the levels, and SetupPearls passes them on. SelectDay and ResetToNextLevel move
 * between the two kinds of day. That choice is static, so it outlives the component and holds for
 * the next one.
 */
#include "diary/DiaryLevelInfoManager.h"

#include "diary/DiaryLevelPearls.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "framework/GeneralHelpers.h"
#include "match3/levels/RecipePoolDatabase.h"
#include "player/Inventory.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <ranges>

namespace game {

namespace {

// Hides a tracker that is not initialised yet, so callers have just one null to test.
DiaryProgressTracker* GetProgress() {
    DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    return progress && progress->Initialised() ? progress : nullptr;
}

// Counts as MakeLevels does: costs of 2, 0 and 3 stars make 5 levels, and a negative cost adds
// none.
int CountLevels(const DiaryDayConfig& day) {
    int levels = 0;
    for (const DiaryTaskConfig& task : day.Tasks)
        levels += IsStarTask(task) ? std::max(task.Cost, 0) : 0;
    return levels;
}

// Levels beyond the end of the pool start over: with 10 recipes, level 23 takes recipe 3. The
// level must not be negative. The result points into the pool, which the caller has to keep alive.
const RecipePool::Recipe* FindRecipe(const RecipePool* pool, int level) {
    return pool && !pool->m_recipes.empty() ? &pool->m_recipes[size_t(level) % pool->m_recipes.size()] : nullptr;
}

// Each level knows from which one on boosters can be taken along.
void FindNextBoosters(std::vector<DiaryLevelInfo>& levels) {
    // Walks from the last level to the first, carrying the nearest number with boosters. With
    // levels 5 to 7 and boosters at 6, level 7 gets 8, the number after the day, and levels 6 and
    // 5 both get 6.
    int next = levels.empty() ? 0 : levels.back().DisplayedLevelNumber + 1;
    for (DiaryLevelInfo& level : levels | std::views::reverse) {
        if (level.PreMatchBoosterAvailability == PreMatchBoosterAvailability::Available)
            next = level.DisplayedLevelNumber;
        level.NextPreMatchBoosterLevel = next;
    }
}

// What a task brings comes with the last of its levels.
std::vector<DiaryLevelInfo> MakeLevels(const DiaryDayConfig& config) {
    const DiaryDayID day = config.GetDiaryDayID();
    const auto pool = DiaryLevelInfoManager::GetStoryPool(day.ChapterID);
    std::vector<DiaryLevelInfo> levels;
    // The position counts from 0 and the displayed number from 1: after 4 levels by the first
    // count and 12 by the second, the next level has position 4 and number 13.
    int position = DiaryManager::UnlockInfo()->NumLevelsInPreviousDays(day, true);
    int number = DiaryManager::UnlockInfo()->NumLevelsInPreviousDays(day, false);
    for (const DiaryTaskConfig& task : config.Tasks) {
        // Skipping tasks without levels also ensures that the last level below belongs to this
        // very task.
        if (!IsStarTask(task) || task.Cost <= 0)
            continue;
        for (int i = 0; i < task.Cost; ++i) {
            DiaryLevelInfo& level = levels.emplace_back();
            level.ChapterAndDay = day;
            level.LevelInChapter = position++;
            level.DisplayedLevelNumber = ++number;
            // Without a recipe the level keeps its numbers, but has no id for scoring from here.
            if (const RecipePool::Recipe* const recipe = FindRecipe(pool.get(), level.LevelInChapter)) {
                level.LevelIDForScoring = recipe->m_levelIDForScoring;
                level.PreMatchBoosterAvailability = recipe->m_preMatchBoosterAvailability;
            }
        }
        levels.back().Rewards = task.Rewards;
    }
    FindNextBoosters(levels);
    return levels;
}

} // namespace

void DiaryLevelInfoManager::Describe(engine::Describer<DiaryLevelInfoManager>& type) {
    type.Base<Component>().Field<&DiaryLevelInfoManager::m_pearls>("m_pearls");
}

void DiaryLevelInfoManager::WhenCreated() {
    ms_instance = this;
}

void DiaryLevelInfoManager::WhenStarted() {
    InstantMessageSystem::AddListener(DiaryProgressTracker::TODAY_UPDATED,
                                      engine::Bind<&DiaryLevelInfoManager::UpdatePearls>(this));
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, engine::Bind<&DiaryLevelInfoManager::UpdatePearls>(this));
    UpdatePearls();
}

void DiaryLevelInfoManager::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(DiaryProgressTracker::TODAY_UPDATED,
                                         engine::Bind<&DiaryLevelInfoManager::UpdatePearls>(this));
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, engine::Bind<&DiaryLevelInfoManager::UpdatePearls>(this));
}

// No database or no name for the chapter ends in a null pool, which FindRecipe accepts.
std::shared_ptr<const RecipePool> DiaryLevelInfoManager::GetStoryPool(const std::string& chapterId) {
    const engine::Asset<RecipePoolDatabase> database("RecipePoolDatabase");
    const std::string name =
        database ? database->GetChapterPoolName(chapterId, RecipePoolDatabaseChapterPoolType::Story) : std::string();
    return name.empty() ? nullptr : RecipePoolCache::LoadFromPoolName(name);
}

std::shared_ptr<const DiaryLevelInfo> DiaryLevelInfoManager::GetLevelInfo(int displayedLevelNumber) const {
    for (const auto& level : m_levels)
        if (level->DisplayedLevelNumber == displayedLevelNumber)
            return level;
    return nullptr;
}

void DiaryLevelInfoManager::GetLevelsForDay(const DiaryDayID& day) {
    // The day is noted before the cache is tested, since SetupPearls reads it in either case.
    ms_displayedDay = day;
    const bool endOfDiary = DiaryManager::ProgressTracker()->EndOfDiary();
    // An empty list never counts as cached. So after a missing config, which empties the list but
    // leaves the old key, the next call builds again.
    if (day == m_cachedDay && endOfDiary == m_cachedEndOfDiary && !m_levels.empty())
        return;
    m_levels.clear();
    const auto config = DiaryManager::ProgressTracker()->GetDiaryDayConfig(day);
    if (!config)
        return;
    m_cachedDay = day;
    m_cachedEndOfDiary = endOfDiary;
    for (DiaryLevelInfo& level : MakeLevels(*config))
        m_levels.push_back(std::make_shared<const DiaryLevelInfo>(std::move(level)));
}

bool DiaryLevelInfoManager::UpdatePearls() {
    const DiaryProgressTracker* const progress = GetProgress();
    if (!progress)
        return false;
    GetLevelsForDay(ms_previousDay ? ms_displayedDay : progress->LatestDayID());
    // The focus goes to the level after the completed ones, but not past the day: with 12
    // completed and 12 the last number, it stays at 12. The test for an empty list protects
    // back().
    if (!ms_previousDay && !m_freezePearls && !m_levels.empty()) // after the last of all there is no next one
        DiaryLevelPearls::ms_focusedLevelNumber =
            std::min(progress->CompletedLevels() + 1, m_levels.back()->DisplayedLevelNumber);
    SetupPearls();
    return false;
}

void DiaryLevelInfoManager::SetupPearls() {
    // While frozen, the levels here may already be new. Letting go of the freeze only clears the
    // flag; the pearls follow with the next update.
    if (!m_freezePearls && m_pearls)
        m_pearls->Setup(m_levels, ms_displayedDay, m_pearlHighlight);
}

void DiaryLevelInfoManager::SelectDay(const DiaryDayID& day) {
    const DiaryProgressTracker* const progress = GetProgress();
    if (!progress)
        return;
    // Choosing the latest day itself ends the look at another day, so later updates follow the
    // player's progress again.
    ms_previousDay = day != progress->LatestDayID();
    GetLevelsForDay(day);
    // Numbers of levels start at 1, so 0 stands for none of them.
    if (!m_freezePearls)
        DiaryLevelPearls::ms_focusedLevelNumber = 0;
    SetupPearls();
}

void DiaryLevelInfoManager::ResetToNextLevel() {
    // Cleared first, because UpdatePearls picks the day by this flag.
    ms_previousDay = false;
    UpdatePearls();
}

DiaryLevelPearls* DiaryLevelInfoManager::Pearls() const {
    return m_pearls.Get();
}

void DiaryLevelInfoManager::EnableDiaryPearls(bool enable) {
    GeneralHelpers::EnableObject(m_pearls.Get(), enable);
}

int DiaryLevelInfoManager::GetNumberOfStarsInChapter(const std::string& chapterId) {
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const DiaryDayID day{chapterId, 1};
    const auto config = progress ? progress->GetDiaryDayConfig(day) : nullptr;
    const auto pool = GetStoryPool(chapterId);
    if (!config || !pool || !profile)
        return 0;
    // The same start and the same wrapping as in MakeLevels, so the scores looked up belong to the
    // levels that were played. Levels without a score add nothing.
    const int first = DiaryManager::UnlockInfo()->NumLevelsInPreviousDays(day, true);
    int stars = 0;
    for (int i = 0; i < CountLevels(*config); ++i)
        if (const RecipePool::Recipe* const recipe = FindRecipe(pool.get(), first + i))
            if (const auto* const score = profile->LevelScores.GetScore(recipe->m_levelIDForScoring))
                stars += score->Stars;
    return stars;
}

} // namespace game
