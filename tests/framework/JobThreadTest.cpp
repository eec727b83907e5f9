/*
 * Checks that a job thread runs its jobs in order, survives whatever they throw, and lets go of
 * them in time. Task wraps a function as a job and keeps the message of the exception it is told
 * about; Add queues one and returns it, so a test can ask later whether it is done. Most tests use
 * a real worker and wait with a long limit, so a stuck thread fails the test instead of hanging
 * it. One uses manual workers, where the test itself decides when jobs run.
 */
#include "framework/JobThread.h"
#include "support/ManualWorkers.h"
#include "support/TestGame.h"

#include <future>
#include <gmock/gmock.h>

using game::JobThread;
using testing::ElementsAre;

namespace {

class Task final : public game::Job {
public:
    explicit Task(std::function<void()> work) : m_work(std::move(work)) {}
    using Job::Stopwatch;
    std::string m_problem;

private:
    void DoJob() override { m_work(); }
    void JobException(const std::exception& exception) override {
        m_problem = exception.what();
        // Makes the handler fail as well, which must not stop the thread; that second exception
        // goes to the log instead.
        if (m_problem == "worse")
            throw std::runtime_error("handler broke");
    }
    std::function<void()> m_work;
};

class Jobs : public test::Game {
protected:
    static std::shared_ptr<Task> Add(JobThread& thread, std::function<void()> work) {
        auto task = std::make_shared<Task>(std::move(work));
        thread.AddJob(task);
        return task;
    }
};

TEST_F(Jobs, RunInOrderWhateverTheyThrow) {
    // Declared before the thread and so destroyed after it, as the jobs write to it.
    std::vector<int> order;
    // Longer than the 15 characters that Linux allows for a thread's name; the jobs must run all
    // the same.
    JobThread thread("Worker with a long name");
    const auto first = Add(thread, [&] { order.push_back(1); });
    const auto second = Add(thread, [] { throw std::runtime_error("bad"); });
    const auto third = Add(thread, [] { throw std::runtime_error("worse"); });
    // Not a std::exception, so there is no message to pass on and the handler gets "unknown
    // exception".
    const auto fourth = Add(thread, [] { throw 5; });
    const auto last = Add(thread, [&] { order.push_back(2); });
    ASSERT_TRUE(thread.WaitUntilIdle(std::chrono::seconds(60)));
    for (const auto& task : {first, second, third, fourth, last})
        EXPECT_TRUE(task->IsDone());
    EXPECT_THAT(order, ElementsAre(1, 2));
    EXPECT_EQ(second->m_problem, "bad");
    EXPECT_EQ(fourth->m_problem, "unknown exception");
    EXPECT_THAT(TakeLog(), ElementsAre("exception: job: handler broke"));
}

// What the main thread may free only must not go with the worker's last look at the job.
TEST_F(Jobs, ThatAreDoneBelongToWhoWaitedForThem) {
    JobThread thread("Worker");
    // The worker would have to let go late at just the wrong moment, so one try would seldom show
    // it.
    for (int i = 0; i < 2000; ++i) {
        const auto freedBy = std::make_shared<std::thread::id>();
        // A shared_ptr runs its deleter even for a null pointer, so this one exists just to record
        // which thread dropped the last reference.
        std::shared_ptr<void> onlyForMain(nullptr, [freedBy](void*) { *freedBy = std::this_thread::get_id(); });
        auto task = Add(thread, [held = std::move(onlyForMain)] {});
        // Watches IsDone itself, not WaitUntilIdle, to get in as early as possible after the job
        // is marked done.
        while (!task->IsDone())
            std::this_thread::yield();
        // This must be the last reference. The worker therefore has to drop its own before IsDone
        // turns true.
        task = nullptr;
        ASSERT_TRUE(*freedBy == std::this_thread::get_id()) << i;
    }
}

TEST_F(Jobs, MeasureTheirWorkWhileTheyRun) {
    JobThread thread("Worker");
    std::optional<std::chrono::milliseconds> time;
    std::shared_ptr<Task> task;
    // Captures the variable by reference, as it is still empty when the lambda is made. A job has
    // a time only while it runs, so the checks before and after expect none.
    task = std::make_shared<Task>([&] { time = task->Stopwatch(); });
    EXPECT_FALSE(task->Stopwatch());
    thread.AddJob(task);
    ASSERT_TRUE(thread.WaitUntilIdle(std::chrono::seconds(60)));
    EXPECT_TRUE(time);
    EXPECT_FALSE(task->Stopwatch());
}

TEST_F(Jobs, WaitForTheTestWhereItIsTheWorker) {
    const test::ManualWorkers workers;
    JobThread worker("Worker");
    std::vector<int> order;
    const auto first = Add(worker, [&] {
        order.push_back(1);
        Add(worker, [&] { order.push_back(2); });
    });
    EXPECT_FALSE(first->IsDone());
    // Also runs the job that the first one queues while it is running.
    test::ManualWorkers::RunJobs();
    EXPECT_THAT(order, ElementsAre(1, 2));
    Add(worker, [&] { order.push_back(3); });
    // With no time to wait the job stays queued; given a second, the wait runs it on this thread,
    // since there is no other worker.
    EXPECT_FALSE(worker.WaitUntilIdle(std::chrono::milliseconds(0)));
    EXPECT_TRUE(worker.WaitUntilIdle(std::chrono::seconds(1)));
    Add(worker, [&] { order.push_back(4); });
    worker.Release();
    // Comes after Release and is refused, while 4 was queued before it and still runs.
    Add(worker, [&] { order.push_back(5); });
    test::ManualWorkers::RunJobs();
    EXPECT_THAT(order, ElementsAre(1, 2, 3, 4));
}

TEST_F(Jobs, ReleaseFinishesWhatIsQueuedAndTakesNoMore) {
    std::promise<void> gate;
    JobThread thread("Worker");
    // Holds the worker until the gate opens, so the zero wait below is sure to find it busy.
    const auto first = Add(thread, [&] { gate.get_future().wait(); });
    const auto second = Add(thread, [] {});
    EXPECT_FALSE(thread.WaitUntilIdle(std::chrono::milliseconds(0)));
    gate.set_value();
    thread.Release();
    // Release returns only when both jobs are done, so no other wait is needed. A second Release,
    // further down, does no harm.
    EXPECT_TRUE(first->IsDone() && second->IsDone());
    const auto late = Add(thread, [] {});
    thread.Release();
    EXPECT_FALSE(late->IsDone());
}

} // namespace
