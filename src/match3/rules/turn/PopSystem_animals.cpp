/*
 * Resettles the animals that hits have driven from their frames. MarkAnimalReceivedDamage collects
 * them while hits land, and HandleAnimals then takes them in shuffled order and empties the list.
 * An animal tries the cells around its own place, then those around linked places of other scared
 * animals. Releasing as many as the goal still wants clears the remaining frames from the board.
 */
#include "match3/rules/turn/PopSystem.h"
#include "match3/rules/turn/Turn.h"

// Animals that are scared out of their frames look for another one nearby. One that finds none is free.
namespace Zelk {

void PopSystem::MarkAnimalReceivedDamage(Coords coords, int tileId, const HitWaitParams& hit) {
    _hiddenAnimals.push_back({tileId, coords, hit});
}

static bool IsNeighbourCell(const Grid& grid, Coords a, Coords b) {
    const Cell* cell = grid.GetCell(a);
    return cell && grid.Contains(b) && a.IsUnitDistanceFrom(b) && !cell->HasWallTo(b);
}

static void ReleaseAnimal(Turn& turn, int tileId, Coords coords) {
    // Just the id and place of the frame were kept, so a frame with its animal is rebuilt from
    // them for the reactions.
    Tile frame(tileId, TileAsset::Frame, {}, TileKinds::None);
    frame.Speciality = TileSpeciality::Frame;
    frame.State = TileState::AnimalMod;
    turn.reactions.RegisterTileShouldReactOnDie(turn, {.TileCoords = coords, .Tile = frame});
    turn.goals.OnGoalsReceived(GoalActionSpecial(coords, GoalActionType::AnimalReleased, TileKinds::Undefined), turn);
}

void PopSystem::HandleAnimals(Turn& turn, Queue& cellsToDamage) {
    if (_hiddenAnimals.empty()) return;
    turn.random.DeterministicShuffle(_hiddenAnimals, static_cast<int>(_hiddenAnimals.size()));
    // Removing frames may scare others, who join the list.
    int released = 0;
    for (size_t i = 0; i < _hiddenAnimals.size(); ++i) {
        // A copy, because removing frames can append to the list and move its storage. The loop
        // reads the size anew each time for the same reason.
        const HiddenAnimal animal = _hiddenAnimals[i];
        if (TryToHideAnimalNear(turn, animal)) continue;
        ReleaseAnimal(turn, animal.tileId, animal.coords);
        // If the goal reads 2 left, the first release does nothing more and the second removes the
        // frames; a third no longer matches.
        if (turn.goals.GetLeftGoalCount(GoalType::Animal) == ++released)
            RemoveAllFrames(turn, cellsToDamage, animal.hit);
    }
    _hiddenAnimals.clear();
}

// Around its own frame, then around those of other scared animals that it reaches through them.
bool PopSystem::TryToHideAnimalNear(Turn& turn, const HiddenAnimal& animal) {
    if (TryToPutAnimalInRandomCellAround(turn, animal.coords)) return true;
    CoordsList group{animal.coords};
    // Repeats until a pass adds nobody, so list order does not matter. If C touches B and B
    // touches A, a list of C, B adds B in the first pass and C in the second. Animals already
    // dealt with stay listed and still link others.
    for (int before = 0; before != group.Count();) {
        before = group.Count();
        for (const HiddenAnimal& other : _hiddenAnimals) {
            if (group.Contains(other.coords)) continue;
            for (const Coords member : group)
                if (IsNeighbourCell(turn.grid, member, other.coords)) {
                    // The break must follow at once, since the group is being iterated while it
                    // grows.
                    group.Add(other.coords);
                    break;
                }
        }
    }
    // Starts at 1 because place 0 is the animal's own, tried above.
    for (int i = 1; i < group.Count(); ++i)
        if (TryToPutAnimalInRandomCellAround(turn, group[i])) return true;
    return false;
}

bool PopSystem::TryToPutAnimalInRandomCellAround(Turn& turn, Coords from) {
    // A random first direction: left or right in two cases of three, otherwise up or down.
    Coords step(turn.random.Next(3) - 1, 0);
    if (step.X == 0) step.Y = turn.random.Next(2) * 2 - 1;
    // Each turn is a quarter circle, (1, 0), (0, 1), (-1, 0), (0, -1), so all four neighbours are
    // tried once. The cell itself comes last.
    for (int i = 0; i < 4; ++i, step = {-step.Y, step.X})
        if (TryToPutAnimalInCell(turn, from + step, from)) return true;
    return TryToPutAnimalInCell(turn, from, from);
}

bool PopSystem::TryToPutAnimalInCell(Turn& turn, Coords to, Coords from) {
    Cell* cell = turn.grid.GetCell(to);
    if (!cell || (to != from && cell->HasWallTo(from))) return false;
    // A frame holds one animal, so an occupied one is refused.
    if (cell->Tile.Speciality != TileSpeciality::Frame || cell->Tile.IsAnyOf(TileState::AnimalMod)) return false;
    cell->Tile.Add(TileState::AnimalMod);
    turn.AddAction(ActionAddModifier{to, from, cell->Tile.Id, TileState::AnimalMod});
    return true;
}

void PopSystem::RemoveAllFrames(Turn& turn, Queue& cellsToDamage, const OptionalHit& hit) {
    for (Cell& cell : turn.grid.Cells()) {
        if (cell.Tile.Speciality != TileSpeciality::Frame) continue;
        // Recorded before the kill, while the cell still holds the tile whose id is reported.
        turn.AddAction(ActionChangeTileParam{cell.Tile.Id, cell.Coords(), {{TileParamEnum::AdjacentHp, 0}}, hit});
        KillTile(turn, cellsToDamage, cell, hit);
    }
}

}  // namespace Zelk
