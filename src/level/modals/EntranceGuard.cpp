#include "level/modals/EntranceGuard.h"

#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(EntranceGuard, BASE(engine::Component), FIELD(_seconds));

base::Async<> EntranceGuard::Guard() {
    Take(true);
    co_await base::RealSeconds(_seconds);
    Take(false);
}

void EntranceGuard::Take(bool isGuarding) {
    GetComponent<engine::Image>()->raycastTarget = isGuarding;
    GetComponent<InvokeButtonClickOnBackButtonPress>()->SetEnabled(isGuarding);
}

}  // namespace Zelk
