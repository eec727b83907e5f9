// The text and the bar that tell how far the loading is.
#pragma once
#include "engine/canvas/Slider.h"
#include "engine/text/Text.h"
#include "services/LoadingProgress.h"

#include <vector>

namespace game {

class LoadingScreenInfo final : public engine::Component {
public:
    static void Describe(engine::Describer<LoadingScreenInfo>& type);
    // The one made last.
    static LoadingScreenInfo* Instance() { return ms_instance.Get(); }
    void WhenCreated() override;
    void WhenEnabled() override;

    // Terms are translated. An empty text hides it.
    void SetProgressText(const std::string& text);
    engine::Text* GetProgressText() const { return m_progressText.Get(); }
    void SetProgress(ELoadingBarPhase phase, float progress);
    // Says something new every two seconds.
    void ShowLoadingBarPhrases();

private:
    engine::Routine RotatePhrases();
    void ShowPhrase(int number);

    static inline engine::Ref<LoadingScreenInfo> ms_instance;

    engine::Ref<engine::Text> m_progressText;
    engine::Ref<engine::Slider> m_loadingBar;
    int m_phrasesCount = 0; // the terms LOADING_PHRASE_1 ...
    std::vector<int> m_phrasesIndexes;
    LoadingBarProgress m_loadingBarProgress;
};

} // namespace game
