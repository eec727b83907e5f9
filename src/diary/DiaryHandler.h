// Puts the page of the latest day into the diary.
#pragma once
#include "diary/DiaryPageDisplay.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/data/Template.h"

#include <map>

namespace game {

class DiaryHandler final : public engine::Component {
public:
    static void Describe(engine::Describer<DiaryHandler>& type);

    // The evening of the day instead of its morning.
    void SetShowOutroText(bool show);
    bool GetShowOutroText() const { return m_showOutroText; }
    // Writes the page out, and calls back at its end.
    void BeginTeletype(const engine::Delegate<>& finished);
    // Shows all of it.
    void SkipTeletype();
    void EnableInputBlocker(bool enable);
    // The day is written down again, as in another language.
    void ResetPage();

    void WhenStarted() override;
    void WhenDestroyed() override;

private:
    bool OnTodayUpdated();
    void WriteToday();
    void SetupFromConfig(const DiaryDayWithProgress& day, bool endOfDiary);
    engine::Asset<engine::Template> FindLayout(std::string_view name) const;

    engine::Ref<engine::SceneObject> m_inputBlocker;
    engine::Ref<engine::SceneObject> m_pageHolder;
    std::vector<engine::Asset<engine::Template>> m_layouts;   // the first is for days that name none
    std::map<std::string, std::string, std::less<>> m_covers; // the book's material, by chapter: only the latest is read

    engine::Ref<DiaryPageDisplay> m_pageInstance;
    bool m_showOutroText = false;
    std::shared_ptr<const DiaryDayConfig> m_currentDay; // that the page shows
    bool m_currentOutro = false;
};

} // namespace game
