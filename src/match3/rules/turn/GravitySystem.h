#pragma once

#include "match3/rules/turn/Turn.h"

#include <functional>
#include <memory>

namespace Zelk {

// Asked before each choice of colours: how much should the board help, after what has been achieved?
using AssistParamsProvider =
    std::function<AssistParams(int remainingMoves, const AssistState& achieved, const AssistState& original)>;

// Plays one input on a level until the board is at rest. It keeps its memory from turn to turn, so that trials do not
// allocate; one belongs to one thread.
class GravitySystem {
public:
    GravitySystem();
    ~GravitySystem();

    // Changes the level and fills the record. The board forgets by itself what belonged to the last turn. An input that
    // does nothing leaves an empty record with the result Fail. When it throws, the level is half changed: drop it.
    void CreateSimulation(LevelState& level, const PlayerInput& input, const SimulationInputParams& params,
                          GameSimulation& record, const AssistParamsProvider* assist = nullptr);

    // Whether that input would change anything. A booster that would not is refused, so nobody spends one for nothing.
    bool WouldChange(const LevelState& level, const PlayerInput& input, const SimulationInputParams& params);
    // The cells where that booster would change something.
    CellSet TargetsOf(BoosterItem booster, const LevelState& level, const SimulationInputParams& params);

    struct Memory;

private:
    std::unique_ptr<Memory> _memory;
};

}  // namespace Zelk
