#pragma once

#include "base/Async.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

// Brings the assets of one family that a screen needs: those of its city, episode, event … A service.
class ISpecializedResourceManager {
public:
    virtual ~ISpecializedResourceManager() = default;
    // Behind the curtain; done at once if nothing has to change. It may tell its progress.
    virtual base::Async<> TryReload(std::string uid, ScreenType type) = 0;
    // Without these assets the screen cannot be shown.
    virtual bool IsRequired() const = 0;
};

}  // namespace Zelk
