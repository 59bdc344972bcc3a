#pragma once

#include "core/time/Schedule.h"
#include "protocol/backend/Periods.h"

namespace Zelk::server {

// A running of an event, as the game names it in a question and the server in a reply: see protocol/backend/Periods.h.
int VersionOf(const Occurrence& period);
TScheduledTime OnTheWire(const Occurrence& period);

// The one that runs now.
std::optional<Occurrence> RunningPeriod(const Schedule& schedule, const SchedulableConfig& row, base::Moment now);
// The one of that version, if it has begun; 0 names the one that began last. Never its neighbour.
std::optional<Occurrence> PeriodNamed(const Schedule& schedule, const SchedulableConfig& row, int version,
                                      base::Moment now);

}  // namespace Zelk::server
