// How far the game has got with loading, for the bar that players watch.
#pragma once
#include "framework/Service.h"

#include <array>
#include <string>
#include <string_view>

namespace game {

// What fills the bar, one after the other.
enum class ELoadingBarPhase { CloudSync, GameUpdate, SceneLoading, Count, FirstPhase = CloudSync };

// The bar never goes back to an earlier phase.
class LoadingBarProgress {
public:
    void Reset() { *this = {}; }
    void SetProgress(ELoadingBarPhase phase, float progress);
    float GetOverallProgress() const;

private:
    int m_currentPhase = 0;
    float m_currentPhaseProgress = 0; // 0 to 1
};

// The texts and the bar of the loading screen. By itself there is none.
class LoadingProgress : public Service<LoadingProgress> {
public:
    virtual void SetProgress(ELoadingBarPhase /*phase*/, float /*progress*/) {}
    // Terms are translated. An empty text hides it.
    virtual void SetProgressText(const std::string& /*text*/) {}
    // For the terms of the text, such as PERCENT.
    virtual void SetVariable(std::string_view /*name*/, const std::string& /*value*/) {}
};

} // namespace game
