// What a chapter brings besides its days: "diary/CHAPTER/chapter.json" of the bundle "Economy".
#pragma once
#include "player/DiaryTaskConfig.h"

#include <filesystem>
#include <optional>

namespace game {

// A photo of the loading screen.
struct DiaryPolaroid {
    static void Describe(engine::Describer<DiaryPolaroid>& type);

    std::string Image; // a thumbnail
    std::string Text;  // the term below it
};

struct DiaryChapterConfig {
    static void Describe(engine::Describer<DiaryChapterConfig>& type);
    bool SaveToJSON(const std::filesystem::path& file) const;

    std::vector<DiaryNarrativeScript> m_randomBanter; // what the couple talks about when there is nothing to tell
    std::vector<DiaryPolaroid> m_loadscreenPolaroids;
};

// Keeps the chapter that the player is in.
class DiaryChapterManager {
public:
    // Nothing happens when it is that chapter already, even if it had no file.
    void LoadChapterConfig(const std::string& chapterId);
    const std::string& ChapterID() const { return m_chapterID; }
    // None without a file.
    const DiaryChapterConfig* Config() const { return m_config ? &*m_config : nullptr; }

private:
    std::string m_chapterID;
    std::optional<DiaryChapterConfig> m_config;
};

} // namespace game
