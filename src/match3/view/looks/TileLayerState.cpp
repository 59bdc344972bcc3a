/*
 * Translates what a tile is and the mods it bears into a set of layer flags, by way of one table.
 * ToLayerState goes through all the rows and joins those that match, so a tile can have several
 * layers at once.
 */
#include "match3/view/looks/TileLayerState.h"

#include "match3/rules/TileRules.h"

namespace Zelk {

using L = TileLayerState;
using S = TileSpeciality;
using M = TileState;

// A row with S::None and a mod goes by that mod alone. Sand names both a speciality and a mod, and
// either one brings its layer.
static constexpr TileLayer Layers[] = {
    {L::Normal},
    {L::Blinking, S::BlinkingTile},
    {L::HorizontalLb, S::RowBreaker},
    {L::VerticalLb, S::ColumnBreaker},
    {L::MoneyBag, S::MoneyBag},
    {L::Penguin, S::Penguin},
    {L::Egg, S::Egg},
    {L::Banana, S::Banana},
    {L::Chicken, S::Chicken},
    {L::Bee, S::Bee},
    {L::FlowerPot, S::FlowerPot},
    {L::TukTuk, S::TukTuk},
    {L::Sticker, S::Sticker},
    {L::Litter, S::Litter},
    {L::Pinata, S::Pinata},
    {L::Frame, S::Frame},
    {L::ColorCrate, S::ColorCrate},
    {L::Watermelon, S::Watermelon},
    {L::Mole, S::Mole},
    {L::Bomb, S::Bomb},
    {L::ColorBomb, S::ColorBomb},
    {L::Tornado, S::Tornado},
    {L::Skunk, S::Skunk},
    {L::Hen, S::Hen},
    {L::Hive, S::Hive},
    {L::Squid, S::Squid},
    {L::Propeller, S::Propeller},
    {L::DropItem, S::DropItem},
    {L::StealingHatLabel, S::None, M::StealingHatLabel},
    {L::Vase, S::None, M::VaseMod},
    {L::Ticking, S::None, M::TickingMod},
    {L::Bird, S::Bird},
    {L::Sheep, S::Sheep},
    {L::Monkey, S::Monkey},
    {L::GameEventLabel, S::None, M::GameEventLabel},
    {L::Bowling, S::Bowling},
    {L::Bush, S::Bush},
    {L::Soda, S::Soda},
    {L::MagicHat, S::MagicHat},
    {L::Safe, S::Safe},
    {L::IceBar, S::IceBar},
    {L::DynamiteBox, S::DynamiteBox},
    {L::GiantPinata, S::GiantPinata},
    {L::MetalBar, S::MetalBar},
    {L::Shelf, S::Shelf},
    {L::JellyFish, S::JellyFish},
    {L::GoldenScarab, S::GoldenScarab},
    {L::FireWorks, S::FireWorks},
    {L::SlotMachine, S::SlotMachine},
    {L::Animal, S::None, M::AnimalMod},
    {L::Chained, S::None, M::ChainMod},
    {L::IceCube, S::None, M::IceCubeMod},
    {L::Sand, S::Sand, M::SandMod},
    {L::Toad, S::Toad},
    {L::Gondola, S::Gondola},
};

// The table is static, so the span stays valid for the whole run.
std::span<const TileLayer> AllTileLayers() { return Layers; }

TileLayerState ToLayerState(const Tile& tile) {
    TileLayerState state = TileLayerState::None;
    if (!tile.Exists()) return state;
    for (const TileLayer& layer : Layers) {
        // The rows for mods have the speciality None, just as a plain tile has. Without the second
        // condition every plain tile would count as Vase, Chained and the rest; with it, only
        // Normal matches by kind.
        const bool isKind = layer.Speciality == tile.Speciality &&
                            (tile.Speciality != TileSpeciality::None || layer.State == TileLayerState::Normal);
        // A RowBreaker with ChainMod gets both HorizontalLb and Chained.
        if (isKind || tile.IsAnyOf(layer.Mod)) state |= layer.State;
    }
    return state;
}

bool CanTileHaveAnimatedReactions(const Tile& tile) {
    // Either is enough for a no: sand as a mod of this very tile, or a kind whose rules have
    // StandsFirm.
    return tile.IsNoneOf(TileState::SandMod) && !RulesOf(tile.Speciality).Is(TileTrait::StandsFirm);
}

}  // namespace Zelk
