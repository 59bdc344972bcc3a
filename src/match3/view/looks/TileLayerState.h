#pragma once

#include "match3/rules/Tile.h"

#include <span>

namespace Zelk {

// What one sees of a tile: its kind, and the layers over it.
ENUM_OF(uint64_t, TileLayerState, None = 0, Normal = 1ull << 0, HorizontalLb = 1ull << 1, VerticalLb = 1ull << 2,
        Bomb = 1ull << 3, ColorBomb = 1ull << 4, Sticker = 1ull << 5, DropItem = 1ull << 6, Litter = 1ull << 7,
        Chained = 1ull << 8, Blinking = 1ull << 9, IceCube = 1ull << 10, Undefined = 1ull << 11, Tornado = 1ull << 12,
        Sand = 1ull << 13, Ticking = 1ull << 14, Pinata = 1ull << 19, Frame = 1ull << 20, Animal = 1ull << 21,
        ColorCrate = 1ull << 22, Watermelon = 1ull << 23, Vase = 1ull << 24, MoneyBag = 1ull << 25,
        Penguin = 1ull << 26, Egg = 1ull << 27, Bird = 1ull << 28, Sheep = 1ull << 29, Banana = 1ull << 30,
        Monkey = 1ull << 31, Skunk = 1ull << 32, GameEventLabel = 1ull << 33, Hen = 1ull << 34, Chicken = 1ull << 35,
        Hive = 1ull << 36, Bee = 1ull << 37, Mole = 1ull << 38, Squid = 1ull << 39, Toad = 1ull << 40,
        StealingHatLabel = 1ull << 41, Propeller = 1ull << 42, Bowling = 1ull << 43, Bush = 1ull << 44,
        Soda = 1ull << 45, MagicHat = 1ull << 46, Safe = 1ull << 47, FlowerPot = 1ull << 48, IceBar = 1ull << 49,
        DynamiteBox = 1ull << 50, GiantPinata = 1ull << 51, MetalBar = 1ull << 52, Shelf = 1ull << 53,
        JellyFish = 1ull << 54, GoldenScarab = 1ull << 55, Gondola = 1ull << 56, TukTuk = 1ull << 57,
        FireWorks = 1ull << 58, SlotMachine = 1ull << 59)
FLAGS(TileLayerState)

// One sort of layer, and the tiles that have it. What it looks like is its TileLook.
struct TileLayer {
    TileLayerState State = TileLayerState::None;
    TileSpeciality Speciality = TileSpeciality::None;  // of the tiles that are of this sort
    TileState Mod = TileState::None;                   // or the mark that brings the layer
};

// From the lowest to the highest.
std::span<const TileLayer> AllTileLayers();
TileLayerState ToLayerState(const Tile& tile);
// Large kinds stand firm: they do not fall in when the board is revealed, and no wave moves them.
bool CanTileHaveAnimatedReactions(const Tile& tile);

}  // namespace Zelk
