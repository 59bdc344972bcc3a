/*
 * Gives the rules their shared enums: plain values that pick one of a set, and bit masks that are
 * joined with |. Because the numbers are stored, a value put into the middle of an unnumbered run
 * would shift those after it and change what old data means. TileAsset and TileSpeciality cannot
 * be cast into each other: Litter is 8 in both, but Pinata is 16 in the first and 9 in the second.
 * Composite states build on one another, Litter into Blinking into Sticker, so a flag added to
 * Litter reaches what is made from them. DamageSource::AllBase leaves out Adjacent, Gondola, Swap
 * and DTap.
 */
#pragma once

#include "base/Enum.h"

namespace Zelk {

// The words that describe a tile. Their numbers stand in level files and saves.

// A kind above None is a colour; Undefined is a colour still to be chosen.
ENUM_OF(int16_t, TileKinds, Error = -3, Undefined = -2, None = 0, Green, Yellow, Blue, Red, Purple, Orange, White,
        COUNT)

// What a tile was made from. The numbers drift apart from those of TileSpeciality.
ENUM_OF(uint8_t, TileAsset, Undefined, Simple, BlinkingTile, RowBreaker, ColumnBreaker, Bomb, ColorBomb, DropItem,
        Litter, Tornado = 10, Sand, Pinata = 16, Frame, ColorCrate, Watermelon, MoneyBag, Penguin, Egg, Bird, Sheep,
        Banana, Monkey, Skunk, Hen, Chicken, Hive, Bee, Mole, Squid, Tnt, Toad, Propeller, Bowling, Bush, Soda,
        MagicHat, Safe, FlowerPot, IceBar, DynamiteBox, GiantPinata, MetalBar, Shelf, JellyFish, GoldenScarab, Gondola,
        TukTuk, FireWorks, SlotMachine, Sticker = 100)

// What a tile does. Its rules stand in one row of TileRules. The order of the values decides which special wins.
ENUM_OF(uint8_t, TileSpeciality, None, Sticker, BlinkingTile, RowBreaker, ColumnBreaker, Bomb, ColorBomb, DropItem,
        Litter, Pinata, Tornado, Sand, Frame = 16, ColorCrate, Watermelon, MoneyBag, Penguin, Egg, Bird, Sheep, Banana,
        Monkey, Skunk, Hen, Chicken, Hive, Bee, Mole, Squid, Toad, Propeller, Bowling, Bush, Soda, MagicHat, Safe,
        FlowerPot, IceBar, DynamiteBox, GiantPinata, MetalBar, Shelf, JellyFish, GoldenScarab, Gondola, TukTuk,
        FireWorks, SlotMachine)

// The numbers that a tile may carry.
ENUM_OF(uint8_t, TileParamEnum, None, AdjacentHp, TickingCount, ChainLayerCount, IceLayerCount, VaseLayerCount,
        EggLayerCount, RestoresCount, BeeHiveOutOfBeesFlag, PerTurnAutoHealHpValue, SizeX, SizeY, SquidsCount,
        SquidsState, BowlingOpened, BowlingEmpty, Skin, SodaColors, SodaBottlesCount, FlowerPotLayerCount,
        MagicHatOutOfRabbitsFlag, IceBarOrientation, DynamiteBoxColors, DynamiteSticksCount, MetalBarOrientation,
        ShelfMugCoords, ShelfOrientation, JellyFishColor, GoldenScarabCount, GondolaReached, GondolaOrientation,
        TukTukColor, TukTukOrientation, TukTukCount, SlotMachineOutcome, TileToSpawnFromReaction,
        TileCreateCountForReaction)

// Layers and kinds of tile (names in Mod), what the turn may do with it, and labels; then what a kind always carries.
ENUM_OF(uint64_t, TileState, None = 0, ChainMod = 1ull << 0, IceCubeMod = 1ull << 1, TickingMod = 1ull << 2,
        AnimalMod = 1ull << 3, SandMod = 1ull << 4, ColorCrateMod = 1ull << 5, WatermelonMod = 1ull << 6,
        VaseMod = 1ull << 7, MoneyBagMod = 1ull << 8, PenguinMod = 1ull << 9, EggMod = 1ull << 10, BirdMod = 1ull << 11,
        SheepMod = 1ull << 12, BananaMod = 1ull << 13, ZeroGravity = 1ull << 14, NotShufflable = 1ull << 15,
        NotSwappable = 1ull << 16, NotTornadoble = 1ull << 17, NotMatchable = 1ull << 18, StopsLineBreaker = 1ull << 19,
        Invincible = 1ull << 21, MonkeyMod = 1ull << 22, SkunkMod = 1ull << 23, MoleMod = 1ull << 24,
        SquidMod = 1ull << 25, ToadMod = 1ull << 26, GameEventLabel = 1ull << 27, SupermatchProduct = 1ull << 28,
        AutomatchProduct = 1ull << 29, InTransition = 1ull << 30, IgnoreColorBombTargeting = 1ull << 31,
        HenMod = 1ull << 32, ChickenMod = 1ull << 33, HiveMod = 1ull << 34, BeeMod = 1ull << 35,
        StealingHatLabel = 1ull << 36, TriggerByDTap = 1ull << 37, BowlingMod = 1ull << 38, BushMod = 1ull << 39,
        SodaMod = 1ull << 40, MagicHatMod = 1ull << 41, SafeMod = 1ull << 42, FlowerPotMod = 1ull << 43,
        IceBarMod = 1ull << 44, DynamiteBoxMod = 1ull << 45, GiantPinataMod = 1ull << 46, MetalBarMod = 1ull << 47,
        ShelfMod = 1ull << 48, JellyFishMod = 1ull << 49, GoldenScarabMod = 1ull << 50, GondolaMod = 1ull << 51,
        TukTukMod = 1ull << 52, FireWorksMod = 1ull << 53, SlotMachineMod = 1ull << 54,
        ArmorMod = ChainMod | IceCubeMod | SandMod | VaseMod, Ticking = TickingMod,
        Chained = ChainMod | ZeroGravity | NotShufflable | NotSwappable | NotTornadoble,
        IceCube = IceCubeMod | ZeroGravity | NotShufflable | NotSwappable | NotTornadoble,
        Litter = NotShufflable | NotTornadoble | NotMatchable, Blinking = Litter | NotSwappable,
        Sticker = Blinking | ZeroGravity, Bomb = NotShufflable | NotTornadoble | TriggerByDTap,
        LineBreaker = NotShufflable | NotTornadoble | TriggerByDTap, ColorBomb = Litter | TriggerByDTap,
        Frame = Sticker, DropItem = Litter | Invincible, Tornado = Sticker | Invincible,
        Sand = Sticker | SandMod | IgnoreColorBombTargeting, Pinata = Litter,
        ColorCrate = Sticker | ColorCrateMod | IgnoreColorBombTargeting, Watermelon = Litter | WatermelonMod,
        Vase = Litter | VaseMod, MoneyBag = MoneyBagMod | NotShufflable | NotTornadoble,
        Penguin = Blinking | PenguinMod, Egg = Litter | EggMod, Bird = BirdMod | NotShufflable | NotTornadoble,
        Sheep = Sticker | SheepMod, Banana = Litter | BananaMod, Monkey = Sticker | MonkeyMod,
        Skunk = Sticker | SkunkMod, Hen = Sticker | HenMod, Chicken = NotShufflable | NotTornadoble | ChickenMod,
        Hive = Sticker | HiveMod, Bee = NotShufflable | NotTornadoble | BeeMod, Mole = Sticker | MoleMod,
        Squid = Sticker | SquidMod, Toad = Sticker | ToadMod, MagicHat = Sticker | MagicHatMod, Propeller = LineBreaker,
        Bowling = Sticker | BowlingMod, Bush = Sticker | BushMod, Soda = Sticker | SodaMod, Safe = Sticker | SafeMod,
        FlowerPot = Litter | FlowerPotMod, IceBar = Sticker | IceBarMod, DynamiteBox = Sticker | DynamiteBoxMod,
        GiantPinata = Sticker | GiantPinataMod, MetalBar = Sticker | MetalBarMod, Shelf = Sticker | ShelfMod,
        JellyFish = Sticker | JellyFishMod, GoldenScarab = Sticker | GoldenScarabMod, Gondola = Sticker | GondolaMod,
        TukTuk = Sticker | TukTukMod, FireWorks = Litter | FireWorksMod, SlotMachine = Sticker | SlotMachineMod)
FLAGS(TileState)

// What dealt a hit.
ENUM_OF(uint32_t, DamageSource, None = 0, Adjacent = 1u << 0, Gondola = 1u << 2, Tornado = 1u << 3,
        LineBreakerArrowHor = 1u << 6, Bomb = 1u << 7, Skunk = 1u << 8, FireWorks = 1u << 9, Whirlpool = 1u << 11,
        RemoveColorTiles = 1u << 12, TukTuk = 1u << 13, AutoMatch = 1u << 14, UsableBoost = 1u << 18,
        EndGame = 1u << 19, MultiBomb = 1u << 20, LineBreakerArrowVer = 1u << 21, SameTileKind = 1u << 22,
        Swap = 1u << 23, DTap = 1u << 24, BoostClear = 1u << 25, SuperBoost = 1u << 26, AdjacentFromBoost = 1u << 27,
        SmallCross = 1u << 28, Propeller = 1u << 29, PropellerCombo = 1u << 30, InputMatch = 1u << 31,
        AnyBomb = Bomb | MultiBomb, Match = AutoMatch | InputMatch,
        PropellerOrPropellerCombo = Propeller | PropellerCombo, AdjacentGeneral = Adjacent | AdjacentFromBoost,
        LineBreakerArrow = LineBreakerArrowHor | LineBreakerArrowVer, TapOrSwap = Swap | DTap,
        PowerUp = AnyBomb | PropellerOrPropellerCombo | LineBreakerArrow | TukTuk | BoostClear | SmallCross,
        AllBase = PowerUp | Match | Tornado | Skunk | FireWorks | Whirlpool | RemoveColorTiles | UsableBoost | EndGame |
                  SuperBoost,
        AddsToSuperBoost = PowerUp | UsableBoost | DTap,
        TargetingMechanics = PropellerOrPropellerCombo | Skunk | FireWorks,
        TargetingMechanicsWithGondola = TargetingMechanics | Gondola,
        ForceSkipDestroyAnim = Match | TapOrSwap | BoostClear, ScoreRendering = 0)
FLAGS(DamageSource)

ENUM_OF(uint8_t, Creator, None, Cheat, Spawner, Match, EndGame, Loaded, SpecialCombination, SpecialTile, Item,
        LevelEditor, ColorBombCombo, Propeller)

// None: not drawn yet.
ENUM_OF(uint8_t, SlotMachineRewardType, Propeller, LineBreaker, Bomb, ColorBomb, None)

// What the player can use on the board; a tile has a mask of those that it takes.
ENUM_OF(uint32_t, BoosterItem, None = 0, Reshuffle = 1, Shovel = 2, CreateLineBreaker = 4, CreateBomb = 8,
        CreateColorBomb = 16, Balloon = 32, Wind = 64, Rain = 128, ExtraMove = 256, CreatePropeller = 512,
        CreateBombButler = 1024, CreateColorBombButler = 2048, CreateLineBreakerButler = 4096,
        CreatePropellerButler = 8192, Vertical = 16384, Horizontal = 32768, All = 65535)
FLAGS(BoosterItem)

inline bool IsLineBreaker(TileSpeciality speciality) {
    // Goes by the speciality because the state cannot tell these tiles apart:
    // TileState::LineBreaker, Bomb and Propeller are one and the same mask, NotShufflable |
    // NotTornadoble | TriggerByDTap. The two directions are separate specialities, so both have to
    // be compared.
    return speciality == TileSpeciality::RowBreaker || speciality == TileSpeciality::ColumnBreaker;
}

}  // namespace Zelk
