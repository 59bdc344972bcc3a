/*
 * These hit rules wear a tile down over several hits, with AdjacentHp as the number of layers
 * left. Most of them do a step of their own and then pass the hit to TryTakeCommonHit, which takes
 * a layer and tells reactions and goals. A step that the goals must not hear of goes through
 * ChangeParams alone. True means that the hit stopped at the tile, false that it has no layers
 * left to hold it.
 */
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/kinds/TileKindRules.h"

#include <algorithm>

// Blockers that take several hits.
namespace Zelk {

using P = TileParamEnum;

// With three layers the first two hits only lower the number, 3 to 2 to 1. The third goes through
// the common step, which tells the goals once and returns false.
bool TryApplyLayeredDamage(Tile& tile, TileHit& hit) {
    const int layers = tile.GetParam(P::AdjacentHp);
    if (layers < 2) return TryTakeCommonHit(tile, hit);
    ChangeParams(tile, hit, {{P::AdjacentHp, layers - 1}});
    return true;
}

// Until they have started, nothing falls into their cell.
bool TryApplyFireWorksDamage(Tile& tile, TileHit& hit) {
    // The number is read before the hit, so 1 means that this hit takes the last layer. After the
    // layered step it would already be 0.
    if (tile.GetParam(P::AdjacentHp) == 1) {
        const ActionUpdateFireworksCellState action{hit.mainCell.Coords(), true};
        action.Apply(hit.turn.grid);
        hit.turn.AddAction(action);
    }
    return TryApplyLayeredDamage(tile, hit);
}

// The first hit only opens it.
bool TryApplyBowlingDamage(Tile& tile, TileHit& hit) {
    if (tile.GetParam(P::BowlingOpened) != 0) {
        hit.turn.AddAction(ActionPureHapticFeedback{ImpactPreset::LightImpact});
        return TryTakeCommonHit(tile, hit);
    }
    // Opening costs no layer: AdjacentHp stays as it is and the hit is used up.
    const ActionOpenBowling action{tile.Id, hit.mainCell.Coords(), hit.hit.GetHitParams()};
    action.Apply(hit.turn.grid);
    hit.turn.AddAction(action);
    return true;
}

// The animal runs before the frame breaks.
bool TryApplyFrameDamage(Tile& tile, TileHit& hit) {
    // Losing the animal does not use up the hit. A frame with an animal and two layers comes out
    // of one hit without the animal and with one layer.
    if (tile.IsAnyOf(TileState::AnimalMod)) {
        tile.Remove(TileState::AnimalMod);
        const HitWaitParams params = hit.hit.GetHitParams();
        hit.turn.AddAction(
            ActionRemoveState{tile.Id, hit.mainCell.Coords(), TileState::AnimalMod, GoalType::None, params});
        hit.turn.pop.MarkAnimalReceivedDamage(hit.mainCell.Coords(), tile.Id, params);
    }
    return TryTakeCommonHit(tile, hit);
}

// Bars shrink from their far end. Their length is the number of layers before the hit.
static bool TryApplyBarDamage(Tile& tile, TileHit& hit, P orientation) {
    const int layers = tile.GetParam(P::AdjacentHp);
    if (layers < 2) return TryTakeCommonHit(tile, hit);
    const int angle = tile.GetParam(orientation);
    // A size of 0 counts as one cell, so the reach is never negative.
    const int reachX = std::max(tile.GetParam(P::SizeX) - 1, 0), reachY = std::max(tile.GetParam(P::SizeY) - 1, 0);
    // Angle 180 with SizeX 4 gives reachX 3, so the far end lies three cells to the left of the
    // main cell. It must be worked out before ChangeParams overwrites the size.
    const Coords farEnd = hit.mainCell.Coords() + Coords(angle == 0     ? reachX
                                                         : angle == 180 ? -reachX
                                                                        : 0,
                                                         angle == 90    ? reachY
                                                         : angle == -90 ? -reachY
                                                                        : 0);
    hit.turn.AddAction(ActionAddBarTileOccupier{farEnd, tile.Speciality});
    ChangeParams(tile, hit, {{reachY > 0 ? P::SizeY : P::SizeX, layers}, {P::AdjacentHp, layers - 1}});
    // The marks depend on the size that has just changed, so they are refreshed after it.
    hit.turn.grid.RefreshMultiSizeMarks();
    return true;
}

bool TryApplyIceBarDamage(Tile& tile, TileHit& hit) { return TryApplyBarDamage(tile, hit, P::IceBarOrientation); }

bool TryApplyMetalBarDamage(Tile& tile, TileHit& hit) { return TryApplyBarDamage(tile, hit, P::MetalBarOrientation); }

// A mug takes two layers with it: its own and the common one.
bool TryApplyShelfDamage(Tile& tile, TileHit& hit) {
    const int layers = tile.GetParam(P::AdjacentHp);
    if (layers < 1) return false;
    const Coords mug = hit.cell.Coords();
    // The mug belongs to the cell that was hit, while the layers belong to the tile in the main
    // cell.
    hit.cell.ShelfMugCount = 0;
    // Both coordinates share one number: a mug at 3,5 is stored as 3 * 65536 + 5 = 196613. With
    // four layers this leaves three, and the common step below leaves two.
    ChangeParams(tile, hit, {{P::AdjacentHp, layers - 1}, {P::ShelfMugCoords, mug.X << 16 | mug.Y}});
    ActionShelfMug action{.TileId = tile.Id, .Coords = mug, .Hit = hit.hit.GetHitParams()};
    // The main cell is the upper left corner, so Y runs downwards from it.
    for (int x = 0; x < tile.GetParam(P::SizeX); ++x)
        for (int y = 0; y < tile.GetParam(P::SizeY); ++y) action.ShelfCells.Add(hit.mainCell.Coords() + Coords(x, -y));
    hit.turn.AddAction(action);
    return TryTakeCommonHit(tile, hit);
}

// The last layer gives the scarab away and leaves the tile empty; when nobody wants more of them, all go.
bool TryApplyGoldenScarabDamage(Tile& tile, TileHit& hit) {
    const int layers = tile.GetParam(P::AdjacentHp);
    if (layers > 1 && tile.HasParam(P::GoldenScarabCount)) return TryApplyLayeredDamage(tile, hit);
    // Whatever is not the last layer of a single scarab wears down in the common way.
    if (layers != 1 || tile.GetParam(P::GoldenScarabCount) != 1) return TryTakeCommonHit(tile, hit);
    hit.turn.goals.TryReduceGoalIfNeeded(GoalType::GoldenScarab);
    hit.turn.AddAction(ActionCollectGoal{.GoalType = GoalType::GoldenScarab,
                                         .From = hit.mainCell.Coords(),
                                         .CoordsOffset = hit.coordsOffset,
                                         .TileId = tile.Id,
                                         .Skin = hit.skin.value_or(-1),
                                         .Hit = hit.hit.GetHitParams()});
    // Both numbers drop to 0 at once and true is returned, so the emptied tile is not broken by
    // this hit.
    ChangeParams(tile, hit, {{P::AdjacentHp, 0}, {P::GoldenScarabCount, 0}});
    hit.turn.reactions.RemoveAllScarabs(hit.turn);
    return true;
}

}  // namespace Zelk
