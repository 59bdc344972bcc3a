#pragma once

#include "player/Location.h"

namespace Zelk {

// The places of the travel world.
class ILocationManager {
public:
    virtual ~ILocationManager() = default;
    virtual std::shared_ptr<Location> GetLocation(std::string_view uid) = 0;  // null if there is no such place
    virtual std::string GetLastUnlockedLocationUid() = 0;
    // The city of an event while one of its screens is shown; null otherwise.
    virtual std::shared_ptr<Location> GetPopupCity() = 0;
};

}  // namespace Zelk
