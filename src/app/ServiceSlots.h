#pragma once

#include "core/context/ContextBase.h"

#include <string>

namespace Zelk {

// The services of a stage are registered together, and find those of the earlier stages initialised.
enum class ServiceStage {
    Platform,  // the stand-ins for the device's services, before anything else is loaded
    Priority,  // for the loading screen; they find the tables and the screens
    Startup,   // these two find the player's switches and the account, too
    Initial,
    Global,  // all others that stay when the player changes
    Player,  // made once the player is there, and again for another one
};

// Queues what has registered itself with SERVICE for the slots of that stage, in their order.
void AddServices(ServiceStage stage, ContextBase& context, IContext& game);

// Throws BadCall if a service has no slot, two have the same, or a slot has none.
void CheckServiceSlots();

// For people to read.
std::string DescribeServices();

}  // namespace Zelk
