/*
 * Handles a hit beside a tile. The tile's speciality may bring its own rule; otherwise the common
 * one takes a layer of AdjacentHp, records the change in the turn, registers a reaction and
 * reports to the goals.
 */
#include "match3/rules/kinds/AdjacentHit.h"

#include "match3/rules/TileRules.h"

namespace Zelk {

bool Tile::TryApplyAdjacentDamage(AdjacentHit& hit) {
    const auto rule = RulesOf(Speciality).TryApplyAdjacentDamage;
    return rule ? rule(*this, hit) : TryApplyCommonAdjacentDamage(*this, hit);
}

// params holds new values, not differences. Tile and action get the same ones, which keeps the two
// in step.
void ChangeParams(Tile& tile, const AdjacentHit& hit, const Tile::Params& params) {
    for (const auto& [param, value] : params) tile.SetParam(param, value);
    hit.turn.AddAction(ActionChangeTileParam{tile.Id, hit.mainCell.Coords(), params, hit.hit.GetHitParams()});
}

bool TryApplyCommonAdjacentDamage(Tile& tile, AdjacentHit& hit) {
    const int layers = tile.GetParam(TileParamEnum::AdjacentHp);
    if (layers < 1) return false;
    ChangeParams(tile, hit, {{TileParamEnum::AdjacentHp, layers - 1}});

    const Coords coords = hit.mainCell.Coords();
    // Copied after ChangeParams, so it has the lowered count. Only the copy loses its colour.
    Tile reacting = tile;
    reacting.Kind = TileKinds::None;
    hit.turn.reactions.RegisterTileShouldReactOnAdjacentHit(
        {hit.hit.GetHitParams(), coords, hit.coordsOffset, hit.skin, reacting});
    hit.turn.goals.OnGoalsReceived(GoalActionRemoveAdjacentLayer(tile.Speciality, coords + hit.coordsOffset), hit.turn);
    // True while layers remain: going from 2 to 1 gives true, taking the last one gives false.
    return layers > 1;
}

}  // namespace Zelk
