/*
 * Lists the layers of one cell by name, in a fixed order of tests and without sorting. The ground
 * comes from the cell itself, while the tile, its modifiers, cracks and ivy come from the main
 * cell, which differs when a large tile covers this one. The tile gives its layers in two steps,
 * first by its speciality and then by its state flags.
 */
#include "match3/rules/turn/CellLayerAnalyzer.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"

namespace Zelk::CellLayerAnalyzer {

using enum GeneralizedLayer;
using P = TileParamEnum;

namespace {

// One name for each hit.
void AddCounted(Layers& layers, const GeneralizedLayer (&names)[3], int count) {
    // With a count of 2, the ice names give IceOne and IceTwo; a count of 0 gives nothing. A list
    // of two names leaves its third place zero, which has to be None for the loop to stop there.
    for (int i = 0; i < 3 && i < count && names[i] != None; ++i) layers.Add(names[i]);
}

// The kinds whose layer changes as they work; all others have theirs in TileRules.
void AddKind(const Tile& tile, Layers& layers) {
    switch (tile.Speciality) {
    case TileSpeciality::None:
        return;
    case TileSpeciality::MoneyBag:
        // A bag in a vase is left to AddStates, which adds it after the layers of the vase. Adding
        // it here too would list it twice.
        if (tile.IsNoneOf(TileState::VaseMod)) layers.Add(MoneyBag);
        return;
    case TileSpeciality::Hive:
        return layers.Add(tile.GetParam(P::BeeHiveOutOfBeesFlag) == 1 ? ExhaustedHive : Hive);
    case TileSpeciality::MagicHat:
        return layers.Add(tile.GetParam(P::MagicHatOutOfRabbitsFlag) == 1 ? ExhaustedMagicHat : MagicHat);
    case TileSpeciality::GoldenScarab:
        return layers.Add(tile.GetParam(P::GoldenScarabCount) < 1 ? GoldenScarabEmpty : GoldenScarabFull);
    case TileSpeciality::Gondola:
        return layers.Add(tile.GetParam(P::GondolaReached) == 1 ? ReachedGondola : Gondola);
    case TileSpeciality::Bowling:
        // The curtain is a layer on top of the usual one, not in place of it.
        if (tile.GetParam(P::BowlingOpened) == 0) layers.Add(BowlingCurtain);
        return layers.Add(Bowling);
    default:
        const auto& names = RulesOf(tile.Speciality).Layers;
        // A second name marks a kind that wears down, so AdjacentHp says how many names count. A
        // kind with a single name has it whatever its hp.
        if (names[1] != None) return AddCounted(layers, names, tile.GetParam(P::AdjacentHp));
        if (names[0] != None) layers.Add(names[0]);
    }
}

void AddStates(const Tile& tile, Layers& layers) {
    const auto addIf = [&](TileState state, GeneralizedLayer name) {
        if (tile.IsAnyOf(state)) layers.Add(name);
    };
    const auto addCounted = [&](TileState state, P count, const GeneralizedLayer(&names)[3]) {
        if (tile.IsAnyOf(state)) AddCounted(layers, names, tile.GetParam(count));
    };
    addIf(TileState::SandMod, Sand);
    addIf(TileState::AnimalMod, Animal);
    addIf(TileState::GameEventLabel, GameEventLabel);
    addCounted(TileState::VaseMod, P::VaseLayerCount, {VaseOne, VaseTwo, VaseThree});
    addIf(TileState::VaseMod, MoneyBag);
    addCounted(TileState::EggMod, P::EggLayerCount, {EggOne, EggTwo});
    addCounted(TileState::FlowerPotMod, P::FlowerPotLayerCount, {FlowerPotOne, FlowerPotTwo});
    addCounted(TileState::IceCubeMod, P::IceLayerCount, {IceOne, IceTwo, IceThree});
    addCounted(TileState::ChainMod, P::ChainLayerCount, {ChainOne, ChainTwo, ChainThree});
    addIf(TileState::TickingMod, TickingBomb);
}

}  // namespace

Layers GetGeneralizedLayers(const Grid& grid, const Cell& cell) {
    // At most 29 names come together: 8 from the tests here, 3 from AddKind and 18 from AddStates.
    // New layers have to fit within the 32 places of the list.
    Layers layers;
    const Cell& overlay = grid.GetMainCellReference(cell, true);
    const Cell& main = grid.GetMainCellReference(cell, false);
    if (overlay.Is(CellState::Tnt)) layers.Add(Tnt);
    if (main.Is(CellState::IsCracked)) layers.Add(Cracked);
    if (cell.IsBackState()) layers.Add(GrassOne);
    if (cell.Is(CellState::BackDouble)) layers.Add(GrassTwo);
    if (cell.Is(CellState::Petal)) layers.Add(Petal);
    if (cell.Is(CellState::DestructibleWall)) layers.Add(DestructibleWall);
    if (TileMapper::IsSimple(main.Tile)) layers.Add(Simple);
    if (main.HasTile()) AddKind(main.Tile, layers);
    if (main.HasTile() && main.Tile.State != TileState::None) AddStates(main.Tile, layers);
    if (main.Is(CellState::Ivy)) layers.Add(Ivy);
    return layers;
}

}  // namespace Zelk::CellLayerAnalyzer
