/*
 * Loads the extra data of a chapter when the chapter changes, and keeps it until the next change.
 */
#include "diary/DiaryChapterManager.h"

#include "framework/JSONBundle.h"

namespace game {

void DiaryPolaroid::Describe(engine::Describer<DiaryPolaroid>& type) {
    type.Field<&DiaryPolaroid::Image>("Image").Field<&DiaryPolaroid::Text>("Text");
}

void DiaryChapterConfig::Describe(engine::Describer<DiaryChapterConfig>& type) {
    type.Field<&DiaryChapterConfig::m_randomBanter>("m_randomBanter")
        .Field<&DiaryChapterConfig::m_loadscreenPolaroids>("m_loadscreenPolaroids");
}

bool DiaryChapterConfig::SaveToJSON(const std::filesystem::path& file) const {
    return FileUtil::WriteJSONFile(file, *this, false);
}

void DiaryChapterManager::LoadChapterConfig(const std::string& chapterId) {
    if (chapterId == m_chapterID)
        return;
    // Noted before loading, so that a chapter whose load fails isn't tried again at each call.
    m_chapterID = chapterId;
    // Loading fills an existing object. A fresh one keeps entries of the previous chapter out, and
    // after a failure it is dropped, so Config gives null.
    m_config.emplace();
    if (!JSONBundle("Economy", "diary/" + chapterId + "/chapter.json").LoadBundle(*m_config))
        m_config.reset();
}

} // namespace game
