#pragma once

#include "level/GameController.h"

namespace Zelk {

struct BoosterConfig;

// How a booster in the player's hand is aimed. It hears what the finger does, and answers with the turn to play as soon
// as it has heard enough. Whether that turn would change anything is for the rules to say: if not, nothing is spent.
class BoostHandlerBase {
public:
    using Aim = std::optional<PlayerInput>;

    // Null, and logged, if the row names no kind of booster.
    static std::shared_ptr<BoostHandlerBase> MakeHandler(const BoosterConfig& config);

    virtual ~BoostHandlerBase() = default;
    virtual Aim OnStart(const Grid&, Coords) { return {}; }  // the finger comes down on a cell
    virtual Aim OnDown(Coords /*towards*/) { return {}; }    // slides towards a neighbour
    virtual void OnUp(Coords) {}                             // or leaves where it came down
    // The cell that it has been given so far, for those that take two steps.
    std::optional<Coords> FirstCoords;
    virtual void Reset() { FirstCoords.reset(); }

    std::string Id;
    BoosterItem Type = BoosterItem::None;
};

}  // namespace Zelk
