#pragma once

#include "match3/rules/TileVocabulary.h"

#include <string>
#include <vector>

namespace Zelk {

// What a level asks for: one bit a goal, then the groups that rules ask about. Tables and texts use these names.
ENUM_OF(int64_t, GoalType, None = 0, Score = 1ll << 0, Backgrounds = 1ll << 1, DropItems = 1ll << 2,
        Stickers = 1ll << 3, Litters = 1ll << 4, IceCubes = 1ll << 5, Pinata = 1ll << 6, Animal = 1ll << 7,
        Sand = 1ll << 8, Ivy = 1ll << 9, Green = 1ll << 10, Yellow = 1ll << 11, Blue = 1ll << 12, Red = 1ll << 13,
        Purple = 1ll << 14, Orange = 1ll << 15, White = 1ll << 16, ColorCrate = 1ll << 17, Watermelon = 1ll << 18,
        Vase = 1ll << 19, MoneyBag = 1ll << 20, Penguin = 1ll << 21, Egg = 1ll << 22, Bird = 1ll << 23,
        Banana = 1ll << 24, Sheep = 1ll << 25, Skunk = 1ll << 26, GameEventScore = 1ll << 27, Chicken = 1ll << 28,
        Bee = 1ll << 29, Mole = 1ll << 30, Squid = 1ll << 31, Toad = 1ll << 32, StealingHatScore = 1ll << 33,
        BowlingPin = 1ll << 34, Bush = 1ll << 35, SodaBottle = 1ll << 36, MagicHat = 1ll << 37, Safe = 1ll << 38,
        FlowerPot = 1ll << 39, Petal = 1ll << 40, Chains = 1ll << 41, Tnt = 1ll << 42, IceBar = 1ll << 43,
        DynamiteStick = 1ll << 44, GiantPinata = 1ll << 45, MetalBar = 1ll << 46, ShelfMug = 1ll << 47,
        JellyFish = 1ll << 48, DestructibleWall = 1ll << 49, GoldenScarab = 1ll << 50, Gondola = 1ll << 51,
        TukTuk = 1ll << 52, FireWorks = 1ll << 53, SlotMachine = 1ll << 54,
        AssistRedefinedTypes = Backgrounds | Stickers | Litters | IceCubes | Pinata | Animal | ColorCrate | Watermelon |
                               Vase | MoneyBag | Egg | Bird | Banana | Sheep | Chicken | Squid | BowlingPin | Bush |
                               SodaBottle | Safe | FlowerPot | Petal | Chains | IceBar | DynamiteStick | GiantPinata |
                               MetalBar | ShelfMug | JellyFish | GoldenScarab | FireWorks | SlotMachine,
        TileKindTypes = Green | Yellow | Blue | Red | Purple | Orange | White,
        GridBasedTypes = ~(Score | TileKindTypes),
        StrictGridGoal = Backgrounds | DropItems | Stickers | Litters | IceCubes | Pinata | ColorCrate | Watermelon |
                         Mole | Squid | BowlingPin | Bush | SodaBottle | Safe | Chains | IceBar | DynamiteStick |
                         GiantPinata | MetalBar | ShelfMug | JellyFish | GoldenScarab | FireWorks | SlotMachine,
        AdjacentGoalTypes = Stickers | Litters | IceCubes | Animal | Sand | Ivy | Watermelon | Vase | MoneyBag |
                            Penguin | Egg | Bird | Banana | Sheep | Skunk | Chicken | Bee | Mole | Squid | Toad |
                            BowlingPin | Bush | SodaBottle | MagicHat | FlowerPot | ShelfMug | JellyFish |
                            GoldenScarab | Gondola | FireWorks | SlotMachine,
        OnCellGoalType = Backgrounds | Petal)
FLAGS(GoalType)

// A goal with an optional text that tells goals of one type apart.
struct GoalTypeTagPair {
    Zelk::GoalType GoalType = Zelk::GoalType::None;
    std::string GoalTag;
};

constexpr bool IsAnyOf(GoalType goal, GoalType other) { return HasAny(goal, other); }
constexpr bool IsGridBased(GoalType goal) { return HasAny(goal, GoalType::GridBasedTypes); }
constexpr bool IsTileKind(GoalType goal) { return HasAny(goal, GoalType::TileKindTypes); }
constexpr bool IsAssistRedefined(GoalType goal) { return HasAny(goal, GoalType::AssistRedefinedTypes); }
// Goals whose items spawners can bring onto the board.
bool IsSpawnable(GoalType goal);
bool IsGoalTileHaveSkins(GoalType goal);
// Goals whose items can come back during a level.
bool CanReplenish(GoalType goal);
constexpr bool IsDisplayOnlyRemainingCount(GoalType goal) { return goal == GoalType::Sand; }

// Throws for anything but one colour goal.
TileKinds ToTileKind(GoalType goal);
GoalType ToGoalType(TileKinds kind);

float GetPriority(GoalType goal);
// The first two letters of a colour, the capitals of any other name.
std::string ToShortString(GoalType goal);

namespace GoalTypeExtensions {

// None and the single goals in the order of their bits; then those of them in one group.
const std::vector<GoalType>& GetAllSingularGoals();
const std::vector<GoalType>& GridBasedTypes();
const std::vector<GoalType>& TileKindTypes();

}  // namespace GoalTypeExtensions

}  // namespace Zelk
