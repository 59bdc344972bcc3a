#pragma once

#include "base/Async.h"

namespace Zelk {

// For all that a server keeps until the player has taken it. Book it together with its mark, wait for this, and only
// then let the server forget it: until then, another device may still put its save in the place of this one.
//
// What is booked without the player's doing waits for it before, too. He may have gone on on another device, and then
// that one's save comes first.
class ISaveArrival {
public:
    virtual ~ISaveArrival() = default;

    // Saves the player. True once the server has accepted that; else the mark stays in the save, and the server is told
    // at the next occasion.
    virtual base::Async<bool> UntilSaveArrived() = 0;
};

}  // namespace Zelk
