#pragma once

#include "base/Enum.h"

namespace Zelk {

// All that a hit can take off a cell, one name for each hit that it withstands. Targeting gives weights to them.
ENUM_OF(uint8_t, GeneralizedLayer, None, GrassOne, GrassTwo, Simple, HorizontalLb, VerticalLb, Bomb, ColorBomb,
        CrateOne, CrateTwo, CrateThree, ColorCrateOne, ColorCrateTwo, ColorCrateThree, Squid, Toad, Balloon, EggOne,
        EggTwo, Bird, SheepOne, SheepTwo, SheepThree, Banana, Monkey, WatermelonOne, WatermelonTwo, WatermelonThree,
        Pinata, FrameOne, Animal, GameEventLabel, HenOne, HenTwo, Chicken, Hive, ExhaustedHive, Bee, MoleHidden,
        MoleShown, VaseOne, VaseTwo, VaseThree, ChainOne, ChainTwo, ChainThree, IceOne, IceTwo, IceThree, Sand, Ivy,
        Cracked, Skunk, TickingBomb, Propeller, MoneyBag, FrameTwo, FrameThree, Tnt, DropItem, BowlingCurtain, Bowling,
        Bush, Soda, MagicHat, ExhaustedMagicHat, Safe, FlowerPotOne, FlowerPotTwo, Petal, IceBar, DynamiteStick,
        GiantPinata, MetalBar, Shelf, JellyFish, DestructibleWall, GoldenScarabEmpty, GoldenScarabFull, Gondola,
        ReachedGondola, TukTuk, FireWorks, SlotMachine)

}  // namespace Zelk
