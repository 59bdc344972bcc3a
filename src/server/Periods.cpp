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
    if (version == 0) {
        if (const auto running = RunningPeriod(schedule, row, now)) return running;
    }
    const base::Moment within = base::Moment(std::chrono::minutes(version)) + std::chrono::seconds(90);
    const auto period = schedule.Last(row, version == 0 ? now : within);
    const bool isMeant = period && (version == 0 || VersionOf(*period) == version);
    return isMeant && period->start <= now ? period : std::nullopt;
}

}  // namespace Zelk::server
