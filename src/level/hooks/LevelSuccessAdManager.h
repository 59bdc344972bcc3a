#pragma once

#include "level/hooks/GameEventMatch3ManagersCollection.h"

namespace Zelk {

// The video after a win that brings an event's score a second time.
class LevelSuccessAdManager {
public:
    // Finds the first event with a score and a video. On an event's own map only that event counts, elsewhere only
    // those without a map.
    LevelSuccessAdManager(IContext& context, std::shared_ptr<const Level> level,
                          const GameEventMatch3ManagersCollection& events, ScreenType screen);

    // Null if nothing is offered, or no longer: the event may end while the player looks at it.
    const EventWinScore* Offer() const;
    std::string AdEngagementSource() const { return "level_success_" + _manager->ActiveGameEventUid(); }
    // Pays, once, if it still counts.
    void AdWatchedHandler();

private:
    base::Ref<IContext> _context;
    std::shared_ptr<const Level> _level;
    GameEventMatch3ManagersCollection::Manager _manager;
    EventWinScore _offer;
};

}  // namespace Zelk
