/*
 * Looks up the names of level pools by chapter and tells whether a name is known at all. The
 * Describe functions tie the members to the field names of the table, so renaming one means
 * changing the data too. Nothing is loaded here; the names are just compared, with upper and lower
 * case told apart.
 */
#include "match3/levels/RecipePoolDatabase.h"

#include "engine/core/Describe.h"

#include <algorithm>

namespace game {

void RecipePoolDatabase::ChapterPool::Describe(engine::Describer<ChapterPool>& type) {
    type.Field<&ChapterPool::m_chapterId>("m_chapterId")
        .Field<&ChapterPool::m_storyPool>("m_storyPool")
        .Field<&ChapterPool::m_paddingPool>("m_paddingPool");
}

void RecipePoolDatabase::TestPool::Describe(engine::Describer<TestPool>& type) {
    type.Field<&TestPool::m_levelPool>("m_levelPool");
}

void RecipePoolDatabase::Describe(engine::Describer<RecipePoolDatabase>& type) {
    type.Field<&RecipePoolDatabase::m_chapterPools>("m_chapterPools").Field<&RecipePoolDatabase::m_testPools>("m_testPools");
}

std::string RecipePoolDatabase::GetChapterPoolName(std::string_view chapterId, RecipePoolDatabaseChapterPoolType type) const {
    // Searching from the back makes the last entry of a chapter win over earlier ones.
    const auto found = std::find_if(m_chapterPools.rbegin(), m_chapterPools.rend(),
                                    [chapterId](const ChapterPool& chapter) { return chapter.m_chapterId == chapterId; });
    if (found == m_chapterPools.rend())
        return {};
    return type == RecipePoolDatabaseChapterPoolType::Story ? found->m_storyPool : found->m_paddingPool;
}

bool RecipePoolDatabase::IsValidPoolName(std::string_view name) const {
    // Without this, a chapter that leaves one of its pools empty would make the empty name valid.
    if (name.empty())
        return false;
    return std::any_of(
               m_chapterPools.begin(), m_chapterPools.end(),
               [name](const ChapterPool& chapter) { return chapter.m_storyPool == name || chapter.m_paddingPool == name; }) ||
           std::any_of(m_testPools.begin(), m_testPools.end(), [name](const TestPool& pool) { return pool.m_levelPool == name; });
}

} // namespace game
