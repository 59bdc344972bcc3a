#pragma once

#include "base/Event.h"

namespace Zelk {

// Beside the presenter of a modal that comes and goes in a way of its own.
class IModalsAnimation {
public:
    virtual ~IModalsAnimation() = default;
    virtual void Show() = 0;
    virtual void Hide(base::Delegate<> onCompleted) = 0;
};

}  // namespace Zelk
