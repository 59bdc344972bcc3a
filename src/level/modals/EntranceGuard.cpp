#include "level/modals/EntranceGuard.h"

namespace Zelk {

DESCRIBE(EntranceGuard, BASE(engine::Component), FIELD(_seconds));

base::Async<> EntranceGuard::Guard() {
    GetComponent<engine::Image>()->raycastTarget = true;
    co_await base::RealSeconds(_seconds);
    GetComponent<engine::Image>()->raycastTarget = false;
}

}  // namespace Zelk
