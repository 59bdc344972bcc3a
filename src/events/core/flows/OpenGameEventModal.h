#pragma once

#include "base/Registry.h"
#include "core/context/IContext.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

// Lets the action "OpenGameEventModal" reach a family of events. The game events come first, with the order 0:
//
//     REGISTER(EventOpener, "races", {ChooseRace, ShowsRaceIcon, ShowRace}, 10);
struct EventOpener {
    // That event if it is of this family, or its foremost one where none is named; else empty.
    std::string (*choose)(IContext& context, const std::string& namedUid);
    bool (*showsIcon)(IContext& context, const std::string& eventUid);
    void (*open)(IContext& context, const std::string& eventUid, ShowMode showMode);
};

}  // namespace Zelk
