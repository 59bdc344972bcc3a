#pragma once

#include "config/tables/Events.h"
#include "server/Call.h"
#include "server/Periods.h"

namespace Zelk::server {

// One running of a team event.
struct TeamEpisode {
    std::shared_ptr<const TeamCoopGameEventConfig> event;
    Occurrence span;

    // The one that the game knows by that version; below 1, the one that began last. Nothing if it has not begun.
    static std::optional<TeamEpisode> Find(Call& call, const std::string& eventId, int version = -1);

    int Version() const { return VersionOf(span); }
    std::string Id() const { return event->Uid + "_" + std::to_string(Version()); }
    bool IsBattle() const { return event->TeamEventType == "TeamVsTeam"; }
};

}  // namespace Zelk::server
