#pragma once

#include "base/Async.h"
#include "base/Hold.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

// For whoever opens one window after the other, and for whoever waits until all is over.
class IModalSequences {
public:
    virtual ~IModalSequences() = default;

    // Done when the player has nothing before him and nothing on its way to him: no window is open, in line or held
    // back, and nobody is between two windows.
    virtual base::Async<> AtRest() const = 0;
    // For a way from one window to the next that takes more than a moment. A ScreenStay holds it by itself.
    virtual base::Hold BeginSequence() = 0;
};

// That a window is about one thing, such as the event with that uid, is mostly all that its request has to tell. While
// it is open or in line, another request for the same is merged with it:
//
//     auto closed = _modals->Open<RaceInfoController>(setUp, {.params = About(raceUid)});
ModalSetupParams About(std::string subject);

}  // namespace Zelk
