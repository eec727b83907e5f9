/*
 * Steps routines by hand so that many steps can share one turn of the engine. Regulate and Group
 * wrap routines in Steppers, which keep nested waits on a stack of their own, and yield only the
 * waits that the outer routine has to make. RunGuarded, behind StartThrowingCoroutine, turns an
 * exception into a callback. StartAndWaitForAll steps nothing itself: it starts the routines on a
 * component and polls their handles.
 */
#include "framework/CoroutineUtils.h"

#include "engine/core/Clock.h"

namespace game {

using engine::Routine;
using engine::Wait;

namespace {

// A routine and those it waits for, stepped as one: beginning or ending a nested one costs no step.
class Stepper {
public:
    explicit Stepper(Routine routine) : m_stack{std::move(routine)} {}

    // True while there is more to come.
    bool Advance() {
        // The top of the stack is the innermost routine. A finished one is popped and its waiter
        // goes on in the same call; a nested one is pushed and begun at once. Only a wait of
        // another kind or an empty stack leaves the loop.
        while (!m_stack.empty()) {
            const Routine top = m_stack.back();
            if (!top.Advance())
                m_stack.pop_back();
            else if (top.GetCurrent().kind == Wait::Kind::Routine)
                m_stack.push_back(top.GetCurrent().routine);
            else
                return true;
        }
        return false;
    }
    Wait GetCurrent() const { return m_stack.empty() ? Wait() : m_stack.back().GetCurrent(); }

private:
    std::vector<Routine> m_stack;
};

Routine RunGuarded(Routine routine, engine::Delegate<std::exception_ptr> done) {
    while (true) {
        std::exception_ptr thrown;
        bool goesOn = false;
        try {
            goesOn = routine.Advance();
        } catch (...) {
            thrown = std::current_exception();
        }
        if (!goesOn) {
            // A throw leaves goesOn false, so failure and normal end both come here. The call
            // stands outside the try, so what the callback throws isn't caught and reported to it
            // again.
            done(thrown);
            co_return;
        }
        co_yield routine.GetCurrent();
    }
}

} // namespace

Routine CoroutineUtils::Regulate(Routine routine, int cpuLimit) {
    Stepper stepper(std::move(routine));
    auto start = engine::GetTimeSource().GetMonotonic();
    uint64_t frame = engine::Clock::GetFrameCount();
    while (stepper.Advance()) {
        if (stepper.GetCurrent().kind != Wait::Kind::NextFrame)
            co_yield stepper.GetCurrent();
        const auto spent = engine::GetTimeSource().GetMonotonic() - start;
        // An unchanged frame count means that no wait above let a frame pass. With a limit of 5
        // and steps of 2 ms, the routine goes on at 2 and 4 and yields at 6, so a frame can
        // overrun by one step.
        if (frame == engine::Clock::GetFrameCount() && spent > std::chrono::milliseconds(cpuLimit))
            co_yield engine::NextFrame();
        // Still the same frame: start stays, so the time of all its steps adds up.
        if (frame == engine::Clock::GetFrameCount())
            continue;
        frame = engine::Clock::GetFrameCount();
        start = engine::GetTimeSource().GetMonotonic();
    }
}

engine::RoutineHandle CoroutineUtils::StartThrowingCoroutine(engine::Component& owner, Routine routine,
                                                             engine::Delegate<std::exception_ptr> done) {
    return owner.StartRoutine(RunGuarded(std::move(routine), std::move(done)));
}

Routine CoroutineUtils::Group(std::vector<Routine> routines) {
    std::vector<Stepper> steppers(std::make_move_iterator(routines.begin()), std::make_move_iterator(routines.end()));
    size_t current = 0;
    while (true) {
        // Steps the routine whose wait was just yielded. When all waited for operations, current
        // equals the size and none is stepped.
        if (current < steppers.size() && !steppers[current].Advance())
            steppers.erase(steppers.begin() + ptrdiff_t(current));
        if (steppers.empty())
            co_return;
        Wait next = engine::EndOfFrame(); // for when all wait for operations
        // The search begins at the front each time: while the first waits for an operation the
        // second is stepped, and once that operation is done the first has its turn again.
        for (current = 0; current < steppers.size(); ++current) {
            const Wait wait = steppers[current].GetCurrent();
            if (wait.kind == Wait::Kind::Operation && !wait.operation->IsDone())
                continue;
            next = wait.kind == Wait::Kind::Operation ? engine::NextFrame() : wait;
            break;
        }
        co_yield next;
    }
}

Routine CoroutineGroup::StartAndWaitForAll(engine::Ref<engine::Component> owner, std::vector<Routine> routines) {
    std::vector<engine::RoutineHandle> running;
    for (Routine& routine : routines)
        if (owner)
            running.push_back(owner->StartRoutine(std::move(routine)));
    // The routines run side by side, so waiting for one handle after the other takes only as long
    // as the longest. With the owner gone nothing was started, and this ends at once.
    for (const engine::RoutineHandle& each : running)
        while (each.IsRunning())
            co_yield engine::EndOfFrame();
}

void OffNodeCoroutine::Describe(engine::Describer<OffNodeCoroutine>& type) {
    type.Base<Component>();
}

} // namespace game
