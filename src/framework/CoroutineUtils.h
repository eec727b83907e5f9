// Tools for long operations.
#pragma once
#include "engine/core/Delegate.h"
#include "engine/core/Routine.h"
#include "framework/Singleton.h"

#include <exception>
#include <vector>

namespace game {

struct CoroutineUtils {
    // Runs the routine, and those it waits for, as many steps a frame as fit into that many milliseconds, but at least one. Only
    // a step that waits for the next frame is followed by another one at once.
    static engine::Routine Regulate(engine::Routine routine, int cpuLimit);

    // Starts the routine on the owner and calls back once it has ended: with what it threw, or with none.
    static engine::RoutineHandle StartThrowingCoroutine(engine::Component& owner, engine::Routine routine,
                                                        engine::Delegate<std::exception_ptr> done);

    // Runs all of them to their ends as one: each step goes to the first that is not waiting for an operation.
    static engine::Routine Group(std::vector<engine::Routine> routines);
};

struct CoroutineGroup {
    // Starts all of them on the owner, side by side, and ends when they have ended.
    static engine::Routine StartAndWaitForAll(engine::Ref<engine::Component> owner, std::vector<engine::Routine> routines);
};

// Carries routines that must outlive the object that starts them: OffNodeCoroutine::Instance()->StartRoutine(...)
class OffNodeCoroutine final : public Singleton<OffNodeCoroutine> {
public:
    static void Describe(engine::Describer<OffNodeCoroutine>& type);
};

} // namespace game
