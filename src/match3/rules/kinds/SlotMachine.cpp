/*
 * A slot machine draws its prize on the first hit and then wears down like other layered tiles.
 * Spin writes the outcome, the tile to spawn and the number of them into the machine's own
 * parameters. They have to be there before the last layer goes, because the common step hands a
 * copy of the tile to the reactions. Until the machine is hit, matches beside it have no effect.
 */
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/kinds/TileKindRules.h"

#include <vector>

namespace Zelk {

using P = TileParamEnum;

// By weight, without those that the level has given often enough. One draw, whatever there is to win.
static SlotMachineRewardType DrawOutcome(Turn& turn) {
    const SimulationSettings& settings = *turn.params.Settings;
    const auto isOpen = [&](SlotMachineRewardType type, const SlotMachineOutcome& outcome) {
        return outcome.Weight > 0 &&
               turn.grid.GetSlotMachineRewardCount(type) < settings.SlotMachineMaxSameSpawnsPerLevel;
    };
    float sum = 0;
    for (const auto& [type, outcome] : settings.SlotMachineRewards)
        if (isOpen(type, outcome)) sum += outcome.Weight;
    // The number is drawn even if the sum is 0. With weights 1 and 3 and a draw of 0.5 it is 2:
    // the first outcome takes 1 off, and the remaining 1 is below 3, so the second wins.
    float drawn = sum * turn.random.Next();
    SlotMachineRewardType chosen = SlotMachineRewardType::None;
    for (const auto& [type, outcome] : settings.SlotMachineRewards) {
        if (!isOpen(type, outcome)) continue;
        // Set before the test, so that a rounding error at the end leaves the last open outcome
        // and not None.
        chosen = type;
        if (drawn < outcome.Weight) break;
        drawn -= outcome.Weight;
    }
    return chosen;
}

static TileAsset GetReward(Turn& turn, SlotMachineRewardType outcome) {
    switch (outcome) {
    case SlotMachineRewardType::Propeller:
        return TileAsset::Propeller;
    case SlotMachineRewardType::LineBreaker:
        // Row or column takes a second draw from the same random sequence.
        return turn.random.Next() > 0.5f ? TileAsset::RowBreaker : TileAsset::ColumnBreaker;
    case SlotMachineRewardType::Bomb:
        return TileAsset::Bomb;
    case SlotMachineRewardType::ColorBomb:
        return TileAsset::ColorBomb;
    case SlotMachineRewardType::None:
        break;
    }
    return TileAsset::Undefined;
}

static void Spin(Tile& tile, TileHit& hit) {
    const SlotMachineRewardType outcome = DrawOutcome(hit.turn);
    // The outcome stays None, so the next hit draws again.
    if (outcome == SlotMachineRewardType::None) return;
    const ActionUpdateSlotRewards action{outcome};
    action.Apply(hit.turn.grid);
    hit.turn.AddAction(action);
    // The lookup cannot miss, as DrawOutcome takes its answer from the same map.
    const int count = hit.turn.params.Settings->SlotMachineRewards.at(outcome).Count;
    ChangeParams(tile, hit,
                 {{P::SlotMachineOutcome, static_cast<int>(outcome)},
                  {P::TileToSpawnFromReaction, static_cast<int>(GetReward(hit.turn, outcome))},
                  {P::TileCreateCountForReaction, count}});
}

// The first hit decides what it gives when it breaks.
bool TryApplySlotMachineDamage(Tile& tile, TileHit& hit) {
    // A machine without layers must not spin again.
    if (tile.GetParam(P::AdjacentHp) < 1) return false;
    if (tile.GetParam(P::SlotMachineOutcome) == static_cast<int>(SlotMachineRewardType::None)) Spin(tile, hit);
    return TryApplyLayeredDamage(tile, hit);
}

// A machine that nobody has started takes no notice of matches.
bool CanSlotMachineBeDamagedBy(const Tile& tile, DamageSource source, TileKinds, DamageSource) {
    constexpr int fullHp = 4;
    // At 4 layers a source that contains either of the two is refused; from 3 on every source
    // counts.
    return tile.GetParam(P::AdjacentHp) != fullHp ||
           !HasAny(source, DamageSource::AdjacentGeneral | DamageSource::RemoveColorTiles);
}

}  // namespace Zelk
