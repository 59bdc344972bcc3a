#pragma once

#include "match3/rules/PlayerInput.h"
#include "match3/rules/actions/Actions.h"

namespace Zelk {

ENUM(SimulationResult, Fail, Success, SuccessWin, SuccessTickingBombLose, SuccessShuffleLose)

// The destroyed tiles that events of the world may count.
struct DestroyedTiles {
    std::array<int, static_cast<int>(TileKinds::COUNT)> Plain{};  // by colour
    int LineBreakers = 0, Bombs = 0, ColorBombs = 0, Propellers = 0;
    int EventLabels = 0;

    void Add(const Tile& tile);
    int PlainOf(TileKinds kind) const { return kind > TileKinds::None ? Plain[static_cast<int>(kind)] : 0; }
    int Boosters() const { return LineBreakers + Bombs + ColorBombs + Propellers; }
};

// One turn: what the player did, everything that then changed on the board, and how it ended. Applied to a copy of the
// old board it gives the new one. Whoever plays many turns keeps one and clears it.
class GameSimulation {
public:
    explicit GameSimulation(const PlayerInput& input = {}) : Input(input) {}
    void Clear(const PlayerInput& input);

    // Steps count the turn's time; actions of one step keep their order.
    template <class Action>
    void AddLogicalAction(int step, const Action& action) {
        Actions.Add(step, action);
    }
    // Takes out all actions of that type first.
    template <class Action>
    void ReplaceLogicalActionOfSameType(int step, const Action& action) {
        Actions.template RemoveAll<Action>();
        Actions.Add(step, action);
    }
    int MinTurn() const { return IsNotEmpty() ? Actions.StepOf(0) : 0; }
    int MaxTurn() const { return IsNotEmpty() ? Actions.StepOf(Actions.Count() - 1) : 0; }
    // An empty turn: the input did nothing.
    bool IsNotEmpty() const { return Actions.Count() > 0; }

    // Refresh the multi-size marks of the board first.
    void Apply(Grid& grid) const;
    void ApplyAction(int place, Grid& grid) const;
    CellSet AffectedCoords(int place) const;

    // Colours chosen for tiles after they had been recorded.
    void DefineTileKind(int tileId, TileKinds kind);
    // None when the recorded colour holds.
    TileKinds GetDefinedTileKind(int tileId) const;

    // Whether a flight of the sort that has brought this hit lands on that cell.
    bool IsBreakPointForGondola(Coords coords, const HitWaitParams& hit) const;
    // Specials of that sort that matches have formed.
    int CountSpawnsFor(TileSpeciality speciality) const;
    // Removed tiles whose state satisfies the predicate.
    template <class Predicate>
    int CountRemovesFor(Predicate predicate) const {
        return Actions.CountIf<ActionRemoveTile>([&](const auto& action) { return predicate(action.TileState); });
    }
    // Logs every tile that sets off and never comes to rest: the screen would wait for it for ever.
    void DebugValidate() const;
    std::string ToString() const;

    PlayerInput Input;
    SimulationResult Result = SimulationResult::Fail;
    int ShuffleCount = 0;
    int MatchesHappened = 0;
    int TilesSpawnedCount = 0;  // of the new board; also tiles that were only planned take numbers
    CoordsList HitPositions;    // where rain has struck
    DestroyedTiles Destroyed;
    ActionRecord<AllActions> Actions;
    std::vector<FixedList<int, MaxDimensionX>> MatchIds;  // tile ids of each match, by the number that hits carry
    std::vector<std::string> AssistLog;                   // only when the parameters of the turn ask for it

private:
    struct DefinedKind {
        int tileId;
        TileKinds kind;
    };
    std::vector<DefinedKind> _definedTileKinds;
};

}  // namespace Zelk
