/*
 * Shows loading phrases and progress. The phrase numbers are made once at creation; enabling shows
 * a random one, and ShowLoadingBarPhrases starts a routine that keeps changing them. Progress
 * arrives by phase and reaches the bar as one overall value.
 */
#include "ui/LoadingScreenInfo.h"

#include "framework/GeneralHelpers.h"
#include "framework/MiscUtil.h"

#include <fmt/format.h>

namespace game {

void LoadingScreenInfo::Describe(engine::Describer<LoadingScreenInfo>& type) {
    type.Base<Component>()
        .Field<&LoadingScreenInfo::m_progressText>("m_progressText")
        .Field<&LoadingScreenInfo::m_loadingBar>("m_loadingBar")
        .Field<&LoadingScreenInfo::m_phrasesCount>("m_phrasesCount");
}

void LoadingScreenInfo::WhenCreated() {
    ms_instance = this;
    // A negative count becomes an empty list. A count of 3 gives the numbers 1, 2 and 3.
    m_phrasesIndexes.resize(size_t(std::max(m_phrasesCount, 0)));
    std::iota(m_phrasesIndexes.begin(), m_phrasesIndexes.end(), 1);
    if (m_loadingBar)
        m_loadingBar->SetValue(0);
}

void LoadingScreenInfo::WhenEnabled() {
    if (!m_phrasesIndexes.empty())
        ShowPhrase(m_phrasesIndexes[size_t(engine::RandomRange(0, int(m_phrasesIndexes.size())))]);
}

void LoadingScreenInfo::ShowPhrase(int number) {
    // Number 2 gives the tag of the term LOADING_PHRASE_2.
    SetProgressText(fmt::format("<LOADING_PHRASE_{}>", number));
}

void LoadingScreenInfo::SetProgressText(const std::string& text) {
    GeneralHelpers::SetAndEnableText(m_progressText.Get(), text);
}

void LoadingScreenInfo::SetProgress(ELoadingBarPhase phase, float progress) {
    m_loadingBarProgress.SetProgress(phase, progress);
    if (m_loadingBar)
        m_loadingBar->SetValue(m_loadingBarProgress.GetOverallProgress());
}

void LoadingScreenInfo::ShowLoadingBarPhrases() {
    // The routine takes the remainder by the size of the list, which must not be 0.
    if (!m_phrasesIndexes.empty())
        StartRoutine(RotatePhrases());
}

engine::Routine LoadingScreenInfo::RotatePhrases() {
    MiscUtil::Shuffle(m_phrasesIndexes);
    // Shuffled once, then repeated in that order, so no phrase returns before all the others were
    // shown.
    for (size_t i = 0;; i = (i + 1) % m_phrasesIndexes.size()) {
        ShowPhrase(m_phrasesIndexes[i]);
        co_yield engine::Seconds(2);
    }
}

} // namespace game
