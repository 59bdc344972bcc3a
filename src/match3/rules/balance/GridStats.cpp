/*
 * Scans a board once and lists the consequences that moves on it can have. The constructor boils
 * the cells down to a set of specialities, the combined layer flags and an ivy count, and
 * GetConsequences translates these without looking at the board again.
 */
#include "match3/rules/balance/GridStats.h"

#include "match3/rules/TileRules.h"

#include <algorithm>

namespace Zelk {

GridStats::GridStats(const Grid& grid) {
    for (const Cell& cell : grid.Cells()) {
        // A cell without a tile is skipped whole, so ivy on it is not counted either.
        if (!cell.HasTile()) continue;
        _specialities.insert(cell.Tile.Speciality);
        _layers |= cell.Tile.State;
        _ivyCount += cell.Is(CellState::Ivy);
    }
}

std::vector<ConsequenceType> GridStats::GetConsequences() const {
    using enum ConsequenceType;
    // A list of pairs and not a map, since TickingMod brings two consequences.
    static constexpr std::pair<TileState, ConsequenceType> ofLayers[] = {
        {TileState::ChainMod, ChainLayerDestroyed},  {TileState::IceCubeMod, IceCubeLayerDestroy},
        {TileState::TickingMod, TickingTileDestroy}, {TileState::TickingMod, TickingBombEndangered},
        {TileState::SandMod, SandLayerDestroyed},    {TileState::VaseMod, VaseLayerDestroy},
    };
    std::vector<ConsequenceType> consequences;
    for (const TileRules& rules : AllTileRules()) {
        if (!_specialities.contains(rules.Speciality)) continue;
        // A default ConsequenceType counts as no entry. Repeats are kept: two kinds that share a
        // consequence put it in twice.
        std::ranges::copy_if(rules.Consequences, std::back_inserter(consequences),
                             [](ConsequenceType one) { return one != ConsequenceType(); });
    }
    for (const auto& [layer, consequence] : ofLayers) {
        if (HasAny(_layers, layer)) consequences.push_back(consequence);
    }
    if (_ivyCount > 0) consequences.push_back(IvyLayerDestroyed);
    consequences.insert(consequences.end(), {ColorBombCreated, BombCreated, LineBreakerCreated, ColorBombUsed});
    return consequences;
}

}  // namespace Zelk
