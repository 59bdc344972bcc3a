#include "ui/modals/GenericModalsBlocker.h"

#include "base/Clock.h"
#include "core/BDebug.h"

#include <algorithm>

namespace Zelk {

bool GenericModalsBlocker::IsBlocked() const {
    return std::any_of(_ends.begin(), _ends.end(), [](auto& block) { return block.second > base::Clock::Time(); });
}

bool GenericModalsBlocker::IsBlockedBy(const std::string& source) const {
    auto* end = _ends.Find(source);
    return end && *end > base::Clock::Time();
}

void GenericModalsBlocker::StartBlocking(const std::string& source, double fallbackTime) {
    if (IsBlockedBy(source)) return BDebug::LogError(LogCat::General, "{} is already blocked", source);
    _ends[source] = base::Clock::Time() + fallbackTime;
}

}  // namespace Zelk
