#include "match3/rules/turn/CellLayerAnalyzer.h"

#include "match3/rules/TileMapper.h"

namespace Zelk::CellLayerAnalyzer {

using enum GeneralizedLayer;
using P = TileParamEnum;

namespace {

// A layer with one name for each of its hits.
struct Counted {
    GeneralizedLayer names[3];

    void AddTo(Layers& layers, int count) const {
        for (int i = 0; i < 3 && i < count && names[i] != None; ++i) layers.Add(names[i]);
    }
};

constexpr struct {
    TileSpeciality speciality;
    Counted byHp;
} Healthy[] = {
    {TileSpeciality::Sticker, {CrateOne, CrateTwo, CrateThree}},
    {TileSpeciality::Frame, {FrameOne, FrameTwo, FrameThree}},
    {TileSpeciality::ColorCrate, {ColorCrateOne, ColorCrateTwo, ColorCrateThree}},
    {TileSpeciality::Watermelon, {WatermelonOne, WatermelonTwo, WatermelonThree}},
    {TileSpeciality::Sheep, {SheepOne, SheepTwo, SheepThree}},
    {TileSpeciality::Hen, {HenOne, HenTwo}},
    {TileSpeciality::Mole, {MoleShown, MoleHidden}},
};

constexpr struct {
    TileSpeciality speciality;
    GeneralizedLayer name;
} Single[] = {
    {TileSpeciality::RowBreaker, HorizontalLb},
    {TileSpeciality::ColumnBreaker, VerticalLb},
    {TileSpeciality::Bomb, Bomb},
    {TileSpeciality::ColorBomb, ColorBomb},
    {TileSpeciality::Propeller, Propeller},
    {TileSpeciality::DropItem, DropItem},
    {TileSpeciality::Litter, Balloon},
    {TileSpeciality::Pinata, Pinata},
    {TileSpeciality::Bird, Bird},
    {TileSpeciality::Banana, Banana},
    {TileSpeciality::Monkey, Monkey},
    {TileSpeciality::Skunk, Skunk},
    {TileSpeciality::Chicken, Chicken},
    {TileSpeciality::Bee, Bee},
    {TileSpeciality::Squid, Squid},
    {TileSpeciality::Toad, Toad},
    {TileSpeciality::Bush, Bush},
    {TileSpeciality::Soda, Soda},
    {TileSpeciality::Safe, Safe},
    {TileSpeciality::IceBar, IceBar},
    {TileSpeciality::DynamiteBox, DynamiteStick},
    {TileSpeciality::GiantPinata, GiantPinata},
    {TileSpeciality::MetalBar, MetalBar},
    {TileSpeciality::Shelf, Shelf},
    {TileSpeciality::JellyFish, JellyFish},
    {TileSpeciality::TukTuk, TukTuk},
    {TileSpeciality::FireWorks, FireWorks},
    {TileSpeciality::SlotMachine, SlotMachine},
};

void AddKind(const Tile& tile, Layers& layers) {
    switch (tile.Speciality) {
    case TileSpeciality::None:
        return;
    case TileSpeciality::MoneyBag:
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
        if (tile.GetParam(P::BowlingOpened) == 0) layers.Add(BowlingCurtain);
        return layers.Add(Bowling);
    default:
        for (const auto& [speciality, name] : Single)
            if (speciality == tile.Speciality) return layers.Add(name);
        for (const auto& [speciality, byHp] : Healthy)
            if (speciality == tile.Speciality) return byHp.AddTo(layers, tile.GetParam(P::AdjacentHp));
    }
}

void AddStates(const Tile& tile, Layers& layers) {
    const auto addIf = [&](TileState state, GeneralizedLayer name) {
        if (tile.IsAnyOf(state)) layers.Add(name);
    };
    const auto addCounted = [&](TileState state, P count, Counted names) {
        if (tile.IsAnyOf(state)) names.AddTo(layers, tile.GetParam(count));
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
