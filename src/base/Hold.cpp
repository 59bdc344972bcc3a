/*
 * Take lists a reason and hands out a Hold whose callback drops it again, unless the Holds is gone
 * by then.
 */
#include "base/Hold.h"

#include "base/Log.h"

#include <algorithm>

namespace base {

void Hold::LetGo() {
    // Emptied before the call, so the callback runs once even if it comes back here.
    if (const auto letGo = std::exchange(_letGo, nullptr)) Guard(letGo);
}

Hold Holds::Take(std::string reason) {
    _reasons.push_back(reason);
    Hold hold([holds = Ref(this), reason = std::move(reason)] {
        if (holds) holds->Drop(reason);
    });
    if (_reasons.size() == 1) Changed.Guarded(true);
    return hold;
}

void Holds::Drop(const std::string& reason) {
    _reasons.erase(std::ranges::find(_reasons, reason));
    if (_reasons.empty()) Changed.Guarded(false);
}

}  // namespace base
