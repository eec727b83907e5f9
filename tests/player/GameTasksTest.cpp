/*
 * Checks how GameTaskManager keeps the progress of tasks: in which order it lists them, when a
 * task is complete and what survives a save. Each test starts from a manager with four definitions
 * and one progress for each, added by the fixture's constructor. The outcome is read mainly
 * through List, which turns progress into short texts such as "daily 2/1", the count before the
 * required number.
 */
#include "player/GameTasks.h"
#include "saves/XmlReader.h"
#include "saves/XmlWriter.h"

#include <gmock/gmock.h>

using namespace game;
using testing::ElementsAre;

namespace {

class GameTasks : public testing::Test {
protected:
    GameTasks() {
        Define(m_tasks);
        Add("page", 1);
        Add("daily", 2);
        Add("second", 3);
        Add("first", 4);
    }

    // Static, so that a test can give a second manager the same definitions. "first" is defined
    // ahead of "second", but the constructor adds their progress the other way round, so a list in
    // the order of definition would fail the tests.
    static void Define(GameTaskManager& tasks) {
        const std::pair<const char*, EGameTaskType> all[] = {{"first", EGameTaskType::Achievement},
                                                             {"second", EGameTaskType::Achievement},
                                                             {"daily", EGameTaskType::DailyTask},
                                                             {"page", EGameTaskType::DiaryTask}};
        for (const auto& [uid, type] : all)
            tasks.AddGameTaskDef(std::make_shared<GameTaskDef>(uid, type));
    }
    void Add(const char* uid, int32_t count) {
        const auto progress = std::make_shared<GameTaskProgress>(m_tasks.GetGameTaskDef(uid));
        progress->SetProgress(count);
        m_tasks.AddGameTaskProgress(progress);
    }
    // Noof sets no filter, so the default lists every type. A text like "second 3/1" also shows
    // that a count may run past the required number.
    static std::vector<std::string> List(const GameTaskManager& tasks, EGameTaskType type = EGameTaskType::Noof) {
        std::vector<std::string> list;
        tasks.EnumerateTaskProgress(
            [&](GameTaskProgress& progress) {
                int32_t count = 0, required = 0;
                progress.GetProgress(count, required);
                list.push_back(std::string(progress.UID()) + " " + std::to_string(count) + "/" + std::to_string(required));
            },
            type);
        return list;
    }

    GameTaskManager m_tasks;
};

TEST_F(GameTasks, StandByTypeInTheOrderOfTheirComing) {
    Add("second", 9); // there is one
    // "second" keeps its 3, as the later 9 is ignored. Achievements lead, and within a type the
    // progress that was added earlier comes first.
    EXPECT_THAT(List(m_tasks), ElementsAre("second 3/1", "first 4/1", "daily 2/1", "page 1/1"));

    EXPECT_TRUE(m_tasks.RemoveGameTaskProgress(*m_tasks.GetGameTaskProgress("second")));
    // The task is defined, but the manager no longer holds progress for it, so there is nothing to
    // remove.
    EXPECT_FALSE(m_tasks.RemoveGameTaskProgress(GameTaskProgress(m_tasks.GetGameTaskDef("second"))));
    m_tasks.RemoveGameTaskProgressOfType(EGameTaskType::DailyTask);
    EXPECT_THAT(List(m_tasks), ElementsAre("first 4/1", "page 1/1"));
    EXPECT_EQ(m_tasks.GetGameTaskProgress("daily"), nullptr);
}

TEST_F(GameTasks, AreCompleteOnceTheirNumberIsReached) {
    GameTaskProgress progress(m_tasks.GetGameTaskDef("first"));
    EXPECT_FALSE(progress.IsComplete());
    progress.SetProgress(0);
    progress.AddProgress(1);
    EXPECT_TRUE(progress.IsComplete());
}

TEST_F(GameTasks, ComeBackFromASaveButForThoseOfTheDiary) {
    XmlDocWriter document("Tasks");
    m_tasks.SerialiseXmlProgress(document.GetRoot(), false);
    const XmlDocReader saved(document.Save());

    GameTaskManager restored;
    Define(restored);
    // The definitions must be in place by now: a saved entry refers to its task by uid, and one
    // without a definition is dropped.
    restored.DeserialiseXmlProgress(saved.GetRoot());
    EXPECT_THAT(List(restored), ElementsAre("second 3/1", "first 4/1", "daily 2/1"));
}

TEST_F(GameTasks, LeaveOutWhatASaveHasWrong) {
    const XmlDocReader saved(R"(<Tasks>
        <Other type="DailyTask"><def type="string">daily</def><progress type="int">5</progress></Other>
        <TaskProgress><def type="string">daily</def><progress type="int">5</progress></TaskProgress>
        <TaskProgress type="Noof"><def type="string">daily</def><progress type="int">5</progress></TaskProgress>
        <TaskProgress type="Weekly"><def type="string">daily</def><progress type="int">5</progress></TaskProgress>
        <TaskProgress type="DailyTask"><def type="string">unknown</def><progress type="int">5</progress></TaskProgress>
        <TaskProgress type="DailyTask"><def type="string">daily</def></TaskProgress>
        <TaskProgress type="Achievement"><def type="string">first</def><progress type="int">5</progress></TaskProgress>
        </Tasks>)");
    // Loading replaces what was there: "first" goes from 4 to 5, not to 9, and "page", which the
    // save does not mention, is gone.
    m_tasks.DeserialiseXmlProgress(saved.GetRoot());
    EXPECT_THAT(List(m_tasks), ElementsAre("first 5/1"));
}

} // namespace
