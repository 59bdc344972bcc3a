#pragma once

#include "core/context/IContext.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The time that the player spends on the screen that he is on now. Whoever opens one window after the other asks before
// each whether it lasts: a window that is asked for while he leaves would open on the next screen. As long as it is
// held, no window comes between by itself, until the player taps something else.
//
//     const ScreenStay stay(*_context);
//     co_await reward;  // which flies on after its window has closed
//     if (!stay.Lasts()) co_return;
class ScreenStay {
public:
    explicit ScreenStay(const IContext& context)
        : _screens(context.Resolve<IScreensManager>()),
          _screen(_screens->TargetScreen()),
          _sequence(std::make_shared<base::Hold>(context.Resolve<IModalSequences>()->BeginSequence())) {
        std::erase_if(_all, [](const auto& sequence) { return sequence.expired(); });
        _all.push_back(_sequence);
    }

    bool Lasts() const { return _screens && !_screens->IsTransitionInProgress() && _screens->ShownScreen() == _screen; }
    // And he has tapped nothing else meanwhile. For a window that only comes back, or leads on to something: it would
    // cover what he has chosen.
    bool IsUndisturbed() const { return Lasts() && *_sequence; }

    // He has tapped something else between two windows, and waits for nothing that was to come next.
    static void DisturbAll() {
        for (const auto& sequence : std::exchange(_all, {})) {
            if (const auto held = sequence.lock()) held->LetGo();
        }
    }

private:
    base::Ref<IScreensManager> _screens;
    ScreenType _screen;
    std::shared_ptr<base::Hold> _sequence;
    static inline std::vector<std::weak_ptr<base::Hold>> _all;
};

// The way from a window that comes back afterwards. What goes wrong there is logged, and the player is back.
inline base::Async<> Follow(std::function<base::Async<>()> detour) {
    try {
        auto way = detour();
        co_await way;
    } catch (...) {
        base::LogException(std::current_exception());
    }
}

}  // namespace Zelk
