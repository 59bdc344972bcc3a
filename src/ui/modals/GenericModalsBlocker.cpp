/*
 * Keeps a numbered list of timed blocks and tells whether one of them still runs, in general or
 * for one source.
 */
#include "ui/modals/GenericModalsBlocker.h"

#include "base/Clock.h"

#include <algorithm>

namespace Zelk {

bool GenericModalsBlocker::IsBlocked() const {
    return std::any_of(_blocks.begin(), _blocks.end(),
                       [](auto& block) { return block.second.end > base::Clock::Time(); });
}

bool GenericModalsBlocker::IsBlockedBy(const std::string& source) const {
    return std::any_of(_blocks.begin(), _blocks.end(), [&](auto& block) {
        return block.second.source == source && block.second.end > base::Clock::Time();
    });
}

base::Hold GenericModalsBlocker::Block(const std::string& source, double fallbackTime) {
    // Keyed by number, so two blocks from one source end separately. Forty seconds begun at game
    // time 100 stop counting at 140, though the entry stays until its hold is released.
    _blocks[++_count] = {source, base::Clock::Time() + fallbackTime};
    return base::Hold([blocker = base::Ref(this), number = _count] {
        if (blocker) blocker->_blocks.erase(number);
    });
}

}  // namespace Zelk
