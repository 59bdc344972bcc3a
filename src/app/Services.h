#pragma once

#include "core/ContextBase.h"

#include <functional>
#include <string>
#include <vector>

namespace Zelk {

// A service by the interface that others ask for, and how it comes into a context. With neither `add` nor
// `elsewhere` it is still to come, with its first caller.
struct ServiceEntry {
    // `game` has the services that are there already.
    using Add = std::function<void(ContextBase& context, IContext& game)>;
    std::string name;
    Add add = nullptr;
    std::string elsewhere = {};  // who provides it instead
};

// The place to add a service to the game: one line, in the order in which they need each other. A service finds the
// earlier ones initialised.
const std::vector<ServiceEntry>& PriorityManagers();  // for the loading screen; they find the tables and the screens
const std::vector<ServiceEntry>& StartupManagers();   // these two find the player's switches and the account, too
const std::vector<ServiceEntry>& InitialManagers();
const std::vector<ServiceEntry>& GlobalServices();  // all others that stay when the player changes
const std::vector<ServiceEntry>& PlayerServices();  // made once the player is there, and again for another one

void AddServices(const std::vector<ServiceEntry>& services, ContextBase& context, IContext& game);

}  // namespace Zelk
