#pragma once

#include "base/Enum.h"
#include "base/Event.h"

#include <vector>

namespace Zelk {

// What a state says to an event: it is none of its business; the state has ended; it has dealt with it and goes on.
ENUM(ProcessState, Denied, Done, Processed);

// One state of a StateMachine over events of that type.
template <class StateEvent>
class BaseState {
public:
    virtual ~BaseState() = default;

    base::Event<> OnEnter, OnExit, OnExecute;  // for the state itself to raise

    virtual ProcessState Execute(const StateEvent& event) = 0;

    // Those that may follow it, in the order in which they are asked.
    void AddTransition(BaseState& nextState) { _transitions.push_back(&nextState); }
    const std::vector<BaseState*>& Transitions() const { return _transitions; }

private:
    std::vector<BaseState*> _transitions;
};

// Hands each event to its current state. When that is done, the first of its followers that accepts the same event
// takes over; if none does, all begins again. The states must outlive the machine.
template <class StateEvent>
class StateMachine {
public:
    using State = BaseState<StateEvent>;

    explicit StateMachine(State& origin) : _origin(&origin), _currentState(&origin) {}

    void Handle(const StateEvent& event) {
        if (_currentState->Execute(event) == ProcessState::Done) _currentState = FindTransition(event);
    }
    void Reset() { _currentState = _origin; }
    State& CurrentState() const { return *_currentState; }

private:
    State* FindTransition(const StateEvent& event) const {
        for (State* next : _currentState->Transitions()) {
            if (next->Execute(event) != ProcessState::Denied) return next;
        }
        return _origin;
    }

    State *_origin, *_currentState;
};

}  // namespace Zelk
