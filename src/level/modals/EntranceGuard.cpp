/*
 * Holds touches and the back key for `_seconds` each time it is enabled, then lets both go. Guard
 * waits frame by frame, and Take switches the image and the key handler together, both on this
 * same object.
 */
#include "level/modals/EntranceGuard.h"

#include "base/Clock.h"
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(EntranceGuard, BASE(engine::Component), FIELD(_seconds));

base::Async<> EntranceGuard::Guard() {
    Take(true);
    // A button that the window switches on meanwhile would get the key.
    const auto backKey = GetComponent<InvokeButtonClickOnBackButtonPress>();
    for (const double end = base::Clock::RealTime() + _seconds; base::Clock::RealTime() < end;) {
        backKey->Rejoin();
        co_await base::NextFrame();
    }
    Take(false);
}

void EntranceGuard::Take(bool isGuarding) {
    GetComponent<engine::Image>()->raycastTarget = isGuarding;
    GetComponent<InvokeButtonClickOnBackButtonPress>()->SetEnabled(isGuarding);
}

}  // namespace Zelk
