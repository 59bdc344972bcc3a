#pragma once

#include "base/Async.h"
#include "base/Enum.h"

#include <functional>

namespace Zelk {

class IModalsBuilder;
class ModalsController;

// Closed: it was shown, and has been closed. SweptAway: it was shown until the screen changed or all modals were
// closed. Merged: the same was open or in line already. Dropped: it left the line unseen, or its view could not be
// loaded. One that must be seen is never swept away: it comes back in its turn.
ENUM(ModalEnd, Closed, SweptAway, Merged, Dropped);

// One wish to see a modal. It ends when nobody holds it any more, so exactly once, whatever becomes of the modal.
struct ModalRequest {
    ModalRequest() = default;
    ModalRequest(const ModalRequest&) = delete;
    // Whoever waits goes on outside of the manager's lists, and may open the next modal at once. If the whole game has
    // ended, nobody goes on.
    ~ModalRequest() {
        base::Post([ended = ended, end = end, manager = manager] {
            if (manager) ended.Resolve(end);
        });
    }

    base::Ref<IModalsBuilder> manager;
    std::function<void(ModalsController&)> setUp;
    bool mustBeSeen = false;
    ModalEnd end = ModalEnd::Dropped;
    base::Promise<ModalEnd> ended;
};

}  // namespace Zelk
