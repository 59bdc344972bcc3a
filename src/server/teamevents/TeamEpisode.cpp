#include "server/teamevents/TeamEpisode.h"

#include "server/tables/GameTables.h"

namespace Zelk::server {

static Schedule ScheduleOfTeamEvents(const IConfig& tables) {
    const auto meta = tables.GetDefault<GameEventMetaConfig>();
    Schedule schedule(std::chrono::hours(meta->UtcHourToStart) + std::chrono::minutes(meta->UtcMinuteToStart),
                      SchedulableConfig::DayOf(meta->RelativeTimelineStart));
    for (const auto& [uid, row] : tables.Get<TeamCoopGameEventConfig>()) schedule.Add(SchedulableConfig::Of(*row));
    return schedule;
}

std::optional<TeamEpisode> TeamEpisode::Find(Call& call, const std::string& eventId, int version) {
    const IConfig& tables = GameTables::Of(call);
    const auto event = tables.Get<TeamCoopGameEventConfig>(eventId);
    if (!event) return std::nullopt;

    // During its first minute a weekly episode still counts as the next one.
    const base::Moment within = base::Moment(std::chrono::minutes(version)) + std::chrono::seconds(90);
    const base::Moment asked = version > 0 ? std::min(within, call.now) : call.now;
    const auto span = ScheduleOfTeamEvents(tables).Last(SchedulableConfig::Of(*event), asked);
    if (!span || span->start > call.now) return std::nullopt;
    return TeamEpisode{event, *span};
}

}  // namespace Zelk::server
