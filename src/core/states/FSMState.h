/*
 * Keeps for one state a table from transitions to target states, with hooks that derived states
 * override. The class only answers which state a transition leads to; it neither changes state nor
 * calls the hooks itself. Mistakes in building the table are logged and leave it unchanged.
 */
#pragma once

#include "base/Enum.h"
#include "base/Log.h"
#include "base/OrderedMap.h"

namespace Zelk {

// One state of a machine whose transitions and states are enumerations. In both, 0 means "none".
template <base::NamedEnum Transition, base::NamedEnum StateId>
class FSMState {
public:
    explicit FSMState(StateId id) : _stateId(id) {}
    virtual ~FSMState() = default;

    StateId ID() const { return _stateId; }

    void AddTransition(Transition trans, StateId stateId) {
        if (trans == Transition{}) return base::LogError("Can not add default transition enum value");
        if (stateId == StateId{}) return base::LogError("Can not add default state enum value");
        // try_emplace keeps an existing entry, so the first target stays until DeleteTransition
        // removes it, and even adding the same pair again is logged.
        if (_targets.try_emplace(trans, stateId).second) return;
        base::LogError("FSMState ERROR: State {} already has transition {}Impossible to assign to another state",
                       base::ToText(_stateId), base::ToText(trans));
    }
    void DeleteTransition(Transition trans) {
        if (_targets.erase(trans) > 0) return;
        base::LogError("FSMState ERROR: Transition {} passed to {} was not on the state's transition list",
                       base::ToText(trans), base::ToText(_stateId));
    }
    StateId GetOutputState(Transition trans) const {
        const StateId* target = _targets.Find(trans);
        // AddTransition refuses the 0 state as a target, so this answer can only mean that there
        // is no entry.
        return target ? *target : StateId{};
    }

    virtual void DoBeforeEntering() {}
    virtual void DoBeforeLeaving() {}
    virtual void UpdateState(float /*seconds*/) {}
    virtual void RefreshState() {}

private:
    StateId _stateId;
    base::OrderedMap<Transition, StateId> _targets;
};

}  // namespace Zelk
