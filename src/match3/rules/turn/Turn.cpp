/*
 * Movement is recorded by extending an action that is already there, so that one journey does not
 * become a row of single steps. For tiles, the InTransition state tells whether such an action is
 * open: the first step sets it and settling removes it. Gondolas have no such state, so their
 * newest ride is examined instead. Targets that become known late are written into recorded
 * actions in the same spirit.
 */
#include "match3/rules/turn/Turn.h"

namespace Zelk {

void Turn::HandleMovementAction(Tile& tile, Coords from, int teleportations) {
    if (!tile.IsAnyOf(TileState::InTransition)) {
        tile.Add(TileState::InTransition);
        AddAction(ActionPerformTileMovement{
            .TileId = tile.Id, .StartCoords = from, .Path = {from}, .Teleportations = teleportations});
        return;
    }
    // Each call adds the place the tile comes from. Steps from (2, 5) and (2, 4) that settle at
    // (2, 3) make a path of three, the last added by FinalHandleMovementAction.
    record.Actions.ModifyNewest<ActionPerformTileMovement>([&](ActionPerformTileMovement& movement) {
        if (movement.TileId != tile.Id) return false;
        movement.AppendToPath(from);
        movement.Teleportations += teleportations;
        return true;
    });
}

void Turn::FinalHandleMovementAction(Tile& tile, Coords coords) {
    // Comes before the check, so a tile that never moved is also listed as settled.
    lastSettled.Enqueue(tile.Id);
    if (!tile.IsAnyOf(TileState::InTransition)) return;
    tile.Remove(TileState::InTransition);
    record.Actions.ModifyNewest<ActionPerformTileMovement>([&](ActionPerformTileMovement& movement) {
        if (movement.TileId != tile.Id) return false;
        movement.SettleCoords = coords;
        movement.AppendToPath(coords);
        return true;
    });
}

void Turn::HandleGondolaMovementAction(const Tile& gondola, Coords from, Coords to, Coords ahead, int orientation,
                                       bool goalCollected, const OptionalHit& hit) {
    const ActionMoveGondola::Step step{to, static_cast<int16_t>(orientation)};
    bool isSameRide = false;
    record.Actions.ModifyNewest<ActionMoveGondola>([&](ActionMoveGondola& ride) {
        if (!ride.ShouldAppendToPath(hit)) return false;
        // What has flown here must be seen to land: the ride so far hurries, and a new one waits for it.
        const bool isBreakPoint = hit && record.IsBreakPointForGondola(from, *hit);
        ride.FastSpeed |= isBreakPoint;
        // The step must begin where the ride ended: a ride to (3, 1) takes on a step from (3, 1)
        // to (4, 1), but not one from elsewhere. Otherwise a new action is added below.
        isSameRide = !isBreakPoint && ride.TileId == gondola.Id && ride.TargetCoords() == from;
        if (isSameRide) {
            ride.Path.Add(step);
            ride.GoalCoords = ahead;
            ride.GoalCollected = goalCollected;
        }
        return true;
    });
    if (isSameRide) return;
    AddAction(ActionMoveGondola{.TileId = gondola.Id,
                                .StartCoords = from,
                                .Path = {step},
                                .GoalCoords = ahead,
                                .GoalCollected = goalCollected,
                                .Hit = hit});
}

void Turn::DeferredTargetSelected(int effectId, Coords target) {
    record.Actions.ForEach([&](auto& action) {
        // Action types without a SelectTarget are skipped at compile time. The others all get the
        // call, with the effect id to tell whose target it is.
        if constexpr (requires { action.SelectTarget(effectId, target); }) action.SelectTarget(effectId, target);
    });
}

}  // namespace Zelk
