/*
 * Describes the chapter list as data, searches it for a dance and writes it out as JSON. The
 * descriptions nest as the types do, from the list to chapters, days and unlocks, so that
 * SaveToJSON can hand over the whole tree at once.
 */
#include "diary/DiaryChapterList.h"

#include "framework/FileUtil.h"
#include "framework/ParseEnum.h"

#include <algorithm>

namespace game {

// The strings here and below are the keys of the data. A changed one no longer matches files that
// were written before.
void DiaryLevelUnlock::Describe(engine::Describer<DiaryLevelUnlock>& type) {
    type.Field<&DiaryLevelUnlock::Level>("Level").Field<&DiaryLevelUnlock::Item>("Item");
}

void DiaryChapterListDay::Describe(engine::Describer<DiaryChapterListDay>& type) {
    type.Field<&DiaryChapterListDay::Day>("Day")
        .Field<&DiaryChapterListDay::Filename>("Filename")
        .Field<&DiaryChapterListDay::BugFix>("BugFix")
        .Field<&DiaryChapterListDay::LevelUnlocks>("LevelUnlocks")
        .Field<&DiaryChapterListDay::LevelDanceSteps>("LevelDanceSteps")
        .Field<&DiaryChapterListDay::Levels>("Levels")
        .Field<&DiaryChapterListDay::DanceType>("DanceType");
}

void DiaryChapterListChapter::Describe(engine::Describer<DiaryChapterListChapter>& type) {
    type.Field<&DiaryChapterListChapter::ChapterID>("ChapterID")
        .Field<&DiaryChapterListChapter::Days>("Days")
        .Field<&DiaryChapterListChapter::ChapterType>("ChapterType")
        .Field<&DiaryChapterListChapter::EnvironmentScene>("EnvironmentScene");
}

void DiaryChapterList::Describe(engine::Describer<DiaryChapterList>& type) {
    type.Field<&DiaryChapterList::Chapters>("Chapters");
}

// Days hold their dance as text, so the enum's name is compared, and it has to match exactly. The
// order of the list decides: if the chapters at 2 and 5 both have such a day, the one at 2 is
// returned. The pointer leads into Chapters and is valid only until that vector changes.
const DiaryChapterListChapter* DiaryChapterList::GetFirstChapterForDance(DanceType danceType) const {
    const std::string name = GetEnumName(danceType);
    const auto found = std::ranges::find_if(Chapters, [&](const DiaryChapterListChapter& chapter) {
        return std::ranges::find(chapter.Days, name, &DiaryChapterListDay::DanceType) != chapter.Days.end();
    });
    return found == Chapters.end() ? nullptr : &*found;
}

bool DiaryChapterList::SaveToJSON(const std::filesystem::path& file) const {
    return FileUtil::WriteJSONFile(file, *this);
}

} // namespace game
