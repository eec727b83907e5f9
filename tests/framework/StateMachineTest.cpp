/*
 * Checks the order of enter, update and exit calls as a state machine moves between its states.
 * Each Step writes to one string: "+H" on entering, "H" on an update and "-H" on leaving.
 */
#include "framework/StateMachine.h"

#include <gtest/gtest.h>
#include <string>

namespace {

// The values serve as indices into the handlers, so those must be set in this order.
enum class Room { Hall, Stage, Cellar };
using Machine = game::StateMachine<std::string*, Room>;

class Step : public Machine::State {
public:
    explicit Step(char name) : m_name(name) {}
    void EnterState(std::string* calls) override {
        *calls += {'+', m_name};
        // Changes the state while it is still being entered; the machine must then leave S and
        // enter C.
        if (m_name == 'S')
            SetNextState();
    }
    void UpdateState(std::string* calls) override { *calls += m_name; }
    void ExitState(std::string* calls) override { *calls += {'-', m_name}; }
    void OnMessage(std::string*, std::string_view message) override {
        if (message == "home")
            SetState(Room::Hall);
    }

private:
    char m_name;
};

TEST(StateMachine, StatesFollowEachOther) {
    std::string calls;
    Machine machine(&calls);
    // Without handlers both calls do nothing and write nothing.
    machine.Update();
    machine.OnMessage("home");
    EXPECT_EQ(machine.GetCurrentState(), Machine::STATE_NONE);
    std::vector<std::unique_ptr<Machine::State>> states;
    for (const char name : {'H', 'S', 'C'})
        states.push_back(std::make_unique<Step>(name));
    machine.SetStateHandlers(std::move(states));
    // From no state, the next one is the first.
    machine.SetNextState();
    machine.Update();
    machine.SetNextState(); // the stage goes on to the cellar by itself
    EXPECT_EQ(machine.GetCurrentState(), int(Room::Cellar));
    machine.OnMessage("home");
    // One past the last handler, so the machine leaves H and ends up in no state.
    machine.SetState(3);
    EXPECT_EQ(machine.GetCurrentState(), Machine::STATE_NONE);
    EXPECT_EQ(calls, "+HH-H+S-S+C-C+H-H");
}

} // namespace
