/*
 * Replays a recorded turn on a board and answers questions about it. The record holds actions of
 * many types in order of step; Visit hands over the one at a place with its real type, so the
 * helpers here ask at compile time what that type can do. Apply goes through the places in order,
 * and a caller may walk them singly with ApplyAction for the same result. Clear must come between
 * two turns.
 */
#include "match3/rules/GameSimulation.h"

#include "base/Log.h"

#include <algorithm>

namespace Zelk {

void DestroyedTiles::Add(const Tile& tile) {
    const TileSpeciality speciality = tile.Speciality;
    // Only a tile with no speciality and a real colour counts here; a bomb goes to its own counter
    // whatever its kind.
    if (speciality == TileSpeciality::None && tile.Kind > TileKinds::None) Plain[static_cast<int>(tile.Kind)]++;
    LineBreakers += speciality == TileSpeciality::RowBreaker || speciality == TileSpeciality::ColumnBreaker;
    Bombs += speciality == TileSpeciality::Bomb;
    ColorBombs += speciality == TileSpeciality::ColorBomb;
    Propellers += speciality == TileSpeciality::Propeller;
    // Independent of the counts above: a plain tile with the label raises both.
    EventLabels += tile.IsAnyOf(TileState::GameEventLabel);
}

void GameSimulation::Clear(const PlayerInput& input) {
    Destroyed = {};
    Input = input;
    Result = SimulationResult::Fail;
    ShuffleCount = 0;
    MatchesHappened = 0;
    TilesSpawnedCount = 0;
    HitPositions.Clear();
    Actions.Clear();
    MatchIds.clear();
    AssistLog.clear();
    _definedTileKinds.clear();
}

void GameSimulation::ApplyAction(int place, Grid& grid) const {
    // An action that needs the whole turn takes the simulation too; one with neither form of Apply
    // changes nothing on the board.
    Actions.Visit(place, [&](const auto& action) {
        if constexpr (requires { action.Apply(grid, *this); })
            action.Apply(grid, *this);
        else if constexpr (requires { action.Apply(grid); })
            action.Apply(grid);
    });
    // After the last action the board's counter catches up with numbers given to tiles that were
    // only planned. It cannot go back: 40 on the board and 37 here stays 40.
    if (place + 1 == Actions.Count()) grid.TilesSpawnedCount = std::max(grid.TilesSpawnedCount, TilesSpawnedCount);
}

void GameSimulation::Apply(Grid& grid) const {
    for (int place = 0; place < Actions.Count(); ++place) ApplyAction(place, grid);
}

CellSet GameSimulation::AffectedCoords(int place) const {
    CellSet coords;
    Actions.Visit(place, [&](const auto& action) {
        // Action types without this method leave the set empty.
        if constexpr (requires { action.AddAffectedCoords(coords); }) action.AddAffectedCoords(coords);
    });
    return coords;
}

// Keeps one entry per tile id, so a later choice replaces the earlier.
void GameSimulation::DefineTileKind(int tileId, TileKinds kind) {
    for (DefinedKind& defined : _definedTileKinds)
        if (defined.tileId == tileId) {
            defined.kind = kind;
            return;
        }
    _definedTileKinds.push_back({tileId, kind});
}

TileKinds GameSimulation::GetDefinedTileKind(int tileId) const {
    for (const DefinedKind& defined : _definedTileKinds)
        if (defined.tileId == tileId) return defined.kind;
    return TileKinds::None;
}

bool GameSimulation::IsBreakPointForGondola(Coords coords, const HitWaitParams& hit) const {
    const auto landsThere = [&](const auto& flight) { return flight.TargetCoords == SmallCoords(coords); };
    switch (hit.BoostInfo.Kind) {
    case BoostKind::Propeller:
        return Actions.CountIf<ActionPropellerFlight>(landsThere) > 0;
    case BoostKind::SkunkHit:
        return Actions.CountIf<ActionPlaySkunkHit>(landsThere) > 0;
    case BoostKind::FireWorks:
        return Actions.CountIf<ActionFireWorksFlight>(landsThere) > 0;
    default:
        return false;
    }
}

int GameSimulation::CountSpawnsFor(TileSpeciality speciality) const {
    return Actions.CountIf<ActionSpawn>([&](const ActionSpawn& spawn) { return spawn.Tile.Speciality == speciality; });
}

void GameSimulation::DebugValidate() const {
    for (int place = 0; place < Actions.Count(); ++place)
        if (const auto* movement = Actions.As<ActionPerformTileMovement>(place);
            movement && !IsOnTable(movement->SettleCoords))
            base::LogError("For ActionPerformTileMovement SETTLE NOT FOUND: tile {} from {}", movement->TileId,
                           Coords(movement->StartCoords).ToString());
}

std::string GameSimulation::ToString() const {
    std::string text =
        "\nPlayerInput: " + Input.ToString() + "\nResult: " + base::ToText(Result) + "\nCreated simulation:\n";
    for (int place = 0; place < Actions.Count(); ++place) {
        const int step = Actions.StepOf(place);
        // Relies on the record being sorted by step: steps 0, 0, 2 give the headings Turn 0 and
        // Turn 2.
        if (place == 0 || Actions.StepOf(place - 1) != step) text += "\nTurn " + std::to_string(step) + " =>\n";
        Actions.Visit(place, [&](const auto& action) { text += base::TypeName(typeid(action)); });
        for (const Coords coords : AffectedCoords(place)) text += " " + coords.ToString();
        text += "\n";
    }
    return text;
}

}  // namespace Zelk
