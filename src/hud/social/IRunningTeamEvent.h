#pragma once

#include "core/context/IContext.h"

#include <optional>
#include <string>

namespace Zelk {

// What the team's chat knows of a team event.
struct TeamEventFacts {
    std::string uid;
    bool isCoop = false;  // or else team against team
    bool showsIcon = false, joined = false, finished = false, completed = false;
    std::string messageView = {};  // the view that stands on a nudge, about 200 by 200; empty: a trophy
};

// Filled by the team events with a SERVICE. Without it, none is running.
class IRunningTeamEvent {
public:
    virtual ~IRunningTeamEvent() = default;

    virtual std::optional<TeamEventFacts> HighestPriorityEvent() const = 0;
    // For the button on a nudge: opens that event, and lets a player join who has not yet.
    virtual void ShowHighestPriorityEvent() = 0;
};

inline std::optional<TeamEventFacts> RunningTeamEventIn(const IContext& context) {
    const auto events = context.Find<IRunningTeamEvent>();
    return events ? events->HighestPriorityEvent() : std::nullopt;
}

}  // namespace Zelk
