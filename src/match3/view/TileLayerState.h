#pragma once

#include "match3/rules/Tile.h"
#include "match3/view/FxType.h"

#include <span>
#include <string_view>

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

// One sort of layer. Pictures may name the tile's colour as {colour}, its count as {count}
// and the level's look of crates as {skin}. They are fitted into the
// cells that the tile covers; those with a border stretch over them.
struct TileLayer {
    TileLayerState State = TileLayerState::None;
    TileSpeciality Speciality = TileSpeciality::None;  // of the tiles that are of this sort
    TileState Mod = TileState::None;                   // or the mark that brings the layer
    int Order = 0;                                     // higher ones lie over lower ones
    std::string_view Sprite = {};
    std::string_view Badge = {};  // a small picture on it
    std::string_view Sound = {};  // when it is hit
    TileParamEnum Count = TileParamEnum::None;
    bool Hides = false;                          // all that lies under it
    int MinCount = 1, MaxCount = 1;              // as many pictures there are
    TileParamEnum Colour = TileParamEnum::None;  // what holds the colour, if not the tile itself
    TileParamEnum Slots = TileParamEnum::None;   // the colours of the things in it: a badge for each
    int SlotCount = 0;                           // in two rows; 0: one in each cell
    TileParamEnum Number = TileParamEnum::None;  // written in the lower right corner
    std::string_view LastSprite = {};            // instead, when the count is down to 1
};

// A layer has taken a hit.
struct LayerHit {
    const TileLayer* Layer;
    int Left;  // 0: it is gone

    FxType Effect() const;
    std::string_view Sound() const;
};

// From the lowest to the highest.
std::span<const TileLayer> AllTileLayers();
TileLayerState ToLayerState(const Tile& tile);
// What the first has more of than the second, from the lowest layer up. Against no tile: all that breaks with it.
std::vector<LayerHit> LostLayers(const Tile& before, const Tile& after);
// All that hits on these layers may show.
std::vector<FxType> ToFxTypes(TileLayerState state);
// Large kinds stand firm: they do not fall in when the board is revealed, and no wave moves them.
bool CanTileHaveAnimatedReactions(TileLayerState state);

}  // namespace Zelk
