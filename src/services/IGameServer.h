#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "base/OrderedMap.h"
#include "config/ConfigVersionInfo.h"

namespace Zelk {

// The game's own server. Throws Unavailable while it cannot be reached.
class IGameServer {
public:
    virtual ~IGameServer() = default;

    base::Event<const std::string&> OnConnectionErrorDetails;
    // The tables of which it has another version than the device, whose hashes these are.
    virtual base::Async<base::OrderedMap<std::string, RPC::ConfigVersionInfo>>
    LoadConfigs(base::OrderedMap<std::string, std::string> clientConfigs) = 0;
};

}  // namespace Zelk
