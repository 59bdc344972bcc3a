#pragma once

#include "social/chat/ChatActions.h"

namespace Zelk {

// Lets the player choose one picture or video of the device.
class IMediaPicker {
public:
    virtual ~IMediaPicker() = default;
    // Without a file if the player has chosen none. Stopping it closes the chooser. Throws Unavailable on a device that
    // has none.
    virtual base::Async<PickedMedia> Pick() = 0;
};

}  // namespace Zelk
