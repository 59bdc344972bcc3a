#pragma once

#include "base/Enum.h"
#include "match3/rules/CardinalDirections.h"
#include "match3/rules/TileVocabulary.h"

namespace Zelk {

// What belongs to a position of the board rather than to the tile on it.
ENUM(CellState, None = 0, Spawner = 1 << 0, Despawner = 1 << 1, TeleportStart = 1 << 2, TeleportEnd = 1 << 3,
     Wall = 1 << 4, BackOne = 1 << 5, BackDouble = 1 << 6, AssistMarker = 1 << 9, IsCracked = 1 << 10,
     NotShuffable = 1 << 11, Ivy = 1 << 12, Tnt = 1 << 13, InvisibleWall = 1 << 14, InvinvibleWhileBusy = 1 << 15,
     Petal = 1 << 16, IceBar = 1 << 17, MetalBar = 1 << 18, DestructibleWall = 1 << 19, Water = 1 << 20,
     FlagEnd = 1 << 21, NotAcceptingTiles = IsCracked,
     HammerTarget = BackOne | BackDouble | Ivy | Petal | DestructibleWall)
FLAGS(CellState)

ENUM_OF(uint8_t, TntTargetType, Simple, BoosterAny, BoosterLineBreaker, BoosterBomb, BoosterBolt, DropItem, Litter,
        Pinata, Sticker, ColorCrate, Watermelon, MoneyBag, Egg, Bird, Sheep, Banana, Monkey, Hen, Chicken, Bee, Mole,
        Squid, Grass, Ivy, Bowling, Bush, Soda, Safe, FlowerPot, IceBar, DynamiteBox, GiantPinata, MetalBar, Shelf,
        JellyFish, GoldenScarab, FireWorks, SlotMachine)

// The diagonal that a tile tries first when it slides out of a cell. The numbers are those of the directions.
ENUM_OF(uint8_t, CellDir, SE = 8, SW = 32)

constexpr CellDir Opposite(CellDir dir) { return dir == CellDir::SE ? CellDir::SW : CellDir::SE; }

// Up to one wall on each side, which takes a number of hits before it falls. Both cells beside a wall know it.
class DestructibleWalls {
public:
    static constexpr int NumberOfWalls = 4;

    // N, E, W, S; anything but one of the four is taken for N.
    static int CardinalToIndex(CardinalDirections direction);
    static CardinalDirections IndexToCardinal(int index);

    int GetCount(CardinalDirections direction) const { return _counts[CardinalToIndex(direction)]; }
    void SetCount(CardinalDirections direction, int count) {
        _counts[CardinalToIndex(direction)] = static_cast<int8_t>(count);
    }
    int GetTotalCount() const { return _counts[0] + _counts[1] + _counts[2] + _counts[3]; }

    friend bool operator==(const DestructibleWalls&, const DestructibleWalls&) = default;

private:
    int8_t _counts[NumberOfWalls] = {};
};

// Tiles enter at the start and come out at the end; each of the two cells knows the other one.
struct CellTeleport {
    SmallCoords StartCoords = Coords::OutOfGrid;
    SmallCoords EndCoords = Coords::OutOfGrid;
    int8_t ColorId = 0;

    friend bool operator==(const CellTeleport&, const CellTeleport&) = default;
};

}  // namespace Zelk
