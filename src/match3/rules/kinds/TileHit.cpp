/*
 * A hit goes to the rule of the tile's speciality or, without one, to the common step, and changed
 * parameters are written to tile and record together.
 */
#include "match3/rules/kinds/TileHit.h"

#include "match3/rules/TileRules.h"

namespace Zelk {

bool Tile::TryTakeHit(TileHit& hit) {
    const auto rule = RulesOf(Speciality).TryTakeHit;
    return rule ? rule(*this, hit) : TryTakeCommonHit(*this, hit);
}

void ChangeParams(Tile& tile, const TileHit& hit, const Tile::Params& params) {
    for (const auto& [param, value] : params) tile.SetParam(param, value);
    hit.turn.AddAction(ActionChangeTileParam{tile.Id, hit.mainCell.Coords(), params, hit.hit.GetHitParams()});
}

bool TryTakeCommonHit(Tile& tile, TileHit& hit) {
    const int layers = tile.GetParam(TileParamEnum::AdjacentHp);
    if (layers < 1) return false;
    ChangeParams(tile, hit, {{TileParamEnum::AdjacentHp, layers - 1}});

    const Coords coords = hit.mainCell.Coords();
    // The copy is made after the layer is gone, so reactions see the new number.
    Tile reacting = tile;
    reacting.Kind = TileKinds::None;
    hit.turn.reactions.RegisterTileShouldReactOnHit(
        {hit.hit.GetHitParams(), coords, hit.coordsOffset, hit.skin, reacting});
    hit.turn.goals.OnGoalsReceived(GoalActionRemoveAdjacentLayer(tile.Speciality, coords + hit.coordsOffset), hit.turn);
    // The count is from before the hit: 2 leaves a layer and gives true, 1 gives false.
    return layers > 1;
}

}  // namespace Zelk
