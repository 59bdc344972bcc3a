/*
 * Turns an event id and a version into the event's row and the span of that running. The schedule
 * is built anew for each search from the server's current tables, so published or patched events
 * count at once.
 */
#include "server/teamevents/TeamEpisode.h"

#include "server/Periods.h"
#include "server/tables/GameTables.h"

#include <algorithm>

namespace Zelk::server {

static Schedule ScheduleOfTeamEvents(const IConfig& tables) {
    const auto meta = tables.GetDefault<GameEventMetaConfig>();
    Schedule schedule(std::chrono::hours(meta->UtcHourToStart) + std::chrono::minutes(meta->UtcMinuteToStart),
                      SchedulableConfig::DayOf(meta->RelativeTimelineStart));
    // All team events go in, though only one is sought, so the period is found in the full
    // schedule.
    for (const auto& [uid, row] : tables.Get<TeamCoopGameEventConfig>()) schedule.Add(SchedulableConfig::Of(*row));
    return schedule;
}

std::optional<TeamEpisode> TeamEpisode::Find(Call& call, const std::string& eventId, int version) {
    const IConfig& tables = GameTables::Of(call);
    const auto event = tables.Get<TeamCoopGameEventConfig>(eventId);
    if (!event) return std::nullopt;

    // Versions below 0 are passed on as 0.
    const auto span =
        PeriodNamed(ScheduleOfTeamEvents(tables), SchedulableConfig::Of(*event), std::max(version, 0), call.now);
    return span ? std::optional(TeamEpisode{event, *span}) : std::nullopt;
}

}  // namespace Zelk::server
