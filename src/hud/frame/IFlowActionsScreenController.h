#pragma once

#include "base/Event.h"

#include <string>

namespace Zelk {

// The controller of a screen that plays a flow when it is shown, as the HUD sees it.
class IFlowActionsScreenController {
public:
    virtual ~IFlowActionsScreenController() = default;

    // Runs the action, which may be empty: at once, or after the showing of a level's rewards has been cut short.
    virtual void InterruptLevelRewarding(base::Delegate<> action) = 0;
    // A side map opens the start of its round instead.
    virtual void TryToOpenStartLevelModal(const std::string& levelUid, bool isDailyEvent, const std::string& tag) = 0;
};

}  // namespace Zelk
