#pragma once

#include "config/tables/Events.h"
#include "protocol/backend/Competitions.h"
#include "server/Call.h"
#include "server/Periods.h"

namespace Zelk::server {

// An event that has leagues, with the two rows that describe it.
struct Competition {
    std::shared_ptr<const GameEventConfig> event;
    std::shared_ptr<const CompetitionGameEventConfig> leagues;

    // Its score is all that a player has gathered. In the others it is the best run without a lost level.
    bool CountsTotals() const { return leagues->SpecialType == "Casual" || leagues->SpecialType == "SideMap"; }
};

// When the competitions run, as their rows' schedules say.
class CompetitionCalendar {
public:
    explicit CompetitionCalendar(Call& call);

    std::vector<Competition> All() const;
    std::optional<Competition> Find(const std::string& eventId) const;

    std::optional<Occurrence> Running(const Competition& competition) const;
    std::optional<Occurrence> Named(const Competition& competition, int version) const;
    // The one that ended last; for one that has never ended, as long a time before its start.
    std::optional<Occurrence> LastFinished(const Competition& competition) const;
    // The running period and the next ones, for the game to go on with while it is offline.
    BCUserGameEventData Announce(const Competition& competition) const;

private:
    Call& _call;
    Schedule _schedule;
};

}  // namespace Zelk::server
