#pragma once

#include "ui/themes/ThemeDefinition.h"

#include <optional>

namespace Zelk {

// What a timed event brings to the interface.
struct EventLook {
    std::string uid, shortName;
    std::string curtain;  // a view in "curtains"; may be empty
    engine::Asset<ThemeDefinition> theme;
};

// For themes and curtains, from whoever runs the events. Without this service there are none.
class IEventLooks {
public:
    virtual ~IEventLooks() = default;
    virtual std::optional<EventLook> GetEvent(const std::string& uid) const = 0;
    virtual std::optional<EventLook> GetCurrentSideMapEvent() const = 0;    // on whose map the player is
    virtual std::optional<EventLook> GetAvailableSideMapEvent() const = 0;  // where the player could go
};

// A part of a view that belongs to an event.
class IEventProvider {
public:
    virtual ~IEventProvider() = default;
    virtual std::string GetEventUid() const = 0;
};

}  // namespace Zelk
