#include "match3/view/looks/TileLayerState.h"

namespace Zelk {

using L = TileLayerState;
using S = TileSpeciality;
using M = TileState;

static constexpr TileLayer Layers[] = {
    {L::Normal},
    {L::Blinking, S::BlinkingTile},
    {L::HorizontalLb, S::RowBreaker},
    {L::VerticalLb, S::ColumnBreaker},
    {L::MoneyBag, S::MoneyBag, M::MoneyBagMod},
    {L::Penguin, S::Penguin, M::PenguinMod},
    {L::Egg, S::Egg, M::EggMod},
    {L::Banana, S::Banana, M::BananaMod},
    {L::Chicken, S::Chicken, M::ChickenMod},
    {L::Bee, S::Bee, M::BeeMod},
    {L::FlowerPot, S::FlowerPot, M::FlowerPotMod},
    {L::TukTuk, S::TukTuk, M::TukTukMod},
    {L::Sticker, S::Sticker},
    {L::Litter, S::Litter},
    {L::Pinata, S::Pinata},
    {L::Frame, S::Frame},
    {L::ColorCrate, S::ColorCrate, M::ColorCrateMod},
    {L::Watermelon, S::Watermelon},
    {L::Mole, S::Mole, M::MoleMod},
    {L::Bomb, S::Bomb},
    {L::ColorBomb, S::ColorBomb},
    {L::Tornado, S::Tornado},
    {L::Skunk, S::Skunk, M::SkunkMod},
    {L::Hen, S::Hen, M::HenMod},
    {L::Hive, S::Hive, M::HiveMod},
    {L::Squid, S::Squid, M::SquidMod},
    {L::Propeller, S::Propeller},
    {L::DropItem, S::DropItem},
    {L::StealingHatLabel, S::None, M::StealingHatLabel},
    {L::Vase, S::None, M::VaseMod},
    {L::Ticking, S::None, M::TickingMod},
    {L::Bird, S::Bird, M::BirdMod},
    {L::Sheep, S::Sheep, M::SheepMod},
    {L::Monkey, S::Monkey, M::MonkeyMod},
    {L::GameEventLabel, S::None, M::GameEventLabel},
    {L::Bowling, S::Bowling, M::BowlingMod},
    {L::Bush, S::Bush, M::BushMod},
    {L::Soda, S::Soda, M::SodaMod},
    {L::MagicHat, S::MagicHat, M::MagicHatMod},
    {L::Safe, S::Safe, M::SafeMod},
    {L::IceBar, S::IceBar, M::IceBarMod},
    {L::DynamiteBox, S::DynamiteBox, M::DynamiteBoxMod},
    {L::GiantPinata, S::GiantPinata, M::GiantPinataMod},
    {L::MetalBar, S::MetalBar, M::MetalBarMod},
    {L::Shelf, S::Shelf, M::ShelfMod},
    {L::JellyFish, S::JellyFish, M::JellyFishMod},
    {L::GoldenScarab, S::GoldenScarab, M::GoldenScarabMod},
    {L::FireWorks, S::FireWorks, M::FireWorksMod},
    {L::SlotMachine, S::SlotMachine, M::SlotMachineMod},
    {L::Animal, S::None, M::AnimalMod},
    {L::Chained, S::None, M::ChainMod},
    {L::IceCube, S::None, M::IceCubeMod},
    {L::Sand, S::Sand, M::SandMod},
    {L::Toad, S::Toad, M::ToadMod},
    {L::Gondola, S::Gondola, M::GondolaMod},
};

std::span<const TileLayer> AllTileLayers() { return Layers; }

TileLayerState ToLayerState(const Tile& tile) {
    TileLayerState state = TileLayerState::None;
    if (!tile.Exists()) return state;
    for (const TileLayer& layer : Layers) {
        const bool isKind = layer.Speciality == tile.Speciality &&
                            (tile.Speciality != TileSpeciality::None || layer.State == TileLayerState::Normal);
        if (isKind || tile.IsAnyOf(layer.Mod)) state |= layer.State;
    }
    return state;
}

bool CanTileHaveAnimatedReactions(TileLayerState state) {
    constexpr L firm = L::Sand | L::Sheep | L::Monkey | L::Skunk | L::Mole | L::Squid | L::Toad | L::Bowling | L::Bush |
                       L::Soda | L::MagicHat | L::Safe | L::IceBar | L::DynamiteBox | L::GiantPinata | L::MetalBar |
                       L::Shelf | L::Gondola | L::TukTuk | L::JellyFish | L::GoldenScarab | L::SlotMachine;
    return !HasAny(state, firm);
}

}  // namespace Zelk
