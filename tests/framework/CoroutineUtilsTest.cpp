/*
 * Tests how routines share out their work over frames. The routines write letters into one string
 * and RunAndTake adds a bar before each frame, so an expected text such as "ww|w|" shows what ran
 * when. A routine runs up to its first wait as soon as it is started, which is why letters stand
 * before the first bar.
 */
#include "framework/CoroutineUtils.h"
#include "support/TestGame.h"

#include <gmock/gmock.h>

using engine::Routine;
using game::CoroutineUtils;

namespace {

// Cleared by the fixture's constructor, so that a test doesn't begin with the steps of the one
// before.
std::string g_steps;

class Load final : public engine::AsyncOperation {
public:
    bool IsDone() const override { return isDone; }
    bool isDone = false;
};

class Routines : public test::Game {
protected:
    Routines() { g_steps.clear(); }
    // What happened in each of so many frames.
    std::string RunAndTake(int frames) {
        for (; frames > 0; --frames) {
            g_steps += '|';
            RunFrames();
        }
        // Empties the string as well, so each call tells only of its own frames and of what was
        // started just before.
        return std::exchange(g_steps, {});
    }
    static engine::RoutineHandle Start(Routine routine) {
        return game::OffNodeCoroutine::Instance()->StartRoutine(std::move(routine));
    }

    Routine Work(int steps, double secondsEach) {
        for (; steps > 0; --steps) {
            g_steps += 'w';
            // Moves the game's clock before yielding, so the time is already spent when Regulate
            // looks at it. After the last step it takes one more resume for the routine to end.
            time.MoveOn(secondsEach);
            co_yield engine::NextFrame();
        }
    }
    Routine Nested() {
        co_yield Work(2, 0.004);
        g_steps += 'n';
        co_yield engine::EndOfFrame();
        g_steps += 'e';
        co_yield Work(3, 0.004);
    }
    // Takes the load by value: the routine outlives the call and must hold its own share.
    static Routine LoadThenNote(std::shared_ptr<Load> load, char name) {
        g_steps += name;
        co_yield engine::Wait(load);
        g_steps += name;
    }
};

TEST_F(Routines, FillTheFrameUpToTheLimit) {
    // Steps of 4 ms against a limit of 10: after two, 8 ms have passed and a third still begins,
    // which makes three a frame and one left over. A limit of 0 still lets one step through.
    const auto handle = Start(CoroutineUtils::Regulate(Work(7, 0.004), 10));
    EXPECT_EQ(RunAndTake(3), "www|www|w|");
    EXPECT_FALSE(handle.IsRunning());
    Start(CoroutineUtils::Regulate(Work(3, 0.001), 0));
    EXPECT_EQ(RunAndTake(3), "w|w|w|");
    // The 8 ms of the first frame are not carried over; if they were, only one w would follow the
    // e.
    Start(CoroutineUtils::Regulate(Nested(), 10));
    EXPECT_EQ(RunAndTake(2), "wwn|ewww|"); // it goes on at the end of the next frame
}

TEST_F(Routines, OfAGroupOverlapTheirLoads) {
    const auto a = std::make_shared<Load>(), b = std::make_shared<Load>();
    const auto handle = Start(CoroutineUtils::Group({LoadThenNote(a, 'a'), LoadThenNote(b, 'b')}));
    // b begins one frame after a, without waiting for a's load, and may also finish first.
    EXPECT_EQ(RunAndTake(3), "a|b||");
    b->isDone = true;
    EXPECT_EQ(RunAndTake(3), "||b|");
    a->isDone = true;
    EXPECT_EQ(RunAndTake(3), "||a|");
    EXPECT_FALSE(handle.IsRunning());
    EXPECT_FALSE(Start(CoroutineUtils::Group({})).IsRunning());
}

TEST_F(Routines, TellHowTheyEnded) {
    // Static because Take, a function of a local struct, can't reach the test's ordinary
    // variables; hence also the clear().
    static std::string s_end;
    s_end.clear();
    struct Note {
        static void Take(std::exception_ptr thrown) { s_end += thrown ? 'x' : 'e'; }
    };
    // Captures nothing, since a routine doesn't keep its lambda's captures alive.
    const auto fail = [](int steps) -> Routine {
        for (; steps > 0; --steps)
            co_yield engine::NextFrame();
        throw std::runtime_error("lost");
    };
    CoroutineUtils::StartThrowingCoroutine(*game::OffNodeCoroutine::Instance(), Work(2, 0), engine::Bind<&Note::Take>());
    CoroutineUtils::StartThrowingCoroutine(*game::OffNodeCoroutine::Instance(), fail(3), engine::Bind<&Note::Take>());
    RunAndTake(2);
    EXPECT_EQ(s_end, "e");
    RunAndTake(2);
    EXPECT_EQ(s_end, "ex");
}

TEST_F(Routines, SideBySideAreAwaitedTogether) {
    const auto handle =
        Start(game::CoroutineGroup::StartAndWaitForAll(game::OffNodeCoroutine::Instance(), {Work(1, 0), Work(3, 0), Work(2, 0)}));
    // All three start at once, unlike in a group. The longest has done its last step but needs
    // another frame to end, so the handle is still running.
    EXPECT_EQ(RunAndTake(2), "www|ww|w");
    EXPECT_TRUE(handle.IsRunning());
    RunAndTake(1);
    EXPECT_FALSE(handle.IsRunning());
}

} // namespace
