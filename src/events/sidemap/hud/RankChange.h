#pragma once

#include "events/sidemap/SideMapGameEvent.h"

namespace Zelk {

// The player's place, and how it has changed since he last saw the leaderboard.
struct RankChange {
    std::optional<int> place;  // none before his first score
    bool hasRisen = false, hasFallen = false;

    static RankChange Of(const SideMapGameEvent* event) {
        if (!event || !event->EventLeaderboard().DoesOwnItemExist()) return {};
        const int now = event->EventLeaderboard().GetOwnSubmittedPlace();
        const int last = event->GetLastRankShownInCurrentLeague();
        return {now, last > 0 && now < last, last > 0 && now > last};
    }
};

}  // namespace Zelk
