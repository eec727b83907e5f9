/*
 * Ties the fields of a diary day to their names in JSON, and reads, writes and searches such days.
 * Loading and saving take the object itself, so a field takes part once Describe names it.
 */
#include "diary/DiaryDayConfig.h"

#include "engine/core/Log.h"
#include "engine/data/JsonFields.h"
#include "framework/FileUtil.h"

#include <algorithm>

namespace game {

void DiaryDayConfig::Describe(engine::Describer<DiaryDayConfig>& type) {
    type.Field<&DiaryDayConfig::ChapterID>("ChapterID")
        .Field<&DiaryDayConfig::DayNumber>("DayNumber")
        .Field<&DiaryDayConfig::TransitionTitle>("TransitionTitle")
        .Field<&DiaryDayConfig::TransitionSubtitle>("TransitionSubtitle")
        .Field<&DiaryDayConfig::PageLayout>("PageLayout")
        .Field<&DiaryDayConfig::EndOfDayPageLayout>("EndOfDayPageLayout")
        .Field<&DiaryDayConfig::Photo>("Photo")
        .Field<&DiaryDayConfig::EndOfDayPhoto>("EndOfDayPhoto")
        .Field<&DiaryDayConfig::DiaryEntry>("DiaryEntry")
        .Field<&DiaryDayConfig::EndOfDayDiaryEntry>("EndOfDayDiaryEntry")
        .Field<&DiaryDayConfig::BugFix>("BugFix")
        .Field<&DiaryDayConfig::DanceType>("DanceType")
        .Field<&DiaryDayConfig::Tasks>("Tasks");
}

// The result points into Tasks, so it holds only until that list changes.
const DiaryTaskConfig* DiaryDayConfig::GetTask(std::string_view uid) const {
    const auto found = std::ranges::find(Tasks, uid, &DiaryTaskConfig::UID);
    return found == Tasks.end() ? nullptr : &*found;
}

// IsValid comes after the reading because it judges the merged result. A false answer can
// therefore leave fields already changed.
bool DiaryDayConfig::LoadFromJSON(const std::filesystem::path& file) {
    return FileUtil::ReadJSONFile(file, *this) && IsValid();
}

// Text that does not parse leaves the day untouched, since fields are read only after parsing.
// Unlike the file, the text is not held against IsValid.
bool DiaryDayConfig::LoadFromJSONText(std::string_view text) {
    engine::Json json;
    std::string error;
    if (!engine::Json::Parse(text, json, error)) {
        engine::LogError("A day of the diary: " + error);
        return false;
    }
    return engine::JsonReader("a day of the diary").Read(json, *this);
}

bool DiaryDayConfig::SaveToJSON(const std::filesystem::path& file) const {
    return FileUtil::WriteJSONFile(file, *this);
}

} // namespace game
