#include "match3/rules/balance/GridStats.h"

namespace Zelk {

GridStats::GridStats(const Grid& grid) {
    for (const Cell& cell : grid.Cells()) {
        if (!cell.HasTile()) continue;
        _specCounts[cell.Tile.Speciality]++;
        _mods |= cell.Tile.State;
        _ivyCount += cell.Is(CellState::Ivy);
    }
}

std::vector<ConsequenceType> GridStats::GetConsequences() const {
    using enum ConsequenceType;
    static constexpr std::pair<TileSpeciality, ConsequenceType> ofSpecialities[] = {
        {TileSpeciality::Litter, LitterDestroy},
        {TileSpeciality::Sticker, StickerLayerDestroy},
        {TileSpeciality::Pinata, PinataEndangered},
        {TileSpeciality::DropItem, DropItemWentDown},
        {TileSpeciality::DropItem, DropItemMovedOverDespawner},
        {TileSpeciality::Frame, FrameDestroy},
        {TileSpeciality::ColorCrate, ColorCrateLayerDestroy},
        {TileSpeciality::ColorCrate, ColorCrateEndangered},
        {TileSpeciality::Watermelon, WatermelonLayerDestroy},
        {TileSpeciality::Egg, EggLayerDestroy},
        {TileSpeciality::Hen, HenDestroy},
        {TileSpeciality::Chicken, ChickenGoal},
        {TileSpeciality::Hive, HiveDestroy},
        {TileSpeciality::Bee, BeeGoal},
        {TileSpeciality::Mole, MoleGoal},
        {TileSpeciality::Bowling, BowlingPin},
        {TileSpeciality::Bush, BushGoal},
        {TileSpeciality::Soda, SodaBottle},
        {TileSpeciality::Safe, SafeGoal},
        {TileSpeciality::FlowerPot, FlowerPotLayerDestroy},
        {TileSpeciality::IceBar, IceBarGoal},
        {TileSpeciality::DynamiteBox, DynamiteStick},
        {TileSpeciality::GiantPinata, GiantPinataGoal},
        {TileSpeciality::MetalBar, MetalBarGoal},
        {TileSpeciality::Shelf, ShelfMug},
        {TileSpeciality::JellyFish, JellyFish},
        {TileSpeciality::GoldenScarab, GoldenScarab},
        {TileSpeciality::FireWorks, FireWorks},
        {TileSpeciality::SlotMachine, SlotMachine},
    };
    static constexpr std::pair<TileState, ConsequenceType> ofMods[] = {
        {TileState::ChainMod, ChainLayerDestroyed},
        {TileState::IceCubeMod, IceCubeLayerDestroy},
        {TileState::TickingMod, TickingTileDestroy},
        {TileState::TickingMod, TickingBombEndangered},
        {TileState::SandMod, SandLayerDestroyed},
        {TileState::VaseMod, VaseLayerDestroy},
        {TileState::SquidMod, SquidGoal},
        {TileState::ToadMod, ToadGoal},
        {TileState::BowlingMod, BowlingPin},
        {TileState::BushMod, BushGoal},
        {TileState::SodaMod, SodaBottle},
        {TileState::MagicHatMod, MagicHatGoal},
        {TileState::SafeMod, SafeGoal},
        {TileState::IceBarMod, IceBarGoal},
        {TileState::DynamiteBoxMod, DynamiteStick},
        {TileState::GiantPinataMod, GiantPinataGoal},
        {TileState::MetalBarMod, MetalBarGoal},
        {TileState::ShelfMod, ShelfMug},
        {TileState::JellyFishMod, JellyFish},
        {TileState::GoldenScarabMod, GoldenScarab},
        {TileState::GondolaMod, Gondola},
        {TileState::TukTukMod, TukTuk},
        {TileState::FireWorksMod, FireWorks},
        {TileState::SlotMachineMod, SlotMachine},
    };
    std::vector<ConsequenceType> consequences;
    for (const auto& [speciality, consequence] : ofSpecialities) {
        if (_specCounts.contains(speciality)) consequences.push_back(consequence);
    }
    for (const auto& [mod, consequence] : ofMods) {
        if (HasAny(_mods, mod)) consequences.push_back(consequence);
    }
    if (_ivyCount > 0) consequences.push_back(IvyLayerDestroyed);
    consequences.insert(consequences.end(), {ColorBombCreated, BombCreated, LineBreakerCreated, ColorBombUsed});
    return consequences;
}

}  // namespace Zelk
