/*
 * Works out when competitions run, from the event tables and the time of the call, and prepares
 * their periods for sending. The constructor builds one schedule from the event rows, and every
 * question about a period is answered from it. Find pairs the two table rows that make up a
 * competition, and the other lookups take that pair.
 */
#include "server/competition/CompetitionCalendar.h"

#include "server/tables/GameTables.h"

namespace Zelk::server {

static constexpr int periodsAnnounced = 3;

static Schedule ScheduleOfEvents(const IConfig& tables) {
    const auto meta = tables.GetDefault<GameEventMetaConfig>();
    Schedule schedule(std::chrono::hours(meta->UtcHourToStart) + std::chrono::minutes(meta->UtcMinuteToStart),
                      SchedulableConfig::DayOf(meta->RelativeTimelineStart));
    for (const auto& [uid, row] : tables.Get<GameEventConfig>()) {
        if (uid != "weeklyleaderboard") schedule.Add(SchedulableConfig::Of(*row));
    }
    return schedule;
}

CompetitionCalendar::CompetitionCalendar(Call& call) : _call(call), _schedule(ScheduleOfEvents(GameTables::Of(call))) {}

std::vector<Competition> CompetitionCalendar::All() const {
    std::vector<Competition> all;
    for (const auto& [uid, row] : GameTables::Of(_call).Get<CompetitionGameEventConfig>()) {
        if (const auto competition = Find(uid)) all.push_back(*competition);
    }
    return all;
}

std::optional<Competition> CompetitionCalendar::Find(const std::string& eventId) const {
    const IConfig& tables = GameTables::Of(_call);
    const Competition found{tables.Get<GameEventConfig>(eventId), tables.Get<CompetitionGameEventConfig>(eventId)};
    // An id needs a row in both tables; with only one of them, All passes over it too.
    return found.event && found.leagues ? std::optional(found) : std::nullopt;
}

std::optional<Occurrence> CompetitionCalendar::Running(const Competition& competition) const {
    return RunningPeriod(_schedule, SchedulableConfig::Of(*competition.event), _call.now);
}

std::optional<Occurrence> CompetitionCalendar::Named(const Competition& competition, int version) const {
    return PeriodNamed(_schedule, SchedulableConfig::Of(*competition.event), version, _call.now);
}

std::optional<Occurrence> CompetitionCalendar::LastFinished(const Competition& competition) const {
    const auto row = SchedulableConfig::Of(*competition.event);
    const auto last = _schedule.Last(row, _call.now);
    // The last period to have started may still be running, in which case the search goes on from
    // just before its start.
    if (!last || last->end <= _call.now) return last;
    const auto before = _schedule.Last(row, last->start - std::chrono::milliseconds(1));
    if (before && before->end <= _call.now) return before;
    // Without a finished predecessor, one of equal length is assumed right before: a first period
    // from day 10 to day 17 gives day 3 to day 10.
    return Occurrence{last->start - (last->end - last->start), last->start};
}

BCUserGameEventData CompetitionCalendar::Announce(const Competition& competition) const {
    const auto row = SchedulableConfig::Of(*competition.event);
    BCUserGameEventData data{.EventId = competition.event->Uid};
    if (const auto running = Running(competition)) data.CurrentPeriod = OnTheWire(*running);
    base::Moment from = _call.now;
    for (int i = 0; i < periodsAnnounced; i++) {
        const auto next = _schedule.Next(row, from);
        // Besides running out of periods, this stops at one that would not move the search
        // forward, or that is already given as the current one.
        if (!next || next->end <= from || OnTheWire(*next) == data.CurrentPeriod) break;
        data.Schedule.push_back(OnTheWire(*next));
        // One millisecond short of the end, so that a period starting exactly when this one ends
        // still lies ahead of the search.
        from = next->end - std::chrono::milliseconds(1);
        if (row.type == SchedulingType::Absolute) break;
    }
    return data;
}

}  // namespace Zelk::server
