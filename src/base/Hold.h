#pragma once

#include "base/Event.h"
#include "base/Object.h"

#include <functional>
#include <string>
#include <vector>

namespace base {

// Keeps something back (input, the HUD, pop-ups, a flow) for as long as it lives. Keep it in the coroutine or the
// component that needs it, and no way out can forget to let go:
//
//     const Hold fingersOff = _input->Block();
//     co_await FlyStars();
class [[nodiscard]] Hold {
public:
    Hold() = default;
    explicit Hold(std::function<void()> letGo) : _letGo(std::move(letGo)) {}
    Hold(Hold&& other) noexcept : _letGo(std::exchange(other._letGo, nullptr)) {}
    Hold& operator=(Hold other) noexcept {
        std::swap(_letGo, other._letGo);
        return *this;
    }
    ~Hold() { LetGo(); }

    void LetGo();
    explicit operator bool() const { return bool(_letGo); }

private:
    std::function<void()> _letGo;
};

// The other side: whoever can be held back has one of these. A hold may outlive it.
class Holds : public Object {
public:
    Event<bool> Changed;  // raised with true for the first hold, with false when the last has let go

    Hold Take(std::string reason);
    bool Any() const { return !_reasons.empty(); }
    const std::vector<std::string>& Reasons() const { return _reasons; }

private:
    void Drop(const std::string& reason);

    std::vector<std::string> _reasons;
};

}  // namespace base
