#pragma once

#include <utility>

namespace Zelk {

// Does it when the block is left in any way, also when its coroutine is stopped.
template <class Action>
class Finally {
public:
    explicit Finally(Action action) : _action(std::move(action)) {}
    Finally(const Finally&) = delete;
    ~Finally() { _action(); }

private:
    Action _action;
};

}  // namespace Zelk
