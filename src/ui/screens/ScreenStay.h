#pragma once

#include "core/context/IContext.h"
#include "ui/modals/ModalSequences.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The time that the player spends on the screen that he is on now. Whoever opens one window after the other asks before
// each whether it lasts: a window that is asked for while he leaves would open on the next screen. As long as it is
// held, no window comes between by itself.
//
//     const ScreenStay stay(*_context);
//     co_await reward;  // which flies on after its window has closed
//     if (!stay.Lasts()) co_return;
class ScreenStay {
public:
    explicit ScreenStay(const IContext& context)
        : _screens(context.Resolve<IScreensManager>()),
          _screen(_screens->TargetScreen()),
          _sequence(std::make_shared<base::Hold>(context.Resolve<IModalSequences>()->BeginSequence())) {}

    bool Lasts() const { return _screens && !_screens->IsTransitionInProgress() && _screens->ShownScreen() == _screen; }

private:
    base::Ref<IScreensManager> _screens;
    ScreenType _screen;
    std::shared_ptr<base::Hold> _sequence;
};

}  // namespace Zelk
