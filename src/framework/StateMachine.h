// A small machine whose states are objects. ParentType is what the states act on; the values of StateEnum are the places of the
// states in the list.
#pragma once
#include <memory>
#include <string_view>
#include <vector>

namespace game {

template <class ParentType, class StateEnum>
class StateMachine {
public:
    static constexpr int STATE_NONE = -1;

    // Any handler may change the state: the new one is entered at once, before the handler goes on.
    class State {
    public:
        virtual ~State() = default;
        virtual void EnterState(ParentType) {}
        virtual void UpdateState(ParentType) {}
        virtual void ExitState(ParentType) {}
        virtual void OnMessage(ParentType, std::string_view /*message*/) {}

    protected:
        void SetState(StateEnum state) { m_sm->SetState(int(state)); }
        void SetNextState() { m_sm->SetNextState(); }

    private:
        friend StateMachine;
        StateMachine* m_sm = nullptr;
    };

    explicit StateMachine(ParentType parent) : m_parent(parent) {}
    StateMachine(const StateMachine&) = delete;
    StateMachine& operator=(const StateMachine&) = delete;

    void SetStateHandlers(std::vector<std::unique_ptr<State>> handlers) {
        m_stateHandlers = std::move(handlers);
        for (const auto& handler : m_stateHandlers)
            handler->m_sm = this;
    }

    const ParentType& GetParent() const { return m_parent; }
    void SetParent(ParentType parent) { m_parent = parent; }
    int GetCurrentState() const { return m_state; }

    // The same state again is left and entered anew. An index without a handler leaves the machine with no state.
    void SetState(int state) {
        if (m_stateHandler)
            m_stateHandler->ExitState(m_parent);
        const bool exists = state >= 0 && state < int(m_stateHandlers.size());
        m_state = exists ? state : STATE_NONE;
        m_stateHandler = exists ? m_stateHandlers[size_t(state)].get() : nullptr;
        if (m_stateHandler)
            m_stateHandler->EnterState(m_parent);
    }
    void SetNextState() { SetState(m_state + 1); }

    void Update() {
        if (m_stateHandler)
            m_stateHandler->UpdateState(m_parent);
    }
    void OnMessage(std::string_view message) {
        if (m_stateHandler)
            m_stateHandler->OnMessage(m_parent, message);
    }

private:
    ParentType m_parent;
    std::vector<std::unique_ptr<State>> m_stateHandlers;
    int m_state = STATE_NONE;
    State* m_stateHandler = nullptr;
};

} // namespace game
