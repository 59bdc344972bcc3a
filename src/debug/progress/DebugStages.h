#pragma once

#include "core/context/IContext.h"
#include "player/Location.h"

namespace Zelk {

class SideMapGameEvent;

// Takes the player's levels further without playing them, and tells everybody who follows them.
class DebugStages {
public:
    explicit DebugStages(IContext& context) : _context(&context) {}

    // The first so many levels of the road, each at least at that stage. Newly passed ones bring their stars.
    void PassRoad(int count, Stage stage);
    // Levels of its city, or else rounds.
    void PassEvent(SideMapGameEvent& event, int count, Stage stage);
    // The levels of a location up to that number, or all for -1; those of a side map through its event.
    void PassLocation(const std::string& locationUid, int count, Stage stage);

    std::vector<SideMapGameEvent*> ActiveSideMaps() const;  // by their uids

private:
    void Pass(Location& location, Location::LevelState& level, Stage stage);
    void Report(Location& location, const Location::LevelState& last, bool isNew);

    base::Ref<IContext> _context;
};

}  // namespace Zelk
