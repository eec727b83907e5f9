/*
 * Keeps the one page in the diary in step with the latest day of the progress tracker. News of the
 * day, a change of language and the switch between morning and evening end in WriteToday, which
 * hands the day to SetupFromConfig. That builds a new page only when the day or the time of day
 * differs from what is shown. The same news also sets the book's cover and the scene around it.
 */
#include "diary/DiaryHandler.h"

#include "diary/DiaryManager.h"
#include "diary/DiaryPlacement.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/data/Translations.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "services/SceneController.h"

namespace game {

namespace {

// The first days of older diaries name none.
std::string GetLayoutName(const DiaryDayConfig& day, bool isEvening) {
    // An evening without a layout of its own takes the morning's. In chapter "1", day 2 without a
    // name gives "layout2" in the morning and an empty name in the evening, while day 3 gives
    // "layout3" and "layout4".
    const std::string& name = isEvening && !day.EndOfDayPageLayout.empty() ? day.EndOfDayPageLayout : day.PageLayout;
    if (!name.empty() || day.ChapterID != "1")
        return name;
    if (day.DayNumber == 3)
        return isEvening ? "layout4" : "layout3";
    const bool isEarly = day.DayNumber == 1 || day.DayNumber == 2;
    return isEarly && !isEvening ? "layout" + std::to_string(day.DayNumber) : std::string();
}

} // namespace

void DiaryHandler::Describe(engine::Describer<DiaryHandler>& type) {
    type.Base<Component>()
        .Field<&DiaryHandler::m_inputBlocker>("m_inputBlocker")
        .Field<&DiaryHandler::m_pageHolder>("m_pageHolder")
        .Field<&DiaryHandler::m_layouts>("m_layouts")
        .Field<&DiaryHandler::m_covers>("m_covers");
}

// The direct call at the end catches up with a day that was set before this listener was there.
void DiaryHandler::WhenStarted() {
    InstantMessageSystem::AddListener(DiaryProgressTracker::TODAY_UPDATED, engine::Bind<&DiaryHandler::OnTodayUpdated>(this));
    engine::Translations::OnLanguageChanged().Add(engine::Bind<&DiaryHandler::ResetPage>(this));
    OnTodayUpdated();
}

void DiaryHandler::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(DiaryProgressTracker::TODAY_UPDATED, engine::Bind<&DiaryHandler::OnTodayUpdated>(this));
    engine::Translations::OnLanguageChanged().Remove(engine::Bind<&DiaryHandler::ResetPage>(this));
}

void DiaryHandler::ResetPage() {
    // Forgetting the day makes the comparison in SetupFromConfig fail, so the page is built anew
    // though the day is the same.
    m_currentDay = nullptr;
    WriteToday();
}

// Who came to the end before the story went on reads that day's evening once more, not the last page.
void DiaryHandler::WriteToday() {
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    if (const DiaryDayWithProgress* const day = progress ? progress->LatestDayData() : nullptr)
        SetupFromConfig(*day, progress->EndOfDiary() && !DiaryManager::NewDayIsAvailable());
}

bool DiaryHandler::OnTodayUpdated() {
    WriteToday();
    const DiaryChapterListChapter* const chapter = DiaryManager::GetLatestChapter();
    if (!chapter)
        return false;
    // A chapter without an entry keeps the cover that was set before.
    if (const auto cover = m_covers.find(chapter->ChapterID); cover != m_covers.end())
        DiaryPlacement::CoverMaterial = engine::Asset<engine::Material>(cover->second);
    if (SceneController* const scenes = SceneController::Instance())
        scenes->ChangeEnvironment(chapter->EnvironmentScene, SceneController::EnvironmentRequestor::Diary);
    return false;
}

void DiaryHandler::SetShowOutroText(bool show) {
    m_showOutroText = show;
    OnTodayUpdated();
}

void DiaryHandler::SetupFromConfig(const DiaryDayWithProgress& day, bool endOfDiary) {
    // Configs are compared by pointer, not by content. The end of the diary passes this test so
    // that the old page still gets removed.
    if (!endOfDiary && day.config == m_currentDay && m_showOutroText == m_currentOutro)
        return;
    DiaryPlacement::EndOfDiary = endOfDiary;
    if (m_pageInstance)
        engine::Destroy(&m_pageInstance->GetObject());
    // With no day remembered at the end, a day that comes later counts as new.
    m_currentDay = endOfDiary ? nullptr : day.config;
    m_currentOutro = m_showOutroText;
    if (endOfDiary || !m_pageHolder)
        return;
    const engine::Asset<engine::Template> layout = FindLayout(GetLayoutName(*day.config, m_showOutroText));
    m_pageInstance = layout ? &layout->InstantiateAs<DiaryPageDisplay>(m_pageHolder.Get()) : nullptr;
    if (m_pageInstance)
        m_pageInstance->SetupFromConfig(day, m_showOutroText);
}

engine::Asset<engine::Template> DiaryHandler::FindLayout(std::string_view name) const {
    // The search runs backwards so that the first layout is the last resort: with three, it tests
    // 2, then 1, and takes 0 whatever its name. Of two with the same name the later one wins.
    for (size_t i = m_layouts.size(); i-- > 0;) {
        const engine::SceneObject* const original = m_layouts[i] ? m_layouts[i]->GetOriginal() : nullptr;
        const DiaryPageDisplay* const page = original ? original->GetComponent<DiaryPageDisplay>() : nullptr;
        if (i == 0 || (page && page->GetLayout() == name))
            return m_layouts[i];
    }
    return {};
}

// Without a page the callback comes at once, or its caller would wait for an end that never comes.
void DiaryHandler::BeginTeletype(const engine::Delegate<>& finished) {
    if (m_pageInstance)
        m_pageInstance->BeginTeletype(finished);
    else
        finished();
}

void DiaryHandler::SkipTeletype() {
    if (m_pageInstance)
        m_pageInstance->SkipTeletype();
}

void DiaryHandler::EnableInputBlocker(bool enable) {
    GeneralHelpers::Enable(m_inputBlocker.Get(), enable);
}

} // namespace game
