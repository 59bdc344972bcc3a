#pragma once

#include "hud/competition/League.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

class CompetitionGameEvent;

// Restart: the player has won in the Fire league, and begins again in Silver.
ENUM(LeagueChangeMessageType, None, Promotion, Demotion, Restart);

// What a period's end does to the player's league. It is a value, for the event may be gone when it is shown.
struct LeagueChange {
    static LeagueChange Of(const CompetitionGameEvent& endedEvent);
    League ShownLeague() const;

    std::string eventUid;
    LeagueChangeMessageType type = LeagueChangeMessageType::None;
    League playedLeague = League::Golden;
    int place = 1;
};

base::Async<ModalEnd> ShowLeagueChange(IContext& context, LeagueChange change, ModalOptions options);

}  // namespace Zelk
