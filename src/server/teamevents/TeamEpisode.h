#pragma once

#include "config/tables/Events.h"
#include "core/time/Schedule.h"
#include "server/Call.h"

namespace Zelk::server {

// One running of a team event.
struct TeamEpisode {
    std::shared_ptr<const TeamCoopGameEventConfig> event;
    Occurrence span;

    // The one that the game knows by that version; below 1, the one that began last. Nothing if there never was one.
    static std::optional<TeamEpisode> Find(Call& call, const std::string& eventId, int version = -1);

    int Version() const { return int(span.start.time_since_epoch() / std::chrono::minutes(1)); }
    std::string Id() const { return event->Uid + "_" + std::to_string(Version()); }
    bool IsBattle() const { return event->TeamEventType == "TeamVsTeam"; }
};

}  // namespace Zelk::server
