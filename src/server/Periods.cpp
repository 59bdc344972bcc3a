/*
 * Works out which occurrence of a schedule is meant: the one running now, or one named by its
 * version. A version is the start in whole minutes since the epoch, so it can be turned back into
 * a moment to search from. PeriodNamed returns nothing for an occurrence that has not begun.
 */
#include "server/Periods.h"

namespace Zelk::server {

int VersionOf(const Occurrence& period) { return int(period.start.time_since_epoch() / std::chrono::minutes(1)); }

TScheduledTime OnTheWire(const Occurrence& period) {
    return {VersionOf(period), period.start.time_since_epoch().count(), period.end.time_since_epoch().count()};
}

// During its first minute a weekly period still counts as the next one.
std::optional<Occurrence> RunningPeriod(const Schedule& schedule, const SchedulableConfig& row, base::Moment now) {
    for (const auto& period : {schedule.Last(row, now), schedule.Next(row, now)}) {
        if (period && period->Contains(now)) return period;
    }
    return std::nullopt;
}

std::optional<Occurrence> PeriodNamed(const Schedule& schedule, const SchedulableConfig& row, int version,
                                      base::Moment now) {
    std::optional<Occurrence> period;
    if (version == 0) {
        period = RunningPeriod(schedule, row, now);
        // Between two periods, version 0 means the latest one before now.
        if (!period) period = schedule.Last(row, now);
    } else {
        // Version 100 starts at minute 100 and is looked up from 101:30, past the first minute in
        // which a weekly period still counts as the next one.
        const base::Moment afterFirstMinute = base::Moment(std::chrono::minutes(version)) + std::chrono::seconds(90);
        period = schedule.Last(row, afterFirstMinute);
        // Last may find a different period when none started at that minute.
        if (period && VersionOf(*period) != version) return std::nullopt;
    }
    return period && period->start <= now ? period : std::nullopt;
}

}  // namespace Zelk::server
