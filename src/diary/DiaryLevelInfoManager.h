// The levels of a day: one for each star that its tasks cost. It feeds the string of pearls.
#pragma once
#include "framework/Singleton.h"
#include "match3/levels/DiaryLevelInfo.h"

#include <span>

namespace game {

class DiaryLevelPearls;
class RecipePool;

class DiaryLevelInfoManager final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryLevelInfoManager>& type);

    // Of the menu that is there, or none.
    static DiaryLevelInfoManager* Instance() { return ms_instance.Get(); }
    // The levels that a chapter of the story is made of; none without a chapter of that name.
    static std::shared_ptr<const RecipePool> GetStoryPool(const std::string& chapterId);

    // None when the day that is shown has no such level.
    std::shared_ptr<const DiaryLevelInfo> GetLevelInfo(int displayedLevelNumber) const;
    std::span<const std::shared_ptr<const DiaryLevelInfo>> GetLevels() const { return m_levels; }
    // Shows another day, so that its levels can be played again.
    void SelectDay(const DiaryDayID& day);
    // Back to the day that the player is in.
    void ResetToNextLevel();
    // The day that is shown stays.
    void ForcePreviousDay() { ms_previousDay = true; }
    void EnableDiaryPearls(bool enable);
    DiaryLevelPearls* Pearls() const;
    // That the player has won with the levels of the chapter's first day.
    static int GetNumberOfStarsInChapter(const std::string& chapterId);

    // While they are frozen, pearls stay as they are.
    void FreezePearls(bool freeze) { m_freezePearls = freeze; }
    void HighlightPearl(bool highlight) { m_pearlHighlight = highlight; }
    bool UpdatePearls();

    void WhenCreated() override;
    void WhenEnabled() override { UpdatePearls(); }
    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    void GetLevelsForDay(const DiaryDayID& day);
    void SetupPearls();

    static inline engine::Ref<DiaryLevelInfoManager> ms_instance;
    static inline DiaryDayID ms_displayedDay;
    static inline bool ms_previousDay = false; // the player looks at another day

    engine::Ref<DiaryLevelPearls> m_pearls;
    std::vector<std::shared_ptr<const DiaryLevelInfo>> m_levels; // of the day that is shown
    DiaryDayID m_cachedDay;
    bool m_cachedEndOfDiary = false;
    bool m_freezePearls = false;
    bool m_pearlHighlight = true;
};

} // namespace game
