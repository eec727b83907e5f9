// Which pools of levels the chapters play: the designers' table content/data/RecipePoolDatabase.json.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace engine {
template <class T>
class Describer;
}

namespace game {

enum class RecipePoolDatabaseChapterPoolType { Story, Padding };

class RecipePoolDatabase {
public:
    static void Describe(engine::Describer<RecipePoolDatabase>& type);

    struct ChapterPool {
        static void Describe(engine::Describer<ChapterPool>& type);

        std::string m_chapterId;
        std::string m_storyPool;
        std::string m_paddingPool;
    };
    struct TestPool {
        static void Describe(engine::Describer<TestPool>& type);

        std::string m_levelPool;
    };

    // Empty for a chapter that has none. The last entry of a chapter counts.
    std::string GetChapterPoolName(std::string_view chapterId, RecipePoolDatabaseChapterPoolType type) const;
    bool IsValidPoolName(std::string_view name) const;

    std::vector<ChapterPool> m_chapterPools;
    std::vector<TestPool> m_testPools;
};

} // namespace game
